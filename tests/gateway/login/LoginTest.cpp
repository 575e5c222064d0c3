// The way into the game and back to it, over the real link: what happens in which order, and where each
// trouble ends.
#include <atomic>
#include <thread>

#include "Code/Framework/core/GameConfig.h"
#include "offline/save/PlayerGameData.h"
#include "tests/gateway/login/LoginWorld.h"

using namespace cspb;
using Logic::LoginMgr;

// Adds nothing to LoginWorld, which brings the gateway, the accounts and the notes. It names the
// tests and serves TroubledLogin as a base.
class Login : public LoginWorld {};

// What an undisturbed login notes, in order. Names in Ack are answers of the gateway, and the
// others are steps of the game between them. New and returning players take the same way, so one
// list serves both.
const std::vector<std::string> wayIn{"GatewayLogin!",   "AuthAck",       "AuthLogin!",  "LoginAck",
                                     "CharacterLogin!", "LoginSucceed!", "HeartBeatAck"};

TEST_F(Login, MakesACharacterFindsItAgainAndFindsItFromAnotherDevice) {
  StartAndPlay();
  // The heartbeat's answer is the last entry of the list and may come after play has begun, so
  // comparing without this wait could find the list incomplete.
  ASSERT_TRUE(Await([&] { return std::ranges::count(notes, "HeartBeatAck") > 0; }));
  EXPECT_EQ(notes, wayIn);
  EXPECT_TRUE(LoginMgr::I().isFirstLogin);
  int64_t player = LoginMgr::I().loginData.playerid;
  std::string name = LoginMgr::I().loginData.username, account = Public::PlatformInfo::I().GetUDID();
  EXPECT_GT(player, 0);
  EXPECT_TRUE(name.starts_with("monkey_"));

  // Cleared before the restart, so that the second login is compared on its own.
  notes.clear();
  Restart();
  StartAndPlay();
  ASSERT_TRUE(Await([&] { return std::ranges::count(notes, "HeartBeatAck") > 0; }));
  EXPECT_EQ(notes, wayIn);
  EXPECT_FALSE(LoginMgr::I().isFirstLogin);
  EXPECT_EQ(LoginMgr::I().loginData.playerid, player);
  EXPECT_EQ(LoginMgr::I().loginData.username, name);
  EXPECT_EQ(Public::PlatformInfo::I().GetUDID(), account);

  // It knows the account's name and nothing else.
  Restart();
  // This makes it another device: nothing remembered is left, and only the account's name is given
  // back, so the player has to be found on the server's side.
  Engine::ThePreferences().RemoveAll();
  Public::PlatformInfo::I().SetUDIDIinternal(account);
  Start();
  ASSERT_TRUE(AwaitStage("GSGamePlay"));
  EXPECT_FALSE(LoginMgr::I().isFirstLogin);
  EXPECT_EQ(LoginMgr::I().loginData.playerid, player);
}

TEST_F(Login, FindsEverybodyWhoPlayedWithServersBesideItsOwn) {
  StartAndPlay();
  int64_t player = LoginMgr::I().loginData.playerid;
  std::string account = Public::PlatformInfo::I().GetUDID();
  StandIns::Gateway otherGateway(folder.path);
  StandIns::Accounts otherAccounts(otherGateway, folder / "accounts.json");
  StandIns::Platform otherPlatform(folder.path, "127.0.0.1:" + std::to_string(otherGateway.Port()));
  // The stored preferences are wiped before the new id is set, so nothing remembered of the former
  // user is mixed into the login of the next.
  auto turnOnAs = [&](const std::string& user) {
    Restart();
    Engine::ThePreferences().RemoveAll();
    Public::PlatformInfo::I().SetUDIDIinternal(user);
  };

  turnOnAs("somebody else");
  // The settings lead to the second platform, which names the second gateway. They have to be
  // applied before the start, when the login looks for its way.
  HotFix::TheSettings().Take(otherPlatform.Settings());
  HotFix::TheSettings().Apply();
  StartAndPlay();
  EXPECT_NE(LoginMgr::I().loginData.playerid, player);

  for (const std::string& user : {account, std::string("somebody else")}) {
    turnOnAs(user);
    StartAndPlay();
    EXPECT_FALSE(LoginMgr::I().isFirstLogin) << user;
    // One comparison covers both users: the first must get the old player, and the other must not.
    EXPECT_EQ(LoginMgr::I().loginData.playerid == player, user == account);
  }
}

// Troubles on the way in

struct Trouble {
  const char* name;
  // Applied to the gateway before the game starts, to bring the trouble about.
  std::function<void(StandIns::Gateway&)> cause;
  // The stage at which the login stands still, followed by the text that the player gets to see
  // there.
  const char* stage;
  const char* text;
};
// GoogleTest finds this by the type of its argument and uses it to print the parameter; without it
// a failure would show the bytes of the struct.
void PrintTo(const Trouble& trouble, std::ostream* out) { *out << trouble.name; }

// Makes a function that fixes the gateway's answer to one kind of request. An empty IMessage
// leaves the request without a reply. The answer is captured by value twice, because both lambdas
// run after this function has returned.
template <class Request>
std::function<void(StandIns::Gateway&)> Answer(IMessage answer) {
  return [answer](StandIns::Gateway& gateway) {
    gateway.Answer<Request>([answer](const Request&) { return answer; });
  };
}
// The request arrives, but the link is cut instead of an answer. Unlike Answer this is itself the
// cause and does not return one, so the table below names it without calling it.
template <class Request>
void HangUp(StandIns::Gateway& gateway) {
  gateway.Answer<Request>([](StandIns::Gateway::Client& client, const Request&) -> IMessage {
    client.wire->Cut();
    return nullptr;
  });
}

// A link that is refused, cut or silent shows the same text whatever the stage, so only the stage
// tells these rows apart. An answer that refuses has a text of its own, and so has an AuthAck that
// brings a token but no server.
const Trouble troubles[] = {
    {"the gateway refuses every link", [](auto& gateway) { gateway.SetFaults({.cutAfter = 0}); }, "GSGateway",
     "登录网关失败 继续登录网关"},
    {"the link is cut before the account is confirmed", HangUp<AuthReq>, "GSAuth",
     "登录网关失败 继续登录网关"},
    {"the account is never confirmed", Answer<AuthReq>(IMessage()), "GSAuth", "登录网关失败 继续登录网关"},
    {"the account is refused", Answer<AuthReq>(AuthAck{.errCode = ErrCode::ErrCodePfAuthFailed}), "GSAuth",
     "平台认证失败，点击重新认证"},
    {"no server takes the player", Answer<AuthReq>(AuthAck{.accessToken = "t"}), "GSAutoLogin",
     "无法登录服务器,点击重试"},
    {"the link is cut before the character is in", HangUp<CharacterCreateReq>, "GSAutoLogin",
     "登录网关失败 继续登录网关"},
    {"the character never comes", Answer<CharacterCreateReq>(IMessage()), "GSAutoLogin",
     "登录网关失败 继续登录网关"},
    {"the token is wrong", Answer<CharacterCreateReq>(LoginAck{.errCode = ErrCode::ErrCodePfLoginFail}),
     "GSAutoLogin", "角色登录失败，点击重新登录"},
};

class TroubledLogin : public Login, public testing::WithParamInterface<Trouble> {};

TEST_P(TroubledLogin, SaysWhyAndGoesOnWhenItIsTriedAgain) {
  Engine::LogCapture log;
  GetParam().cause(gateway);
  Start();
  // Within the fixture this name means the inherited function that returns the shown text and not
  // the struct above.
  ASSERT_TRUE(Await([] { return !Trouble().empty(); }));
  EXPECT_EQ(Trouble(), GetParam().text);
  EXPECT_EQ(Stage(), GetParam().stage);

  // Takes back both kinds of causes, whichever the row used: the faults of the link here, and the
  // replaced answers with the next call. Only then can the new attempt get through.
  gateway.SetFaults({});
  accounts.Answer(gateway);
  GSStateUtil::TryAgain();
  EXPECT_TRUE(AwaitStage("GSGamePlay"));
  EXPECT_EQ(Trouble(), "");
}
INSTANTIATE_TEST_SUITE_P(Reasons, TroubledLogin, testing::ValuesIn(troubles));

// The character was made, and the answer lost: there is no older island that he would have to wait for.
TEST_F(Login, KnowsANewAccountAlsoWhenItHadToAskTwice) {
  for (const bool isStartedAgain : {false, true}) {
    SCOPED_TRACE(isStartedAgain ? "the program was started again" : "he tried again");
    Engine::LogCapture log;
    // Without stored preferences each round begins with a new account, so the file again holds an
    // empty list of characters to be filled below.
    Engine::ThePreferences().RemoveAll();
    HangUp<CharacterCreateReq>(gateway);
    Start();
    ASSERT_TRUE(Await([] { return !Trouble().empty(); }));
    const std::string kept(Engine::AsText(*Engine::ReadFile(folder / "accounts.json")));
    // Writes the character into the file as if the server had made it just before the link was
    // cut. The game has not heard of it.
    const std::string made =
        Engine::Replace(kept, R"("characters": [])", R"("characters": [{"id": 7, "serverId": 401}])");
    // Replace changes nothing if the pattern is not found, so this stops the test when the file is
    // written differently, instead of letting it go on without the character.
    ASSERT_NE(made, kept);
    ASSERT_TRUE(Engine::ReplaceFile(folder / "accounts.json", made));
    accounts.Answer(gateway);
    if (isStartedAgain) {
      Restart();
      Start();
    } else {
      GSStateUtil::TryAgain();
    }
    ASSERT_TRUE(AwaitStage("GSGamePlay"));
    EXPECT_EQ(LoginMgr::I().loginData.playerid, 7);
    // The account already has a character on the server, yet it must count as new until its player
    // has been in the game once. The next start, after he has, finds false.
    EXPECT_TRUE(LoginMgr::I().isFirstLogin);
    Restart();
    StartAndPlay();
    EXPECT_FALSE(LoginMgr::I().isFirstLogin);
    Restart();
  }
}

TEST_F(Login, SaysThatItCannotEnterAnAccountOfAnotherKind) {
  Engine::LogCapture log;
  Engine::ThePreferences().SetText("CacheAccount",
                                   R"({"Account_List":[{"playerid":1,"logintype":"facebook","action":0}]})");
  Start();
  EXPECT_TRUE(Await([] { return !Trouble().empty(); }));
  // The trouble has to show without any confirmation of the account by the gateway.
  EXPECT_EQ(std::ranges::count(notes, "AuthAck"), 0);
}

TEST_F(Login, AsksOnceHoweverOftenItIsTriedAgain) {
  Answer<AuthReq>(IMessage())(gateway);
  Start();
  ASSERT_TRUE(Await([] { return !Trouble().empty(); }));
  accounts.Answer(gateway);
  // The second call comes before a frame has run. The silent first request left no AuthAck, so a
  // count of two would mean that both calls had asked.
  GSStateUtil::TryAgain();
  GSStateUtil::TryAgain();
  EXPECT_TRUE(AwaitStage("GSGamePlay"));
  EXPECT_EQ(std::ranges::count(notes, "AuthAck"), 1);
}

TEST_F(Login, TakesACharacterOfWhomTheGatewayTellsNothing) {
  // The answer holds an id and no more, so the character's record has to be completed with the
  // name that the login data already has.
  Answer<CharacterCreateReq>(LoginAck{.playerID = 7})(gateway);
  StartAndPlay();
  auto character = LoginMgr::I().GetLastCharacter();
  ASSERT_TRUE(character);
  EXPECT_EQ(character->playerid, 7);
  EXPECT_EQ(character->username, LoginMgr::I().loginData.username);
}

// A link that is lost in play

TEST_F(Login, PlaysOnWithoutItsLinkAndTakesItUpAgain) {
  for (bool isNeeded : {true, false}) {
    SCOPED_TRACE(isNeeded ? "at once, when somebody needs it" : "by itself");
    Engine::LogCapture log;
    // The second round goes on with the running game, whose link was taken up again at the end of
    // the first.
    if (isNeeded) StartAndPlay();
    gateway.CutAll();
    ASSERT_TRUE(AwaitStage("GSOfflinePlay"));
    // Three seconds are too short for the game to reconnect by itself, so in the first round it is
    // the event that brings the link back sooner.
    Pass(3);
    EXPECT_EQ(Stage(), "GSOfflinePlay");
    if (isNeeded) Common::EventMgr::FireEvent(TEventType::TryReconnect);
    EXPECT_TRUE(AwaitStage("GSGamePlay"));
    EXPECT_TRUE(Common::GameServer::IsConnected());
  }
}

TEST_F(Login, TakesALinkUpAgainThatEndedWithItsLastAnswer) {
  Engine::LogCapture log;
  // Atomic, because the handler may run on a thread of the gateway while the test reads it.
  std::atomic<bool> hasAnswered = false;
  gateway.Answer<CharacterCreateReq>([&](const CharacterCreateReq&) {
    hasAnswered = true;
    return LoginAck{.playerID = 7};
  });
  // The accounts know no player 7, so the login that follows the lost link needs a fixed answer
  // too, with the same id as the first.
  Answer<CharacterLoginReq>(LoginAck{.playerID = 7})(gateway);
  Start();
  ASSERT_TRUE(Await([&] { return hasAnswered.load(); }));
  constexpr std::chrono::milliseconds aLongFrame(100);
  // No frame runs during these two sleeps. The answer arrives in the first and the end of the link
  // in the second, so the next frame finds both at once.
  std::this_thread::sleep_for(aLongFrame);
  gateway.CutAll();
  std::this_thread::sleep_for(aLongFrame);
  EXPECT_TRUE(Await([] { return Stage() == "GSGamePlay" && Common::GameServer::IsConnected(); }));
}

TEST_F(Login, TakesItsLinkUpAgainAlsoWhenTheClockIsSetBackMeanwhile) {
  Engine::LogCapture log;
  StartAndPlay();
  // The link comes up, but the login over it stays unanswered, so the attempt hangs halfway when
  // the clock is changed.
  Answer<CharacterLoginReq>(IMessage())(gateway);
  gateway.CutAll();
  ASSERT_TRUE(AwaitStage("GSOfflinePlay"));
  Common::EventMgr::FireEvent(TEventType::TryReconnect);
  ASSERT_TRUE(Await([] { return Common::GameServer::IsConnected(); }));
  // The product is over 31 billion and needs 64 bits, hence the LL on its first factor.
  constexpr int64_t year = 365LL * 24 * 3600 * 1000;
  Engine::Time().UseManual(Engine::Time().UtcMilliseconds() - year);
  // The hanging request was lost, so a new attempt is needed. The wait that leads to it must end
  // although the clock now stands a year before its beginning.
  accounts.Answer(gateway);
  EXPECT_TRUE(AwaitStage("GSGamePlay"));
}

TEST_F(Login, TakesALinkForLostWhoseHeartbeatsNobodyAnswers) {
  Engine::LogCapture log;
  StartAndPlay();
  Answer<HeartBeatReq>(IMessage())(gateway);
  // The longest it may take: a whole cycle until the next heartbeat goes out, the full wait for
  // its answer, and one second in which the loss is noticed. The link must be given up once and
  // not again in each frame.
  Pass(GameTime::HEART_BEAT_CYCLE + GameTime::HEART_BEAT_LONGEST_WAITING_TIME + 1);
  EXPECT_EQ(std::ranges::count(notes, "GatewayDisconnect!"), 1);
  accounts.Answer(gateway);
  EXPECT_TRUE(AwaitStage("GSGamePlay"));
  EXPECT_TRUE(Common::GameServer::IsConnected());
}

TEST_F(Login, LivesWithAnyTimeThatServersTell) {
  StartAndPlay();
  // The limits of the type would overflow in a plain sum or difference with the local time, and -1
  // stands for times before the epoch. Neither clock may become negative through them.
  for (int64_t time : {INT64_MIN, int64_t{-1}, INT64_MAX}) {
    notes.clear();
    gateway.Push(HeartBeatAck{.clientTS = time, .serverTS = time});
    ASSERT_TRUE(Await([&] { return std::ranges::count(notes, "HeartBeatAck") > 0; }));
    EXPECT_GT(HotFix_Project::VQD::PlayerGameData::Now(), 0)
        << "an island that was played would count as new";
    HotFix_Project::TheGameConfig().TakeServerTime(time, time);
    EXPECT_GE(HotFix_Project::TheGameConfig().ServerTime(), 0);
  }
}

TEST_F(Login, TakesThreeRequestsForItsLinkAndThenTriesInItsOwnTime) {
  Engine::LogCapture log;
  StartAndPlay();
  gateway.SetFaults({.cutAfter = 0});
  gateway.CutAll();
  ASSERT_TRUE(AwaitStage("GSOfflinePlay"));
  auto failures = [&] { return std::ranges::count(notes, "ReconnectFail!"); };
  for (int32_t attempt = 1; attempt <= 3; attempt++) {
    Common::EventMgr::FireEvent(TEventType::TryReconnect);
    // Waits for the failure before the next request, so that three separate attempts are counted
    // and not one that was asked for three times.
    ASSERT_TRUE(Await([&] { return failures() == attempt; }));
  }
  // The gateway accepts links again before the fourth request, so if no link is tried now, the
  // reason is the number of requests and not the gateway.
  gateway.SetFaults({});
  // Counts the log lines that an attempt at a new link writes, because a request that is refused
  // beforehand leaves no trace at the gateway.
  auto attempts = [&] {
    return std::ranges::count_if(log.lines, [](const auto& line) {
      return line.text.find("On Connect gateway back!") != line.text.npos;
    });
  };
  const auto before = attempts();
  Common::EventMgr::FireEvent(TEventType::TryReconnect);
  Pass(1);
  EXPECT_EQ(attempts(), before) << "refused without a new link";
  EXPECT_TRUE(AwaitStage("GSGamePlay")) << "by itself";
}

TEST_F(Login, TakesNoLinkThatIsSomebodyElses) {
  Engine::LogCapture log;
  StartAndPlay();
  const int64_t player = LoginMgr::I().loginData.playerid;
  // The answer succeeds but names another player. It has to count as a failure, and the id in the
  // login data must stay as it was.
  Answer<CharacterLoginReq>(LoginAck{.playerID = player + 1})(gateway);
  gateway.CutAll();
  ASSERT_TRUE(AwaitStage("GSOfflinePlay"));
  Common::EventMgr::FireEvent(TEventType::TryReconnect);
  ASSERT_TRUE(Await([&] { return std::ranges::count(notes, "ReconnectFail!") > 0; }));
  accounts.Answer(gateway);
  ASSERT_TRUE(AwaitStage("GSGamePlay"));
  EXPECT_EQ(LoginMgr::I().loginData.playerid, player);
}

TEST_F(Login, AuthenticatesAgainAtAGatewayThatWasStartedAnew) {
  Engine::LogCapture log;
  StartAndPlay();
  StandIns::Accounts withoutTokens(gateway, folder / "accounts.json");
  notes.clear();
  gateway.CutAll();
  ASSERT_TRUE(AwaitStage("GSOfflinePlay"));
  Common::EventMgr::FireEvent(TEventType::TryReconnect);
  ASSERT_TRUE(AwaitStage("GSGamePlay"));
  std::erase(notes, "HeartBeatAck");  // the first one's may still be on its way
  // The first LoginAck refuses the old token. The AuthAck brings a new one, with which the second
  // LoginAck lets the player in.
  EXPECT_EQ(notes, (std::vector<std::string>{"GatewayDisconnect!", "LoginAck", "AuthAck", "LoginAck",
                                             "ReconnectSuccess!"}));
}

TEST_F(Login, AuthenticatesAgainWhenItsTokenHasExpiredMeanwhile) {
  Engine::LogCapture log;
  StartAndPlay();
  ASSERT_TRUE(Await([&] { return std::ranges::count(notes, "HeartBeatAck") > 0; }));
  for (int64_t expiry : {int64_t(1), INT64_MAX}) {
    gateway.CutAll();
    ASSERT_TRUE(AwaitStage("GSOfflinePlay"));
    // Changes the answer that the client holds, before the reconnect reads it. A time of 1 is long
    // past and asks for a new AuthAck; the largest number is still to come, so the old token is
    // used and no AuthAck may be noted.
    LoginMgr::I().NowAuthAck()->expireTs = expiry;
    notes.clear();
    Common::EventMgr::FireEvent(TEventType::TryReconnect);
    ASSERT_TRUE(AwaitStage("GSGamePlay"));
    std::erase(notes, "HeartBeatAck");
    EXPECT_EQ(std::ranges::count(notes, "AuthAck"), expiry == 1 ? 1 : 0) << expiry;
  }
}
