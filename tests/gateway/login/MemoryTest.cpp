// What the client keeps of its logins: characters from run to run, the server's clock, the device's login id.
#include "engine/base/Json.h"
#include "features/login/AccountHistory.h"
#include "gateway/messages/CspbTypes.h"
#include "net/PType.h"
#include "net/gateway/NetMsgMgr.h"
#include "schema/CodedOutputStream.h"
#include "tests/gateway/login/LoginWorld.h"

using namespace cspb;
using Logic::CharacterAction, Logic::CharacterData, Logic::LoginMgr;

class Memory : public LoginWorld {
 protected:
  // Each player gets a character on server 401, and that one server is listed too, so the answer
  // is consistent in itself.
  static AuthAck Account(const std::vector<int64_t>& players) {
    AuthAck account;
    for (int64_t player : players)
      account.characters.push_back(Schema::New(Character{
          .serverID = 401,
          .playerID = player,
          .meta = Schema::New(CharacterMeta{.name = "Player " + Engine::ToText(player), .cityLvl = 3})}));
    account.servers.push_back(Schema::New(Server{.serverID = 401, .name = "Harbour"}));
    return account;
  }
  // The text has to be in the preferences before Init runs, as the tests expect the list to come
  // from there.
  static void Remember(const std::string& stored) {
    Engine::ThePreferences().SetText("CacheAccount", stored);
    LoginMgr::I().Init();
  }
  static std::vector<int64_t> Known() {
    std::vector<int64_t> players;
    for (const auto& character : LoginMgr::I().GetCacheAccounts()) players.push_back(character->playerid);
    return players;
  }
};

// Action 0 marks an entry that may go when the account lacks it, as with player 9. Entries with
// action 1 or 2 stay and move to the front: with 2 stored and {1, 2, 3} from the gateway, the
// result is {2, 1, 3}.
struct Merge {
  const char* stored;            // {player: action}
  std::vector<int64_t> account;  // the gateway's
  std::vector<int64_t> known;    // then
};
TEST_F(Memory, TakesOverWhatTheAccountHasAndKeepsWhatIsStillToBeDone) {
  const Merge merges[] = {
      {"", {1, 2}, {1, 2}},
      {R"({"Account_List":[{"playerid":9,"action":0}]})", {1}, {1}},
      {R"({"Account_List":[{"playerid":2,"action":1}]})", {1, 2, 3}, {2, 1, 3}},
      {R"({"Account_List":[{"playerid":2,"action":2},{"playerid":5,"action":0}]})", {1, 2}, {2, 1}},
      {"{no list", {1}, {1}},
      {R"({"Account_List":[null]})", {}, {}},
  };
  Engine::LogCapture log;
  for (const Merge& merge : merges) {
    SCOPED_TRACE(merge.stored);
    // Without this, characters from the row before would mix with those of the next.
    LoginMgr::I().ClearCacheAccounts();
    Remember(merge.stored);
    LoginMgr::I().SetAuthData(Schema::New(Account(merge.account)));
    EXPECT_EQ(Known(), merge.known);
  }
}

TEST_F(Memory, KnowsHowToEnterAgainWhateverTheGatewayCallsTheAccount) {
  for (const char* name : {"anonymous", "", "Anonymous", "guest"}) {
    AuthAck account = Account({1});
    account.type = name;
    LoginMgr::I().SetAuthData(Schema::New(std::move(account)));
    EXPECT_EQ(LoginMgr::I().GetLastCharacter()->logintype, Logic::LoginAuthType::Anonymous) << name;
  }
}

TEST_F(Memory, KeepsTheLatestCharacterFirstAndInTheFormOfEarlierVersions) {
  Remember(
      R"({"Account_List":[{"username":"Old","playerid":1,"serverid":401,"lastlogintime":5,"action":0}]})");
  Engine::Time().Advance(100);
  auto played = Schema::New(CharacterData{.username = "New", .serverid = 402, .playerid = 2});
  LoginMgr::I().SaveCacheCharacter(played);
  EXPECT_EQ(Known(), (std::vector<int64_t>{2, 1}));
  Engine::Json stored = Engine::Json::Parse(Stored("CacheAccount"));
  // The stored form is checked member by member: username comes first, and the action is written
  // as a number, not as a name.
  const Engine::Json& first = stored["Account_List"][0];
  EXPECT_EQ(first.Members()[0].name, "username");
  EXPECT_EQ(first["username"].AsText(), "New");
  EXPECT_EQ(first["action"].GetKind(), Engine::Json::Kind::Number);
  // Same server and player under another username: the entry is replaced, so two remain and not
  // three.
  LoginMgr::I().SaveCacheCharacter(
      Schema::New(CharacterData{.username = "Newer", .serverid = 402, .playerid = 2}));
  EXPECT_EQ(Known(), (std::vector<int64_t>{2, 1})) << "one entry for a player on a server";
}

TEST_F(Memory, EstimatesTheWayOfMessagesWithoutThoseThatTookTooLong) {
  struct Case {
    std::vector<int64_t> ways;
    double delay;
  };
  // With two samples 40 is expected, not the mean of 30. With three, 100 drops out and (10 + 12) /
  // 2 = 11 remains; with four, 30 drops out and (4 + 6 + 8) / 3 = 6.
  const Case cases[] = {{{40, 20}, 40}, {{10, 12, 100}, 11}, {{4, 6, 8, 30}, 6}};
  Common::EventMgr::Initialize();
  Common::MessageMgr::Init();
  CspbTypes_struct::Initlize();
  for (const Case& one : cases) {
    // Starts the estimate afresh, or the samples of the case before would count here.
    GameTime::Init();
    for (int64_t way : one.ways) {
      // The client's stamp lies two ways back, there and back again, so a way of 40 looks like a
      // round trip of 80 ms.
      HeartBeatAck answer{.clientTS = Engine::Time().UtcMilliseconds() - 2 * way, .serverTS = 1'000'000};
      CodedOutputStream writer;
      IMessage(answer).Encode(writer);
      QVW::NetMsgMgr::AddMsg(QVW::NetMsgData::FromByte(
          QVW::NetMsgData::MakeByte(PType::MsgName2ID("HeartBeatAck"), writer.Bytes())));
      // Delivers the message at once, before real time can lengthen the measured way.
      QVW::NetMsgMgr::FixedUpdate();
    }
    EXPECT_EQ(GameTime::Delay(), one.delay);
    Engine::Time().Advance(2);
    // The server's stamp, plus the way, plus the two seconds just passed: 1,002,040 in the first
    // case.
    EXPECT_NEAR(static_cast<double>(GameTime::Time()), 1'002'000 + one.delay, 2);
  }
}

TEST_F(Memory, NamesTheDevicesAccountOnceARun) {
  auto& preferences = Engine::ThePreferences();
  preferences.SetText("player_android_id", "a1");
  preferences.SetText("player_guid", "b2");
  auto& platform = Public::PlatformInfo::I();
  EXPECT_EQ(platform.GetUDID(), "a1$b2@0077");
  preferences.SetText("player_adid", "c3");
  // An id once built is kept, so the new preference shows only after CreatNewUDID, which then uses
  // c3 in place of b2 and adds the suffix before the tail.
  EXPECT_EQ(platform.GetUDID(), "a1$b2@0077");
  platform.CreatNewUDID("-2");
  EXPECT_EQ(platform.GetUDID(), "a1@c3-2@0077");
  platform.SetUDIDIinternal("mine@0077");
  EXPECT_EQ(platform.GetUDID(), "mine@0077");
}

TEST_F(Memory, TakesATokenForGoodToTheMillisecond) {
  AuthAck account = Account({1});
  account.expireTs = GameTime::Time() / 1000 + 1;
  constexpr double moment = 0.01;
  // Expiry is in whole seconds, the clock in milliseconds. At 5,300 ms the token ends at second 6,
  // which leaves 0.7 s; the test looks 10 ms before and 10 ms after that.
  const double left = static_cast<double>(account.expireTs * 1000 - GameTime::Time()) / 1000;
  LoginMgr::I().SetAuthData(Schema::New(std::move(account)));
  Engine::Time().Advance(left - moment);
  EXPECT_FALSE(LoginMgr::I().IsAccessTokenExpired());
  Engine::Time().Advance(2 * moment);
  EXPECT_TRUE(LoginMgr::I().IsAccessTokenExpired());
}

TEST(Accounts, ThatWereEnteredStandInTheOrderOfTheirLastTime) {
  HotFix_Project::AccountHistory history;
  // Choosing c again moves it to the front instead of adding it twice. Latest names five, so a is
  // missing there although the history still holds six.
  for (const char* account : {"a", "b", "c", "d", "e", "f", "c"}) history.Choose(account);
  EXPECT_EQ(history.Latest(), "c,f,e,d,b");
  EXPECT_EQ(history.accounts.size(), 6u);
}

TEST_F(Memory, RenewsItsTokenWhenThatExpires) {
  // Set before the login, since the token handed out there must already be the short one.
  accounts.tokenSeconds = 20;
  StartAndPlay();
  // The wait is reckoned by the server's clock, so a heartbeat has to be answered before it is
  // read.
  ASSERT_TRUE(Await([&] { return std::ranges::count(notes, "HeartBeatAck") > 0; }));
  std::string token = Public::PlatformInfo::I().accessToken;
  float wait = Public::PlatformInfo::I().updateTokenInterval;
  EXPECT_NEAR(wait, 20, 3) << "by the server's clock";
  Pass(wait + 1);
  EXPECT_TRUE(Await([&] { return Public::PlatformInfo::I().accessToken != token; }));
}
