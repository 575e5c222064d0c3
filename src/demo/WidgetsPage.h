// Buttons, pictures and inputs on the gallery page, and a rider whose bubble goes with him.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Object.h"

namespace Engine {
class Label;
class Widget;
}  // namespace Engine

namespace HotFix_Project {

class UIAtlasSpriteWrapper;
class UIFollowTarget;
class UIStringBuilderNoWrapLabel;
class UITextImageScaleComponent;

class WidgetsPage : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> buttons, items, inputs;  // where those parts go
  Engine::Ref<Engine::Label> pressed, names;
  Engine::Ref<Engine::Widget> march;
  Engine::Ref<Engine::Object> soldier;
  Engine::Ref<UIFollowTarget> bubble;
  Engine::Ref<UIStringBuilderNoWrapLabel> arrival;

  WidgetsPage();
  ~WidgetsPage() override;
  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void Update() override;

 private:
  void MakeButtons();
  void MakeItems();
  void MakeInputs();

  std::vector<std::unique_ptr<UIAtlasSpriteWrapper>> icons;
  float way = 0;
};

}  // namespace HotFix_Project
