// What a frame over 10,000 components costs, beside a bare loop of as many virtual calls.
#include <benchmark/benchmark.h>

#include "engine/base/Clock.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

constexpr int count = 10'000;

class Counter : public Component {
 public:
  int64_t calls = 0;
  void Update() override { calls++; }
};

// All counters sit on one object and are called through the base pointer, without the engine's
// loop, which gives the floor to compare Frame with.
void BareLoop(benchmark::State& state) {
  std::vector<Component*> components;
  Object& object = Object::Create();
  for (int i = 0; i < count; i++) components.push_back(&object.Add<Counter>());
  for (auto _ : state)
    for (Component* component : components) component->Update();
  DestroyNow(&object);
}
BENCHMARK(BareLoop);

void Frame(benchmark::State& state) {
  int changed = static_cast<int>(state.range(0));
  std::deque<Object*> objects;
  auto make = [&] {
    Object& object = Object::Create();
    object.Add<Counter>();
    objects.push_back(&object);
  };
  for (int i = 0; i < count; i++) make();
  // The first frame over the new objects runs before the timing starts.
  Loop().RunFrame();
  for (auto _ : state) {
    for (int i = 0; i < changed; i++) {
      // The oldest goes first and a new one takes its place, so the number stays at 10,000; with
      // 100 changed, an object lasts 100 passes. Taking the pointer out at once keeps destroyed
      // objects from the last loop.
      Destroy(objects.front());
      objects.pop_front();
      make();
    }
    Loop().RunFrame();
  }
  for (Object* object : objects) DestroyNow(object);
}
BENCHMARK(Frame)->ArgName("made and destroyed")->Arg(0)->Arg(100);

void MoveRoot(benchmark::State& state) {
  Object& root = Object::Create();
  std::vector<Object*> objects{&root};
  // Builds a tree with ten children to a parent: object 10,000 hangs below 999, then 99, 9 and the
  // root, four levels deep.
  for (int i = 1; i <= count; i++) objects.push_back(&Object::Create("child", objects[(i - 1) / 10]));
  int read = static_cast<int>(state.range(0));
  float x = 0;
  for (auto _ : state) {
    root.SetLocalPosition({x += 1, 0, 0});
    // Reads from the end of the list, so the deepest objects come first.
    for (int i = 0; i < read; i++) benchmark::DoNotOptimize(objects[count - i]->Position());
  }
  DestroyNow(&root);
}
BENCHMARK(MoveRoot)->ArgName("poses read")->Arg(1)->Arg(100)->Arg(10'000);

}  // namespace

BENCHMARK_MAIN();
