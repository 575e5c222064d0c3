// What the interface costs: a frame with 2,000 widgets, by how many of them have changed, and scrolling
// through the gallery page, drawn.
#include <benchmark/benchmark.h>

#include <chrono>

#include "demo/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Screen.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/Layout.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"
#include "tests/Content.h"

using namespace Engine;

namespace {

// Steps the clock by a fixed sixtieth of a second, so what moves by that time does not depend on
// how long a frame really took. Both benchmarks switch to the manual clock before they call this.
void Frame() {
  Time().Advance(1.0 / 60);
  Loop().RunFrame();
}

// A thousand pictures, each with a label on it, of which the first so many change.
void ChangeWidgets(benchmark::State& state) {
  constexpr int columns = 40, count = 1000;
  Time().UseManual();
  UIRoot& root = UIRoot::Create();
  root.object.Add<DrawPanel>();
  std::vector<Widget*> pictures;
  std::vector<Label*> labels;
  for (int i = 0; i < count; i++) {
    auto& picture = AddChild<TextureWidget>(root.object, "Picture");
    picture.SetTexture(&Texture::White());
    picture.SetSize(44, 38);
    picture.SetDepth(0);
    // Forty to a row, in steps of 48 by 42, which leaves a gap of 4 around pictures of 44 by 38.
    // Picture 41 is in column 1 of row 1, at x -892 and y -458.
    picture.object.SetLocalPosition({i % columns * 48 - 940, i / columns * 42 - 500, 0});
    auto& label = AddChild<Label>(picture.object, "Label");
    label.SetFontSize(16);
    label.SetSize(44, 38);
    label.SetDepth(1);
    pictures.push_back(&picture);
    labels.push_back(&label);
  }
  int32_t number = 1000;
  // Counts through the labels first and then the pictures: 1 changes one label, 1000 all labels,
  // 2000 also all pictures. The number stays between 1000 and 9999, so the texts always have four
  // digits.
  auto change = [&](int64_t changed) {
    number = number == 9999 ? 1000 : number + 1;
    for (size_t i = 0; i < static_cast<size_t>(changed); i++) {
      if (i < count) labels[i]->SetText(ToText(number));
      // Odd numbers give full opacity and even ones half. The step from 9999 back to 1000 also
      // goes from odd to even, so each call brings a different colour.
      if (i >= count) pictures[i - count]->SetColor({1, 1, 1, number % 2 ? 1 : 0.5f});
    }
  };
  // Gives every widget its text and colour and runs a frame, so that the first filling is not
  // timed, even where the argument is 0.
  change(count * 2);
  Frame();
  for (auto _ : state) {
    change(state.range(0));
    Frame();
    benchmark::DoNotOptimize(CollectDrawItems().size());
  }
  state.counters["filled"] = TheLayout().work.widgetsFilled;
  DestroyNow(&root.object);
}
BENCHMARK(ChangeWidgets)->ArgName("changed")->Arg(0)->Arg(1)->Arg(2000)->Unit(benchmark::kMicrosecond);

// Up and down, with the layout, the drawing and reading the picture back.
void ScrollGallery(benchmark::State& state) {
  Time().UseManual();
  Resources::SetFolder(CONTENT);
  TheDevice().antiAliasing = static_cast<int32_t>(state.range(0));
  HotFix_Project::RegisterDemoTypes();
  UIRoot& root = UIRoot::Create();
  Resources::Load<Template>("pages/gallery")->Instantiate(&root.object).SetLayerBelow(root.object.layer);
  Frame();
  root.object.GetBelow<TabGroup>()->Select("pictures");
  for (int i = 0; i < 5; i++) Frame();
  ScrollView& view = *root.object.GetBelow<ScrollView>();
  // Takes one picture ahead of the loop, so that what only the first one needs stays out of the
  // times.
  TheScreen().TakePicture();
  std::vector<double> times;
  float place = 0;
  for (auto _ : state) {
    auto start = std::chrono::steady_clock::now();
    place += 0.02f;
    // Turns the growing place into a way from 1 down to 0 and back: 0.02 gives 0.98, 1 gives 0,
    // 1.5 gives 0.5. A round takes 100 passes, so the 200 iterations make two.
    view.SetDragAmount(0, std::fabs(std::fmod(place, 2.0f) - 1));
    Frame();
    benchmark::DoNotOptimize(TheScreen().TakePicture().pixels.data());
    times.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  std::ranges::sort(times);
  // Needs the times in order. Of 200 it takes index 190, which leaves nine that are as long or
  // longer.
  state.counters["p95_ms"] = times[times.size() * 95 / 100];
  state.counters["draw_calls"] = TheScreen().DrawCalls();
  DestroyNow(&root.object);
}
BENCHMARK(ScrollGallery)->ArgName("samples")->Arg(1)->Arg(4)->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
