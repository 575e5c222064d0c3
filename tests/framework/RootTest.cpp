/*
 * Drives the framework's root frame by frame and checks what comes out: the order of calls within
 * a frame, the life of pooled objects and bundles, the delivery of server messages, and the state
 * kept for the entrance, the frame display and the scenes. Small trees are built here so that
 * events find a listener: a GameFrame lists a module, which lists a processor, which lists its
 * handlers. Handlers and callbacks append words to the one string story, and tests take them out
 * with std::exchange, so a comparison sees only what was written since the last one. The string
 * outlives the fixtures, so a test that uses it clears it first.
 */
#include "tests/framework/Root.h"

#include <thread>

#include "Code/Framework/core/FrameContainers.h"
#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/core/Tick.h"
#include "Code/Framework/log/DebugManager.h"
#include "Code/Framework/log/GameDebug.h"
#include "Code/Framework/resources/BundlesManager.h"
#include "Code/Framework/resources/PoolManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/kit/Label.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/player.h"
#include "schema/messages/session.h"
#include "tools/standins/GameServer.h"

namespace Frame {
namespace {

using Engine::Object;
using Game::Protocols::BizResponse, Game::Protocols::GcClose, Game::Protocols::GcGetPlayerScore;
using Res::ResourcesManager;
using Tools::Tick;

std::string story;

struct ME_Hall : HotFix_Project::ModuleEvent {
  std::string word;
};
class HallProcessor : public HotFix_Project::Processor {
  // The outer braces are the table and the inner ones its single entry. The event class is not
  // named, because the parameter type of OnHall already tells it.
  HotFix_Project::ListeningTable ListenModuleEvents() override { return {{this, &HallProcessor::OnHall}}; }
  void OnHall(const ME_Hall& event) { story += event.word + " "; }
};
class HallModule : public HotFix_Project::Module {
  HotFix_Project::ProcessorList ListProcessors() override { return New<HallProcessor>(); }
};
class Halls : public HotFix_Project::GameFrame {
  HotFix_Project::Modules ListModules() override { return New<HallModule>(); }
};

class InnProcessor : public HotFix_Project::Processor {
  // The first two entries take their class from the handler's parameter. OnAnything accepts the
  // general BizMsg, which does not say which message is wanted, so On<GcClose> has to name it.
  HotFix_Project::ListeningTable ListenModuleEvents() override {
    return {{this, &InnProcessor::OnConnection},
            {this, &InnProcessor::OnScore},
            HotFix_Project::On<GcClose>(this, &InnProcessor::OnAnything)};
  }
  void OnConnection(const HotFix_Project::ME_NetConnectStateChange& event) {
    // Other states of the link leave no word, so a wait for "connected " ends on this state alone.
    if (event.connectState == Game::Net::NetConst::NET_CONNECT_STATE_CONNECTED) story += "connected ";
  }
  void OnScore(const GcGetPlayerScore& reply) { story += "score" + std::to_string(reply.score) + " "; }
  void OnAnything(const Game::Net::Msg::BizMsg& message) { story += std::to_string(message.Type) + " "; }
};
class InnModule : public HotFix_Project::Module {
  HotFix_Project::ProcessorList ListProcessors() override { return New<InnProcessor>(); }
};
class Inn : public HotFix_Project::GameFrame {
  HotFix_Project::Modules ListModules() override { return New<InnModule>(); }
};

// What the bundles and handles say when they go.
std::vector<std::string> Gone(const Engine::LogCapture& log) {
  std::vector<std::string> gone;
  // Keeps the order of the log and skips lines without the marker. The marker is eight characters
  // long with its two spaces, so a line that ends in " Unload halls" gives "halls".
  for (const auto& line : log.lines)
    if (size_t at = line.text.find(" Unload "); at != std::string::npos)
      gone.push_back(line.text.substr(at + 8));
  return gone;
}

}  // namespace

// Events, timers, pooled objects and bundles with a shared dependency, through their whole life.
TEST_F(Root, RunsEverythingInItsOrder) {
  story.clear();
  // The two other bundles both name common as their dependency, so it may go only after the later
  // of them.
  AddBundle("common", {}, {Text("Res/Words", "hello")});
  AddBundle("halls", {"common"}, {Template("Res/UI/Hall.prefab", "<object name='Hall' active='false'/>")});
  AddBundle("maps", {"common"}, {Text("Res/Map.bytes", "sea")});
  UsePackage({"common", "halls", "maps"});
  HotFix_Project::GameFrame::Create<Halls>();

  // One frame: timers of the engine, the root's own calls, routines, then the back key and the late calls.
  Tick::AddLateUpdate([] { story += "late "; });
  // Registered after the late call but expected before it, so the order checked below comes from
  // the frame and not from the order of registration.
  Tick::AddUpdate([] { story += "update "; });
  // The word reaches story through OnHall, so its place in the expected text shows that the
  // handler ran in the same frame, before the routine went on.
  Tick::AddDelayCallback([] { HotFix_Project::GameFrame::DispatchEvent(ME_Hall{.word = "event"}); }, 0.05f);
  Engine::CallAfter(nullptr, 0.05, [] { story += "timer "; });
  auto routine = []() -> Engine::Routine {
    // The routine writes only after it was resumed, so its word marks the point of the frame where
    // waiting routines continue.
    co_await Engine::NextFrame();
    story += "routine ";
  };
  RoutineManager::Instance().StartRoutine(routine());
  Entrance::inputManager->InitInput([] { story += "back "; });
  // The key goes down before the first step, yet "back " is expected only after KeyUp and the
  // second step: the call hangs on the release, not on the press.
  Engine::Input().KeyDown("Escape");
  Step();
  EXPECT_EQ(std::exchange(story, ""), "timer update event routine late ");
  Engine::Input().KeyUp("Escape");
  Step();
  EXPECT_EQ(std::exchange(story, ""), "update back late ");

  // A copy of the template belongs to who loaded it, waits in the pool after that, and comes back as it was.
  Object* hall = ResourcesManager::LoadSceneObject("Res/UI/Hall.prefab", true);
  ASSERT_TRUE(hall);
  // The template is inactive and named Hall. Both are changed here, so that the object can be
  // recognised when the pool hands it out again.
  hall->SetActive(true);
  hall->name = "mine";
  // With 100 seconds to go it cannot run out by itself in this test, so if it is no longer pending
  // after Unload, giving the object back has ended it.
  Engine::TimerHandle timer = Engine::CallAfter(hall, 100, [] {});
  // The two unloads add 1 and 10, so the sum tells which callback ran. The final 10 means that the
  // first one was dropped, because its object was taken out of the pool in time.
  int released = 0;
  ResourcesManager::Unload("Res/UI/Hall.prefab", hall, true, [&] { released++; });
  EXPECT_EQ(hall->Parent(), Entrance::container->poolContainer);
  EXPECT_FALSE(hall->IsActive());
  EXPECT_FALSE(timer.IsPending());
  Pass(20);
  EXPECT_EQ(ResourcesManager::LoadSceneObject("Res/UI/Hall.prefab", true), hall);
  EXPECT_TRUE(hall->IsActive());
  EXPECT_EQ(hall->name, "mine");

  auto* map = ResourcesManager::LoadResource<Engine::TextAsset>("Res/Map.bytes");
  ASSERT_TRUE(map);
  EXPECT_EQ(map->Text(), "sea");

  // What nobody takes again goes after thirty seconds: the object, its handle, then its bundle; the bundle
  // that others need stays as long as they do.
  Engine::Ref<Object> held = hall;
  Engine::LogCapture log;
  ResourcesManager::Unload("Res/UI/Hall.prefab", hall, true, [&] { released += 10; });
  ResourcesManager::Unload("Res/Map.bytes", map, false);
  Pass(29);
  EXPECT_TRUE(held);
  EXPECT_TRUE(Gone(log).empty());
  // A Ref turns false when its object is destroyed, so it can be asked safely where the plain
  // pointer hall would dangle.
  EXPECT_TRUE(Engine::Loop().RunUntil([&] { return !held; }, 6, 0.25));
  EXPECT_EQ(released, 10);
  Step();
  // The bundle common is absent although halls has gone, because maps still depends on it. In the
  // next list it follows maps.
  EXPECT_EQ(Gone(log), (std::vector<std::string>{"Res/UI/Hall.prefab", "halls"}));
  Pass(6);
  EXPECT_EQ(Gone(log),
            (std::vector<std::string>{"Res/UI/Hall.prefab", "halls", "Res/Map.bytes", "maps", "common"}));
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 0);
}

// The root steps the game server's link, and processors hear its messages by class.
TEST_F(Root, BringsMessagesToProcessors) {
  story.clear();
  StandIns::GameServer server;
  HotFix_Project::NetManager::Instance().Init();
  // The listeners exist before Connect is called, so the change to the connected state cannot pass
  // unheard.
  HotFix_Project::GameFrame::Create<Inn>();
  HotFix_Project::NetManager::Instance().Connect("127.0.0.1", server.Port());
  // Steps the root until story ends with the given word, for at most 10,000 rounds. A round moves
  // the game by one millisecond and also sleeps a real one, because the server answers over a real
  // link. What was gathered is returned even if the wait ran out, so a failed comparison shows how
  // far it came.
  auto await = [](const std::string& end) {
    for (int i = 0; i < 10'000 && !story.ends_with(end); i++) {
      Step(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return std::exchange(story, "");
  };
  EXPECT_EQ(await("connected "), "connected ");
  // The last message ends the wait with its type 109, so a word caused by the BizResponse before
  // it would show up between "score5 " and "109 ".
  server.Push(GcGetPlayerScore{.score = 5});
  server.Push(BizResponse{.msgType = GcGetPlayerScore::schema.id});  // it has nothing to tell
  server.Push(GcClose{});
  EXPECT_EQ(await("109 "), "score5 109 ");
}

TEST_F(Root, RemembersWhatTheEntranceSaid) {
  EXPECT_EQ(Entrance::ClientID(), "client_id=:");
  EXPECT_EQ(Entrance::EntranceEveUrl(), "");
  Entrance::SetEntranceEveUrl("http://a");
  // An empty address does not replace one that was set before.
  Entrance::SetEntranceEveUrl("");
  EXPECT_EQ(Entrance::EntranceEveUrl(), "http://a");

  // The value is stored in GamePrefs under the name with a prefix. It has to be there before
  // Initilize, which is expected to turn its comma-separated words into the flags Dev and
  // DlcLocal.
  Entrance::SetEntranceInfo("flag_debug", "dev,dlc_local");
  EXPECT_EQ(Utils::GamePrefs::GetString("Entrance_Info_flag_debug"), "dev,dlc_local");
  bool told = false;
  // Added before Initilize, since told is checked right after that call without another frame.
  TheDebugFlag().OnComplete.Add([&] { told = true; });
  TheDebugFlag().Initilize();
  EXPECT_TRUE(told && TheDebugFlag().Dev && TheDebugFlag().DlcLocal);
}

TEST_F(Root, CountsFrames) {
  Step();
  EXPECT_EQ(Entrance::debugManager->FPS(), 0);
  // Thirty frames of 1/24 second last 1.25 seconds, long enough for a rate to be known, while a
  // single frame still gave 0. Results from 24 to 26 pass.
  for (int i = 0; i < 30; i++) Step(1.0 / 24);
  EXPECT_NEAR(Entrance::debugManager->FPS(), 25, 1);
  std::string line = Entrance::debugManager->ShowFPS();
  EXPECT_TRUE(line.starts_with("fps:") && line.find("M uhs") != line.npos) << line;

  Object& layer = Object::Create("fpsLayer");
  auto& label = Object::Create("Label", &layer).Add<Engine::Label>();
  HotFix_Project::GameDebug::Init(&layer, true, "High");
  HotFix_Project::GameDebug::Update();
  EXPECT_TRUE(label.Text().ends_with("M\nW:1920, H:1080\nQuality：High")) << label.Text();
}

TEST_F(Root, KnowsTheServersTimeAndTheDevice) {
  using namespace HotFix_Project;
  GameConfig& config = TheGameConfig();
  Step(2);
  EXPECT_EQ(config.ServerTime(), GameConfig::LocalTime());
  config.serverBaseTime = 1'700'000'000'000;
  // From here the server's time is the base plus the local time gone by since the sync: 1.5
  // seconds of steps add 1,500 milliseconds. Before any sync it equals the local time.
  config.lastSyncOffset = GameConfig::LocalTime();
  Step(1.5);
  EXPECT_EQ(config.ServerTime(), 1'700'000'001'500);

  Engine::LogCapture log;
  config.Init();
  EXPECT_TRUE(config.IS_SUPPORT_GPU_INSTANCE);
  // The name carries a maker, a suffix and capitals, and still has to switch instancing off, so
  // the match in Init must not depend on these.
  Engine::TheDevice().model = "Xiaomi REDMI Note 2 Pro";
  config.Init();
  EXPECT_FALSE(config.IS_SUPPORT_GPU_INSTANCE);
  EXPECT_TRUE(log.Contains("Redmi note2 support gpu instancing: True"));
}

TEST_F(Root, SharesObjectsAcrossScenes) {
  using HotFix_Project::GameInstance;
  Engine::Ref<Object> hidden = &GameInstance::HideRoot(), armies = &GameInstance::ArmyRootTran();
  EXPECT_FALSE(hidden->IsActive());
  Object& layer = Object::Create("effects");
  GameInstance::SetUIEffectLayer(&layer);
  EXPECT_EQ(GameInstance::UIPoolTran().Parent(), &layer);
  // HideRoot has to survive the end of the scene at the same address. The army root goes with the
  // scene and is made anew at the next call, so its address must not be kept across scenes.
  Engine::TheWorld().DestroyScene();
  Step();
  EXPECT_EQ(&GameInstance::HideRoot(), hidden);
  EXPECT_FALSE(armies);
  EXPECT_EQ(GameInstance::ArmyRootTran().name, "ArmyRoot");
  EXPECT_FALSE(GameInstance::RenderHeroCamera().IsLive()) << "until a screen switches it on";
}

}  // namespace Frame
