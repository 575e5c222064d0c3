// The controls on the gallery page tell what happens to them: buttons count, a slider moves bars.
#pragma once

#include "engine/scene/Object.h"

namespace Engine {
class Label;
class PictureWidget;
class ProgressBar;
}  // namespace Engine

namespace HotFix_Project {

class ControlsPage : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> told, share;
  std::vector<Engine::Ref<Engine::Object>> buttons;
  Engine::Ref<Engine::ProgressBar> volume, bar;
  Engine::Ref<Engine::PictureWidget> circle;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;

 private:
  void ShowVolume(Engine::ProgressBar& slider);
  int32_t presses = 0;
};

}  // namespace HotFix_Project
