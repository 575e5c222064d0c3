// Any screen of the game by its id, for the player of the stand-in game server: ./run --page panel/9. Some
// screens are about a thing in his world, whose name follows: panel/21/enemy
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
  int32_t panelId = 0;
  std::string thing;
  bool isOpen = false;
};

}  // namespace HotFix_Project
