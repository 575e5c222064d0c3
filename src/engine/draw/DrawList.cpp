/*
 * Gathers what is to be drawn in a frame, and sorts it for each camera. Sources stay until they
 * are removed, while items from DrawOnce count for one frame. The collected list is used again, so
 * items and pointers into it hold only until the next collecting.
 */
#include "engine/draw/DrawList.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

struct DrawList {
  std::vector<DrawSource*> sources;
  std::vector<DrawItem> items;
  std::vector<DrawItem> once;
  // A deque, as items point to these values and adding more must not move them.
  std::deque<PropertyBlock> onceValues;
  int64_t onceFrame = 0;
};
constinit Global<DrawList> list;

}  // namespace

void AddDrawSource(DrawSource& source) { list->sources.push_back(&source); }

void RemoveDrawSource(DrawSource& source) {
  if (list.Exists()) std::erase(list->sources, &source);
}

void DrawOnce(DrawItem item) {
  // The first call in a frame clears what the last one left.
  if (std::exchange(list->onceFrame, Time().frame) != Time().frame) {
    list->once.clear();
    list->onceValues.clear();
  }
  if (item.values) item.values = &list->onceValues.emplace_back(*item.values);
  list->once.push_back(item);
}

const std::vector<DrawItem>& CollectDrawItems() {
  list->items.clear();
  // Without a DrawOnce in this frame, the old items are still there and must not show.
  if (list->onceFrame == Time().frame) list->items = list->once;
  // Walks a copy, as Draw may change the list; a source added meanwhile is first asked next time.
  for (DrawSource* source : std::vector<DrawSource*>(list->sources))
    Guarded("Drawing", [&] { source->Draw(list->items); });
  return list->items;
}

std::vector<const DrawItem*> SortDrawItems(const std::vector<DrawItem>& items, const Camera& camera) {
  struct Place {
    int32_t queue, sortingLayer, order;
    float distance;  // negative where far things come first
    // Last in the comparison: items lie in one vector, so equal ones keep their order.
    const DrawItem* item;
    auto operator<=>(const Place&) const = default;
  };
  const Vector3 eye = camera.object.Position(), forward = camera.object.Forward();
  std::vector<Place> places;
  places.reserve(items.size());
  for (const DrawItem& item : items) {
    if (!item.mesh || !camera.Sees(item.layer)) continue;
    Vector3 way = Vector3(item.toWorld[3]) - eye;
    float distance = camera.orthographic ? glm::dot(way, forward) : glm::length(way);
    // NaN would break the order that sorting needs.
    if (!std::isfinite(distance)) distance = 0;
    // Distances 5 and 9 become -5 and -9, so the farther one comes first.
    if (item.queue >= static_cast<int32_t>(RenderQueue::Transparent)) distance = -distance;
    places.push_back({item.queue, item.sortingLayer, item.order, distance, &item});
  }
  std::sort(places.begin(), places.end(), std::less<>());
  std::vector<const DrawItem*> sorted;
  sorted.reserve(places.size());
  for (const Place& place : places) sorted.push_back(place.item);
  return sorted;
}

}  // namespace Engine
