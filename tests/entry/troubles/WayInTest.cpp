// Every stage of the way into the game, and whatever may go wrong in it: the player comes to his island, or
// to a dialog that helps him to get there. What he had is there in any case.
#include <thread>

#include "Code/Framework/core/ModuleEvents.h"
#include "engine/base/Text.h"
#include "engine/device/Preferences.h"
#include "engine/input/Input.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/program/Program.h"
#include "features/login/PanelID.h"
#include "net/ServerConfig.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "schema/cspb.h"
#include "tests/boot/Client.h"
#include "tests/entry/Finger.h"
#include "tools/standins/Accounts.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIPanel.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/UIObject.h"

namespace HotFix_Project {

using namespace VQD;
using StandIns::Faults, StandIns::WebAnswer;

namespace {

// One trouble in two forms: for the link to the gateway, and for the web answers of the platform.
// Each stage spoils the one that it depends on.
struct Trouble {
  const char* name;
  Faults link;
  WebAnswer web;
};
const Trouble silence{"silence", {.isSilent = true}, {.hangs = true}};
const Trouble garbage{"garbage", {.isGarbled = true}, {.body = "<html>Please log in to this network</html>"}};
const Trouble slowness{"one byte a second", {.secondsPerByte = 1}, {.secondsPerByte = 1}};
const Trouble cut{"a cut", {.cutAfter = 0}, {.isCut = true}};

struct Stage {
  const char* name;
  void (*spoil)(StandIns::Gateway& gateway, StandIns::Platform& platform, const Trouble& trouble);
};

// The answer to this request, and all that comes after it over the same link.
template <class Request>
void SpoilAnswer(StandIns::Gateway& gateway, StandIns::Platform&, const Trouble& trouble) {
  // The handler keeps its own copy of the faults, as it is called long after this function has
  // returned. It sets them on the wire before it gives its answer, so that this answer is the
  // first thing they strike. The requests before it pass unharmed.
  gateway.Answer<Request>(
      [faults = trouble.link](StandIns::Gateway::Client& client, const Request&) -> IMessage {
        if (faults.cutAfter == 0) client.wire->Cut();
        client.wire->faults = faults;
        // The same answer serves for every kind of request, so for all but AuthReq it is also of
        // the wrong kind.
        return cspb::AuthAck{.accessToken = "something"};
      });
}

// Each stage is a test of its own, which goes through all four troubles.
const Stage stages[] = {
    {"the entrance",
     [](StandIns::Gateway&, StandIns::Platform& platform, const Trouble& trouble) {
       for (const char* path : {"/entrance", "/client/config", "/config"}) platform.Answer(path, trouble.web);
     }},
    {"the connection", [](StandIns::Gateway& gateway, StandIns::Platform&,
                          const Trouble& trouble) { gateway.SetFaults(trouble.link); }},
    {"the account", &SpoilAnswer<cspb::AuthReq>},
    {"the character", &SpoilAnswer<cspb::CharacterLoginReq>},
    {"the save", &SpoilAnswer<cspb::SyncDataReq>},
    {"the heartbeat", &SpoilAnswer<cspb::HeartBeatReq>},
};

// Plays the life of a program several times within one test: StartProgram, some play, EndProgram,
// and StartProgram again. What is to last from one life to the next has to be in the preferences
// or at the gateway, since EndProgram resets the globals.
class WayIn : public Client, protected Finger {
 protected:
  void StartProgram() {
    // The clock is taken over before the program begins, so that game time passes only as the test
    // advances it.
    Engine::Time().UseManual();
    Engine::ThePreferences().Open(servers / "preferences");
    Begin();
  }
  // It is killed with this much gold on the device, of which the gateway has heard nothing.
  void EndProgram() {
    // One more piece of gold at each end gives each life its own amount. An older copy of the
    // save, on the device or at the gateway, can then be told from the newest.
    SaveUtils::GMGold(++gold);
    SimulationDataCenter::Instance().playerGameData->SaveOfficleLastTime();
    // The preferences must be written before the globals are reset, or the next start would not
    // find this gold.
    ASSERT_TRUE(Engine::ThePreferences().SaveNow());
    Engine::ResetGlobals();
    TurnOn();
  }
  // The servers keep their own time: a second of the game takes at least a tenth of one.
  static bool Await(const std::function<bool()>& condition, double seconds = 60) {
    constexpr double step = 1.0 / 30;
    for (double passed = 0; !condition(); passed += step) {
      if (passed > seconds) return false;
      Engine::Time().Advance(step);
      Engine::Loop().RunFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(4));
    }
    return true;
  }

  static bool IsPlaying() { return SimulationDataCenter::Instance().isPlaying; }
  bool HasReachedTheGateway() const {
    auto kept = Engine::ReadFile(servers / "accounts.json");
    // The save is JSON within a JSON text, so its quotes have a backslash before them: for 1000
    // gold it looks for coin\":1000, in the file. The comma keeps 100 from being found in 1000.
    // While there is no file, the answer is no.
    return kept && Engine::AsText(*kept).find(Engine::Format("coin\\\":{0},", {gold})) != std::string::npos;
  }
  // Gives null while the panel isn't shown or has no window. A part that is hidden or covered is
  // found all the same; Button is stricter.
  static const Engine::Object* Part(int32_t panel, const char* name) {
    const BaseUIPanel* open = PanelManager::Instance().GetShowPanel(panel);
    const Engine::Object* window = open ? open->PanelObject() : nullptr;
    return window ? window->Get<UIObject>()->GetSingleData(name) : nullptr;
  }
  // A button that can be touched on the screen that asks something; none when there is no such screen.
  static const Engine::Object* Button(int32_t panel, const char* name) {
    const Engine::Object* part = Part(panel, name);
    // The part must be the very thing that a finger would meet at its place, so a button under
    // another window doesn't count.
    return part && part->IsActiveInScene() && Engine::PickAt(PlaceOf(*part)).object == part ? part : nullptr;
  }
  // Null stands for "not there", so these four serve both as conditions for Await and, once they
  // hold, as what is tapped.
  static const Engine::Object* TryAgain() { return Button(PanelID::AlertPanel, "okButton"); }
  static const Engine::Object* OtherWays() { return Button(PanelID::AlertPanel, "closeButton"); }
  static const Engine::Object* Start() { return Button(PanelID::LoginPanel, "startButton"); }
  static const Engine::Object* PlayHere() { return Button(PanelID::LoginPanel, "expandButton"); }

  // Healing the link is not enough: a handler from SpoilAnswer stays with the gateway until the
  // accounts put their own in its place.
  void Mend() {
    gateway.SetFaults({});
    accounts.Answer(gateway);
    for (const char* path : {"/entrance", "/client/config", "/config"}) platform.Answer(path);
  }

  // What the save on the device should hold. It begins with the gold of a new island, and whoever
  // gives the player more raises it by the same amount.
  int64_t gold = 1000;
  StandIns::Accounts accounts{gateway, servers / "accounts.json"};
};

class TroubledStage : public WayIn, public testing::WithParamInterface<Stage> {};

TEST_P(TroubledStage, EndsInPlayOrInADialogThatHelps) {
  Engine::LogCapture log;
  StartProgram();
  // The first life goes well and leaves an island at the gateway. EndProgram then makes the
  // device's copy newer, with 1001 gold against 1000.
  ASSERT_TRUE(Await([this] { return IsPlaying() && HasReachedTheGateway(); }));
  EndProgram();

  for (const Trouble& trouble : {silence, garbage, slowness, cut}) {
    SCOPED_TRACE(trouble.name);
    // The trouble has to be there before the start, as the way in begins at once.
    GetParam().spoil(gateway, platform, trouble);
    StartProgram();
    ASSERT_TRUE(Await([] { return IsPlaying() || TryAgain() || Start(); })) << "a dead end";
    std::cout << GetParam().name << ", " << trouble.name << ": " << (IsPlaying() ? "play" : "a dialog")
              << " after " << Engine::FixedDecimals(Engine::Time().now, 1) << " s\n";
    // Mended before he taps, because the dialog is to help as soon as the cause is gone.
    Mend();
    if (!IsPlaying()) {
      ASSERT_TRUE(Tap(TryAgain() ? *TryAgain() : *Start()));
      ASSERT_TRUE(Await(&IsPlaying)) << "it does not help";
    }
    // The amount from the end of the life before: 1001 in the first trouble, 1004 in the fourth.
    // The gateway's copy is older by one piece, so this fails if that copy replaces the one on the
    // device.
    EXPECT_EQ(SimulationDataCenter::Instance().playerGameData->playerCacheData.gold, gold);
    EXPECT_TRUE(Await([this] { return HasReachedTheGateway(); }, 150))
        << "the link does not come back by itself";
    EndProgram();
  }
}
INSTANTIATE_TEST_SUITE_P(WayIn, TroubledStage, testing::ValuesIn(stages),
                         [](const auto& info) { return Engine::Replace(info.param.name, " ", "_"); });

TEST_F(WayIn, TheFormLeadsOnAlsoWhenTheLinkWasLostInTheLastStage) {
  // The character is created only after the account was accepted, so the link is lost when most of
  // the way is done.
  SpoilAnswer<cspb::CharacterCreateReq>(gateway, platform, cut);
  StartProgram();
  ASSERT_TRUE(Await([] { return OtherWays(); }));
  ASSERT_TRUE(Tap(*OtherWays()));
  ASSERT_TRUE(Await([] { return Start(); }));
  EXPECT_TRUE(Part(PanelID::LoginPanel, "gridParent")->Children().empty()) << "servers lie over the fields";
  EXPECT_EQ(PlayHere()->Get<Engine::SpriteWidget>()->SpriteName(), "button") << "it changes under his finger";
  Mend();
  ASSERT_TRUE(Tap(*Start()));
  EXPECT_TRUE(Await(&IsPlaying)) << "a dead end";
}

TEST_F(WayIn, NeedsNoNetworkBesideServersOnThisMachine) {
  Engine::TheDevice().network = [] { return Engine::Network::None; };
  StartProgram();
  EXPECT_TRUE(Await(&IsPlaying));
}

TEST_F(WayIn, AQuestionThatComesWhileHeTouchesTheFormStaysBehind) {
  // Both ways out of the form are tried, each in a life of its own.
  for (auto* button : {&Start, &PlayHere}) {
    SpoilAnswer<cspb::AuthReq>(gateway, platform, silence);
    bool isAsked = false;
    // Listens for the question itself and not for its window, so that the test can act before the
    // window covers the form.
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<ME_AlertPopup>(), [&](const Frame::Notification&) { isAsked = true; }, "test");
    StartProgram();
    ASSERT_TRUE(Await([&] { return isAsked; }));
    Mend();
    Engine::Input().Press(PlaceOf(*button()));  // before it is covered: no calm finger
    Pass(frame);
    Engine::Input().Release();
    ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
    // Two seconds of the game have to pass without the question, as it might also come late.
    EXPECT_FALSE(Await([] { return TryAgain(); }, 2)) << "it lies over his game";
    Engine::ResetGlobals();
    TurnOn();
  }
}

TEST_F(WayIn, AQuestionOfALinkThatEndsWithItsLastAnswerStaysBehind) {
  // The gateway's handler writes this while the loop of frames reads it, hence atomic.
  std::atomic<bool> hasAnswered = false;
  gateway.Answer<cspb::CharacterCreateReq>([&](const auto&) {
    hasAnswered = true;
    return cspb::LoginAck{.playerID = 5};
  });
  StartProgram();
  ASSERT_TRUE(Await([&] { return hasAnswered.load(); }));
  constexpr std::chrono::milliseconds aLongFrame(100);
  // No frame runs during these two sleeps, since only Await runs them. The answer and then the end
  // of the link arrive while the game stands still, and the next frames meet both together.
  std::this_thread::sleep_for(aLongFrame);
  gateway.CutAll();
  std::this_thread::sleep_for(aLongFrame);
  ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
  EXPECT_FALSE(Await([] { return TryAgain(); }, 2)) << "it lies over his game";
}

TEST_F(WayIn, WhatSomebodyElseAsksStaysWhenTheLoginGoes) {
  StartProgram();
  ASSERT_TRUE(Await([] { return PanelManager::Instance().GetShowPanel(PanelID::LoginPanel); }));
  // It uses the same alert window as the questions of the login, so a login that simply closed
  // that window would take this one away too.
  ShowDialog<ME_AlertPopup>({.content = "Somebody else's"});
  ASSERT_TRUE(Await(&IsPlaying));
  EXPECT_TRUE(Await([] { return TryAgain(); }, 2));
}

TEST_F(WayIn, WhoStartsBeforeHisNetworkIsUpGoesOnOnceItIs) {
  Engine::Network network = Engine::Network::None;
  // The variable is captured by reference, so the running program sees the change further down.
  Engine::TheDevice().network = [&] { return network; };
  gateway.SetFaults(cut.link);
  StartProgram();
  ASSERT_TRUE(Await([] { return OtherWays(); }));
  ASSERT_TRUE(Tap(*OtherWays()));
  ASSERT_TRUE(Await([] { return Start(); }));
  ASSERT_TRUE(Tap(*Start()));
  EXPECT_EQ(Part(PanelID::LoginPanel, "loginStateTips")->Get<Engine::Label>()->Text(),
            "There is no network. Check it, then try again.");
  Mend();
  network = Engine::Network::Local;
  ASSERT_TRUE(Tap(*Start()));
  EXPECT_TRUE(Await(&IsPlaying));
}

TEST_F(WayIn, WhoPlaysWithoutTheLinkKeepsHisIslandAndGetsTheLinkBack) {
  // A new player has to choose on the form to play here. In the second round he has an island, and
  // refusing the question is enough to get to it.
  for (bool isNew : {true, false}) {
    SCOPED_TRACE(isNew ? "a new player" : "one who has an island");
    Engine::LogCapture log;
    gateway.SetFaults(cut.link);
    StartProgram();
    ASSERT_TRUE(Await([] { return OtherWays(); }));
    ASSERT_TRUE(Tap(*OtherWays()));
    if (isNew) {
      ASSERT_TRUE(Await([] { return PlayHere(); }));
      ASSERT_TRUE(Tap(*PlayHere()));
    }
    ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
    // Kept to be compared at the end: when the link comes back, he must still play the same object
    // and not one that was loaded in its place.
    const PlayerGameData* played = SimulationDataCenter::Instance().playerGameData.get();
    EXPECT_EQ(played->playerCacheData.gold, gold);
    // The new amount can't be at the gateway yet, so finding it there later proves that the save
    // was sent after the mending.
    SaveUtils::GMGold(++gold);
    EXPECT_FALSE(Await([] { return TryAgain(); }, 50)) << "nobody asks him anything";

    Mend();
    EXPECT_TRUE(Await([this] { return HasReachedTheGateway(); }, 100));
    EXPECT_EQ(SimulationDataCenter::Instance().playerGameData.get(), played);
    EndProgram();
  }
}

TEST_F(WayIn, AnIslandBegunBeforeAnybodyKnewTheGatewayReachesIt) {
  // Without these answers the program never learns which gateway there is, unlike in the test
  // above, where the link to it is cut.
  for (const char* path : {"/entrance", "/client/config", "/config"}) platform.Answer(path, cut.web);
  StartProgram();
  ASSERT_TRUE(Await([] { return PlayHere(); }));
  ASSERT_TRUE(Tap(*PlayHere()));
  ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
  SaveUtils::GMGold(++gold);
  Mend();
  EXPECT_TRUE(Await([this] { return HasReachedTheGateway(); }, 100));
}

TEST_F(WayIn, WhereNoGatewayIsNamedTheGameBeginsByItselfAndAsksNobody) {
  for (bool isNew : {true, false}) {
    SCOPED_TRACE(isNew ? "his first island" : "the one that he has");
    // Set in each round, because EndProgram resets the globals. The start after the loop leaves
    // the settings as they come, and so has a gateway again.
    HotFix::TheSettings().gatewayPublicKey = HotFix::TheSettings().plugins = "";
    HotFix::TheSettings().Apply();
    StartProgram();
    ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
    EXPECT_EQ(SimulationDataCenter::Instance().playerGameData->playerCacheData.gold, gold);
    EXPECT_FALSE(Await([] { return TryAgain() || Start(); }, 30));
    EXPECT_EQ(platform.Requests().size(), 0u);
    EndProgram();
  }
  // A later version of the game names one, and has what identifies the device.
  StartProgram();
  EXPECT_TRUE(Await([this] { return HasReachedTheGateway(); })) << "the same island goes on there";
}

TEST_F(WayIn, NoNoticeLiesOverTheFormThatSaysThatNobodyAnswers) {
  int notices = 0;
  Frame::ModuleEventManager::AddEvent(
      Frame::ClassKey<ME_ShowNotice>(), [&](const Frame::Notification&) { notices++; }, "test");
  for (const char* path : {"/entrance", "/client/config", "/config"})
    platform.Answer(path, WebAnswer{.status = 503});
  StartProgram();
  ASSERT_TRUE(Await([] { return PlayHere(); }));
  // Reads the count and sets it back to 0 in one step, so that the wait below counts only notices
  // that come while the form is open.
  EXPECT_GT(std::exchange(notices, 0), 0) << "before, it is all that he hears";
  EXPECT_FALSE(Await([&] { return notices > 0; }, 30));
}

TEST_F(WayIn, WhoFindsNoServerForItsWorldPlaysOnThisDevice) {
  for (bool isGatewayThere : {false, true}) {
    SCOPED_TRACE(isGatewayThere ? "no game server" : "no gateway");
    Engine::LogCapture log;
    gateway.SetFaults(isGatewayThere ? Faults{} : silence.link);
    HotFix::TheSettings().Take("screens: All\ngameServer: 127.0.0.1:1");  // where nobody answers
    StartProgram();
    // With a gateway that answers, a question comes first and has to be refused. With a silent one
    // the form opens without it.
    if (isGatewayThere) {
      ASSERT_TRUE(Await([] { return OtherWays(); }));
      ASSERT_TRUE(Tap(*OtherWays()));
    }
    ASSERT_TRUE(Await([] { return PlayHere(); }));
    ASSERT_TRUE(Tap(*PlayHere()));
    EXPECT_TRUE(Await([] { return SMapManager::Instance().isInited; })) << "he stands before closed clouds";
    EndProgram();
  }
}

TEST_F(WayIn, WhoFindsNoServerFromTheFormMayTryAnotherOne) {
  HotFix::TheSettings().Take("screens: All\ngameServer: 127.0.0.1:1\nautomaticLogin: false");
  StartProgram();
  ASSERT_TRUE(Await([] { return Start(); }));
  ASSERT_TRUE(Tap(*Start()));
  ASSERT_TRUE(Await([] { return TryAgain(); }));
  // Here the same button leads back to the form, as he had started from there and not by automatic
  // login.
  ASSERT_TRUE(Tap(*TryAgain()));
  EXPECT_TRUE(Await([] { return Start(); }));
}

TEST_F(WayIn, WhoTriedADevelopersServerComesBackToHisOwn) {
  HotFix::TheSettings().automaticLogin = false;
  StartProgram();
  ASSERT_TRUE(Await([] { return Start(); }));
  EXPECT_FALSE(Button(PanelID::LoginPanel, "devBtn")) << "a player has none";
  Engine::ResetGlobals();
  TurnOn();

  HotFix::Settings& settings = HotFix::TheSettings();
  // Only one of the lettered servers is named, so the button for C has to be there and the one for
  // D must not.
  settings.Take("automaticLogin: false\ndeveloperServer: 127.0.0.8\ndeveloperServerC: 127.0.0.9");
  StartProgram();
  ASSERT_TRUE(Await([] { return Start() && Button(PanelID::LoginPanel, "devServerCBtn"); }));
  EXPECT_FALSE(Button(PanelID::LoginPanel, "devServerDBtn")) << "which has no name";
  ASSERT_TRUE(Tap(*Button(PanelID::LoginPanel, "devServerCBtn")));
  EXPECT_EQ(TheServerConfig().SERVER_IP, "127.0.0.9");
  // Choosing from the ordinary list has to replace the developer's address that was set by the tap
  // before.
  ASSERT_TRUE(Tap(*Part(PanelID::LoginPanel, "gridParent")->Children().front()));
  ASSERT_TRUE(Tap(*Start()));
  EXPECT_EQ(TheServerConfig().SERVER_IP + ":" + Engine::ToText(TheServerConfig().SERVER_PORT),
            settings.gameServer);
}

TEST_F(WayIn, EachServerOfALongListCanBeChosen) {
  HotFix::TheSettings().automaticLogin = false;
  gateway.Answer<cspb::AuthReq>([](const cspb::AuthReq&) {
    cspb::AuthAck answer{.accessToken = "something", .accountID = 1};
    // All five have the same name, so a row is known by the name of its object, which the field
    // has to show once the row is tapped.
    for (int32_t id : {401, 402, 403, 404, 405})
      answer.servers.push_back(Schema::New(cspb::Server{.serverID = id, .name = "Harbour Watch"}));
    return answer;
  });
  StartProgram();
  ASSERT_TRUE(Await([] { return Start(); }));
  const Engine::Object& chosen = *Part(PanelID::LoginPanel, "serverInput");
  for (const Engine::Object* server : Part(PanelID::LoginPanel, "gridParent")->Children()) {
    EXPECT_GT(PlaceOf(*server).y, PlaceOf(chosen).y + 80) << "it covers the fields";
    ASSERT_TRUE(Tap(*server));
    EXPECT_EQ(chosen.Get<Engine::InputField>()->Value(), server->name);
  }
}

TEST_F(WayIn, ComesBackToTheServerOfHisIsland) {
  // In the first round he lands on 402 and is then moved to 401, both in the save and in what the
  // device remembers. The second round has to find him there, with his gold.
  for (int32_t server : {402, 401}) {  // where everybody lands, and where he has chosen to play
    StartProgram();
    ASSERT_TRUE(Await([] { return IsPlaying(); }));
    PlayerGameData& player = *SimulationDataCenter::Instance().playerGameData;
    EXPECT_EQ(player.serId, server);
    EXPECT_EQ(player.playerCacheData.gold, gold);
    player.MoveTo(401);
    PlayerDataUtils::RememberServer(401, player.uid);
    EndProgram();
  }
}

TEST_F(WayIn, WhoseServerHasClosedTakesHisIslandAlong) {
  StartProgram();
  ASSERT_TRUE(Await([] { return IsPlaying(); }));
  PlayerGameData& player = *SimulationDataCenter::Instance().playerGameData;
  // The save and the remembered server both name 77, so the next start has nothing that leads to a
  // server the gateway knows.
  player.MoveTo(77);  // which the gateway doesn't know any more
  PlayerDataUtils::RememberServer(77, player.uid);
  EndProgram();

  StartProgram();
  ASSERT_TRUE(Await([] { return TryAgain(); }));
  EXPECT_FALSE(IsPlaying()) << "no older copy comes in its place";
  ASSERT_TRUE(Tap(*TryAgain()));
  ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
  EXPECT_EQ(SimulationDataCenter::Instance().playerGameData->playerCacheData.gold, gold);
  EXPECT_TRUE(Await([this] { return HasReachedTheGateway(); }));
}

// His island is at the gateway alone: the game is installed anew, on the same phone.
class Reinstalled : public WayIn {
 protected:
  // Leaves an island with 1001 gold and level 3 at the gateway, and a device that knows only the
  // two texts that identify it. EndProgram would not do here, as it puts newer gold into the
  // device's save.
  void SetUp() override {
    StartProgram();
    ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
    SaveUtils::GMGold(++gold);
    SaveUtils::SaveCityLevel(3);
    SimulationDataCenter::Instance().SaveSer().TrySave(true);
    ASSERT_TRUE(Await([this] { return HasReachedTheGateway(); }));
    Engine::Preferences& stored = Engine::ThePreferences();
    // Read before everything is removed, and put back after it: without them the gateway could not
    // tell whose island to give.
    const std::string guid = stored.GetText("player_guid"), device = stored.GetText("player_android_id");
    SimulationDataCenter::Instance().playerGameData->Close();
    stored.RemoveAll();
    stored.SetText("player_guid", guid);
    stored.SetText("player_android_id", device);
    ASSERT_TRUE(stored.SaveNow());
    Engine::ResetGlobals();
    TurnOn();
  }
  static const PlayerCacheData& Save() {
    return SimulationDataCenter::Instance().playerGameData->playerCacheData;
  }

  Engine::LogCapture log;
};

TEST_F(Reinstalled, HisIslandComesByItselfOnceTheGatewayIsWell) {
  // An empty answer says that there is no save, though the gateway has one. The game must neither
  // believe it at once nor send a new island over the old one.
  gateway.Answer<cspb::SyncDataReq>([](const cspb::SyncDataReq&) { return cspb::SyncDataAck{}; });
  StartProgram();
  ASSERT_TRUE(Await([] { return TryAgain(); }));
  ASSERT_TRUE(Tap(*TryAgain()));
  ASSERT_TRUE(Await([] { return TryAgain(); })) << "twice the gateway has said that there is none";
  Mend();
  // Nobody taps anything after the mending, so the game must have gone on asking by itself behind
  // the question.
  ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
  EXPECT_FALSE(TryAgain()) << "the question goes when the island comes";
  EXPECT_EQ(Save().gold, gold);
  EXPECT_TRUE(HasReachedTheGateway()) << "and nothing has taken its place there";
}

TEST_F(Reinstalled, WhoBeginsAnewIsAskedWhenHisIslandComes) {
  bool saysNone = false;
  gateway.Answer<cspb::SyncDataReq>([&](const cspb::SyncDataReq&) -> IMessage {
    // The exchange gives the old value and turns it round, so the first request gets nullptr, the
    // second an empty save, the third nullptr again, and so on.
    if (std::exchange(saysNone, !saysNone)) return cspb::SyncDataAck{};
    return nullptr;
  });
  StartProgram();
  ASSERT_TRUE(Await([] { return OtherWays(); })) << "an empty island would frighten him";
  EXPECT_FALSE(IsPlaying());
  ASSERT_TRUE(Tap(*OtherWays()));  // he begins anew
  ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
  EXPECT_EQ(Save().cityLevel, 1);

  Mend();
  ASSERT_TRUE(Await([] { return TryAgain(); }));
  EXPECT_EQ(Save().cityLevel, 1) << "nothing changes before he has chosen";
  // The gateway must still hold the old gold, so the island that he has just begun was not sent
  // over it.
  EXPECT_TRUE(HasReachedTheGateway());
  Engine::Input().KeyDown("Escape");
  Engine::Loop().RunFrame();
  Engine::Input().KeyUp("Escape");
  EXPECT_FALSE(Await([] { return !TryAgain(); }, 2)) << "a key that closes things gives no island away";
  ASSERT_TRUE(Tap(*TryAgain()));  // he goes there
  ASSERT_TRUE(Engine::IsRestartWanted());
  // The test does by hand what a restart consists of: it tells the program to quit, resets the
  // globals and starts anew. Only then is the old island expected, with its gold and level 3.
  Engine::Loop().TellQuit();
  Engine::ResetGlobals();
  TurnOn();
  StartProgram();
  ASSERT_TRUE(Await([] { return SMapManager::Instance().isInited; }));
  EXPECT_EQ(Save().gold, gold);
  EXPECT_EQ(SMapManager::Instance().mainBuildingCtrl->curLevel, 3);
}

}  // namespace
}  // namespace HotFix_Project
