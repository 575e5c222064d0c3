/*
 * Ties the city hall's level to all that hangs on it: the model in the scene, the soldier limits
 * in SGameConfig, the bar over the city and the save. Init takes the level from the city's data
 * and starts a tick that tells the bar whether the next level can be had. TryLevelUp checks the
 * gold and hands LevelUp to SaveUtils as a callback; LevelUp then moves curLevel and
 * nextLevelBuilding on together. Init has to come first, since it sets mainCityData, and Dispose
 * ends the timers that call back into this object.
 */
#include "offline/island/MapMainBuildingController.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Object.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/actors/TargetUtils.h"
#include "offline/guide/NewAccountModeUtils.h"
#include "offline/guide/ScreenTurns.h"
#include "offline/island/FloatLabelUtils.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/island/STrainController.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/screens/PanelID.h"
#include "services/sdk/SDK.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project::VQD {

using Engine::Object;

namespace {

constexpr int32_t modelCount = 3;  // the last one grows on with each level
// Both count from the moment of the level-up, so the screen opens first and the level change is
// announced one second later.
constexpr double levelUpScreenDelay = 2, levelLabelDelay = 3;

}  // namespace

MapMainBuildingController::MapMainBuildingController()
    : _mapBuilidngLevelUpEffect(SMapConst::MapBuilidngLevelUpEffect,
                                SMapConst::MapBuilidngLevelUpEffectTime) {}

void MapMainBuildingController::Init(MapCityData* city) {
  mainCityData = city;
  if (const MetaDemo_Building* top = MetaDemo_Building::Last()) maxCityLevel = top->level;
  // A level outside the table is pulled to its nearest end: with a top level of 5, a saved 0
  // becomes 1 and a saved 7 becomes 5. The inner max keeps the range valid even if the last row
  // had a level below 1.
  curLevel = std::clamp(city->Level(), 1, std::max(maxCityLevel, 1));
  RefreshLevelParam(MetaDemo_Building::Get(curLevel));
  nextLevelBuilding = MetaDemo_Building::Get(curLevel + 1);
  if (!nextLevelBuilding)
    Debug::LogError("城堡等级数据错,level={0},maxCityLevel={1}", curLevel, maxCityLevel);
  FindModels();
  checkLevelUpHandle =
      Engine::CallEvery(&timerOwner, 1, 1, Engine::forever, {this, &MapMainBuildingController::CheckLevelUp});
  // Goes out after the city's name and the limits are set, so listeners find the values of this
  // level.
  GameFrame::DispatchEvent(ME_PlayerCityLevelChange{});
  RenderUIInfo();
}

void MapMainBuildingController::Dispose() {
  // Timers go first, because their callbacks use the members that are emptied below.
  Engine::CancelTimers(&timerOwner);
  _mapBuilidngLevelUpEffect.Dispose();
  mainBuldingObjDic.clear();
  mainBuildingAnim.clear();
  nextLevelBuilding = nullptr;
  if (_uiMapCityBaseInfo) MapResController::RecycleCityInfoWindow(std::exchange(_uiMapCityBaseInfo, nullptr));
  curCityModel = nullptr;
}

// The scene has them all; the one of the city's level is shown.
void MapMainBuildingController::FindModels() {
  const Object* hall = Object::FindInScene("CityHall");
  if (!hall) return;
  for (int32_t level = 1; level <= modelCount; level++) {
    Object* model = hall->FindChild(Engine::Format("CityHall_Lv{0}", {level}));
    // A missing model is stored as null, too, so that index level - 1 stays right for those after
    // it. The list of animations has no such gaps and can't be indexed by level.
    mainBuldingObjDic.push_back(model);
    if (!model) continue;
    model->SetActive(false);
    if (auto* animation = model->GetBelow<Engine::Animation>(true)) mainBuildingAnim.push_back(animation);
  }
  // Level 7 shows the third model, and GrowModel then picks its part named Level7.
  ShowModel(std::min(curLevel, modelCount));
  GrowModel();
}

void MapMainBuildingController::ShowModel(int32_t level) {
  const int32_t count = static_cast<int32_t>(mainBuldingObjDic.size());
  // Without a model for the level the present one stays. LevelUp relies on this: at level 4
  // nothing is switched here, and the third model remains.
  if (level < 1 || level > count || !mainBuldingObjDic[level - 1]) return;
  if (curCityModel) curCityModel->SetActive(false);
  curCityModel = mainBuldingObjDic[level - 1];
  curCityModel->SetActive(true);
}

void MapMainBuildingController::GrowModel() {
  if (!curCityModel || curLevel <= modelCount) return;
  const std::string present = Engine::Format("Level{0}", {curLevel});
  // Looked up before anything is hidden; without this check a level that has no part of its own
  // would switch off every part and leave an empty model.
  if (!curCityModel->FindChild(present)) return;
  for (Object* part : curCityModel->Children()) part->SetActive(part->name == present);
}

std::string MapMainBuildingController::LookOf(int32_t level) {
  constexpr int32_t looks[] = {2, 4, 5};  // others follow in order
  // Levels 1, 2 and 3 give 2, 4 and 5; level 4 gives 6, and from level 10 on it stays at 12. A
  // level below 1 counts as 1.
  const int32_t look = level <= modelCount ? looks[std::max(level, 1) - 1] : std::min(level + 2, 12);
  return Engine::Format("cityHall{0}", {look});
}

void MapMainBuildingController::RefreshLevelParam(const MetaDemo_Building* row) {
  // Without a row the limits of the level before stay in force.
  if (!row) return;
  mainCityData->SetName(row->name);
  SGameConfig::trainLevel = row->train;
  SGameConfig::maxMarchSoldierCount = row->battleUnit;
  SGameConfig::mergeLevel = row->merge;
  // Comes after the new training and merge levels are in SGameConfig.
  TheIsland().trainCtrl->NextSoldierId();
}

void MapMainBuildingController::CheckLevelUp() {
  NewAccountModeUtils::TryReset();
  // At the top there is nothing left to offer, so the tick ends itself.
  if (!nextLevelBuilding) {
    Debug::LogError("nextLevelBuilding is null!");
    return checkLevelUpHandle.Cancel();
  }
  // Both conditions must hold: with 10 lands and 500 gold asked, 10 lands and 499 gold are not
  // enough. The bar gets the price of the level when ready, and the price of training otherwise.
  const bool isReady = mainCityData->LandCount() >= nextLevelBuilding->territory &&
                       SaveUtils::ShownGold() >= nextLevelBuilding->cost;
  if (auto* bar = MapCityBaseInfoWindow::selfCityWindow())
    bar->RefreshBtnState(isReady, isReady ? nextLevelBuilding->cost : *SGameConfig::trainNeedResCount);
}

void MapMainBuildingController::TryLevelUp() {
  if (!nextLevelBuilding) return;
  // Read once, so that the check and the logged numbers agree.
  const int64_t gold = SaveUtils::ShownGold();
  const bool isEnough = gold >= nextLevelBuilding->cost;
  BILog::UserClick("MapCityBaseInfoWindow.OnLevelUpClick", isEnough ? "CityHallLevelUpPanel" : "TipNoGold",
                   "",
                   {"level=" + Engine::ToText(mainCityData->Level()),
                    "cost=" + Engine::ToText(nextLevelBuilding->cost), "curGold=" + Engine::ToText(gold)});
  if (!isEnough) return SCommonUtils::TipNoGold();
  // Nothing about the level changes here; that is left to the callback.
  SaveUtils::LevelUp([this] { LevelUp(); }, nextLevelBuilding->cost);
}

void MapMainBuildingController::LevelUp() {
  // Refers to the table's row, not to the pointer, so it stays the paid level after
  // nextLevelBuilding moves on. The delayed callback below uses the same row, which must therefore
  // outlive the delay. TryLevelUp has made sure that there is a next level.
  const MetaDemo_Building& paid = *nextLevelBuilding;
  const Engine::Vector3 place = TheIsland().mapCtrl->mainCityWorldPos;
  FloatLabelUtils::ShowGoldLabel1(paid.cost, place);
  SCommonUtils::PlaySound(SAudioConst::CastleLevelUpComplateing);
  _mapBuilidngLevelUpEffect.ShowEffect(place);
  curLevel = paid.level;
  mainCityData->UpdateLevel(curLevel);
  SaveUtils::SaveCityLevel(curLevel);
  RefreshLevelParam(&paid);
  nextLevelBuilding = MetaDemo_Building::Get(curLevel + 1);
  // Takes the offer back at once; otherwise the bar would show the old one until the next tick.
  if (auto* bar = MapCityBaseInfoWindow::selfCityWindow())
    bar->RefreshBtnState(false, SGameConfig::trainNeedResCount);
  RenderUIInfo();  // the new level is on it
  // Up to level 3 this changes the model, and above that GrowModel changes the parts within it.
  // GrowModel works on curCityModel, so it has to come second.
  ShowModel(curLevel);
  GrowModel();
  Engine::CallAfter(&timerOwner, levelUpScreenDelay,
                    [&paid] { ScreenTurns::Open(PanelID::CityHallLevelUpPanel, &paid); });
  Engine::CallAfter(&timerOwner, levelLabelDelay,
                    [] { GameFrame::DispatchEvent(ME_PlayerCityLevelChange{}); });
}

void MapMainBuildingController::RenderUIInfo() {
  // The window is fetched once and reused until Dispose gives it back. If none was to be had, the
  // next call tries again.
  if (!_uiMapCityBaseInfo) _uiMapCityBaseInfo = MapResController::GetCityInfoWindow();
  if (!_uiMapCityBaseInfo) return;
  _uiMapCityBaseInfo->SetData(mainCityData.Get());
  if (_uiMapCityBaseInfo->go) _uiMapCityBaseInfo->go->SetActive(true);
  if (Object* anchor = _uiMapCityBaseInfo->Anchor())
    anchor->SetPosition(MapUtils::GridPosToWorldPos(mainCityData->X, mainCityData->Y, true));
}

void MapMainBuildingController::TryPlayClickAnim() {
  BILog::UserClick("MapMainBuilding.Click", "MapMainBuilding", "",
                   {"Level=" + Engine::ToText(mainCityData->Level())});
  // The list holds the animations of hidden models as well, so only the one in view is played.
  for (Engine::Animation* animation : mainBuildingAnim)
    if (animation && animation->object.IsActive()) animation->Play();
}

int32_t MapMainBuildingController::GetLevelUpCount() const {
  if (!nextLevelBuilding) return 0;
  // Never negative: 12 lands where 10 are needed give 0, not -2. At the top level it is 0, too.
  return std::max(0, nextLevelBuilding->territory - mainCityData->LandCount());
}

std::string MapMainBuildingController::CurBuildingName() const {
  const MetaDemo_Building* row = MetaDemo_Building::Get(curLevel);
  return row ? MetaDemo_Key::GetStrByKey(row->name) : "Base";
}

// Gives the city its first lands, and clears its own ground of soldiers.
void MapMainBuildingController::AutoSetLand() {
  SActorController& actors = *TheIsland().actorCtrl;
  for (int32_t i = 0; i < SGameConfig::autoGetLandCount; i++) {
    NpcLand* land = actors.GetUnoccupiedNpcLandByPos(
        TheIsland().mapCtrl->TryGetLandPos(SGameConfig::autoGetLandIndex + i));
    // The land under attack is left to that attack.
    if (!land || land == TargetUtils::CurTargetLand()) continue;
    TheIsland().mapCtrl->OccupiedLandSuccess(land);
    actors.TryAddWaitPlaceholderLand(land);
  }
  // Visits the eight tiles around the city. It runs after the first lands were given, so one of
  // those that lies here is taken off the waiting list again.
  for (int32_t x = -1; x <= 1; x++) {
    for (int32_t y = -1; y <= 1; y++) {
      if (x == 0 && y == 0) continue;
      const int32_t index = MapUtils::GetIndexFromGrid(mainCityData->X + x, mainCityData->Y + y);
      if (MapLandNodeData* record = GameData::Instance().MapSceneData->GetMapLandDataByIndex(index))
        record->IsLandCityBase = true;
      NpcLand* land = actors.GetNpcLandByIndex(index);
      if (!land) continue;
      actors.TryRemoveWaitPlaceholderLand(land);
      // The soldier moves to another place before the land forgets him; afterwards he couldn't be
      // reached through ownerSoldier.
      if (PlayerSoldier* soldier = land->ownerSoldier) soldier->AutoChangePlaceholderLandAndPos();
      land->UpdateOwnerSoldier(nullptr);
    }
  }
}

}  // namespace HotFix_Project::VQD
