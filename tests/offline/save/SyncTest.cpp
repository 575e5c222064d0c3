// The save's twin at the gateway, whatever becomes of the answers.
#include <set>

#include "offline/save/PlayerDataUtils.h"
#include "tests/config/Texts.h"
#include "tests/offline/save/Twin.h"

namespace HotFix_Project::VQD {
namespace {

// A save in the gateway's own field names, with awkward spots on purpose: two blocks share
// gridIndex 9, the soldier list ends in null, and adPlayCount is 99. Several tests lean on its
// gold of 4321, which differs from the 1000 of an untouched record, so the gold alone tells which
// island is being played.
const std::string otherSave =
    R"({"offlineTime":5000,"syncTime":0,"ap":90,"coin":4321,"material":6,"blocks":[{"metaID":13,"gridIndex":9,)"
    R"("occupiedTime":7},{"metaID":14,"gridIndex":9,"occupiedTime":8}],"soldiers":[{"metaID":102,"gridIndex":9,)"
    R"("hp":50},null],"level":3,"exp":12,"boxs":[{"reward":40,"gridIndex":8}],"fogBlocks":[{"ID":45,"unlockID":1},)"
    R"({"ID":46,"unlockID":2},{"ID":55,"unlockID":3},{"ID":56,"unlockID":4}],)"
    R"("barracksLevel":2,"resources":[{"metaID":5,"gridIndex":7,"occupiedTime":1,"cumulativeTime":33}],)"
    R"("adPlayCount":99,"check":null})";

// Follows one save through both conversions, from the gateway's form to the stored text and back.
// Of the two blocks at grid 9 the later one remains (metaId 14, occupiedTime 8), the null soldier
// is dropped, barracksLevel 2 becomes cityLevel 2, and the 99 videos become 5. The ap of 90 isn't
// taken over as it stands: the stored energy is 30.
TEST_F(Sync, ReadsTheSaveOfAPlayerWhoIsNewToTheDevice) {
  Connect();
  Service().LogIn(false, onAnswer);
  cspb::SyncDataReq request = NextRequest();
  EXPECT_TRUE(request.isRead);
  EXPECT_EQ(request.data, "");
  Answer(otherSave);
  EXPECT_EQ(answered, 1);
  EXPECT_EQ(SaveUtils::ShownGold(), 4321);
  EXPECT_EQ(
      Stored(),
      R"({"adPlayCount":5,"cityLevel":2,"playerLevel":3,"officleLastTime":5000,"playerExp":12,"energy":30,)"
      R"("gold":4321,"material_1":6,"shipDialogueList":[],"soldierList":{"9":{"metaId":102,"hp":50,)"
      R"("landIndex":9}},"landList":{"9":{"metaId":14,"landIndex":9,"occupiedTime":8}},"resList":{"7":)"
      R"({"metaId":5,"landIndex":7,"occupiedTime":1,"cumulativeTime":33}},"chestList":{"8":{"reward":40,)"
      R"("landIndex":8}},"guideLandList":[],"unlockFogBlock":{"45":1,"46":2,"55":3,"56":4},"villageTapCount":0,)"
      R"("caveTapCount":0,"goldMineTapCount":0,"check":{}})");

  // What goes back is what came.
  Json sent = Json::Parse(NextRequest().data), received = Json::Parse(otherSave);
  // Only the first soldier is compared, since the null after it isn't kept. Blocks and adPlayCount
  // are missing from the list below for the same reason: the double land and the 99 don't survive
  // the reading, so what is sent differs there.
  EXPECT_EQ(sent["soldiers"][0], received["soldiers"][0]);
  for (const char* same : {"coin", "material", "level", "exp", "boxs", "fogBlocks", "resources"})
    EXPECT_EQ(sent[same].Write(), received[same].Write()) << same;
}

// An answer to an upload may correct the gold, here to 4321, but only while the player has done
// nothing that counts since the upload was sent. A purchase or a new chest makes the correction
// stale. Gathering and energy change without making it so, and the device's own values of these
// two stay in any case.
TEST_F(Sync, AnswersToUploadsNeverTakeBackWhatThePlayerDid) {
  Play();
  struct Case {
    const char* name;
    std::function<void()> meanwhile;
    bool isTaken;
  };
  const Case cases[] = {
      {"nothing", [] {}, true},
      {"a purchase", [] { SaveUtils::Train(nullptr, 80); }, false},
      {"a chest", [] { Data().AddChest(77, 5); }, false},
      {"gathering goes on", [] { Data().UpdateResPointTime(7, 99, true); }, true},
      {"energy is the device's own", [] { SaveUtils::SaveActionPoint(3); }, true},
  };
  // All cases run on one island, one after the other, so gold, the resource point and energy are
  // set anew each time. Otherwise the 4321 taken in one case would already be there in the next
  // and prove nothing.
  for (const Case& change : cases) {
    SCOPED_TRACE(change.name);
    SaveUtils::GMGold(500);
    Data().AddResPoint(7, 5, true);
    Record().energy = 11;
    Json corrected = Upload();
    corrected.Set("coin", 4321);
    corrected.Set("offlineTime", 77);  // it has a clock of its own
    change.meanwhile();
    // Read after the meantime's deed and before the answer, so these are the values that the
    // answer must leave alone. In the purchase case that is the gold left after paying, not the
    // 500 from before.
    const int64_t gold = SaveUtils::ShownGold();
    const int32_t energy = Record().energy;
    const int64_t gathered = Data().GetResPointTime(7);
    Answer(corrected.Write());
    EXPECT_EQ(Record().gold, change.isTaken ? 4321 : gold);
    EXPECT_EQ(SaveUtils::ShownGold(), Record().gold);
    EXPECT_EQ(Record().energy, energy);
    EXPECT_EQ(Data().GetResPointTime(7), gathered);
  }
  // Here the count of videos is the only difference between what was sent and what comes back. It
  // must be noticed by itself, without a change of gold to draw attention to the answer.
  Json corrected = Upload();
  corrected.Set("adPlayCount", 4);
  Answer(corrected.Write());
  EXPECT_EQ(Record().adPlayCount, 4) << "the videos alone";
}

// The login has sent yesterday's count, and the island stands before the gateway has answered.
TEST_F(Sync, ALateAnswerBringsNoVideosOfYesterdayBack) {
  Play();
  Data().SaveAdPlayCount(3);
  const std::string yesterday = Upload().Write();
  Data().SaveAdPlayCount(0);
  Answer(yesterday);
  EXPECT_EQ(Record().adPlayCount, 0);
  Upload();
  Answer(yesterday);  // to what was asked in between
  EXPECT_EQ(Record().adPlayCount, 0);
}

// The player of 36 lands, and what a gateway may make of him.
TEST_F(Sync, AWrongAnswerCostsThePlayerNothing) {
  for (int32_t land = 0; land < 36; land++)
    Record().landList.Set(Engine::ToText(land), Schema::New(LandCacheData{.landIndex = land}));
  Record().cityLevel = 3;
  // Brings the record to the device's store. LogIn returns true only if it finds a usable save
  // there, and the assertion in the loop depends on that.
  Data().SaveOfficleLastTime();
  Connect();
  // Its offlineTime lies far in the future, so a rule that simply took the later copy would
  // replace 36 lands with none.
  const std::string empty =
      R"({"offlineTime":9999999999999,"ap":1,"coin":0,"blocks":[],"soldiers":[],"boxs":[],"fogBlocks":[{"ID":45}],)"
      R"("barracksLevel":1,"resources":[]})";
  const std::string answers[] = {"", "{", "null", "7", R"({"barracksLevel":1})", empty, otherSave};
  for (bool isRead : {true, false}) {
    for (const std::string& answer : answers) {
      SCOPED_TRACE((isRead ? "read: " : "upload: ") + answer);
      ASSERT_TRUE(LogIn()) << "a player who is known here";
      Engine::LogCapture log;
      answered = 0;
      twin = "";
      // With true the login is that of a new account: the callback runs at once, without waiting
      // for the gateway. So answered must be 1 in both rounds, and in the upload round the answer
      // that follows must not call it a second time.
      Service().LogIn(!isRead, onAnswer);
      EXPECT_TRUE(isRead ? NextRequest().isRead : !NextUpload().empty());
      Answer(answer);
      EXPECT_EQ(answered, 1) << "whoever waits goes on in any case";
      EXPECT_EQ(Record().landList.Count(), 36u);
      EXPECT_EQ(Record().gold, 1000);
      EXPECT_EQ(Requests(), 0u) << "what may be another island of his stays there until he has chosen";
    }
  }
}

// Leaves one fog block, ID 45, of the four in otherSave. On a device without an island of his own
// there is nothing to lose, so a different set of clouds is no reason to ask or to refuse.
TEST_F(Sync, WhoIsNewToTheDeviceGetsHisIslandAlsoWhereOneBeginsUnderOtherClouds) {
  Connect();
  Service().LogIn(false, onAnswer);
  Json copy = Json::Parse(otherSave);
  copy.Set("fogBlocks", Json::Array({copy["fogBlocks"][0]}));
  Answer(copy.Write());
  EXPECT_EQ(Record().gold, 4321);
}

// The local save exists but nothing was done on it, so the gateway's copy replaces it without a
// question. The replaced one, with its 1000 gold, must then be found under the save's key with
// "_kept" added.
TEST_F(Sync, WhatWasPlayedOnElsewhereIsPlayedAndTheOldCopyKept) {
  Connect();
  Service().LogIn(false, onAnswer);
  Data().SaveOfficleLastTime();
  ASSERT_TRUE(LogIn());
  Service().LogIn(false, onAnswer);
  // There were two logins and so two reads are waiting. Both are taken off before the one answer
  // comes.
  for (int32_t i = 0; i < 2; i++) NextRequest();
  Answer(otherSave);
  EXPECT_EQ(Record().gold, 4321);
  EXPECT_EQ(Json::Parse(Engine::ThePreferences().GetText(std::string(key) + "_kept"))["gold"].AsInt(), 1000);
}

// Whatever the gateway says while it is not well, and for how long: his old island may lie there.
TEST_F(Sync, WhoIsNewToTheDeviceBeginsByHisOwnTouchAndReplacesNoTwinThatNobodyHasSeen) {
  Connect();
  Engine::LogCapture log;
  MapDebugUtils::SimulationLogin(1, "42", false);
  // Mixes two kinds of useless answer: rounds 0, 8, 16 and so on get broken JSON, the others an
  // empty text.
  auto hearNone = [&](int32_t times) {
    for (int32_t i = 0; i < times; i++) {
      Service().SaveToServer(true, nullptr, false);
      NextRequest();
      Answer(i % 8 ? "" : "{");
    }
  };
  hearNone(2 * SaveServices::enoughDenials);  // he sleeps on it
  EXPECT_FALSE(SimulationDataCenter::Instance().isPlaying);
  ASSERT_TRUE(question);
  question->onClose();
  EXPECT_TRUE(SimulationDataCenter::Instance().isPlaying);
  while (Requests() > 0) NextRequest();
  // Half as many denials as would be enough, counted from his touch. With those from before it
  // there have been two and a half times enoughDenials, and still the next request must be a read,
  // so the earlier ones don't add up with these.
  hearNone(SaveServices::enoughDenials / 2);
  Service().TrySave(true);
  // The loop's first part clears the old question, so that the last expectation can only be met by
  // a new one. Each request still waiting must be a read, as an upload would replace a copy that
  // nobody has looked at.
  for (question = nullptr; Requests() > 0;) EXPECT_TRUE(NextRequest().isRead);
  Answer(otherSave);
  EXPECT_TRUE(question) << "there it is, and he chooses";
}

// Being a new account lets the player in at once, but it is no proof that the gateway has nothing.
// The first save therefore asks what is there, and the island that it finds holds back the upload
// until he has chosen.
TEST_F(Sync, ANewAccountsFirstUploadReplacesNothingEither) {
  Connect();
  Service().LogIn(true, onAnswer);
  EXPECT_EQ(answered, 1);
  SimulationDataCenter::Instance().isPlaying = true;
  Service().TrySave(true);
  EXPECT_TRUE(NextRequest().isRead);
  // Takes away the clouds that this island shares with otherSave, so that the two can't pass for
  // the same island at different times.
  Record().unlockFogBlock.Clear();
  Answer(otherSave);
  EXPECT_TRUE(question);
  EXPECT_EQ(Requests(), 0u);
}

// Conquer takes the total of lands, not the number to add, so the copies made here have 39, 45 and
// 46. The device goes back to 39 while the gateway has 45. It must read before it writes, ask, and
// send nothing while the question stands. After he has gone over, the copy with 46 is a
// continuation of what he plays and is taken unasked.
TEST_F(Sync, ADeviceThatWasLeftOpenNeverReplacesWhatAnotherOneHasWon) {
  Play();
  Conquer(39);
  const std::string before = Upload().Write();
  Answer(before);
  Conquer(45);
  const std::string further = ToSyncRecord(Record(), false);  // played on elsewhere
  Conquer(46);
  const std::string evenFurther = ToSyncRecord(Record(), false);
  // Puts the device back to the copy that the gateway has confirmed. From here on it has no deeds
  // of its own, and the two further copies count as played elsewhere.
  Record() = FromSyncRecord(before, Record());
  Service().TrySave(true);
  EXPECT_TRUE(NextRequest().isRead);
  Answer(further);
  ASSERT_TRUE(question);
  Service().Save();
  EXPECT_EQ(Requests(), 0u);
  // The exchange empties the fixture's question before the button is pressed, so a later check
  // sees only a question raised after this one. It also keeps the dialog alive while its callback
  // runs. The other tests use it in the same way.
  std::exchange(question, nullptr)->onOk();
  EXPECT_TRUE(Engine::IsRestartWanted());
  SimulationDataCenter::Instance().isPlaying = false;
  LogIn();
  EXPECT_EQ(Record().landList.Count(), 45u);
  Service().LogIn(false, nullptr);
  NextRequest();
  Answer(evenFurther);  // the question had stood there for a while
  EXPECT_EQ(Record().landList.Count(), 46u);
  Service().SyncDataTimer();
  for (int32_t i = 0; i < 2; i++) Pass(SaveServices::syncDataTime);
  EXPECT_FALSE(question) << "nothing was done on the island that he has left";
}

// Both islands have one land, and 5,580 and 5,603 gold would look alike if rounded to thousands.
// The words must therefore give the full amount, with the gateway's island at {0} and the one on
// the device at {1}.
TEST_F(Sync, TwoIslandsThatHaveNearlyTheSameAreToldApart) {
  ContentFolder folder;
  UseTexts(folder, {{"islandInWords", "{1} lands, {3} gold"}, {"otherIsland", "{0}; {1}"}});
  Play();
  Conquer(1);
  SaveUtils::GMGold(5603);
  PlayerCacheData other = FromSyncRecord(ToSyncRecord(Record(), false), {});
  // One tick on one land is enough to make it another island. Without it the copies would differ
  // in gold alone.
  other.landList.Get("0")->occupiedTime++;
  other.gold = 5580;
  Service().TrySave(true);
  NextRequest();
  Answer(ToSyncRecord(other, false));
  ASSERT_TRUE(question);
  EXPECT_EQ(question->content, "1 lands, 5,580 gold; 1 lands, 5,603 gold");
}

// The same without a new land: he has trained soldiers there, or lost some.
TEST_F(Sync, ADeviceThatWasLeftOpenAsksAndWhatItHasItselfDecidesTheNextDay) {
  struct Case {
    const char* name;
    int64_t hpThere;
    bool hasNews;
    int64_t hpNextDay;
  };
  const Case cases[] = {{"trained there", 90, false, 90},
                        {"lost there", 10, false, 10},
                        {"trained there, and played here", 90, true, 50},
                        {"lost there, and played here", 10, true, 50}};
  for (const Case& played : cases) {
    SCOPED_TRACE(played.name);
    Engine::ThePreferences().RemoveAll();
    LogIn();
    Data().SaveOfficleLastTime();
    ASSERT_TRUE(LogIn());
    if (!Common::GameServer::IsConnected()) Connect();
    Service().LogIn(true, nullptr);
    SimulationDataCenter::Instance().isPlaying = true;
    Conquer(3);
    Data().AddSoldier({.metaId = 102, .hp = 50, .landIndex = 1});
    Data().AddResPoint(7, 5, true);
    // Empties the gateway's side, so that the upload of this case finds no copy from the case
    // before.
    twin = "";
    Upload();
    Answer(twin);

    PlayerCacheData elsewhere = FromSyncRecord(twin, Record());
    elsewhere.soldierList.Get("1")->hp = played.hpThere;
    twin = ToSyncRecord(elsewhere, false);
    // Time alone moves this value, so it must not count as a deed. If it did, the two cases
    // without news would end with 50 hp as well.
    Data().UpdateResPointTime(7, 99, true);  // the mines go on by themselves
    if (played.hasNews) Data().SaveCurrencyData(1001);
    question = nullptr;
    Service().TrySave(true);
    EXPECT_TRUE(NextRequest().isRead);
    for (int32_t i = 0; i < 2; i++) Answer(twin);  // it may say everything twice
    EXPECT_TRUE(question);
    EXPECT_EQ(Record().soldierList.Get("1")->hp, 50);

    SimulationDataCenter::Instance().isPlaying = false;
    LogIn();
    Service().LogIn(false, nullptr);
    EXPECT_TRUE(NextRequest().isRead);
    Answer(twin);
    EXPECT_EQ(Record().soldierList.Get("1")->hp, played.hpNextDay);
    // Where the gateway's copy was taken over, one request follows that brings the gateway up to
    // date. Where the question is open there must be none, hence the condition.
    if (!played.hasNews) NextRequest();
    EXPECT_EQ(Requests(), 0u) << "he has not chosen yet";
  }
}

// The stranger has as many lands as the player, but each one was occupied 12345 later, and the
// city level is 9 instead of 1. Going there leaves the own island behind, which is then offered in
// turn: the loop sees level 9, goes back to level 1, and after that there is nothing left to
// offer.
TEST_F(Sync, AStrangersIslandIsAskedAboutAndTheOwnOneCanBeChosenAgain) {
  // Raised so that the long frames below, which let a whole syncDataTime pass in one step, aren't
  // cut short.
  Engine::Time().maximumDelta = 1000;
  Conquer(39);
  Data().SaveOfficleLastTime();
  ASSERT_TRUE(LogIn());
  Connect();
  Service().LogIn(false, onAnswer);
  NextRequest();
  PlayerCacheData stranger = FromSyncRecord(ToSyncRecord(Record(), false), Record());
  for (auto& [key, land] : stranger.landList) land->occupiedTime += 12345;
  stranger.cityLevel = 9;
  Answer(ToSyncRecord(stranger, false));
  EXPECT_EQ(answered, 1);
  EXPECT_EQ(Record().cityLevel, 1) << "his own island comes, and he is asked there";
  SimulationDataCenter::Instance().isPlaying = true;
  Service().SyncDataTimer();
  Frame(1);
  for (int32_t level : {9, 1}) {
    ASSERT_TRUE(question);
    std::exchange(question, nullptr)->onOk();
    EXPECT_TRUE(Engine::IsRestartWanted());
    // Stops the service before the login, as the end of the program would, so that nothing of the
    // old session runs on into the new one.
    Service().Dispose();
    LogIn();
    EXPECT_EQ(Record().cityLevel, level);
    Service().SyncDataTimer();
    Frame(1);
    EXPECT_FALSE(question) << "he has only just come";
    Frame(SaveServices::syncDataTime);
  }
  EXPECT_FALSE(question) << "he is home";
}

// In his first session, too, and when the answer is lost.
TEST_F(Sync, AGatewayMayWriteTheCopyInItsOwnWay) {
  Play();
  Conquer(2);
  for (int32_t land : {0, 1}) Data().AddSoldier({.metaId = 102, .hp = 50, .landIndex = land});
  for (int64_t hp : {40, 30}) {
    Json stored = Upload(), soldiers = Json::Array();
    for (size_t i : {1, 0}) soldiers.Add(stored["soldiers"][i]);
    stored.Set("soldiers", soldiers);
    twin = stored.Write();
    if (hp == 40) Answer(twin);
    Data().UpdateSoldierHP({.landIndex = 1}, hp);  // he has lost some since
  }
  Upload();
  EXPECT_FALSE(question) << "there is no other island";
}

// A slow gateway that rounds the gold gets a second copy before it has answered the first one.
class SlowGateway : public Sync {
 protected:
  // Does the deed twice and sends a save after each, without delivering the answers to these
  // uploads. It returns them as the gateway would have written them, the older first, and leaves
  // it to the test which ones arrive.
  std::vector<std::string> Send(const std::function<void(int32_t)>& deed) {
    Play();
    const std::string old = twin;
    std::vector<std::string> written;
    for (int32_t time : {1, 2}) {
      deed(time);
      Service().SaveToServer(false, nullptr, false);
      EXPECT_TRUE(NextRequest().isRead);
      // Both rounds get the copy from before either deed. The second read thus sees a gateway that
      // doesn't yet tell of the first upload, which must not stop the second.
      Answer(old);  // which was on its way
      Json record = Json::Parse(NextRequest().data);
      // Integer division rounds down to a multiple of 300: 3001 / 300 is 10, which gives 3000, and
      // 6002 / 300 is 20, which gives 6000.
      record.Set("coin", record["coin"].AsInt64() / 300 * 300);
      written.push_back(record.Write());
    }
    return written;
  }
};

// After the new link the gateway has only the first copy, with one land and rounded gold. The
// device must still know it as its own although it has sent another one since, and go on to upload
// the two lands without asking.
TEST_F(SlowGateway, ItsCopyIsKnownAlsoWhenTheSecondOneWasLost) {
  const std::vector<std::string> written = Send([](int32_t time) { Conquer(time); });
  Reconnect();
  EXPECT_TRUE(NextRequest().isRead);
  Answer(written[0]);
  EXPECT_FALSE(question);
  EXPECT_EQ(Json::Parse(NextRequest().data)["blocks"].Items().size(), 2u);
}

// The device sends 3001 and then 6002, and the answers say 3000 and then 6000. The first answer is
// out of date when it arrives, and the last one settles the amount.
TEST_F(SlowGateway, TheGoldIsThatOfItsLastAnswer) {
  for (const std::string& record : Send([](int32_t time) { SaveUtils::GMGold(3001 * time); })) Answer(record);
  EXPECT_EQ(Record().gold, 6000);
}

// A save that can't be read and one that is missing must end alike: LogIn returns false, the
// gateway is read first, and its three lands come back. The upload that follows must carry these
// three lands and not the blank record that stood there in between.
TEST_F(Sync, ASaveThatIsLostHereComesBackFromTheGateway) {
  Play();
  Conquer(3);
  Data().SaveOfficleLastTime();
  Upload();
  Answer(twin);
  Engine::LogCapture log;
  for (bool isDamaged : {true, false}) {
    SCOPED_TRACE(isDamaged);
    SimulationDataCenter::Instance().isPlaying = false;
    Data().Close();
    Engine::ThePreferences().Remove(key);
    if (isDamaged) Engine::ThePreferences().SetText(key, "{");
    ASSERT_FALSE(LogIn());
    Service().LogIn(false, nullptr);
    EXPECT_TRUE(NextRequest().isRead);
    Answer(twin);
    EXPECT_EQ(Record().landList.Count(), 3u);
    EXPECT_EQ(Json::Parse(NextRequest().data)["blocks"].Items().size(), 3u);
  }
}

// Devices keep such numbers beside the save and compare them with numbers worked out later,
// perhaps by a newer program. If a change to MarksOf breaks this test, copies remembered before
// the change would no longer be recognised; adjusting the expected values would only hide that.
TEST(CopyMarks, StayWhatTheyAreInEveryVersionOfTheGame) {
  const CopyMarks marks = MarksOf(FromSyncRecord(otherSave, {}));
  EXPECT_EQ(marks.sign, "1121911763");
  EXPECT_EQ(marks.deeds, "3578290583");
  EXPECT_EQ(marks.old, "2200587825");
}

// Beside his save lies what earlier versions of the game remember: two numbers for each copy, or at first one.
TEST_F(Sync, WhoHasUpdatedTheGameIsNotAsked) {
  // Written out in full because the remembered numbers in the loop are literals too. They belong
  // to one particular copy, and a change to its contents would part them from it.
  const std::string sent =
      R"({"offlineTime":5000,"syncTime":0,"ap":9,"coin":1000,"material":0,"blocks":[{"metaID":13,"gridIndex":9,)"
      R"("occupiedTime":7}],"soldiers":[{"metaID":102,"gridIndex":9,"hp":50}],"level":1,"exp":0,"boxs":[],)"
      R"("fogBlocks":[{"ID":46,"unlockID":2},{"ID":45,"unlockID":1}],"barracksLevel":1,"resources":[{"metaID":5,)"
      R"("gridIndex":7,"occupiedTime":1,"cumulativeTime":33}],"adPlayCount":0,"check":null})";
  Json goneOn = Json::Parse(sent);
  goneOn.Set("coin", 900);
  goneOn.Set("resources", Json::Array());
  struct Case {
    const char* name;
    int64_t gold;  // on the device
    std::string atGateway;
    int64_t played;
  };
  const Case cases[] = {{"the program was killed after a deed", 1010, sent, 1010},
                        {"he has played on another device since", 1000, goneOn.Write(), 900}};
  Connect();
  // A comma separates the copies. In the older form each copy has one number, in the later form
  // two, joined by a colon.
  for (const char* remembered : {"17,2146975070", "17:18,3540092868:1275546048"}) {
    for (const Case& update : cases) {
      SCOPED_TRACE(std::string(remembered) + ": " + update.name);
      PlayerCacheData save = FromSyncRecord(sent, {});
      save.gold = update.gold;
      // The key is made of server and account, so this is the save that LogIn opens for account 42
      // on server 1. The remembered numbers have the same ending behind "Twin_".
      PlayerDataUtils::Save("1_42", save);
      Engine::ThePreferences().SetText("Twin_1_42", remembered);
      ASSERT_TRUE(LogIn());
      Service().LogIn(false, nullptr);
      EXPECT_TRUE(NextRequest().isRead);
      Answer(update.atGateway);
      EXPECT_EQ(Record().gold, update.played);
      EXPECT_EQ(Json::Parse(NextRequest().data)["coin"].AsInt64(), update.played);
    }
  }
}

// He has played at 401, which the gateway doesn't name any more.
class ClosedServer : public Sync {
 protected:
  // The list of servers names 402 only. That is what makes 401 a closed server for the tests of
  // this class, which play there first.
  ClosedServer() {
    Engine::Time().maximumDelta = 1000;
    auto servers = Schema::New(cspb::AuthAck{});
    servers->servers.push_back(Schema::New(cspb::Server{.serverID = 402}));
    Logic::LoginMgr::I().SetAuthData(servers);
    Connect();
  }
  // Imitates a start of the program at the given server. The service is stopped and isPlaying
  // cleared before the player is switched, so nothing of the old session acts on the new player's
  // save.
  static void Start(int32_t server) {
    Service().Dispose();
    SimulationDataCenter::Instance().isPlaying = false;
    SimulationDataCenter::Instance().SetPlayer(server, "42");
    SimulationDataCenter::Instance().LoginCallBack();
  }
  // Leaves a save with this many lands in all at the server. The last call brings it to the store,
  // where a later login at 402 can find it.
  static void PlayAt(int32_t server, int32_t lands) {
    Start(server);
    Conquer(lands);
    Data().SaveOfficleLastTime();
  }
  // Once he has been here for a while.
  bool IsOfferedTheOther() {
    SimulationDataCenter::Instance().isPlaying = true;
    Service().SyncDataTimer();
    Frame(1);
    EXPECT_FALSE(question);
    Frame(SaveServices::syncDataTime);
    return question != nullptr;
  }
};

// He refuses to take the three lands along and begins at 402 with none. If the gateway then shows
// the same island it isn't lost, and no second offer is needed.
TEST_F(ClosedServer, WhatWasLeftThereIsOfferedOnceMoreUnlessTheGatewayHasItToo) {
  // The order matters: the lines after the loop answer the question of the last round, so the
  // round that ends with an offer has to come last.
  for (const bool isAtGateway : {true, false}) {
    SCOPED_TRACE(isAtGateway);
    Engine::ThePreferences().RemoveAll();
    PlayAt(401, 3);
    const std::string island = ToSyncRecord(Record(), false);
    MapDebugUtils::SimulationLogin(402, "42", false);
    ASSERT_TRUE(question);
    std::exchange(question, nullptr)->onClose();
    EXPECT_EQ(Data().serId, 402);
    EXPECT_EQ(Record().landList.Count(), 0u);
    if (isAtGateway) Answer(island);
    ASSERT_EQ(IsOfferedTheOther(), !isAtGateway);
  }
  question->onOk();
  EXPECT_TRUE(Engine::IsRestartWanted());
  Start(402);
  EXPECT_EQ(Record().landList.Count(), 3u);
}

// Two islands compete for the place at 402. Taking the three lands along puts the two that stood
// there aside, and these are offered later in the same way and can be chosen again.
TEST_F(ClosedServer, WhatIsTakenAlongTakesNoOtherIslandAway) {
  PlayAt(402, 2);
  PlayAt(401, 3);
  MapDebugUtils::SimulationLogin(402, "42", false);
  ASSERT_TRUE(question);
  std::exchange(question, nullptr)->onOk();
  EXPECT_EQ(Record().landList.Count(), 3u);
  ASSERT_TRUE(IsOfferedTheOther());
  question->onOk();
  EXPECT_TRUE(Engine::IsRestartWanted());
  Start(402);
  EXPECT_EQ(Record().landList.Count(), 2u);
}

// Leave puts the island with one land aside at 401 before he plays on to three. If he takes the
// three along, only the one is left to offer. If he refuses, both are, so the count is 1 or 2.
TEST_F(ClosedServer, WhatWasStillToBeOfferedThereIsOfferedHere) {
  for (const bool takesItAlong : {true, false}) {
    SCOPED_TRACE(takesItAlong);
    Engine::ThePreferences().RemoveAll();
    PlayAt(401, 1);
    PlayerDataUtils::Leave("401_42", "401_42");
    PlayAt(401, 3);
    MapDebugUtils::SimulationLogin(402, "42", false);
    auto asked = std::exchange(question, nullptr);
    ASSERT_TRUE(asked);
    (takesItAlong ? asked->onOk : asked->onClose)();
    int32_t offers = 0;
    // The call is made for the time that it lets pass, and the question itself is the loop's
    // condition. Each refusal is followed by two long frames, room enough for the next offer to
    // appear.
    for (IsOfferedTheOther(); question; offers++) {
      std::exchange(question, nullptr)->onClose();
      for (int32_t i = 0; i < 2; i++) Frame(SaveServices::syncDataTime);
    }
    EXPECT_EQ(offers, takesItAlong ? 1 : 2);
  }
}

// At 401 he changes from three lands to the island with one, and takes that one along to 402.
// There the three are still waiting and he goes back to them. The one land was only visited,
// without a deed, so leaving it must not produce a further offer.
TEST_F(ClosedServer, AnIslandThatHeHasOnlyLookedAtIsNotOfferedAgainAfterTheMove) {
  PlayAt(401, 1);
  PlayerDataUtils::Leave("401_42", "401_42");
  PlayAt(401, 3);
  // Returns nothing, as ASSERT_TRUE requires of the function it stands in. A failure there ends
  // only this lambda, not the test that calls it.
  auto goToTheOther = [this](int32_t server) {
    ASSERT_TRUE(IsOfferedTheOther());
    std::exchange(question, nullptr)->onOk();
    EXPECT_TRUE(Engine::IsRestartWanted());
    Start(server);
  };
  goToTheOther(401);
  EXPECT_EQ(Record().landList.Count(), 1u);
  MapDebugUtils::SimulationLogin(402, "42", false);
  ASSERT_TRUE(question);
  std::exchange(question, nullptr)->onOk();
  EXPECT_EQ(Record().landList.Count(), 1u);
  goToTheOther(402);
  EXPECT_EQ(Record().landList.Count(), 3u);
  EXPECT_FALSE(IsOfferedTheOther());
}

// What one session adds to the island that it finds: gold and lands come on top, and wounds are
// taken off the soldier's hp. None of them is a total.
struct Evening {
  int64_t gold = 0;
  int32_t lands = 0;
  int64_t wounds = 0;
};
enum class Choice { NotAsked, Goes, Stays };
// One row of the table at the end. Amounts of gold outside the two evenings are totals, which
// include the 1870 that both devices start from. The last three fields have defaults, so that a
// row names them only where they matter.
struct TwoEvenings {
  const char* name;
  Evening here;  // on the first device, without a link
  Evening there;
  Choice choice;
  int64_t gold;                         // that he has here in the end, and at the gateway
  bool isAskedThere = false;            // when he comes back to the second device
  std::optional<int64_t> offered = {};  // the gold of the island that is offered here once more
  bool arePointsFull = false;           // so that time changes nothing
};
class WhatWasDone : public Devices, public testing::WithParamInterface<TwoEvenings> {
 protected:
  static void Play(const Evening& evening) {
    Frame(1);
    // Normally the points gather a little in every session, which must not count as a deed. Where
    // they are full even this difference is gone, and the amounts alone have to show that
    // something was done.
    if (!GetParam().arePointsFull) Data().UpdateResPointTime(7, Data().GetResPointTime(7) + 1, false);
    Conquer(static_cast<int32_t>(Record().landList.Count()) + evening.lands);
    Data().UpdateSoldierHP({.landIndex = 1}, Record().soldierList.Get("1")->hp - evening.wounds);
    SaveUtils::GMGold(Record().gold + evening.gold);
    Frame();
  }
  int64_t GoldAtGateway() { return AtGateway()["coin"].AsInt64(); }
};

// Both devices start from 1000 + 870 = 1870 gold. Then one plays without a link and is killed,
// while the other plays and uploads. In the row with little here and much there that gives 1880
// against 81870: he is asked, goes to the 81870, and is later offered the 1880 that he left.
TEST_P(WhatWasDone, DecidesAndNotWhoHasMore) {
  const TwoEvenings& story = GetParam();
  const std::string soldiers = "2 101";  // that are paid for here, and in training
  auto inTraining = [] { return Engine::ThePreferences().GetText("TrainingQueue_401_42"); };
  Start("here");
  Data().AddSoldier({.metaId = 102, .hp = 50, .landIndex = 1});
  Data().AddResPoint(7, 5, true);
  Play({.gold = 870, .lands = 3});
  End();
  Start("there");
  EXPECT_EQ(Record().gold, 1870);
  End();

  Start("here", false);
  Play(story.here);
  Engine::ThePreferences().SetText("TrainingQueue_401_42", soldiers);
  Kill();
  Start("there");
  Play(story.there);
  End();

  Start("here");
  ASSERT_EQ(question != nullptr, story.choice != Choice::NotAsked);
  if (question) (story.choice == Choice::Goes ? question->onOk : question->onClose)();
  if (Engine::IsRestartWanted()) Start("here");
  EXPECT_EQ(Record().gold, story.gold);
  // Soldiers in training belong to the island on which they were paid for. When he goes to the
  // other island the queue must be empty, or he would get them there as well.
  EXPECT_EQ(inTraining(), story.choice == Choice::Goes ? "" : soldiers);
  End();
  EXPECT_EQ(GoldAtGateway(), story.gold);
  Start("there");
  EXPECT_EQ(question != nullptr, story.isAskedThere);
  // If he stayed with his own island, the second device finds a foreign copy at the gateway and
  // asks. Until then it shows what it had itself: 1870 + 5 = 1875 in the last row.
  EXPECT_EQ(Record().gold, story.isAskedThere ? 1870 + story.there.gold : story.gold);
  Kill();

  Start("here");
  if (!question) Frame(SaveServices::syncDataTime);
  ASSERT_EQ(question != nullptr, story.offered.has_value());
  if (!question) return;
  question->onOk();
  EXPECT_TRUE(Engine::IsRestartWanted());
  for (int32_t day = 1; day <= 3; day++) {
    Start("here");
    // He has now gone to the offered island. If he had first insisted on his own, that one is left
    // behind in its turn and offered once, on the second day. He declines, and on the third day
    // nobody asks again.
    const bool hasLeftHisOwnOnce = story.choice == Choice::Stays && day == 2;
    EXPECT_EQ(question != nullptr, hasLeftHisOwnOnce) << "day " << day;
    if (question) question->onClose();
    EXPECT_EQ(Record().gold, *story.offered);
    // The queue comes back together with the island it belongs to. Where he stayed at first, the
    // offered island is the other device's, and nobody is in training there.
    EXPECT_EQ(inTraining(), story.choice == Choice::Goes ? soldiers : "");
    End();
    EXPECT_EQ(GoldAtGateway(), *story.offered);
  }
}
// The row's name becomes part of the test's name, so it has to be unique and consist of letters,
// digits and underscores. Row four has more gold here and more lands there, and row five has the
// same contest with the opposite choice, so neither amount can decide by itself.
INSTANTIATE_TEST_SUITE_P(
    Devices, WhatWasDone,
    testing::Values(
        TwoEvenings{"Nothing_but_gathering_here", {}, {.gold = 3000, .wounds = 9}, Choice::NotAsked, 4870},
        TwoEvenings{
            "Little_here_and_much_there", {.gold = 10}, {.gold = 80000}, Choice::Goes, 81870, false, 1880},
        TwoEvenings{"Only_gold_from_full_points",
                    {.gold = 10},
                    {.gold = 80000},
                    Choice::Goes,
                    81870,
                    false,
                    1880,
                    true},
        TwoEvenings{
            "Gold_here_and_lands_there", {.gold = 90000}, {.lands = 4}, Choice::Goes, 1870, false, 91870},
        TwoEvenings{"He_stays", {.gold = 90000}, {.gold = 5, .lands = 4}, Choice::Stays, 91870, true, 1875}),
    [](const auto& info) { return std::string(info.param.name); });

// The second device has a save from its start without a link, but nothing was done on it. Such a
// beginning must not count as an island that is worth a question.
TEST_F(Devices, WhoHasOnlySeenTheBeginningWithoutALinkGetsHisIslandUnasked) {
  Start("old");
  Conquer(3);
  End();
  Start("new", false);
  Kill();
  Start("new");
  EXPECT_FALSE(question);
  EXPECT_EQ(Record().landList.Count(), 3u);
}

// The gateway loses the deed by going back to the copy before it, and the other device adds 5 gold
// to that old copy. The first device then finds a copy that has moved on but lacks its land, city
// level or cloud. Taking it silently would undo the deed, so a question is due for each of the
// three.
TEST_F(Devices, NobodyLosesWhatHeHasConqueredOrBoughtUnaskedWhereTheOtherDeviceGotAnOldCopy) {
  const std::pair<std::string, std::function<void()>> deeds[] = {
      {"land", [] { Conquer(1); }},
      {"city", [] { Data().SaveCityLevel(2); }},
      {"cloud", [] { Data().AddFogBlock("57", 5); }},
  };
  for (const auto& [name, happens] : deeds) {
    SCOPED_TRACE(name);
    // Names of its own for each case, so that both devices start without a save or memory from the
    // case before.
    const std::string here = "here_" + name, there = "there_" + name;
    GoBackTo("");
    Start(here.c_str());
    End();
    const std::string old = AtGateway().Write();
    Start(here.c_str());
    happens();
    End();
    GoBackTo(old);
    Start(there.c_str());
    SaveUtils::GMGold(Record().gold + 5);
    End();
    Start(here.c_str());
    EXPECT_TRUE(question);
  }
}

// He has done nothing there since, and its points are full: it looks like the copy that every device has had.
TEST_F(Devices, TheOlderIslandThatHeHasChosenIsPlayedOnTheOtherDeviceToo) {
  Start("here");
  Conquer(2);
  Data().AddResPoint(7, 5, true);
  Record().resList.Get("7")->occupiedTime = 2 * Data().Now();  // by a clock that was ahead
  End();
  Start("there");
  Data().AddChest(9, 50);
  End();
  Start("here", false);
  MapDebugUtils::SimulationLogin(401, "42", false);  // there is a link again
  ASSERT_TRUE(Await([&] { return question != nullptr; }));
  question->onClose();
  End();
  Start("there");
  EXPECT_FALSE(question);
  EXPECT_TRUE(Record().chestList.Empty());
  End();

  // So is the other one, once he has gone there after all.
  Start("here");
  // The offer may come right at the start or only after a syncDataTime, so time is let pass only
  // if it isn't there yet.
  if (!question) Frame(SaveServices::syncDataTime);
  ASSERT_TRUE(question);
  question->onOk();
  EXPECT_TRUE(Engine::IsRestartWanted());
  Start("here");
  End();
  Start("there");
  EXPECT_FALSE(question);
  EXPECT_FALSE(Record().chestList.Empty());
}

// It tells of an old copy until it has got a new one, and the first is lost. The points gather all the time.
TEST_F(Devices, AGatewayThatFallsBackCostsNoEveningOfTheOtherDevice) {
  // The counter lives in the lambda and grows with each start, so no two sessions have the same
  // gathering time. Copies therefore differ even where nothing was done.
  auto start = [&, seconds = 0](const char* device) mutable {
    Start(device);
    Data().AddResPoint(7, 5, true);
    Data().UpdateResPointTime(7, ++seconds, true);
  };
  start("here");
  End();
  const std::string old = AtGateway().Write();
  start("here");
  Conquer(1);
  End();
  start("there");
  SaveUtils::GMGold(90000);
  End();
  // Drops the first upload without an answer and goes on reading out the old copy. From the second
  // upload on it stores and returns what it gets. The count is kept in the lambda, and the lock
  // guards twin, which the test uses as well.
  gateway.Answer<cspb::SyncDataReq>(
      [=, this, uploads = 0](const cspb::SyncDataReq& request) mutable -> IMessage {
        std::lock_guard lock(mutex);
        if (!request.isRead && ++uploads == 1) return {};
        if (!request.isRead) twin = request.data;
        return cspb::SyncDataAck{.data = uploads > 1 ? twin : old};
      });
  start("here");
  End();
  start("there");
  EXPECT_EQ(Record().gold, 90000);
}

// The points have gathered since he has come, and the gateway hasn't heard yet what he has done there.
TEST_F(Devices, WhoGoesToTheOtherDevicesIslandIsNotAskedThere) {
  Start("here");
  Data().AddResPoint(7, 5, true);
  End();
  Start("there");
  SaveUtils::GMGold(5000);
  End();
  Start("here", false);
  Conquer(1);
  Frame();
  Kill();
  Start("here");
  ASSERT_TRUE(question);
  question->onOk();
  EXPECT_TRUE(Engine::IsRestartWanted());
  Start("here");
  EXPECT_EQ(Record().gold, 5000);
  Data().UpdateResPointTime(7, 60, true);
  End();
  const std::string old = AtGateway().Write();
  Start("there", false);
  SaveUtils::GMGold(6000);
  Frame();
  Kill();
  Start("there");
  EXPECT_FALSE(question);
  EXPECT_EQ(Record().gold, 6000);
  End();

  // Nor does it cost that evening when the gateway falls back, and he stays where he has gone.
  GoBackTo(old);
  Start("here");
  if (!question) Frame(SaveServices::syncDataTime);
  ASSERT_TRUE(question) << "his land is offered once more";
  // The land conquered without a link before he went over is still set aside. He declines it, so
  // the device stays on the shared island and its upload must not cost the other device the 6000.
  question->onClose();
  Data().UpdateResPointTime(7, 120, true);
  End();
  Start("there");
  EXPECT_EQ(Record().gold, 6000);
}

// Twice he plays without a link and then goes to the other device's island, so the ones with 30
// and 40 gold are left behind. The second must not push the first out of the store.
TEST_F(Devices, WhoLeavesTwoIslandsIsOfferedBoth) {
  // The number of lands grows by one each time, so every session contains a deed that counts.
  // Without a link it ends in Kill, so that no upload is expected.
  auto play = [this](const char* device, int64_t gold, bool hasLink) {
    Start(device, hasLink);
    Conquer(static_cast<int32_t>(Record().landList.Count()) + 1);
    SaveUtils::GMGold(gold);
    Frame();
    hasLink ? End() : Kill();
  };
  play("here", 10, true);
  play("there", 20, true);
  for (int64_t gold : {30, 40}) {
    play("here", gold, false);
    play("there", gold + 1, true);
    Start("here");
    ASSERT_TRUE(question);
    question->onOk();
    EXPECT_TRUE(Engine::IsRestartWanted());
  }
  std::set<int64_t> offered;
  // Six starts are more than two offers need. Days without a question are skipped, and the set
  // swallows repeats, so the check is that both islands turn up and no third one does.
  for (int32_t day = 0; day < 6; day++) {
    Start("here");
    if (!question) continue;
    question->onOk();
    EXPECT_TRUE(Engine::IsRestartWanted());
    Start("here");
    offered.insert(Record().gold);
  }
  EXPECT_EQ(offered, (std::set<int64_t>{30, 40}));
}

// The device uploads 4900 and, in the first two cases, then plays on to 5000. That stays, whether
// the copy has 3000 with the latest possible time or 6000 with a very early one. If he hasn't
// played on, the copy's 3000 is taken although its time is early: neither the clock nor the larger
// amount decides.
TEST_F(Sync, AmountsThatTheGatewayHasSetRightCountUntilHePlaysOnWhateverTheClocksSay) {
  struct Case {
    const char* name;
    bool hasPlayedHere;
    int64_t gold;  // of the copy
    int64_t offlineTime, played;
  };
  const Case cases[] = {{"less, by a clock that was ahead", true, 3000, INT64_MAX, 5000},
                        {"more, by a clock that was late", true, 6000, 1, 5000},
                        {"less, and he has not played since", false, 3000, 1, 3000}};
  for (const Case& copy : cases) {
    SCOPED_TRACE(copy.name);
    Engine::ThePreferences().RemoveAll();
    SimulationDataCenter::Instance().isPlaying = false;
    LogIn();
    Data().SaveCurrencyData(4900);
    Data().SaveOfficleLastTime();
    ASSERT_TRUE(LogIn());
    if (!Common::GameServer::IsConnected()) Connect();
    twin = "";
    Service().LogIn(true, nullptr);
    NextUpload();
    if (copy.hasPlayedHere) Data().SaveCurrencyData(5000);
    Json other = Json::Parse(twin);
    other.Set("coin", copy.gold);
    other.Set("offlineTime", copy.offlineTime);
    // Writes the 5000 down before the next login, which reads the record from the store again.
    Data().SaveNow();
    ASSERT_TRUE(LogIn());
    Service().LogIn(false, nullptr);
    EXPECT_TRUE(NextRequest().isRead);
    Answer(other.Write());
    EXPECT_EQ(Record().gold, copy.played);
    EXPECT_EQ(Json::Parse(NextRequest().data)["coin"].AsInt64(), copy.played);
  }
}

// Finish must wait for a slow gateway instead of leaving at once. Only then does the device know
// that its last save has arrived, and only with that knowledge can it take the second land at the
// next login as a continuation and not ask.
TEST_F(Sync, TheEndHearsAGatewayThatTakesItsTimeForEachAnswer) {
  Play();
  Conquer(1);
  gateway.Answer<cspb::SyncDataReq>([this](const cspb::SyncDataReq& request) -> IMessage {
    // The wait comes before the lock, so the mutex isn't held during the 600 milliseconds and the
    // test's own thread isn't blocked by it.
    std::this_thread::sleep_for(std::chrono::milliseconds(600));
    std::lock_guard lock(mutex);
    if (!request.isRead) twin = request.data;
    return cspb::SyncDataAck{.data = twin};
  });
  SMapManager::Instance().isInited = true;
  Service().Save();
  Service().Finish();
  PlayerCacheData elsewhere = FromSyncRecord(twin, Record());
  elsewhere.landList.Set("1", Schema::New(LandCacheData{.landIndex = 1}));
  twin = ToSyncRecord(elsewhere, false);
  SimulationDataCenter::Instance().isPlaying = false;
  LogIn();
  Service().LogIn(false, onAnswer);
  EXPECT_TRUE(Await([this] { return answered > 0; }));
  EXPECT_EQ(Record().landList.Count(), 2u) << "he is not asked, as he has done nothing here since";
}

struct LateTwin {
  const char* name;
  bool goesThere;
};
// He has begun to play before the answer came, so the copy can no longer simply be put in place.
// The island with 77 gold stays, he is asked, and nothing is uploaded meanwhile. Whichever he
// chooses, the other one lies under "_kept": 77 if he goes, 4321 if he stays.
TEST_F(Sync, ATwinThatComesLateNeverChangesTheIslandThatStands) {
  for (const LateTwin& choice : {LateTwin{"stay", false}, LateTwin{"go", true}}) {
    SCOPED_TRACE(choice.name);
    question = nullptr;
    Engine::ThePreferences().RemoveAll();
    LogIn();
    Record().unlockFogBlock.Clear();
    Connect();
    Service().LogIn(false, onAnswer);
    NextRequest();
    SimulationDataCenter::Instance().isPlaying = true;  // after a while without an answer
    SaveUtils::GMGold(77);
    Answer(otherSave);
    EXPECT_EQ(Record().gold, 77);
    ASSERT_TRUE(question);
    Service().TrySave(true);
    EXPECT_EQ(Requests(), 0u) << "neither copy is lost before he has chosen";

    (choice.goesThere ? question->onOk : question->onClose)();
    EXPECT_EQ(Engine::IsRestartWanted(), choice.goesThere);
    if (choice.goesThere) LogIn();  // the program starts again
    EXPECT_EQ(Record().gold, choice.goesThere ? 4321 : 77);
    EXPECT_EQ(Json::Parse(Engine::ThePreferences().GetText(std::string(key) + "_kept"))["gold"].AsInt(),
              choice.goesThere ? 77 : 4321);
    if (!choice.goesThere) {
      // The gateway still has the island that he turned down. The upload must now replace it, and
      // meeting it once more in the answer must not bring the question back.
      twin = otherSave;
      EXPECT_EQ(Json::Parse(NextUpload())["coin"].AsInt(), 77);
      question = nullptr;
      Answer(otherSave);
      EXPECT_FALSE(question) << "he has said what he wants";
    }
    SimulationDataCenter::Instance().isPlaying = false;
  }
}

// Late and repeated answers carry copies that the device sent or had itself, with 2776 gold. Each
// is older than the 8076 he has now, so none may set the gold back, in whatever order they come.
TEST_F(Sync, AnAnswerThatWasHeldBackOrComesTwiceTakesNoGoldBack) {
  Data().SaveOfficleLastTime();
  ASSERT_TRUE(LogIn());
  Data().SaveCurrencyData(2776);
  Connect();
  Service().LogIn(false, onAnswer);
  // After the pause the unanswered read is sent again, so two reads are waiting below.
  Pass(SaveServices::pause + 1);
  for (int32_t i = 0; i < 2; i++) EXPECT_TRUE(NextRequest().isRead) << "the first one was not answered";
  SimulationDataCenter::Instance().isPlaying = true;
  const std::string first = ToSyncRecord(Record(), false);
  Answer(first);
  twin = NextRequest().data;
  Data().SaveCurrencyData(8076);
  std::string before = Upload().Write();
  for (const std::string& late : {first, before, first, before}) {
    Answer(late);
    EXPECT_EQ(Record().gold, 8076);
  }
  // One that always answers with the copy before.
  for (int64_t gold : {9000, 9500, 100}) {
    Data().SaveCurrencyData(gold);
    std::string now = Upload().Write();
    // Delivers the copy from one round earlier and remembers the present one for the next: at 9000
    // the answer says 8076, at 9500 it says 9000, and at 100 it says 9500. The last round shows
    // that the larger amount doesn't win either.
    Answer(std::exchange(before, now));
    EXPECT_EQ(Record().gold, gold);
  }
}

// The login waits through a missing link and a broken one. It asks for a link once, sends its read
// when there is one, sends it again over the next, and calls back only when the answer is there.
TEST_F(Sync, ALoginSurvivesALinkThatIsDownOrBreaks) {
  Service().LogIn(false, onAnswer);
  ASSERT_TRUE(Await([&] { return callsForALink == 1; }));
  Connect();
  EventMgr::FireEvent(TEventType::ReconnectSuccess);
  EXPECT_TRUE(NextRequest().isRead);
  Reconnect();
  EXPECT_TRUE(NextRequest().isRead);
  EXPECT_EQ(answered, 0);
  Answer(otherSave);
  EXPECT_EQ(answered, 1);
  const std::string sent = NextRequest().data;  // the gateway's copy is brought up to date at once
  Reconnect();
  EXPECT_TRUE(NextRequest().isRead) << "another device of his may have been there meanwhile";
  // The gateway returns just what it was sent, so no other device has been there. One upload may
  // follow, and after it the exchange is at rest.
  Answer(sent);
  EXPECT_FALSE(NextRequest().isRead);
  EXPECT_EQ(Requests(), 0u);
}

// A save asked for before the island stands sends nothing and isn't made up for later: of the two
// calls only the second leads to an upload.
TEST_F(Sync, NothingGoesToTheGatewayBeforeThereIsAnIslandNorOverTheLinkOfAnotherAccount) {
  Connect();
  Service().LogIn(true, onAnswer);
  EXPECT_EQ(answered, 1) << "a new account has no copy";
  Service().TrySave(true);
  SimulationDataCenter::Instance().isPlaying = true;
  Service().TrySave(true);
  NextUpload();
  EXPECT_EQ(Requests(), 0u);

  Engine::LogCapture log;
  // The player is at server 7 with account 42. The links belong to another account, or to the same
  // account at another server, and both count as foreign: nothing is sent over them, and an answer
  // that arrives there leaves the 1000 gold alone.
  for (auto [server, account] : {std::pair(1, "43"), std::pair(2, "42")}) {
    SCOPED_TRACE(account);
    SimulationDataCenter::Instance().SetPlayer(7, "42");
    SimulationDataCenter::Instance().LoginCallBack();
    SimulationDataCenter::Instance().LinkUp(server, account);
    Service().TrySave(true);
    EventMgr::FireEvent(TEventType::ReconnectSuccess);
    Answer(otherSave);
    Pass(SaveServices::pause);
    EXPECT_EQ(Requests(), 0u);
    EXPECT_EQ(Record().gold, 1000);
  }
}

// Starting the timer twice must not lead to two uploads each time. The first goes out once the
// island stands. After another 599.5 seconds nothing is sent, and the next second takes it past
// 600 and brings exactly one.
TEST_F(Sync, TheSaveTravelsEveryTenMinutes) {
  Play();
  Engine::Time().maximumDelta = 1000;
  Service().SyncDataTimer();
  Service().SyncDataTimer();
  Frame(1);
  NextUpload();  // the island stands
  Record().check = R"({"spent":3})";
  Frame(599);
  Frame(0.5);
  EXPECT_EQ(Requests(), 0u);
  Frame(1);
  EXPECT_EQ(Json::Parse(NextUpload())["check"].Write(), R"({"spent":3})");
  EXPECT_EQ(Requests(), 0u);
  // The counters were handed over with the upload and start again from empty, so the next save
  // doesn't report the same 3 a second time.
  EXPECT_EQ(Record().check, "{}");
}

// The counters don't wait for the timer. They are filled anew in each round because an upload
// takes them away.
TEST_F(Sync, TheCountersTravelWithTheLoginAndWithEachNewLink) {
  Play();
  for (bool isLogin : {true, false}) {
    Record().check = R"({"spent":3})";
    isLogin ? Service().LogIn(false, nullptr) : Reconnect();
    EXPECT_EQ(Json::Parse(NextUpload())["check"].Write(), R"({"spent":3})");
  }
}

}  // namespace
}  // namespace HotFix_Project::VQD
