/*
 * Passes a tap from one taker to the next: an open menu, which it only closes, then an object that
 * the leader answers for, an army on the march, a tile that the leader takes, and last the tile's
 * own menu. InitPopupMenu listens to the zoom until Dispose. The army's id in tempArmyData and
 * othersTile tell OnArmyLeaves and OnLandTaken whose menu was opened last; closing it doesn't
 * clear them, so both ask IsActive first.
 */
#include "map/menus/MapPopupMenuController.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/LoadTemplateComponent.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "config/MapTables.h"
#include "engine/base/Clock.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "map/camera/GameCameraVision.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapNodeData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/flow/MapLeader.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenus.h"
#include "model/GameData.h"
#include "schema/records.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Vector2Int;

// The plates over the map's things make room for a menu.
static void ShowPlates(bool areShown) {
  if (Engine::Object* plates = HUDRoot::Get().infoContainer) plates->SetActive(areShown);
}

MapPopupMenuController::MapPopupMenuController() { InitController(); }
MapPopupMenuController::~MapPopupMenuController() = default;

// Dispose sets popupMenuContainer to null, so this must run again before another menu can open.
void MapPopupMenuController::InitController() {
  popupMenuContainer = &MapResController::PopupMenuContainer();
  tempGroundData = std::make_unique<MapFakeNodeData>();
  tempArmyData = std::make_unique<MapArmyNodeData>();
}

void MapPopupMenuController::InitPopupMenu() {
  RegisterMapPopupMenus();
  // Its mark loads while nobody needs it yet. The last map may have ended below an open menu, which hides all plates.
  SetLandSelectEffectState(false);
  if (const MapCameraController* camera = MapManager::Instance().cameraCtrl) {
    vision = &camera->CameraVision();
    vision->lodDistChangeEvent.Add({this, &MapPopupMenuController::OnZoom});
  }
}

// As when the map is dragged: the menu would lose its thing.
void MapPopupMenuController::OnZoom(float, float) {
  if (PopupMenuManager::Instance().IsActive()) TryHidePopupMenu();
}

void MapPopupMenuController::Dispose() {
  // The event was given this object, so it has to let go before the object dies. Without a camera
  // nothing was added, and vision is still null.
  if (vision) vision->lodDistChangeEvent.Remove({this, &MapPopupMenuController::OnZoom});
  vision = nullptr;
  popupMenuContainer = nullptr;
  PopupMenuManager::Instance().HidePopupMenu(true);
}

// What was tapped

void MapPopupMenuController::OnClickMapNode(const Engine::Gesture& gesture) {
  MapCameraController* camera = MapManager::Instance().cameraCtrl;
  PopupMenuManager& menus = PopupMenuManager::Instance();
  if (camera->isPinch()) return;
  if (menus.IsActive()) return TryHidePopupMenu();
  const Engine::Camera& eye = *UIManager::GetInst()->MainCamera();
  // The tile of a figure that was hit replaces the one on the ground under the finger, and
  // TapObject is then passed over.
  const std::optional<Vector2Int> figure =
      TheMapLeader().FindFigure(eye.ScreenRay(gesture.position), gesture.pick);
  const Vector2Int cell = figure.value_or(
      MapUtils::WorldPosToGridPos(::Frame::Utils::GameCameraUtils::GetWorldPos(eye, gesture.position)));
  if (!figure && gesture.pick.object && TheMapLeader().TapObject(*gesture.pick.object))
    return GameSounds::Answer(AudioConst::TAP);
  if (MapUtils::IsOutSideMap(cell.x, cell.y)) {
    Debug::Log("IsOutSideMap {0},{1}", cell.x, cell.y);
    return TheMapLeader().TouchInVain();
  }
  // isPinch() above ends the tap for everything; pinchType, tested only here, stops just the
  // armies, the leader's tiles and the menu.
  if (camera->pinchType) return;
  if (gesture.pick.object && CheckArmyLogic(*gesture.pick.object)) return;
  // This is -1 outside the tables. The leader's TapTile still gets it, while ShowMenuLogic refuses
  // it.
  int32_t index = MapUtils::GetIndexFromGrid(cell);
  if (TheMapLeader().TapTile(cell, index)) return GameSounds::Answer(AudioConst::TAP);
  ShowMenuLogic(cell.x, cell.y, index);
}

// An army on the way has a menu; one that camps leaves the tap to its land.
bool MapPopupMenuController::CheckArmyLogic(Engine::Object& object) {
  if (object.tag != "Army") return false;
  const std::optional<Vector2Int> end = TheMapLeader().TellMarch(object.name);
  if (!end) return false;
  // A filled id says that the last menu was an army's; ShowPopupMenu clears it for tiles.
  tempArmyData->armyID = object.name;
  tempArmyData->endX = end->x;
  tempArmyData->endY = end->y;
  // The army marches on. Its menu would go with it below the screen's buttons, and out of the picture.
  popupMenuContainer->SetPosition(object.Position());
  PopupMenuManager::Instance().ShowPopupMenu(std::make_shared<MapMenuTarget>(*tempArmyData),
                                             *popupMenuContainer);
  // Only the plates go, as the mark belongs to tiles. HidePopupMenu brings them back.
  ShowPlates(false);
  return true;
}

void MapPopupMenuController::OnArmyLeaves(const std::string& armyId) {
  if (PopupMenuManager::Instance().IsActive() && tempArmyData->armyID == armyId) HidePopupMenu(false);
}

void MapPopupMenuController::OnLandTaken(MapLandNodeData& land) {
  // While an army's menu is the last one, othersTile still tells of an earlier tile and must not
  // be used.
  if (!PopupMenuManager::Instance().IsActive() || !tempArmyData->armyID.empty()) return;
  // A finger that lies on a button has its answer from the menu that it saw.
  if (othersTile == Vector2Int(land.x, land.y) &&
      std::ranges::all_of(Engine::Input().Touches(), &Engine::Touch::IsOver))
    Open(land);
}

// Its menu

void MapPopupMenuController::ShowMenuLogic(int32_t gridX, int32_t gridZ, int32_t index) {
  if (index < 0) return;
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  MapLandNodeData* land = scene.GetMapLandDataByIndex(index);
  MapEventNodeData* event = scene.GetMapEventTileDataByIndex(index);
  // The leader may take a land that has an event on it. If it declines, the land's menu is the one
  // that opens, not the event's.
  if (land && event && TheMapLeader().MeetEvent(*land, *event)) return;
  if (!land && event) return Open(*event);
  if (!land) {
    // One record serves every empty tile, so the next such tap overwrites it.
    tempGroundData->x = gridX;
    tempGroundData->y = gridZ;
    return Open(*tempGroundData);
  }
  // A land stands in its city's name; without one there is nothing to say of it.
  if (land->IsCityBase() || land->CityData()) Open(*land);
}

void MapPopupMenuController::Open(IMapTileData& tile) {
  // ShowPopupMenu alone changes neither the mark nor the plates, so a tile needs both calls.
  ShowPopupMenu(&tile);
  SetLandSelectEffectState(true);
}

void MapPopupMenuController::ShowPopupMenu(IMapTileData* data, Engine::Object* anchor) {
  if (!data) return;
  tempArmyData->armyID.clear();
  const auto* land = dynamic_cast<const MapLandNodeData*>(data);
  // The player's own land leaves -1, which no tile of the map has, so OnLandTaken passes it over.
  // Events and bare ground are no land, and keep their tile here.
  othersTile = land && land->IsSelf() ? Vector2Int(-1) : Vector2Int(data->TilePosX(), data->TilePosZ());
  popupMenuContainer->SetPosition(
      anchor ? anchor->Position() : MapUtils::GridPosToWorldPos(data->TilePosX(), data->TilePosZ(), true));
  PopupMenuManager::Instance().ShowPopupMenu(std::make_shared<MapMenuTarget>(*data), *popupMenuContainer,
                                             TheMapLeader().TellWanted(*data));
}

void MapPopupMenuController::SetLandSelectEffectState(bool show) {
  ShowPlates(!show);
  MapResController::LandSelectEffect().SetActive(show);
}

void MapPopupMenuController::HidePopupMenu(bool cleanUp) {
  SetLandSelectEffectState(false);
  PopupMenuManager::Instance().HidePopupMenu(cleanUp);
}

void MapPopupMenuController::TryHidePopupMenu() {
  if (TheMapLeader().KeepsMenuOpen()) return;
  // Asked before the sound, so that closing is heard only when a menu was open.
  if (!PopupMenuManager::Instance().IsActive()) return;
  GameSounds::Answer(AudioConst::CLOSE_PANEL);
  HidePopupMenu(false);
}

}  // namespace HotFix_Project
