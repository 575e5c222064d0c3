/*
 * Sets up four tabs under a toggle group and checks which one looks chosen and what the group
 * tells, after touches and after calls by code. The tabs' object stays inactive until the options,
 * settings and handlers are in place, and then a frame starts the group. The last test checks that
 * a label's colour and visibility follow a single toggle.
 */
#include "ListScreen.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/lists/UIToggleGroup.h"

namespace HotFix_Project {

// Four tabs side by side, 100 wide, the last one locked.
class ToggleGroupTest : public ListScreen {
 protected:
  ToggleGroupTest() {
    for (int32_t i = 0; i < 4; i++) {
      SpriteWidget& face = Add<SpriteWidget>(("Tab" + std::to_string(i)).c_str(), tabs);
      MakeTouchable(face);
      Object::Create("Title", &face.object).Add<Label>();
      Object& page = Object::Create("Page", &face.object);
      auto& option = face.object.Add<UIToggleGroup::UI2Model>();
      option.showEntities = {&page};
      option.isLock = i == 3;
      options[i] = &option;
    }
    // This tab has a sprite of its own for the chosen state, which goes before the one of the
    // group.
    options[1]->advancedChoosed = "own";
    tabs.Add<Grid>().cellWidth = 100;
    group.choosedSpriteName = "on";
    group.unchoosedSpriteName = "off";
    group.changeTitleColor = true;
    group.chooseColor = {1, 0, 0};
    group.chooseScale = Vector3(1.2f);
    group.startAt = 1;
    group.onSelect.Add([this](Object&, int32_t index, bool isLock) {
      story += (isLock ? "locked " : "on ") + std::to_string(index) + " ";
    });
    group.onUnselect.Add(
        [this](Object&, int32_t index, bool) { story += "off " + std::to_string(index) + " "; });
    // The handlers are already added here, so the empty story in the first check shows that the
    // starting choice isn't told.
    tabs.SetActive(true);
    Frame();
  }
  // The options that look chosen in every way; a question mark for one that does so in part.
  std::string Chosen() const {
    std::string chosen;
    for (int32_t i = 0; i < 4; i++) {
      const SpriteWidget& face = *options[i]->sprite;
      // Adds up five signs: sprite, larger scale, visible page, disabled interEntity and title
      // colour. All five give "1", fewer give "1?", none leaves the tab out.
      int32_t signs = (face.SpriteName() == (i == 1 ? "own" : "on")) + (face.object.LocalScale().x > 1) +
                      options[i]->showEntities[0]->IsActive() + !options[i]->interEntity->IsEnabled() +
                      (options[i]->title->GetColor() == group.chooseColor);
      if (signs > 0) chosen += std::to_string(i) + (signs < 5 ? "?" : "");
    }
    return chosen;
  }
  void TapTab(int32_t index) { Tap(Vector2(tabs.Child(index)->Position()) * 540.0f); }

  Object& tabs = Object::Create("Tabs", &root.object);
  Ref<UIToggleGroup::UI2Model> options[4];
  // The comma switches the tabs off before the group is added, so it can't start without its
  // options. This member must come after the tabs.
  UIToggleGroup& group = (tabs.SetActive(false), tabs.Add<UIToggleGroup>());
};

TEST_F(ToggleGroupTest, OneOptionIsChosenByATouch) {
  EXPECT_EQ(Chosen(), "1");
  EXPECT_EQ(Story(), "");
  TapTab(2);
  EXPECT_EQ(Chosen(), "2");
  EXPECT_EQ(Story(), "off 1 on 2 ");
  TapTab(2);
  EXPECT_EQ(Story(), "") << "it can't be chosen twice";
  TapTab(3);
  EXPECT_EQ(Chosen(), "2");
  // A touch on a locked tab is told, but the choice stays and no "off" follows.
  EXPECT_EQ(Story(), "locked 3 ");
  group.SetOptionLock(3, false);
  TapTab(3);
  EXPECT_EQ(Chosen(), "3");
  EXPECT_EQ(Story(), "off 2 on 3 ");
  group.IsActive = false;
  TapTab(0);
  EXPECT_EQ(Story(), "");
}

TEST_F(ToggleGroupTest, OneOptionIsChosenByCode) {
  // With false the choice changes silently. With true it is told, though not for locked tab 3,
  // which stays unchosen.
  group.SetOption(0, false);
  EXPECT_EQ(Chosen(), "0");
  EXPECT_EQ(Story(), "");
  group.SetOption(3, true);
  EXPECT_EQ(Chosen(), "0");
  group.SetOption(-1, true);
  EXPECT_EQ(Chosen(), "1");
  // An index of -1 goes back to the tab in startAt. Here each other tab is told off, not just the
  // one chosen before, as a touch does.
  EXPECT_EQ(Story(), "off 0 off 2 off 3 on 1 ");
  // An index beyond the last tab changes nothing.
  group.SetOption(9, true);
  EXPECT_EQ(group.Current(), 1);
}

TEST_F(ToggleGroupTest, HiddenOptionsLeaveNoGap) {
  float before = tabs.Child(2)->LocalPosition().x;
  int32_t layouts = 0;
  tabs.Get<Grid>()->onReposition.Add([&] { layouts++; });
  group.SetOptionDisabled(0, true);
  group.SetOptionDisabled(0, true);
  // Disabling the same tab twice lays the row out once, and at once: no frame is run. Tab 2 moves
  // left by one cell of 100.
  EXPECT_EQ(layouts, 1);
  EXPECT_EQ(tabs.Child(2)->LocalPosition().x, before - 100);
}

TEST_F(ListScreen, FollowersOfAToggleShowItsState) {
  Object& object = Object::Create("Toggle", &root.object);
  Toggle& toggle = object.Add<Toggle>();
  Label& label = Add<Label>("Label", object);
  auto& tab = object.Add<TabComponent>();
  tab.toggle = &toggle;
  tab.label = &label;
  auto& assistant = object.Add<ToggleVisibilityAssistant>();
  assistant.target = &label.object;
  assistant.invert = true;
  Frame();
  for (bool value : {true, false, true}) {
    toggle.SetValue(value);
    // Both followers react within SetValue, without a frame. The assistant is inverted, so the
    // label hides while the toggle is on.
    EXPECT_EQ(label.GetColor(), value ? tab.selectedColor : tab.unselectedColor);
    EXPECT_EQ(label.object.IsActive(), !value);
  }
}

}  // namespace HotFix_Project
