// A player's first evening in the world that a game server leads. He touches what he can read or recognise on
// the screen, in either language, and each touch must bring him on. PICTURES=folder leaves what he saw.
#include "Code/Framework/texts/Localization.h"
#include "engine/device/Preferences.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/scene/World.h"
#include "features/alliance/AllianceGameData.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/PanelID.h"
#include "features/armies/SoldierGameData.h"
#include "features/chat/ChatGameData.h"
#include "features/heroes/HeroGameData.h"
#include "features/heroes/PanelID.h"
#include "features/mail/PanelID.h"
#include "features/officials/OfficialGameData.h"
#include "features/officials/PanelID.h"
#include "features/profile/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/PanelID.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "schema/records.h"
#include "tests/entry/PictureBook.h"
#include "tests/entry/ServerWorldClient.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using Engine::Label, Engine::Object;
using enum GameCurrencyEnum;

// The evening is one long script, played once for each language. Its steps are methods that lean
// on what earlier ones left: the battle brings the report and the wounded, the alliance opens the
// auction, and the hermit's visit is left unfinished for the time after the restart.
class FirstEvening : public ServerWorldClient, public testing::WithParamInterface<const char*> {
 protected:
  static constexpr Engine::Vector2Int wolves{731, 743}, hermit{735, 746};

  FirstEvening() {
    // A smaller pace makes the world quicker, so that what the steps wait for comes within the 20
    // seconds of Await. BidsAndTalks slows it down for a while.
    world.pace = 0.05;
    world.player.playerInfo->allianceId = "";
    world.player.armyModule->armyMap->datas.Get("guard")->soldiers->datas.Clear();
  }
  // Runs once at the beginning and again after the restart. Both runs open the same preferences,
  // so the second finds what the first has kept; the suffix keeps their pictures apart.
  void StartProgram(const std::string& pictureNames) {
    Engine::ThePreferences().Open(servers / "preferences");
    Engine::TheDevice().language = GetParam();
    EnterMap();
    pictures.emplace(GetParam() + pictureNames);
  }

  // Whoever hears of a touch on this part.
  static Object* ListenerOf(const Object& part) {
    // Climbs from the part through its parents and stops at the first that has a listener for
    // clicks; null if there is none up to the root.
    for (const Object* one = &part; one; one = one->Parent())
      if (const auto* events = one->Get<Engine::TouchEvents>(); events && !events->Click.Empty())
        return const_cast<Object*>(one);
    return nullptr;
  }
  // Where these words can be touched; none where they can't be seen, or something lies over them.
  static std::optional<Engine::Vector2> PlaceSaying(const std::string& words) {
    for (const Label* label : Engine::TheWorld().FindComponents<Label>()) {
      if (label->Text() != words || !label->object.IsActiveInScene()) continue;
      const Object* listener = ListenerOf(label->object);
      const Engine::Vector2 place(UIUtil::UICamera()->WorldToScreen(label->WorldCenter()));
      const Object* touched = Engine::PickAt(place).object;
      // The listeners are compared, not the objects, because a touch on a button's words may hit
      // the button rather than its label. Both then lead up to the same listener, while a window
      // lying above leads to another one or to none. Of several labels with the same words the
      // first that passes is taken.
      if (listener && touched && ListenerOf(*touched) == listener && IsOnScreen(place)) return place;
    }
    return {};
  }
  void Press(const std::string& words) {
    std::optional<Engine::Vector2> place;
    const bool isThere = Comes([&] { return (place = PlaceSaying(words)).has_value(); }, 8);
    Pass(0.6);  // it has come all the way
    // The place is looked up again because the label may still have been moving when it was first
    // found. If it has been covered or closed meanwhile, the step fails instead of touching an old
    // place.
    place = PlaceSaying(words);
    if (!isThere || !place) return Fail("Nothing to touch says \"" + words + "\"");
    Touch({*place});
    Pass(0.6);
  }
  // A plain literal comes here and is taken as a key, also when the key is itself Chinese, so the
  // words follow the language of the run. Words that are the same in both languages must be given
  // as std::string to be sought as they stand.
  void Press(const char* key) { Press(LocalizationManager::GetContent(key)); }
  void PressPart(int32_t panel, const char* name) {
    if (!Comes([&] { return IsOpen(panel); }, 8)) return Fail("There is no panel " + Engine::ToText(panel));
    Pass(0.6);
    if (!Tap(Part(panel, name))) Fail("on panel " + Engine::ToText(panel));
    Pass(0.6);
  }
  // Nothing here tells whether the touch has hit the tile; a miss shows only when the next Press
  // finds no words to touch.
  void PressLand(Engine::Vector2Int tile) {
    Pass(0.5);
    Touch({PlaceOf(tile)});
    Pass(0.6);
  }
  void Await(const char* what, const std::function<bool()>& condition) {
    if (!Comes(condition, 20)) Fail(std::string("It never comes: ") + what);
    // The number goes on through the restart, since the fixture outlives it: twelve scenes come
    // before it, so the hut is "13 what lay in the hut". A wait in vain throws above and uses up
    // no number.
    pictures->Keep(Engine::Format("{0:00} {1}", {++scenes, what}));
  }
  // The picture is taken first, while the screen still shows what went wrong. The exception then
  // ends the whole test, as later steps would have nothing to build on. It needs the book that
  // StartProgram makes.
  void Fail(const std::string& what) {
    pictures->Keep("failed");
    throw std::runtime_error(what);
  }

  // Asked for anew at each call, so no step holds on to an instance from before ResetGlobals.
  static const GameData& Mine() { return GameData::Instance(); }
  static const Game::Protocols::MPlayerData& Player() { return *PlayerGameInfo::Instance().PlayerData(); }
  static int64_t Have(GameCurrencyEnum currency) { return Mine().CurrencyData->GetCurrencyCount(currency); }
  // The steps take 0 for being at home and 7 for waiting with the hermit. A state that is not set
  // reads as 0, too.
  static int32_t StateOfGuard() {
    return Mine().ArmyData->GetSelfArmyVM("guard")->ArmyData->state.value_or(0);
  }
  static bool IsMine(Engine::Vector2Int tile) {
    const MapLandNodeData* land = Mine().MapSceneData->GetMapLandTileDataByPos(tile.x, tile.y);
    return land && land->IsSelf();
  }
  // What a restart must not take from him.
  static std::string Possessions() {
    const auto& info = *Player().playerInfo;
    // The two truths are added as numbers: with the wolves' land alone, 1 + 0 gives "1 lands". As
    // one line of text, both sides can be read when they differ after the restart.
    return Engine::Format("{0} gold, level {1}, flag {2}, alliance {3}, {4} lands, {5} soldiers",
                          {Have(CURRENCY_DOLLAR), info.level.value_or(0), info.country.value_or(""),
                           info.allianceId.value_or(""), IsMine(wolves) + IsMine(hermit),
                           Mine().SoldierData->GetAllSoldierCount()});
  }

  void TrainsAHero();
  void TakesTheWolvesLand();
  void ReadsTheReport();
  void SpendsTheSpoils();
  void HealsAndLevies();
  void JoinsAnAlliance();
  void BidsAndTalks();
  void ChangesHisFlag();
  void MeetsTheHermit();
  void Chooses();

  std::optional<PictureBook> pictures;
  int32_t scenes = 0;
};

void FirstEvening::TrainsAHero() {
  Press("英雄");
  // This must be the hero whose model is tapped next, because it is his level that has to rise.
  const std::string hero = Mine().HeroData->GetHeroListInOrder(HeroGameData::HeroOrder::Default)[0]->Id;
  PressPart(PanelID::HeroListPanel, "modelClick");
  const auto& heroes = Player().heroModule->heroMap->datas;
  const int32_t level = heroes.Get(hero)->level.value_or(0);
  Press("uiHeroLevelUp");
  Press("itemNameExp2");
  Await("a hero has learnt", [&] { return heroes.Get(hero)->level > level; });
  PressPart(PanelID::HeroDetailPanel, "returnBtn");
  PressPart(PanelID::HeroListPanel, "returnBtn");
}

void FirstEvening::TakesTheWolvesLand() {
  PressLand(wolves);
  Press("uiCommonTextBattle");
  Press("troopBtnConfirm");
  Await("the land is taken", [] { return IsMine(wolves); });
  // The state is 0 before the army sets out as well, so this wait means something only after the
  // land is taken.
  Await("the army is home", [] { return StateOfGuard() == 0; });
}

void FirstEvening::ReadsTheReport() {
  Press("mailBoxes");
  Press("email004");
  Press("emailBattle022");
  Await("the report", [] { return IsOpen(PanelID::MailCategaryDetailPanel); });
  // Closed from the innermost outwards, against the order in which they were opened; each must be
  // uncovered before its own button can be reached.
  for (int32_t panel : {PanelID::MailCategaryDetailPanel, PanelID::MailCategaryPanel, PanelID::MailPanel})
    PressPart(panel, "returnBtn");
}

void FirstEvening::SpendsTheSpoils() {
  const int32_t level = *Player().playerInfo->level;
  const MapCityData& castle = *Mine().MapSceneData->MainCityData;
  PressLand({castle.X, castle.Y});
  Press("equipUpgradeButtonNormal");
  PressPart(PanelID::BuildingUpgradePopupPanel, "upgradeBtn");
  // Exactly one level more is expected, so a touch that counted twice would not pass.
  Await("the castle has grown", [=] { return Player().playerInfo->level == level + 1; });
  PressPart(PanelID::BuildingUpgradePopupPanel, "returnBtn");
}

void FirstEvening::HealsAndLevies() {
  // There must be wounded from the battle: with 0 here, no later count could be smaller and the
  // wait would fail.
  const int64_t wounded = Mine().SoldierData->GetAllWoundSoldierCount();
  Press("officialHall");
  Press("officialHand");
  Press("officialName004");
  PressPart(PanelID::TreatmentSubPanel, "dataGrid");
  PressPart(PanelID::TreatmentPopupPanel, "trainBtn");
  Await("soldiers are well again", [&] { return Mine().SoldierData->GetAllWoundSoldierCount() < wounded; });
  PressPart(PanelID::TreatmentPopupPanel, "returnBtn");
  const int64_t gold = Have(CURRENCY_DOLLAR);
  Press("officialName005");
  PressPart(PanelID::CollectionPanel, "collectionBtn");
  // The margin keeps smaller gains from passing for the levy: with 50,000 before, it takes more
  // than 60,000.
  Await("the levy is in", [=] { return Have(CURRENCY_DOLLAR) > gold + 10'000; });
  // The first touch has to leave the panel open, since PressPart waits for it again before the
  // second.
  for (int32_t steps = 0; steps < 2; steps++) PressPart(PanelID::OfficialListPanel, "returnBtn");
}

void FirstEvening::JoinsAnAlliance() {
  Press("public319");
  // PlaceSaying compares the whole text of a label, so the line break between the short name and
  // the name belongs to it.
  Press(std::string("LIO\nLions of Albion"));
  Press("lianmengText006");
  Await("he is one of them", [] { return Player().playerInfo->allianceId == "lions"; });
}

void FirstEvening::BidsAndTalks() {
  // Joining may have left the alliance's panel open, and then the button that leads to it is not
  // needed.
  if (!IsOpen(PanelID::AllianceMainPanel)) Press("public319");
  Press("allincetextlabe003");
  Press("拍卖中");
  Press(std::string("Ashmoor"));
  const int64_t contribution = Have(CURRENCY_ALLIANCE_CON);
  const double hurry = world.pace;
  server.Run([this] { world.pace = 1; });  // or somebody bids more before he sees it
  Press("竞价");
  // The price is taken from his contribution, so a lower count shows that the bid was accepted.
  Await("the highest bid is his", [=] { return Have(CURRENCY_ALLIANCE_CON) < contribution; });
  server.Run([this, hurry] { world.pace = hurry; });
  PressPart(PanelID::AllianceMainPanel, "returnBtn");
  Press("chatRooms");
  PressPart(PanelID::Chat, "mSendEditor");
  Engine::Input().Type("Good evening!");
  PressPart(PanelID::Chat, "mSendObj");
  Await("he is heard", [] {
    const auto& said = Mine().ChatData->GetChatInfo(ChatRoomType::WORLD);
    // The list may still be empty, and back() needs an element. The same words from somebody else
    // don't count.
    return !said.empty() && said.back()->isMine && said.back()->content == "Good evening!";
  });
  PressPart(PanelID::Chat, "mClose");
}

void FirstEvening::ChangesHisFlag() {
  Press(*Player().playerInfo->name);
  PressPart(PanelID::PlayerDetail, "flag");
  // A copy, not a reference, because the record itself changes and would otherwise be compared
  // with itself.
  const std::string flag = *Player().playerInfo->country;
  const Engine::Object& flags = *Part(PanelID::PlayerFlag, "grid").Parent();
  // The sixth flag, counted from 0. It has to differ from the one he has, or the wait below would
  // be in vain.
  ASSERT_TRUE(Tap(*flags.Children()[5]));
  Await("another flag", [&] { return Player().playerInfo->country != flag; });
  PressPart(PanelID::PlayerDetail, "returnBtn");
}

void FirstEvening::MeetsTheHermit() {
  PressLand(hermit);
  Press("public1241");
  Await("the army is with the hermit", [] {
    // Both are needed: the event says whom the army visits, the state that it has arrived there.
    return Mine().ArmyData->GetSelfArmyVM("guard")->ArmyData->eventId == "hermit" && StateOfGuard() == 7;
  });
}

void FirstEvening::Chooses() {
  PressLand(hermit);
  Pass(2);  // the cards fly in
  // Noted before the choice, since the reward is measured against it.
  const int64_t gold = Have(CURRENCY_DOLLAR);
  Press("eventChoice2");
  PressPart(PanelID::EventSpecialPanel, "triggerBtn");
  Await("what lay in the hut", [=] { return Have(CURRENCY_DOLLAR) > gold; });
  Await("the army is home again", [] { return StateOfGuard() == 0; });
}

TEST_P(FirstEvening, IsPlayedByTouchLeftAndGoneOnWith) {
  StartProgram("");
  TrainsAHero();
  TakesTheWolvesLand();
  ReadsTheReport();
  SpendsTheSpoils();
  HealsAndLevies();
  JoinsAnAlliance();
  BidsAndTalks();
  ChangesHisFlag();
  MeetsTheHermit();

  // Taken before the program quits, because ResetGlobals clears what Possessions reads. The
  // server's world belongs to the fixture and lives on, so the second login must bring the same
  // things back.
  const std::string before = Possessions();
  Engine::Loop().TellQuit();
  Engine::ResetGlobals();
  TurnOn();
  UseServer();
  StartProgram("-again");
  EXPECT_EQ(Possessions(), before);
  // The visit begun before the restart is ended after it, which shows that the waiting army and
  // its event were kept as well.
  Chooses();
}
// The language also serves as the test's name, so it must consist of letters, digits and
// underscores only.
INSTANTIATE_TEST_SUITE_P(Languages, FirstEvening, testing::Values("English", "ChineseSimplified"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
}  // namespace HotFix_Project
