/*
 * Redraws only the areas of the screen that differ from the last picture. The picture becomes a
 * list of steps, for each camera a clearing and then its items, and squares record what lies
 * where; comparing them with the last ones gives the areas. Leading steps that stand still are
 * drawn on a kept picture and copied from there. When a camera's look has changed, everything is
 * drawn anew, if possible with the main camera's ground copied from a picture. The squares must
 * match what the textures hold, so a new kept picture starts with empty ones.
 */
#include "engine/draw/ChangePainter.h"

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/draw/Mesh.h"

namespace Engine {

namespace {

// Hashes the raw bytes, so it suits only types without padding.
template <class T>
uint64_t Mixed(const T& value) {
  return std::hash<std::string_view>()({reinterpret_cast<const char*>(&value), sizeof value});
}

}  // namespace

std::vector<PixelArea> ChangePainter::Draw(const std::vector<DrawItem>& items, const SceneLook& look,
                                           RenderTexture& screen) {
  std::vector<Shot> shots = painter.Begin(items, screen, true);
  // The screen's id comes first, so another screen counts as a change just as a moved camera does.
  // On the first call the old list is empty and differs too.
  std::vector<uint64_t> before = std::exchange(views, {static_cast<uint64_t>(screen.InstanceId())});
  bool hasPasses = false;
  for (size_t i = 0; i < shots.size(); i++) {
    // look.cameras shares its index with the shots, so this has to be done before any are erased.
    shots[i].look = look.cameras[i] ^ (shots[i].shadows ? shots[i].shadows->look : 0);
    if (shots[i].target != &screen) {
      painter.DrawShot(shots[i]);
      continue;
    }
    views.push_back(shots[i].look);
    hasPasses |= !shots[i].camera->passes.empty();
  }
  std::erase_if(shots, [&](const Shot& shot) { return shot.target != &screen; });
  if (views != before || hasPasses) {
    // Everything has moved, and is likely to do so again.
    still.Forget();
    shown = Squares();
    const std::vector<PixelArea> whole{AreaOf(screen)};
    ClearFor(shots, screen, whole);
    for (const Shot& shot : shots) DrawMovedShot(shot, items, look);
    return whole;
  }

  Squares now({screen.width, screen.height});
  const std::vector<Step> steps = PlanSteps(shots, items, look);
  std::vector<uint64_t> looks;
  for (const Step& step : steps) looks.push_back(step.look);
  still.Compare(std::move(looks));
  // CanKeep may create a texture, so it is asked only if something stands still. With a count of 0
  // all steps are high and go straight to the screen.
  const size_t count = still.Steps() > 0 && CanKeep(screen) ? still.Steps() : 0;
  const std::span all(steps), low = all.first(count), high = all.subspan(count);

  for (const Step& step : low) now.Add(*step.footprint, step.surface);
  if (!low.empty()) {
    frames.SetTopFirst(*kept, true);
    // The exchange copies now, which then takes in the high steps as well, so that shown covers
    // both parts.
    const std::vector<PixelArea> areas = PlanAreas(low, now, std::exchange(keptShown, now));
    ClearFor(shots, *kept, areas);
    DrawSteps(low, *kept, areas);
  }
  for (const Step& step : high) now.Add(*step.footprint, step.surface);
  std::vector<PixelArea> areas = PlanAreas(high, now, std::exchange(shown, now));
  if (low.empty()) {
    ClearFor(shots, screen, areas);
  } else {
    for (const PixelArea& area : areas) frames.Copy(*kept, screen, area);
  }
  DrawSteps(high, screen, areas);
  return areas;
}

void ChangePainter::ClearFor(const std::vector<Shot>& shots, RenderTexture& target,
                             std::span<const PixelArea> areas) {
  if (!shots.empty() && shots[0].hasDepths && shots[0].camera->clear == Camera::Clear::Color &&
      shots[0].view == AreaOf(target))
    return;
  for (const PixelArea& area : areas) painter.Clear(target, area);
}

bool ChangePainter::CanKeep(const RenderTexture& screen) {
  if (kept && (kept->width != screen.width || kept->height != screen.height)) DestroyAsset(kept);
  if (!kept) {
    // The kept picture and the ground take turns, so the ground is let go before this texture is
    // made.
    ground.Forget();
    memory.DropWhatIsGone();
    kept = &RenderTexture::Create("Kept", screen.width, screen.height);
    keptShown = Squares();
  }
  return memory.HasRoomFor(*kept);
}

std::vector<ChangePainter::Step> ChangePainter::PlanSteps(const std::vector<Shot>& shots,
                                                          const std::vector<DrawItem>& items,
                                                          const SceneLook& look) {
  std::vector<Step> steps;
  footprints.BeginPicture();
  for (const Shot& shot : shots) {
    steps.push_back({&shot, nullptr, &footprints.Find(shot.look, [&] { return Footprint(shot.view); }),
                     shot.look, shot.look});
    for (const DrawItem* item : shot.items) {
      // Items of a shot must point into this vector, as their index also leads to their look. A
      // footprint's key changes with the item's shape or the camera's look. Steps hold pointers to
      // footprints, which have to stay in place until the steps are drawn.
      const ItemLook& itemLook = look.items[item - items.data()];
      const Footprint& footprint = footprints.Find(
          itemLook.shape ^ shot.look, [&] { return Footprint(*item, shot.toPicture, shot.view); });
      if (!footprint.squares.empty())
        steps.push_back({&shot, item, &footprint, itemLook.Whole(), itemLook.surface});
    }
  }
  return steps;
}

std::vector<PixelArea> ChangePainter::PlanAreas(std::span<const Step> steps, const Squares& now,
                                                const Squares& before) {
  // What lies in several areas is sent for each of them. Where that is much, fewer and larger ones may cost less.
  constexpr int64_t fewVertices = 20'000, pixelsToAVertex = 10;
  std::vector<PixelArea> best;
  // Each round lets more be added to join areas, and the cheapest plan wins. Two areas of 10 000
  // pixels that both meet a mesh of 15 000 vertices cost 20 000 + 300 000; a single one of 50 000
  // pixels costs 50 000 + 150 000 and is taken.
  for (int64_t mostAdded = 4, least = INT64_MAX;; mostAdded *= 4) {
    std::vector<PixelArea> areas = now.ChangesSince(before, mostAdded);
    int64_t vertices = 0, pixels = 0;
    for (const PixelArea& area : areas) {
      pixels += area.Size();
      for (const Step& step : steps)
        if (step.item && step.footprint->Meets(area)) vertices += std::ssize(step.item->mesh->vertices);
    }
    // Has to be worked out before areas is moved into best.
    const bool isLast = areas.size() < 2 || vertices <= fewVertices;
    const int64_t cost = pixels + vertices * pixelsToAVertex;
    if (cost < least) {
      least = cost;
      best = std::move(areas);
    }
    if (isLast) return best;
  }
}

void ChangePainter::DrawSteps(std::span<const Step> steps, RenderTexture& target,
                              std::span<const PixelArea> areas) {
  while (!steps.empty()) {
    const Shot& shot = *steps[0].shot;
    const size_t count =
        std::ranges::find_if(steps, [&](const Step& step) { return step.shot != &shot; }) - steps.begin();
    for (const PixelArea& area : areas) {
      if (!painter.LookThrough(shot, target, area)) continue;
      // The split between low and high may fall within a camera's steps. The rest then begins with
      // an item, and clearing would wipe out what was copied from the kept picture.
      if (!steps[0].item) painter.ClearView(*shot.camera);
      std::vector<const DrawItem*> seen;
      for (const Step& step : steps.first(count))
        if (step.item && step.footprint->Meets(area)) seen.push_back(step.item);
      painter.DrawItems(shot.toPicture, seen);
    }
    steps = steps.subspan(count);
  }
}

void ChangePainter::DrawMovedShot(const Shot& shot, const std::vector<DrawItem>& items,
                                  const SceneLook& look) {
  const Camera& camera = *shot.camera;
  const std::span<const DrawItem* const> all(shot.items);
  const size_t count =
      std::ranges::find_if_not(all, [](auto* item) { return GroundPicture::MayHold(*item); }) - all.begin();
  // There is one ground picture, so only the main camera uses it, and only when its first items
  // may lie on it.
  if (count == 0 || &camera != Camera::Main() || !ground.Follow(camera, *shot.target))
    return painter.DrawShot(shot);
  DestroyAsset(kept);
  memory.DropWhatIsGone();  // it is as large as what comes now
  if (!memory.HasRoomFor(ground.Texture(), false)) return painter.DrawShot(shot);
  PaintGround(shot, all.first(count), items, look);
  // Painting the ground draws into another texture, so the camera's own target is set after it.
  if (!painter.LookThrough(shot, *shot.target, AreaOf(*shot.target))) return;
  // Covers are looked for only among the items drawn after the ground, as those are what can hide
  // it.
  const DrawItem copied =
      ground.SeenBy(shot.toPicture, shot.view, painter.FindCovers(shot.toPicture, all.subspan(count)));
  const DrawItem* const one[] = {&copied};
  frames.DrawWithoutDepth(*shot.target);
  painter.DrawItems(Matrix(1), one);
  if (shot.hasDepths) painter.ClearDepths(*shot.target);
  painter.DrawItems(shot.toPicture, all.subspan(count));
  painter.DrawPasses(shot);
}

void ChangePainter::PaintGround(const Shot& shot, std::span<const DrawItem* const> flat,
                                const std::vector<DrawItem>& items, const SceneLook& look) {
  const Color& background = shot.camera->background;
  footprints.BeginPicture();
  Squares now({ground.Window().right, ground.Window().top});
  std::vector<Step> steps;
  const Footprint all(ground.Window());
  // The background counts as a surface under everything, so another colour has the whole window
  // painted again.
  now.Add(all, Mixed(background));
  for (const DrawItem* item : flat) {
    const ItemLook& itemLook = look.items[item - items.data()];
    const Footprint& footprint = footprints.Find(itemLook.shape ^ Mixed(ground.FromAbove()), [&] {
      return Footprint(*item, ground.FromAbove(), ground.Window());
    });
    if (footprint.squares.empty()) continue;
    steps.push_back({&shot, item, &footprint, itemLook.Whole(), itemLook.surface});
    now.Add(footprint, itemLook.surface);
  }
  // This must come before the next Replace, which hands back the squares to compare with: empty
  // ones have everything painted.
  if (!memory.Holds(ground.Texture())) ground.Replace(Squares());  // nobody saw it for a while
  const Squares before = ground.Replace(now);
  const std::vector<PixelArea> areas = PlanAreas(steps, now, before);
  ground.NotePainted(areas);
  for (const PixelArea& area : areas) {
    std::vector<const DrawItem*> seen;
    for (const Step& step : steps)
      if (step.footprint->Meets(area)) seen.push_back(step.item);
    // One area can lie in several places of the texture, and its items are drawn once for each.
    for (const auto& [part, window] : ground.PlacesOf(area)) {
      painter.LookDown(ground.Texture(), {window.x, window.y}, {ground.Window().right, ground.Window().top},
                       part, background);
      painter.DrawItems(ground.FromAbove(), seen);
    }
  }
}

}  // namespace Engine
