#include "net/NetManager.h"

#include "Code/Framework/GameFrame.h"
#include "Code/Framework/ModuleEvents.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/CodedInputStream.h"
#include "schema/CodedOutputStream.h"
#include "schema/messages.h"
#include "tests/net/Links.h"
#include "tools/standins/GameServer.h"

using namespace Game::Protocols;
using Game::Net::Msg::BizMsg;
using HotFix_Project::NetManager;
using StandIns::GameServer;

namespace {

Net::Bytes BodyOf(const IMessage& message) {
  CodedOutputStream writer;
  message.Encode(writer);
  Net::Bytes body;
  Net::BigWriter(body).Int(message.Description()->id).Put(writer.Bytes());
  return body;
}

class Messages : public Links {
 protected:
  Messages() {
    NetManager& manager = NetManager::Instance();
    manager.Init();
    manager.UpdatePlayerData = [this](std::shared_ptr<MPlayerData> data) {
      story += "diff" + std::to_string(data->id.value_or(0)) + " ";
    };
    manager.ShowErrorNotice = [this](const std::string& text) { story += "notice:" + text + " "; };
    for (int32_t id : {1201, 206, 9999})
      manager.RegisterMsgHandler(id, [this](const BizMsg& message) {
        story += std::to_string(message.Type) + (message.Body ? "" : "empty") + " ";
      });
    Engine::Loop().Add(Engine::Stage::UpdateList, [] { Game::Net::NetworkManager::Instance().Update(); });
    manager.Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(Await([] { return Game::Net::NetworkManager::Instance().IsConnected(); }));
  }
  std::string StoryOf(Net::Bytes body) {
    story.clear();
    server.Push(0, std::move(body));
    server.Push(0, BodyOf(GcSendMsgToPlayer{}));  // always heard
    EXPECT_TRUE(Await([this] { return story.ends_with("206 "); }));
    return story.substr(0, story.size() - 4);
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
  BizResponse response{.msgType = 1201, .msgData = Net::Bytes(), .playerDiffData = Diff(5)};
  EXPECT_EQ(StoryOf(BodyOf(response)), "diff5 1201 ");
  response.msgData.reset();
  EXPECT_EQ(StoryOf(BodyOf(response)), "diff5 1201empty ");
  response.msgType = 1203;  // nobody listens
  EXPECT_EQ(StoryOf(BodyOf(response)), "diff5 ");
  EXPECT_EQ(StoryOf(BodyOf(BizReqError{.code = 3, .desc = "x", .playerDiffData = Diff(6)})),
            "diff6 notice:x ");
  EXPECT_TRUE(log.Contains(" 服务器返回错误提示信息 3  desc x"));
  EXPECT_EQ(StoryOf(BodyOf(BizReqFill{.playerDiffData = Diff(7)})), "diff7 ");
  EXPECT_EQ(StoryOf(BodyOf(NotifyDiff{.playerDiffData = Diff(8)})), "diff8 ");
  EXPECT_EQ(StoryOf(FromHex("0000270f0801")), "9999empty ");  // an id outside the table
  EXPECT_EQ(StoryOf(FromHex("0000000108")), "");              // cut short
  EXPECT_TRUE(log.Contains("消息解析出错："));
}

TEST_F(Messages, AFailingHandlerEndsItsMessageOnly) {
  int later = 0;
  NetManager::Instance().RegisterMsgHandler(1201, [](const BizMsg&) { throw std::runtime_error("no"); });
  NetManager::Instance().RegisterMsgHandler(1201, [&](const BizMsg&) { later++; });
  EXPECT_EQ(StoryOf(BodyOf(GcItemUse{})), "1201 ");
  EXPECT_EQ(later, 0);
  EXPECT_TRUE(log.Contains("1201 消息回调逻辑出错："));
}

TEST_F(Messages, AreSentWithTheIdOfTheirClass) {
  std::vector<std::pair<int32_t, Net::Bytes>> requests;
  std::atomic<int> count = 0;
  server.OnRequest([&](GameServer::Client&, const GameServer::Request& request) {
    requests.emplace_back(request.opCode, request.body);
    count++;
  });
  NetManager::Instance().Send(nullptr);
  NetManager::Instance().Send(0, CgItemUse{});
  NetManager::Instance().Send(MPlayerData{});  // no message of the table
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 3);
  NetManager::Instance().Send(CgDebugCmd{.cmd = "#money 5"});
  ASSERT_TRUE(Await([&] { return count == 1; }));
  EXPECT_EQ(requests[0].first, 9900);
  EXPECT_EQ(requests[0].second, BodyOf(CgDebugCmd{.cmd = "#money 5"}));
}
