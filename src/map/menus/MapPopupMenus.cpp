/*
 * Builds the entries for whatever was tapped on the map and hands the player's choice to the map's
 * leader. The shared base takes the entries of the menu at hand, adds the leader's own buttons
 * behind them, and tells the rest of the game when a menu comes and goes. Tile menus announce
 * their tile to the leader before he is asked for buttons. One instance of each menu is registered
 * and serves all its openings, so what a menu remembers in its fields has to be set anew each time
 * it opens.
 */
#include "map/menus/MapPopupMenus.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/MapTables.h"
#include "config/OfflineTables.h"
#include "engine/kit/Widget.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapSceneLandController.h"
#include "map/flow/MapLeader.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "map/menus/MapPopupMenuItems.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/UIManager.h"
#include "ui/popupmenu/ButtonPopupMenuItem.h"
#include "ui/popupmenu/PopupMenuItemFilter.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaDemo_Key;
using ID = PopupMenuAsset;

namespace {

constexpr const char* powerIcon = "menu_icon_zdl_2";
constexpr float cardDistance = 600;  // from where a card slides in

void TellMenuState(bool isShown) { GameFrame::DispatchEvent(ME_PopupMenuState{.ShowPopupMenu = isShown}); }

void HideMenu() { MapManager::Instance().popupMenuCtrl->TryHidePopupMenu(); }

PopupMenuItemDataPtr Button(const std::string& id) { return std::make_shared<ButtonPopupMenuItemData>(id); }

// Makes an item of any data type and lets it slide up from 600 below its place. The animation list
// is replaced, so one that the constructor of the data had set is lost.
template <class Data, class... Arguments>
PopupMenuItemDataPtr Card(Arguments&&... arguments) {
  auto card = std::make_shared<Data>(std::forward<Arguments>(arguments)...);
  card->ItemAnims = {
      PopupMenuPosAnim({0, -cardDistance, 0}, Vector3(0), BaseMapPopupMenu::POPUP_MENU_ANIM_SPEED)};
  return card;
}

// A menu of the map: for a tile, or for an army. It is empty when what was tapped has gone meanwhile.
class MapPopupMenu : public BaseMapPopupMenu {
 public:
  MapPopupMenu() : BaseMapPopupMenu(&PopupMenuItemFilter::Instance()) {}

 protected:
  // The cast is unchecked: a menu of these types may be opened only with a MapMenuTarget.
  static MapMenuTarget& Target(IPopupMenuData& data) { return static_cast<MapMenuTarget&>(data); }
  // None both for a tile that has left the map and for one that is not a land record, so callers
  // need a single test.
  static MapLandNodeData* Land(IPopupMenuData& data) {
    return dynamic_cast<MapLandNodeData*>(Target(data).tile.Get());
  }

  // What this kind of menu shows before the leader's buttons. An empty list stands for a target
  // that is gone or unfit, and then the leader's buttons are left out too.
  virtual PopupMenuItemDataList Entries(IPopupMenuData& data) = 0;

  PopupMenuItemDataList GetPopupMenuItemDataList(IPopupMenuData& data) final {
    PopupMenuItemDataList entries = Entries(data);
    // Entries has to run first, as it tells the leader which tile is open. The ids are kept
    // because StyleOf needs to know whether the row was lengthened.
    more = entries.empty() ? std::vector<std::string>() : TheMapLeader().MoreButtons(Target(data));
    for (const std::string& id : more) entries.push_back(Button(id));
    return entries;
  }
  // A row that is longer by those of this game has even steps.
  BtnItemPattern StyleOf(int32_t index, int32_t count) const override {
    constexpr float step = 145;
    BtnItemPattern style = BaseMapPopupMenu::StyleOf(index, count);
    // Centres the row on 0: five items stand at -290, -145, 0, 145 and 290, four at -217.5, -72.5,
    // 72.5 and 217.5. Up to three items, or a row without the leader's buttons, keep the places of
    // the base class.
    if (!more.empty() && count > 3)
      style.bgPos.x = (static_cast<float>(index) - static_cast<float>(count - 1) / 2) * step;
    return style;
  }
  void OnShowItem(IPopupMenuData& data, const ItemList& list) override {
    BaseMapPopupMenu::OnShowItem(data, list);
    TellMenuState(true);
  }
  // The counterpart of OnMenuOpens, but it also runs for an army's menu, which never made that
  // call. The leader must bear a closing without an opening.
  void OnHideItem(const ItemList&) override {
    TellMenuState(false);
    TheMapLeader().OnMenuCloses();
  }

 private:
  std::vector<std::string> more;  // of the buttons: those that only this game has
};

// A tile that is nobody's: who defends it, and the order to attack.
class MapTerrainPopupMenu : public MapPopupMenu {
 public:
  int32_t MenuType() const override { return MapPopupMenuType::Terrain; }

 protected:
  PopupMenuItemDataList Entries(IPopupMenuData& data) override {
    IMapTileData* tile = Target(data).tile;
    // A negative index means that the tile lies outside the grid; there is nothing to attack
    // there.
    if (!tile || MapUtils::GetIndexFromGrid(tile->TilePosX(), tile->TilePosZ()) < 0) return {};
    TheMapLeader().OnMenuOpens(*tile);
    // The map's leader tells who defends it; where he knows of nobody there is no power.
    auto attack = std::make_shared<FightButtonPopupMenuItemData>(ID::Attack, 0, powerIcon);
    // The lookup that RegisterMapPopupMenus sets up goes by tile, so the item has to carry its
    // own.
    attack->tile = Vector2Int(tile->TilePosX(), tile->TilePosZ());
    return {attack};
  }

  // A tap that may not be executed gives no order. With the tile gone the check for attack is
  // passed over, and the leader gets a target without a tile that still holds its goal.
  bool OnClickItem(const BaseMapPopupMenuItemData& item, IPopupMenuData& data, bool canExecute) override {
    IMapTileData* tile = Target(data).tile;
    if (!canExecute) return true;
    if (tile && item.ItemId == ID::Attack && !MapCityUtils::CanAttackLand(tile->TilePosX(), tile->TilePosZ()))
      NoticeUtils::ShowErrorNotice(MetaDemo_Key::GetStrByKey("tipCantAttack"));
    else
      TheMapLeader().Order(item.ItemId, Target(data));
    return true;
  }
};

class MapCityPopupMenu : public MapPopupMenu {
 public:
  int32_t MenuType() const override { return MapPopupMenuType::City; }

 protected:
  PopupMenuItemDataList Entries(IPopupMenuData& data) override {
    MapLandNodeData* land = Land(data);
    if (!land) return {};
    TheMapLeader().OnMenuOpens(*land);
    // The own city gets no buttons from here; those it has come from the leader's MoreButtons.
    if (land->IsSelf()) return {Card<MapNodeInfoMenuItemData>(*land)};
    // All plates are hidden meanwhile: the card says whose it is.
    PopupMenuItemDataList entries = {Card<MapNodeInfoMenuItemData>(*land)};
    MapCityData* city = land->CityData();
    // Despoil alone is the default, and it stays when there is no city record. A friend's city
    // replaces it with four buttons, and a city with an OwnerType other than 0 puts a message
    // before it.
    std::vector<const char*> buttons = {ID::Despoil};
    if (land->Relation() == MapNodeRelation::FRIEND)
      buttons = {ID::Return, ID::SoldierManage, ID::AllianceArmyReinforce, ID::AllianceProtect};
    else if (city && city->OwnerType != 0)
      buttons = {ID::SendMessage, ID::Despoil};
    for (const char* id : buttons) entries.push_back(Button(id));
    return entries;
  }

  bool OnClickItem(const BaseMapPopupMenuItemData& item, IPopupMenuData& data, bool) override {
    if (item.ItemId == ID::AllianceProtect) NoticeUtils::Refuse("public2131");
    TheMapLeader().Order(item.ItemId, Target(data));
    // In the menu of the own city only these two items give true; in that of another city every
    // item does.
    const bool opensScreen = item.ItemId == ID::BuildingUpgrade || item.ItemId == ID::Info;
    return opensScreen || !selfCityMenu;
  }

  void OnShowItem(IPopupMenuData& data, const ItemList& list) override {
    // Noted when the menu is shown, because the tile may read as none by the time of a tap and the
    // own city would then pass for a foreign one.
    selfCityMenu = Land(data) && Land(data)->IsSelf();
    MapPopupMenu::OnShowItem(data, list);
  }

 private:
  bool selfCityMenu = false;
};

// A land that belongs to a city.
class MapLandPopupMenu : public MapPopupMenu {
 public:
  int32_t MenuType() const override { return MapPopupMenuType::Land; }

 protected:
  // The choice narrows step by step: an own land gets its card, one that is not a friend's only
  // Despoil, and a friend's land Info with a second button that depends on its event.
  PopupMenuItemDataList Entries(IPopupMenuData& data) override {
    MapLandNodeData* land = Land(data);
    if (!land) return {};
    TheMapLeader().OnMenuOpens(*land);
    if (land->IsSelf()) {
      // Building the list also starts this animation, so asking for the entries again plays it
      // again.
      MapManager::Instance().sceneLandCtrl->TryPlayClickLandAnim(land);
      return {Card<MapNodeInfoMenuItemData>(*land)};
    }
    if (land->Relation() != MapNodeRelation::FRIEND) return {Button(ID::Despoil)};
    MapEventNodeData* event = land->EventNodeData();
    // Without an event one can camp. With one there is something to explore, and the button shows
    // the power of the guards if their id is found in the table.
    if (!event) return {Button(ID::Info), Button(ID::Camping)};
    auto* guards = Game::Meta::MetaInitialNpc::Get(event->NpcMetaId);
    if (!guards) return {Button(ID::Info), Button(ID::Explore)};
    return {Button(ID::Info),
            std::make_shared<FightButtonPopupMenuItemData>(ID::Explore, guards->totalPower, "menu_icon_cp")};
  }

  bool OnClickItem(const BaseMapPopupMenuItemData& item, IPopupMenuData& data, bool) override {
    // Giving up a land goes to a dialog with the tile as its data, and the leader is not told
    // here. All other items go straight to him.
    if (item.ItemId == ID::GiveUpLand) {
      ShowDialog<ME_ConfirmPopup>({.title = LocalizationManager::GetContent("public064"),
                                   .content = LocalizationManager::GetContent("public2043"),
                                   .okBtn = "public001",
                                   .cacelBtn = "commonButtonCancel",
                                   .data = Target(data).tile});
    } else {
      TheMapLeader().Order(item.ItemId, Target(data));
    }
    return true;
  }
};

class MapArmyPopupMenu : public MapPopupMenu {
 public:
  int32_t MenuType() const override { return MapPopupMenuType::Army; }

 protected:
  PopupMenuItemDataList Entries(IPopupMenuData& data) override {
    MapArmyNodeData* army = Target(data).army;
    if (!army) return {};
    // The card leads to where the march ends, not to where the army is now; endY becomes the z of
    // the place.
    return {Card<CoordinateToPopupMenuItemData>(army->endX, army->endY)};
  }

  bool OnClickItem(const BaseMapPopupMenuItemData& item, IPopupMenuData& data, bool) override {
    TheMapLeader().Order(item.ItemId, Target(data));
    // The cast tells the card from the leader's buttons, which need nothing beyond the order
    // above. The menu is hidden before the camera is sent off.
    if (auto* place = dynamic_cast<const CoordinateToPopupMenuItemData*>(&item)) {
      const ME_MoveCamToGrid event{.pos = {place->x, place->z}};  // the entry goes with its menu
      HideMenu();
      GameFrame::DispatchEvent(event);
    }
    return true;
  }
};

}  // namespace

void RegisterMapPopupMenus() {
  PopupMenuManager& manager = PopupMenuManager::Instance();
  manager.RegisterPopupMenu(std::make_shared<MapTerrainPopupMenu>());
  manager.RegisterPopupMenu(std::make_shared<MapCityPopupMenu>());
  manager.RegisterPopupMenu(std::make_shared<MapLandPopupMenu>());
  manager.RegisterPopupMenu(std::make_shared<MapArmyPopupMenu>());
  // The leader is looked up at each call and not captured, so the one in charge at that moment
  // answers.
  FightButtonPopupMenuItemWindow::SetTargetSource(
      [](Vector2Int tile) { return TheMapLeader().TellTarget(tile); });
}

}  // namespace HotFix_Project
