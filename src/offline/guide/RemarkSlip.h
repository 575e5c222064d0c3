// The slip of paper on which the steward's remarks stand, while the game goes on around it: below the middle, or between
// the bars at the top where it covers less: what it is about, a button or a card over the map, soldiers and foes.
#pragma once

#include <optional>

#include "engine/kit/Widget.h"

namespace Engine {
class Label;
}

namespace HotFix_Project::VQD {

class RemarkSlip {
 public:
  void Put(Engine::Widget* paper, std::optional<Engine::Vector3> about);  // a place on the map
  void Fit(const Engine::Label& words);                                   // no larger than they are
  bool IsOnButton() const;
  bool IsUnderNotice() const;

 private:
  void Put(bool above);
  int32_t CountFiguresBelow() const;

  Engine::Ref<Engine::Widget> slip;
  bool isAbove = false;
};

}  // namespace HotFix_Project::VQD
