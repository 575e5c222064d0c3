#include "tools/standins/Gateway.h"

#include <dlfcn.h>
#include <netdb.h>

#include <ctime>
#include <random>

#include "net/PType.h"
#include "net/ServerConfig.h"
#include "net/gateway/CPack.h"
#include "net/gateway/NetConnector.h"
#include "net/gateway/NetMsgMgr.h"
#include "tests/net/Links.h"

// In place of the system's own: one name is still being looked up when everybody else has gone.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* wanted, addrinfo** found) {
  // The name may be null, which a string_view can't be made from, so that is asked first. Other
  // names go straight on to the system's function, which RTLD_NEXT finds behind this one.
  if (name && std::string_view(name) == "silent.example")
    std::this_thread::sleep_for(std::chrono::seconds(20));
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return real(name, service, wanted, found);
}

using namespace QVW;
using Net::Bytes;
using Net::ByteView;
using StandIns::Gateway;

namespace {

constexpr uint32_t authReq = 3607879254;  // the hash of "AuthReq"

constexpr const char* silentName = "silent.example";

class GatewayLink : public Links {
 protected:
  GatewayLink() : gateway(KeyFolder()) {
    // Has to be set before connecting, because the client's key is sealed with it.
    HotFix_Project::TheServerConfig().gatewayPublicKey = gateway.PublicKey();
    gateway.OnMessage(
        [](Gateway::Client& client, uint32_t id, ByteView bytes) { client.Send(id + 1, bytes); });
    Engine::Loop().Add(Engine::Stage::PostedResults, [] { NetMgr::FixedUpdate(); });
    NetMsgMgr::AddListener("test", [this](const NetMsgData& data) { messages.push_back(data); });
    NetMgr::Init();
    connector = NetMgr::CreateConnector("GSConnector");
    // Both callbacks write to one list, so its length and order tell how a connection went:
    // Success, then Disconnecting.
    connector->RegisterConnectResult([this](SocketError code) { events.push_back(code); });
    connector->RegisterDisconnected([this](SocketError code) { events.push_back(code); });
  }
  bool Connect() {
    events.clear();
    // True only says that the attempt has begun, even for a host that doesn't exist; how it ends
    // comes later as an event.
    return connector->ConnectToServer("127.0.0.1", gateway.Port()) &&
           Await([this] { return !events.empty() && events.back() == SocketError::Success; });
  }
  bool Ask(const Bytes& bytes) {
    messages.clear();
    connector->SendToServerRaw(authReq, bytes);
    return Await([this] { return !messages.empty(); }) && messages[0].MsgID == authReq + 1 &&
           std::ranges::equal(messages[0].Buff(), bytes);
  }

  Gateway gateway;
  std::shared_ptr<NetConnector> connector;
  std::vector<SocketError> events;
  std::vector<NetMsgData> messages;
  Engine::LogCapture log;
};

}  // namespace

TEST_F(GatewayLink, MessagesPassBothWays) {
  EXPECT_FALSE(connector->SendToServerRaw(authReq));
  EXPECT_TRUE(log.Contains("msgNo = 3607879254"));
  // A message begins with its id, lowest byte first: 3607879254 is 0xD70BDE56. Without a body
  // these four bytes are all of it.
  EXPECT_EQ(NetMsgData::MakeByte(authReq, {}), FromHex("56de0bd7"));

  ASSERT_TRUE(Connect());
  EXPECT_TRUE(connector->IsConnectedByTest());
  // One byte after three million shows that both ends still agree on where a frame begins.
  for (size_t size : {0, 5000, 8184, 3'000'000, 1}) EXPECT_TRUE(Ask(Bytes(size, 7))) << size;
  connector->DisconnectFromServer();
  // The state changes at once, while the event is awaited over the next frames.
  EXPECT_FALSE(connector->IsConnected());
  ASSERT_TRUE(Await([&] { return events.size() == 2; }));
  EXPECT_EQ(events.back(), SocketError::Disconnecting);

  ASSERT_TRUE(Connect());
  gateway.CutAll();
  ASSERT_TRUE(Await([&] { return events.size() == 2; }));
  EXPECT_EQ(events.back(), SocketError::Disconnecting);
  EXPECT_FALSE(connector->IsConnected());
}

TEST_F(GatewayLink, FailedConnectsAreTold) {
  EXPECT_TRUE(connector->ConnectToServer("no such host", 1));
  ASSERT_TRUE(Await([&] { return events.size() == 1; }));
  EXPECT_TRUE(log.Contains("Unknown addr = no such host"));
  HotFix_Project::TheServerConfig().gatewayPublicKey = Net::RsaKey::Generate(1024).ToXml(false);
  EXPECT_TRUE(connector->ConnectToServer("127.0.0.1", gateway.Port()));  // which cannot open the client's key
  ASSERT_TRUE(Await([&] { return events.size() == 2; }));
  EXPECT_EQ(events.back(), SocketError::TimedOut);
  EXPECT_FALSE(connector->IsConnecting());
}

// Notes what the client reports. The members are atomic because the test polls them while
// callbacks may come from another thread; a result of -1 means that none has come, after that it
// is 0 or 1.
struct Owner : Net::Common::IHandlerMessage {
  void HandleInitialize(std::shared_ptr<Net::Common::IConnection>) override {}
  void HandleConnected(bool success) override { result = success; }
  void Handle(Bytes) override {}
  void HandleDisconnected() override {}
  void HandleClose() override { ends++; }
  std::atomic<int> result = -1, ends = 0;
};

TEST_F(GatewayLink, AGatewayThatGivesNoKeyIsGivenUp) {
  Owner owner;
  Net::Tcp::Client::TCPClient client(owner);
  Net::SocketLoop loop(Net::SocketLoop::Runs::OnOwnThread);
  std::vector<Net::TcpSocket> accepted;
  // Holds on to the sockets without a word, so the client meets silence rather than a closed
  // connection.
  Net::TcpListener silent(loop, 0, [&](Net::TcpSocket socket) { accepted.push_back(std::move(socket)); });
  client.Connect("127.0.0.1", silent.Port(), "", 0.1);
  EXPECT_TRUE(Await([&] { return owner.ends == 1; }));
  EXPECT_EQ(owner.result, false);
  // The sockets are used on the loop's thread, so they are let go there while the loop still runs.
  loop.Run([&] { accepted.clear(); });
}

// A name may take long to look up, and lead to machines that are switched off. Meanwhile the caller goes on.
TEST_F(GatewayLink, TheFirstAddressThatAnswersIsTaken) {
  Owner owner;
  Net::Tcp::Client::TCPClient client(owner);
  DeadEnd deadEnd(INADDR_LOOPBACK + 1, gateway.Port());
  std::promise<std::vector<std::string>> lookup;
  client.Connect(lookup.get_future().share(), gateway.Port());
  // The promise isn't fulfilled yet, so a Connect that waited for it would never return.
  EXPECT_TRUE(client.IsConnecting());
  lookup.set_value({"127.0.0.2", "127.0.0.1"});
  EXPECT_TRUE(Await([&] { return owner.result == true; }));
  EXPECT_EQ(owner.ends, 0);
  EXPECT_TRUE(log.Contains("Reachable : 127.0.0.2:"));
}

// The frame that begins the attempt goes on, and so does whoever ends the program.
TEST_F(GatewayLink, NobodyWaitsForASilentNameServer) {
  auto start = std::chrono::steady_clock::now();
  ASSERT_TRUE(connector->ConnectToServer(silentName, gateway.Port()));
  Step();
  NetMgr::DestroyConnector();
  Net::SocketLoop loop(Net::SocketLoop::Runs::OnOwnThread);
  Net::TcpSocket socket(loop);
  // The same a layer down: the socket is closed while its lookup still sleeps.
  loop.Run([&] { socket.Connect(silentName, 1, [](std::error_code) {}); });
  loop.Run([&] { socket.Close(); });
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10)) << "it takes twice as long";
}

TEST_F(GatewayLink, ImpossibleFramesEndTheConnection) {
  gateway.SetFaults({.spoilAt = 23});  // the highest byte of the first frame's length
  ASSERT_TRUE(Connect());
  connector->SendToServerRaw(authReq);
  ASSERT_TRUE(Await([&] { return events.size() == 2; }));
  // The gateway's 20 bytes of key come first, so bytes 20 to 23 are the length. It was 4, for an
  // id without a body; with 0x10 in its highest byte it is 0x10000004, or 268435460.
  EXPECT_TRUE(log.Contains("A frame of 268435460 bytes"));

  gateway.SetFaults({});
  gateway.OnMessage([](Gateway::Client& client, uint32_t, ByteView) {
    // Encoded and encrypted like any other, so the frame itself passes; its three bytes are too
    // few for the four of an id.
    client.wire->Send(client.pack->Encode(Bytes(3), *client.encryptor, 0, 0));
  });
  ASSERT_TRUE(Connect());
  connector->SendToServerRaw(authReq);
  ASSERT_TRUE(Await([&] { return events.size() == 2; }));
  EXPECT_TRUE(log.Contains("A message without an id"));
}

TEST_F(GatewayLink, AnIdleConnectionSleeps) {
  ASSERT_TRUE(Connect());
  // Whoever doesn't sleep gets as much of the processor as this thread does, which counts for that long.
  auto seconds = [](clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
  };
  // The processor time of all threads but this one. Time on the clock would depend on how busy the
  // machine is.
  auto others = [&] { return seconds(CLOCK_PROCESS_CPUTIME_ID) - seconds(CLOCK_THREAD_CPUTIME_ID); };
  const double before = others();  // with the gateway
  for (const double end = seconds(CLOCK_THREAD_CPUTIME_ID) + 0.2; seconds(CLOCK_THREAD_CPUTIME_ID) < end;)
    continue;
  EXPECT_LT(others() - before, 0.02);
}

TEST_F(GatewayLink, OnlyTheNewestAttemptCounts) {
  // The delay keeps an attempt under way while the next ones replace it.
  gateway.SetFaults({.delay = 0.05});
  for (int i = 0; i < 5; i++) {
    connector->ConnectToServer("127.0.0.1", gateway.Port());
    Step();
  }
  ASSERT_TRUE(Await([&] { return !events.empty(); }));
  EXPECT_TRUE(Ask(BytesOf("hello")));
  // Replaced attempts report nothing, neither success nor failure. Ask comes before this and runs
  // frames in which a late event would show.
  EXPECT_EQ(events, std::vector{SocketError::Success});
}

TEST_F(GatewayLink, WhatAnEndedAttemptHasBroughtIsNoNewsOfTheNext) {
  ASSERT_TRUE(connector->ConnectToServer("127.0.0.1", gateway.Port()));
  // It is connected, which the main thread hears of in its next frame.
  while (connector->IsConnecting()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  // No frame has run since the first attempt began, so its success is still waiting to be told.
  // The dead end never answers, so a Success below could only be that old one.
  DeadEnd deadEnd;
  ASSERT_TRUE(connector->ConnectToServer("127.0.0.1", deadEnd.port));
  for (int i = 0; i < 5; i++) Step();
  EXPECT_EQ(std::ranges::count(events, SocketError::Success), 0);
  EXPECT_FALSE(connector->IsConnected());
}

TEST_F(GatewayLink, TheMessageLogKeepsSecrets) {
  NetMsgMgr::SetDebugMsg(true);
  NetMsgMgr::AddMsg(NetMsgData::FromByte(NetMsgData::MakeByte(7, FromHex("0aff"))));
  EXPECT_TRUE(log.Contains("\nMsgID = 7\nBuff = \n[0A, FF]"));
  uint32_t authAck = PType::BKDRHash("AuthAck");
  NetMsgMgr::AddMsg(NetMsgData::FromByte(NetMsgData::MakeByte(authAck, FromHex("0aff"))));
  // The id still shows, but the body of an AuthAck is hidden. The entry is written as the message
  // is added, before a frame hands it on.
  EXPECT_TRUE(log.Contains("\nMsgID = " + std::to_string(authAck) + "\nBuff = \n[***]"));
}

// A frame hands over fifty messages, or what 25 milliseconds allow, but always one.
TEST_F(GatewayLink, ABurstIsSpreadOverFrames) {
  auto deliver = [&](int count) {
    messages.clear();
    // Four bytes are an id and no body, the shortest message there is.
    for (int i = 0; i < count; i++) NetMsgMgr::AddMsg(NetMsgData::FromByte(Bytes(4)));
    std::vector<size_t> perFrame;
    for (size_t before = 0; messages.size() < static_cast<size_t>(count); before = messages.size()) {
      Step();
      perFrame.push_back(messages.size() - before);
    }
    return perFrame;
  };
  EXPECT_EQ(deliver(120), (std::vector<size_t>{50, 50, 20}));
  // A listener that throws must not keep the message from the others, or the loop in deliver would
  // never end.
  NetMsgMgr::AddListener("fails", [](const NetMsgData&) { throw std::runtime_error("no"); });
  // Takes 30 milliseconds by the test's clock, more than a frame allows, so each frame stops after
  // one message.
  NetMsgMgr::AddListener("slow", [](const NetMsgData&) { Engine::Time().Advance(0.03); });
  EXPECT_EQ(deliver(3), (std::vector<size_t>{1, 1, 1}));
  EXPECT_TRUE(log.Contains("[NetMgsMgr] Msg 回调异常，hook = fails, error = no"));
}

// Whatever a gateway does, the attempt or the connection ends with its event, and the next one works.
TEST_F(GatewayLink, SurvivesGatewaysThatCutAndSpoil) {
  std::minstd_rand random(1);
  for (int round = 0; round < 400; round++) {
    // The key takes 20 bytes, the answer 16.
    int64_t place = random() % 36;
    // The answer's 16 bytes are 4 for the length, 4 for the id and 8 for "question", so each place
    // from 0 to 35 lies in the key or the answer.
    gateway.SetFaults(round % 2 ? StandIns::Faults{.cutAfter = place} : StandIns::Faults{.spoilAt = place});
    events.clear();
    messages.clear();
    connector->ConnectToServer("127.0.0.1", gateway.Port());
    ASSERT_TRUE(Await([&] { return !events.empty(); })) << "round " << round << ", byte " << place;
    connector->SendToServerRaw(authReq, BytesOf("question"));
    // Only a cut has to end the connection. After a spoiled byte it may live on, so even rounds
    // don't wait here.
    ASSERT_TRUE(Await([&] { return round % 2 == 0 || events.back() != SocketError::Success; }));
    gateway.SetFaults({});
    ASSERT_TRUE(Connect());
    ASSERT_TRUE(Ask(BytesOf("still there?")));
  }
}
