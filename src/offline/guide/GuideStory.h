// Lines that a figure of the game speaks, one after the other:
//
//   GuideStoryUtils::ShowGuideStory({.story = row.startDialogue, .closeCallBack = [] { ... }});
//
// A touch anywhere goes on. A story that comes while another one is told is dropped, unless something goes on after it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Code/Framework/core/Module.h"

namespace HotFix_Project::VQD {

// What follows when it is over, beside the callback.
enum class GuideType : int32_t { None, MainBuildingGuide, SynthesisGuide, LandAttack, ResPoint };

// The open data of its panel.
struct GuideStoryData {
  std::vector<std::string> story;  // keys of MetaDemo_Key
  GuideType guideType = GuideType::None;
  int32_t guideModel = 0;               // who speaks: by the guide's type, 1 the steward, else an islander
  std::function<void()> closeCallBack;  // once
};

struct GuideStoryUtils {
  static void ShowGuideStory(GuideStoryData data);
};

class GuideStoryModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project::VQD
