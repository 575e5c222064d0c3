// In the menus of places that alliances fight for, a bone tower and an alliance's state: who holds the place, and
// for how long. They have their parts, and nobody tells them anything yet.
#pragma once

#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "map/menus/MapPopupMenuType.h"
#include "ui/popupmenu/PopupMenuItemWindow.h"
#include "ui/text/KeyValueTexts.h"

namespace HotFix_Project {

struct MapBoneTowerInfoMenuItemParts {
  Engine::Ref<Engine::ProgressBar> bar;
  Engine::Ref<Engine::Label> occupantInfo, remainTitle;
  Engine::Ref<Engine::SpriteWidget> flag, barFg;
};
class MapBoneTowerInfoMenuItemWindow
    : public WindowOf<MapBoneTowerInfoMenuItemParts, BasePopupMenuItemWindow> {
 public:
  int32_t ItemType() const override { return MapPopupMenuItemType::MapBoneTowerInfo; }

 protected:
  void ShowData() override {}
};

struct MapAllianceStateTitleInfoMenuItemParts {
  Engine::Ref<Engine::ProgressBar> remainTimeBar;
  Engine::Ref<Engine::Label> occupantInfo, remainTitle;
  Engine::Ref<Engine::SpriteWidget> flag, barFg;
  Engine::Ref<UIKeyValueTextComponent> powerArea;
  Engine::Ref<UIKevValueSpriteTextComponent> resourceArea;
};
class MapAllianceStateTitleInfoMenuItemWindow
    : public WindowOf<MapAllianceStateTitleInfoMenuItemParts, BasePopupMenuItemWindow> {
 public:
  int32_t ItemType() const override { return MapPopupMenuItemType::MapAllianceStateInfo; }

 protected:
  void ShowData() override {}
};

}  // namespace HotFix_Project
