// A cell of the list of languages in the player's settings.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/panel/BasePanelShowWindow.h"

namespace HotFix_Project {

class LanguageItemWindow final : public PanelWindow<LanguageItemWindow> {
 public:
  Engine::Ref<Engine::SpriteWidget> bG, selectBG;
  Engine::Ref<Engine::Label> label;
  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&LanguageItemWindow::bG>(),
      Engine::Bind<&LanguageItemWindow::selectBG>(),
      Engine::Bind<&LanguageItemWindow::label>(),
  };

  explicit LanguageItemWindow(Engine::Object* cell) { InitShow(cell); }
};

}  // namespace HotFix_Project
