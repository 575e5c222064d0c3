/*
 * Builds a page that tries out the Legacy lists, popups, menus and inputs. OnStart prepares
 * resources and texts, fills the lists and then makes Trials, which puts its buttons and inputs on
 * the page and works on the page's own widgets. The row classes draw the Datum they are given,
 * while popups, menus and orders are created when a button asks for them. List clicks and menu
 * choices end as a line in the heard label, the one place where results show.
 */
#include "demo/OlderPage.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "demo/LocalResources.h"
#include "demo/StyledParts.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Style.h"
#include "engine/kit/Touching.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Fields.h"
#include "ui/legacy/AnimatedWidgets.h"
#include "ui/legacy/Buttons.h"
#include "ui/legacy/ContextMenu.h"
#include "ui/legacy/Lists.h"
#include "ui/legacy/PopupActions.h"
#include "ui/legacy/PopupMenus.h"
#include "ui/popupmenu/ButtonPopupMenuItem.h"
#include "ui/widgets/EventListeners.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;
using Legacy::PopupQueueMode;

namespace {

// Adds a handler beside those already there, so calling it twice for one object runs both actions.
void OnClick(Object& object, std::function<void()> action) {
  TouchEvents::Of(object).Click.Add([action = std::move(action)](Object&) { action(); });
}

// Lists

struct Thing {
  std::string name, icon, value;
};

// WindowOf makes these refs members of the row, which is why ThingRow uses them by their bare
// names.
struct ThingRowParts {
  Ref<SpriteWidget> frame, icon;
  Ref<Label> name, value;
};
class ThingRow : public WindowOf<ThingRowParts, Legacy::BaseScriptItemRendererView> {
 public:
  void SetData(const Datum& data) override {
    // The base must take the datum first, because Refresh reads it back through Data().
    BaseScriptItemRendererView::SetData(data);
    Refresh();
  }
  void Refresh() override {
    const Thing* thing = Data().As<Thing>();
    // A datum that is missing or of another type leaves the row as it was.
    if (!thing) return;
    icon->SetSpriteName(thing->icon);
    name->SetText(thing->name);
    value->SetText(thing->value);
  }
  void SetSelected(bool selected) override {
    BaseScriptItemRendererView::SetSelected(selected);
    frame->SetSpriteName(selected ? "rowSelected" : "row");
  }
};

// The base class draws the icon; only the frame changes here with the selection.
class CellRow : public Legacy::IconItemRenderer {
 public:
  void SetSelected(bool selected) override {
    IconItemRenderer::SetSelected(selected);
    go->Get<SpriteWidget>()->SetSpriteName(selected ? "slotGold" : "slot");
  }
};

struct Line {
  std::string text;
  // Puts the bubble at the right edge of the row instead of the left.
  bool isMine;
};
struct LineRowParts {
  Ref<Widget> row;
  Ref<SpriteWidget> bubble;
  Ref<Label> text;
};
// A row of the talk whose height follows from its text: the text is wrapped and measured first,
// then the bubble is fitted around it, and last the row around the bubble.
class LineRow : public WindowOf<LineRowParts, Legacy::BaseScriptItemRendererView> {
 public:
  void SetData(const Datum& data) override {
    BaseScriptItemRendererView::SetData(data);
    const Line* line = data.As<Line>();
    if (!line) return;
    constexpr int32_t aside = 18, above = 12, gap = 10;
    // The row's width is read next, so its anchors have to be brought up to date before that.
    row->UpdateAnchors();
    // The text may take the row's width less 90. The bubble adds 36 to the text, so even the
    // widest one leaves 54 of the row free and shows whose side it is on.
    text->SetOverflowWidth(row->Width() - aside * 5);
    text->SetText(line->text);
    // The size must be taken after SetText, when the text is already wrapped. A text of 200 by 40
    // gives a bubble of 236 by 64 and a row 74 high.
    const Vector2Int size(text->Width() + aside * 2, text->Height() + above * 2);
    // In a row 600 wide, a bubble 236 wide starts at 364 if the line is mine, and its text at 382.
    const float left = line->isMine ? static_cast<float>(row->Width() - size.x) : 0.0f;
    bubble->SetSize(size.x, size.y);
    bubble->object.SetLocalPosition({left, 0, 0});
    // Y grows upwards, so the margin above the text is negative.
    text->object.SetLocalPosition({left + aside, -above, 0});
    row->SetHeight(size.y + gap);
  }
};

constexpr const char* spoken[] = {
    "The northern gate is open.",
    "Who marches with me tonight? We need two more armies and somebody who knows the way.",
    "I do.",
    "Bring food. Last time we had to turn back half a day before the city.",
    "城门已开，出征！",
};

// Popups

class TrialPopup : public Legacy::BaseGamePopupView {
 public:
  static constexpr const char* path = "Res/Prefabs/UI/Common/Component/ConfirmView.prefab";
  using Motion = std::function<std::unique_ptr<Legacy::BasePopupAnimation>()>;

  // The prefab's parts are found by name and dereferenced directly, so each name used here must
  // exist in it.
  TrialPopup(Object& object, const std::string& title, Motion motion, std::function<void()> another)
      : BaseGamePopupView(&object), motion(std::move(motion)) {
    auto part = [&](const char* name) -> Object& { return *uiObject->GetSingleData(name); };
    part("titleLabel").Get<Label>()->SetText(title);
    part("contentLabel").Get<Label>()->SetText("Popups stand behind one another, or wait for their turn.");
    part("cancelButton").GetBelow<Label>(true)->SetText("Close");
    part("okButton").GetBelow<Label>(true)->SetText("One before it");
    // Both buttons do the same as a touch on the mask. What that means is settled by the handler
    // Open adds to onMaskClick, which takes the popup away.
    for (const char* button : {"closeButton", "cancelButton"})
      OnClick(part(button), [this] { onMaskClick(); });
    OnClick(part("okButton"), std::move(another));
    part("cancelButton").SetLocalPosition({-190, 0, 0});
    part("okButton").SetLocalPosition({190, 0, 0});
  }
  ~TrialPopup() override { Destroy(go); }  // it may come back until then

 protected:
  // An empty motion falls back to the animation of the base class.
  std::unique_ptr<Legacy::BasePopupAnimation> MakePanelAnim() const override {
    return motion ? motion() : BaseGamePopupView::MakePanelAnim();
  }

 private:
  Motion motion;
};

// Menus

struct Place : Legacy::IPopupMenuData {
  // Must equal PlaceMenu::menuType(), the menu this place is meant for.
  int32_t MenuType() const override { return 1; }
};

class MenuButton : public WindowOf<ButtonPopupMenuItemParts, Legacy::AbstractPopupMenuItem> {
 public:
  static constexpr const char* path = "Res/Prefabs/UI/MapCore/PopupMenuItem/ButtonPopupMenuItemWindow.prefab";
  explicit MenuButton(Object* object) { MenuButton::InitShow(object); }
  // The same number as in MenuButtonData, so that button and data agree on their kind.
  int32_t type() const override { return 21; }
  Engine::BoxCollider* BoxCollider() const override {
    // Without a background there is no collider to give, and the answer is null.
    return bg ? bg->object.Get<Engine::BoxCollider>() : nullptr;
  }

 protected:
  void ShowData() override {
    if (!data) return;
    // The ItemId serves twice, as the name of the sprite and as the caption.
    icon->SetSpriteName(data->ItemId);
    label->SetText(data->ItemId);
  }
};

struct MenuButtonFactory : Legacy::AbstractPopupMenuItemFactory {
  MenuButtonFactory() : AbstractPopupMenuItemFactory(MenuButton::path) {}
  Legacy::IPopupMenuItemPtr DoCreateMenuItem(Object* object) const override {
    return std::make_shared<MenuButton>(object);
  }
};

// Data for one MenuButton; it also names the factory that builds the button from the prefab.
struct MenuButtonData : Legacy::AbstractPopupMenuItemData {
  using AbstractPopupMenuItemData::AbstractPopupMenuItemData;
  int32_t type() const override { return 21; }
  const Legacy::IPopupMenuItemFactory& factory() const override {
    // One factory serves all the items. It is static because the caller gets a reference that has
    // to outlive this call.
    static const MenuButtonFactory made;
    return made;
  }
};

class PlaceMenu : public Legacy::AbstractPopupMenu {
 public:
  explicit PlaceMenu(Label& heard) : heard(&heard) {}
  int32_t menuType() const override { return 1; }

 protected:
  PopupMenuItemDataList GetMenuItemDataList(Legacy::IPopupMenuData&) override {
    using namespace Lullmoth::PopupMenu::Animation;
    PopupMenuItemDataList items;
    for (const char* icon : {"sword", "eye", "flag"}) {
      // The number of items made so far gives the place: -260, -130 and 0 for the three icons. It
      // has to be read before the item is added.
      const Vector3 place(-260.0f + 130 * static_cast<float>(items.size()), 0, 0);
      // Each button moves out from the middle of the menu to its place.
      auto item = std::make_shared<MenuButtonData>(
          place, std::vector<PopupMenuItemAnimationPtr>{std::make_shared<ExpandTo>(Vector3(0), place, 5.0f)});
      item->id = icon;
      items.push_back(std::move(item));
    }
    return items;
  }
  void OnShow(Legacy::IPopupMenuData&, const ItemList& items) override {
    // The start state is set before the animation runs, so a button doesn't begin from where it
    // last stood.
    for (const auto& item : items) item->ResetAnimStartInfo(0), item->PlayShowAnim(0);
  }
  bool OnMenuItemClick(int32_t, Legacy::IPopupMenuItem&, const Legacy::IPopupMenuItemData& item,
                       Legacy::IPopupMenuData&, bool) override {
    heard->SetText("The menu: " + item.ItemId);
    return true;
  }

 private:
  Ref<Label> heard;
};

// One menu at a time, on a layer.
class MenuManager : public Legacy::IPopupMenuManager {
 public:
  // The menu's own object takes over the layer's number, as the layer it is created under may
  // differ from the default one.
  explicit MenuManager(Object& layer) : root(&Object::Create("Menu", &layer)) { root->layer = layer.layer; }
  bool active() const override { return isShown; }
  bool visible() const override { return isShown; }
  void RegistPopupMenuAgent(std::shared_ptr<Legacy::AbstractPopupMenu> agent) override {
    // Holds a single agent: registering another replaces the one before.
    menu = std::move(agent);
  }
  void ShowMenu(const PopupMenuDataPtr& menuData, Object& target) override {
    // The place is taken once, so the menu doesn't follow a target that moves later. An agent must
    // be registered by then, since the next line uses it unchecked.
    root->SetPosition(target.Position());
    menu->Show(menuData, *root);
    isShown = true;
  }
  void HideMenu(bool) override {
    // The flag is cleared and tested in one step, so hiding twice, or before anything was shown,
    // leaves the menu untouched.
    if (std::exchange(isShown, false)) menu->Hide();
  }

 private:
  Ref<Object> root;
  std::shared_ptr<Legacy::AbstractPopupMenu> menu;
  bool isShown = false;
};

// Keeps the bare pointer to its name, so the text must outlive the order. String literals, as
// OpenOrders passes them, do.
struct Order : Lullmoth::IMenuItem {
  explicit Order(const char* name) : name(name) {}
  std::string id() const override { return name; }
  const char* name;
};

// Buttons below each other.
class OrderView : public Lullmoth::IMenuView {
 public:
  explicit OrderView(Object& layer) : root(&Object::Create("Orders", &layer)) { root->layer = layer.layer; }
  ~OrderView() override { Destroy(root); }
  Object* sceneObject() const override { return root; }
  void SetData(Lullmoth::MenuItems orders, std::any custom) override {
    float y = 0;
    for (const auto& order : orders) {
      Object& button = Object::Create(order->id(), root);
      button.layer = root->layer;
      Styled::MakeButtonFace(button, order->id(), true).SetDepth(3);
      button.GetBelow<Label>(true)->SetDepth(4);
      // The step is taken before use, so the first button stands at -90 and the second at -180,
      // and the root's own place stays free.
      button.SetLocalPosition({0, y -= 90, 0});
      // The order and the custom value are captured by copy, because the click comes long after
      // the arguments of SetData are gone.
      OnClick(button, [this, order, custom] { onContextItemSelected(*order, custom); });
    }
  }
  void Show(Vector3 position, int32_t depth) override {
    root->SetPosition(position);
    // Showing the view again reuses the panel added the first time.
    root->GetOrAdd<DrawPanel>().SetDepth(depth);
  }
  // Only switches the buttons off, and so does Dispose; the object goes with the destructor.
  void Hide() override { root->SetActive(false); }
  void Dispose() override { Hide(); }

 private:
  Ref<Object> root;
};

class ShortName : public Legacy::IInputValidator {
 public:
  std::string type() const override { return "ShortName"; }
  std::string defaultTip() const override { return "3 to 8 letters"; }
  int32_t maxChar() const override { return 8; }
  // A space becomes 0, and any other character is handed back as typed.
  char32_t OnValidate(const std::string&, int32_t, char32_t added) const override {
    return added == ' ' ? 0 : added;
  }
  // The error must come in empty: it is written only on failure, and its emptiness is the answer.
  // "ab" gives "Too short" and false, "abc" leaves it empty and gives true.
  bool IsValid(std::string_view name, std::string& error) const override {
    if (name.size() < 3) error = "Too short";
    return error.empty();
  }
};

}  // namespace

// What the buttons do
struct OlderPage::Trials {
  // Separate bits, so that a popup can ask for several at once. The same values tie the actions
  // made in Actions() to the popups added in Open.
  static constexpr uint32_t dark = 1, timed = 2, animated = 4;

  // The first function tells the context menu which point of a widget to open at, the second hears
  // the chosen order.
  explicit Trials(OlderPage& page) : page(page), popups(*page.popups, Actions(), animated) {
    context.Init([](Widget& widget) { return widget.WorldCenter(); },
                 [this](Lullmoth::IMenuItem& item, const std::any&) {
                   // The order's name is read before Hide, while the item is certain to exist.
                   this->page.heard->SetText("The order: " + item.id());
                   context.Hide();
                 });
  }
  // The shared manager holds a menu that refers to this page's layer and label, so it must not
  // outlast them. With it gone, OpenMenu makes a new one for the next page.
  ~Trials() { Legacy::PopupMenuManager::SetImpl(nullptr); }

  // Static because it runs while the members are still being set up. The actions are pushed one by
  // one since unique_ptrs can't be copied out of an initializer list.
  static Legacy::DefaultPopupManagerImplement::Handles Actions() {
    Legacy::DefaultPopupManagerImplement::Handles actions;
    actions.push_back(std::make_unique<Legacy::AddBlackMaskPopupAction>(
        dark, "Res/Prefabs/UI/Common/Component/BlackMask.prefab"));
    actions.push_back(std::make_unique<Legacy::AutoHidePopupAction>(timed));
    return actions;
  }

  // Loads a fresh popup object for each call. An empty motion means the usual animation, and 0
  // seconds means that the popup stays until it is closed.
  void Open(const std::string& title, PopupQueueMode queue, TrialPopup::Motion motion = {},
            float seconds = 0) {
    page.popups->object.SetPosition(UIUtil::Root()->object.Position());  // they cover the whole screen
    Object* object = ResourcesManager::LoadSceneObject(TrialPopup::path, true);
    if (!object) return;
    // The second button calls Open again from inside the popup, so such popups can be stacked
    // without end.
    auto view = std::make_shared<TrialPopup>(*object, title, std::move(motion), [this] {
      Open("This one first", PopupQueueMode::QueueFrontShow);
    });
    // Captures a bare pointer on purpose of ownership: a shared_ptr kept in the view's own event
    // would hold the view alive for good.
    view->onMaskClick.Add([this, popup = view.get()] { popups.RemovePopup(popup, false); });
    // Dark and animated give 5 for a plain popup; "Brief" with its 2 seconds adds timed and gives
    // 7, and the last argument carries the seconds for that action.
    popups.AddPopup(view, dark | animated | (seconds > 0 ? timed : 0), queue, {{timed, seconds}});
  }

  void OpenMenu(Object& target) {
    // The manager and its menu are made at the first touch and serve the later ones.
    if (!Legacy::PopupMenuManager::instance()) {
      Legacy::PopupMenuManager::SetImpl(std::make_unique<MenuManager>(page.popups->object));
      Legacy::PopupMenuManager::instance()->RegistPopupMenuAgent(std::make_shared<PlaceMenu>(*page.heard));
    }
    Legacy::PopupMenuManager::instance()->ShowMenu(std::make_shared<Place>(), target);
  }
  void OpenOrders(Object& target) {
    // A new view for each opening, with the two orders and no custom value.
    context.Show(std::make_shared<OrderView>(page.popups->object), target.Get<Widget>(),
                 {std::make_shared<Order>("March"), std::make_shared<Order>("Wait")}, {});
  }

  void MakeButtons(Object& body);
  void MakeInputs(Object& body);

  OlderPage& page;
  Legacy::DefaultPopupManagerImplement popups;
  Lullmoth::ContextMenu context;
};

void OlderPage::Trials::MakeButtons(Object& body) {
  // Makes one button with caption and handler. The action receives the button itself, since menus
  // and coins need to know where it stands.
  auto add = [&](const char* caption, std::function<void(Object&)> action) {
    Object& button = Object::Create(caption, &body);
    button.layer = body.layer;
    Styled::MakeButtonFace(button, caption, true).SetSize(152, 74);
    button.Add<Legacy::ScaledLabelSpriteComponent>().SetValue();
    // The reference captured here is to the created object and not to the local name, so it still
    // holds after this function has returned.
    OnClick(button, [&button, action = std::move(action)] { action(button); });
  };
  add("Popup", [this](Object&) { Open("A popup", PopupQueueMode::NoQueue); });
  add("Two", [this](Object&) {
    Open("The first", PopupQueueMode::QueueBack);
    Open("The second", PopupQueueMode::QueueBack);
  });
  add("Fade", [this](Object&) {
    Open("It fades", PopupQueueMode::NoQueue,
         [] { return std::make_unique<Legacy::FloatingPopupAnimation>(); });
  });
  add("Fly", [this](Object&) {
    Open("It flies", PopupQueueMode::NoQueue,
         [] { return std::make_unique<Legacy::FlyingPopupAnimation>(Vector3(-1600, 0, 0), Vector3(0)); });
  });
  // The empty motion only fills the place before the seconds.
  add("Brief", [this](Object&) { Open("It goes by itself", PopupQueueMode::NoQueue, {}, 2); });
  add("Menu", [this](Object& button) { OpenMenu(button); });
  add("Orders", [this](Object& button) { OpenOrders(button); });
  add("Screen", [this](Object&) {
    // Assigned and not added, so repeated touches don't pile up handlers. It is set before the
    // background appears, and a tap then hides it again.
    page.background->onTap = [this] { page.background->object.SetActive(false); };
    page.background->object.SetActive(true);
  });
  add("Again", [this](Object&) {
    // Rewound first, as a reveal that has run to its end would otherwise start from there.
    page.reveal->ResetToBeginning();
    page.reveal->Play();
  });
  add("Coins", [this](Object& button) {
    Legacy::CoinsAnimation::Play(0, button.Position(), page.heard->WorldCenter(), 8);
  });
}

void OlderPage::Trials::MakeInputs(Object& body) {
  auto part = [&](const char* name, Object& parent) -> Object& {
    Object& made = Object::Create(name, &parent);
    made.layer = parent.layer;
    return made;
  };
  // Registered before the component below asks for it by the name "ShortName", which must match
  // ShortName::type().
  Legacy::ValidationInputComponent::RegisterValidator(std::make_shared<ShortName>());
  Object& name = part("Name", body);
  name.Add<Widget>().SetSize(350, 112);
  auto& checked = name.Add<Legacy::ValidationInputComponent>();
  checked.input = &Styled::AddInput(name, "Field", 350);
  checked.input->defaultText = "A name";
  // The label starts empty and sits 58 below the field.
  checked.errorLabel = &Styled::MakeLabel(part("Tip", name), "");
  checked.errorLabel->object.SetLocalPosition({0, -58, 0});
  checked.correctColor = Style::Current().parchment.Of(Tone::Muted);
  checked.errorColor = Style::Current().parchment.Of(Tone::Bad);
  checked.type = "ShortName";
  checked.useValidateCallback = true;
  // Comes last, when the input, label, colours and type are all in place.
  checked.Reset();

  Object& number = part("Number", body);
  number.Add<Widget>().SetSize(350, 150);
  number.Add<Flow>().gap = Vector2(16);
  auto& picker = number.Add<Legacy::IntSliderInputComponent>();
  // Gives back the address of the component on the new object, which stays valid as long as that
  // object does.
  auto button = [&](const char* caption) {
    Object& made = part(caption, number);
    Styled::MakeButtonFace(made, caption).SetSize(74, 74);
    auto& face = made.Add<Legacy::ScaledLabelSpriteComponent>();
    face.SetValue();
    return &face;
  };
  picker.subBtn = button("–");
  picker.numInput = &Styled::AddInput(number, "Typed", 140);
  picker.addBtn = button("+");
  picker.slider = &Styled::AddSlider(number, "Slider", 340);
  // The limit is set before the value, so 12 is held against 50.
  picker.SetMaxNum(50);
  picker.SetVaule(12, true, true, false);
}

OlderPage::OlderPage() = default;
// Stands below the full definition of Trials, which the page owns through playing and has to
// destroy.
OlderPage::~OlderPage() = default;

// The order matters: resources and texts come before the lists and buttons that use them, and
// Trials must exist before its buttons and inputs are made.
void OlderPage::OnStart() {
  UseLocalResources();
  LocalizationManager::Init();
  FillLists();
  playing = std::make_unique<Trials>(*this);
  Object& body = trials->GetBelow<Flow>()->object;
  playing->MakeButtons(body);
  playing->MakeInputs(body);
}

void OlderPage::FillLists() {
  // Reports clicks on a list in the heard label and ignores its other events. Index() counts from
  // 0, so the first soldier is told as "Soldier: 1".
  auto tell = [this](auto& list, const char* name) {
    list.onItemEvent.Add([this, name](Legacy::IItemRenderer& row, const std::string& event, const std::any&) {
      if (event == Legacy::ItemRendererEventNames::CLICK)
        heard->SetText(Format("{0}: {1}", {name, ToText(row.Index() + 1)}));
    });
  };
  // Both lists use the same kind of row, so they share one factory.
  army->itemFactory = skills->itemFactory = std::make_shared<Legacy::GenericItemRendererFactory<ThingRow>>();
  std::vector<Thing> soldiers;
  constexpr const char* arms[][2] = {
      {"Sword", "sword"}, {"Archer", "bow"}, {"Rider", "horse"}, {"Guard", "shield"}};
  for (int32_t i = 0; i < 1000; i++) {
    // Multiplying by 7 shuffles the order: 0, 3, 2, 1 and round again, so Sword, Guard, Rider,
    // Archer.
    const auto& [name, icon] = arms[i * 7 % 4];
    // The value stays between 100 and 999: the first is 100, the second 137, and the 26th is 125,
    // as 925 wraps to 25.
    soldiers.push_back({Format("{0} {1}", {name, ToText(i + 1)}), icon, ToText(100 + i * 37 % 900)});
  }
  army->SetDataList(MakeDataList(soldiers));
  skills->ShowFromStart(MakeDataList(std::vector<Thing>{{"Strength", "sword", "84"},
                                                        {"Defence", "shield", "62"},
                                                        {"Sight", "eye", "17"},
                                                        {"Speed", "horse", "40"}}));
  tell(*army, "Soldier");
  tell(*skills, "Skill");

  using Icons = std::vector<std::string>;
  // Lists of different classes, reached through their common base so that one loop can fill them.
  const std::pair<Legacy::BaseListComponent*, Icons> pictures[] = {
      {bag,
       {"food", "wood", "stone", "iron", "potion", "fire", "gold", "diamond", "chest", "crown", "gift",
        "star"}},
      {band, {"flag", "flagTeal", "flagGold", "flag", "flagTeal", "flagGold", "flag", "flagTeal"}},
      {steps, {"food", "wood", "stone"}},
      {ring, {"sword", "bow", "shield", "hammer", "horse", "eye"}}};
  for (const auto& [list, icons] : pictures) {
    // The factory has to be there before the data is shown, because the rows come from it.
    list->itemFactory = std::make_shared<Legacy::GenericItemRendererFactory<CellRow>>();
    list->ShowFromStart(MakeDataList(icons));
    tell(*list, "Picture");
  }

  talk->itemFactory = std::make_shared<Legacy::GenericItemRendererFactory<LineRow>>();
  // An empty list must be set first, as Say pushes its lines into the data the list already holds.
  talk->SetDataList(std::make_shared<std::vector<Datum>>());
  // Every third line is mine, beginning with the second.
  for (int32_t i = 0; i < 20; i++) Say(i % 3 == 1);
  OnClick(*said, [this] {
    Say(true);
    // The height of the new line is known only after the list has worked through its data, so the
    // scroll waits for that. Set keeps a single handler however often the button is touched.
    talk->onValidateDataComplete.Set([this] { talk->ScrollToTail(); });
  });
}

void OlderPage::Say(bool isMine) {
  // The five spoken lines come round in turn, so the sixth call repeats the first of the round.
  talk->data()->push_back(Datum::Of<Line>({spoken[lines++ % std::size(spoken)], isMine}));
  // The list can't notice a push into its vector and has to be told.
  talk->InvalidateData();
}

// OnStart uses these refs without a check, so they have to be filled before it runs.
void OlderPage::Describe(Fields& fields) {
  fields("army", army);
  fields("talk", talk);
  fields("skills", skills);
  fields("bag", bag);
  fields("band", band);
  fields("steps", steps);
  fields("ring", ring);
  fields("heard", heard);
  fields("said", said);
  fields("trials", trials);
  fields("popups", popups);
  fields("reveal", reveal);
  fields("background", background);
}

}  // namespace HotFix_Project
