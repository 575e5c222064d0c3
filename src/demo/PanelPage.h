// Any screen of the game by its id, for the player of the stand-in game server: ./run --page panel/9. Some
// screens are about a thing in his world, whose name follows: panel/21/enemy
// A third name is that of a part which is tapped once the screen is there: panel/7/recruits/recruitBtn
#pragma once

#include "engine/scene/Object.h"

namespace HotFix_Project {

class PanelPage : public Engine::Component {
 public:
  void OnStart() override;
  void Update() override;
  void OnMessage(std::string_view method, std::string_view text) override;  // "Show", with id and thing

 private:
  void Open();
  void TapPart();
  int32_t panelId = 0;
  std::string thing, part;
  bool isOpen = false;
};

}  // namespace HotFix_Project
