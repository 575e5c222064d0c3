#include "tools/standins/Script.h"

#include "Code/Framework/core/NetManager.h"
#include "net/PType.h"
#include "net/ServerConfig.h"
#include "net/gameserver/NetworkManager.h"
#include "net/gateway/NetConnector.h"
#include "net/gateway/NetMsgMgr.h"
#include "schema/messages/debug.h"
#include "schema/records.h"
#include "tests/net/Links.h"

using HotFix_Project::NetManager;

// The servers as people develop against them, with both links at once.
TEST_F(Links, TheServersFollowTheirScript) {
  StandIns::GameServer gameServer;
  StandIns::Gateway gateway(KeyFolder());
  StandIns::Script script(Engine::Json::Parse(R"({
    "gameServer": {
      "answer": {"CgDebugCmd": {"GcDebugCmd": {}, "changes": {"id": 5}}},
      "push": [{"every": 1, "GcSendMsgToPlayer": {}}]
    },
    "gateway": {"answer": {"AuthReq": {"AuthAck": {"errCode": 3}}}, "delay": 0.01}
  })"),
                          gameServer, gateway);
  // A message name that doesn't exist is refused when the script is read, not when the request
  // comes.
  EXPECT_THROW(
      StandIns::Script(Engine::Json::Parse(R"({"gateway": {"answer": {"NoReq": {}}}})"), gameServer, gateway),
      std::runtime_error);

  std::string story;
  NetManager& manager = NetManager::Instance();
  manager.Init();
  manager.UpdatePlayerData = [&](auto data) { story += "changes" + std::to_string(*data->id) + " "; };
  for (int32_t id : {206, 9901})
    manager.RegisterMsgHandler(
        id, [&](const Game::Net::Msg::BizMsg& message) { story += std::to_string(message.Type) + " "; });
  QVW::NetMsgMgr::AddListener("test", [&](const QVW::NetMsgData& data) {
    // The gateway's messages are identified by the hash of their name. The bytes 08 03 are field 1
    // with the value 3, the errCode from the script.
    story += data.MsgID == PType::BKDRHash("AuthAck") && Copy(data.Buff()) == FromHex("0803") ? "ack " : "? ";
  });
  Engine::Loop().Add(Engine::Stage::UpdateList, [] {
    Game::Net::NetworkManager::Instance().Update();
    QVW::NetMgr::FixedUpdate();
  });
  HotFix_Project::TheServerConfig().gatewayPublicKey = gateway.PublicKey();
  auto connector = QVW::NetMgr::CreateConnector("GSConnector");
  connector->ConnectToServer("127.0.0.1", gateway.Port());
  manager.Connect("127.0.0.1", gameServer.Port());
  ASSERT_TRUE(
      Await([&] { return connector->IsConnected() && Game::Net::NetworkManager::Instance().IsConnected(); }));

  manager.Send(Game::Protocols::CgDebugCmd{});
  EXPECT_TRUE(Await([&] { return story == "changes5 9901 "; })) << story;
  connector->SendToServerRaw(PType::BKDRHash("AuthReq"));
  EXPECT_TRUE(Await([&] { return story.ends_with("ack "); })) << story;
  // The script pushes once a second: the clock is moved by that second first, then what has become
  // due is sent.
  Engine::Time().Advance(1);
  script.PushWhatIsDue();
  EXPECT_TRUE(Await([&] { return story.ends_with("206 "); })) << story;
}
