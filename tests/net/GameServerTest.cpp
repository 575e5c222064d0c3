#include "net/gameserver/NetworkManager.h"

#include <random>

#include "tests/net/Links.h"
#include "tools/standins/GameServer.h"

using namespace Game::Net;
using StandIns::GameServer;

namespace {

class GameServerLink : public Links {
 protected:
  GameServerLink() {
    Engine::Loop().Add(Engine::Stage::UpdateList, [this] { manager.Update(); });
    manager.Init([this](int32_t code, const std::string&) { codes.push_back(code); });
    manager.RegisterHandler([this](const Msg::DataMsg& packet) { packets.push_back(packet); });
    // Each request comes back with the same body under the next number, which Ask relies on.
    server.OnRequest([](GameServer::Client& client, const GameServer::Request& request) {
      client.Answer(request, request.opCode + 1, request.body);
    });
  }
  // Code 1 stands for success. The list is emptied first, so that the code of an earlier
  // connection can't pass for this one.
  bool Connect() {
    codes.clear();
    manager.Connect("127.0.0.1", server.Port());
    return Await([this] { return !codes.empty(); }) && codes.back() == 1;
  }
  bool Ask(int32_t id, std::string_view body) {
    packets.clear();
    manager.Send(id, BytesOf(body));
    return Await([this] { return !packets.empty(); }) && packets[0].OpCode == id + 1 &&
           Copy(packets[0].Data) == BytesOf(body);
  }

  GameServer server;
  NetworkManager manager;
  std::vector<int32_t> codes;
  std::vector<Msg::DataMsg> packets;
  Engine::LogCapture log;
};

}  // namespace

TEST_F(GameServerLink, RequestsAreNumberedOverAllConnections) {
  manager.Send(1200, BytesOf("too early"));
  ASSERT_TRUE(Connect());
  ASSERT_TRUE(Ask(1200, "first"));
  // The message sent before the connection took no number. The count goes on over a reconnect: 1,
  // 2 and, at the end, 3.
  EXPECT_EQ(packets[0].MessageId, 1);
  std::string large(300'000, 'x');  // comes in many reads
  ASSERT_TRUE(Ask(1200, large));

  server.Push(206, BytesOf("news"));
  ASSERT_TRUE(Await([&] { return packets.size() == 2; }));
  EXPECT_EQ(packets[1].OpCode, 206);
  EXPECT_EQ(packets[1].MessageId, 0);

  manager.Close();
  // Close tells its code 4 at once, without a frame in between.
  EXPECT_EQ(codes, (std::vector{1, 4}));
  // A name is no obstacle here, while Connect refuses the same one with code 2 in
  // FailedConnectsAreTold.
  manager.Reconnect("localhost", server.Port());
  ASSERT_TRUE(Await([&] { return codes.size() == 3; }));
  EXPECT_EQ(codes.back(), 1);
  ASSERT_TRUE(Ask(1202, "after all"));
  EXPECT_EQ(packets[0].MessageId, 3);
}

TEST_F(GameServerLink, AHandlerThatFailsCostsOnlyItsPacket) {
  // The fixture's handler is registered too and must still get both packets, including the one
  // that fails here.
  manager.RegisterHandler([](const Msg::DataMsg& packet) {
    if (packet.OpCode == 1) throw std::runtime_error("no");
  });
  ASSERT_TRUE(Connect());
  for (int32_t id : {1, 2}) server.Push(id, {});
  ASSERT_TRUE(Await([&] { return packets.size() == 2; }));
  EXPECT_TRUE(log.Contains("[NetworkManager.DealMessage] Message:0 Exception:no"));
  EXPECT_TRUE(manager.IsConnected());
}

TEST_F(GameServerLink, SilenceEndsTheConnectionAfterTwentySeconds) {
  ASSERT_TRUE(Connect());
  // The server answers heartbeats: the longest pause counts as one second.
  for (int i = 0; i < 30; i++) Step(3), server.CatchUp();
  EXPECT_EQ(codes, std::vector{1});
  // The cut alone isn't told. Nineteen steps count as nineteen seconds and stay below the limit;
  // the five after them go past it.
  server.CutAll();
  for (int i = 0; i < 19; i++) Step(3);
  EXPECT_EQ(codes, std::vector{1});
  for (int i = 0; i < 5; i++) Step(3);
  EXPECT_EQ(codes, (std::vector{1, 6}));
  EXPECT_FALSE(manager.IsConnected());
}

TEST_F(GameServerLink, FailedConnectsAreTold) {
  manager.Connect("localhost", server.Port());  // only a numeric address will do
  Step();
  EXPECT_EQ(codes, std::vector{2});
  // The server lives only for this line and leaves a port on which nobody listens.
  int32_t deadPort = GameServer().Port();
  manager.Connect("127.0.0.1", deadPort);
  EXPECT_TRUE(Await([&] { return codes.size() == 2; }));
  EXPECT_EQ(codes.back(), 3);
  DeadEnd deadEnd;
  manager.Connect("127.0.0.1", deadEnd.port);
  // Eight steps of one second bring nothing yet; the tenth of a second after them does, with code
  // 5.
  for (int i = 0; i < 8; i++) Step(1);
  EXPECT_EQ(codes.size(), 2u);
  Step(0.1);
  EXPECT_EQ(codes, (std::vector{2, 3, 5}));
}

// Whatever a server does, the player learns of it, and the next connection works.
TEST_F(GameServerLink, SurvivesServersThatCutAndSpoil) {
  // A fixed seed gives the same places in each run, so a failing round can be repeated.
  std::minstd_rand random(1);
  int told = 0;
  for (int round = 0; round < 400; round++) {
    // A handshake takes 132 bytes, the answer 76.
    int64_t place = random() % 208;
    server.SetFaults(round % 2 ? StandIns::Faults{.cutAfter = place} : StandIns::Faults{.spoilAt = place});
    packets.clear();
    codes.clear();
    manager.Connect("127.0.0.1", server.Port());
    int frame = 0;
    ASSERT_TRUE(Await(
        [&] {
          // What is sent before the connection stands is lost, so the question is asked again
          // every eighth frame.
          if (frame++ % 8 == 0) manager.Send(1200, BytesOf("question"));
          return !packets.empty() || (!codes.empty() && codes.back() != 1);
        },
        0.5))
        << "round " << round << ", byte " << place;
    // A spoiled byte may cost the packet, but must not reach the handler.
    for (const Msg::DataMsg& packet : packets) EXPECT_EQ(Copy(packet.Data), BytesOf("question"));
    if (packets.empty()) told++;
    server.SetFaults({});
    ASSERT_TRUE(Connect());
    ASSERT_TRUE(Ask(1200, "still there?"));
  }
  // If fewer rounds ended with a failure code, the faults wouldn't really have struck.
  EXPECT_GT(told, 300);
}
