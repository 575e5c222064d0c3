// The older lists, popups, menus and small widgets on the gallery page, to be tried by hand.
#pragma once

#include <memory>

#include "engine/scene/Object.h"

namespace Engine {
class DrawPanel;
class Label;
}  // namespace Engine

namespace Legacy {
class CircleListComponent;
class ReuseGridListComponent;
class TalkReuseTableListComponent;
class WrapContentListComponent;
class BaseListComponent;
class CommonBgComponent;
}  // namespace Legacy

namespace HotFix_Project {

class UIButtonAnimationComponent;

class OlderPage : public Engine::Component {
 public:
  Engine::Ref<Legacy::ReuseGridListComponent> army;
  Engine::Ref<Legacy::TalkReuseTableListComponent> talk;
  Engine::Ref<Legacy::BaseListComponent> skills, bag, band, steps, ring;
  Engine::Ref<Engine::Label> heard;          // what a person did last
  Engine::Ref<Engine::Object> said, trials;  // a button, and where buttons and inputs go
  Engine::Ref<Engine::DrawPanel> popups;     // the layer of the popups
  Engine::Ref<UIButtonAnimationComponent> reveal;
  Engine::Ref<Legacy::CommonBgComponent> background;

  OlderPage();
  ~OlderPage() override;
  void Describe(Engine::Fields& fields) override;
  void OnStart() override;

 private:
  struct Trials;
  void FillLists();
  void Say(bool isMine);

  std::unique_ptr<Trials> playing;
  size_t lines = 0;
};

}  // namespace HotFix_Project
