#include "Code/Framework/core/NetManager.h"

#include "Code/Framework/core/LateAnswer.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/Tick.h"
#include "Code/Framework/log/Debug.h"
#include "engine/base/Text.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/messages/chat.h"
#include "schema/messages/debug.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/items.h"
#include "schema/messages/mail.h"
#include "schema/messages/map.h"
#include "schema/messages/session.h"
#include "tests/net/Links.h"
#include "tools/standins/GameServer.h"

using namespace Game::Protocols;
using Game::Net::Msg::BizMsg;
using HotFix_Project::NetManager;
using StandIns::GameServer;

namespace {

// Connects a client and keeps its doings in story, each as a word that ends with a blank: "diff5 "
// for changes to player 5, "notice:x " for a notice, "1201 " for a handled message and "1201empty
// " for one whose body is null. The order of the words is the order of the calls.
class Messages : public Links {
 protected:
  explicit Messages(GameServer::Manner manner = GameServer::Manner::Obliging) : server(0, manner) {
    NetManager& manager = NetManager::Instance();
    manager.Init();
    manager.UpdatePlayerData = [this](std::shared_ptr<MPlayerData> data) {
      story += "diff" + std::to_string(data->id.value_or(0)) + " ";
    };
    manager.ShowErrorNotice = [this](const std::string& text) { story += "notice:" + text + " "; };
    // 1201 is the answer GcItemUse, 206 the message that NextStory waits for, and 9999 stands for
    // an id that the table of messages doesn't know.
    for (int32_t id : {1201, 206, 9999})
      manager.RegisterMsgHandler(id, [this](const BizMsg& message) {
        story += std::to_string(message.Type) + (message.Body ? "" : "empty") + " ";
      });
    // Without this the frames that Await runs would move the clock but never take anything from
    // the link.
    Engine::Loop().Add(Engine::Stage::UpdateList, [] { Game::Net::NetworkManager::Instance().Update(); });
    int32_t state = 0;
    using HotFix_Project::ME_NetConnectStateChange, HotFix_Project::Frame::ModuleEventManager;
    int32_t key = HotFix_Project::Frame::ClassKey<ME_NetConnectStateChange>();
    // The listener writes to a local variable of this constructor, so it has to be removed before
    // the constructor returns.
    ModuleEventManager::AddEvent(
        key,
        [&](const HotFix_Project::Frame::Notification& news) {
          state = std::any_cast<const ME_NetConnectStateChange*>(news.body)->connectState;
        },
        "test");
    manager.Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(Await([&] { return state == Game::Net::NetConst::NET_CONNECT_STATE_CONNECTED; }));
    ModuleEventManager::RemoveEvent(key, "test");
  }
  // What the client does with a message, told by the one behind it that everybody hears.
  std::string StoryOf(const IMessage& message) {
    server.Push(message);
    return NextStory();
  }
  // The body begins with the message's id in four bytes, the highest first: 0000270f is 9999. That
  // lets a test send what no message type could produce.
  std::string StoryOf(Net::Bytes body) {
    server.Push(0, std::move(body));
    return NextStory();
  }
  // The link keeps its order, so once the marker's "206 " is in the story, whatever was pushed
  // before it has been dealt with. This also proves that nothing happened where a test expects "".
  // The story is emptied for the next call, and the last four characters, the marker itself, are
  // cut off.
  std::string NextStory() {
    server.Push(GcSendMsgToPlayer{});
    EXPECT_TRUE(Await([this] { return story.ends_with("206 "); }));
    std::string told = std::exchange(story, "");
    return told.substr(0, told.size() - 4);
  }

  GameServer server;
  std::string story;
  Engine::LogCapture log;
};

std::shared_ptr<MPlayerData> Diff(int64_t id) {
  auto data = Schema::New<MPlayerData>();
  data->id = id;
  return data;
}

}  // namespace

TEST_F(Messages, AReplysChangesComeBeforeItsHandlers) {
  // The data is there but has no bytes, which still gives the handler a body. After the reset
  // below there is no data at all, and the handler is called with a null body.
  BizResponse response{.msgType = 1201, .msgData = Net::Bytes(), .playerDiffData = Diff(5)};
  EXPECT_EQ(StoryOf(response), "diff5 1201 ");
  response.msgData.reset();
  EXPECT_EQ(StoryOf(response), "diff5 1201empty ");
  response.msgType = 1203;  // nobody listens
  EXPECT_EQ(StoryOf(response), "diff5 ");
  EXPECT_EQ(StoryOf(BizReqError{.code = 3, .desc = "x", .playerDiffData = Diff(6)}), "diff6 notice:x ");
  EXPECT_TRUE(log.Contains(" 服务器返回错误提示信息 3  desc x"));
  EXPECT_NE(StoryOf(BizReqError{.code = 3}), "notice: ") << "an empty notice";
  EXPECT_EQ(StoryOf(BizReqFill{.playerDiffData = Diff(7)}), "diff7 ");
  EXPECT_EQ(StoryOf(NotifyDiff{.playerDiffData = Diff(8)}), "diff8 ");
  EXPECT_EQ(StoryOf(FromHex("0000270f0801")), "9999empty ");  // an id outside the table
  // The id 1, then a field's tag without its value. The message reaches nobody and leaves an error
  // in the log, while the marker after it still arrives: one bad message doesn't end the link.
  EXPECT_EQ(StoryOf(FromHex("0000000108")), "");              // cut short
  EXPECT_TRUE(log.Contains("消息解析出错："));
}

// Whether the server repeats the numbers of requests, or counts what it sends.
class EitherServer : public Messages, public testing::WithParamInterface<GameServer::Manner> {
 protected:
  EitherServer() : Messages(GetParam()) {
    // Writes down which request an answer was matched with: an item's by its count, a letter's by
    // its id, and "none" when it belongs to neither. A refusal has "refused:" in front, so the
    // word shows both the outcome and the match.
    auto hear = [this](const BizMsg& message) {
      auto use = message.Request.As<CgItemUse>();
      auto letter = message.Request.As<CgMailRead>();
      heard += (message.IsRefusal() ? "refused:" : "") +
               (use      ? Engine::ToText(use->count)
                : letter ? letter->id
                         : "none") +
               " ";
    };
    // Refusals arrive under the id of BizReqError and not under that of the expected answer, so
    // the same function listens to that id too.
    for (int32_t id : {GcItemUse::schema.id, GcMailRead::schema.id, BizReqError::schema.id})
      NetManager::Instance().RegisterMsgHandler(id, hear);
    server.Answer<CgLogin>([](const CgLogin&) { return GameServer::Reply{GcLogin{}}; });
    server.Answer<CgItemUse>([](const CgItemUse& request) { return AnswerTo(request.count == 2); });
    server.Answer<CgMailRead>([](const CgMailRead& request) {
      return request.id == "gone" ? AnswerTo(true) : GameServer::Reply{GcMailRead{}};
    });
    // As every server it hears of a login first.
    server.Push(GcSendMsgToPlayer{});
    bool isIn = false;
    NetManager::Instance().RegisterMsgHandler(GcLogin::schema.id, [&](const BizMsg&) { isIn = true; });
    NetManager::Instance().Send(CgLogin{});
    EXPECT_TRUE(Await([&] { return isIn; }));
  }
  static GameServer::Reply AnswerTo(bool isRefused) {
    return {isRefused ? IMessage(BizReqError{.desc = "no"}) : IMessage(GcItemUse{})};
  }
  // All requests are open at the same time before the first answer leaves: the answers are held
  // until the server has one for each request, and are then released in the order asked for. Each
  // word ends with one blank, so counting blanks counts answers.
  std::string HearingOf(const std::vector<IMessage>& requests, GameServer::Release release) {
    heard = "";
    server.HoldAnswers(true);
    for (const IMessage& request : requests) NetManager::Instance().Send(request);
    const auto count = std::ssize(requests);
    EXPECT_TRUE(Await([&] { return server.HeldCount() == count; }));
    server.HoldAnswers(false, release);
    EXPECT_TRUE(Await([&] { return std::ranges::count(heard, ' ') == count; })) << heard;
    return heard;
  }
  std::string heard;
};

TEST_P(EitherServer, AnswersAndRefusalsKnowTheirRequest) {
  // Requests of one kind can't be told apart by the type of their answers. In the mixed list the
  // type helps, except for the refusal, which looks the same for both kinds.
  const std::vector<IMessage> alike{CgItemUse{.count = 1}, CgItemUse{.count = 2}, CgItemUse{.count = 3}};
  const std::vector<IMessage> mixed{CgItemUse{.count = 1}, CgMailRead{.id = "gone"}, CgItemUse{.count = 3},
                                    CgMailRead{.id = "letter"}};
  using Release = GameServer::Release;
  EXPECT_EQ(HearingOf(alike, Release::InOrder), "1 refused:2 3 ");
  EXPECT_EQ(HearingOf(mixed, Release::InOrder), "1 refused:gone 3 letter ");
  // In another order a refusal is known when the others have their answers.
  EXPECT_EQ(HearingOf({CgItemUse{.count = 1}, CgMailRead{.id = "letter"}}, Release::Backwards), "letter 1 ");
  // The order of the words is left open here, so just the length is compared: 17 characters for 1,
  // 3 and refused:gone with their blanks. The next check makes sure that the refusal went to the
  // letter.
  EXPECT_EQ(
      HearingOf({CgItemUse{.count = 1}, CgMailRead{.id = "gone"}, CgItemUse{.count = 3}}, Release::Backwards)
          .size(),
      std::string("1 3 refused:gone ").size());
  EXPECT_TRUE(heard.find("refused:gone") != heard.npos) << heard;
  server.Push(GcItemUse{});  // nobody asked
  EXPECT_TRUE(Await([&] { return heard.ends_with("none "); }));
}

TEST_P(EitherServer, EveryRequestEnds) {
  NetManager& manager = NetManager::Instance();
  server.HoldAnswers(true);
  manager.SendOrTell(CgItemUse{.count = 5});
  // One frame moves the clock by 21 seconds, beyond the time that a request may wait. Tick is then
  // run by hand, so that the timeout is dealt with before the next line looks at its result.
  Step(21);
  ::Frame::Tools::Tick::Update();
  EXPECT_EQ(heard, "refused:5 ") << "a silent server holds nothing for ever";
  EXPECT_TRUE(story.find("notice:") != story.npos) << "and who has touched a button is told";
  server.HoldAnswers(false);
  // The timeout has already ended request 5 with a refusal, yet its late answer is still matched
  // with 5 and not reported as "none".
  EXPECT_TRUE(Await([&] { return heard == "refused:5 5 "; })) << "what comes late all the same is heard";

  heard = "";
  manager.Send(CgItemUse{.count = 4});
  // Closing the link refuses what is still open at once, within the call: no frame runs before the
  // check.
  Game::Net::NetworkManager::Instance().Close();
  EXPECT_EQ(heard, "refused:4 ");
}
INSTANTIATE_TEST_SUITE_P(Manners, EitherServer,
                         testing::Values(GameServer::Manner::Obliging, GameServer::Manner::Wilful));

// A server that counts its answers gives the next one the number of the one that was lost.
class AfterALostAnswer : public Messages, public testing::WithParamInterface<GameServer::Manner> {
 protected:
  AfterALostAnswer() : Messages(GetParam()) {}
};
TEST_P(AfterALostAnswer, TheNextPurchaseHasItsOwn) {
  server.Answer<CgItemUse>([](const CgItemUse&) { return GameServer::Reply{GcItemUse{}}; });
  std::string heard;
  // Each purchase has a listener that remembers its own count, so an answer handed to the wrong
  // purchase would show up as the wrong number.
  auto buy = [&](int32_t count) {
    NetManager::Instance().SendOrTell(CgItemUse{.count = count}, [&heard, count](const BizMsg& answer) {
      heard += (answer.IsRefusal() ? "nothing for " : "") + std::to_string(count) + " ";
    });
  };
  buy(1);
  EXPECT_TRUE(Await([&] { return heard == "1 "; }));
  server.HoldAnswers(true);
  buy(2);
  EXPECT_TRUE(Await([&] { return server.HeldCount() == 1; }));
  // The held answer to purchase 2 is thrown away, so this purchase can end by its timeout alone.
  server.HoldAnswers(false, GameServer::Release::Never);
  Step(21);
  ::Frame::Tools::Tick::Update();
  EXPECT_EQ(heard, "1 nothing for 2 ");
  // For a server that counts, the answer to 3 bears the number that 2 was waiting for. Matching by
  // number alone could take it for the late answer to 2, and purchase 3 would stay without its
  // goods.
  buy(3);
  EXPECT_TRUE(Await([&] { return heard == "1 nothing for 2 3 "; })) << heard;
}
INSTANTIATE_TEST_SUITE_P(Manners, AfterALostAnswer,
                         testing::Values(GameServer::Manner::Obliging, GameServer::Manner::Wilful));

// Where the server repeats their numbers.
TEST_F(Messages, WhatComesLateIsForItsOwnOrderAlsoWhenAnEarlierOneWasLost) {
  server.Answer<CgItemUse>([](const CgItemUse&) { return GameServer::Reply{GcItemUse{}}; });
  std::string heard;
  for (const int32_t count : {1, 2}) {
    server.HoldAnswers(true);
    // The listener may be called twice for one order, first with the refusal of the timeout and
    // later with the real answer. Both orders time out here, so refusals are left out of the
    // record.
    NetManager::Instance().SendOrTell(CgItemUse{.count = count}, [&heard, count](const BizMsg& answer) {
      if (!answer.IsRefusal()) heard += std::to_string(count) + " ";
    });
    EXPECT_TRUE(Await([&] { return server.HeldCount() == 1; }));
    Step(21);
    ::Frame::Tools::Tick::Update();
    // The answer to the first order is lost for good, that to the second is just late. It must
    // reach the second listener although the first order never had an answer.
    server.HoldAnswers(false, count == 1 ? GameServer::Release::Never : GameServer::Release::InOrder);
  }
  EXPECT_TRUE(Await([&] { return !heard.empty(); }));
  EXPECT_EQ(heard, "2 ");
}

// Also of a refusal without a reason, and of an answer that can't be read. What the client asks by itself he need not
// hear of.
TEST_F(Messages, WhoHasTouchedAButtonIsToldOnceThatNothingCameOfIt) {
  using Reply = GameServer::Reply;
  // What the server replies, and how many notices the player should see when he has touched a
  // button and when the client asked by itself.
  struct Case {
    const char* name;
    Reply reply;
    int32_t toldOfTouch, toldOfOther;
  };
  NetManager& manager = NetManager::Instance();
  // A refusal is shown in both cases. A reply without data, or none at all, matters just to
  // somebody who waits for the result of his touch. Changes alone are a result, so they raise no
  // notice.
  for (const Case& test :
       {Case{"a reason", {BizReqError{.desc = "no"}}, 1, 1},
        Case{"no reason", {BizReqError{.code = 7}}, 1, 1}, Case{"no data", {BizReqFill{}}, 1, 0},
        Case{"nothing", {}, 1, 0}, Case{"changes alone", {{}, Diff(5)}, 0, 0}}) {
    SCOPED_TRACE(test.name);
    server.AnswerAll([&](const GameServer::Request&) { return test.reply; });
    for (const bool isTouched : {true, false}) {
      story = "";
      isTouched ? manager.SendOrTell(CgItemUse{}) : manager.Send(CgItemUse{});
      server.CatchUp();
      const std::string told = NextStory();
      // A notice is written as "notice:" and its text, so the colons tell how many there were.
      const auto notices = std::ranges::count(told, ':');
      EXPECT_EQ(notices, isTouched ? test.toldOfTouch : test.toldOfOther) << told;
    }
  }
}

TEST_F(Messages, ALostLinkLosesOrdersAndNoQuestions) {
  NetManager& manager = NetManager::Instance();
  server.HoldAnswers(true);
  // The question stays open when the first Connect below replaces the link. That TakeLostAnswer
  // then says false shows that a question isn't counted as a lost order.
  manager.SendQuestion(CgItemUse{});
  for (const bool isToldBefore : {false, true}) {
    manager.Connect("127.0.0.1", server.Port());
    EXPECT_FALSE(HotFix_Project::TakeLostAnswer());
    // SendOrTell returns false while there is no link yet, so it is tried again in each frame.
    // Await stops at the first true, hence exactly one order goes out.
    ASSERT_TRUE(Await([&] { return manager.SendOrTell(CgItemUse{}); }));
    if (isToldBefore) {
      Step(21);
      ::Frame::Tools::Tick::Update();
    }
    Game::Net::NetworkManager::Instance().Close();
    // An order that was open when the link closed is reported as lost. After the timeout the
    // player already knows that nothing came of it, so closing the link then loses nothing more.
    // The call also takes the report away, as the check after the next Connect shows.
    EXPECT_EQ(HotFix_Project::TakeLostAnswer(), !isToldBefore);
  }
}

TEST_F(Messages, EachTouchSendsWhateverWaitsForItsAnswer) {
  std::vector<int32_t> asked;  // on the server's thread
  server.Answer<CgItemUse>([&](const CgItemUse& request) {
    asked.push_back(request.count);
    return GameServer::Reply{GcItemUse{}};
  });
  std::string heard;
  auto hear = [&](const char* who) { return [&heard, who](const BizMsg&) { heard += who; }; };
  NetManager& manager = NetManager::Instance();
  server.HoldAnswers(true);
  // The first two orders are equal, and the second is sent while the first still waits. It must go
  // to the server as an order of its own and not be dropped as a repetition.
  EXPECT_TRUE(manager.SendOrTell(CgItemUse{.count = 1}, hear("a")));
  EXPECT_TRUE(manager.SendOrTell(CgItemUse{.count = 1}, hear("b")));
  EXPECT_TRUE(manager.SendOrTell(CgItemUse{.count = 2}, hear("c")));
  server.HoldAnswers(false);
  EXPECT_TRUE(Await([&] { return heard == "abc"; })) << heard;
  server.HoldAnswers(false);  // its thread has finished
  EXPECT_EQ(asked, (std::vector<int32_t>{1, 1, 2}));
  EXPECT_EQ(story.find("notice"), story.npos);
  Game::Net::NetworkManager::Instance().Close();
  EXPECT_FALSE(manager.SendOrTell(CgItemUse{}));
  EXPECT_NE(story.find("notice:"), story.npos) << "without a link the player is told";
}

TEST_F(Messages, AFailingHandlerCostsNobodyElseTheReply) {
  int later = 0;
  // This handler stands between that of the fixture and the one that counts, so the test sees that
  // those before and after a failing one are both called.
  NetManager::Instance().RegisterMsgHandler(1201, [](const BizMsg&) { throw std::runtime_error("no"); });
  NetManager::Instance().RegisterMsgHandler(1201, [&](const BizMsg&) { later++; });
  EXPECT_EQ(StoryOf(GcItemUse{}), "1201 ");
  EXPECT_EQ(later, 1);
  EXPECT_TRUE(log.Contains("1201 消息回调逻辑出错："));

  // A listener to the player's state fails over the changes that come with a reply.
  NetManager::Instance().UpdatePlayerData = [](auto) { throw std::runtime_error("no hero"); };
  // The changes are applied before the handlers run. The exception thrown there must end up in the
  // log and not keep the reply from its listeners.
  EXPECT_EQ(StoryOf(BizResponse{.msgType = 1201, .playerDiffData = Diff(5)}), "1201empty ");
  EXPECT_EQ(later, 2);
  EXPECT_TRUE(log.Contains("no hero"));
}

TEST_F(Messages, AreWrittenOutOnRequest) {
  Frame::Debug::enableLogMsgModule = true;
  Frame::Debug::LogMsgModule = Frame::Debug::MsgModule::All;
  auto city = Schema::New<GcSendScalingCityList::ScalingCity>();
  city->x = 7;
  StoryOf(GcSendScalingCityList{.cityList = {city}});
  // The switch is global, so it is set back to keep later messages from being written out as well.
  Frame::Debug::enableLogMsgModule = false;
  for (const char* line :
       {"Msg Begin <color=green> type=Game.Protocols.GcSendScalingCityList,msgId=323</color>",
        "      <color=green>cityList</color>s Count = 1 :", "ScalingCity</color>[0]",
        "                  <color=green>x</color>: 7"})
    EXPECT_TRUE(log.Contains(line)) << line;
}

TEST_F(Messages, ARequestFindsItsAnswer) {
  // GcItemUse comes back just when the command has arrived with its exact text, so the story below
  // also proves that the request was carried over whole.
  server.Answer<CgDebugCmd>([](const CgDebugCmd& request) {
    return GameServer::Reply{request.cmd == "#money 5" ? GcItemUse{} : IMessage(), Diff(9)};
  });
  NetManager::Instance().Send(CgDebugCmd{.cmd = "#money 5"});
  EXPECT_TRUE(Await([&] { return story == "diff9 1201 "; })) << story;

  // Three calls that have nothing valid to send: no message, the id 0, and a record that isn't a
  // message. Each has to end with an error in the log.
  NetManager::Instance().Send(nullptr);
  NetManager::Instance().Send(0, CgItemUse{});
  NetManager::Instance().Send(MPlayerData{});  // no message of the table
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 4) << "the connect line and one for each";
}
