// The stars of a hero: the objects below it, of which the first ones shine. Stars that can still be won are
// empty, those beyond them don't show.
#pragma once

#include <string>

#include "engine/scene/Object.h"

namespace HotFix_Project {

class StarRow : public Engine::Component {
 public:
  int32_t shining = 0, most = 0;
  std::string sign = "star";  // the sprite; with "Empty" at the end that of an empty one

  void Show(int32_t shining, int32_t most = 0);
  void Describe(Engine::Fields& fields) override;
  void OnCreate() override { Show(shining, most); }
};

}  // namespace HotFix_Project
