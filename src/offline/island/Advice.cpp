#include "offline/island/Advice.h"

#include <algorithm>
#include <functional>

#include "Code/Framework/core/GamePrefs.h"
#include "config/OfflineTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/input/TouchRouter.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapResController.h"
#include "map/menus/MapPopupMenuController.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/guide/ScreenTurns.h"
#include "offline/island/MapDropController.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/MapResPointController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/island/STrainController.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project::VQD {

namespace {

constexpr int32_t firstPatience = 60, lastPatience = 240;  // seconds: she doesn't nag
constexpr int32_t betweenNews = 95;
constexpr int32_t isAway = 600;  // who has got no further for so long has put the game down

struct Tip {
  const char* text = nullptr;
  const NpcLand* place = nullptr;
  std::function<bool()> holds = {};  // none: for as long as he hasn't got on
  const NpcLand* target = nullptr;   // for which somebody has to be dragged
};

SMapManager& Island() { return SMapManager::Instance(); }
const PlayerGameData& Player() { return *SimulationDataCenter::Instance().playerGameData; }

// Whether somebody has fallen and was healed again makes no difference.
int64_t Progress() {
  int64_t power = 0;
  for (const auto& [uid, soldier] : Island().actorCtrl->AllPlayerSoldier())
    if (soldier) power += soldier->Power();
  return power + Island().mapCtrl->mapCityData->LandCount() + Island().mainBuildingCtrl->curLevel +
         static_cast<int64_t>(Player().playerCacheData.unlockFogBlock.Count());
}

bool CanCastleGrow() {
  const MapMainBuildingController& hall = *Island().mainBuildingCtrl;
  const MetaDemo_Building* next = MetaDemo_Building::Get(hall.curLevel + 1);
  return next && hall.GetLevelUpCount() == 0 && SaveUtils::ShownGold() >= next->cost;
}

const PlayerSoldier* FindWounded() {
  for (const auto& [uid, soldier] : Island().actorCtrl->AllPlayerSoldier())
    if (soldier && soldier->GetPlaceholderLand() && !soldier->IsTreatmenting() && soldier->NeedsTreatment())
      return soldier;
  return nullptr;
}

const PlayerSoldier* FindOneOfTwoAlike() {
  for (int32_t level = SGameConfig::mergeLevel - 1; level > 0; level--)
    if (const auto pair = Island().actorCtrl->CheckIsContainsSameSoldier(level); !pair.empty())
      return pair[0];
  return nullptr;
}

const PlayerSoldier* FindBest() {
  const PlayerSoldier* best = nullptr;
  for (const auto& [uid, soldier] : Island().actorCtrl->AllPlayerSoldier())
    if (soldier && soldier->GetPlaceholderLand() && (!best || soldier->Power() > best->Power()))
      best = soldier;
  return best;
}

bool IsWithin(const NpcLand& land, Engine::Vector2 low, Engine::Vector2 high) {
  const Engine::Device& device = Engine::TheDevice();
  const Engine::Vector2 place =
      Engine::Vector2(MapManager::Instance().cameraCtrl->CurCamera()->WorldToScreen(land.Center())) /
      Engine::Vector2(device.screenWidth, device.screenHeight);
  return glm::clamp(place, low, high) == place;
}
bool IsSeen(const NpcLand& land) { return IsWithin(land, {0.03f, 0.05f}, {0.97f, 0.95f}); }
// Of the bars. What she says lies elsewhere.
bool IsFree(const NpcLand& land) { return IsWithin(land, {0.08f, 0.12f}, {0.92f, 0.82f}); }

// Whoever has moved the map wants to see what he sees now: it is his to say whether it moves.
bool IsPlayersView() { return MapManager::Instance().cameraCtrl->IsPlayersView(); }

// Nobody is disturbed at his taps; and whoever has just looked at another place wants to stay there for a while.
bool MayShow(const NpcLand* land) {
  constexpr double afterTap = 2, afterLook = 8;
  return Engine::Input().QuietFor() > (land && !IsFree(*land) ? afterLook : afterTap);
}

bool LiesOpen(const NpcLand& land) { return !Island().fogBlockCtrl->IsUnderCloud(land.landPos); }

// The weakest land beside the player's own that would not be lost, when so strong an army marches against it.
template <class Army>
const NpcLand* FindTarget(Army armyAgainst, const std::function<bool(const NpcLand&)>& isMeant = &LiesOpen) {
  const SActorController& actors = *Island().actorCtrl;
  const NpcLand* weakest = nullptr;
  for (const auto& [index, land] : actors.AllNpcLand())
    if (!land->LandData() && (!weakest || land->CurPower() < weakest->CurPower()) &&
        MapCityUtils::CanAttackLand(land->landPos.x, land->landPos.y) &&
        Island().CheckCanClick(index, land->landPos) &&
        actors.HaveSoldierByLevel(land->landNpcMeta->condition) && isMeant(*land) &&
        SActorController::Foresee(*land, armyAgainst(*land)) != BattleDifficulty::Hard)
      weakest = land;
  return weakest;
}

int64_t NearestPower(const NpcLand& land) {
  int64_t power = 0;
  for (const PlayerSoldier* soldier : Island().actorCtrl->GetFormationByPower(land, land.CurPower()))
    power += soldier->CurPower();
  return power;
}

bool IsWonNow(const NpcLand& land) {
  const BattleDifficulty end = Island().actorCtrl->ForeseeNow(land);
  return end != BattleDifficulty::None && end != BattleDifficulty::Hard;
}

// Much weaker than all that he could attack in the picture, and beside it; or none.
const NpcLand* FindEasierOutside() {
  constexpr int64_t much = 2;
  const NpcLand* weakest = FindTarget(NearestPower);
  if (!weakest || IsSeen(*weakest)) return nullptr;
  auto anybody = [](const NpcLand& land) { return 10 * land.CurPower(); };
  const NpcLand* seen =
      FindTarget(anybody, [](const NpcLand& land) { return LiesOpen(land) && IsSeen(land); });
  return seen && seen->CurPower() >= much * weakest->CurPower() ? weakest : nullptr;
}

// Under which this device remembers that the player knows of it.
std::string KeyOf(std::string_view what) { return Engine::Format("{0}Told_{1}", {what, Player().saveKey}); }
constexpr const char* healing = "heal";

Tip HealingTip(const PlayerSoldier& soldier) {
  return {"adviceHeal", soldier.GetPlaceholderLand(), [soldier = Engine::Ref(&soldier)] {
            return soldier && soldier->NeedsTreatment() && !soldier->IsTreatmenting();
          }};
}

// The best first.
std::vector<Tip> FindTips() {
  const SActorController& actors = *Island().actorCtrl;
  std::vector<Tip> tips;
  if (CanCastleGrow()) tips.push_back({"adviceCastle"});
  if (const PlayerSoldier* soldier = FindWounded()) tips.push_back(HealingTip(*soldier));
  if (const PlayerSoldier* soldier = FindOneOfTwoAlike())
    tips.push_back({"adviceMerge", soldier->GetPlaceholderLand()});
  const bool isArmyHome = Island().armyCtrl->MarchCount() == 0;
  const bool isRested = Player().GetCurEnergy() >= SGameConfig::battleEnergeyCost;
  if (isArmyHome && isRested) {
    auto best = [&](const NpcLand&) { return actors.StrongestPower(); };
    const PlayerSoldier* strongest = FindBest();
    if (const NpcLand* land = FindTarget(NearestPower))
      tips.push_back({"adviceAttack", land, [land = Engine::Ref(land)] { return land && IsWonNow(*land); }});
    else if (const NpcLand* goal = strongest ? FindTarget(best) : nullptr)
      tips.push_back({"guideFront1", strongest->GetPlaceholderLand(), {}, goal});
    else if (const NpcLand* covered = FindTarget(best, std::not_fn(&LiesOpen)))
      tips.push_back({"adviceCloud", covered});
  }
  if (Island().trainCtrl->CheckCanTrain()) tips.push_back({"adviceHire"});
  if (const int32_t chest = Island().dropCtrl->FindChest())
    tips.push_back({"adviceGold", actors.GetNpcLandByIndex(chest)});
  if (const int32_t mine = Island().resPointCtrl->FindFullOne())
    tips.push_back({"adviceGold", actors.GetNpcLandByIndex(mine)});
  if (!isRested) tips.push_back({"tipNoEnergy"});
  if (tips.empty() && isArmyHome) tips.push_back({"adviceDare"});
  return tips;
}

}  // namespace

void Advice::Begin() {
  patience = firstPatience;
  Engine::CallEvery(&timerOwner, 1, 1, Engine::forever, {this, &Advice::OnSecond});
}

void Advice::Dispose() {
  Engine::CancelTimers(&timerOwner);
  PointAt(nullptr);
  ShowHowToDrag(nullptr);
}

// Once for each: he may spend his gold on something else.
void Advice::TellOfCastle() {
  const MapMainBuildingController& hall = *Island().mainBuildingCtrl;
  const MetaDemo_Building* next = MetaDemo_Building::Get(hall.curLevel + 1);
  if (!next || next->level <= toldOfCastle || hall.GetLevelUpCount() > 0 || !ScreenTurns::CanRemark()) return;
  toldOfCastle = next->level;
  seconds = 0;
  GuideStoryUtils::ShowGuideStory({.story = {CanCastleGrow() ? "adviceCastle" : "adviceSave"},
                                   .value = Engine::ToText(next->cost),
                                   .isRemark = true,
                                   .place = Island().mapCtrl->mainCityWorldPos,
                                   .holds = [next] {
                                     const auto& hall = Island().mainBuildingCtrl;
                                     return hall && hall->curLevel < next->level;
                                   }});
}

// The first time, unless he has found out by himself.
void Advice::TellOfWounds() {
  const PlayerSoldier* soldier = FindWounded();
  if (!soldier || !MayShow(soldier->GetPlaceholderLand()) || !ScreenTurns::CanRemark()) return;
  if (Frame::Utils::GamePrefs::GetInt(KeyOf(healing)) > 0) return;
  Frame::Utils::GamePrefs::SetInt(KeyOf(healing), 1);
  const Tip tip = HealingTip(*soldier);
  Tell(tip.text, tip.place, {}, tip.holds);
}

// Who has moved the map knows that there is more.
void Advice::TellOfView() {
  constexpr int32_t patience = 8;
  const NpcLand* land = unseen < 0 || IsPlayersView() ? nullptr : FindEasierOutside();
  if (!land) return void(unseen = std::min(unseen, 0));
  if (++unseen < patience || !MayShow(land) || !ScreenTurns::CanRemark()) return;
  unseen = -1;
  Tell("adviceView", land, {}, [land = Engine::Ref(land)] { return land && IsWonNow(*land); });
}

void Advice::OnSecond() {
  const int64_t now = Progress();
  const bool hasGotOn = std::exchange(progress, now) != now;  // what is told from here on is about now
  TakeBackWhatIsWrong();
  const bool isGuided = Island().mapNewGuideCtrl->IsGuiding();
  if (!isGuided) {
    TellOfWounds();
    TellOfCastle();
    TellOfView();
  }
  still = hasGotOn ? 0 : still + 1;
  if (!isGuided && ++uneventful >= betweenNews && still < isAway && ScreenTurns::CanRemark()) TellNews();
  if (hasGotOn || isGuided) {
    lastTip.clear();
    seconds = 0;
    patience = firstPatience;
    return;
  }
  // What waits for its turn may be wrong by then.
  if (++seconds < patience || !ScreenTurns::CanRemark()) return;
  const std::vector<Tip> tips = FindTips();
  if (tips.empty()) return;
  // What has just been said hasn't helped him.
  const auto other = std::ranges::find_if(tips, [&](const Tip& tip) { return tip.text != lastTip; });
  const Tip& tip = other == tips.end() ? tips.front() : *other;
  if (!MayShow(tip.place)) return;
  lastTip = tip.text;
  Tell(tip.text, tip.place, {}, tip.holds);
  if (tip.target) ShowHowToDrag(tip.target);
  patience = std::min(2 * patience, lastPatience);
}

void Advice::OnLandTapped(int32_t index) {
  if (pointedAt && pointedAt->index == index) PointAt(nullptr);
  const SActorController& actors = *Island().actorCtrl;
  const NpcLand* land = actors.GetNpcLandByIndex(index);
  if (!land || actors.PreviewArmySoldiers().empty() ||
      !actors.HaveSoldierByLevel(land->landNpcMeta->condition))
    return;
  if (actors.battleDifficulty == BattleDifficulty::Easy && actors.losses == Losses::WithBadLuck)
    return TellOnce("luck", *land);  // before it strikes; its card speaks of it from now on
  // Where the best only have to come home, or to be healed, they needn't live elsewhere.
  const bool isLost = actors.battleDifficulty == BattleDifficulty::Hard &&
                      actors.ForeseeNearest(*land) == BattleDifficulty::Hard &&
                      SActorController::Foresee(*land, actors.StrongestPower()) != BattleDifficulty::Hard;
  // One alone would have done it, and nobody would fall: that is worth knowing, but only once.
  const PlayerSoldier* best = FindBest();
  const bool isDear = toldWhoMarches == 0 && actors.battleDifficulty != BattleDifficulty::Hard &&
                      actors.losses == Losses::Certain && best && best->Power() > land->CurPower();
  const bool wouldHelp =
      actors.battleDifficulty == BattleDifficulty::Hard && actors.FindStronger(*land).stronger;
  if (isLost || isDear || wouldHelp) TellWhoMarches("guideFront1", *land, true);
}

// The hand shows it each time beside a card that says why, the words would only annoy.
void Advice::TellWhoMarches(const char* text, const NpcLand& land, bool hasCard) {
  const double now = Engine::Time().now;
  const bool speaks =
      (toldWhoMarches == 0 || now - toldWhoMarches >= pauseOfFront) && ScreenTurns::CanRemark();
  if (!IsWonNow(land) && (speaks || hasCard)) ShowHowToDrag(&land);
  if (!speaks) return;
  if (toldWhoMarches > 0) pauseOfFront *= 2;
  toldWhoMarches = now;
  Tell(text, nullptr, land.Center());
}

void Advice::TellOnce(std::string_view what, const NpcLand& land) {
  const std::string key = KeyOf(what);
  if (Frame::Utils::GamePrefs::GetInt(key) > 0 || !ScreenTurns::CanRemark()) return;
  if (TellOf(what, 1, land.Center())) Frame::Utils::GamePrefs::SetInt(key, 1);
}

// Many lands have a story.
void Advice::OnLandTaken(int32_t index) {
  const NpcLand* land = Island().actorCtrl->GetNpcLandByIndex(index);
  if (land && !land->landNpcMeta->story.empty()) uneventful = 0;
}

// Who has been healed may live nearer to a foe than those who would have beaten him.
void Advice::OnSoldierCured(int32_t index) {
  Frame::Utils::GamePrefs::SetInt(KeyOf(healing), 1);
  const SActorController& actors = *Island().actorCtrl;
  const NpcLand* home = actors.GetNpcLandByIndex(index);
  const PlayerSoldier* cured = home ? home->ownerSoldier.Get() : nullptr;
  auto isSpoilt = [&](const NpcLand& land) {
    const BattleDifficulty before = actors.ForeseeNow(land, cured);
    return LiesOpen(land) && IsSeen(land) && !IsWonNow(land) && before != BattleDifficulty::None &&
           before != BattleDifficulty::Hard;
  };
  const NpcLand* spoilt =
      cured ? FindTarget([&](const NpcLand&) { return actors.StrongestPower(); }, isSpoilt) : nullptr;
  if (spoilt) TellWhoMarches("curedMarches", *spoilt, false);
}

// Those who lie there wounded have lost no land, and there is a better way.
void Advice::OnFightLost(int32_t index) {
  constexpr double pause = 90;
  const NpcLand* land = Island().actorCtrl->GetNpcLandByIndex(index);
  const double now = Engine::Time().now;
  if (!land || now - toldOfDefeat < pause || !ScreenTurns::CanRemark()) return;
  toldOfDefeat = now;
  const bool isStrongerFar = Island().actorCtrl->FindStronger(*land).stronger;
  Tell(isStrongerFar         ? "defeatFront"
       : FindOneOfTwoAlike() ? "defeatMerge"
                             : "defeatHeal",
       nullptr, land->Center());
  if (isStrongerFar) ShowHowToDrag(land);
}

void Advice::OnBadLuck(int32_t index) {
  const NpcLand* land = Island().actorCtrl->GetNpcLandByIndex(index);
  Frame::Utils::GamePrefs::SetInt(KeyOf(healing), 1);  // she speaks of that, too
  TellOf("badLuck", ++unlucky, land ? std::optional(land->Center()) : std::nullopt);
}

// One after the other, also from run to run.
void Advice::TellNews() {
  const std::string key = KeyOf("News");
  const int32_t next = Frame::Utils::GamePrefs::GetInt(key) + 1;
  if (TellOf("news", next)) Frame::Utils::GamePrefs::SetInt(key, next);
}

void Advice::OnChestOpened(int32_t index) {
  constexpr int32_t stories = 31;  // one more than there are: it needn't be in each
  const NpcLand* land = Island().actorCtrl->GetNpcLandByIndex(index);
  TellOf("chestStory", index % stories, land ? std::optional(land->Center()) : std::nullopt);
}

bool Advice::TellOf(std::string_view what, int32_t number, std::optional<Engine::Vector3> place) {
  const std::string story = Engine::Format("{0}{1}", {what, number});
  if (MetaDemo_Key::GetStrByKey(story) == "Not Key" || !told.insert(story).second) return false;
  uneventful = 0;
  GuideStoryUtils::ShowGuideStory({.story = {story}, .isRemark = true, .place = place});
  return true;
}

void Advice::Tell(const char* text, const NpcLand* place, std::optional<Engine::Vector3> about,
                  std::function<bool()> holds) {
  seconds = 0;
  auto isRight = [this, alive = Engine::Ref<Engine::Referable>(&timerOwner), before = progress, holds] {
    return alive && progress == before && (!holds || holds());
  };
  if (place && !IsSeen(*place) && IsPlayersView()) {
    auto show = [this, text, land = Engine::Ref(place), about, holds, isRight] {
      if (!isRight()) return;
      MapManager::Instance().popupMenuCtrl->TryHidePopupMenu();
      BringIntoView(*land);
      Tell(text, land, about, holds);
      if (hand.IsShown()) PointAt(nullptr);
    };
    return GuideStoryUtils::ShowGuideStory(
        {.story = {"adviceElsewhere"}, .isRemark = true, .holds = isRight, .accepted = show});
  }
  if (place && !about) about = place->Center();
  GuideStoryUtils::ShowGuideStory({.story = {text}, .isRemark = true, .place = about, .holds = isRight});
  if (place) BringIntoView(*place);
  PointAt(place);
  isPointRight = std::move(holds);
}

// Nobody could know where a tap would fall while the map moves.
void Advice::BringIntoView(const NpcLand& land) {
  const bool isSeenAtEdge = IsPlayersView() && IsSeen(land);
  if (PopupMenuManager::Instance().IsActive() || IsFree(land) || isSeenAtEdge) return;
  const Engine::Device& device = Engine::TheDevice();
  Engine::TheTouchRouter().SceneMeansAnew({0, 0, 1.0f * device.screenWidth, 1.0f * device.screenHeight});
  MapManager::Instance().cameraCtrl->MoveToTarget(land.landPos, false);
}

// What he hasn't seen yet stays, and what he can't have read about.
void Advice::LowerFinger() {
  constexpr double reading = 3;
  const bool isKnown = Engine::Time().now - pointedSince > reading;
  if (pointedAt && isKnown && (pointedAt->LandData() || IsSeen(*pointedAt))) PointAt(nullptr);
}

// A soldier has left, or come home: what was good advice may lose a fight by now.
void Advice::TakeBackWhatIsWrong() {
  constexpr double longEnough = 20;
  if (pointedAt && isPointRight && !isPointRight()) PointAt(nullptr);
  if (!draggedFor) return;
  const bool isSeenLong = Engine::Time().now - draggedSince > longEnough;
  if (isSeenLong || draggedFor->LandData() || IsWonNow(*draggedFor)) return ShowHowToDrag(nullptr);
  if (Island().actorCtrl->FindStronger(*draggedFor).stronger != dragged) ShowHowToDrag(draggedFor);
}

// Points at the next one, if it takes more than him.
void Advice::OnSoldierDropped() { ShowHowToDrag(draggedFor); }

void Advice::ShowHowToDrag(const NpcLand* land) {
  const ArmyFormation::Change change =
      land && !IsWonNow(*land) ? Island().actorCtrl->FindStronger(*land) : ArmyFormation::Change();
  dragged = change.stronger;
  draggedFor = dragged ? land : nullptr;
  draggedSince = Engine::Time().now;
  if (!draggedFor) return hand.Hide();
  PointAt(nullptr);
  hand.Show(change.stronger->GetPlaceholderLand()->Center(), change.weaker->GetPlaceholderLand()->Center());
}

void Advice::PointAt(const NpcLand* land) {
  pointedAt = land;
  isPointRight = nullptr;
  pointedSince = Engine::Time().now;
  if (!land) {
    MapResController::RecycleMapGameObj(finger, SMapConst::MapGuideFinger3D);
    finger = nullptr;
    return;
  }
  if (!finger) finger = MapResController::GetMapGameObj(SMapConst::MapGuideFinger3D);
  if (!finger) return;
  finger->SetPosition(land->Center());
  finger->SetActive(true);
}

}  // namespace HotFix_Project::VQD
