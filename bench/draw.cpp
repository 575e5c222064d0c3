// What a picture's list costs: asking every renderer, and putting it in order for a camera.
#include <benchmark/benchmark.h>

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"

using namespace Engine;

namespace {

void DrawListOf(benchmark::State& state) {
  Object& root = Object::Create();
  Camera& camera = root.Add<Camera>();
  Texture& texture = Texture::Create("Tile", Image(8, 8));
  Sprite& sprite = Sprite::Create(texture);
  int count = static_cast<int>(state.range(0));
  for (int i = 0; i < count; i++) {
    Object& object = Object::Create("Tile", &root);
    // Lays the tiles out in rows of 100 by integer division. Tile 205 lands at x 5, y 2, z 2 and
    // gets sorting order 1, so neighbours differ in depth and order.
    object.SetLocalPosition({i % 100, i / 100, i % 7});
    SpriteRenderer& renderer = object.Add<SpriteRenderer>();
    renderer.sprite = &sprite;
    renderer.sortingOrder = i % 3;
  }
  // Both steps run anew in each pass, so gathering and sorting are timed together.
  for (auto _ : state) benchmark::DoNotOptimize(SortDrawItems(CollectDrawItems(), camera));
  // CollectDrawItems takes no root, so tiles left alive would count in the next run.
  DestroyNow(&root);
}
BENCHMARK(DrawListOf)->ArgName("sprites")->Arg(1000)->Arg(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
