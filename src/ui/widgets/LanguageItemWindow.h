// A cell of the list of languages in the player's settings.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/panel/BasePanelShowWindow.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

struct LanguageItemParts {
  Engine::Ref<Engine::SpriteWidget> bG, selectBG;
  Engine::Ref<Engine::Label> label;
};

class LanguageItemWindow final : public WindowOf<LanguageItemParts> {
 public:
  explicit LanguageItemWindow(Engine::Object* cell) { InitShow(cell); }
};

}  // namespace HotFix_Project
