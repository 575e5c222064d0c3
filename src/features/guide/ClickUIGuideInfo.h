// Leads along buttons, as a group of MetaGuide lists them: each event of this kind ends a row. In a group with a mask
// all else is dark and takes no touches; a copy of the button lies above the dark, and the finger points at it.
#pragma once

#include <vector>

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
  void UpdateGuide(const std::any& event) override;
  void Reset() override;

 private:
  void BeginRow();
  void CopyAboveMask(const Game::Meta::MetaGuide& row);

  const int32_t groupId;
  std::vector<const Game::Meta::MetaGuide*> currGuideGroupList;
  size_t currGroupStep = 0;
  bool _isNeedMask = false;
  Engine::Ref<Engine::Object> _clonedObject;
};

}  // namespace HotFix_Project
