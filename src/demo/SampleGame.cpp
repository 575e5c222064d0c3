/*
 * Sets up the client for the demo pages, logs it in to a game server and finds the things that
 * screens are opened with. Start prepares settings, tables and modules and has to come before
 * LogIn, which loads the map and connects. A step in the loop then pumps the network and asks to
 * enter the map; when the server's answer with the player's state arrives, OnEntered fills the
 * models and IsInWorld turns true. Thing passes an id through a row of finders, which read those
 * models, so it is of full use only from then on.
 */
#include "demo/SampleGame.h"

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "boot/ModuleList.h"
#include "config/HeroTables.h"
#include "config/MetaManager.h"
#include "demo/LocalResources.h"
#include "engine/base/Global.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Timer.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierGameData.h"
#include "features/guide/ClickUIGuideInfo.h"
#include "features/guide/GuideConfig.h"
#include "features/heroes/HeroGameData.h"
#include "features/login/LoginModule.h"
#include "features/login/ReconnectModule.h"
#include "features/mail/MailGameData.h"
#include "features/officials/OfficialModules.h"
#include "features/rewards/RewardInfo.h"
#include "features/world/ReconGameData.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/RecordJson.h"
#include "schema/messages/map.h"
#include "schema/messages/session.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/effects/RewardAnimEvents.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project {

using namespace Game::Protocols;

namespace {

// isLoggingIn holds from LogIn until the request to enter the map has been sent; isInWorld turns
// true when the answer has come and isn't reset here.
struct Session {
  bool isLoggingIn = false, isInWorld = false;
};
constinit Engine::Global<Session> session;

// A message whose body isn't of the expected type is dropped silently. The handler is a plain
// function pointer, so a lambda given here can't capture anything, and Message must be named at
// the call.
template <class Message>
void Hear(void (*take)(const Message&)) {
  NetManager::Instance().RegisterMsgHandler(Message::schema.id,
                                            [take](const Game::Net::Msg::BizMsg& message) {
                                              if (auto body = message.Body.As<Message>()) take(*body);
                                            });
}

// The player's state has come.
void OnEntered(const GcEyeshotInited&) {
  // The models and the user's id are filled before isInWorld is set, because pages open their
  // screens as soon as they see it.
  GameData::Instance().ArmyData->InitArmyVM();
  GameData::Instance().MapSelfData->Init();
  PlayerGameInfo& player = PlayerGameInfo::Instance();
  player.userId = Engine::ToText(player.PlayerData()->id.value_or(0));
  session->isInWorld = true;
}

}  // namespace

void SampleGame::Start() {
  HotFix::TheSettings().screens = HotFix::Settings::Screens::All;
  MapDebugUtils::enabelLocalMode = true;  // until a server leads the game
  UseLocalResources();
  ::Frame::Localization::LocalizationManager::Init();
  MetaManager::Init("Config");
  MarkGameData& mark = *GameData::Instance().MarkData;
  // Both marks are set by hand, so that whatever waits for the loading finds it done.
  mark.IsMetaLoadDone = mark.IsPreLoadResDone = true;
  PanelManager::Instance();
  GameFrame::Create<ModuleList>();
}

// Takes the same way into the game as the changes that come from the server: UpdatePlayerData gets
// an MPlayerData read from the JSON by its schema.
void SampleGame::UpdateState(std::string_view json) {
  auto state = Schema::New<MPlayerData>();
  Schema::FromJson(Engine::Json::Parse(json), state.get(), MPlayerData::schema);
  PlayerGameInfo::Instance().UpdatePlayerData(state);
}

void SampleGame::Connect(const std::string& host, int32_t port) {
  NetManager& net = NetManager::Instance();
  net.Init();
  // Set before the connection is made, so that no change of the player's state can arrive without
  // a taker.
  net.UpdatePlayerData = [](auto changes) {
    PlayerGameInfo::Instance().UpdatePlayerData(std::move(changes));
  };
  net.Connect(host, port);
  // This step stays in the loop after the login, since it also drives the network. Each call of
  // Connect adds another one, so it should be called once.
  Engine::Loop().Add(Engine::Stage::UpdateList, [] {
    Game::Net::NetworkManager& network = Game::Net::NetworkManager::Instance();
    network.Update();
    const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
    if (!session->isLoggingIn || !network.IsConnected()) return;
    NetManager& net = NetManager::Instance();
    net.Send(CgSynchronizeTime{.clientTime = static_cast<int32_t>(GameConfig::LocalTime())});
    // If the message can't be sent, isLoggingIn stays true and the next update tries again,
    // sending the time once more as well.
    session->isLoggingIn = !net.Send(CgEnterMap{.x = scene.curPlayerX, .y = scene.curPlayerZ});
  });
}

void SampleGame::LogIn(const std::string& host, int32_t port) {
  // The client's own login leads to the map on the device: it is passed over.
  GameFrame::Instance().RemoveModule<LoginModule>();
  // The terrain is loaded and the map set up before connecting, because the request to enter sends
  // the player's place on it.
  MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  scene.UpdateMapData(ResourcesManager::LoadTextBytes("Res/WorldMap/Terrain.bytes"));
  scene.InitMapData();
  MapDebugUtils::enabelLocalMode = false;
  // Has to be true for the step that Connect adds to the loop, which otherwise only pumps the
  // network.
  session->isLoggingIn = true;
  Connect(host, port);
  Hear<GcEyeshotInited>(&OnEntered);
  Hear<GcSynchronizeTime>([](const GcSynchronizeTime& answer) {
    TheGameConfig().TakeServerTime(answer.clientTime, answer.serverTime);
  });
}

bool SampleGame::IsInWorld() { return session->isInWorld; }

namespace {

// panel/29/lost waits for the game server, panel/29/failed has given up.
std::any FindLostLink(const std::string& id) {
  if (id != "lost" && id != "failed") return {};
  return ReconnectPanelOpenData{
      .doneAction =
          [](bool isBack) { NoticeUtils::ShowSimpleNotice(isBack ? "Connected again" : "Still offline"); },
      .failedTitle = "Connection lost",
      .failedDesc = "The game server does not answer.",
      .lastDisconnectReason = id == "lost" ? "" : "The game server is being mended."};
}

// panel/7/levy is the officials' hall, at work.
std::any FindPost(const std::string& id) {
  using enum CommonOfficial::OfficialFunctionType;
  const std::map<std::string, OfficialPanelOpenData> posts{
      {"training", {Train}},
      {"treatment", {Treatment}},
      {"levy", {Collection}},
      {"appointment", {Train, OpenState::OpenAppointment}},
      {"recruits", {Recruit, OpenState::RecruitPanel}}};
  auto post = posts.find(id);
  // The any holds an OfficialPanelOpenData itself, not a pointer to one. A std::any gives its
  // content back only for the exact type, so the type returned by each finder is part of what its
  // screen relies on.
  return post == posts.end() ? std::any() : post->second;
}

// panel/45/archers is a kind of soldiers.
std::any FindSoldiers(const std::string& id) {
  const std::map<std::string, int32_t> kinds{{"infantry", 101}, {"guards", 106}, {"archers", 302}};
  auto kind = kinds.find(id);
  return kind == kinds.end() ? std::any() : std::make_shared<SoldierViewModel>(kind->second);
}

// panel/3/opening is the main screen with a step of the guide.
std::any FindStepOfGuide(const std::string& id) {
  // Functions rather than finished steps, so that only the chosen one is made, and only when the
  // guide begins.
  const std::map<std::string, std::function<std::shared_ptr<BaseGuideInfo>()>> steps{
      {"opening", [] { return GuideConfig::GUIDE_CONFIG_1()[0]; }},
      {"guided talk", [] { return std::make_shared<DialogueGuideInfo>(1); }},
      {"guided way", [] { return std::make_shared<ClickUIGuideInfo>(1); }}};
  auto step = steps.find(id);
  if (step == steps.end()) return {};
  // The function is copied into the lambda, since the map it comes from is gone when the call is
  // made. The delay lets this finder return first, so that the screen can be opened before the
  // guide starts.
  Engine::CallAfter(nullptr, 0.5, [begin = step->second] {
    PlayerGameInfo::Instance().PlayerData()->guideInfo = "";  // he has seen nothing yet
    GuideManager::Instance().Start({begin()});
  });
  // The id itself is returned just to show that something was found; the real effect is the
  // delayed start.
  return id;
}

// Tries the id as a tile, then as a city, then as a scouting report. A city replaces the tile with
// the one at its position; if there is none, the search goes on to the reports.
std::any FindPlace(const std::string& id) {
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  IMapTileData* tile = scene.GetMapTileData(id);
  if (const MapCityData* city = scene.GetCityDataById(id))
    tile = scene.GetMapLandTileDataByPos(city->X, city->Y);
  if (tile) return tile;
  auto report = GameData::Instance().ReconData->GetReconDataById(id);
  if (!report) return {};
  // The report gets the tile at its position written into it, which changes the stored report, not
  // a copy.
  report->LandNodeData = scene.GetMapLandTileDataByPos(report->PosX, report->PoxZ);
  return report;
}

// panel/42/pilgrims is an army that has met somebody, panel/42/challengers another.
std::any FindArmy(const std::string& id) {
  // The player's own armies come first; only a name from the table below leads to a made-up army,
  // with 40 soldiers of kind 302.
  if (auto army = GameData::Instance().ArmyData->GetSelfArmyVM(id)) return army;
  const std::map<std::string, int32_t> meetings{{"pilgrims", 3}, {"challengers", 4}};
  auto event = meetings.find(id);
  if (event == meetings.end()) return {};
  auto army = Schema::New(MArmyData{
      .id = id, .heroMetaId = 1004, .state = 7, .eventId = "somebody", .eventMetaId = event->second});
  army->soldiers = Schema::New<MArmyData::DMapSoldiers>();
  army->soldiers->datas.Set(302, 40);
  return std::make_shared<ArmyViewModel>(ArmyViewModel{.ArmyData = army});
}

// Gives either one letter, found by its id, or the type of a whole box, so the receiver has to
// tell the two apart by the type in the any.
std::any FindLetters(const std::string& id) {
  if (MailPtr letter = GameData::Instance().MailData->Find(id)) return letter;
  for (const auto& [box, type] : {std::pair("system letters", MailMainMetaTypeEnum::SYSTEM),
                                  std::pair("alliance letters", MailMainMetaTypeEnum::ALLIANCE),
                                  std::pair("reports", MailMainMetaTypeEnum::FIGHT)})
    if (id == box) return type;
  return {};
}

// What the player has touched waits for an army.
std::any FindOrder(const std::string& id) {
  if (id != "order") return {};
  return ArmyConfig::ArmyEventData{
      .setoutType = ArmyConfig::ArmySetoutType::ATTACK, .targetX = 729, .targetY = 741};
}

// The screens of one hero show the chosen one: by his id, or the first one of the list.
std::any FindHero(const std::string& id) {
  constexpr int32_t thickChronicle = 1040102;
  HeroGameData& heroes = *GameData::Instance().HeroData;
  auto all = heroes.GetHeroListInOrder(HeroGameData::HeroOrder::Default);
  // Passes for the id of an owned hero, or for the word "hero" if the list has at least one;
  // all[0] below relies on that second test.
  if (!heroes.HasHero(id) && (id != "hero" || all.empty())) return {};
  // The choice is stored in HeroData, where the screens of a hero look for it; the id returned is
  // the same one.
  heroes.selectHeroID = id == "hero" ? all[0]->Id : id;
  heroes.expId = thickChronicle;
  return heroes.selectHeroID;
}

std::any FindNewSoldiers(const std::string& id) {
  if (id != "soldiers") return {};
  ME_GetSoldierAnimEffect all;
  // Soldiers without a row in the tables are skipped, as their id is read from it. With none left,
  // the result is still a value, with an empty list.
  for (const auto& soldier : GameData::Instance().SoldierData->GetAllSoldier())
    if (soldier->meta)
      all.rewardList.push_back(std::make_shared<SoldierRewardInfo>(soldier->meta->id, soldier->count));
  return all;
}

}  // namespace

// The first finder that knows the id wins, so their order decides when two could take the same
// one. A finder must return an empty any for a miss: an any that holds a null pointer has a value
// and would end the search. FindStepOfGuide and FindHero also change the game, but only after
// their own match.
std::any SampleGame::Thing(const std::string& id) {
  for (auto find : {FindLostLink, FindPost, FindSoldiers, FindStepOfGuide, FindPlace, FindArmy, FindLetters,
                    FindOrder, FindHero, FindNewSoldiers})
    if (std::any thing = find(id); thing.has_value()) return thing;
  return {};
}

}  // namespace HotFix_Project
