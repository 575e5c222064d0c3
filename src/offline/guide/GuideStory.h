// Lines that a figure of the game speaks, one after the other:
//
//   GuideStoryUtils::ShowGuideStory({.story = row.startDialogue, .closeCallBack = [] { ... }});
//
// A story that comes while another one is told waits for its end. A touch anywhere goes on, but with its last line, and
// with all lines of one that asks for something, a touch beside the paper is for what lies there. A remark stands at the
// foot of the screen, and the game goes on around it. It is about what has just happened: one that can't be made soon
// isn't made.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Code/Framework/core/Module.h"
#include "engine/base/Math.h"

namespace HotFix_Project::VQD {

// What follows when it is over, beside the callback.
enum class GuideType : int32_t { None, MainBuildingGuide, SynthesisGuide, LandAttack, ResPoint };

// The open data of its panel.
struct GuideStoryData {
  std::vector<std::string> story;  // keys of MetaDemo_Key
  std::string value;               // what {0} stands for in them
  GuideType guideType = GuideType::None;
  int32_t guideModel = 0;                // who speaks: by the guide's type, 1 the steward, else an islander
  std::function<void()> closeCallBack;   // once
  bool asks = false;                     // for something that the player can do at once
  bool isRemark = false;                 // in passing, by the steward
  std::optional<Engine::Vector3> place;  // on the map, that a remark is about: its slip doesn't lie there
  std::function<bool()> holds;           // it ends when this doesn't any more; none: it always does
  std::function<void()> accepted;        // a remark that offers something was tapped
};

struct GuideStoryUtils {
  static void ShowGuideStory(GuideStoryData data);
};

class GuideStoryModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project::VQD
