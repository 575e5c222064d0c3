// Lines that a figure of the game speaks, one after the other:
//
//   GuideStoryUtils::ShowGuideStory({.story = row.startDialogue, .closeCallBack = [] { ... }});
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Code/Framework/core/Module.h"

namespace HotFix_Project::VQD {

// What follows when it is over.
enum class GuideType : int32_t { None, MainBuildingGuide, SynthesisGuide, LandAttack, ResPoint };

struct GuideStoryData {
  std::vector<std::string> story;  // keys of MetaDemo_Key
  GuideType guideType = GuideType::None;
  int32_t guideModel = 0;               // who speaks: by the guide's type, 1 the heroine, else an islander
  std::function<void()> closeCallBack;  // once
};

struct GuideStoryUtils {
  // One that comes while another is told waits for its end.
  static void ShowGuideStory(GuideStoryData data);
};

}  // namespace HotFix_Project::VQD
