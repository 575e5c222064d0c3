// What is said in the world's chat rooms, and what players must not read there.
#include <set>

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "engine/device/Device.h"
#include "engine/kit/InputField.h"
#include "engine/kit/ScrollView.h"
#include "features/chat/ChatGameData.h"
#include "features/login/ReconnectModule.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/chat.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/session.h"
#include "tests/features/Screen.h"
#include "tools/standins/rules/Rules.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIFlexibleWrapContent.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

// Reads the file again on each call. The top level is keyed by language, and below that by the
// English text.
Engine::Json Words() { return Engine::Json::Parse(Engine::AsText(*Engine::ReadFile(WorldFile("words")))); }

TEST(FilterHelper, FindsBannedWordsInAnyScript) {
  // A hit is listed in found as the text spells it, with whatever stands between its letters, and
  // in the order of the text.
  struct Case {
    std::vector<std::string> words;
    const char *text, *filtered;
    std::vector<std::string> found;
  };
  // Spaces and hyphens between letters are passed over but starred: "a-b c" gives five stars. A
  // capital is accepted at the start of "Abc", while "ABC" stays. Where two words begin alike, the
  // earlier in the list wins: "ab" before "abc" leaves the c. The emoji counts as two characters,
  // so it makes four stars with its neighbours. A banned word that itself holds a hyphen finds
  // nothing, and an empty one is ignored.
  const Case cases[] = {
      {{"abc"}, "xa-b c", "x*****", {"a-b c"}},
      {{"abc"}, "ABC", "ABC", {}},
      {{"abc"}, "Abc, ａbc", "***, ***", {"Abc", "ａbc"}},
      {{"ab", "abc"}, "abc", "**c", {"ab"}},
      {{"abc", "ab"}, "abc", "***", {"abc"}},
      {{"x"}, "xax", "*a*", {"x", "x"}},
      {{"abc"}, "xab", "xab", {}},
      {{"坏人"}, "坏 人, 坏人啊", "***, **啊", {"坏 人", "坏人"}},
      {{"坏人"}, "坏\U0001F600人 go", "**** go", {"坏\U0001F600人"}},
      {{"坏人", "bad"}, "bad坏人bad", "********", {"bad", "坏人", "bad"}},
      {{"a-b"}, "a-b", "a-b", {}},
      {{"", "école"}, "École", "*****", {"École"}},
      {{}, "anything", "anything", {}},
      {{"abc"}, "", "", {}},
  };
  for (const Case& one : cases) {
    // A copy, because the constructor takes the list by reference and changes it, as the end of
    // this test shows.
    std::vector<std::string> words = one.words;
    FilterHelper filter(words);
    EXPECT_EQ(filter.Contain(one.text), !one.found.empty()) << one.text;
    EXPECT_EQ(filter.Filter(one.text, '*'), one.filtered);
    // Contain has gone over the same text before Filter, yet a hit must not be listed twice for
    // that.
    EXPECT_EQ(filter.IllegalWords(), one.found) << one.text;
  }
  std::vector<std::string> words = {"ab", "ab", "cd", "ab"};
  FilterHelper filter(words);
  // Neighbouring duplicates are merged in the caller's own list; the last "ab" stays because "cd"
  // stands between.
  EXPECT_EQ(words, (std::vector<std::string>{"ab", "cd", "ab"}));
}

// Drives the chat panel as a player would and feeds it through the test's server. Say sends a line
// over the link and waits until the data holds it, Seen reads back the rows in view, and Scroll
// plays a finger on the list. Rooms live in the game's shared ChatGameData, so tests can check the
// data and the picture separately.
class Chat : public FeatureScreen {
 protected:
  static constexpr const char *lines = "Widget/Frame/Window/Talk/Lines",
                              *news = "Widget/Frame/Window/Front/News",
                              *editor = "Widget/Frame/Window/Editor", *send = "Widget/Frame/Window/Send";

  void Enter() {
    EnterWorld();
    Open(PanelID::Chat);
  }
  void Say(const std::string& text, int64_t who = 8, ChatRoomType room = ChatRoomType::WORLD) {
    // Counted before the push, so that the line's arrival can be told from what was there already.
    const size_t before = data.GetChatInfo(room).size();
    // The time goes up by a millisecond with each line, which gives repeated texts a place in
    // order. Player 8 is somebody else; the reader himself is 100042.
    server.Push(GcSendMsgToPlayer{
        .content = Schema::New(Game::Protocols::ChatContent{.timeStamp = 1798080000000 + said++,
                                                            .context = text,
                                                            .playerId = who,
                                                            .channel = static_cast<int32_t>(room)})});
    ASSERT_TRUE(Until([&] { return data.GetChatInfo(room).size() > before; }));
    Frame();
  }
  // The texts in view, from the top.
  std::vector<std::string> Seen() const {
    // Sorted by the negated height, since y grows upwards: rows at 40 and 10 become -40 and -10,
    // and the upper one comes first. The order of the children doesn't matter. A row cut by the
    // edge counts if the middle of its text is in view.
    std::vector<std::pair<float, std::string>> rows;
    const Engine::DrawPanel& view = *Part(lines).Get<Engine::DrawPanel>();
    for (const Engine::Object* row : Part(std::string(lines) + "/List").Children()) {
      const auto* text = row->FindChild("Content")->Get<Engine::Label>();
      if (row->IsActive() && view.Shows(text->WorldCenter()))
        rows.emplace_back(-text->WorldCenter().y, text->Text());
    }
    std::ranges::sort(rows);
    std::vector<std::string> seen;
    for (auto& [place, text] : rows) seen.push_back(text);
    return seen;
  }
  void Scroll(float way) {
    auto* view = Part(lines).Get<Engine::ScrollView>();
    // Raised by hand, because MoveRelative alone is no drag, and the panel should take this for
    // the reader's own doing. A negative way leads to older lines, a positive one to the end.
    view->onDragStarted();
    view->MoveRelative({0, way, 0});
    Frame(2);
  }

  ChatGameData& data = *GameData::Instance().ChatData;
  int32_t said = 0;
};

TEST_F(Chat, ReadersKeepTheirPlaceAndHearWhatTheyMiss) {
  Enter();
  for (int32_t i = 0; i < 12; i++) Say("hello");
  Scroll(-60);  // half a line of a short talk
  Say("hello");
  EXPECT_TRUE(Part(news).IsActive());
  Tap(news);
  // Each seventh line, from 0 to 98, is long and wraps, so the rows differ in height. The last,
  // 99, is a short one.
  for (int32_t i = 0; i < 100; i++) Say(i % 7 == 0 ? std::string(150, 'w') : "line " + std::to_string(i));
  EXPECT_EQ(Seen().back(), "line 99");
  EXPECT_FALSE(Part(news).IsActive());

  Scroll(-3000);
  const std::vector<std::string> read = Seen();
  // Makes sure that he has really left the end; otherwise the comparisons below would show
  // nothing.
  EXPECT_NE(read.back(), "line 99");
  for (int32_t i = 100; i < 105; i++) Say("line " + std::to_string(i));
  EXPECT_EQ(Seen(), read);
  // What was said while the link was down comes with the next login. His own words don't call him away now.
  // Somebody may have said more before that is told. Here he hears his alliance, too.
  Say("from an ally", 8, ChatRoomType::ALLIANCE);
  GcGetChatContentList past;
  const auto recall = [&](int32_t time, const std::string& text, int64_t who = 8) {
    past.content.push_back(Schema::New(Game::Protocols::ChatContent{
        .timeStamp = 1798080000000 + time, .context = text, .playerId = who, .channel = 1}));
  };
  const std::string longLine(150, 'm');
  recall(said++, "own", 100042);
  recall(said++, longLine);
  Say("line 105");
  server.Push(past);
  Frame(5);
  EXPECT_EQ(Seen(), read);
  EXPECT_TRUE(Text(std::string(news) + "/Text").starts_with("8"));
  Tap(news);
  const std::vector<std::string> end = Seen();
  EXPECT_EQ(std::vector(end.end() - 4, end.end()),
            (std::vector<std::string>{"from an ally", "own", longLine, "line 105"}));
  EXPECT_FALSE(Part(news).IsActive());

  // At the very top, where the oldest lines make room for new ones.
  Scroll(-100000);
  // MoveRelative can overshoot by far, so the view is brought back to the list's edge before
  // anything is read.
  Part(lines).Get<Engine::ScrollView>()->RestrictWithinBounds(true);
  const std::vector<std::string> oldest = Seen();
  for (int32_t i = 106; i < 109; i++) Say("line " + std::to_string(i));
  // Rows that vanish above must not shift what he is reading.
  EXPECT_EQ(Seen(), oldest);
  Scroll(100000);
  Part(lines).Get<Engine::ScrollView>()->RestrictWithinBounds(true);
  Frame();
  EXPECT_EQ(Seen().back(), "line 108");
  EXPECT_FALSE(Part(news).IsActive()) << "the reader has come back by himself";
  // After his own line the view stays at the end, where he already was.
  Say("own", 100042);
  EXPECT_EQ(Seen().back(), "own");

  auto* view = Part(lines).Get<Engine::ScrollView>();
  // The wheel's sign is the reverse of Scroll's: positive leads to older lines. The way back is
  // twice as long, so it reaches the end, and 100 frames let the movement run out.
  view->Scroll(20);
  Frame(100);
  Say("line 109");
  EXPECT_TRUE(Part(news).IsActive());
  view->Scroll(-40);
  Frame(100);
  EXPECT_EQ(Seen().back(), "line 109");
  EXPECT_FALSE(Part(news).IsActive()) << "the wheel has brought him back";
}

TEST_F(Chat, AWindowOfAnyShapeIsFullOfWordsDownToTheLast) {
  Enter();
  for (int32_t i = 0; i < 40; i++) Say("line " + std::to_string(i));
  const Engine::DrawPanel& view = *Part(lines).Get<Engine::DrawPanel>();
  const int32_t row = Part(std::string(lines) + "/List").Get<UIFlexibleWrapContent>()->itemSize;
  for (const auto& [width, height] : {std::pair(1000, 2800), {1920, 1080}, {1080, 2400}}) {
    Engine::TheDevice().screenWidth = width;
    Engine::TheDevice().screenHeight = height;
    Frame(5);
    const std::vector<std::string> seen = Seen();
    EXPECT_EQ(seen.back(), "line 39") << width << "x" << height;
    // Less than one row may be missing from a full view. With rows of 50 and a view of 420, eight
    // rows pass, as 9 * 50 is 450, and seven don't, as 8 * 50 is 400.
    EXPECT_GE(static_cast<float>(std::ssize(seen) + 1) * static_cast<float>(row), view.ViewSize().y);
  }
}

TEST_F(Chat, WordsReachTheRoomTheyAreMeantFor) {
  Enter();
  // Taken before sending, so the wait below ends with the new line and not with an old one.
  const size_t world = data.GetChatInfo(ChatRoomType::WORLD).size();
  Part(editor).Get<Engine::InputField>()->SetValue("You bastard!");
  Tap(send);
  EXPECT_EQ(Part(editor).Get<Engine::InputField>()->Value(), "");
  ASSERT_TRUE(Until([&] { return data.GetChatInfo(ChatRoomType::WORLD).size() > world; }));
  EXPECT_EQ(Seen().back(), "You bastard!") << "one's own words stay as they are";
  Say("You bastard!");
  // Seven letters, seven stars. The filter applies to what others say, while the same words from
  // the player himself went through unchanged.
  EXPECT_EQ(Seen().back(), "You *******!");

  Tap("Widget/Frame/Window/Tabs/Alliance");
  EXPECT_EQ(Seen().back(), "Well done.");
  // A line that comes in while a tab is open joins the view whatever its room. Opening the tab
  // anew fills it from its own room, so this line is gone after the two taps below.
  Say("from the world");
  EXPECT_EQ(Seen().back(), "from the world");
  Tap("Widget/Frame/Window/Tabs/World");
  Tap("Widget/Frame/Window/Tabs/Alliance");
  EXPECT_EQ(Seen().back(), "Well done.");

  // The past is told again after each login.
  const auto before = data.GetChatInfo(ChatRoomType::ALLIANCE);
  bool hasAnswered = false;
  // Listening starts before the request goes out, so the answer can't slip by.
  Listen<ME_ChatNotify>([&](const auto&) { hasAnswered = true; });
  NetManager::Instance().Send(CgGetChatContentList{.channel = 2});
  ASSERT_TRUE(Until([&] { return hasAnswered; }));
  // The earlier state was copied, not referenced, so it can be held against the room after the
  // second telling.
  EXPECT_EQ(data.GetChatInfo(ChatRoomType::ALLIANCE), before);
}

TEST_F(Chat, EachAllianceHasItsOwnTalk) {
  const auto changeTo = [](const char* alliance) {
    UpdateState(std::string(R"({"playerInfo": {"allianceId": ")") + alliance + R"("}})");
  };
  using Lines = std::vector<std::string>;
  Enter();
  const Lines ofWorld = Seen();
  Tap("Widget/Frame/Window/Tabs/Alliance");
  EXPECT_EQ(Seen().back(), "Well done.");
  // The same alliance as before, so its talk must survive; a changed name, or an empty one, clears
  // it.
  changeTo("lions");
  EXPECT_EQ(Seen().back(), "Well done.") << "a new login tells of the same one again";
  changeTo("");
  EXPECT_EQ(Seen(), Lines{});
  Tap("Widget/Frame/Window/Tabs/World");
  Tap("Widget/Frame/Window/Tabs/Alliance");
  // Without an alliance the tap on its tab leads nowhere, and the world's lines stay.
  EXPECT_EQ(Seen(), ofWorld);

  // Said while the player belongs to nobody. The line has to be kept and shown once he joins, not
  // thrown away by the change.
  Say("Welcome!", 12, ChatRoomType::ALLIANCE);  // which may come before the news that he is one of them
  changeTo("ravens");
  Tap("Widget/Frame/Window/Tabs/Alliance");
  EXPECT_EQ(Seen(), Lines{"Welcome!"});
  // Enough lines to move the view down, so that the reset of the offset after the next change is
  // really put to the test.
  for (int32_t i = 0; i < 20; i++) Say("line", 12, ChatRoomType::ALLIANCE);
  changeTo("wolves");
  EXPECT_EQ(Seen(), Lines{});
  EXPECT_EQ(Part(lines).Get<Engine::DrawPanel>()->ClipOffset(), Engine::Vector2(0))
      << "where the list's end was, nobody sees that nothing has been said";
  Say("Good evening.", 12, ChatRoomType::ALLIANCE);
  EXPECT_EQ(Seen(), Lines{"Good evening."});
}

TEST_F(Chat, NobodyHearsAnotherAlliance) {
  Enter();
  UpdateState(R"({"playerInfo": {"allianceId": "ravens"}})");
  NetManager::Instance().Send(CgGetChatContentList{.channel = 2});
  NetManager::Instance().Send(CgEnterMap{});
  // Handed to the server to run, since the world belongs to it.
  server.Run([&] {
    world->pace = 0.001;
    StandIns::BringToLife(*world);
  });
  const auto& ofWorld = data.GetChatInfo(ChatRoomType::WORLD);
  // An empty room proves little by itself. This waits for a line the world is known to speak, and
  // then looks at the alliance's room.
  ASSERT_TRUE(
      Until([&] { return ofWorld.back()->content == "Does anybody have a use for thirty short ladders?"; }));
  EXPECT_TRUE(data.GetChatInfo(ChatRoomType::ALLIANCE).empty());
}

// In one millisecond, and even in the same words, or with a clock that goes back a little.
TEST_F(Chat, TwoLinesAreTwoHoweverOftenThePastIsTold) {
  // Hides the fixture's counter of the same name, so times here are set by hand.
  auto said = [](const char* words, int64_t later = 0) {
    return Schema::New(Game::Protocols::ChatContent{
        .timeStamp = 1798080000000 + later, .context = words, .playerId = 8, .channel = 1});
  };
  // The later line is heard first. Both have the same words and speaker, and differ by a
  // millisecond.
  for (int64_t later : {2, 1}) data.Hear(*said("A friend.", later));
  for (int32_t login = 0; login < 2; login++) {
    // Two of the five lines are known from above, so the first round adds three and the second
    // none. The two "Ho!" are alike in everything, so comparing a line with those present isn't
    // enough; how often it occurs has to count.
    data.Recall(
        {said("Ho!"), said("Ho!"), said("Who goes there?"), said("A friend.", 2), said("A friend.", 1)});
    EXPECT_EQ(data.GetChatInfo(ChatRoomType::WORLD).size(), 5u);
  }
}

TEST_F(Chat, ATranslationStandsBelowItsLine) {
  Enter();
  Say("Bonjour");
  const Engine::Object* line = nullptr;
  // The row is looked up by its text, and must be found before the tap, because the text changes
  // with the translation.
  for (const Engine::Object* row : Part(std::string(lines) + "/List").Children())
    if (row->FindChild("Content")->Get<Engine::Label>()->Text() == "Bonjour") line = row;
  ASSERT_TRUE(line);
  Tap(*line->FindChild("TranslateMark"));
  Frame(2);
  EXPECT_TRUE(Seen().back().starts_with("Bonjour\n==="));
  EXPECT_NE(Seen().back().find("= Translated ="), std::string::npos) << "in the player's language";
  EXPECT_FALSE(line->FindChild("TranslateMark")->IsActive()) << "once is enough";
}

TEST_F(Chat, DecentSentencesStayAsTheyAre) {
  // The filter passes over spaces, so "Let's hit" and "Who retreats" could each yield a rude word
  // across a gap. No panel is needed for this, as the data filters by itself.
  for (const char* said : {"Let's hit them at dawn. Who retreats until then?", "这场混战打得漂亮！"})
    EXPECT_EQ(data.Filter(said), said);
}

TEST_F(Chat, TwoPlayersOfOneWorldHearEachOther) {
  EnterWorld();
  GameFrame::Instance().RemoveModule<ReconnectModule>();  // it would bring the one before back
  // On devices of their own, one after the other.
  auto logIn = [&](int64_t account, int64_t player, const std::string& language = "English") {
    server.CutAll();
    ASSERT_TRUE(Until([] { return !Game::Net::NetworkManager::Instance().IsConnected(); }));
    data.Dispose();
    NetManager::Instance().Connect("127.0.0.1", server.Port());
    ASSERT_TRUE(Until([] { return Game::Net::NetworkManager::Instance().IsConnected(); }));
    const CgLogin login{.uid = account, .language = language};
    bool hasAnswered = false;
    NetManager::Instance().SendOrTell(login, [&](const auto&) { hasAnswered = true; });
    ASSERT_TRUE(Until([&] { return hasAnswered; }));
    NetManager::Instance().Send(CgEnterMap{});
    ASSERT_TRUE(Until([&] { return PlayerGameInfo::Instance().PlayerData()->id == player; }));
    ASSERT_TRUE(Until([&] { return !data.GetChatInfo(ChatRoomType::WORLD).empty(); }));
  };
  auto who = [&](const std::string& text) -> std::string {
    // The first line with these words decides, and "nobody" tells that it hasn't been heard.
    for (const ChatLine& line : data.GetChatInfo(ChatRoomType::WORLD))
      if (line->content == text) return line->isMine ? "I" : line->name;
    return "nobody";
  };
  auto say = [&](const std::string& text) {
    NetManager::Instance().Send(CgSendChatContent{.channel = 1, .context = text});
    // Waits until the line has come back from the server as his own, so the next login can't cut
    // it off on its way.
    ASSERT_TRUE(Until([&] { return who(text) == "I"; }));
  };
  logIn(1, 100042);
  say("Who is there?");
  logIn(2, 7);
  EXPECT_EQ(who("Who is there?"), "Aldwin");
  say("I am.");
  logIn(1, 100042);
  // The same line is "I" for one player and a name for the other, so whose it is must be settled
  // anew for each login.
  EXPECT_EQ(who("Who is there?"), "I");
  EXPECT_EQ(who("I am."), "Rosamund");
  // Each in the language he has chosen.
  world->words = Words();
  logIn(2, 7, "Chinese");
  // One line, told in two languages: here it is his own in Chinese, and at the end the other
  // player reads it as "Ha!". Names are translated too, but typed words aren't.
  EXPECT_EQ(who("哈！"), "I");
  EXPECT_EQ(who("Who is there?"), "奥德温") << "what somebody has typed stays";
  logIn(1, 100042);
  EXPECT_EQ(who("Ha!"), "Rosamund");
}

// Whoever asks his alliance hears something; a remark is none of their business.
TEST_F(Chat, FriendsAnswerWhatTheyKnow) {
  Enter();
  world->pace = 0.01;
  world->answers = Engine::Json::Parse(Engine::AsText(*Engine::ReadFile(WorldFile("answers"))));
  const auto& heard = data.GetChatInfo(ChatRoomType::ALLIANCE);
  const std::pair<const char*, const char*> cases[] = {
      {"What should I do next?", "First the red numbers"},
      {"How do I win?", "Touch a land that touches yours"},
      {"怎么获得金币", "Gold comes from your lands"},
      {"Shall I attack wolves with you?", "Every lord marches alone here"},
      {"Why is the sea blue?", "That I don't know"},
      {"This is a fine evening.", ""}};
  for (const auto& [question, answer] : cases) {
    // The question itself adds one line and an answer a second, so a remark has to leave it at
    // one.
    const size_t before = heard.size(), after = before + (*answer ? 2 : 1);
    NetManager::Instance().Send(CgSendChatContent{.channel = 2, .context = question});
    ASSERT_TRUE(Until([&] { return heard.size() >= after; })) << question;
    // The wait ends as soon as enough lines are there; these frames give a surplus one time to
    // turn up before the exact count.
    Frame(10);
    ASSERT_EQ(heard.size(), after) << question;
    if (*answer) {
      EXPECT_TRUE(heard.back()->content.starts_with(answer)) << heard.back()->content;
      EXPECT_EQ(heard.back()->name, "Rosamund");
    }
  }
}

TEST(WordsOfTheWorld, AreThereInChineseToo) {
  const Engine::Json chinese = Words()["Chinese"];
  // An empty dictionary is reported once here, not as a failure for each text.
  ASSERT_GT(chinese.Count(), 0u);
  const std::set<std::string> shown = {"name",        "context", "content",  "announcement",
                                       "declaration", "message", "cityName", "leaderName"};
  // A std::function, because the lambda has to call itself by name.
  std::function<void(const Engine::Json&, const std::string&)> look = [&](const Engine::Json& value,
                                                                          const std::string& field) {
    const std::string text = value.AsText();
    // Texts that begin with "@" or "cityName" are passed over, as are fields outside the list
    // above.
    if (value.GetKind() == Engine::Json::Kind::Text && shown.contains(field) && !text.starts_with("@") &&
        !text.starts_with("cityName")) {
      EXPECT_TRUE(chinese.Has(text)) << text;
    }
    for (const auto& [name, part] : value.Members()) look(part, name);
    // Items keep the name of the field their array stands in, so each text in a "content" list is
    // checked as content.
    for (const Engine::Json& item : value.Items()) look(item, field);
  };
  for (const char* name : {"world", "empty", "answers"})
    look(Engine::Json::Parse(Engine::AsText(*Engine::ReadFile(WorldFile(name)))), "");
}

TEST_F(Chat, NothingWrittenIsLost) {
  Enter();
  auto& typed = *Part(editor).Get<Engine::InputField>();
  // From here on the server refuses what is said.
  server.Answer<CgSendChatContent>([](const CgSendChatContent&) {
    return StandIns::GameServer::Reply{BizReqError{.code = 1, .desc = "You are muted"}};
  });
  typed.SetValue("A long speech");
  Tap(send);
  // Sending clears the field at once, so the text has to come back with the refusal, which takes a
  // while.
  EXPECT_TRUE(Until([&] { return typed.Value() == "A long speech"; })) << "refused";
  server.CutAll();
  ASSERT_TRUE(Until([] { return !Game::Net::NetworkManager::Instance().IsConnected(); }));
  Tap(send);
  // No wait here: without a link, the words must still be in the field right after the tap.
  EXPECT_EQ(typed.Value(), "A long speech") << "without a link";
}

}  // namespace
}  // namespace HotFix_Project
