/*
 * Works out what the player can do next for his castle and leads him to it. TellCastle sets what
 * he has against the table row of the next level. ShowWay turns to the castle if that is enough,
 * else it tries a ranked list of ways until one reports true. A way moves the camera, then opens a
 * menu, points at a land or shows a notice, and leaves the deed to the player. No state is kept
 * here: each call reads the island's controllers anew.
 */
#include "offline/island/IslandSteps.h"

#include <algorithm>

#include "config/OfflineTables.h"
#include "engine/scene/Timer.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapCityData.h"
#include "map/flow/MapManager.h"
#include "map/menus/MapPopupMenuController.h"
#include "offline/SCommonUtils.h"
#include "offline/SMapManager.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/AttackHints.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/island/AttackAdvice.h"
#include "offline/island/MapDropController.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/MapResPointController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapController.h"
#include "offline/island/STrainController.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project::VQD {

using Game::Meta::MetaDemo_Building, Game::Meta::MetaDemo_Key, Game::Meta::MetaDemo_Soldier;

namespace {

// Counted from the start of the camera's move, so that a menu or the raising of the castle comes
// after it.
constexpr double wayOfTheCamera = 0.6;

SMapManager& Island() { return SMapManager::Instance(); }

void GoTo(Engine::Vector2Int place) {
  // What is open belongs to another place.
  if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->HidePopupMenu(false);
  Island().fogBlockCtrl->ClosePrice();
  MapManager::Instance().cameraCtrl->MoveToTarget(place, true);
}

void OpenMenuOf(const NpcLand& land) {
  GoTo(land.landPos);
  // Place and index are copied, so the timer does not lean on a reference to the land. The menu
  // controller is asked for again, as it may be gone by then.
  Engine::CallAfter(nullptr, wayOfTheCamera, [place = land.landPos, index = land.index] {
    if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->ShowMenuLogic(place.x, place.y, index);
  });
}

// A null land means that there is nothing to point at. Callers can pass on a lookup's result
// unchecked, and ShowWay takes the false as a sign to try the next way.
bool PointAt(const NpcLand* land, const char* advice = nullptr) {
  if (!land) return false;
  GoTo(land->landPos);
  Island().attackHints->PointAt(land);
  if (advice) NoticeUtils::ShowSimpleNotice(MetaDemo_Key::GetStrByKey(advice));
  return true;
}

BattleDifficulty Foresee(const NpcLand& land) {
  const SActorController& actors = *Island().actorCtrl;
  return actors.Foresee(land, actors.GetFormationByPower(land, land.CurPower()));
}

template <class Condition>
const NpcLand* FindWeakestLand(Condition condition) {
  const NpcLand* weakest = nullptr;
  // The condition comes last because it may forecast a fight: it is asked only about lands weaker
  // than the best so far. With powers 50, 80 and 30, once 50 has passed, 80 is skipped and 30 is
  // tested. Of equals the first stays.
  for (const NpcLand* land : LandsInReach())
    if ((!weakest || land->CurPower() < weakest->CurPower()) && condition(*land)) weakest = land;
  return weakest;
}
bool CanBeAttacked(const NpcLand& land) { return FindAttackObstacle(land).text.empty(); }

// The difficulty is a template argument so that each variant is a plain function that fits into
// the table in ShowWay. The forecast must match exactly: an easy land does not count as a normal
// one.
template <BattleDifficulty wanted>
bool Attack() {
  const NpcLand* land =
      FindWeakestLand([](const NpcLand& land) { return CanBeAttacked(land) && Foresee(land) == wanted; });
  if (land) OpenMenuOf(*land);
  return land;
}

bool Merge() {
  // Goes downwards, so the highest pair is shown first. Soldiers of mergeLevel itself are not
  // looked for: if it were 5, the levels 4, 3, 2 and 1 would be tried.
  for (int32_t level = SGameConfig::mergeLevel - 1; level > 0; level--)
    if (const auto pair = Island().actorCtrl->CheckIsContainsSameSoldier(level); !pair.empty())
      return PointAt(pair[0]->GetPlaceholderLand(), "mergeGuide2");
  return false;
}

const PlayerSoldier* Strongest(const std::vector<PlayerSoldier*>& soldiers) {
  const auto best =
      std::ranges::max_element(soldiers, {}, [](const auto* soldier) { return soldier->Power(); });
  // For an empty list max_element gives end, which must not be dereferenced.
  return best == soldiers.end() ? nullptr : *best;
}

bool Heal() {
  const PlayerSoldier* soldier = Strongest(Island().actorCtrl->Wounded());
  return soldier && PointAt(soldier->GetPlaceholderLand(), "tipSoldiersHurt");
}

bool Hire() {
  auto* bar = MapCityBaseInfoWindow::selfCityWindow();
  if (!bar || !Island().trainCtrl->CheckCanTrain()) return false;
  GoTo(Island().mapCtrl->mainCityPos);
  bar->SetGuideState(true);
  return true;
}

void SaveUp() {
  GoTo(Island().mapCtrl->mainCityPos);
  NoticeUtils::ShowSimpleNotice(MetaDemo_Key::GetStrByKey("tipSaveUp"));
}

bool FetchGold() {
  const int32_t chest = Island().dropCtrl->FindChest();
  // An index of 0 stands for no chest, and only then is a full resource point looked for.
  const int32_t place = chest ? chest : Island().resPointCtrl->FindFullOne();
  return PointAt(Island().actorCtrl->GetNpcLandByIndex(place), "tipFetchGold");
}

bool LookAtWhatIsNext() {
  // Takes lands that cannot be attacked yet as well, which is why it stands last among the ways.
  const NpcLand* land = FindWeakestLand([](const NpcLand&) { return true; });
  if (land) OpenMenuOf(*land);
  return land;
}

}  // namespace

std::optional<CastleGoal> IslandSteps::TellCastle() const {
  if (!Island().isInited || Island().mapNewGuideCtrl->IsGuiding()) return {};
  const MetaDemo_Building* next = MetaDemo_Building::Get(Island().mainBuildingCtrl->curLevel + 1);
  if (!next) return {};
  constexpr int32_t ownGround = 9;  // the castle's, which is no conquest
  // The castle's own ground is taken off both sides. If the table asks for 15 lands and 12 are
  // held, the goal reads 3 of 6.
  CastleGoal goal{.level = next->level,
                  .look = MapMainBuildingController::LookOf(next->level),
                  .lands = Island().mapCtrl->mapCityData->LandCount() - ownGround,
                  .landsNeeded = next->territory - ownGround,
                  .gold = SaveUtils::ShownGold(),
                  .goldNeeded = next->cost};
  if (const auto* soldiers = MetaDemo_Soldier::GetMetaListByLevel(next->train))
    for (const MetaDemo_Soldier* soldier : *soldiers) goal.recruits.push_back(soldier->Asset());
  return goal;
}

// To the castle that can be raised, else to the best that there is to do for it.
void IslandSteps::ShowWay() {
  const std::optional<CastleGoal> goal = TellCastle();
  if (!goal || goal->IsReached()) return RaiseCastle();
  if (TellWounded().price == 0) HealAll();  // nobody would say no
  const bool isOnlyGoldMissing = goal->lands >= goal->landsNeeded;
  if (isOnlyGoldMissing && FetchGold()) return;
  // The order is the ranking. A way must return false before it moves the camera if it has nothing
  // to offer, since the first true ends the search.
  constexpr bool (*ways[])() = {
      Attack<BattleDifficulty::Easy>,   Merge, Heal,      Attack<BattleDifficulty::Distant>,
      Attack<BattleDifficulty::Normal>, Hire,  FetchGold, LookAtWhatIsNext};
  for (auto* way : ways) {
    // Ends the search here, so the two ways after Hire are not reached; FetchGold has already been
    // tried above in this case.
    if (isOnlyGoldMissing && way == Hire) return SaveUp();  // recruits would cost what the castle needs
    if (way()) return;
  }
}

// What the button says, where it can be seen.
void IslandSteps::RaiseCastle() const {
  GoTo(Island().mapCtrl->mainCityPos);
  const std::optional<CastleGoal> goal = TellCastle();
  if (!goal) return;
  // Only the level is kept, and the goal is worked out again when the camera has arrived. Gold may
  // have been spent meanwhile, or the castle raised by another call: then the level differs and
  // nothing happens, so that one press cannot raise it twice.
  Engine::CallAfter(nullptr, wayOfTheCamera, [level = goal->level] {
    const std::optional<CastleGoal> now = IslandSteps().TellCastle();
    if (now && now->level == level && now->IsReached()) Island().mainBuildingCtrl->TryLevelUp();
  });
}

Wounded IslandSteps::TellWounded() const {
  Wounded wounded;
  if (!Island().isInited) return wounded;
  for (const PlayerSoldier* soldier : Island().actorCtrl->Wounded()) {
    wounded.count++;
    wounded.price += soldier->TreatmentPrice();
  }
  return wounded;
}

// As many as the gold is enough for.
void IslandSteps::HealAll() {
  bool isAnyHealed = false;
  for (PlayerSoldier* soldier : Island().actorCtrl->Wounded()) {
    // Until one is healed, each is handed over without a look at the gold, and TryTreatmentSoldier
    // decides. After that, those who cost too much are skipped but the search goes on: with 40
    // gold left, a price of 70 is passed over and a later one of 30 still gets its turn.
    if (isAnyHealed && SaveUtils::ShownGold() < soldier->TreatmentPrice()) continue;
    isAnyHealed |= Island().actorCtrl->TryTreatmentSoldier(soldier->GetPlaceholderLand()->index);
  }
}

}  // namespace HotFix_Project::VQD
