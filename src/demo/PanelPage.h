// Any screen of the game by its id, over a piece of map: ./run --page panel/9
#pragma once

#include "engine/scene/Object.h"

namespace HotFix_Project {

class PanelPage : public Engine::Component {
 public:
  void OnStart() override;
  void OnMessage(std::string_view method, std::string_view text) override;  // "Show", with the id

 private:
  void Open();
  int32_t panelId = 0;
};

}  // namespace HotFix_Project
