// Leads a new player of the game server's world through its chapters, one step after the other. Features tell
// it what the player did, and the step that runs takes what it waits for:
//
//   GuideManager::Instance().UpdateGuideInfo(tile, GuideTriggerTypeEnum::GUIDE_CLICK_LAND);
//
// The settings can silence it (`guide: Hints`).
#pragma once

#include <any>
#include <memory>
#include <vector>

#include "Code/Framework/core/ModuleEvent.h"
#include "Code/Framework/core/Singleton.h"
#include "features/guide/GuideConst.h"

namespace HotFix_Project {

class BaseGuideInfo;
using GuideChapter = std::vector<std::shared_ptr<BaseGuideInfo>>;

struct ME_GuideRemoveForbiddenFunction : ModuleEvent {
  int32_t function = 0;  // bits that are allowed again
};

class GuideManager : public Singleton<GuideManager> {
 public:
  // The player stands before his map: goes on where he was, unless he has seen all of it.
  void InitGuideInfo();
  void Start(GuideChapter chapter);  // at the step that the player has reached
  void Stop();                       // takes everything off the screen; the step is not done

  // The running step is over.
  void UpdateCurrGuideInfo();
  void UpdateGuideInfo(const std::any& event, GuideTriggerTypeEnum guideType);
  bool IsGuiding() const { return _currGuideInfo != nullptr; }

  // What the player may not do yet: bits of GuideForbiddenFunctionType.
  void InitGuideForbiddenFunction(int32_t chapterId);
  bool IsGuideForbiddenFunction(int32_t function) const {
    return (function & _currGuideForbiddenFunction) != 0;
  }
  void AddGuideForbiddenFunction(int32_t function) { _currGuideForbiddenFunction |= function; }
  void RemoveGuideForbiddenFunction(int32_t function);

 private:
  void StartStep();

  GuideChapter _guideChapter;
  std::shared_ptr<BaseGuideInfo> _currGuideInfo;
  int32_t _currGuideForbiddenFunction = 0;
};

}  // namespace HotFix_Project
