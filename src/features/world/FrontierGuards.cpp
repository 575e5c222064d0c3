/*
 * Keeps figures of guards on the frontier tiles in view by comparing, at most four times a second,
 * what FindGuards wants with what is shown. Tiles that dropped out give their object back to
 * MapResController, and new ones get one that Turn places and varies. The map of shown figures
 * holds every object taken, and Dispose returns them all.
 */
#include "features/world/FrontierGuards.h"

#include "config/MapTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "features/world/MapBattles.h"
#include "features/world/MapEventUtils.h"
#include "features/world/MapServerView.h"
#include "map/camera/MapCameraController.h"
#include "map/data/GuardsFace.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Engine::Vector2Int;

void FrontierGuards::UpdateController() {
  constexpr double glance = 0.25;
  if (Engine::Time().now < nextLook) return;
  nextLook = Engine::Time().now + glance;
  const Kinds guards = FindGuards();
  std::erase_if(shown, [&](const auto& entry) {
    const bool isGone = !guards.contains(entry.first);
    // The object goes back before its entry is erased, because the entry holds the path needed to
    // return it.
    if (isGone) Remove(entry.second);
    return isGone;
  });
  for (const auto& [index, kind] : guards) {
    if (shown.contains(index)) continue;
    const std::string path = Engine::Format("Res/Prefabs/WorldMap/Guards/{0}.prefab", {kind});
    Engine::Object* figures = MapResController::GetMapGameObj(path);
    // Stored even when there is no object, so that a template that failed isn't asked for again at
    // each look.
    shown[index] = {path, figures};
    if (!figures) continue;
    const Vector2Int tile = MapUtils::GetGridFromIndex(index);
    figures->SetParent(&MapResController::MapEventContainerTran());
    Turn(*figures, tile);
    figures->SetActive(true);
  }
}

FrontierGuards::Kinds FrontierGuards::FindGuards() {
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  const auto* camera = MapManager::Instance().cameraCtrl;
  const MapServerView* view = MapServerView::Get();
  // An empty answer makes UpdateController take away all figures that still stand.
  if (!camera || !view || !view->HasMap()) return {};
  const auto& inView = camera->CameraVision().activeTilesDic;
  Kinds guards;
  for (Vector2Int tile : MapEventUtils::Frontier())
    if (const int32_t index = MapUtils::GetIndexFromGrid(tile);
        inView.contains(index) && !scene.GetMapEventTileDataByIndex(index) &&
        !view->battles->IsFoughtFor(tile))  // events and fights have figures of their own
      if (const MetaInitialNpc* guard = MapEventUtils::GuardsAt(tile))
        guards.emplace(index, FaceOfGuards(*guard, tile));
  return guards;
}

// Nobody has put them there in rows.
void FrontierGuards::Turn(Engine::Object& figures, Vector2Int tile) {
  constexpr float room = 0.35f;
  const uint32_t chance = ChanceOfTile(tile);
  // Three bits give 0 to 7, which becomes -1 to 1. Times room, 0 moves the figures by -0.35 and 7
  // by 0.35.
  auto part = [=](int32_t bits) { return static_cast<float>(chance >> bits & 7) / 3.5f - 1; };
  figures.SetPosition(MapUtils::GridPosToWorldPos(tile.x, tile.y, true) +
                      Engine::Vector3(part(4), 0, part(8)) * room);
  // Bit 3 mirrors them. The place uses bits 4 to 6 and 8 to 10, and the choice below those from 12
  // on, so no draw shares bits with another.
  figures.SetLocalScale({chance & 8 ? 1 : -1, 1, 1});
  // Just one child stays visible: with three children and a draw of 7 it is child 1. Without
  // children the loop body, and with it the division by zero, is never reached.
  for (int32_t i = 0; i < figures.ChildCount(); i++)
    figures.Child(i)->SetActive(i == static_cast<int32_t>(chance >> 12) % figures.ChildCount());
}

void FrontierGuards::Remove(const Figures& figures) {
  if (figures.object) MapResController::RecycleMapGameObj(figures.object, figures.path);
}

void FrontierGuards::Dispose() {
  for (const auto& [index, figures] : shown) Remove(figures);
  shown.clear();
}

}  // namespace HotFix_Project
