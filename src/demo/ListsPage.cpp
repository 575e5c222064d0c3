/*
 * Fills the lists of a demo page with made-up data and connects their buttons, tabs and titles.
 * OnStart hands each data-driven list a factory for its rows; army, heroes and banners get their
 * content there, while bag, talk and reports wait for FillRoom, which knows the size of the view.
 * The row classes turn one piece of data into sprites and texts, and Update keeps changing
 * soldiers in view.
 */
#include "demo/ListsPage.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Tweener.h"
#include "engine/kit/UIWrapContent.h"
#include "engine/scene/Fields.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIChatReuseTableListComponent.h"
#include "ui/lists/UIFlexibleWrapContent.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/lists/UIToggleGroup.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr int32_t armySize = 100'000;

// What the rows show

struct Soldier {
  std::string name;
  const char* icon;
  int32_t power;
};
struct Item {
  const char *icon, *slot;
  int32_t count;
};
struct Hero {
  const char *name, *icon;
};
struct Line {
  std::string text;
  bool isMine;
};

struct SoldierRowParts {
  Ref<SpriteWidget> frame, icon;
  Ref<Label> name, power;
};

class SoldierRow : public RowOf<SoldierRowParts, Soldier> {
 protected:
  void Show(Soldier& soldier) override {
    icon->SetSpriteName(soldier.icon);
    name->SetText(soldier.name);
    power->SetText(ToText(soldier.power));
  }
  void ShowSelected(bool selected) override { frame->SetSpriteName(selected ? "rowSelected" : "row"); }
};

struct ItemCellParts {
  Ref<SpriteWidget> slot, icon;
  Ref<Object> mark;
  Ref<Label> count;
};

class ItemCell : public RowOf<ItemCellParts, Item> {
 protected:
  void Show(Item& item) override {
    slot->SetSpriteName(item.slot);
    icon->SetSpriteName(item.icon);
    count->SetText(ToText(item.count));
  }
  void ShowSelected(bool selected) override { mark->SetActive(selected); }
};

struct HeroCardParts {
  Ref<SpriteWidget> face;
  Ref<Object> body;
};

class HeroCard : public RowOf<HeroCardParts, Hero> {
 protected:
  void Show(Hero& hero) override { face->SetSpriteName(hero.icon); }
  void ShowSelected(bool selected) override {
    ScaleTweener::Begin(*body, 0.2f, Vector3(selected ? 1.0f : 0.8f));
  }
};

struct LineRowParts {
  Ref<Widget> row;
  Ref<SpriteWidget> bubble;
  Ref<Label> text;
};

class LineRow : public RowOf<LineRowParts, Line> {
 protected:
  void Show(Line& line) override {
    constexpr int32_t aside = 18, above = 12, gap = 10;
    // The steps depend on each other: the anchors settle the row's width, that limits the text,
    // and the text's measured size gives the bubble.
    row->UpdateAnchors();
    // In a row 400 wide the text may take 310 and its bubble 346, so at least 54 stay free beside
    // it.
    text->SetOverflowWidth(row->Width() - aside * 5);
    text->SetText(line.text);
    const Vector2Int size(text->Width() + aside * 2, text->Height() + above * 2);
    bubble->SetSize(size.x, size.y);
    bubble->SetColor(line.isMine ? Color::FromBytes(191, 218, 214) : Color());
    // One's own lines stand at the right edge: a bubble of 136 in a row of 400 starts at 264.
    float left = line.isMine ? row->Width() - size.x : 0;
    bubble->object.SetLocalPosition({left, 0, 0});
    text->object.SetLocalPosition({left + aside, -above, 0});
    // A text 40 high makes a bubble of 64 and a row of 74.
    row->SetHeight(size.y + gap);
  }
};

constexpr const char* arms[][2] = {
    {"Swordsman", "sword"}, {"Archer", "bow"}, {"Rider", "horse"}, {"Guard", "shield"}, {"Scout", "eye"}};
constexpr const char* slots[] = {"slot", "slotGreen", "slotBlue", "slotPurple", "slotGold"};
// By tab: ShowBag takes its first index from the tab, so each tab with items needs a row of six.
constexpr const char* goods[][6] = {{"sword", "bow", "shield", "hammer", "attack", "horse"},
                                    {"food", "wood", "stone", "iron", "potion", "fire"},
                                    {"gold", "diamond", "chest", "crown", "gift", "star"}};
constexpr Hero captains[] = {
    {"Lady Mira", "crown"},    {"Old Oswin", "book"}, {"Tall Bran", "tower"}, {"Ines the Quick", "horse"},
    {"Master Rook", "castle"}, {"Ash", "fire"},       {"Wren", "bow"},        {"Brother Tamsin", "heart"}};
constexpr const char* lines[] = {
    "The northern gate is open.",
    "Who marches with me tonight? We need two more armies and somebody who knows the way through the hills.",
    "I do.",
    "Bring food. Last time we had to turn back half a day before the city, and nobody has forgotten it.",
    "城门已开，出征！",
    "Ha!",
    "Their tower fell. Three of ours are wounded, but the land is ours and the flag is up.",
};

void OnTouch(const Ref<Object>& button, Callback<Object&> call) {
  if (button) TouchEvents::Of(*button).Click.Add(std::move(call));
}

}  // namespace

void ListsPage::OnStart() {
  std::vector<Soldier> soldiers;
  soldiers.reserve(armySize);
  for (int32_t i = 0; i < armySize; i++) {
    // Steps of 7 over five arms give the order 0, 2, 4, 1, 3, and powers stay within 100 to 999: i
    // = 1 is "Rider 2" with 137.
    const auto& [name, icon] = arms[i * 7 % std::size(arms)];
    soldiers.push_back({std::string(name) + " " + ToText(i + 1), icon, 100 + i * 37 % 900});
  }
  army->ItemFactory = std::make_shared<ItemDataFactory<SoldierRow>>();
  army->OnItemSelectChangeAction.Add({this, &ListsPage::OnSoldierSelected});
  army->SetDataList(MakeDataList(soldiers));
  OnTouch(armyTop, [this](Object&) { army->MoveToIndex(0); });
  OnTouch(armyEnd, [this](Object&) { army->MoveToIndex(armySize - 1); });

  bag->ItemFactory = std::make_shared<ItemDataFactory<ItemCell>>();
  bagTabs->onSelect.Add({this, &ListsPage::ShowBag});

  heroes->ItemFactory = std::make_shared<ItemDataFactory<HeroCard>>();
  heroes->OnItemSelectChangeAction.Add({this, &ListsPage::OnHeroSelected});
  heroes->SetSelectIndex(2);
  heroes->SetDataList(MakeDataList(captains));

  talk->ItemFactory = std::make_shared<ItemDataFactory<LineRow>>();
  OnTouch(say, [this](Object&) {
    Say(true);
    // Set replaces what an earlier press left, so presses don't pile up scrolls.
    talk->OnValidateDataDoneAction.Set({talk.Get(), &UIChatReuseTableListComponent::ScrollToTail});
  });

  FillBanners();
  bag->scrollView->Panel()->Anchored.Add({this, &ListsPage::FillRoom});
}

// Soldiers in view win power, whoever holds the list at the moment.
void ListsPage::Update() {
  if (Time().now < nextNews) return;
  // Counted from now, not from the last due time, so a long pause brings one change and no burst
  // of them.
  nextNews = Time().now + 0.5;
  const auto& shown = army->ShowItemList();
  if (shown.empty()) return;
  const Datum soldier =
      shown[static_cast<size_t>(Chance().Index(static_cast<int32_t>(shown.size())))]->Data();
  soldier.As<Soldier>()->power += 5;
  army->RefreshShowItem(soldier);
}

void ListsPage::OnSoldierSelected(int32_t, const Datum&, int32_t, const Datum& soldier) {
  // Without a new choice there is no datum, and the title keeps the last name.
  if (soldier) armyTitle->SetText(soldier.As<Soldier>()->name);
}
void ListsPage::OnHeroSelected(int32_t, const Datum&, int32_t, const Datum& hero) {
  if (hero) heroTitle->SetText(hero.As<Hero>()->name);
}

void ListsPage::ShowBag(Object&, int32_t tab, bool isLock) {
  if (isLock) return;
  std::vector<Item> items;
  // Tabs 0, 1 and 2 hold 60, 40 and 20 items.
  for (int32_t i = 0; i < 60 - tab * 20; i++)
    items.push_back({goods[tab][i * 5 % 6], slots[i * 3 % 5], 1 + i * 13 % 99});
  // As many columns as there is room for, which share it.
  const float width = room.x - 8;
  // At least 114 for a cell: a width of 578 gives 5 columns of 115.6 each.
  bag->columnLimit = static_cast<int32_t>(width / 114);
  bag->cellWidth = width / static_cast<float>(bag->columnLimit);
  bag->SetDataList(MakeDataList(items));
}

// What goes by the room there is, at first and when the window has another size.
void ListsPage::FillRoom() {
  const Vector2 size = bag->scrollView->Panel()->ViewSize();
  // Stores the new size and compares the old one. Without this return, each anchoring would empty
  // the talk and start it again.
  if (std::exchange(room, size) == size) return;
  ShowBag(bagTabs->object, bagTabs->Current(), false);
  // The talk starts over with 40 lines, of which numbers 1, 4, 7 and so on, counted from 0, are
  // one's own; lines added by the button are lost.
  said = 0;
  talk->SetDataList(std::make_shared<std::vector<Datum>>());
  for (int32_t i = 0; i < 40; i++) Say(i % 3 == 1);
  FillReports();
}

void ListsPage::Say(bool isMine) {
  talk->DataList()->push_back(Datum::Of<Line>({lines[said++ % std::size(lines)], isMine}));
  talk->InvalidateData();
}

// As long as their texts; a few items serve all of them.
void ListsPage::FillReports() {
  constexpr int32_t count = 200, frame = 40;
  auto textOf = [](int32_t index) { return ToText(index + 1) + ". " + lines[index * 3 % std::size(lines)]; };
  // One item's label serves as the ruler: it takes each text in turn, at its anchored width, and
  // gives the height.
  Label& measure = *Ref(reports->object.GetBelow<Label>());
  measure.UpdateAnchors();
  for (int32_t i = 0; i < count; i++) {
    measure.SetText(textOf(i));
    // The list takes the difference from its usual item size: a text of 90 with itemSize 100 gives
    // 30.
    reports->UpdateDeltaSize(i, measure.Height() + frame - reports->itemSize);
  }
  // Indexes run downward from 0 to -199, so the text of an item is found by -index.
  reports->minIndex = 1 - count;
  reports->onInitializeItem = [textOf](Object& item, int32_t, int32_t index) {
    Label& text = *item.GetBelow<Label>();
    text.UpdateAnchors();
    text.SetText(textOf(-index));
    // 8 less than the place reserved for it, which leaves a gap between items.
    item.Get<Widget>()->SetHeight(text.Height() + frame - 8);
  };
  reports->ReloadData();
}

void ListsPage::FillBanners() {
  banners->onInitializeItem = [](Object& item, int32_t, int32_t index) {
    constexpr const char* flags[] = {"flag", "flagTeal", "flagGold"};
    // % keeps the sign in C++, so the index is moved into 0 to 2: -1 gives 2, a gold flag.
    item.GetBelow<SpriteWidget>()->SetSpriteName(flags[(index % 3 + 3) % 3]);
    item.GetBelow<Label>()->SetText(ToText(index));
  };
  banners->ReloadData();
}

void ListsPage::Describe(Fields& fields) {
  fields("army", army);
  fields("bag", bag);
  fields("bagTabs", bagTabs);
  fields("heroes", heroes);
  fields("talk", talk);
  fields("reports", reports);
  fields("banners", banners);
  fields("armyTitle", armyTitle);
  fields("heroTitle", heroTitle);
  fields("armyTop", armyTop);
  fields("armyEnd", armyEnd);
  fields("say", say);
}

}  // namespace HotFix_Project
