#include "offline/guide/MapNewGuideController.h"

#include <algorithm>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Object.h"
#include "engine/scene/Tween.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneFogBlockRender.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/guide/GuideSwitch.h"
#include "offline/guide/MapGuideController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/island/STrainController.h"
#include "offline/island/SynthesisController.h"
#include "offline/save/SGameConfig.h"
#include "services/sdk/SDK.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project::VQD {

using Engine::Vector2Int, Engine::Vector3;

namespace {

enum class StepType : int32_t { Train = 1, Merge, Battle, Talk };

// The ships' landing, from where the camera flies to the city.
constexpr Vector3 openingPlace{1163.1f, 0, 1131.9f};
constexpr float flightTime = 2.8f;
constexpr float walkingTime = 0.6f;  // to where they merge

// While somebody speaks, his paper covers the lower part of the screen: the castle's gate stands above it.
constexpr Vector2Int aboveStory{0, -1};

constexpr std::string_view askedToTrain = "guideTrainWay";

SMapManager& Manager() { return SMapManager::Instance(); }
MapCameraController& Camera() { return *MapManager::Instance().cameraCtrl; }
void SetInput(bool state) { MapManager::Instance().SetIsCanInputInteractive(state); }

// Before somebody speaks of it, and it stays in the middle: the player touches it where he has seen it.
void LookAt(const NpcLand& land) { Camera().MoveToTarget(land.landPos, false); }

void ShowTrainingHint(bool state) {
  if (auto* window = MapCityBaseInfoWindow::selfCityWindow()) window->SetGuideState(state);
}

// The story has the screen to itself; the steps after it already cost and bring gold.
void ShowGold(bool isShown) { GameFrame::DispatchEvent(ME_ResourceControl{.isShow = isShown}); }

}  // namespace

void MapNewGuideController::SetBattleGuideLand() {
  for (const MetaDemo_Guide& step : MetaDemo_Guide::GetAll())
    if (step.type == static_cast<int32_t>(StepType::Battle)) battleGuideLandListIndex[step.param1] = nullptr;
}

void MapNewGuideController::OnLandMade(int32_t index) {
  CheckBattleGuideLand(Manager().actorCtrl->GetNpcLandByIndex(index));
}

void MapNewGuideController::CheckBattleGuideLand(NpcLand* npcLand) {
  auto found = battleGuideLandListIndex.find(npcLand->landListIndex);
  if (found != battleGuideLandListIndex.end()) found->second = npcLand;
}

void MapNewGuideController::Init(MapCityData* city) {
  mainCityData = city;
  const bool isFull = GuideSwitch::guideTest();
  if (!canGuide || (!isFull && !GuideSwitch::guidePlan1())) return;
  if (isFull) {
    guideFinger = MapResController::GetMapGameObj(SMapConst::MapGuideFinger3D);
    if (guideFinger) guideFinger->SetActive(false);
  }
  SCommonUtils::OpenOrCloseMainUI(OpenOrClose::CLOSE);
  ShowGold(false);
  Vector2Int opening = MapUtils::WorldPosToGridPos(openingPlace);
  Camera().SetCameraToPos(opening.x, opening.y);
  curGuideIndex = 1;
  curMeta = MetaDemo_Guide::Get(curGuideIndex);
}

void MapNewGuideController::Dispose() {
  Engine::CancelTimers(&timerOwner);
  Engine::KillTweens(&timerOwner);
  mainCityData = nullptr;
}

void MapNewGuideController::StartCameraMove() {
  if (!curMeta) return;
  SetInput(false);
  Say(curMeta->startDialogue, curMeta->starHero, [this] { StartMove(); });
}

void MapNewGuideController::StartMove() {
  Print("=======StartMove=======");
  const Vector3 start = Camera().GetCameraPos();
  const Vector2Int end = Manager().mapCtrl->mainCityPos + aboveStory;
  const Vector3 way = MapUtils::GridPosToWorldPos(end.x, end.y, true) - Camera().GetVisionCenterPos();
  flown = 0;
  Manager().fogBlockCtrl->ShowAllAs(CloudLook::Mist);  // so that the island below is seen
  Engine::TweenFloat(
      &timerOwner, [this] { return flown; },
      [this, start, way](float share) {
        flown = share;
        Camera().SetCameraToPos(start + way * share);
      },
      1, flightTime)
      .SetEase(Engine::Ease::InOutSine)
      .OnComplete({this, &MapNewGuideController::CameraMoveFinish});
}

void MapNewGuideController::CameraMoveFinish() {
  Print("=======CameraMoveFinish=======");
  Manager().fogBlockCtrl->ShowAllAs({});
  Say(curMeta->endDialogue, curMeta->endHero, [this] {
    if (!GuideSwitch::guideTest()) SCommonUtils::OpenOrCloseMainUI(OpenOrClose::OPEN);
    ShowGold(true);
    NextGuide();
  });
}

void MapNewGuideController::NextGuide() {
  if (!curMeta) return;
  if (GuideSwitch::guidePlan1()) {
    SetInput(true);
    return GuideEnd();
  }
  curGuideIndex++;
  const std::string index = Engine::ToText(curGuideIndex);
  Print("=============NextGuide=============curGuideIndex=" + index);
  curMeta = MetaDemo_Guide::Get(curGuideIndex);
  BILog::UserClick("MapNewGuideController.NextGuide", "", "", {"curGuideIndex=" + index});
  if (!curMeta) {
    if (curGuideIndex >= MetaDemo_Guide::Count()) return GuideEnd();
    return Print("not find MetaDemo_Guide by = " + index);
  }
  Print("NextGuide MetaDemo_Guide by = " + index + ",meta.type =" + Engine::ToText(curMeta->type));
  StartStep();
}

void MapNewGuideController::StartStep() {
  switch (static_cast<StepType>(curMeta->type)) {
    case StepType::Train:
      trainGuideCount = curMeta->param1;
      Camera().MoveToTarget(Manager().mapCtrl->mainCityPos + aboveStory, true);
      Print("=======TrainGuidStart=======");
      ShowTrainingHint(true);
      return Ask([this] { return trainGuideCount > 0 && !Manager().trainCtrl->trainingState; });
    case StepType::Merge:
      Print("=======SynthesisGuideStart=======");
      if (!ShowWhoMerges()) return Say(curMeta->startDialogue, curMeta->starHero, [this] { EndStep(); });
      return void(
          Engine::CallAfter(&timerOwner, walkingTime, {this, &MapNewGuideController::SynthesisGuideing}));
    case StepType::Battle:
      if (!ShowWhomToFight()) return Say(curMeta->startDialogue, curMeta->starHero, [this] { SkipBattle(); });
      return BattleGuideing();
    case StepType::Talk:
      Print("=======NormalDialogueStart=======");
      return Say(curMeta->startDialogue, curMeta->starHero, [this] { EndStep(); });
  }
}

void MapNewGuideController::EndStep() {
  if (!curMeta) return;
  Say(curMeta->endDialogue, curMeta->endHero, [this] { NextGuide(); });
}

void MapNewGuideController::Say(const std::vector<std::string>& dialogue, int32_t model, Next then) {
  if (dialogue.empty()) return then();
  GuideStoryUtils::ShowGuideStory({.story = dialogue, .guideModel = model, .closeCallBack = std::move(then)});
}

// He can do it from her first word on.
void MapNewGuideController::Ask(std::function<bool()> isUndone) {
  hasAsked = curMeta->startDialogue.empty();
  if (hasAsked) return;
  GuideStoryUtils::ShowGuideStory({.story = curMeta->startDialogue,
                                   .guideModel = curMeta->starHero,
                                   .closeCallBack = [this] { hasAsked = true; },
                                   .asks = true,
                                   .holds = std::move(isUndone)});
}

void MapNewGuideController::Print(const std::string& msg) const {
  Debug::Log("{0}", curMeta ? "curMeta=" + Engine::ToText(curMeta->id) + "==" + msg : msg);
}

// Training

void MapNewGuideController::TrainSoldierFinish() {
  if (!GuideSwitch::guideTest()) return;
  trainGuideCount--;
  if (trainGuideCount > 0) return ShowTrainingHint(true);
  if (!curMeta || curMeta->type != static_cast<int32_t>(StepType::Train) || trainGuideCount < 0) return;
  Print("=======TrainGuidEnd=======");
  const auto* newest = Manager().actorCtrl->AllPlayerSoldier().Last();
  const PlayerSoldier* recruit = newest ? newest->value.Get() : nullptr;
  if (recruit && recruit->GetPlaceholderLand()) LookAt(*recruit->GetPlaceholderLand());
  EndStep();
}

// Merging

// The first, or the one onto which its soldier goes; none on an island without them.
static NpcLand* MergeLand(size_t place) {
  const auto& lands = Manager().mapGuideCtrl->SynthesisGuideLand();
  return lands.size() > 1 ? lands[place].Get() : nullptr;
}

// Somebody else stood there, and one wants to see who goes where.
static void LetWalk(PlayerSoldier& soldier, Vector3 from) {
  const Vector3 to = soldier.Position();
  if (from == to) return;
  soldier.MoveModel(from);
  Engine::TweenVector(
      soldier.rootTr, [&soldier] { return soldier.Position(); },
      [&soldier](Vector3 place) {
        soldier.MoveModel(place);
        soldier.RefreshBarPos();
      },
      to, walkingTime);
}

bool MapNewGuideController::ShowWhoMerges() {
  const int32_t level = curMeta->param1 - 1;
  const auto pair = Manager().actorCtrl->CheckIsContainsSameSoldier(level);
  NpcLand *first = MergeLand(0), *second = MergeLand(1);
  std::vector<std::pair<PlayerSoldier*, Vector3>> places;
  for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
    if (soldier) places.emplace_back(soldier, soldier->Position());
  if (pair.size() < 2 || !first || !second ||
      !SynthesisController::PutPairOnLands(pair[0], pair[1], *first, *second)) {
    Debug::LogError("not find SameSoldier !!! curMeta.id={0} curMeta.param1={1}", curMeta->id, level);
    return false;
  }
  for (const auto& [soldier, place] : places) LetWalk(*soldier, place);
  Camera().MoveToTarget(second->landPos + aboveStory, false);  // the one whom he drags stands before him
  Manager().mapGuideCtrl->SetSynthesisGuideState(true);
  return true;
}

void MapNewGuideController::SynthesisGuideing() {
  if (!curMeta) return Debug::LogError("SynthesisGuideing curMeta  is null");
  isSynthesisStorying = true;
  SetInput(true);
  Ask([this] { return isSynthesisStorying; });
}

void MapNewGuideController::SynthesisGuideEnd() {
  if (!std::exchange(isSynthesisStorying, false)) return;
  Print("=======SynthesisGuideEnd=======");
  Manager().mapGuideCtrl->SetSynthesisGuideState(false);
  SetInput(false);  // until the next step asks for a touch
  for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
    if (soldier && curMeta && soldier->soldierInfo->meta->level == curMeta->param1 &&
        soldier->GetPlaceholderLand())
      LookAt(*soldier->GetPlaceholderLand());
  EndStep();
}

NpcLand* MapNewGuideController::GetSynthesisGuideTargetLand() const {
  return isSynthesisStorying ? MergeLand(1) : nullptr;
}

// A finger beside a soldier means him, too: on a land that touches his, be it at a corner.
static bool IsWithinReach(int32_t index, const NpcLand& land) {
  constexpr float reach = 1.5f;  // lands
  return glm::distance(Engine::Vector2(MapUtils::GetGridFromIndex(index)), Engine::Vector2(land.landPos)) <
         reach;
}

// Unless somebody else stands there.
NpcLand* MapNewGuideController::GetSynthesisGuideStartLand(int32_t index) const {
  if (!GetSynthesisGuideTargetLand() || index < 0) return nullptr;
  NpcLand* start = MergeLand(0);
  const NpcLand* touched = Manager().actorCtrl->GetNpcLandByIndex(index);
  if (!start || touched == start) return start;
  return IsWithinReach(index, *start) && !(touched && touched->ownerSoldier) ? start : nullptr;
}

// As soon as he is nearer to the other one than to his home.
NpcLand* MapNewGuideController::GetSynthesisGuideEndLand(const PlayerSoldier& dragged, Vector3 place) const {
  NpcLand *target = GetSynthesisGuideTargetLand(), *home = dragged.GetPlaceholderLand();
  const int32_t index = MapUtils::GetIndexFromGrid(MapUtils::WorldPosToGridPos(place));
  return target && home && IsWithinReach(index, *target) &&
                 glm::distance(place, target->Center()) < glm::distance(place, home->Center())
             ? target
             : home;
}

// Fighting

bool MapNewGuideController::ShowWhomToFight() {
  auto found = battleGuideLandListIndex.find(curMeta->param1);
  battleGuideLand = found == battleGuideLandListIndex.end() ? nullptr : found->second;
  if (!battleGuideLand || battleGuideLand->LandData()) return false;
  LookAt(*battleGuideLand);
  if (!guideFinger) return true;
  guideFinger->SetPosition(battleGuideLand->Center());
  guideFinger->SetActive(true);
  return true;
}

void MapNewGuideController::SkipBattle() {
  if (!curMeta) return;
  Print("battleGuideLand is null! curMeta.param1=" + Engine::ToText(curMeta->param1));
  SetInput(true);
  EndStep();
}

void MapNewGuideController::BattleGuideing() {
  BattleGuideStateEnum = BattleGuideState::WaitClickLand;
  isGuideAttackLand = true;
  SetInput(true);
  Ask([this] { return BattleGuideStateEnum == BattleGuideState::WaitClickLand; });
}

// Its menu is open now, and stays open until the attack is ordered.
void MapNewGuideController::CheckGuideFingerStateByClickLand(int32_t landIndex) {
  if (!canGuide || !isGuideAttackLand || BattleGuideStateEnum == BattleGuideState::Ing || !battleGuideLand ||
      battleGuideLand->index != landIndex)
    return;
  BattleGuideStateEnum = BattleGuideState::WaitClickAttackBtn;
  SetInput(false);
  if (guideFinger) guideFinger->SetActive(false);
}

bool MapNewGuideController::CheckShowAttackBtnGuide() const {
  return isGuideAttackLand && BattleGuideStateEnum != BattleGuideState::Ing;
}

void MapNewGuideController::CheckAttackGuideLand(int32_t landIndex) {
  if (!canGuide || !isGuideAttackLand || !battleGuideLand || battleGuideLand->index != landIndex) return;
  BattleGuideStateEnum = BattleGuideState::Ing;
  if (guideFinger) guideFinger->SetActive(false);
  SetInput(true);
}

void MapNewGuideController::BattleGuideEnd() {
  if (!IsGuiding() || !GuideSwitch::guideTest() || !canGuide) return;
  if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->TryHidePopupMenu();
  BattleGuideStateEnum = BattleGuideState::None;
  isGuideAttackLand = false;
  SetInput(true);
  EndStep();
}

// What the player may do

bool MapNewGuideController::CanOptLand(int32_t index) const {
  if (isSynthesisStorying) return MergeLand(0) && MergeLand(0)->index == index;
  if (isGuideAttackLand && battleGuideLand) return battleGuideLand->index == index;
  return true;
}

bool MapNewGuideController::CanOptFog() const {
  const char* obstacle = trainGuideCount >= 1  ? "正在引导训练中,无法操作"
                         : isSynthesisStorying ? "正在引导合成,无法操作"
                         : isGuideAttackLand   ? "正在引导攻打地块,无法操作"
                                               : nullptr;
  if (obstacle) DebugUtils::GuideShieldOptLog(obstacle);
  return !obstacle;
}

std::string_view MapNewGuideController::WhatIsAsked() const {
  if (trainGuideCount >= 1) return Manager().trainCtrl->trainingState ? "" : askedToTrain;
  if (isSynthesisStorying) return "guideMergeWay";
  if (!isGuideAttackLand) return "";
  switch (BattleGuideStateEnum) {
    case BattleGuideState::WaitClickLand:
      return "guideAttackWay";
    case BattleGuideState::WaitClickAttackBtn:
      return "guideOrderWay";
    default:
      return "";  // the soldier is on his way
  }
}

bool MapNewGuideController::AsksForRecruit() const { return hasAsked && WhatIsAsked() == askedToTrain; }

// On the map, or on a button over it.
Engine::Object* MapNewGuideController::Pointer() const {
  for (Engine::Object* finger : {guideFinger.Get(), Manager().mapGuideCtrl->MergeHand()})
    if (finger && finger->IsActive()) return finger;
  if (const Engine::Object* buttons = HUDRoot::Get().go)
    for (const auto* picture : buttons->GetAllBelow<Engine::SpriteWidget>())
      if (picture->SpriteName() == "finger") return picture->object.Parent();
  return nullptr;
}

// The same words again and again would only annoy, and so would an answer to whoever hasn't heard her out.
void MapNewGuideController::TellWhatIsAsked() {
  constexpr int32_t answers = 3;
  const std::string_view asked = WhatIsAsked();
  if (asked.empty() || !hasAsked) return;
  mistakes = std::exchange(lastAsked, asked) == asked ? mistakes + 1 : 0;
  Engine::Object* pointer = mistakes % answers == 0 ? nullptr : Pointer();
  if (!pointer) return SCommonUtils::Refuse(asked);
  GameSounds::Answer(AudioConst::REFUSED);
  Engine::KillTweens(pointer, true);
  Engine::PunchScale(*pointer, Vector3(0.7f), 0.5f, 2);
}

void MapNewGuideController::GuideEnd() {
  if (GuideSwitch::guideTest()) SCommonUtils::OpenOrCloseMainUI(OpenOrClose::OPEN);
  isSynthesisStorying = isGuideAttackLand = false;
  curMeta = nullptr;
  battleGuideLand = nullptr;
  trainGuideCount = 0;
  ShowTrainingHint(false);
  SetInput(true);
  Print("All Guide End  = " + Engine::ToText(curGuideIndex));
  MapResController::RecycleMapGameObj(guideFinger, SMapConst::MapGuideFinger3D);
  guideFinger = nullptr;
}

}  // namespace HotFix_Project::VQD
