// From the first frame to the first screens, when all is well and when something is missing.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/LancherProgress.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/core/UpdateManager.h"
#include "boot/GameLogic.h"
#include "boot/LancherWindows.h"
#include "boot/Launcher.h"
#include "boot/LoadResModule.h"
#include "config/OfflineTables.h"
#include "config/StoryTables.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/World.h"
#include "tests/boot/Client.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project {

// Writes down what happens during a start as one list of short texts, so that tests can check the
// order of events as well as their presence. The listeners are in place before Begin loads the
// first scene, so nothing is missed.
class Start : public Client {
 protected:
  Start() {
    Hear<ME_InitMeta>([this](const ME_InitMeta&) { Note("tables"); });
    Hear<ME_PreLoadRes>([this](const ME_PreLoadRes&) { Note("resources"); });
    Hear<ME_OpenCloseUI>(
        [this](const ME_OpenCloseUI& event) { Note("panel " + Engine::ToText(event.panelId)); });
    UpdateManager::AddUpdate([this] { updates++; });
    UpdateManager::AddLateUpdate([this] { lateUpdates++; });
  }

  template <class T>
  static void Hear(std::function<void(const T&)> note) {
    // The body of a notification holds a pointer to the event. The cast yields a pointer to that
    // pointer, hence the two stars, and it must name exactly const T*: for another type it would
    // give null.
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<T>(),
        [note](const Frame::Notification& heard) { note(**std::any_cast<const T*>(&heard.body)); }, "test");
  }
  void Note(std::string what) { notes.push_back(std::move(what)); }
  // How much of the start's whole weight, 153, is done.
  static std::string Progress() {
    // Turns the share back into weight, so that 3/153 reads "3.00". Two decimals hide the rounding
    // of the floats.
    return Engine::FixedDecimals(LancherProgressHandle::Instance().QueryLoadingTaskProgress() * 153, 2);
  }
  bool HasOpened(const std::string& panel) const { return std::ranges::count(notes, panel) > 0; }

  static void Tap(const Engine::Object& object) {
    Engine::Loop().RunFrame();  // it may have come too late for the last picture
    const Engine::Camera* camera = Engine::TheWorld().FindComponent<Engine::UIRoot>()->GetCamera();
    // Goes from the object's place in the world through the interface's camera to a point of the
    // screen, so the tap takes the way of a real finger and fails if something covers the object.
    Engine::Input().Press(Engine::Vector2(camera->WorldToScreen(object.Position())));
    Engine::Loop().RunFrame();
    Engine::Input().Release();
    Engine::Loop().RunFrame();
  }

  // Starts with the damage in place, expects the error window with its complaint in the log, then
  // repairs the damage and restarts through the window's button. The assertions inside leave just
  // this function, so a caller goes on after a failure.
  void FailThenRestart(const char* complaint, const std::function<void()>& mend) {
    Engine::LogCapture log;
    Begin();
    auto window = [] { return Engine::TheWorld().FindComponent<HotFix::NetErrorWindow>(); };
    ASSERT_TRUE(Await([&] { return window() != nullptr; }));
    EXPECT_TRUE(window()->net_slow_obj->IsActiveInScene());
    EXPECT_FALSE(window()->net_error_obj->IsActive());
    EXPECT_TRUE(log.Contains(complaint));
    EXPECT_FALSE(HasOpened("panel 1"));
    EXPECT_EQ(updates, 0) << "no frame reaches a game that could not start";

    // The repair has to come before the tap, since the restart reads the files again.
    mend();
    Tap(window()->net_slow_exit_btn->object);
    EXPECT_FALSE(window());
    ASSERT_TRUE(Await([&] { return HasOpened("panel 10"); }));
  }

  std::vector<std::string> notes;
  int32_t updates = 0, lateUpdates = 0;
};

TEST_F(Start, LoadsAllInOrderThenOpensTheLoginAndTheNotices) {
  Engine::LogCapture log;
  Begin();
  ASSERT_TRUE(Await([&] {
    // Returns before noting the progress, so that the list ends with the panel.
    if (HasOpened("panel 10")) return true;
    // Await asks before each frame, which puts the progress between the events in their true
    // order. A value is noted when it differs from the last note, so 103.00 appears again after
    // "resources" although nothing was added.
    if (notes.empty() || notes.back() != Progress()) Note(Progress());
    return false;
  }));

  std::vector<std::string> expected{
      "0.00",   "2.00",   "3.00",      "53.00",
      "tables", "103.00", "resources", "103.00"};  // while other threads read the first one
  // Can be asked only now, as the table is filled during the start.
  int32_t rows = MetaPreLoadRes::Count();
  ASSERT_GT(rows, 1);
  // The resources share a weight of 50 on top of the 103 done before. Four rows would give 115.50,
  // 128.00, 140.50 and 153.00.
  for (int32_t row = 1; row <= rows; row++)
    expected.push_back(Engine::FixedDecimals(103 + 50.0 * row / rows, 2));
  expected.insert(expected.end(), {"panel 1", "panel 10"});
  EXPECT_EQ(notes, expected);

  EXPECT_TRUE(Await([] { return PanelManager::Instance().GetShowPanel(PanelID::NoticePanel) != nullptr; }));
  EXPECT_TRUE(NetManager::Instance().UpdatePlayerData) << "the player's state hears the server";
  EXPECT_TRUE(NetManager::Instance().ShowErrorNotice) << "and so does the player";
  // A good start logs no error apart from this one line, which is logged as an error but marks a
  // beginning.
  for (const auto& line : log.lines)
    EXPECT_TRUE(line.kind != Engine::LogKind::Error || line.text == "  start load res ") << line.text;
}

TEST_F(Start, PassesEveryFrameToTheGameUntilItsHostIsGone) {
  Begin();
  ASSERT_TRUE(Await([&] { return HasOpened("panel 10"); }));
  // The start itself has run many frames, so the counters begin again here.
  updates = lateUpdates = 0;
  Engine::Loop().RunFrame();
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(lateUpdates, 1);
  Engine::Destroy(&GameLogic::GetInst()->object);
  Engine::Loop().RunFrame();
  // Of the frame and this direct call, both after the host was destroyed, just one reaches the
  // counter: it goes from 1 to 2 and not to 3.
  UpdateManager::Update();
  EXPECT_EQ(updates, 2) << "nothing is left to be called";
}

class Channels : public Start, public testing::WithParamInterface<int32_t> {};

TEST_P(Channels, OpenTheConsoleForDevelopersAlone) {
  HotFix::TheSettings().channel = GetParam();
  Begin();
  ASSERT_TRUE(Await([&] { return HasOpened("panel 10"); }));
  // Gives the count of all openings so far, not of this press. The notes are never cleared, so an
  // unchanged 1 after the second press means that the console did not open again.
  auto press = [&] {
    Engine::Input().KeyDown("G");
    Engine::Loop().RunFrame();
    Engine::Input().KeyUp("G");
    Engine::Loop().RunFrame();
    return std::ranges::count(notes, "panel 1000");
  };
  const bool isRelease = GetParam() == 3;
  EXPECT_EQ(press(), isRelease ? 0 : 1);
  auto& field = Engine::Object::Create("Field").Add<Engine::InputField>();
  // With a field selected the key belongs to its text and must not act as a shortcut.
  field.SetSelected(true);
  EXPECT_EQ(press(), isRelease ? 0 : 1) << "a letter of a text";
}
INSTANTIATE_TEST_SUITE_P(Channels, Channels, testing::Values(1, 3));

struct Damage {
  const char* file;
  // None removes the file; otherwise these bytes take its place. A view with a given length is
  // needed where the bytes contain zeros, at which a plain literal would end.
  std::optional<std::string_view> bytes;
  const char* complaint;
};
// Covers the steps of the start one by one: the launcher's configuration, the catalogue, the
// tables, a template and a scene, each missing, empty or broken in some way. The complaint is a
// part of what the log must contain.
const Damage damages[] = {
    {"streaming/config.txt", std::nullopt, "config.txt出错!"},
    {"streaming/config.txt", "", "读取Config文件出错!"},
    {"streaming/config.txt", "http://host/;a;b", "读取配置文件的数据不完整"},
    {"streaming/Resconfig.txt", std::nullopt, " init assembly fail Config/AllianceSetting.bytes is missing"},
    {"streaming/bundles/catalogue.json", "{", "Wrong JSON"},
    {"Config/WarFog.bytes", std::nullopt, " init assembly fail Config/WarFog.bytes is missing"},
    {"templates/UI/Login/View/LoginView.xml", "<", "LoginView"},
    {"Res/Scenes/WorldMap.xml", std::nullopt, "WorldMap.xml: the file is missing"},
    {"Res/Scenes/WorldMap.xml", "", "WorldMap.xml: No document element"},
    {"Res/Scenes/WorldMap.xml", "<scene><object name=", "WorldMap.xml: Error"},
    {"Config/WarFog.bytes", std::string_view("\0\0\0\5\0\0", 6), " init assembly fail Config/WarFog.bytes: "},
};
// The test library finds this by its argument and names a failing case by its complaint, not by
// its raw bytes.
void PrintTo(const Damage& damage, std::ostream* out) { *out << damage.complaint; }

class DamagedStart : public Start, public testing::WithParamInterface<Damage> {};

TEST_P(DamagedStart, TellsThePlayerAndBeginsAnewOnceTheFileIsBack) {
  const Damage& damage = GetParam();
  Replace(damage.file, damage.bytes);
  FailThenRestart(damage.complaint, [&] { Mend(damage.file); });
  // What was loaded twice is there once.
  size_t soldiers = 0;
  // The first attempt may have filled some tables before it failed. If the second added to the
  // lists by level instead of replacing them, their sum would exceed the count of all soldiers. A
  // level without soldiers has no list.
  for (int32_t level = 0; level <= MetaDemo_Soldier::MaxLevel(); level++)
    if (auto* list = MetaDemo_Soldier::GetMetaListByLevel(level)) soldiers += list->size();
  EXPECT_EQ(soldiers, MetaDemo_Soldier::GetAll().size());
}

INSTANTIATE_TEST_SUITE_P(Files, DamagedStart, testing::ValuesIn(damages));

TEST_F(Start, BeginsAnewAfterModulesCouldNotBeRegistered) {
  // The start cannot make its own instance while this one exists. Disposing of it takes the part
  // that mending a file has in the other cases.
  GameFrame::Instance();  // stands in the way of the real one
  FailThenRestart(" init assembly fail HotFix_Project.Frame.GameFrame单例！",
                  [] { GameFrame::Instance().Dispose(); });
}

TEST_F(Start, GoesOnWithoutAResourceThatCannotBePreloaded) {
  // Unlike the damaged files above, a resource that is to be preloaded is not essential: its
  // absence is logged, counted in the summary, and the login opens.
  Replace("Res/WorldMap/Terrain.bytes", std::nullopt);
  Engine::LogCapture log;
  Begin();
  ASSERT_TRUE(Await([&] { return HasOpened("panel 10"); }));
  EXPECT_TRUE(log.Contains("Res/WorldMap/Terrain.bytes is missing"));
  EXPECT_TRUE(log.Contains("1 of " + Engine::ToText(MetaPreLoadRes::Count()) + " resources"));
}

TEST_F(Start, HidesTheLoadingScreenInTheNextScene) {
  Begin();
  ASSERT_TRUE(Await([&] { return HasOpened("panel 10"); }));
  Engine::TheWorld().DestroyScene();
  Engine::Loop().RunFrame();
  auto window = [] { return Engine::TheWorld().FindComponent<HotFix::LoadingWindow>(); };
  // The window outlives the scene that it was opened in, and goes at once when the game closes it,
  // without another frame.
  EXPECT_TRUE(window());
  GameLogic::GetInst()->CloseLoadingPanel();
  EXPECT_FALSE(window());
}

TEST_F(Start, LetsTheLauncherGoWhileTheGameRuns) {
  Begin();
  ASSERT_TRUE(Await([&] { return HasOpened("panel 10"); }));
  Engine::TheWorld().FindComponent<HotFix::Main>()->Dispose();
  Engine::Loop().RunFrame();
  EXPECT_FALSE(Engine::TheWorld().FindComponent<HotFix::LoadingWindow>());
  // The window went with the launcher, so the game now closes one that no longer exists. Nothing
  // is checked afterwards: the call has to return without failing.
  GameLogic::GetInst()->CloseLoadingPanel();
}

TEST_F(Start, KeepsTheLogoWhenThereIsNoLoadingScreen) {
  // The element is never closed, so the panel cannot be read. The start goes on regardless, and
  // the logo stays on the screen in its place.
  Replace("Res/UI/Window/Panel_Loading.xml", "<object>");
  Engine::LogCapture log;
  Begin();
  ASSERT_TRUE(Await([&] { return HasOpened("panel 10"); }));
  EXPECT_TRUE(log.Contains("在Resource中未能成功加载Res/UI/Window/Panel_Loading"));
  EXPECT_TRUE(Engine::Object::FindInScene("LogoWindowPre"));
}

}  // namespace HotFix_Project
