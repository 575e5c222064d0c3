/*
 * Decides whether the hints run at all, then waits for the moment when one is useful. A timer
 * looks for a pair to merge; once it is found, the two soldiers are put on the two stored lands, a
 * story is told, and the hand appears only when OnStoryTold reports back. The attack hint goes
 * from a finger over the land, through the tap on it, to the button in its menu. Both hints first
 * clear whatever else is shown through TryStopGuide.
 */
#include "offline/guide/MapGuideController.h"

#include <algorithm>

#include "config/OfflineTables.h"
#include "engine/scene/Object.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/guide/GuideSwitch.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/guide/ScreenTurns.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/island/SynthesisController.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SimulationDataCenter.h"
#include "offline/screens/PanelID.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project::VQD {

namespace {

// No soldier is ever lost, but for one who becomes a part of a better one. Training brings better ones only from the
// hall's second level on, with which the hint comes.
bool HasMerged(const PlayerCacheData& save) {
  return std::ranges::any_of(save.soldierList, [](const auto& soldier) {
    // A soldier whose metaId has no row counts as not merged.
    const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(soldier.value->metaId);
    return row && row->level > 1;
  });
}

}  // namespace

void MapGuideController::OnLandMade(int32_t index) {
  NpcLand* land = TheIsland().actorCtrl->GetNpcLandByIndex(index);
  // The order in which these two are made decides their roles: the first one made gets the hand,
  // the second is the land to merge onto.
  if (land->landListIndex == 10 || land->landListIndex == 11) SetSynthesisGuideLand(land);
}

void MapGuideController::SetSynthesisGuideLand(NpcLand* npcLand) {
  synthesisGuideLand.push_back(npcLand);
  // The hand is fetched once, for the first land, and stays hidden there; the second land is only
  // remembered.
  if (synthesisGuideLand.size() > 1) return;
  guideSynthesis = MapResController::GetMapGameObj(SMapConst::ZhiYinShouHecheng);
  if (guideSynthesis) guideSynthesis->SetPosition(npcLand->Center());
  SetSynthesisGuideState(false);
}

void MapGuideController::Init(MapCityData* city) {
  mainCityData = city;
  guideFinger = MapResController::GetMapGameObj(SMapConst::MapGuideFinger3D);
  SetGuideFingerState(false);
  SetSynthesisGuideState(false);
  const PlayerCacheData& save = SimulationDataCenter::Instance().playerGameData->playerCacheData;
  const bool hasLand = !save.landList.Empty();
  // He has soldiers, but has left before the first lessons had shown him how to merge them and to win a land.
  const bool isLessonLost =
      GuideSwitch::guideTest() && !save.soldierList.Empty() && !(hasLand && HasMerged(save));
  // With the full guide switched on, soldiers but no land turn the hints on; a land and a level 2
  // soldier leave them off, and so does a save without soldiers. With it switched off they are on
  // for everybody.
  isOn = !GuideSwitch::guideTest() || isLessonLost;
  if (!isOn) return;
  // The timer goes on after the hint has been given; isSynthesisStorying then makes each later
  // check return at once, until Dispose cancels it by its owner.
  Engine::CallEvery(&timerOwner, 2, 2, Engine::forever, {this, &MapGuideController::CheckCanSynthesisGuide});
  if (isLessonLost && !hasLand)
    OnPlayersTurn(
        MapUtils::GetIndexFromGrid(TheIsland().mapCtrl->TryGetLandPos(SGameConfig::initialTerritory)));
}

void MapGuideController::Dispose() { Engine::CancelTimers(&timerOwner); }

void MapGuideController::CheckCanSynthesisGuide() {
  // The cheap tests come first, and a failed one only means waiting for the next check. A panel
  // that still waits for its turn counts like an open one, so the story doesn't push in before it.
  if (isSynthesisStorying || !SGameConfig::isFirstMergeSoldier || synthesisGuideLand.size() < 2 ||
      TheIsland().mapCtrl->LandMode() != MapOccupiedLandMode::Initiative ||
      TheIsland().mainBuildingCtrl->curCityHallPanelAfterLevel <= 1 ||
      ScreenTurns::IsOpenOrWaits(PanelID::CityHallLevelUpPanel) ||
      ScreenTurns::IsOpenOrWaits(PanelID::GuideStoryPanel))
    return;
  const auto pair = TheIsland().actorCtrl->CheckIsContainsSameSoldier(0);
  NpcLand* first = synthesisGuideLand[0];
  NpcLand* second = synthesisGuideLand[1];
  if (pair.size() < 2 || !first || !second) return;
  // If the pair can't be put on the lands, nothing is marked as told and the next check tries
  // again.
  if (SynthesisController::PutPairOnLands(pair[0], pair[1], *first, *second)) StartSynthesisGuide();
}

void MapGuideController::StartSynthesisGuide() {
  TryStopGuide();
  // Stays set from here on, so this controller starts the hint once at most.
  isSynthesisStorying = true;
  const auto& story = MetaDemo_Setting::Inst()->mergeGuide;
  if (!story.empty())
    GuideStoryUtils::ShowGuideStory(
        {.story = {story.begin(), story.end()}, .guideType = GuideType::SynthesisGuide});
}

void MapGuideController::OnStoryTold(int32_t hint) {
  if (!isOn) return;
  if (hint == static_cast<int32_t>(GuideType::SynthesisGuide)) {
    // Must come before the hand is shown, since it hides the hand too.
    TryStopGuide();
    SetSynthesisGuideState(true);
  } else if (hint == static_cast<int32_t>(GuideType::MainBuildingGuide)) {
    if (!GuideSwitch::guidePlan1())
      MapManager::Instance().cameraCtrl->MoveToTarget(TheIsland().mapCtrl->mainCityPos, true);
    if (auto* window = MapCityBaseInfoWindow::selfCityWindow()) window->SetGuideState(true);
  }
}

void MapGuideController::SetSynthesisGuideState(bool state) {
  if (guideSynthesis) guideSynthesis->SetActive(state);
}

void MapGuideController::OnSoldierDropped() {
  // While the new-player guide runs, the hand is its own: a soldier dropped in the wrong place
  // must not take the hand away. That guide hides it when the merge is done.
  if (!TheIsland().mapNewGuideCtrl->IsGuiding()) SetSynthesisGuideState(false);
}

void MapGuideController::OnPlayersTurn(int32_t index) {
  StartLandAttackGuide(TheIsland().actorCtrl->GetNpcLandByIndex(index));
}

void MapGuideController::StartLandAttackGuide(NpcLand* npcLand) {
  if (!isOn || !npcLand) return;
  // Clears the previous target as well, so the new land may be set only after it.
  TryStopGuide();
  if (guideFinger) guideFinger->SetPosition(npcLand->Center());
  SetGuideFingerState(true);
  curGuideAttackNpcLand = npcLand;
  MapManager::Instance().cameraCtrl->MoveToTarget(npcLand->landPos, false);
}

// The finger goes on to the button in the land's menu.
void MapGuideController::CheckGuideFingerStateByClickLand(int32_t landIndex) {
  // The land stays remembered after the tap. If its menu is closed without an attack, another tap
  // marks the button again, though the finger doesn't come back.
  if (!isOn || !curGuideAttackNpcLand || curGuideAttackNpcLand->index != landIndex) return;
  SetGuideFingerState(false);
  isShowAttackBtnGuide = true;
}

void MapGuideController::SetGuideFingerState(bool state) {
  if (guideFinger) guideFinger->SetActive(state);
}

void MapGuideController::SetIsGuideAttackLandState(bool state) {
  // Only false has an effect; the target is set in StartLandAttackGuide.
  if (!state) curGuideAttackNpcLand = nullptr;
}

// Doesn't ask isOn, and copes with a finger, hand or city window that isn't there.
void MapGuideController::TryStopGuide() {
  SetSynthesisGuideState(false);
  isShowAttackBtnGuide = false;
  SetGuideFingerState(false);
  SetIsGuideAttackLandState(false);
  if (auto* window = MapCityBaseInfoWindow::selfCityWindow()) window->SetGuideState(false);
}

}  // namespace HotFix_Project::VQD
