// Leads along buttons and places, as a group of MetaGuide lists them: the finger points at each until it is
// touched. In a group with a mask all else is dark and takes no touches; then a copy of the button lies above
// the dark. What isn't there, or can't be touched, holds nobody up: after a while it is passed over.
#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Timer.h"
#include "features/guide/GuideSteps.h"

namespace Game::Meta {
struct MetaGuide;
}

namespace HotFix_Project {

class ClickUIGuideInfo : public BaseGuideInfo {
 public:
  explicit ClickUIGuideInfo(int32_t groupId)
      : BaseGuideInfo(GuideTriggerTypeEnum::GUIDE_CLICK_UI), groupId(groupId) {}

  void StartGuide() override;
  // A tile was touched. Buttons are heard directly.
  void UpdateGuide(const std::any& event) override;
  void Reset() override;

 private:
  void BeginRow();
  void EndRow();
  void Watch();  // keeps to the button, which may come late, move and go
  void LeadBack();
  bool Point();  // false: there is nothing to point at now
  void Take(Engine::Object& button);
  void LetGo();
  void CopyAboveMask();

  const int32_t groupId;
  std::vector<const Game::Meta::MetaGuide*> currGuideGroupList;
  size_t currGroupStep = 0;
  bool _isNeedMask = false;
  std::optional<Engine::Vector2Int> tile;  // of a row that leads to the map
  Engine::Ref<Engine::Object> originalObj, _clonedObject;
  Engine::Token tap{};
  double lastSeen = 0;
  bool hasPointed = false;  // at any of its buttons
  Engine::TimerHandle watch;
};

}  // namespace HotFix_Project
