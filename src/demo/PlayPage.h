// The early game from its first moment on, without a login: play is what a new player sees, play/hints the
// same without the guide. Nothing of it is kept.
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
};

}  // namespace HotFix_Project
