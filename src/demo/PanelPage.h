// Any screen of the game by its id, for the player of the stand-in game server: ./run --page panel/9. Some
// screens are about a thing in his world, whose name follows: panel/21/enemy. Others are reached by touches,
// each with the name of the part that it is meant for: panel/84+Tabs/Members+Elite/Head+Member
// The first one may also follow the thing: panel/28/hero/levelUpBtn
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
  void Touch(const std::string& part) const;

  int32_t panelId = 0;
  std::string thing;
  bool isOpen = false;
  std::vector<std::string> touches;  // still to come
  int32_t pause = 0;                 // in frames, until the next one
};

}  // namespace HotFix_Project
