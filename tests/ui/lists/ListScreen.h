// A view of 400 by 500 units in the middle of the screen, and rows that keep what they show.
#pragma once

#include "engine/kit/ScrollView.h"
#include "tests/Screen.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/UIAbtractListComponent.h"

namespace HotFix_Project {

using namespace Engine;

// Bound through the UIObject of the row template, which lists the object under the same name,
// "mark".
struct TextRowParts {
  Ref<Object> mark;
};

// Rows are as high as their template, or as their text says: "hello 80".
class TextRow : public RowOf<TextRowParts, std::string> {
 public:
  std::string shown, heard;
  int32_t updates = 0;

  void ItemUpdate() override { updates++; }

 protected:
  void Show(std::string& text) override {
    shown = text;
    // "b 80" splits at 1, and stoi skips the blank and gives 80. A text without a space leaves the
    // height as it is; what follows the first space must begin with a number, since stoi throws
    // otherwise.
    size_t space = text.find(' ');
    if (space != text.npos) go->Get<Widget>()->SetHeight(std::stoi(text.substr(space)));
  }
  void ShowSelected(bool selected) override { mark->SetActive(selected); }
  void OnItemClick() override { heard += "click "; }
  void OnItemPress(bool pressed) override { heard += pressed ? "down " : "up "; }
};

class ListScreen : public TestScreen {
 protected:
  ListScreen() {
    panel.SetClipping(DrawPanel::Clipping::Hard);
    panel.SetBaseClipRegion({0, 0, 400, 500});
  }

  template <class T>
  T& Add(const char* name, Object& parent) {
    return TestScreen::Add<T>(name, Vector2(0), parent);
  }

  // With this pivot a row's position is its left top corner, which the expected places rely on.
  // The template itself is hidden at the end, so that it isn't seen beside its copies.
  Object& MakeRowTemplate(int32_t width, int32_t height) {
    Widget& row = Add<Widget>("Row", root.object);
    row.SetRawPivot(Pivot::TopLeft);
    row.SetSize(width, height);
    MakeTouchable(row);
    Object& mark = Object::Create("Mark", &row.object);
    row.object.Add<UIObject>().singleDataList = {{"mark", &mark}};
    row.object.SetActive(false);
    return row.object;
  }

  // A list inside the view, whose rows begin in its left top corner.
  template <class List>
  List& MakeList(int32_t rowWidth, int32_t rowHeight) {
    List& list = Add<List>("List", view.object);
    // Half of 400 to the left and half of 500 up from the middle of the view.
    list.object.SetLocalPosition({-200, 250, 0});
    list.scrollView = &view;
    list.itemTemplate = &MakeRowTemplate(rowWidth, rowHeight);
    list.ItemFactory = std::make_shared<ItemDataFactory<TextRow>>();
    list.OnItemSelectChangeAction.Add([this](int32_t, const Datum& before, int32_t, const Datum& after) {
      story += TextOf(before) + ">" + TextOf(after) + " ";
    });
    list.OnValidateDataDoneAction.Add([this] { story += "done "; });
    return list;
  }

  // An empty datum prints as a dash, so "->3" in the story is a change from nothing to 3.
  static std::string TextOf(const Datum& data) { return data ? *data.As<std::string>() : "-"; }
  // Both ends are included; an end below the start gives an empty list, as Numbers(0, -1) does.
  static ItemDataList Numbers(int32_t from, int32_t to) {
    std::vector<std::string> texts;
    for (int32_t i = from; i <= to; i++) texts.push_back(std::to_string(i));
    return MakeDataList(texts);
  }
  static const TextRow& RowAt(const IItemData* item) { return dynamic_cast<const TextRow&>(*item); }
  // What a person sees, from the top down and marked where it is selected.
  static std::string Seen(const auto& items) {
    std::vector<const TextRow*> rows;
    for (const ItemDataPtr& item : items)
      if (item->Obj()->IsActive()) rows.push_back(&RowAt(item.get()));
    // World y grows upwards, so the descending order puts the top row first.
    std::ranges::stable_sort(rows, std::greater(), [](const TextRow* row) { return row->go->Position().y; });
    std::string seen;
    for (const TextRow* row : rows)
      seen += (seen.empty() ? "" : " ") + row->shown + (row->mark->IsActive() ? "*" : "");
    return seen;
  }
  // Hands the story over and empties it, so the next check sees only what has happened since.
  std::string Story() { return std::exchange(story, ""); }

  // The panel and the scroll view share one object, so scrolling shows in the panel's local
  // position. The panel must be declared before the view, which is added to its object.
  DrawPanel& panel = Add<DrawPanel>("View", root.object);
  ScrollView& view = panel.object.Add<ScrollView>();
  std::string story;
};

}  // namespace HotFix_Project
