// From the first scene to a started gateway side, in whole worlds and in broken ones.
#include <filesystem>

#include "engine/base/Files.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/platform/Entrance.h"
#include "gateway/platform/Foundation.h"
#include "tests/Content.h"
#include "tests/services/PlatformWorld.h"

using StandIns::WebAnswer;
using StandIns::WebRequest;

namespace {

// Inside this class and its heirs the name Boot means the class itself and hides the inherited
// method, which is why the tests call PlatformWorld::Boot().
class Boot : public PlatformWorld {
 protected:
  // Requests may arrive in any order, so they are sorted to be comparable. The port is cut from
  // the host.
  std::vector<std::string> Asked() const {
    std::vector<std::string> asked;
    for (const WebRequest& request : platform.Requests())
      asked.push_back(request.method + " " + request.host.substr(0, request.host.find(':')) + request.path +
                      "?" + request.query);
    std::ranges::sort(asked);
    return asked;
  }
};

TEST_F(Boot, IdentifiesTheDeviceAsksForTheGatewayAndStartsItsSide) {
  Engine::LogCapture log;
  PlatformWorld::Boot();
  EXPECT_EQ(QVW::Logo::EnvType(), QVW::EnvironmentType::Dev);
  ASSERT_TRUE(AwaitGateway());
  // The gateway side may be up before the last request has gone out, so the count is awaited
  // separately.
  ASSERT_TRUE(Await([&] { return Asked().size() == 3; }));

  const std::string client = "client_id=r8t6:0.0.1";
  EXPECT_EQ(Asked(),
            (std::vector<std::string>{
                "GET 127.0.0.1/entrance?" + client + "&bundle_id=game.beacon.isles",
                "GET name.localhost/batchlocate?" + client +
                    "&services=auth2,chat,translate,gateway,message,chat.server.localhost&user=game:mygame",
                "POST name.localhost/batchlocate?"}));
  EXPECT_EQ(QVW::Entrance::GetEntranceInfo("gate_addr"), gatewayAddress);
  EXPECT_EQ(QVW::Entrance::ClientIP(), "127.0.0.1");
  std::string guid = Stored("player_guid"), android = Stored("player_android_id");
  // Finding nothing outside these characters means that the guid consists of lower-case
  // hexadecimal digits only.
  EXPECT_EQ(guid.find_first_not_of("0123456789abcdef"), guid.npos);
  EXPECT_EQ(guid.size(), 32u);
  EXPECT_FALSE(android.empty());
  EXPECT_TRUE(Await([&] { return std::filesystem::exists(folder / "Names/pfName.txt"); }));
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 0);

  // The second run has to find the identity stored by the first. A new guid would change the UDID,
  // and with it the account.
  Restart();
  PlatformWorld::Boot();
  ASSERT_TRUE(AwaitGateway());
  EXPECT_EQ(Stored("player_guid"), guid);
  // Without an advertising id the UDID is made of the Android id, "$" and the guid. With one it
  // takes the other form, shown in the last test.
  EXPECT_EQ(Public::PlatformInfo::I().GetUDID(), android + "$" + guid + "@0077");
}

// What is broken, what the log says of it, and whether the gateway side starts all the same.
struct Damage {
  const char* name;
  // A plain function pointer, so the lambdas in the table below cannot capture anything and work
  // on the platform passed in or on the global device.
  void (*breakIt)(StandIns::Platform& platform);
  const char* complaint;
  bool starts;
};
// GoogleTest finds this by its name and prints the row's title in place of its raw bytes.
void PrintTo(const Damage& damage, std::ostream* out) { *out << damage.name; }

// Both paths get the answer, because a good one from either would be enough to start.
void EveryEntranceSays(StandIns::Platform& platform, const WebAnswer& answer) {
  for (const char* path : {"/entrance", "/client/config"}) platform.Answer(path, answer);
}

// Where only the entrance or the plugins fail, another way is left and the gateway side starts.
// The other rows spoil each way to an address, so nothing may start until the world is mended.
const Damage damages[] = {
    {"the entrance is down, the way over the name servers works",
     [](auto& platform) { platform.Answer("/entrance", WebAnswer{.status = 500}); },
     "EntranceReq: www.error 500", true},
    {"the entrance says nothing", [](auto& platform) { platform.Answer("/entrance", WebAnswer{}); },
     "EntranceReq: Get Empty", true},
    {"everything is down",
     [](auto& platform) {
       // With the entrances gone the name servers are asked, so their configuration has to fail as
       // well.
       EveryEntranceSays(platform, {.status = 503});
       platform.Answer("/config", WebAnswer{.status = 503});
     },
     "Failed to Request Entrance", false},
    {"no JSON", [](auto& platform) { EveryEntranceSays(platform, {.body = "<html>busy</html>"}); },
     "Failed to Request Entrance", false},
    {"no address", [](auto& platform) { EveryEntranceSays(platform, {.body = R"({"cdn_url":"x"})"}); },
     "Failed to Request Entrance", false},
    {"an address without a port",
     [](auto& platform) { EveryEntranceSays(platform, {.body = R"({"gate_addr":"127.0.0.1"})"}); },
     "Bad gate addr: 127.0.0.1", false},
    {"no live name servers",
     [](auto& platform) {
       // The failing entrances force the way over the name servers, and the only environment
       // offered there is "beta".
       EveryEntranceSays(platform, {.status = 500});
       platform.Answer("/config",
                       WebAnswer{.body = R"({"a":{"env":"beta","servers":{"name":"https://x"}}})"});
     },
     "OnEveAck. No Server", false},
    {"a name server that says half",
     [](auto& platform) {
       EveryEntranceSays(platform, {.status = 500});
       platform.Answer("/locate", WebAnswer{.body = R"({"schema":"https","host":"x"})"});
     },
     "Failed to Request Entrance", false},
    {"a certificate that nobody trusts",
     [](auto&) { Engine::TheDevice().authorities = CONTENT + "/Res/Config/cacert.pem.bytes"; },
     "Failed to Request Entrance", false},
    {"no plugins", [](auto&) { Engine::TheDevice().pluginFolder = ""; }, "There is no plugin qvfoundation",
     true},
};

class BrokenWorld : public Boot, public testing::WithParamInterface<Damage> {};

TEST_P(BrokenWorld, StartsOnceItIsMended) {
  const Damage& damage = GetParam();
  // Kept before the damage is done, since one row replaces the authorities and the test has to put
  // them back.
  std::string authorities = Engine::TheDevice().authorities;
  damage.breakIt(platform);
  Engine::LogCapture log;
  PlatformWorld::Boot();
  // A world that should start is awaited until it has. For the others the complaint is the sign
  // that the attempt is over.
  ASSERT_TRUE(
      Await([&] { return log.Contains(damage.complaint) && (!damage.starts || ZEZiro::Main::Inited()); }));
  EXPECT_EQ(ZEZiro::Main::Inited(), damage.starts);

  // Without a second argument the path gets its good answer back. The plugin folder stays as it
  // is, because the row that clears it starts without plugins anyway.
  for (const char* path : {"/entrance", "/client/config", "/config", "/locate"}) platform.Answer(path);
  Engine::TheDevice().authorities = authorities;
  // Boot is not called again: the running program has to try once more by itself and find the
  // mended world.
  EXPECT_TRUE(AwaitGateway());
  EXPECT_EQ(QVW::Entrance::GetEntranceInfo("gate_addr"), gatewayAddress);
}

INSTANTIATE_TEST_SUITE_P(Platform, BrokenWorld, testing::ValuesIn(damages));

// Web services may be down, or the device's clock wrong, while the gateway is well.
TEST_F(Boot, TheAddressOfAnEarlierRunHelpsOut) {
  // This whole run leaves behind the address on which the broken runs below depend.
  PlatformWorld::Boot();
  ASSERT_TRUE(AwaitGateway());
  for (const char* answer : {"", "no JSON", R"({"gate_addr":"127.0.0.1"})"}) {
    SCOPED_TRACE(answer);
    Restart();
    // The empty text stands for a service that is down and gets status 503, while the other two
    // arrive as a regular 200 with useless contents.
    EveryEntranceSays(platform, {.status = *answer ? 200 : 503, .body = answer});
    // With the name servers gone too, only the stored address can lead to the gateway.
    platform.Answer("/config", WebAnswer{.status = 503});
    Engine::LogCapture log;
    PlatformWorld::Boot();
    EXPECT_TRUE(AwaitGateway());
    // The address without a port in the last round must not take the place of the good one.
    EXPECT_EQ(QVW::Entrance::GetEntranceInfo("gate_addr"), gatewayAddress);
  }
}

TEST_F(Boot, ALateAdvertisingIdNeverChangesTheAccount) {
  QV::AndroidSystem::AdvertisingIdAnswer answer;
  // The phone accepts the question but keeps the callback, so the start has to go on without an
  // id.
  auto askPhone = [&] {
    QV::TheAndroidSystem().requestAdvertisingId = [&](auto waiting) {
      answer = waiting;
      return true;
    };
  };
  askPhone();
  PlatformWorld::Boot();
  ASSERT_TRUE(AwaitGateway());
  std::string account = Public::PlatformInfo::I().GetUDID();
  // The answer comes from another thread, as a phone's callback may. The frame after the join lets
  // the main loop handle whatever was passed on to it.
  std::thread([&] { answer("late", true, ""); }).join();
  Engine::Loop().RunFrame();

  Restart();
  // The request is put in place again for the new run, before Boot can ask for the id.
  askPhone();
  PlatformWorld::Boot();
  ASSERT_TRUE(AwaitGateway());
  if (answer) answer("later still", true, "");
  Engine::Loop().RunFrame();
  // Compared with the account of the first run: the id that came late then must not take effect at
  // the next start either.
  EXPECT_EQ(Public::PlatformInfo::I().GetUDID(), account);
}

TEST_F(Boot, AnAdvertisingIdInTimeNamesTheAccount) {
  // The answer is given within the request itself, so the id is known before the start goes on.
  QV::TheAndroidSystem().requestAdvertisingId = [](auto answer) {
    answer("ad-1", true, "");
    return true;
  };
  PlatformWorld::Boot();
  ASSERT_TRUE(AwaitGateway());
  // Here the advertising id takes the place of the guid.
  EXPECT_EQ(Public::PlatformInfo::I().GetUDID(), Stored("player_android_id") + "@ad-1@0077");
}

}  // namespace
