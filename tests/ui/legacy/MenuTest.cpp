// The older menus, buttons and inputs.
#include "engine/base/Log.h"
#include "engine/kit/Touching.h"
#include "tests/ui/panel/PanelScreen.h"
#include "ui/legacy/Buttons.h"
#include "ui/legacy/ContextMenu.h"
#include "ui/legacy/PopupMenus.h"
#include "ui/popupmenu/ButtonPopupMenuItem.h"

namespace Legacy {
using namespace HotFix_Project;
using namespace Engine;

namespace {

constexpr int32_t sharedType = 21;  // the map's menus have buttons of this type, too

struct Item : AbstractPopupMenuItem {
  using AbstractPopupMenuItem::AbstractPopupMenuItem;
  int32_t type() const override { return sharedType; }
};
// Makes items from the same asset as the newer button menus, so a pool that went by asset or type
// alone would mix them up. Each destroyed item is told, which lets a test count them.
struct MadeItems : AbstractPopupMenuItemFactory {
  MadeItems() : AbstractPopupMenuItemFactory(ButtonPopupMenuItemWindow::ASSET_PATH) {}
  IPopupMenuItemPtr DoCreateMenuItem(Object* object) const override { return std::make_shared<Item>(object); }
  void BeforeDestroyMenuItem(IPopupMenuItem&) const override { PanelScreen::story += "destroy "; }
};
struct Data : AbstractPopupMenuItemData {
  explicit Data(std::string name) { id = std::move(name); }
  int32_t type() const override { return sharedType; }
  const IPopupMenuItemFactory& factory() const override {
    // One factory for all data, handed out by reference, so it has to live longer than any of
    // them.
    static const MadeItems made;
    return made;
  }
};
struct Place : IPopupMenuData {
  int32_t MenuType() const override { return 7; }
};
// Knows two refusals: "hidden" gets no item at all, while "no" is shown but can't be executed.
struct Filter : IPopupMenuItemFilter {
  bool ShouldShowItem(const IPopupMenuData&, const IPopupMenuItemData& data) const override {
    return data.ItemId != "hidden";
  }
  bool CanExecute(const IPopupMenuData&, const IPopupMenuItemData& data) const override {
    return data.ItemId != "no";
  }
  std::string GetNotice(const IPopupMenuData&, const IPopupMenuItemData&) const override { return "Not now"; }
};

// Writes each step of the menu into the story, so the tests can check their order: items created,
// arranged, before show, show, hide. What it offers is set from outside before each Show.
struct Menu : AbstractPopupMenu {
  using AbstractPopupMenu::AbstractPopupMenu;
  std::vector<std::string> offers;
  ItemList shown;

  int32_t menuType() const override { return 7; }
  PopupMenuItemDataList GetMenuItemDataList(IPopupMenuData&) override {
    PopupMenuItemDataList list;
    for (const std::string& offer : offers) list.push_back(std::make_shared<Data>(offer));
    return list;
  }
  void OnCreateItem(IPopupMenuData&, IPopupMenuItem& item) override {
    PanelScreen::story += item.ItemData->ItemId + " ";
  }
  void ArrangeItems(const ItemList&) override { PanelScreen::story += "arrange "; }
  void BeforeShow(IPopupMenuData&, const ItemList&) override { PanelScreen::story += "before "; }
  void OnShow(IPopupMenuData&, const ItemList& items) override {
    // Kept so that a test can click items after Show has returned.
    shown = items;
    PanelScreen::story += "show ";
  }
  void OnHide(const ItemList& items) override {
    PanelScreen::story += "hide" + std::to_string(items.size()) + " ";
  }
  bool OnMenuItemClick(int32_t index, IPopupMenuItem&, const IPopupMenuItemData& item, IPopupMenuData&,
                       bool canExecute) override {
    PanelScreen::story += std::to_string(index) + item.ItemId + (canExecute ? "! " : "? ");
    // The answer decides whether the menu closes: true hides it after the click, false leaves it
    // open.
    return canExecute;
  }
};

}  // namespace

class Menus : public PanelScreen {
 protected:
  Object& layer = UIManager::GetInst()->popLayer->object;
  Object& Make(const char* name) {
    Object& object = Object::Create(name, &layer);
    // Set by hand to put the object on the layer of its parent.
    object.layer = layer.layer;
    return object;
  }
};

TEST_F(Menus, OfferWhatTheFilterLetsThrough) {
  Filter filter;
  Menu menu(&filter);
  auto place = std::make_shared<Place>();
  menu.offers = {"hidden"};
  // With its only offer filtered out, the menu still goes through all steps, with an empty list.
  menu.Show(place, layer);
  EXPECT_EQ(Story(), "arrange before show ");
  menu.offers = {"go", "hidden", "no"};
  menu.Show(place, layer);
  EXPECT_EQ(Story(), "go no arrange before show ");
  // Objects are named by their position among the shown items: "no" is the third offer but the
  // second item, so "1".
  EXPECT_EQ(menu.shown[1]->go->name, "1");
  EXPECT_EQ(Menu::GetActiveMenuItemViewCount(menu.shown), 2);
  Ref<Object> first = menu.shown[0]->go;

  // Clicked without the right to execute, the item is told with "?" and the menu stays open, as
  // the next click shows.
  menu.shown[1]->OnClickItemAction(*menu.shown[1]);
  EXPECT_EQ(Story(), "1no? ");
  menu.shown[0]->OnClickItemAction(*menu.shown[0]);
  EXPECT_EQ(Story(), "0go! hide2 ");
  EXPECT_FALSE(first->IsActive());
  menu.Hide();
  menu.offers = {"a", "b", "c"};
  // Two windows wait from the first time and a third has to be made for "c".
  menu.Show(place, layer);
  EXPECT_EQ(menu.shown[0]->go, first);  // lent again, and to one place only
  EXPECT_NE(menu.shown[2]->go, first);
  menu.Show(place, layer);
  Story();
  menu.Hide();
  // The last Show came while the menu was open. Just three windows are destroyed in the end, so
  // the second set was made of the same ones.
  PopupMenuItemPoolManager::instance().Dispose();
  EXPECT_EQ(Story(), "hide3 destroy destroy destroy ");
}

TEST_F(Menus, HaveWindowsOfTheirOwn) {
  // Both namespaces have a pool manager of this name. Inside Legacy the plain name means the older
  // one; the newer one needs its namespace in front.
  IPopupMenuItemPtr older = PopupMenuItemPoolManager::instance().Spawn(std::make_shared<Data>("a"));
  PopupMenuItemPoolManager::instance().Recycle(older);
  // Type and asset are the same as those of the older window that waits, yet the newer pool must
  // make its own kind. Afterwards the older window is still there for its own pool.
  auto newer = HotFix_Project::PopupMenuItemPoolManager::Instance().GetMenuItem(
      std::make_shared<ButtonPopupMenuItemData>(PopupMenuAsset::Info));
  EXPECT_TRUE(dynamic_cast<ButtonPopupMenuItemWindow*>(newer.get()));
  EXPECT_EQ(PopupMenuItemPoolManager::instance().Spawn(std::make_shared<Data>("b")), older);
}

TEST_F(Menus, ItemsComeAndGo) {
  using namespace Lullmoth::PopupMenu::Animation;
  // The object itself stands at x 5. The first three animations only scale and leave it there,
  // whatever place they are given; the last three go from 10 to 30.
  const Vector3 from(10, 0, 0), to(30, 0, 0);
  struct Case {
    std::shared_ptr<IPopupMenuItemAnimation> animation;
    Vector3 front, end;  // x, scale along x, and along y
  };
  // The 2 is no length in seconds: with a delay of 0.1 s the run isn't over at 0.56 s but is at
  // 0.66 s, which fits half a second, 1 / 2.
  const Case cases[] = {{std::make_shared<Expand>(to, 2.0f), {5, 0.01f, 1}, {5, 1, 1}},
                        {std::make_shared<Expand>(to, Vector3(0.5f), 2.0f), {5, 0.5f, 0.5f}, {5, 1, 1}},
                        {std::make_shared<ExpandWidth>(to, 2.0f), {5, 0.1f, 1}, {5, 1, 1}},
                        {std::make_shared<ExpandTo>(from, to, 2.0f), {10, 0.01f, 0.01f}, {30, 1, 1}},
                        {std::make_shared<ShrinkTo>(from, to, 2.0f), {10, 1, 1}, {30, 0.01f, 0.01f}},
                        {std::make_shared<FlyingIn>(from, to, 2.0f), {10, 1, 1}, {30, 1, 1}}};
  for (const Case& test : cases) {
    size_t number = static_cast<size_t>(&test - cases);
    Object& object = Make("Item");
    object.SetLocalPosition({5, 0, 0});
    Item item(&object);
    auto state = [&] {
      // Place and both scales packed into one vector, so that a single distance compares all
      // three.
      return Vector3(object.LocalPosition().x, object.LocalScale().x, object.LocalScale().y);
    };
    // An animation gets its target from the item that plays it. Before the first GoFront it has
    // none and refuses.
    EXPECT_FALSE(test.animation->PlayForward()) << "without a target";
    item.GoFront(test.animation);
    EXPECT_LT(glm::distance(state(), test.front), 1e-4f) << number;
    int32_t done = 0;
    auto count = [&](PopupMenuItemAnimation&) { done++; };
    item.PlayForward(test.animation, 0, count);
    Pass(0.2);
    // Turned round after 0.2 s. The way back has ended 0.6 s later and leaves the front state,
    // from which the next run starts.
    item.PlayBackward(test.animation);  // the way there has ended, and isn't told
    Pass(0.6);
    EXPECT_LT(glm::distance(state(), test.front), 1e-4f) << number;
    item.PlayForward(test.animation, 0.1f, count);
    Pass(0.56);
    // Zero also covers the run that was broken off above: its callback must not come late.
    EXPECT_EQ(done, 0) << number;
    Pass(0.1);
    EXPECT_EQ(done, 1) << number;
    EXPECT_LT(glm::distance(state(), test.end), 1e-4f) << number;
  }
}

TEST_F(Menus, ContextMenusFollowOneAnother) {
  struct View : Lullmoth::IMenuView {
    // Stands for what the view was told last: the depth it was shown at, or 0 once hidden.
    int32_t depth = 0;
    Object* sceneObject() const override { return nullptr; }
    void SetData(Lullmoth::MenuItems, std::any) override {}
    void Show(Vector3, int32_t newDepth) override { depth = newDepth; }
    void Hide() override { depth = 0; }
    void Dispose() override {}
  };
  struct Line : Lullmoth::IMenuItem {
    std::string id() const override { return "march"; }
  } line;
  Widget& widget = Make("Panel").Add<DrawPanel>().object.Add<Widget>();
  // The menu opens one above the panel its widget belongs to, so 7 gives 8.
  widget.object.Get<DrawPanel>()->SetDepth(7);
  Frame();
  auto first = std::make_shared<View>(), second = std::make_shared<View>();
  Lullmoth::ContextMenu menu;
  menu.Init([](Widget&) { return Vector3(0); },
            [](Lullmoth::IMenuItem& item, const std::any& data) {
              story += item.id() + std::any_cast<const char*>(data);
            });
  menu.Show(first, &widget, {}, {});
  EXPECT_EQ(first->depth, 8);
  // Only one view is open at a time: showing the second hides the first and stops listening to it.
  // That is why the choice "1" below is not told and "2" is.
  menu.Show(second, &widget, {}, {});
  EXPECT_EQ(first->depth, 0);
  first->onContextItemSelected(line, "1");
  second->onContextItemSelected(line, "2");
  EXPECT_EQ(Story(), "march2");
  LogCapture log;
  // Without a widget there is no place for the menu. It logs this, and the view that was open is
  // hidden all the same.
  menu.Show(first, nullptr, {}, {});
  EXPECT_TRUE(log.Contains("Why widget is null ?"));
  EXPECT_EQ(second->depth, 0);
}

TEST_F(Menus, InputsGoByTheirValidator) {
  struct Short : IInputValidator {
    int32_t most;
    explicit Short(int32_t most) : most(most) {}
    std::string type() const override { return "Short"; }
    std::string defaultTip() const override { return "fine"; }
    int32_t maxChar() const override { return most; }
    char32_t OnValidate(const std::string&, int32_t, char32_t added) const override {
      // A zero drops the character: of the typed "xc" only the "c" reaches the field.
      return added == 'x' ? 0 : added;
    }
    bool IsValid(std::string_view text, std::string& error) const override {
      if (text.size() < 3) error = "short";
      // Counts on the error being empty when it comes in; a text left over from an earlier check
      // would make a good input fail.
      return error.empty();
    }
  };
  // Both components keep validators of their own, so the same type name can stand for different
  // limits. The limit of 100001 reaches its field as 0, the one of 100000 unchanged.
  ValidationInputComponent::RegisterValidator(std::make_shared<Short>(100001));
  ValidationMonsterInputComponent::RegisterValidator(std::make_shared<Short>(100000));
  InputField& field = Make("Field").Add<InputField>();
  InputField& other = Make("Other").Add<InputField>();
  auto& checked = Make("Checked").Add<ValidationInputComponent>();
  auto& monster = Make("Monster").Add<ValidationMonsterInputComponent>();
  checked.type = monster.type = "Short";
  checked.input = &field;
  monster.input = &other;
  checked.useValidateCallback = true;
  checked.onValidResult.Add([](const std::string& text, bool ok, const std::string& error) {
    story += "[" + text + (ok ? "+" : "-") + error + "]";
  });
  Frame();
  EXPECT_EQ(field.characterLimit, 0);
  EXPECT_EQ(other.characterLimit, 100000);
  // The blanks in front are taken off before the check, so the first report is about "ab", which
  // is too short; with the typed "c" it becomes "abc" and passes.
  field.SetValue("  ab");
  field.SetSelected(true);
  Input().Type("xc");
  Frame();
  EXPECT_EQ(field.Value(), "abc");
  EXPECT_EQ(Story(), "[ab-short][abc+]");

  // Changing to an unknown type throws, but a type that was merely set and isn't known falls back
  // to the default validator with a line in the log.
  EXPECT_THROW(checked.ChangeValidator("Long"), std::out_of_range);
  auto& unknown = Make("Unknown").Add<ValidationInputComponent>();
  unknown.type = "Long";
  LogCapture log;
  EXPECT_EQ(unknown.validator().type(), "Default");
  EXPECT_TRUE(log.Contains("Don't have validator of type: Long"));
}

TEST_F(Menus, NumbersStayWithinTheirBounds) {
  auto& picker = Make("Picker").Add<IntSliderInputComponent>();
  InputField& typed = Make("Typed").Add<InputField>();
  Slider& slider = Make("Slider").Add<Slider>();
  picker.numInput = &typed;
  picker.slider = &slider;
  picker.onValueChange.Add([](int32_t value) { story += std::to_string(value) + " "; });
  Frame();
  picker.SetMaxNum(10);
  // With a maximum of 10 the shares give 2.5 and 7.5, which become 2 and 8.
  for (float share : {0.25f, 0.75f}) slider.SetValue(share);  // halves go to the even neighbour
  EXPECT_EQ(Story(), "2 8 ");
  // 15 is cut to the maximum, 10. The second call changes nothing, so it isn't told.
  for (int32_t i = 0; i < 2; i++) picker.SetVaule(15, true, true, true);
  EXPECT_EQ(Story(), "10 ");
  // Three submits but two changes: the number falls from 10 to 0 once, and whichever of "-" and ""
  // finds it at 0 tells nothing.
  for (const char* text : {"-", "", "7"}) {
    typed.SetValue(text);
    typed.Submit();
  }
  EXPECT_EQ(Story(), "0 7 ");  // a lone minus is no number
}

TEST_F(Menus, OlderButtonsFindTheirPartsAndSwell) {
  Object& object = Make("Button");
  SpriteWidget& face = object.Add<SpriteWidget>();
  face.SetSize(200, 100);
  MakeTouchable(face);
  auto& button = object.Add<ScaledLabelSpriteComponent>();
  button.clickAudioId = "click";
  // Mute takes effect by the first frame: the sound id is emptied, so it has to be set before
  // that.
  button.mute = true;
  Frame();
  EXPECT_EQ(button.bgSprite, &face);
  EXPECT_EQ(button.clickAudioId, "");
  // The button is held here. It swells to 1.08 while pressed and goes back to 1 after the release.
  Input().Press({960, 540});
  Pass(0.3);
  EXPECT_FLOAT_EQ(object.LocalScale().x, 1.08f);
  Input().Release();
  Pass(0.3);
  EXPECT_FLOAT_EQ(object.LocalScale().x, 1);
  // With its background disabled the same press no longer swells it.
  button.SetDisableBg(true);
  Input().Press({960, 540});
  Pass(0.3);
  EXPECT_FLOAT_EQ(object.LocalScale().x, 1);
  Object* overlay = ScaledLabelSpriteComponent::GetCachedHighlightGO("TweenColor", 5);
  ASSERT_TRUE(overlay);
  // Given back under its name, the overlay waits there, and the next request gets the same object
  // instead of a new one.
  ScaledLabelSpriteComponent::RecycleHightlightGO("TweenColor", overlay);
  EXPECT_EQ(ScaledLabelSpriteComponent::GetCachedHighlightGO("TweenColor", 5), overlay);
}

}  // namespace Legacy
