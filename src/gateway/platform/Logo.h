// Stands in the first scene and connects the client with its platform. So far it only says for which
// environment the client was built.
#pragma once

#include "engine/scene/Component.h"

namespace QVW {

enum class EnvironmentType : int32_t { None, Beta, Dev, Gold };

class Logo : public Engine::Component {
 public:
  static EnvironmentType EnvType();  // None before there is one

  void OnCreate() override;
};

}  // namespace QVW
