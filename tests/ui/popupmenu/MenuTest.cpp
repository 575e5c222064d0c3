/*
 * Shows popup menus through the shared manager and checks their place, their answers to taps and
 * the order of what happens. The test menu and two event listeners append to one story, and each
 * look at Told() covers what was added since the last one. Places are compared either from the
 * tapped thing or from the middle of the screen, with one world unit counting as 100 units of the
 * interface. The manager outlives a single menu and even the scene, so several tests show a menu
 * again after hiding it or destroying what it hung on.
 */
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/input/Gestures.h"
#include "tests/ui/effects/EffectScreen.h"
#include "ui/popupmenu/ButtonPopupMenuItem.h"
#include "ui/popupmenu/PopupMenuItemFilter.h"
#include "ui/popupmenu/PopupMenuItemPool.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

namespace {

struct Place : IPopupMenuData {
  // The manager picks the menu registered under this number.
  int32_t type = 0;
  PopupMenuItemDataList items;
  int32_t MenuType() const override { return type; }
};

// Shows what its place has, and writes down what happens to it.
class PlaceMenu : public BaseMapPopupMenu {
 public:
  PlaceMenu(int32_t type, std::string& story)
      : BaseMapPopupMenu(&PopupMenuItemFilter::Instance()), type(type), story(story) {}
  int32_t MenuType() const override { return type; }
  // Not cleared on hiding, so a test can still compare the windows of a menu that is gone.
  ItemList shown;

 protected:
  PopupMenuItemDataList GetPopupMenuItemDataList(IPopupMenuData& data) override {
    // The cast is unchecked: whatever is shown through this menu has to be a Place.
    return static_cast<Place&>(data).items;
  }
  void OnShowItem(IPopupMenuData& data, const ItemList& list) override {
    // The base class does the actual showing and has to be called, or the windows would only be
    // recorded.
    BaseMapPopupMenu::OnShowItem(data, list);
    shown = list;
    story += "items ";
  }
  void OnHideItem(const ItemList& list) override { story += "hide" + std::to_string(list.size()) + " "; }
  bool OnClickItem(const BaseMapPopupMenuItemData& item, IPopupMenuData&, bool) override {
    // Writes what follows the first underscore of the id. An id without one is written whole,
    // because npos + 1 is 0.
    story += item.ItemId.substr(item.ItemId.find('_') + 1) + " ";
    // False keeps the menu open after the tap, true lets it close. Info is the one button that
    // leaves it open.
    return item.ItemId != PopupMenuAsset::Info;
  }
  void OnDispose() override { story += "dispose "; }

 private:
  int32_t type;
  // Belongs to the fixture's base class, which is built before this menu and so can lend it the
  // string.
  std::string& story;
};

}  // namespace

class MenuTest : public EffectScreen {
 protected:
  MenuTest() {
    Object& sceneCamera = Object::Create("Camera");
    sceneCamera.tag = "MainCamera";
    sceneCamera.SetPosition({0, 0, -10});
    Camera& camera = sceneCamera.Add<Camera>();
    camera.cullingMask = 1;
    camera.orthographic = true;
    // Half the height of the view. The 10.8 units of the whole height match 1080 on the screen,
    // which is why tests divide screen places by 100.
    camera.orthographicSize = 5.4f;
    Object::Create("InfoContainer", &layer.object);
    // The menu hangs its root and windows below this, so it has to exist before a menu is shown.
    AddHere<HUDRoot>("HUD");
    Listen<ME_ShowMapMenu>("show ");
    Listen<ME_CloseMapMenu>("close ");
    manager.RegisterPopupMenu(menu);
  }

  template <class T>
  void Listen(const char* what) {
    // Events go into the same string as the menu's own callbacks, so one comparison checks the
    // order of both.
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<T>(), [this, what](const Frame::Notification&) { story += what; }, "test");
  }
  void Show(std::initializer_list<const char*> ids) {
    PopupMenuItemDataList items;
    for (const char* id : ids) items.push_back(std::make_shared<ButtonPopupMenuItemData>(id));
    Show(std::move(items));
  }
  void Show(PopupMenuItemDataList items) {
    auto place = std::make_shared<Place>();
    place->items = std::move(items);
    manager.ShowPopupMenu(place, *target);
  }
  // From the tapped thing.
  static Vector3 ButtonOf(const PopupMenuItemWindowPtr& item) {
    // The cast throws if the menu made another kind of window. The places of both objects are
    // added up, so it doesn't matter which of them the slide moves.
    auto& window = dynamic_cast<ButtonPopupMenuItemWindow&>(*item);
    return item->ItemObj()->LocalPosition() + window.iconContainer->object.LocalPosition();
  }

  // On the screen, from its middle.
  Vector2 PlaceOf(const PopupMenuItemWindowPtr& item) const {
    auto& window = dynamic_cast<ButtonPopupMenuItemWindow&>(*item);
    return Vector2(root.object.PointToLocal(window.iconContainer->object.Position()));
  }

  PopupMenuManager& manager = PopupMenuManager::Instance();
  std::shared_ptr<PlaceMenu> menu = std::make_shared<PlaceMenu>(0, story);
  // Becomes empty when the object is destroyed, and can then be set to a new one.
  Ref<Object> target = &Object::Create("Target");
};

TEST_F(MenuTest, ButtonsSlideInBelowTheTappedThingAndAnswerTaps) {
  target->SetPosition({1, 2, 0});
  Show({PopupMenuAsset::Info, PopupMenuAsset::GatherOccupy, PopupMenuAsset::Attack});
  EXPECT_EQ(Told(), "items show ");
  ASSERT_EQ(menu->shown.size(), 2u) << "what the filter refuses takes no place";
  EXPECT_EQ(ButtonOf(menu->shown[0]), Vector3(-93, -1000, 0)) << "they flash up before they slide in";
  Pass(0.2);
  EXPECT_EQ(ButtonOf(menu->shown[0]), Vector3(-93, -400, 0));
  EXPECT_EQ(ButtonOf(menu->shown[1]), Vector3(93, -400, 0));
  EXPECT_TRUE(manager.IsActive() && manager.IsVisible());

  // Noted while the menu is open, because the last tap goes to the same place after it has closed
  // and must then do nothing.
  Vector2 info = PlaceOf(menu->shown[0]), attack = PlaceOf(menu->shown[1]);
  Tap(info);
  EXPECT_EQ(Told(), "Info ");
  EXPECT_TRUE(manager.IsActive());
  Tap(attack);
  // The button answers first, then the closing is announced, and the windows are hidden last.
  EXPECT_EQ(Told(), "Attack close hide2 ");
  EXPECT_FALSE(manager.IsActive());
  Tap(attack);
  EXPECT_EQ(Told(), "");
}

TEST_F(MenuTest, MenuStaysWithWhatLeavesTheScreen) {
  // 9.7 units are 970 on the screen, just past the right edge at 960.
  target->SetPosition({9.7f, 1, 0});  // half of a land is still to be seen there
  Show({PopupMenuAsset::Info});
  Pass(0.2);
  Vector2 before = PlaceOf(menu->shown[0]);
  EXPECT_TRUE(menu->shown[0]->ItemObj()->IsActiveInScene());
  target->SetPosition({-3, 1, 0});
  Pass(0.2);
  // The target went from 9.7 to -3, which is 12.7 units or 1270 on the screen, and the button has
  // to go the same way.
  EXPECT_LT(glm::distance(PlaceOf(menu->shown[0]), before - Vector2(1270, 0)), 1.5f);
}

// Wherever the thing is, all buttons can be touched, it stays in sight, and nothing moves that the player may touch next.
TEST_F(MenuTest, AMenuStandsWhereThereIsRoom) {
  auto& dialog = Add<DrawPanel>("Dialog", {0, 330});
  // One step above the menu's layer, so that the dialog's collider gets the touches where both
  // overlap. It covers x from -300 to 300 and y from 250 to 410, the area tested below.
  dialog.SetDepth(layer.Depth() + 1);
  dialog.object.Add<BoxCollider>().size = {600, 160, 1};
  // Open ground, a thing with the dialog right above it, and things at edges and corners, where
  // the usual place has no room.
  for (Vector2 thing : {Vector2(0, -100), Vector2(0, 150), Vector2(0, 520), Vector2(940, 0),
                        Vector2(-940, 520), Vector2(0, -500), Vector2(940, -500)}) {
    SCOPED_TRACE(testing::Message() << "the thing is at " << thing.x << ", " << thing.y);
    target->SetPosition(Vector3(thing / 100.0f, 0));
    Show({PopupMenuAsset::Info, PopupMenuAsset::Recon, PopupMenuAsset::Attack});
    Pass(0.2);
    for (const PopupMenuItemWindowPtr& item : menu->shown) {
      const Vector2 button = PlaceOf(item), way = glm::abs(button - thing);
      // The screen reaches to 960 and 540. The 60 units less leave room for the button around its
      // middle.
      EXPECT_TRUE(std::abs(button.x) < 900 && std::abs(button.y) < 480) << button.x << " " << button.y;
      EXPECT_TRUE(way.x > 70 || way.y > 70) << "it hides its thing";
      EXPECT_FALSE(std::abs(button.x) < 300 && std::abs(button.y - 330) < 80)
          << "the dialog takes its touches";
    }
    // Only the first thing has to have its button above it. For the others the first half is
    // already true.
    EXPECT_TRUE(thing.y != -100 || PlaceOf(menu->shown[1]).y > thing.y) << "it stands above, where it can";
  }
}

TEST_F(MenuTest, AMenuCanBeReadInASmallUprightWindow) {
  TheDevice().screenWidth = 420;
  TheDevice().screenHeight = 800;
  // The root has to take in the new screen size before a menu is laid out in it.
  root.UpdateScale();
  for (const auto& ids : {std::initializer_list<const char*>{PopupMenuAsset::Info},
                          {PopupMenuAsset::Info, PopupMenuAsset::Train, PopupMenuAsset::Cure,
                           PopupMenuAsset::Recon, PopupMenuAsset::Build, PopupMenuAsset::Attack}}) {
    Show(ids);
    Pass(0.2);
    for (const PopupMenuItemWindowPtr& item : menu->shown) {
      const auto& window = dynamic_cast<ButtonPopupMenuItemWindow&>(*item);
      // Corners 0 and 2 lie opposite each other, so they give the left and the right end of the
      // button.
      const Corners button = window.iconContainer->WorldCorners();
      const float side = root.Size().x / 2;
      EXPECT_GE(root.object.PointToLocal(button[0]).x, -side);
      EXPECT_LE(root.object.PointToLocal(button[2]).x, side);
      // The scale of the menu turned into pixels of the screen. With a factor of 0.5, for example,
      // a font of size 20 would be 10 pixels high and just pass.
      const float size = item->ItemObj()->Parent()->LocalScale().x / root.PixelSizeAdjustment();
      EXPECT_GT(static_cast<float>(window.label->FontSize()) * size, 9.5f) << menu->shown.size();
    }
  }
}

TEST_F(MenuTest, AMenuLeavesOpenWhatThePlayerMayWantNext) {
  target->SetPosition({0, 0, 0});
  const Vector2 above(0, 170), below(0, -170);
  // Runs with both sides swapped, so a menu that simply prefers one side fails in one of the two
  // rounds.
  for (const auto& [more, less] : {std::pair(above, below), std::pair(below, above)}) {
    auto place = std::make_shared<Place>();
    place->items = {std::make_shared<ButtonPopupMenuItemData>(PopupMenuAsset::Info)};
    // Three sides weigh 50 and the fourth keeps the default weight. The test doesn't demand that
    // fourth side, only that the button keeps away from the heavier of the first pair.
    manager.ShowPopupMenu(place, *target,
                          {{.place = Vector3(more / 100.0f, 0), .weight = 50},
                           {.place = Vector3(less / 100.0f, 0)},
                           {.place = {1.7f, 0, 0}, .weight = 50},
                           {.place = {-1.7f, 0, 0}, .weight = 50}});
    Pass(0.2);
    const Vector2 button = PlaceOf(menu->shown[0]);
    EXPECT_GT(glm::distance(button, more), 100) << button.x << " " << button.y;
    EXPECT_LT(glm::length(button), 500) << "it stands by its thing";
  }
}

TEST_F(MenuTest, OneMenuGivesWayToTheNextAndLendsItItsWindows) {
  manager.HidePopupMenu(false);
  EXPECT_EQ(Told(), "") << "there is nothing to close yet";
  Show({PopupMenuAsset::Info, PopupMenuAsset::Attack});
  auto before = menu->shown;
  Show({PopupMenuAsset::Train, PopupMenuAsset::Cure, PopupMenuAsset::Info});
  // The old menu is closed and hidden completely before the items of the next one appear.
  EXPECT_EQ(Told(), "items show close hide2 items show ");
  // The same window objects, not just equal ones: what the first menu gave back is used again.
  EXPECT_EQ(menu->shown[0], before[0]);
  EXPECT_EQ(menu->shown[1], before[1]);
  Pass(0.2);
  // -181 is the first place in a row of three. In the row of two, where this window began, it was
  // -93.
  EXPECT_EQ(ButtonOf(menu->shown[0]), Vector3(-181, -400, 0)) << "the earlier slide goes on";

  auto unknown = std::make_shared<Place>();
  // No menu is registered under 9. The open menu still closes, but nothing follows it.
  unknown->type = 9;
  manager.ShowPopupMenu(unknown, *target);
  EXPECT_EQ(Told(), "close hide3 ");
  // Without data nothing happens at all: the next story begins with the items of the menu after
  // it.
  manager.ShowPopupMenu(nullptr, *target);

  Show({PopupMenuAsset::Info});
  // True also disposes of the registered menus and forgets them, so showing does nothing until one
  // is registered again. False, as used at the start, keeps them.
  manager.HidePopupMenu(true);
  EXPECT_EQ(Told(), "items show close hide1 dispose ");
  Show({PopupMenuAsset::Info});
  EXPECT_EQ(Told(), "") << "its menus are to be registered again";
  manager.RegisterPopupMenu(menu);
  Show({PopupMenuAsset::Info});
  EXPECT_EQ(Told(), "items show ");
}

TEST_F(MenuTest, MenuClosesWithItsTargetAndSurvivesItsScene) {
  Show({PopupMenuAsset::Attack});
  Destroy(target);
  Pass(0.1);
  EXPECT_EQ(Told(), "items show close hide1 ");

  target = &Object::Create("Target");
  Show({PopupMenuAsset::Attack});
  // The manager lives on while its windows are gone. It has to notice this and make new ones under
  // the next HUD instead of using the old ones again.
  Destroy(HUDRoot::Get().go);  // with the menu's root and its windows
  Pass(0.1);
  EXPECT_FALSE(manager.IsActive());
  AddHere<HUDRoot>("HUD");
  // Drops what was told while the HUD went away, so that the next check sees the new menu alone.
  Told();
  Show({PopupMenuAsset::Attack, PopupMenuAsset::Info});
  EXPECT_EQ(Told(), "items show ");
  Pass(0.2);
  EXPECT_TRUE(menu->shown[1]->ItemObj()->IsActiveInScene());
}

TEST_F(MenuTest, EveryNumberOfButtonsHasItsRow) {
  struct Case {
    int32_t count;
    std::vector<float> across;
    float up;
  };
  // Rows of one and four stand below the thing at -400, rows of five and six above it at 205. The
  // row of five is numbered from right to left.
  for (const Case& c :
       {Case{1, {0}, -400}, Case{4, {-224, -82, 90, 211}, -400}, Case{5, {800, 400, 0, -400, -800}, 205},
        Case{6, {-450, -270, -90, 90, 270, 450}, 205}})
    for (int32_t i = 0; i < c.count; i++)
      EXPECT_EQ(PopupMenuAsset::GetLayerOneMenuButtonStyle(i, c.count).bgPos, Vector3(c.across[i], c.up, 0));
  // Has to exist before the calls whose errors it counts.
  LogCapture log;
  // A row of eight, and the second button in a row of one, get the place of a single button, (0,
  // -400, 0). The three calls log two errors between them.
  EXPECT_EQ(PopupMenuAsset::GetLayerOneMenuButtonStyle(0, 8).bgPos, Vector3(0, -400, 0));
  EXPECT_EQ(PopupMenuAsset::GetLayerTwoMenuButtonStyle(1, 1).bgPos, Vector3(0, -400, 0));
  EXPECT_EQ(PopupMenuAsset::GetLayerTwoMenuButtonStyle(4, 6).bgPos, Vector3(-275, 0, 0));
  EXPECT_EQ(log.Count(LogKind::Error), 2);
}

TEST_F(MenuTest, ButtonsShowTheirState) {
  auto hint = std::make_shared<ButtonPopupMenuItemData>(PopupMenuAsset::Attack);
  hint->needHintAnimation = true;
  hint->iconSize = 40;
  auto refused = std::make_shared<ButtonPopupMenuItemData>(PopupMenuAsset::Occupy, false);
  refused->disableEffect = true;
  // The second round gets used windows, so anything that the first one left on them would show.
  for (int show = 0; show < 2; show++) {
    Show(PopupMenuItemDataList{hint, refused});
    auto& beating = dynamic_cast<ButtonPopupMenuItemWindow&>(*menu->shown[0]);
    auto& red = dynamic_cast<ButtonPopupMenuItemWindow&>(*menu->shown[1]);
    Object& button = beating.iconContainer->object;
    // The larger side gets the wanted size, so the picture keeps its proportions.
    EXPECT_EQ(std::max(beating.icon->Width(), beating.icon->Height()), 40);
    EXPECT_NE(beating.icon->GetSprite(), nullptr) << "its picture is missing";
    EXPECT_EQ(red.label->GetColor(), Color(1, 0, 0, 1));
    EXPECT_TRUE(red.icon->Disabled());
    EXPECT_FALSE(red.BoxCollider()->IsEnabled());
    // One beat takes 1.6 seconds: up to 1.2 after 0.8, back to 1 after another 0.8. The 0.4 that
    // follow stop it in the middle of a rise, so hiding has to reset the scale itself.
    Pass(0.8);
    EXPECT_NEAR(button.LocalScale().x, 1.2f, 0.02f);
    Pass(0.8);
    EXPECT_NEAR(button.LocalScale().x, 1, 0.02f);
    Pass(0.4);
    manager.HidePopupMenu(false);
    EXPECT_EQ(button.LocalScale(), Vector3(1));
    Pass(0.4);
    EXPECT_EQ(button.LocalScale(), Vector3(1)) << "an idle window beats on";
  }
}

TEST_F(MenuTest, AttackTellsWhatToExpect) {
  auto attack = std::make_shared<FightButtonPopupMenuItemData>(PopupMenuAsset::Attack, -1, "menu_icon_zdl_2");
  Show(PopupMenuItemDataList{attack});
  // Stays in use through all later menus of this test, because each of them gets the same window
  // again.
  auto& window = dynamic_cast<FightButtonPopupMenuItemWindow&>(*menu->shown[0]);
  EXPECT_EQ(window.powerLabel->Text(), "??");
  EXPECT_NE(window.powerIcon->GetSprite(), nullptr);

  // Answers by the x of the tile: 4 has a full target, 5 one whose power isn't known, and others
  // have none.
  FightButtonPopupMenuItemWindow::SetTargetSource(
      [](Vector2Int tile) -> std::optional<FightButtonPopupMenuItemWindow::Target> {
        if (tile.x == 5) return FightButtonPopupMenuItemWindow::Target{.name = "Grimwater", .power = -1};
        if (tile.x != 4) return {};
        return FightButtonPopupMenuItemWindow::Target{"Millbrook", 1500, 50, 2, true};
      });
  attack->power = 1500;
  attack->tile = {9, 9};
  Show(PopupMenuItemDataList{attack});
  // Without a target at the tile the button's own power is shown, in short form.
  EXPECT_EQ(window.powerLabel->Text(), "1.5K");
  attack->tile = {4, 9};
  Show(PopupMenuItemDataList{attack});
  // The target's power is written in full. Its difficulty counts from 0, so 2 lights the third
  // mark.
  EXPECT_EQ(window.powerLabel->Text(), "1500");
  EXPECT_EQ(window.nameLvLabel->Text() + window.rewardNum->Text(), "Millbrook50");
  EXPECT_TRUE(window.difficulty_3->IsActive() && !window.difficulty_1->IsActive());
  EXPECT_TRUE(window.guideFinger->IsActive());
  attack->tile = {5, 9};
  Show(PopupMenuItemDataList{attack});
  // The button's own power is still 1500 here, but the unknown power of the target comes first.
  EXPECT_EQ(window.powerLabel->Text() + window.targetPower->Text(), "????") << "no scout has been there";
}

}  // namespace HotFix_Project
