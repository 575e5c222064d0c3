// Texts on the gallery page that answer a touch, and some that change all the time.
#pragma once

#include <memory>

#include "engine/scene/Object.h"

namespace Engine {
class Label;
}

namespace HotFix_Project {

class CoordinateLabelEventGenerator;
class UIKeyValueTextComponent;
class UIStringBuilderNoWrapLabel;
class UITextPosEventComponent;
class UITextSuperLink;

class TextsPage : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> letter, news, tapped;
  Engine::Ref<UITextPosEventComponent> meeting;
  Engine::Ref<CoordinateLabelEventGenerator> camp;
  Engine::Ref<UIStringBuilderNoWrapLabel> counter;
  Engine::Ref<Engine::Object> troops, power;

  TextsPage();
  ~TextsPage() override;
  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void Update() override;

 private:
  void Tell(const std::string& what);

  std::unique_ptr<UITextSuperLink> letterLinks, newsLink;
  Engine::Ref<UIKeyValueTextComponent> troopsText, powerText;
};

}  // namespace HotFix_Project
