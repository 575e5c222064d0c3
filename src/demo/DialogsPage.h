// Every notice, dialog and tip at the touch of a button, over a table with a map.
#pragma once

#include <string>

#include "engine/scene/Object.h"

namespace HotFix_Project {

class DialogsPage : public Engine::Component {
 public:
  void OnStart() override;
  // "Show": the entry that the page opens with, by its caption or the start of it.
  void OnMessage(std::string_view method, std::string_view text) override;

 private:
  void ShowFirst();
  std::string first;
};

}  // namespace HotFix_Project
