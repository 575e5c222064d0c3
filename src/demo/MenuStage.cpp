/*
 * Fills the dialog page's table with entries that each open a popup menu over a named object of
 * the scene. An entry builds its items, Open wraps them in a Piece and hands that to the
 * PopupMenuManager, and PieceMenu gives the items back when asked and answers a click with a
 * notice. The HUD root, the mask and the menu's registration are made by the first Open that finds
 * no HUD root.
 */
#include "demo/MenuStage.h"

#include "Code/Framework/core/GameFrame.h"
#include "engine/input/Picker.h"
#include "engine/kit/Touching.h"
#include "engine/kit/Widget.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/panel/UIManager.h"
#include "ui/popupmenu/ButtonPopupMenuItem.h"
#include "ui/popupmenu/PopupMenuItemFilter.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// A thing on the map and what its menu offers.
struct Piece : IPopupMenuData {
  std::vector<PopupMenuItemDataPtr> items;
  int32_t MenuType() const override { return 0; }
};

class PieceMenu : public BaseMapPopupMenu {
 public:
  using BaseMapPopupMenu::BaseMapPopupMenu;
  int32_t MenuType() const override { return 0; }

 protected:
  // The cast needs no check because Open, which starts the menus here, passes nothing but a Piece.
  PopupMenuItemDataList GetPopupMenuItemDataList(IPopupMenuData& piece) override {
    return static_cast<Piece&>(piece).items;
  }
  bool OnClickItem(const BaseMapPopupMenuItemData& item, IPopupMenuData&, bool) override {
    NoticeUtils::ShowSimpleNotice(static_cast<const ButtonPopupMenuItemData&>(item).name);
    return true;
  }
};

// Closes the menu when something beside it is touched.
void MakeMask(Object& parent) {
  Widget& mask = AddChild<Widget>(parent, "Mask");
  // Behind widgets of depth 0 and up, so a touch on a button goes to the button and not to the
  // mask.
  mask.SetDepth(-1);
  mask.SetAnchor(&UIManager::GetInst()->sceneLayer->object);
  MakeTouchable(mask);
  TouchEvents::Of(mask.object).Click.Add([](Object&) { PopupMenuManager::Instance().HidePopupMenu(false); });
}

void Open(const char* target, std::vector<PopupMenuItemDataPtr> items) {
  PopupMenuManager& manager = PopupMenuManager::Instance();
  // The HUD root also stands for the mask and the registered menu: while it exists, neither is
  // made a second time.
  if (!HUDRoot::Get().go) {
    MakeMask(HUDRoot::Create(UIManager::GetInst()->sceneLayer->object).object);
    manager.RegisterPopupMenu(std::make_shared<PieceMenu>(&PopupMenuItemFilter::Instance()));
  }
  auto piece = std::make_shared<Piece>();
  piece->items = std::move(items);
  SortByPriority(piece->items);
  // The target must be in the scene, as the found pointer is dereferenced at once.
  manager.ShowPopupMenu(piece, *Object::FindInScene(target));
}

template <class... Ids>
std::vector<PopupMenuItemDataPtr> Buttons(Ids... ids) {
  return {std::make_shared<ButtonPopupMenuItemData>(ids)...};
}

void Attack(int64_t power, int32_t difficulty) {
  // Replaced at each call and blind to the tile it is given, so the window shows this call's
  // numbers: Attack(15000, 2) gives 15000, 5000, 2 and false, Attack(60, 0) gives 60, 20, 0 and
  // true.
  FightButtonPopupMenuItemWindow::SetTargetSource([=](Vector2Int) {
    return FightButtonPopupMenuItemWindow::Target{"Millbrook", power, power / 3, difficulty, difficulty == 0};
  });
  auto item =
      std::make_shared<FightButtonPopupMenuItemData>(PopupMenuAsset::Attack, power, "menu_icon_zdl_2");
  item->tile = {412, 873};
  Open("Village/Top", {item});
}

using Asset = PopupMenuAsset;
constexpr DialogEntry entries[] = {
    {"Army menu", [] { Open("Army/Top", Buttons(Asset::Info, Asset::Recall)); }},
    {"City menu", [] { Open("Castle/Top", Buttons(Asset::Train, Asset::Build, Asset::Info)); }},
    {"Land menu",
     [] { Open("Village/Top", Buttons(Asset::Attack, Asset::Recon, Asset::Camping, Asset::MoveCity)); }},
    {"Large menu",
     [] {
       Open("Camp/Top", Buttons(Asset::Attack, Asset::Recon, Asset::Camping, Asset::MoveCity, Asset::Info,
                                Asset::Reinforce));
     }},
    {"Hint and refusal",
     [] {
       // The indexes below follow the order of these arguments, which holds only until Open sorts
       // its list.
       auto items = Buttons(Asset::Attack, Asset::Occupy, Asset::Speedup);
       static_cast<ButtonPopupMenuItemData&>(*items[0]).needHintAnimation = true;
       items[1]->Interactive = false;
       static_cast<ButtonPopupMenuItemData&>(*items[2]).disableEffect = true;
       Open("Army/Top", items);
     }},
    {"Attack", [] { Attack(60, 0); }},
    {"Hard attack", [] { Attack(15000, 2); }},
};

}  // namespace

DialogEntries MenuEntries() { return entries; }

}  // namespace HotFix_Project
