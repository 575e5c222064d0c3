// The launcher's screens and files, apart from the way that leads through them.
#include "boot/LancherContext.h"
#include "boot/LancherPanels.h"
#include "boot/LancherRoutine.h"
#include "boot/LancherStates.h"
#include "boot/LancherUtils.h"
#include "boot/LancherWindows.h"
#include "engine/base/Text.h"
#include "engine/device/Http.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/scene/World.h"
#include "net/ServerConfig.h"
#include "tests/boot/Client.h"
#include "ui/panel/UIManager.h"

namespace HotFix {

// Sets up the launcher's parts on top of the client's content, without loading the first scene.
// Tests change the state of the machine or show a panel by hand, then look at the window that
// appears.
class Launcher : public Client {
 protected:
  Launcher() {
    using Engine::Object;
    Object::Create("UI Root", &Object::Create("UIContainer")).Add<HotFix_Project::UIManager>();
    Object::Create("Launcher").Add<LancherRoutine>();
    // Must be set before a test calls ChangeState, since tests look for the new state's window
    // right after that call.
    machine.changeType = ::Frame::Lib::StateChangeType::Immediately;
    context.Init(machine);
    AddLancherStates(machine);
  }
  template <class T>
  static T* Window() {
    return Engine::TheWorld().FindComponent<T>();
  }
  static std::string TextOf(const Engine::Ref<Engine::Label>& label) { return label->Text(); }

  // Declared before the machine, which is built from it. Members go in reverse order, so the
  // context outlives the machine, and both are gone before the client resets the globals.
  LancherContext context;
  LancherMachine machine{context};
};

// The bar takes a second for whatever distance it has to cover, and its label runs one frame
// behind it. The steps are counted out exactly, so a change in the order of the window's update
// shows here.
TEST_F(Launcher, MovesTheBarToItsTargetWithinASecond) {
  Engine::Time().UseManual();
  // Other tasks are removed first, so PreLoad is the whole of the progress and 0.2 comes out as a
  // share of 0.2.
  auto report = [](float progress) {
    LancherProgressHandle::Instance().RemoveAllLoadingTask();
    LancherProgressHandle::Instance().UpdateLoadingTaskProgress(LoadingTaskID::PreLoad, progress);
  };
  auto step = [](double seconds = 1.0 / 60) {
    Engine::Time().Advance(seconds);
    Engine::Loop().RunFrame();
  };
  context.Panel<LancherLoadingPanel>()->Show();
  auto* window = Window<LoadingWindow>();
  report(0.2f);
  // 70 steps of 1/60 are about 1.17 seconds, enough for the second that the bar needs.
  for (int i = 0; i < 70; i++) step();
  EXPECT_FLOAT_EQ(window->currProgress, 0.2f);
  report(0.8f);
  // The first step after a report merely takes up the new target; the bar does not move yet.
  step();
  EXPECT_FLOAT_EQ(window->currProgress, 0.2f);
  step();
  // The distance is 0.8 - 0.2 = 0.6, and a sixtieth of it is 0.01, so 0.2 becomes 0.21.
  EXPECT_FLOAT_EQ(window->currProgress, 0.21f);
  EXPECT_EQ(TextOf(window->progressLable), "20.00%") << "the share before the step";
  // With the step above these make 61, one more than needed, which shows that the bar stops at its
  // target and does not overshoot.
  for (int i = 0; i < 60; i++) step();
  EXPECT_FLOAT_EQ(window->currProgress, 0.8f);
  EXPECT_EQ(TextOf(window->tipLabel), "");
  report(1);
  // One step takes up the target, 60 move the bar, and one more brings the label up to date: 62.
  // The tip stays empty until the bar is full.
  for (int i = 0; i < 62; i++) step();
  EXPECT_EQ(TextOf(window->progressLable), "100.00%");
  EXPECT_NE(TextOf(window->tipLabel), "");
  report(0.5f);
  for (int i = 0; i < 62; i++) step();
  EXPECT_EQ(TextOf(window->progressLable), "100.00%") << "it never goes back";
  // Showing the panel again is what lets the bar start afresh; without it the lower target of 0.5
  // would be ignored, as just seen.
  context.Panel<LancherLoadingPanel>()->Show();
  // One step takes up the target, four of 0.3 seconds cover more than the full second, and the
  // sixth updates the label.
  for (int i = 0; i < 6; i++) step(0.3);  // on a slow machine too
  EXPECT_EQ(TextOf(window->progressLable), "50.00%");
}

// Builds the window by hand from bare widgets, as this bar belongs to a component whose parts can
// be assigned directly.
TEST_F(Launcher, GrowsTheOlderBarBetweenItsEnds) {
  using Engine::Object, Engine::Widget;
  Engine::Time().UseManual();
  auto& window = Object::Create("Loading").Add<LoadingWindow1>();
  window.background = &Object::Create("Background", &window.object).Add<Widget>();
  window.foreground = &Object::Create("Foreground", &window.object).Add<Widget>();
  window.number = &Object::Create("Number", &window.object).Add<Engine::Label>();
  window.background->SetSize(420, 40);
  window.foreground->SetSize(0, 20);
  window.SliderNumber = 0.5f;
  for (int i = 0; i < 70; i++) {
    Engine::Time().Advance(1.0 / 60);
    Engine::Loop().RunFrame();
  }
  // Half of the background's 420 would be 210. The bar reaches 200, so its range leaves out a part
  // of the background's width, while the label still shows the plain share.
  EXPECT_EQ(window.foreground->Width(), 200);
  EXPECT_EQ(TextOf(window.number), "50%");
}

// Progress is the weight of what is done over the weight of the tasks that are registered. Here
// unloading counts 0.3 and loading 0.2, which leaves 0.5 for the setup of the scene.
TEST_F(Launcher, WeighsTheTasksOfAChangeOfScene) {
  LancherProgressHandle& progress = LancherProgressHandle::Instance();
  progress.RemoveAllLoadingTask();
  EXPECT_EQ(progress.QueryLoadingTaskProgress(), 0);
  // All three are registered at zero first. Otherwise the first one to finish would be measured
  // against itself alone and not against the whole change.
  for (LoadingTaskID task : {LoadingTaskID::UnLoadScene, LoadingTaskID::LoadScene, LoadingTaskID::InitScene})
    progress.UpdateLoadingTaskProgress(task, 0);
  progress.UpdateLoadingTaskProgress(LoadingTaskID::UnLoadScene, 1);
  EXPECT_FLOAT_EQ(progress.QueryLoadingTaskProgress(), 0.3f);
  progress.UpdateLoadingTaskProgress(LoadingTaskID::LoadScene, 1);
  EXPECT_FLOAT_EQ(progress.QueryLoadingTaskProgress(), 0.5f);
  // The number must match none of the tasks. An unknown task adds neither progress nor weight, so
  // the share stays at 0.5.
  progress.UpdateLoadingTaskProgress(static_cast<LoadingTaskID>(9), 1);
  EXPECT_FLOAT_EQ(progress.QueryLoadingTaskProgress(), 0.5f) << "there is no such task";
}

TEST(LocalResources, AreLinesThatEnd) {
  using Paths = std::unordered_set<std::string>;
  struct Case {
    const char* text;
    Paths paths;
  };
  // A path counts once a line break ends it, so the unfinished Res/B of the second case is
  // dropped. Just the last extension is cut: a.b.c becomes a.b. A name without an extension stays
  // whole.
  for (const Case& c : std::initializer_list<Case>{{"Res/A.bytes\nRes/B\n", {"Res/A", "Res/B"}},
                                                   {"Res/A.bytes\nRes/B", {"Res/A"}},
                                                   {"a.b.c\n\n", {"a.b", ""}},
                                                   {"", {"Res/UI/Window/RepeatNetPanel"}}}) {
    LancherGameData data;
    data.SetLoadLocalResConfig(c.text);
    EXPECT_EQ(data.LocalRes(), c.paths) << c.text;
  }
}

TEST_F(Launcher, LearnsTheLoginAndTheChannel) {
  // Fields are parted by semicolons. The first is the address, the next three make up the channel,
  // and the fifth is there to show that further fields do no harm.
  Replace("streaming/config.txt", "http%3A//host/hollin/client-config;a;b;c ;more");
  machine.ChangeState<LoadLocalConfigState>();
  ASSERT_TRUE(Await([&] { return context.serverInfo.has_value(); }));
  // The address has its %3A decoded to a colon, the space after c is trimmed, and the three fields
  // are joined by dashes to a-b-c. The login server's address below keeps its %3A as written.
  EXPECT_EQ(context.serverURL, "http://host/hollin/client-config?op_channel=a-b-c");
  EXPECT_EQ(context.serverInfo->loginServerUrl, "http%3A//host");
}

TEST_F(Launcher, GivesUpALoadThatTakesTooLong) {
  Engine::Time().UseManual();
  auto progress = std::make_shared<LancherProgressHolder>();
  std::string error;
  // A limit of -1 has run out before any answer can come. No frame is run before the checks, so
  // the error has to arrive within this statement.
  LancherLoadUtils::Load("http://127.0.0.1:9/", -1, progress).Catch([&](const std::exception_ptr& thrown) {
    error = MessageOf(thrown);
  });
  EXPECT_EQ(error, "加载:http://127.0.0.1:9/出错!加载超时");
  // A failed load counts as finished too, so a bar that sums up several loads is not held back by
  // it.
  EXPECT_EQ(progress->progress, 1);
}

TEST_F(Launcher, LoadsFilesSideBySide) {
  Replace("one", "1");
  Replace("two", "22");
  auto first = std::make_shared<LancherProgressHolder>();
  std::vector<std::string> came;
  // There may be fewer progress holders than files: the second file has none and is loaded all the
  // same.
  auto all = LancherLoadUtils::LoadArray({content / "one", content / "two"}, 10, {first});
  all.Done([&](const std::vector<LancherLoadData>& files) {
    for (const LancherLoadData& file : files) came.emplace_back(Engine::AsText(file.bytes));
  });
  ASSERT_TRUE(Await([&] { return !came.empty(); }));
  // The results stand in the order of the paths that were asked for, whichever file came first.
  EXPECT_EQ(came, (std::vector<std::string>{"1", "22"}));
  EXPECT_EQ(first->progress, 1);
}

TEST_F(Launcher, ShowsNewsAndRemembersWhatWasRead) {
  // In this raw string the doubled backslash reaches the JSON reader, which makes one backslash
  // and an n of it. The window then turns those two characters into a real line break, as the
  // check of its content shows.
  Replace("login-notice/list", R"([
    {"id": 3, "priority": 1, "type": 1, "title": "Old", "content": "one\\ntwo"},
    {"id": 4, "priority": 0, "type": 2, "title": "New", "content": "party"}])");
  // The numbers of the news already read, joined by underscores. 3 is in the list and so counts as
  // read; 7 is not in the list, yet must survive the saving.
  LancherPrefs::SetString(LancherPrefsConst::NoticePrefs, "3_7");
  // A file address lets the request for the list read the file that was just written, without a
  // server.
  context.serverInfo.emplace().loginServerUrl = "file://" + content.string();
  machine.ChangeState<ShowNoticeState>();
  auto* window = Window<AnnouncementWindowPre>();
  auto lines = [&] { return window->listContaniner->GetAllBelow<AnnouncementListItem>(); };
  ASSERT_TRUE(Await([&] { return lines().size() == 2; }));
  // In the order of their priority, the older one read and shown.
  AnnouncementListItem &party = *lines()[0], &old = *lines()[1];
  EXPECT_EQ(TextOf(party.content), "New");
  EXPECT_TRUE(party.newMsg->object.IsActive());
  // The type counts from 1 and the icons from 0, so type 2 lights kind[1].
  EXPECT_FALSE(party.kind[0]->object.IsActive());
  EXPECT_TRUE(party.kind[1]->object.IsActive());
  EXPECT_FALSE(old.newMsg->object.IsActive());
  EXPECT_TRUE(old.highLightBg->object.IsActive());
  EXPECT_EQ(TextOf(window->content), "one\ntwo");

  // A click shows the item, moves the highlight to it and marks it as read, which adds its 4 to
  // the saved numbers.
  party.object.Get<Engine::Button>()->onClick();
  EXPECT_EQ(TextOf(window->innerTitle), "New");
  EXPECT_TRUE(party.highLightBg->object.IsActive());
  EXPECT_FALSE(old.highLightBg->object.IsActive());
  context.Dispose();
  EXPECT_EQ(LancherPrefs::GetString(LancherPrefsConst::NoticePrefs), "3_7_4");
}

TEST_F(Launcher, RemembersWhatWasReadWhenNoNewsShow) {
  LancherPrefs::SetString(LancherPrefsConst::NoticePrefs, "3_7");
  // This panel is shown without a list of news. Disposing of the context must then leave the
  // stored numbers alone instead of saving an empty set over them.
  context.Panel<LancherNoticePanel>()->ShowType(LancherNoticeShowType::TryConnectServer);
  context.Dispose();
  EXPECT_EQ(LancherPrefs::GetString(LancherPrefsConst::NoticePrefs), "3_7");
}

TEST_F(Launcher, IgnoresNewsThatComeOnceTheirListIsClosed) {
  Replace("login-notice/list", R"([{"id": 3, "title": "Late"}])");
  context.serverInfo.emplace().loginServerUrl = "file://" + content.string();
  // The test supplies the whole shutdown itself: routine first, then the machine, and last the
  // context that the machine works on.
  context.callDispose = [this] {
    LancherRoutine::Instance().Dispose();
    machine.Destroy();
    context.Dispose();
  };
  machine.ChangeState<ShowNoticeState>();
  // Files come in the order in which they were asked for: the next frame has the answer.
  Engine::WaitFor(*Engine::Send({.address = content / "login-notice/list"}));
  // The answer is ready but not yet delivered when the window closes. The frame that follows
  // delivers it, and it must neither fail on the closed window nor bring it back.
  Window<AnnouncementWindowPre>()->exit->onClick();
  Engine::Loop().RunFrame();
  EXPECT_FALSE(Window<AnnouncementWindowPre>());
}

TEST_F(Launcher, EndsTheProgramWhereThereIsNoWayOn) {
  std::string opened;
  // Records the address in place of opening a browser. The click must do both: open the download
  // page and then end the program.
  Engine::TheDevice().browser = [&](const std::string& address) { opened = address; };
  context.localGameVersion = "0.9";
  context.Panel<LancherUpdatePanel>()->Show();
  EXPECT_EQ(TextOf(Window<UpdateNoticeWindowPre>()->versionNumber_txt), "当前版本为 V0.9");
  Window<UpdateNoticeWindowPre>()->updateNow_btn->onClick();
  EXPECT_EQ(opened, TheSettings().downloadPage);
  EXPECT_TRUE(Engine::Loop().IsQuitting());
}

// Stands on Client alone, as settings need none of the launcher's screens.
TEST_F(Client, HasSettingsThatNameTheirMistakes) {
  Settings& settings = TheSettings();
  // Covers what the reader skips or trims: a remark, spaces around a line, an empty line. The
  // gateway is one entry that is split at its colon into address and port.
  Replace("changes.txt", "# remark\n gateway: 10.0.0.1:77 \n\nquality: Low\n");
  settings.Read(content / "changes.txt");
  // Read fills the settings; Apply is what carries the gateway on to the server configuration that
  // is checked below.
  settings.Apply();
  EXPECT_EQ(settings.quality, Settings::Quality::Low);
  EXPECT_EQ(HotFix_Project::TheServerConfig().gatewayIp, "10.0.0.1");
  EXPECT_EQ(HotFix_Project::TheServerConfig().gatewayPort, 77);
  EXPECT_EQ(HotFix_Project::TheServerConfig().SERVER_PORT, 20001) << "the others stay";
  for (const char* wrong : {"\nqualty: Low", "\nquality: Best", "\nquality", "\ngateway: 10.0.0.1:99999",
                            "\nentranceHosts: one.host; 10.0.0.1:door"}) {
    Replace("changes.txt", wrong);
    try {
      settings.Read(content / "changes.txt");
      ADD_FAILURE() << wrong;
    } catch (const std::runtime_error& mistake) {
      EXPECT_NE(std::string(mistake.what()).find("changes.txt:2: "), std::string::npos) << mistake.what();
    }
  }
}

}  // namespace HotFix
