// What a frame costs while a recycling list scrolls, by how long the list is: it should make no difference.
#include <benchmark/benchmark.h>

#include "engine/base/Clock.h"
#include "engine/kit/Label.h"
#include "engine/kit/Layout.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Touching.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Loop.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/UIReuseGridListComponent.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr float speed = 37;  // units in a frame: a new row in every third one

struct NameRowParts {
  Ref<Label> name;
};

class NameRow : public RowOf<NameRowParts, std::string> {
 protected:
  void Show(std::string& text) override { name->SetText(text); }
};

// Ten rows and a bit are in view.
struct Screen {
  explicit Screen(int64_t count) {
    panel.SetClipping(DrawPanel::Clipping::Soft);
    panel.SetBaseClipRegion({0, 0, 800, 1000});
    Widget& row = Object::Create("Row", &root.object).Add<Widget>();
    row.SetRawPivot(Pivot::TopLeft);
    row.SetSize(800, 96);
    MakeTouchable(row);
    Label& name = AddChild<Label>(row.object, "Name");
    // The key is the name of the field in NameRowParts through which NameRow::Show sets the text.
    row.object.Add<UIObject>().singleDataList = {{"name", &name.object}};
    row.object.SetActive(false);

    // Half of 800 to the left and half of 1000 up: the first row, hung by its top left corner,
    // starts in the upper left corner of the clip region.
    list.object.SetLocalPosition({-400, 500, 0});
    list.scrollView = &view;
    list.itemTemplate = &row.object;
    list.ItemFactory = std::make_shared<ItemDataFactory<NameRow>>();
    list.columnLimit = 1;
    list.cellWidth = 800;
    list.cellHeight = 100;
    std::vector<std::string> names;
    for (int64_t i = 0; i < count; i++) names.push_back("Soldier " + std::to_string(i));
    list.SetDataList(MakeDataList(names));
    // These frames run before the timed loop. 200 steps of 37 units make 7,400, or 74 rows, so
    // even the list of 100, with 9,000 units to travel, has not turned yet.
    for (int i = 0; i < 200; i++) Scroll();  // letters find their places
  }
  ~Screen() { DestroyNow(&root.object); }

  // To the end and back.
  void Scroll() {
    // A nonzero offset means that the content has run past an end, and its sign points back
    // inside. While it is zero the last direction holds, which is why way is kept between calls.
    if (view.CalculateConstrainOffset().y != 0) way = view.CalculateConstrainOffset().y > 0 ? speed : -speed;
    view.MoveRelative({0, way, 0});
    Time().Advance(1.0 / 60);
    Loop().RunFrame();
  }

  // Members are set up in this order: panel, view and list each need one above them, and the
  // constructor's body needs way when it calls Scroll.
  UIRoot& root = UIRoot::Create();
  DrawPanel& panel = Object::Create("View", &root.object).Add<DrawPanel>();
  ScrollView& view = panel.object.Add<ScrollView>();
  UIReuseGridListComponent& list = Object::Create("List", &panel.object).Add<UIReuseGridListComponent>();
  float way = speed;
};

void ScrollingFrame(benchmark::State& state) {
  // Set before the Screen is made, whose constructor already advances the time.
  Time().UseManual();
  Screen screen(state.range(0));
  int64_t filled = 0;
  for (auto _ : state) {
    screen.Scroll();
    filled += TheLayout().work.widgetsFilled;
  }
  state.counters["rows"] = screen.list.object.ChildCount();
  state.counters["widgets filled"] = benchmark::Counter(filled, benchmark::Counter::kAvgIterations);
}
BENCHMARK(ScrollingFrame)->ArgName("data")->Arg(100)->Arg(100'000)->Unit(benchmark::kMicrosecond);

// Nothing scrolls and the clock is not advanced here, so what a frame adds is the work for data
// marked as invalid.
void FrameWithNewData(benchmark::State& state) {
  Time().UseManual();
  Screen screen(state.range(0));
  for (auto _ : state) {
    screen.list.InvalidateData();
    Loop().RunFrame();
  }
}
BENCHMARK(FrameWithNewData)->ArgName("data")->Arg(100)->Arg(100'000)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace HotFix_Project

BENCHMARK_MAIN();
