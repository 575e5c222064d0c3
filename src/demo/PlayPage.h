// The early game from its first moment on, without a login: play is what a new player sees, play/hints the
// same without the guide, play/98 a screen of it by its id, play/middle a game in which a good part of the
// island is the player's and armies are out. Nothing of it is kept.
#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace HotFix_Project {

class PlayPage : public Engine::Component {
 public:
  void OnStart() override;
  void Update() override;
  void LateUpdate() override;
  void OnMessage(std::string_view method, std::string_view text) override;
  // As if the player had left such a game.
  static void SaveTheMiddle(const std::string& saveKey);

 private:
  void ShowScreen(int32_t panelId);
  void SendArmies();
  int32_t screen = 0;  // that is still to be shown
  bool isMiddle = false;
};

}  // namespace HotFix_Project
