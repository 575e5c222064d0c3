#include "map/menus/MapPopupMenuController.h"

#include <algorithm>

#include "Code/Framework/resources/LoadTemplateComponent.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "config/MapTables.h"
#include "config/OfflineTables.h"
#include "engine/input/Gestures.h"
#include "features/GameData.h"
#include "features/armies/ArmyGameData.h"
#include "map/camera/GameCameraVision.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapNodeData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapManager.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenus.h"
#include "offline/SCommonUtils.h"
#include "offline/SMapManager.h"
#include "offline/SimulationDataCenter.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/island/MapDropController.h"
#include "offline/island/MapResPointController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapController.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Vector2Int;
using VQD::SMapManager;

namespace {

// The bars over the map's things make room for the menu.
void ShowBars(bool isShown) {
  if (Engine::Object* bars = HUDRoot::Get().infoContainer) bars->SetActive(isShown);
}

bool GuideWaitsForAttack() {
  auto* guide = SMapManager::Instance().mapNewGuideCtrl.get();
  return guide && guide->BattleGuideStateEnum == VQD::BattleGuideState::WaitClickAttackBtn;
}

}  // namespace

MapPopupMenuController::MapPopupMenuController() { InitController(); }
MapPopupMenuController::~MapPopupMenuController() = default;

void MapPopupMenuController::InitController() {
  popupMenuContainer = &MapResController::PopupMenuContainer();
  tempGroundData = std::make_unique<MapFakeNodeData>();
  tempArmyData = std::make_unique<MapArmyNodeData>();
}

void MapPopupMenuController::InitPopupMenu() {
  RegisterMapPopupMenus();
  MapResController::LandSelectEffect();  // loads while nobody needs it yet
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
  if (vision) vision->lodDistChangeEvent.Remove({this, &MapPopupMenuController::OnZoom});
  vision = nullptr;
  popupMenuContainer = nullptr;
  PopupMenuManager::Instance().HidePopupMenu(true);
}

// What was tapped

bool MapPopupMenuController::OnClickObject(const Engine::Object& object) {
  SMapManager& island = SMapManager::Instance();
  std::optional<int32_t> id = Engine::ParseInt32(object.name);
  if (object.tag == "FogBlock") {
    if (id && island.mapNewGuideCtrl->CanOptFog()) island.fogBlockCtrl->ClickFogBlock(*id);
    return true;
  }
  if (object.tag == "DropChest") {
    if (id) island.dropCtrl->TryOpenChestById(*id);
    return true;
  }
  if (object.tag == "Ship") {
    ShipTips(object.name);
    return true;
  }
  return false;
}

// Whoever has something to say about the tile takes the tap; true when somebody did.
bool MapPopupMenuController::OnClickIsland(Vector2Int cell, int32_t index) {
  SMapManager& island = SMapManager::Instance();
  if (!island.mapCtrl->CheckHaveNpcMeta(index)) {
    Debug::Log("not have npc meta! gridX={0},gridZ={1}", cell.x, cell.y);
    return true;
  }
  if (!island.CheckCanClick(index, cell)) {
    NoticeUtils::ShowErrorNotice(Game::Meta::MetaDemo_Key::GetStrByKey("tipsLandCantClick"));
    return true;
  }
  if (island.mapNewGuideCtrl->TrainGuideCount() >= 1) {
    VQD::DebugUtils::GuideShieldOptLog("正在引导训练中,无法操作");
    return true;
  }
  if (!island.mapNewGuideCtrl->CanOptLand(index)) {
    VQD::DebugUtils::GuideShieldOptLog("不是引导地块,无法操作");
    return true;
  }
  bool isCollected = false;
  island.resPointCtrl->TryClickResPoint(index, isCollected);
  return isCollected || island.actorCtrl->TryTreatmentSoldier(index) ||
         island.resPointCtrl->TryPlayResResPointStory(index, [](int32_t land) {
           Vector2Int cell = MapUtils::GetGridFromIndex(land);
           if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->ShowMenuLogic(cell.x, cell.y, land);
         });
}

void MapPopupMenuController::OnClickMapNode(const Engine::Gesture& gesture) {
  MapCameraController* camera = MapManager::Instance().cameraCtrl;
  if (camera->isPinch()) return;
  if (PopupMenuManager::Instance().IsActive()) return TryHidePopupMenu();
  if (gesture.pick.object && OnClickObject(*gesture.pick.object)) return;

  Vector2Int cell = MapUtils::WorldPosToGridPos(
      ::Frame::Utils::GameCameraUtils::GetWorldPos(*UIManager::GetInst()->MainCamera(), gesture.position));
  if (MapUtils::IsOutSideMap(cell.x, cell.y)) return Debug::Log("IsOutSideMap {0},{1}", cell.x, cell.y);
  if (camera->pinchType) return;
  if (gesture.pick.object && CheckArmyLogic(*gesture.pick.object)) return;
  int32_t index = MapUtils::GetIndexFromGrid(cell);
  if (MapDebugUtils::enabelLocalMode && OnClickIsland(cell, index)) return;
  ShowMenuLogic(cell.x, cell.y, index);
}

// An army on the way has a menu; one that camps leaves the tap to its land.
bool MapPopupMenuController::CheckArmyLogic(Engine::Object& object) {
  if (object.tag != "Army") return false;
  const ArmyGameData& armies = *GameData::Instance().ArmyData;
  ArmyViewModelPtr own = armies.GetSelfArmyVM(object.name);
  ArmyDetailVOPtr march = armies.GetMapArmyInfo(object.name);
  constexpr auto camping = static_cast<int32_t>(ArmyConfig::ArmyWorkState::CAMPING);
  if (!march || (own && own->ArmyData->state == camping)) return false;
  tempArmyData->armyID = object.name;
  const Vector2Int end = MapUtils::WorldPosToGridPos(march->targetPos);
  tempArmyData->endX = end.x;
  tempArmyData->endY = end.y;
  PopupMenuManager::Instance().ShowPopupMenu(std::make_shared<MapMenuTarget>(*tempArmyData), object);
  ShowBars(false);
  return true;
}

// Its menu

void MapPopupMenuController::ShowMenuLogic(int32_t gridX, int32_t gridZ, int32_t index) {
  if (index < 0) return;
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  MapLandNodeData* land = scene.GetMapLandDataByIndex(index);
  MapEventNodeData* event = scene.GetMapEventTileDataByIndex(index);
  if (land && event && OpenSpecialEvent(*land, *event)) return;
  if (!land && event) return Open(*event);
  if (!land) {
    tempGroundData->x = gridX;
    tempGroundData->y = gridZ;
    return Open(*tempGroundData);
  }
  // A land stands in its city's name; without one there is nothing to say of it.
  if (land->IsCityBase() || land->CityData()) Open(*land);
}

// An army of the player's that has met with a special event is asked what to do.
bool MapPopupMenuController::OpenSpecialEvent(const MapLandNodeData& land, MapEventNodeData& event) {
  auto* kind = dynamic_cast<const Game::Meta::MetaNodeEvent*>(event.TableMeta());
  if (!kind || kind->EventType() != Game::Meta::MetaNodeEvent::EventTypeEnum::Event_Special) return false;
  ArmyViewModelPtr army = GameData::Instance().ArmyData->GetSelfArmyVM(land.ArmyId());
  if (!army || army->ArmyData->eventId.value_or("").empty()) return false;
  PanelUtils::OpenPanel(PanelID::EventSpecialPanel, army);
  return true;
}

void MapPopupMenuController::Open(IMapTileData& tile) {
  ShowPopupMenu(&tile);
  SetLandSelectEffectState(true);
}

void MapPopupMenuController::ShowPopupMenu(IMapTileData* data, Engine::Object* anchor) {
  if (!data) return;
  popupMenuContainer->SetPosition(
      anchor ? anchor->Position() : MapUtils::GridPosToWorldPos(data->TilePosX(), data->TilePosZ(), true));
  PopupMenuManager::Instance().ShowPopupMenu(std::make_shared<MapMenuTarget>(*data), *popupMenuContainer);
  ShowBars(false);
}

void MapPopupMenuController::SetLandSelectEffectState(bool show) {
  if (!show) ShowBars(true);
  MapResController::LandSelectEffect().SetActive(show);
}

void MapPopupMenuController::HidePopupMenu(bool cleanUp) {
  if (auto* actors = SMapManager::Instance().actorCtrl.get()) actors->CancelPreviewArmyState();
  SetLandSelectEffectState(false);
  PopupMenuManager::Instance().HidePopupMenu(cleanUp);
}

void MapPopupMenuController::TryHidePopupMenu() {
  if (GuideWaitsForAttack()) return VQD::DebugUtils::GuideShieldOptLog("正在引导攻击,无法操作");
  ShowBars(true);
  if (PopupMenuManager::Instance().IsActive()) HidePopupMenu(false);
}

// Each ship speaks once: the first one the first line, and so on; the last line is there for all others.
void MapPopupMenuController::ShipTips(const std::string& shipName) {
  const std::vector<std::string>& lines = Game::Meta::MetaDemo_Setting::Inst()->shipDialogue;
  VQD::PlayerGameData& game = *VQD::SimulationDataCenter::Instance().playerGameData;
  const std::vector<std::string>& visited = game.playerCacheData.shipDialogueList;
  if (lines.empty() || std::find(visited.begin(), visited.end(), shipName) != visited.end()) return;
  VQD::GuideStoryUtils::ShowGuideStory({.story = {lines[std::min(visited.size(), lines.size() - 1)]}});
  game.AddShipDialogueList(shipName);
}

}  // namespace HotFix_Project
