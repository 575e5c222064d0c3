/*
 * Teaches from a fixed table in which each lesson pairs a talk and a way on the screen with a test
 * on the live game data. Begin decides whether there is anything to teach; GoOn skips what is
 * learnt, stores the place reached in GuideGameData and starts the guide for the next lesson. When
 * that guide ends it calls GoOn again, so the chain runs until the table is used up. Nothing but
 * the stored count is remembered: each test looks at the data as they are at that moment.
 */
#include "features/world/FirstLessons.h"

#include <algorithm>

#include "config/CityTables.h"
#include "config/SettingTables.h"
#include "features/alliance/AllianceGameData.h"
#include "features/armies/ArmyGameData.h"
#include "features/guide/GuideGameData.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSteps.h"
#include "features/guide/GuideWay.h"
#include "features/guide/LeadGuideInfo.h"
#include "features/heroes/HeroGameData.h"
#include "features/mail/MailGameData.h"
#include "features/officials/OfficialGameData.h"
#include "features/resources/CurrencyGameData.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "model/GameData.h"
#include "schema/records.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project {

using Engine::Vector2Int;
using FindLand = FirstLessons::FindLand;

namespace {

const GameData& Data() { return GameData::Instance(); }
GuideGameData& Progress() { return *Data().GuideData; }

bool HasHero() { return Data().HeroData->GetSelfHeroCount() > 0; }

// Beyond those that his castle stands on.
bool HasWonLand() {
  const auto& castle = Data().MapSelfData->MainCityData;
  if (!castle) return false;
  // The larger of the two distances counts. With the castle at (10, 10), land at (11, 9) gives 1
  // and is left out, while (12, 10) gives 2 and is a conquest.
  for (const auto& [id, land] : Data().MapSelfData->LandDataDic)
    if (std::max(std::abs(land->x.value_or(0) - castle->x.value_or(0)),
                 std::abs(land->y.value_or(0) - castle->y.value_or(0))) > 1)
      return true;
  return false;
}

bool HasTakenGifts() {
  return std::ranges::none_of(Data().MailData->GetMailListFromCategary(MailMainMetaTypeEnum::SYSTEM),
                              [](const MailPtr& letter) { return letter->HasReward(); });
}

// Whoever can't pay for something isn't sent to buy it.
bool CanPay(GameCurrencyEnum currency, int64_t price) {
  return Data().CurrencyData->GetCurrencyCount(currency) >= price;
}

// Null while the player's castle isn't known, or when the table has no further level. HasBuilt
// takes null for done, HasLandsToBuild for not ready.
const Game::Meta::MetaBuilding* NextCastle() {
  const MapCityData* castle = Data().MapSceneData->MainCityData;
  return castle ? Game::Meta::MetaBuilding::GetMetaBuildingByLevel(castle->Level() + 1) : nullptr;
}
bool HasBuilt() {
  const auto* next = NextCastle();
  constexpr int32_t second = 2;
  // At level 1 the next level is 2, so the lesson stays open as long as the first resource on the
  // list can be paid. At level 2 the next is 3, and it is learnt.
  return !next || next->level > second ||
         (!next->needResource.empty() && !CanPay(GameCurrencyEnum::CURRENCY_DOLLAR, next->needResource[0].b));
}
bool HasLandsToBuild() {
  return NextCastle() && Data().MapSceneData->HonorPoint() >= NextCastle()->landPoint;
}

bool HasSecondHero() {
  return Data().HeroData->GetSelfHeroCount() > 1 ||
         !CanPay(GameCurrencyEnum::CURRENCY_GIVE_GOLD, Game::Meta::MetaSetting::Inst()->recruitCost);
}

bool HasTrained() {
  const auto official =
      Data().OfficialData->GetOfficerInfoByOfficialType(CommonOfficial::OfficialFunctionType::Train);
  // Training is inferred from stamina that has been spent: 90 of 100 means that the officer has
  // worked.
  const bool hasWorked = official && official->stamina.value_or(0) < official->staminaLimit.value_or(0);
  return hasWorked || Data().HeroData->GetSelfHeroCount() < 2;
}

bool HasSeenAlliances() {
  const BaseUIPanel* alliances = PanelManager::Instance().GetShowPanel(PanelID::AddAlliancePanel);
  return Data().AllianceData->JoinedAlliance() || (alliances && alliances->IsOpen());
}

bool IsArmyAway() {
  using enum ArmyConfig::ArmyWorkState;
  return std::ranges::any_of(std::array{SETOUT, RETURN, BATTLE}, [](ArmyConfig::ArmyWorkState state) {
    return !Data().ArmyData->GetSelfArmyStateList(state).empty();
  });
}

struct Lesson {
  int32_t talk;  // a group of the table StoryDialogue
  int32_t way;   // one of the table Guide
  bool (*isLearnt)();
  bool isOnLand = false;  // an army on its way needs no hand
};
constexpr int32_t wayToTheMap = 4;
// The stored lesson count is an index into this table, so a row put in or moved changes where a
// player goes on.
constexpr Lesson lessons[] = {
    {21, 3, &HasHero},       {22, 5, &HasWonLand, true}, {23, 6, &HasTakenGifts},    {24, 7, &HasBuilt, true},
    {25, 3, &HasSecondHero}, {26, 8, &HasTrained},       {27, 9, &HasSeenAlliances},
};

Vector2Int Castle() {
  const auto& castle = Data().MapSelfData->MainCityData;
  return castle ? Vector2Int(castle->x.value_or(0), castle->y.value_or(0)) : Vector2Int(0);
}

void GoOn(const FindLand& easiestLand) {
  auto next = static_cast<size_t>(std::max(0, Progress().LessonCount()));
  while (next < std::size(lessons) && lessons[next].isLearnt()) next++;
  // Stored before the return below, so that the count reaches the table's size once everything is
  // learnt.
  Progress().SetLessonCount(static_cast<int32_t>(next));
  if (next >= std::size(lessons)) return;

  const Lesson& lesson = lessons[next];
  LeadGuideInfo::Goal goal{.way = lesson.way, .isReached = lesson.isLearnt};
  if (lesson.isOnLand) {
    // Worked out when the goal asks for it, not now, as lands and honour change while the lesson
    // runs. The capture is by value because GoOn has returned by then.
    goal.land = [=] { return HasWonLand() && HasLandsToBuild() ? Castle() : easiestLand(); };
    goal.isUnderWay = &IsArmyAway;
  }
  GuideManager& guide = GuideManager::Instance();
  Progress().GuideIndexId = 0;
  guide.onEnd = [=] { GoOn(easiestLand); };
  guide.Start({std::make_shared<LeadGuideInfo>(
                   LeadGuideInfo::Goal{.way = wayToTheMap, .isReached = &GuideWay::IsMapFree}),
               std::make_shared<DialogueGuideInfo>(lesson.talk), std::make_shared<LeadGuideInfo>(goal)});
}

}  // namespace

void FirstLessons::Begin(FindLand easiestLand) {
  // With a count above 0 the lessons had begun, so they go on. With 0, somebody who has both a
  // hero and land is taken to know the game: his count becomes 7, and a later Begin ends in GoOn
  // at once.
  const bool isNew = Progress().LessonCount() > 0 || !HasHero() || !HasWonLand();
  if (isNew) return GoOn(easiestLand);
  Progress().SetLessonCount(static_cast<int32_t>(std::size(lessons)));
}

}  // namespace HotFix_Project
