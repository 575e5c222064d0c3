// The frames that a player feels, over all that he does in both games, at 1920 by 1080 where the processor draws.
#include "Code/Framework/core/Settings.h"
#include "bench/Pace.h"
#include "bench/Watch.h"
#include "config/OfflineTables.h"
#include "demo/ComponentTypes.h"
#include "demo/PlayPage.h"
#include "demo/SampleGame.h"
#include "engine/base/Background.h"
#include "engine/base/Random.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Screen.h"
#include "engine/program/Memory.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "offline/save/PlayerDataUtils.h"
#include "tests/entry/ServerWorldClient.h"
#include "tests/entry/TouchingHands.h"
#include "tests/entry/Wanderer.h"
#include "tests/play/SensiblePlayer.h"

namespace HotFix_Project {

namespace {

using Engine::Vector2Int, Engine::Vector3;

// Enters one of the games, and does something there.
template <class Client>
class Game : public Client {
 public:
  using Act = void (Game::*)();
  // Without an act the Watch starts before the map is entered, so that starting up is what it
  // sees; with one it starts after entering and Pass(3). The benchmark's own time covers entering
  // in both cases.
  static void Play(benchmark::State& state, Act act, bool isMiddle = false) {
    Engine::LogCapture quiet;
    Game game;
    Engine::Chance().Seed(1);
    Engine::TheDevice().shadowResolution = 1;
    Engine::ThePreferences().Open(game.servers / "preferences");
    Engine::TheScreen().OpenUnseen();
    RunAsInAWindow();
    // As the program does.
    Engine::Loop().Add(Engine::Stage::FrameEnd, [next = 15.0]() mutable {
      // Counted from the moment of the call, not from the last due time: a late frame at 15.2
      // makes the next one due at 30.2.
      if (Engine::Time().RealTime() < next) return;
      next = Engine::Time().RealTime() + 15;
      Engine::RunInBackground(Engine::GiveUnusedMemoryBack);
    });
    // Registered before EnterMap, so that a login panel which opens on the way in finds the
    // handler there.
    if (isMiddle)
      game.template Hear<ME_OpenCloseUI>([](const ME_OpenCloseUI& event) {
        if (event.panelId == PanelID::LoginPanel)
          PlayPage::SaveTheMiddle(VQD::PlayerDataUtils::SaveKey(1, "test"));
      });
    std::optional<Watch> watch;
    if (!act) watch.emplace();
    for (auto _ : state) {
      game.EnterMap();
      if (!watch) {
        game.Pass(3);
        watch.emplace();
      }
      if (act) (game.*act)();
      game.Pass(3);
    }
    // With an act the Watch is made inside the loop, so the loop has to run at least once before
    // this; Add registers a single iteration.
    watch->Tell(state);
    watch.reset();
  }

  // Across the map and back, from near, and from as far as ever.
  void Travel() {
    auto& vision = MapManager::Instance().cameraCtrl->CameraVision();
    const float start = vision.visionDistanceXFov;
    // OnZoom is given the change that is still wanted, divided by zommSpeed. It is taken from the
    // present distance each time, so small errors do not add up over the 90 steps. At a speed of
    // 50, going from 6,000 to 6,100 passes 2.
    auto zoomTo = [&vision](float distance) {
      vision.OnZoom((distance - vision.visionDistanceXFov) / vision.zommSpeed);
      vision.CameraPosChange();
      Client::Pass(Client::frame);
    };
    // A step is a thousandth of the viewing distance, so a drag looks equally fast from near and
    // far. At 12,000 it is 12 units: x goes out by 1,440 in 120 frames and comes back in 120,
    // while z moves on by 4 in each frame and ends 960 further.
    auto drag = [&vision] {
      for (int32_t i = 0; i < 240; i++) {
        const float step = vision.visionDistanceXFov / 1000;
        vision.object.SetPosition(vision.object.Position() + Vector3(i < 120 ? step : -step, 0, step / 3));
        vision.CameraPosChange();
        Client::Pass(Client::frame);
      }
    };
    constexpr float farthest = 12000;
    drag();
    // Starts at 1, as 0 would change nothing, and ends at farthest. From 3,000 each frame adds
    // 100.
    for (int32_t i = 1; i <= 90; i++) zoomTo(glm::mix(start, farthest, static_cast<float>(i) / 90));
    drag();
    for (int32_t i = 1; i <= 90; i++) zoomTo(glm::mix(farthest, start, static_cast<float>(i) / 90));
  }
  // As long as TOUCHES says.
  void Wander() {
    // Found once and copied into places, so the tiles to touch stay the same when the camera
    // moves.
    const Vector2Int home =
        MapUtils::WorldPosToGridPos(MapManager::Instance().cameraCtrl->GetVisionCenterPos());
    auto places = [home] {
      std::vector<Vector2Int> all;
      for (int32_t x = -20; x <= 20; x += 4)
        for (int32_t y = -20; y <= 20; y += 4) all.push_back(home + Vector2Int(x, y));
      return all;
    };
    PanelUtils::ClosePanel(PanelID::LoginPanel);
    Wanderer(home, places, {}).Wander();
  }
  void RaiseCastle() {
    // Only the panel is opened here. The leading :: is needed because inside this class Game means
    // the class itself.
    PanelUtils::OpenPanel(PanelID::CityHallLevelUpPanel, ::Game::Meta::MetaDemo_Building::Get(2));
  }
  // Declared for each client, but defined below only as a specialization for one: OpenScreens for
  // World and March for Island. Registering either for the other client would not link.
  void OpenScreens();
  void March();

 private:
  // GoogleTest leaves TestBody pure virtual in its fixtures; without a body Play could not create
  // a Game.
  void TestBody() override {}
};

using Island = Game<MapClient>;
using World = Game<ServerWorldClient>;

// Each screen of the server's game, and each for the first time.
template <>
void World::OpenScreens() {
  struct Screen {
    int32_t id;
    const char* thing = "";
  };
  static constexpr Screen screens[] = {{21, "home"},
                                       {21, "enemy"},
                                       {22, "wagon"},
                                       {40, "wood"},
                                       {41, "treasure"},
                                       {7},
                                       {7, "levy"},
                                       {18},
                                       {20},
                                       {8},
                                       {27},
                                       {34},
                                       {35},
                                       {61},
                                       {62},
                                       {30, "infantry"},
                                       {45, "infantry"},
                                       {26},
                                       {28, "hero"},
                                       {38, "hero"},
                                       {39, "hero"},
                                       {46, "hero"},
                                       {48, "hero"},
                                       {49, "hero"},
                                       {36, "order"},
                                       {43},
                                       {44, "order"},
                                       {53},
                                       {37},
                                       {31},
                                       {32, "reports"},
                                       {33, "attack"},
                                       {33, "victory"},
                                       {6},
                                       {16},
                                       {59, "soldiers"},
                                       {60, "home"},
                                       {84},
                                       {54},
                                       {82},
                                       {55},
                                       {87},
                                       {88},
                                       {76},
                                       {77},
                                       {80},
                                       {65},
                                       {68},
                                       {69},
                                       {75},
                                       {81},
                                       {58},
                                       {66},
                                       {89},
                                       {90}};
  for (const Screen& screen : screens) {
    // Printed and flushed before the panel opens, so a long frame or a stop can be laid to its
    // screen.
    std::cout << "panel " << screen.id << " " << screen.thing << std::endl;
    PanelUtils::OpenPanel(screen.id, SampleGame::Thing(screen.thing));
    // The condition never holds, so the whole time passes: 0.7 with the panel open, then 0.3 for
    // it to go before the next one comes.
    Comes([] { return false; }, 0.7);
    PanelUtils::ClosePanel(screen.id);
    Comes([] { return false; }, 0.3);
  }
}
template <>
void Island::March() {
  VQD::SensiblePlayer<VQD::TouchingHands> player;
  for (int32_t act = 0; act < 40; act++) {
    // A turn that closes something does nothing else, so 40 turns make fewer than 40 acts whenever
    // panels have opened.
    if (!player.CloseWhatIsOpen()) player.Act();
    Pass(1);
  }
}

// The parameter Game hides the class template of that name. It cannot be deduced from typename
// Game::Act, so callers name the client, and nullptr can be passed for act.
template <class Game>
void Add(const char* name, typename Game::Act act, bool isMiddle = false) {
  auto play = [act, isMiddle](benchmark::State& state) { Game::Play(state, act, isMiddle); };
  benchmark::RegisterBenchmark(name, play)->Iterations(1)->Unit(benchmark::kSecond);
}

}  // namespace
}  // namespace HotFix_Project

int main(int count, char** arguments) {
  using namespace HotFix_Project;
  Engine::KeepLargeThingsApart();
  Engine::GiveDriverAThread();
  Add<Island>("StartIsland", nullptr);
  // The island's acts ask for the middle save; StartIsland enters without it.
  Add<Island>("March", &Island::March, true);
  Add<Island>("RaiseCastle", &Island::RaiseCastle, true);
  Add<Island>("TravelIsland", &Island::Travel, true);
  Add<Island>("TouchIsland", &Island::Wander, true);
  Add<World>("StartWorld", nullptr);
  Add<World>("Screens", &World::OpenScreens);
  Add<World>("TravelWorld", &World::Travel);
  Add<World>("TouchWorld", &World::Wander);
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
