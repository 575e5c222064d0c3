#include "features/world/Steward.h"

#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "config/SettingTables.h"
#include "config/StoryTables.h"
#include "engine/base/Clock.h"
#include "engine/base/GlobalValue.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "features/alliance/AllianceGameData.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierChoice.h"
#include "features/armies/SoldierGameData.h"
#include "features/bag/BagGameData.h"
#include "features/buildings/BuildingGameData.h"
#include "features/guide/GuideGameData.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSteps.h"
#include "features/guide/GuideWay.h"
#include "features/guide/LeadGuideInfo.h"
#include "features/heroes/HeroGameData.h"
#include "features/mail/MailGameData.h"
#include "features/mail/PanelID.h"
#include "features/officials/OfficialGameData.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/MapEventUtils.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "model/GameData.h"
#include "schema/records.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project {

using Engine::Vector2Int;
using Official = CommonOfficial::OfficialFunctionType;

namespace {

const GameData& Data() { return GameData::Instance(); }
GuideGameData& Progress() { return *Data().GuideData; }

// What he has

int32_t Heroes() { return Data().HeroData->GetSelfHeroCount(); }
bool HasHero() { return Heroes() > 0; }

// Whoever serves in the hall leads no army.
bool HasLeader() {
  return Data().ArmyData->GetFirstArmyVM() || !Data().OfficialData->GetAllUnAppointedHeros().empty();
}

// Beyond those that his castle stands on.
int32_t LandsWon() {
  const auto& castle = Data().MapSelfData->MainCityData;
  if (!castle) return 0;
  int32_t won = 0;
  for (const auto& [id, land] : Data().MapSelfData->LandDataDic)
    won += std::max(std::abs(land->x.value_or(0) - castle->x.value_or(0)),
                    std::abs(land->y.value_or(0) - castle->y.value_or(0))) > 1;
  return won;
}
bool HasWonLand() { return LandsWon() > 0; }

const auto& Letters() { return Data().MailData->GetMailListFromCategary(MailMainMetaTypeEnum::SYSTEM); }
int64_t LettersWithGifts() {
  return std::ranges::count_if(Letters(), [](const MailPtr& letter) { return letter->HasReward(); });
}
bool HasTakenGifts() { return LettersWithGifts() == 0; }
// Nobody is called away for each of them.
bool AreGiftsFew() { return LettersWithGifts() < 3; }
bool KnowsWhereGiftsAre() {
  auto isDoneWith = [](const MailPtr& letter) { return !letter->IsNew() && !letter->HasReward(); };
  return HasTakenGifts() || (AreGiftsFew() && std::ranges::any_of(Letters(), isDoneWith));
}
// The other boxes look alike.
bool IsAtOtherLetters() {
  const BaseUIPanel* letters = PanelManager::Instance().GetShowPanel(PanelID::MailCategaryPanel);
  const auto* box =
      letters && letters->IsOpen() ? std::any_cast<MailMainMetaTypeEnum>(&letters->openData) : nullptr;
  return box && *box != MailMainMetaTypeEnum::SYSTEM;
}

// Whoever can't pay for something isn't sent to buy it.
int64_t Has(GameCurrencyEnum currency) { return Data().CurrencyData->GetCurrencyCount(currency); }
bool CanRecruit() {
  return Has(GameCurrencyEnum::CURRENCY_GIVE_GOLD) >= Game::Meta::MetaSetting::Inst()->recruitCost;
}

bool HasWorked(Official post) {
  const auto official = Data().OfficialData->GetOfficerInfoByOfficialType(post);
  return official && official->stamina.value_or(0) < official->staminaLimit.value_or(0);
}
bool HasTrained() { return HasWorked(Official::Train) || Heroes() < 2; }

// Somebody holds the post and has the vigour, or is free to take it.
bool CanWork(Official post) {
  const OfficialGameData& officials = *Data().OfficialData;
  if (!officials.SpecificOfficialHasHero(post))
    return Data().ArmyData->GetFirstArmyVM() && !officials.GetAllUnAppointedHeros().empty();
  const auto official = officials.GetOfficerInfoByOfficialType(post);
  return official && official->stamina.value_or(0) >= OfficialViewUtils::VigourFor(post);
}
bool CanTrain() {
  const auto* kind = BestToTrain();
  return kind && Has(GameCurrencyEnum::CURRENCY_DOLLAR) >= kind->needResource1.b && CanWork(Official::Train);
}
// How much of his army are soldiers as good as he can have now.
double ShareOfBest() {
  const StrongestArmy army;
  const auto leader = Data().HeroData->GetHeroById(army.leader);
  const auto* kind = BestToTrain();
  const int32_t most = leader ? HeroGameData::GetHeroSoldierMax(*leader) : 0;
  return most > 0 && kind ? static_cast<double>(army.soldiers.Get(kind->id)) / most : 1;
}
// Nobody is called for a few of them.
bool WantsBetterMen() {
  const auto official = Data().OfficialData->GetOfficerInfoByOfficialType(Official::Train);
  return official && official->stamina.value_or(0) * 4 >= official->staminaLimit.value_or(0) &&
         ShareOfBest() < 0.5;
}

int64_t Wounded() { return Data().SoldierData->GetAllWoundSoldierCount(); }
bool CanHeal() { return Has(GameCurrencyEnum::CURRENCY_DOLLAR) > 0 && CanWork(Official::Treatment); }
constexpr int64_t manyWounded = 30;

// The one whom the heroes' screen shows first.
HeroViewModelPtr Reader() {
  const auto heroes = Data().HeroData->GetHeroListInOrder(HeroGameData::HeroOrder::Default);
  return heroes.empty() ? nullptr : heroes[0];
}
// Those from which he would learn all that they hold.
int64_t BooksToRead() {
  const HeroViewModelPtr reader = Reader();
  int64_t missing = reader ? HeroGameData::ExperienceToHighestLevel(*reader) : 0, books = 0;
  for (int32_t id : Game::Meta::MetaSetting::Inst()->expList) {
    const auto* book = Game::Meta::MetaItem::Get(id);
    const int64_t experience = book ? Engine::ParseInt64(book->param1).value_or(0) : 0;
    const int64_t count =
        experience > 0 ? std::min<int64_t>(Data().BagData->GetItemCount(id), missing / experience) : 0;
    missing -= count * experience;
    books += count;
  }
  return books;
}
GuideGoal SayBooks() {
  const HeroViewModelPtr reader = Reader();
  const auto* hero = reader ? reader->Meta() : nullptr;
  return {
      LocalizationManager::GetContent("goalBooks", LocalizationManager::GetContent(hero ? hero->name : "")),
      LocalizationManager::GetContent("goalBooksWhy")};
}

bool HasLevied() { return Heroes() < 3 || !OfficialViewUtils::IsLevyWorthIt(); }

// Or has looked at them, and wants none.
constinit Engine::GlobalValue<bool> hasLooked{false};
bool HasChosenAlliance() {
  const BaseUIPanel* alliances = PanelManager::Instance().GetShowPanel(PanelID::AddAlliancePanel);
  const bool isLooking = alliances && alliances->IsOpen();
  if (isLooking) hasLooked = true;
  return Data().AllianceData->JoinedAlliance() || (hasLooked && !isLooking);
}

bool IsArmyAway() {
  using enum ArmyConfig::ArmyWorkState;
  return std::ranges::any_of(std::array{SETOUT, RETURN, BATTLE}, [](ArmyConfig::ArmyWorkState state) {
    return !Data().ArmyData->GetSelfArmyStateList(state).empty();
  });
}

// His castle's next level

bool HasBuilt() {
  constexpr int32_t second = 2;
  const NextCastle next;
  return next.level != second || next.goldMissing > 0;
}
Vector2Int Castle() {
  const auto& castle = Data().MapSelfData->MainCityData;
  return castle ? Vector2Int(castle->x.value_or(0), castle->y.value_or(0)) : Vector2Int(0);
}

// The lands around his own

int64_t PowerOfGuards(Vector2Int land) {
  const MetaInitialNpc* guards = MapEventUtils::GuardsAt(land);
  return guards ? guards->totalPower : 0;
}
Vector2Int EasiestLand() {
  Vector2Int easiest(0);
  for (Vector2Int land : MapEventUtils::Frontier())
    if (PowerOfGuards(land) > 0 && (easiest == Vector2Int(0) || PowerOfGuards(land) < PowerOfGuards(easiest)))
      easiest = land;
  return easiest;
}
// The best one that costs him hardly anybody: it brings more honour and gold.
Vector2Int NextLand() {
  constexpr int64_t timesStronger = 4;
  const int64_t power = StrongestArmy().power;
  Vector2Int best = EasiestLand();
  for (Vector2Int land : MapEventUtils::Frontier())
    if (PowerOfGuards(land) > PowerOfGuards(best) && PowerOfGuards(land) * timesStronger <= power)
      best = land;
  return best;
}
// A hermit, a treasure.
Vector2Int UnguardedFind() {
  for (Vector2Int land : MapEventUtils::Frontier())
    if (Data().MapSceneData->GetMapEventTileDataByPos(land.x, land.y) && PowerOfGuards(land) == 0)
      return land;
  return Vector2Int(0);
}
Vector2Int CastleOrItsLand() {
  return HasWonLand() && NextCastle().honourMissing == 0 ? Castle() : NextLand();
}
// A fight between equals costs nearly everybody, and one against half as many a quarter.
bool IsTooWeak() { return StrongestArmy().power <= PowerOfGuards(EasiestLand()) * 3; }
// Before so much else is to be seen to: fights are what he has come for.
bool HasWonSome() {
  return LandsWon() > 2 || (!IsArmyAway() && (EasiestLand() == Vector2Int(0) || IsTooWeak()));
}
// Where an army of his has met with somebody who waits for an answer.
Vector2Int OpenQuestion() {
  for (const ArmyViewModelPtr& army :
       Data().ArmyData->GetSelfArmyStateList(ArmyConfig::ArmyWorkState::CAMPING))
    if (const auto* event =
            Data().MapSceneData->GetMapEventTileDataById(army->ArmyData->eventId.value_or("")))
      return {event->TilePosX(), event->TilePosZ()};
  return Vector2Int(0);
}

// What she says of it on the main screen

template <class... Arguments>
GuideGoal Say(const char* title, const char* reason, const Arguments&... arguments) {
  return {LocalizationManager::GetContent(title, arguments...),
          LocalizationManager::GetContent(reason, arguments...)};
}
GuideGoal SayLand() {
  const std::string land = MapEventUtils::NameOf(NextLand());
  const NextCastle next;
  if (next.honourMissing > 0)
    return Say("goalLand", "goalHonourMissing", land, next.level, next.honourMissing);
  if (next.goldMissing > 0) return Say("goalLand", "goalGoldMissing", land, next.level, next.goldMissing);
  return Say("goalLand", "goalLandWhy", land);
}

// Something to do next. Lessons come once each, in their order; the others whenever there is something to do about them,
// the first ones first.
struct Advice {
  int32_t talk;  // a group of the table StoryDialogue, told once
  int32_t way;   // one of the table Guide
  GuideGoal (*words)();
  bool (*isDone)();                // or can't be done now
  Vector2Int (*land)() = nullptr;  // where the way leads on the map; an army on its own way needs no hand
  bool (*isEnough)() = nullptr;    // for whoever is at it: he finishes it, or would soon be called back
};
constexpr int32_t wayBack = 4, wayToLetters = 6;
constexpr Advice gifts = {28, wayToLetters, [] { return Say("goalGifts", "goalGiftsWhy"); }, &HasTakenGifts};
constexpr Advice lessons[] = {
    {21, 3, [] { return Say("goalHero", "goalHeroWhy"); }, &HasHero},
    {22, 5, [] { return Say("goalFirstLand", "goalLandWhy"); }, &HasWonLand, &EasiestLand},
    {23, wayToLetters, [] { return Say("goalGifts", "goalGiftsWhy"); }, &KnowsWhereGiftsAre},
    {24, 7, [] { return Say("goalCastle", "goalCastleWhy", 2); }, &HasBuilt, &CastleOrItsLand},
    {34, 5, &SayLand, &HasWonSome, &NextLand},
    {25, 3, [] { return Say("goalOtherHero", "goalSecondHeroWhy"); },
     [] { return Heroes() > 1 || !CanRecruit(); }},
    {26, 8, [] { return Say("goalSoldiers", "goalSoldiersWhy"); }, &HasTrained},
    {27, 9, [] { return Say("goalAlliance", "goalAllianceWhy"); }, &HasChosenAlliance}};
constexpr Advice others[] = {
    {35, 12, [] { return Say("goalAnswer", "goalAnswerWhy", MapEventUtils::NameOf(OpenQuestion())); },
     [] { return OpenQuestion() == Vector2Int(0); }, &OpenQuestion},
    {gifts.talk, gifts.way, gifts.words, &AreGiftsFew},
    {30, 11, [] { return Say("goalChests", "goalChestsWhy"); },
     [] { return Data().AllianceData->ChestsToOpen() == 0; }},
    {24, 7, [] { return Say("goalCastle", "goalCastleWhy", NextCastle().level); },
     [] { return !NextCastle().CanRise(); }, &Castle},
    {31, 5, [] { return Say("goalFind", "goalFindWhy", MapEventUtils::NameOf(UnguardedFind())); },
     [] { return IsArmyAway() || UnguardedFind() == Vector2Int(0); }, &UnguardedFind},
    {37, 13, &SayBooks, [] { return BooksToRead() < 3; }, nullptr, [] { return BooksToRead() == 0; }},
    {32, 3, [] { return Say("goalOtherHero", "goalThirdHeroWhy"); },
     [] { return Heroes() > 2 || !CanRecruit(); }},
    {38, 3, [] { return Say("goalOtherHero", "goalHealerWhy"); },
     [] { return Heroes() > 3 || !CanRecruit() || Wounded() < manyWounded; }},
    {33, 10, [] { return Say("goalLevy", "goalLevyWhy"); }, &HasLevied},
    {39, 14, [] { return Say("goalHeal", "goalHealWhy"); },
     [] { return Wounded() < manyWounded || !CanHeal(); }, nullptr,
     [] { return Wounded() == 0 || !CanHeal(); }},
    {29, 8, [] { return Say("goalSoldiers", "goalSoldiersWhy"); },
     [] { return IsArmyAway() || !CanTrain() || !(IsTooWeak() || WantsBetterMen()); }, nullptr,
     [] { return ShareOfBest() >= 1 || !CanTrain(); }},
    {34, 5, &SayLand, [] { return IsArmyAway() || IsTooWeak() || EasiestLand() == Vector2Int(0); },
     &NextLand},
    {gifts.talk, gifts.way, gifts.words, &HasTakenGifts}};
constexpr Advice freeHero = {36, 3, [] { return Say("goalOtherHero", "goalLeaderWhy"); },
                             [] { return HasLeader() || !CanRecruit(); }};
constexpr int32_t lessonCount = std::size(lessons);
constexpr int32_t knowsHisWay = lessonCount + 1;

// She has said it once he has heard all of it.
class Talk : public DialogueGuideInfo {
 public:
  explicit Talk(int32_t group) : DialogueGuideInfo(group), group(group) {}
  void EndGuide() override {
    Progress().SetHasHeard(group);
    DialogueGuideInfo::EndGuide();
  }

 private:
  int32_t group;
};

const Advice* Foremost() {
  auto lesson = static_cast<size_t>(std::max(0, Progress().LessonCount()));
  while (lesson < std::size(lessons) && lessons[lesson].isDone()) lesson++;
  Progress().SetLessonCount(static_cast<int32_t>(lesson));
  if (lesson < std::size(lessons)) return &lessons[lesson];
  // What he can do where he is comes first: nobody is sent out of a room to be called back into it.
  for (const bool isNear : {true, false}) {
    if (isNear && GuideWay::IsMapFree()) continue;
    for (const Advice& advice : others)
      if (!advice.isDone() && (!isNear || GuideWay::IsOn(advice.way))) return &advice;
  }
  return nullptr;
}

// Nobody is sent to a land while all his heroes serve in the hall.
bool CanBeDone(const Advice& advice) {
  if (advice.isDone()) return false;
  const Vector2Int land = advice.land ? advice.land() : Vector2Int(0);
  return land == Vector2Int(0) || land == Castle() || !HasHero() || HasLeader();
}

// They lie on the screen before him.
bool SeesGifts() { return !GuideWay::IsMapFree() && !HasTakenGifts() && GuideWay::IsOn(wayToLetters); }

const Advice* Next() {
  const Advice* advice = Foremost();
  if (advice && advice->way != wayToLetters && SeesGifts()) return &gifts;
  if (!advice || CanBeDone(*advice)) return advice;
  if (CanRecruit()) return &freeHero;
  const auto* other = std::ranges::find_if(others, &CanBeDone);
  return other == std::end(others) ? nullptr : other;
}

bool IsLesson(const Advice& advice) { return &advice >= lessons && &advice < std::end(lessons); }

// Seconds after which whoever reads a screen has read it.
constexpr double restful = 12;

// From some level on he needs nobody who shows him each step: she says what comes next, and leads there whoever asks.
bool KnowsHisWay() {
  constexpr int32_t grown = 8;
  const MapCityData* castle = Data().MapSceneData->MainCityData;
  return Progress().LessonCount() >= lessonCount && castle && castle->Level() >= grown;
}

bool IsResting() {
  return GuideWay::IsMapFree() && !PopupMenuManager::Instance().IsActive() &&
         Engine::Input().QuietFor() > restful;
}

bool NeedsNoWords(const Advice& advice) { return Progress().HasHeard(advice.talk) || SeesGifts(); }

// What he follows stays until it is done. Only what he can do on the screen before him comes first, and what has become
// more urgent while he followed nothing.
bool IsOver(const Advice& advice) {
  if (advice.isEnough ? advice.isEnough() : !CanBeDone(advice)) return true;
  const Advice* next = Next();
  if (next == &advice || GuideWay::IsMapFree()) return next != &advice && IsResting();
  return next && NeedsNoWords(*next) && GuideWay::IsOn(next->way) && !GuideWay::IsOn(advice.way);
}

constinit Engine::GlobalValue<const Advice*> current{nullptr};

void GoOn();

void Start(GuideChapter chapter, std::function<void()> onEnd = &GoOn) {
  Progress().GuideIndexId = 0;
  GuideManager::Instance().onEnd = std::move(onEnd);
  GuideManager::Instance().Start(std::move(chapter));
}

// Beside his map she says it for as long as he needs to read it, and keeps him from nothing.
std::function<GuideGoal()> WithSpeech(const Advice& advice) {
  constexpr double reading = 12;
  std::string speech;
  for (const auto* line : GuideGameData::GetDiaLogByGroupId(advice.talk))
    speech += (speech.empty() ? "" : "\n") + LocalizationManager::GetContent(line->dialogue);
  return [words = advice.words, speech, readAt = Engine::Time().now + reading] {
    GuideGoal goal = words();
    if (Engine::Time().now < readAt && !PopupMenuManager::Instance().IsActive()) goal.speech = speech;
    return goal;
  };
}

enum class Manner { Silent, Beside, Talk };  // in which she tells him of it

void Lead(const Advice& advice, Manner manner, bool isAsked = false) {
  current = &advice;
  const double calm = IsLesson(advice) || isAsked ? 0 : restful;
  GuideChapter chapter;
  if (manner == Manner::Talk) chapter.push_back(std::make_shared<Talk>(advice.talk));
  if (manner == Manner::Beside) Progress().SetHasHeard(advice.talk);
  LeadGuideInfo::Goal goal{.way = advice.way,
                           .isReached = [its = &advice] { return IsOver(*its); },
                           .words = manner == Manner::Beside ? WithSpeech(advice) : advice.words,
                           .land = advice.land};
  goal.calm = calm;
  if (manner == Manner::Silent && !SeesGifts()) goal.patience = calm;
  if (KnowsHisWay() && !isAsked) goal.patience = Engine::forever;
  if (advice.land) goal.isUnderWay = &IsArmyAway;
  if (advice.way == wayToLetters) goal.isAstray = &IsAtOtherLetters;
  chapter.push_back(std::make_shared<LeadGuideInfo>(std::move(goal)));
  Start(std::move(chapter));
}

// He hears of it where he can begin with it, unless something else has come first by then.
void Announce(const Advice& advice) {
  LeadGuideInfo::Goal goal{.way = wayBack, .isReached = [its = &advice] {
                             return GuideWay::IsMapFree() || GuideWay::IsOn(its->way) || Next() != its;
                           }};
  goal.calm = IsLesson(advice) ? 0 : restful;
  Start({std::make_shared<LeadGuideInfo>(std::move(goal))},
        [its = &advice] { Next() == its ? Lead(*its, Manner::Beside) : GoOn(); });
}

void GoOn() {
  current = nullptr;
  if (Progress().LessonCount() >= knowsHisWay) return;
  const Advice* next = Next();
  if (next) return NeedsNoWords(*next) || KnowsHisWay() ? Lead(*next, Manner::Silent) : Announce(*next);
  Start({std::make_shared<LeadGuideInfo>(
      LeadGuideInfo::Goal{.isReached = [] { return Next() != nullptr; },
                          .words = [] { return IsArmyAway() ? GuideGoal() : Say("goalRest", "goalRestWhy"); },
                          .calm = restful})});
}

// As soon as he stands before his map: later he would have begun with something.
void Greet() {
  LeadGuideInfo::Goal goal{.isReached = &GuideWay::IsMapFree};
  goal.moment = 0;
  Start({std::make_shared<LeadGuideInfo>(std::move(goal))}, [] { Lead(lessons[0], Manner::Talk); });
}

}  // namespace

void Steward::Begin() {
  GuideManager::Instance().onAsk = [] {
    const Advice* shown = current;
    const Advice* asked = shown && CanBeDone(*shown) ? shown : Next();
    if (asked) Lead(*asked, Manner::Talk, true);
    return asked != nullptr;
  };
  const bool isNew = Progress().LessonCount() > 0 || !HasHero() || !HasWonLand();
  if (!isNew) Progress().SetLessonCount(knowsHisWay);
  HasHero() || Progress().HasHeard(lessons[0].talk) ? GoOn() : Greet();
}

}  // namespace HotFix_Project
