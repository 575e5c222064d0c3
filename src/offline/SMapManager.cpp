/*
 * Owns the island's controllers and carries them through their life. Init only constructs them,
 * InitCity sets them up once the city's data is there, and Dispose ends them in an order of its
 * own. The guides are kept a second time as plain pointers, so that one event can be told to each
 * of them.
 */
#include "offline/island/SMapManager.h"

#include "config/OfflineTables.h"
#include "engine/scene/Object.h"
#include "map/data/MapCityData.h"
#include "map/data/MapNodeData.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/LandStories.h"
#include "offline/guide/MapGuideController.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/island/MapDropController.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/MapResPointController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SMapController.h"
#include "offline/island/STrainController.h"
#include "offline/island/SynthesisController.h"
#include "offline/save/SimulationDataCenter.h"

namespace HotFix_Project::VQD {

namespace {

template <class T>
void Make(std::unique_ptr<T>& controller) {
  controller = std::make_unique<T>();
}

// Dispose runs while the controller is still in its place, and only then is it destroyed. An empty
// pointer is passed over, so ending twice does nothing more.
template <class T>
void End(std::unique_ptr<T>& controller) {
  if (controller) controller->Dispose();
  controller = nullptr;
}

}  // namespace

SMapManager::SMapManager() = default;
SMapManager::~SMapManager() = default;

void SMapManager::Init() {
  Make(mapCtrl);
  Make(actorCtrl);
  Make(armyCtrl);
  Make(trainCtrl);
  Make(synthesisCtrl);
  Make(dropCtrl);
  Make(mainBuildingCtrl);
  Make(mapGuideCtrl);
  Make(mapNewGuideCtrl);
  Make(stories);
  Make(fogBlockCtrl);
  Make(resPointCtrl);
  // Borrowed pointers: they hold only as long as the controllers made above, so Dispose clears
  // them first.
  guides = {mapGuideCtrl.get(), mapNewGuideCtrl.get(), stories.get(), resPointCtrl.get()};
}

// Each builds on those before it.
void SMapManager::InitCity(MapCityData* mapCityData) {
  PlayerGameData& player = *SimulationDataCenter::Instance().playerGameData;
  mapCityData->UpdateLevel(player.playerCacheData.cityLevel);
  mapNewGuideCtrl->SetBattleGuideLand();
  mapCtrl->Init(mapCityData);
  // Needs mainCityPos, so the map controller has to be set up before the clouds.
  fogBlockCtrl->Init(mapCtrl->mainCityPos);
  stories->Begin();
  SimulationDataCenter::Instance().SaveSer().SyncDataTimer();
  player.CheckResetAdPlayCount();
  player.EnergyRecoverTimer();
  synthesisCtrl->Init();
  dropCtrl->InitController();
  mainBuildingCtrl->Init(mapCityData);
  trainCtrl->InitController();
  mapGuideCtrl->Init(mapCityData);
  actorCtrl->Init();
  // Only after actorCtrl->Init are the soldiers there to be counted; the synthesis controller
  // learns the kind of each one.
  for (const auto& [uid, soldier] : actorCtrl->AllPlayerSoldier())
    if (soldier) synthesisCtrl->AddSoldierMetaId(soldier->soldierInfo->meta->id);
  resPointCtrl->Init();
  SCommonUtils::OpenOrCloseMainUI(OpenOrClose::OPEN);  // who guides the player may close it again
  mapNewGuideCtrl->Init(mapCityData);
  // Set last, so it is true only when the whole chain has run.
  isInited = true;
}

void SMapManager::Dispose() {
  isInited = false;
  // Without a map controller Init has not run, or Dispose already has, and the save service is
  // left alone.
  if (mapCtrl) SimulationDataCenter::Instance().SaveSer().Dispose();
  guides.clear();
  End(fogBlockCtrl);
  End(synthesisCtrl);
  End(resPointCtrl);
  End(mainBuildingCtrl);
  End(stories);
  End(mapNewGuideCtrl);
  End(mapGuideCtrl);
  End(dropCtrl);
  End(trainCtrl);
  End(armyCtrl);
  // The map and the actors go last, after the controllers that were set up on top of them.
  End(mapCtrl);
  End(actorCtrl);
}

bool SMapManager::CheckCanClick(int32_t index, Engine::Vector2Int pos) const {
  return mapCtrl->CheckCanClick(index, pos);
}

// Compares addresses, so an equal soldier elsewhere doesn't count, and an empty hand gives false.
bool SMapManager::IsInHand(const PlayerSoldier& soldier) const {
  return synthesisCtrl->DraggedSoldier() == &soldier;
}

void SMapManager::ClickAttackTarget(int32_t index, Engine::Vector2Int) {
  // The preview is cleared before the attack begins, and the guides hear of the order only after
  // it was given.
  actorCtrl->CancelPreviewArmyState();
  mapCtrl->AttackTargetLand(index);
  TellGuides(&PlayerGuide::OnAttackOrdered, index);
}

}  // namespace HotFix_Project::VQD
