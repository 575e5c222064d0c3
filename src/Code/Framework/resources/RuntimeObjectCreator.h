// Puts a copy of a template below its own object when it starts, and ends it with itself.
#pragma once

#include "engine/assets/Resources.h"
#include "engine/scene/Component.h"

namespace HotFix_Project {

class RuntimeObjectCreator : public Engine::Component {
 public:
  Engine::Ref<Engine::Template> source;  // "template" in templates and scenes

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  Engine::Ref<Engine::Object> runtimeInst;
};

}  // namespace HotFix_Project
