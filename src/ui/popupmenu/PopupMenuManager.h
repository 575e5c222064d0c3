// Shows the map's menus, one at a time, above the thing that was tapped, or beside it where there is more room. They
// stay there while the camera moves.
#pragma once

#include "Code/Framework/core/ModuleEvent.h"
#include "Code/Framework/core/Singleton.h"
#include "engine/base/OrderedMap.h"
#include "engine/kit/UIRect.h"
#include "ui/popupmenu/BasePopupMenu.h"

namespace HotFix_Project {

class UIFollowTarget;

struct ME_ShowMapMenu : ModuleEvent {};   // a menu has opened
struct ME_CloseMapMenu : ModuleEvent {};  // a menu closes, or was closed already
// What a menu says of itself; closing, it takes the mark from the land.
struct ME_PopupMenuState : ModuleEvent {
  bool ShowPopupMenu = false;
};

// Something on the map that the player may want next, though a menu is open.
struct WantedPlace {
  Engine::Vector3 place{0};
  float weight = 1;
};

class PopupMenuManager : public Singleton<PopupMenuManager> {
 public:
  using MenuPtr = std::shared_ptr<BasePopupMenu>;

  // On the screen, but a finger goes through them to the map. No menu covers them.
  Engine::Ref<Engine::UIRect> words;

  bool IsActive() const;
  bool IsVisible() const;  // and the tapped thing is in view

  bool LiesBelow(const Engine::Corners& paper) const;  // in the world

  // The first menu of a type stays.
  void RegisterPopupMenu(const MenuPtr& menu);
  // The menu for this kind of thing; where there is none, an open one closes. It closes by itself when the
  // target is gone. It covers as little as it can of what is wanted.
  void ShowPopupMenu(const PopupMenuDataPtr& menuData, Engine::Object& target,
                     const std::vector<WantedPlace>& wanted = {});
  void Refresh();  // what the open one tells has changed
  // With cleanUp the menus have to be registered again.
  void HidePopupMenu(bool cleanUp);

 private:
  bool LoadpopupMenuRootObj();
  void Watch();

  Engine::OrderedMap<int32_t, MenuPtr> _dic;
  Engine::Ref<Engine::Object> _rootObj;
  Engine::Ref<UIFollowTarget> _followTarget;
  MenuPtr _showMenu;
};

}  // namespace HotFix_Project
