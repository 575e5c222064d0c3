/*
 * Splits work over several calls of Do. Get fills an object from the pool of its type, and
 * OnDestroy empties it and gives it back there.
 */
#include "map/flow/MapFrameAction.h"

#include <array>

namespace HotFix_Project {

namespace {

MapObjPoolType PoolOf(MapFrameActionType type) {
  using enum MapObjPoolType;
  // In the order of the enum, which begins at 1: AddFogBlockTile is 9 and finds index 8. A type
  // outside the list throws.
  static constexpr std::array byType{
      AddCityAction,  DelCityAction,  AddCityScopeAction, DelCityScopeAction, AddLandAction,    DelLandAction,
      AddEventAction, DelEventAction, AddFogBlockAction,  DelFogBlockAction,  AddResPointAction};
  return byType.at(static_cast<size_t>(type) - 1);
}

}  // namespace

MapFrameAction* MapFrameAction::Get(int32_t id, MapFrameActionType type, Work work) {
  auto* action = MapObjPool::GetMapObj<MapFrameAction>(PoolOf(type));
  if (!action) return nullptr;
  action->_key = MakeKey(id, type);
  action->type = type;
  action->work = std::move(work);
  return action;
}

bool MapFrameAction::Do() {
  // If the work adds two parts, the first call does the work, the next two a part each, and the
  // third returns true. Do must not be called after that, as the index is then past the end.
  if (nextExecutingChildActionIndex < 0) {
    nextExecutingChildActionIndex = 0;
    work(*this);
    return childActions.empty();
  }
  if (MapFrameAction* part = childActions[nextExecutingChildActionIndex]) part->Do();
  return ++nextExecutingChildActionIndex == static_cast<int32_t>(childActions.size());
}

void MapFrameAction::OnDestroy() {
  for (const auto& part : childActions)
    if (part) part->OnDestroy();
  childActions.clear();
  work = nullptr;
  MapObjPool::RecycleMapObj(this, PoolOf(type));
}

}  // namespace HotFix_Project
