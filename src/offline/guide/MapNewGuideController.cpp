/*
 * Runs the guide as a chain of callbacks: a step tells its opening words, sets a task, and waits
 * until an event from the game fulfils it; EndStep then tells the closing words and NextGuide
 * takes the next table row. The first row is the camera flight to the city, and with guidePlan1 it
 * is the only one. The current row doubles as the sign that a guide is running, while the task
 * decides which touches are let through. The battle lands must be registered before the island's
 * lands are made, and Init must have chosen the first row before StartCameraMove.
 */
#include "offline/guide/MapNewGuideController.h"

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Clock.h"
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
#include "offline/island/SynthesisController.h"
#include "offline/save/SGameConfig.h"
#include "services/sdk/SDK.h"

namespace HotFix_Project::VQD {

using Engine::Vector2Int, Engine::Vector3;

namespace {

// The numbers are those in the type column of MetaDemo_Guide, which StartStep casts to this enum,
// so they can't be renumbered here alone.
enum class StepType : int32_t { Train = 1, Merge, Battle, Talk };

// The ships' landing, from where the camera flies to the city.
constexpr Vector3 openingPlace{1163.1f, 0, 1131.9f};
constexpr float flightTime = 2.8f;

MapCameraController& Camera() { return *MapManager::Instance().cameraCtrl; }

void ShowTrainingHint(bool state) {
  if (auto* window = MapCityBaseInfoWindow::selfCityWindow()) window->SetGuideState(state);
}

// The first, or the one onto which its soldier goes; none on an island without them.
NpcLand* MergeLand(size_t place) {
  const auto& lands = TheIsland().mapGuideCtrl->SynthesisGuideLand();
  // Asks for both lands even when only the first is wanted, because one alone can't show a merge.
  return lands.size() > 1 ? lands[place].Get() : nullptr;
}

}  // namespace

// Makes an empty entry for each land that a battle step will ask for. It has to run before the
// lands are made, because CheckBattleGuideLand fills existing entries only: a battle row with
// param1 7 makes the entry 7, and the land with landListIndex 7 is later put into it.
void MapNewGuideController::SetBattleGuideLand() {
  for (const MetaDemo_Guide& step : MetaDemo_Guide::GetAll())
    if (step.type == static_cast<int32_t>(StepType::Battle)) battleGuideLandListIndex[step.param1] = nullptr;
}

void MapNewGuideController::OnLandMade(int32_t index) {
  CheckBattleGuideLand(TheIsland().actorCtrl->GetNpcLandByIndex(index));
}

void MapNewGuideController::CheckBattleGuideLand(NpcLand* npcLand) {
  auto found = battleGuideLandListIndex.find(npcLand->landListIndex);
  if (found != battleGuideLandListIndex.end()) found->second = npcLand;
}

void MapNewGuideController::Init(MapCityData* city) {
  mainCityData = city;
  const bool isFull = GuideSwitch::guideTest();
  // Leaves curMeta null when there is nothing to guide, and with that StartCameraMove does nothing
  // and IsGuiding stays false.
  if (!canGuide || (!isFull && !GuideSwitch::guidePlan1())) return;
  // The finger is needed only for battle steps, which guidePlan1 alone never reaches.
  if (isFull) {
    guideFinger = MapResController::GetMapGameObj(SMapConst::MapGuideFinger3D);
    if (guideFinger) guideFinger->SetActive(false);
  }
  // Opened again in GuideEnd when the full guide runs, else already in CameraMoveFinish.
  SCommonUtils::OpenOrCloseMainUI(OpenOrClose::CLOSE);
  const Vector2Int opening = MapUtils::WorldPosToGridPos(openingPlace);
  Camera().SetCameraToPos(opening.x, opening.y);
  curGuideIndex = 1;
  curMeta = MetaDemo_Guide::Get(curGuideIndex);
}

void MapNewGuideController::Dispose() {
  // The flight's callbacks use this object, so they must not outlive it.
  Engine::KillTweens(this);
  mainCityData = nullptr;
}

// The opening

void MapNewGuideController::StartCameraMove() {
  if (!curMeta) return;
  SetInput(false);
  Say(curMeta->startDialogue, curMeta->starHero, [this] { StartMove(); });
}

void MapNewGuideController::StartMove() {
  Print("=======StartMove=======");
  const Vector3 start = Camera().GetCameraPos();
  const Vector2Int city = TheIsland().mapCtrl->mainCityPos;
  // The way is measured from the point the camera looks at, but added to the camera's own
  // position, so its height and angle to the ground are kept. If it stands at x 90, looks at x 100
  // and the city is at x 160, the way is 60: the camera ends at 150 and looks at 160.
  const Vector3 way = MapUtils::GridPosToWorldPos(city.x, city.y, true) - Camera().GetVisionCenterPos();
  // The tween reads its starting value from here, so a value left from before would cut the flight
  // short.
  flown = 0;
  TheIsland().fogBlockCtrl->ShowAllAs(CloudLook::Mist);  // so that the island below is seen
  Engine::TweenFloat(
      this, [this] { return flown; },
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
  TheIsland().fogBlockCtrl->ShowAllAs({});
  Say(curMeta->endDialogue, curMeta->endHero, [this] {
    // Without the full guide no step follows for which the main screen would have to stay closed.
    if (!GuideSwitch::guideTest()) SCommonUtils::OpenOrCloseMainUI(OpenOrClose::OPEN);
    NextGuide();
  });
}

// Its steps

void MapNewGuideController::NextGuide() {
  // GuideEnd has cleared the row; a callback that still arrives after it must not start another
  // step.
  if (!curMeta) return;
  if (GuideSwitch::guidePlan1()) {
    SetInput(true);
    return GuideEnd();
  }
  // Rows are looked up by consecutive numbers. Row 1 was the flight, so the first call here goes
  // to row 2.
  curGuideIndex++;
  const std::string index = Engine::ToText(curGuideIndex);
  Print("=============NextGuide=============curGuideIndex=" + index);
  curMeta = MetaDemo_Guide::Get(curGuideIndex);
  BILog::UserClick("MapNewGuideController.NextGuide", "", "", {"curGuideIndex=" + index});
  if (!curMeta) {
    // With rows 1 to 6, the call after the last step looks for row 7, finds none, and 7 >= 6 ends
    // the guide.
    if (curGuideIndex >= MetaDemo_Guide::Count()) return GuideEnd();
    return Print("not find MetaDemo_Guide by = " + index);
  }
  Print("NextGuide MetaDemo_Guide by = " + index + ",meta.type =" + Engine::ToText(curMeta->type));
  StartStep();
}

// A merge or battle step sets its task only after the opening words, a training step already
// before them. Talk asks nothing of the player, so the end of its words is the end of the step.
void MapNewGuideController::StartStep() {
  switch (static_cast<StepType>(curMeta->type)) {
    case StepType::Train:
      return TrainGuideStart();
    case StepType::Merge:
      Print("=======SynthesisGuideStart=======");
      return Say(curMeta->startDialogue, curMeta->starHero, [this] { SynthesisGuideing(); });
    case StepType::Battle:
      return Say(curMeta->startDialogue, curMeta->starHero, [this] { BattleGuideing(); });
    case StepType::Talk:
      Print("=======NormalDialogueStart=======");
      return Say(curMeta->startDialogue, curMeta->starHero, [this] { EndStep(); });
  }
}

void MapNewGuideController::EndStep() {
  // Cleared before the closing words, so that one more trained or merged soldier during them can't
  // end the step a second time.
  task = GuideTask::None;
  taskLand = nullptr;
  if (curMeta) Say(curMeta->endDialogue, curMeta->endHero, [this] { NextGuide(); });
}

void MapNewGuideController::GuideEnd() {
  if (GuideSwitch::guideTest()) SCommonUtils::OpenOrCloseMainUI(OpenOrClose::OPEN);
  task = GuideTask::None;
  taskLand = nullptr;
  // From here on IsGuiding is false, and events that still come in are ignored.
  curMeta = nullptr;
  ShowTrainingHint(false);
  SetInput(true);
  Print("All Guide End  = " + Engine::ToText(curGuideIndex));
  MapResController::RecycleMapGameObj(guideFinger, SMapConst::MapGuideFinger3D);
  // The finger has been given back, so it must not be moved or shown from here any more.
  guideFinger = nullptr;
}

void MapNewGuideController::Say(const std::vector<std::string>& dialogue, int32_t model, Next then) {
  // Steps without words follow each other within the same call. The time in heardAt changes only
  // when something was really told.
  if (dialogue.empty()) return then();
  GuideStoryUtils::ShowGuideStory(
      {.story = dialogue, .guideModel = model, .closeCallBack = [this, then = std::move(then)] {
         heardAt = Engine::Time().now;
         then();
       }});
}

void MapNewGuideController::SetInput(bool state) {
  MapManager::Instance().SetIsCanInputInteractive(state, *this);
}

void MapNewGuideController::Print(const std::string& msg) const {
  Debug::Log("{0}", curMeta ? "curMeta=" + Engine::ToText(curMeta->id) + "==" + msg : msg);
}

// Training

void MapNewGuideController::TrainGuideStart() {
  // Set before the words are told, so other touches are refused and trained soldiers are counted
  // from the start of the step.
  task = GuideTask::Train;
  trainGuideCount = curMeta->param1;
  Camera().MoveToTarget(TheIsland().mapCtrl->mainCityPos, true);
  Print("=======TrainGuidStart=======");
  Say(curMeta->startDialogue, curMeta->starHero, [] { ShowTrainingHint(true); });
}

void MapNewGuideController::TrainSoldierFinish() {
  if (task != GuideTask::Train) return;
  // With param1 2, the first soldier leaves 1 and the hint is shown again; the second leaves 0 and
  // the step ends.
  if (--trainGuideCount > 0) return ShowTrainingHint(true);
  Print("=======TrainGuidEnd=======");
  EndStep();
}

// Merging

void MapNewGuideController::SynthesisGuideing() {
  if (!curMeta) return Debug::LogError("SynthesisGuideing curMeta  is null");
  // The row names the level to be reached, and the pair is looked for one below: param1 2 searches
  // with 1.
  const int32_t level = curMeta->param1 - 1;
  const auto pair = TheIsland().actorCtrl->CheckIsContainsSameSoldier(level);
  NpcLand *first = MergeLand(0), *second = MergeLand(1);
  // The order matters: the pair is indexed and moved only after both soldiers and both lands are
  // known to be there.
  if (pair.size() < 2 || !first || !second ||
      !SynthesisController::PutPairOnLands(pair[0], pair[1], *first, *second)) {
    Debug::LogError("not find SameSoldier !!! curMeta.id={0} curMeta.param1={1}", curMeta->id, level);
    // Without a pair the player could never fulfil the task, so the step is passed over, closing
    // words included.
    return EndStep();
  }
  SetInput(true);
  // Must be set before LeadBack, which finds the target land only while the task is Merge.
  task = GuideTask::Merge;
  // The land from which the soldier is dragged, and so the one WhyNot lets him touch.
  // GetSynthesisGuideTargetLand gives the one where he is dropped.
  taskLand = first;
  LeadBack();
  TheIsland().mapGuideCtrl->SetSynthesisGuideState(true);
}

void MapNewGuideController::SynthesisGuideEnd() {
  if (task != GuideTask::Merge) return;
  Print("=======SynthesisGuideEnd=======");
  // Has to be hidden here, since MapGuideController leaves the hand alone on a drop while this
  // guide runs.
  TheIsland().mapGuideCtrl->SetSynthesisGuideState(false);
  EndStep();
}

NpcLand* MapNewGuideController::GetSynthesisGuideTargetLand() const {
  return task == GuideTask::Merge ? MergeLand(1) : nullptr;
}

// Fighting

void MapNewGuideController::BattleGuideing() {
  if (!curMeta) return;
  SetInput(true);
  auto found = battleGuideLandListIndex.find(curMeta->param1);
  NpcLand* land = found == battleGuideLandListIndex.end() ? nullptr : found->second.Get();
  // The task then stays None, so nothing is forbidden and no finger shows. The step still ends,
  // because BattleGuideEnd doesn't look at the task.
  if (!land || land->LandData())  // any other one that he takes will do
    return Print("battleGuideLand is null! curMeta.param1=" + Engine::ToText(curMeta->param1));
  task = GuideTask::WaitClickLand;
  taskLand = land;
  if (guideFinger) {
    guideFinger->SetPosition(land->Center());
    guideFinger->SetActive(true);
  }
  Camera().MoveToTarget(land->landPos, false);
}

// Its menu is open now, and stays open until the attack is ordered.
void MapNewGuideController::CheckGuideFingerStateByClickLand(int32_t landIndex) {
  if (task != GuideTask::WaitClickLand || !taskLand || taskLand->index != landIndex) return;
  task = GuideTask::WaitClickAttackBtn;
  // CheckAttackGuideLand gives the input back once the attack is ordered.
  SetInput(false);
  if (guideFinger) guideFinger->SetActive(false);
}

bool MapNewGuideController::CheckShowAttackBtnGuide() const {
  // Already true before the tap is passed on, so it doesn't matter whether the menu asks before or
  // after the task has moved on.
  return task == GuideTask::WaitClickLand || task == GuideTask::WaitClickAttackBtn;
}

void MapNewGuideController::CheckAttackGuideLand(int32_t landIndex) {
  // Takes an order in either waiting state, but only for the land of this step; an attack
  // elsewhere changes nothing.
  if (!CheckShowAttackBtnGuide() || !taskLand || taskLand->index != landIndex) return;
  task = GuideTask::Ing;
  SetInput(true);
}

// Whatever the present step is. After the last one a card stays open over a land that falls.
void MapNewGuideController::BattleGuideEnd() {
  // The row is also set during the opening of guidePlan1, where there is no step to end.
  if (!GuideSwitch::guideTest() || !IsGuiding()) return;
  if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->TryHidePopupMenu();
  SetInput(true);
  EndStep();
}

// What the player may do

const char* MapNewGuideController::WhyNot(GuidedTouch touch, int32_t landIndex) const {
  if (task == GuideTask::None) return nullptr;
  if (touch == GuidedTouch::BesideMenu)
    return task == GuideTask::WaitClickAttackBtn ? "正在引导攻击,无法操作" : nullptr;
  if (task == GuideTask::Train) return "正在引导训练中,无法操作";
  if (touch == GuidedTouch::Land)
    return taskLand && taskLand->index == landIndex ? nullptr : "不是引导地块,无法操作";
  if (task == GuideTask::Merge) return "正在引导合成,无法操作";
  return touch == GuidedTouch::Fog ? "正在引导攻打地块,无法操作" : nullptr;
}

bool MapNewGuideController::Allows(GuidedTouch touch, int32_t landIndex) const {
  const char* obstacle = WhyNot(touch, landIndex);
  if (obstacle) DebugUtils::GuideShieldOptLog(obstacle);
  return !obstacle;
}

void MapNewGuideController::TellWhatIsAsked() const {
  // Indexed by GuideTask, so the order must follow that enum. None and Ing are empty, because then
  // nothing is asked of the player.
  const char* const ways[] = {"", "guideAttackWay", "guideOrderWay", "", "guideTrainWay", "guideMergeWay"};
  const std::string_view asked = ways[static_cast<int32_t>(task)];
  constexpr double late = 0.5;  // he only wanted to hurry her
  // A touch 0.3 seconds after the words ended brings no message, one after 0.5 does. The camera is
  // led back in both cases.
  if (!asked.empty() && Engine::Time().now - heardAt >= late) SCommonUtils::Refuse(asked);
  LeadBack();
}

// The map can be dragged away meanwhile.
void MapNewGuideController::LeadBack() const {
  // Merging leads to the land where the soldier is dropped, not to taskLand. Other tasks have no
  // place, and the camera stays where it is.
  const NpcLand* land = task == GuideTask::WaitClickLand ? taskLand.Get() : GetSynthesisGuideTargetLand();
  if (land) Camera().MoveToTarget(land->landPos, true);
}

}  // namespace HotFix_Project::VQD
