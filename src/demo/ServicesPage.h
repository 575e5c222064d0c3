// Screens around the services: services/diamonds and services/packs show what can be bought, services/console
// the developers' console.
#pragma once

#include <string>

#include "engine/scene/Object.h"

namespace HotFix_Project {

class ServicesPage : public Engine::Component {
 public:
  void OnStart() override;
  void OnMessage(std::string_view method, std::string_view text) override;

 private:
  void ShowFirst();
  std::string first = "diamonds";
};

}  // namespace HotFix_Project
