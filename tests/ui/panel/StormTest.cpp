/*
 * Puts a crowd of panels through thousands of random openings, closings, taps, dialogs and lost
 * templates, and checks that nothing stays behind. The fixture prepares two templates that fail at
 * times, registers the panels and opens the notice panel. The test counts the rects below the UI
 * root after one calm round, lets DoSomething run 10000 times and counts again after CloseAll.
 * Both counts must be equal, which holds only if each starts from the same cleared state.
 */
#include <random>

#include "Code/Framework/resources/PoolManager.h"
#include "PanelScreen.h"
#include "engine/input/Gestures.h"
#include "engine/scene/Timer.h"
#include "features/alliance/PanelID.h"
#include "features/bag/CostConfirmPanel.h"
#include "features/heroes/PanelID.h"
#include "features/login/PanelID.h"
#include "features/mail/PanelID.h"
#include "features/officials/PanelID.h"
#include "features/world/PanelID.h"
#include "tests/ui/panel/BareTemplate.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/dialogs/WaitingPanel.h"
#include "ui/effects/ObjectPoolManager.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelPopupHandles.h"
#include "ui/panel/UICommonBgComponent.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

// Panels of every sort: they hide, move away or are unloaded, load at once or later, and share templates.
template <int32_t... ids>
struct Crowd {
  using Processor = UIProcessor<StoryPanel<ids>...>;
  // The same numbers as in the processor's types, so that a panel can be picked at random here and
  // visited by its type below.
  static constexpr int32_t all[] = {ids...};
  // Calls visit once for each panel in the order of the list. Each has a type of its own, so visit
  // has to be generic.
  template <class Visit>
  static void ForAll(Processor& screens, Visit visit) {
    (visit(screens.template Get<StoryPanel<ids>>()), ...);
  }
};
using Everyone =
    Crowd<PanelID::MainUIPanel, PanelID::LoginPanel, PanelID::OfficialInfoPanel, PanelID::MailCategaryPanel,
          PanelID::HeroSkillPop, PanelID::OfficialListPanel, PanelID::ResourceBarPanel,
          PanelID::AllianceSalePanel, PanelID::AllianceNoticeExitPanel, PanelID::AllianceAllAddPanel,
          PanelID::AlliancePlayLeaguePanel, PanelID::EventInfoPanel, PanelID::MapNodeInfoPanel,
          PanelID::TechPanel>;

class Storm : public PanelScreen {
 protected:
  Storm() {
    Object& eye = Object::Create("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    // Some templates can't be had at once, as those of these two.
    for (const char* path : {"Late/Official", "Late/Tech"}) {
      std::string full = std::string(PanelConst::PANEL_RES_PATH) + path;
      // The first request fails for certain, later ones one time in three. The flag lives in the
      // lambda itself, hence mutable.
      Resources::Provide("template", full, [=, this, isFirst = true]() mutable -> Asset& {
        if (std::exchange(isFirst, false) || Chance(3)) throw std::runtime_error("a bad day");
        return MakeBareTemplate(path, WindowOf<PlainParts>::bindings);
      });
    }
    screens = &Add<Everyone::Processor>();
    Everyone::ForAll(*screens, [](auto&) {});  // from now on their rows of the table count
    // Written only after the visit above, when the rows count. The two paths lead to the templates
    // that may fail.
    UIPanelData::GetCacheModelData(PanelID::OfficialInfoPanel).panelPath = "Late/Official.prefab";
    UIPanelData::GetCacheModelData(PanelID::TechPanel).panelPath = "Late/Tech.prefab";
    AddModules<NoticeModule>();
    AddModules<AlertModule>();
    AddModules<ConfirmModule>();
    AddModules<WaitingModule>();
    TheNoticeData().ShowNotice = true;
    // CloseAll doesn't name this panel, so it is opened here, ahead of the first count.
    PanelUtils::OpenPanel(PanelID::NoticePanel);
    Frame(4);
  }

  // From 0 to count - 1; count must be at least 1, or the distribution has no valid range.
  int32_t Upto(int32_t count) { return std::uniform_int_distribution(0, count - 1)(random); }
  bool Chance(int32_t oneIn) { return Upto(oneIn) == 0; }

  // Every mode is drawn by itself, so any mix can come up, also none at all.
  PanelShowModes SomeModes() {
    PanelShowModes modes;
    if (Chance(2)) modes[PanelPopupShowMode::ANIMATED] = {};
    if (Chance(2)) modes[PanelPopupShowMode::ADD_BLACK_MASK] = {};
    if (Chance(4)) modes[PanelPopupShowMode::ADD_MASK] = Chance(2);
    if (Chance(4)) modes[PanelPopupShowMode::ADD_COMMON_BG] = CommonBgInfo{.HaveEffect = false};
    if (Chance(4)) modes[PanelPopupShowMode::HIDE_CAMERA] = {};
    if (Chance(6)) modes[PanelPopupShowMode::AUTO_HIDE] = 0.3f;
    return modes;
  }

  void DoSomething() {
    int32_t id = Everyone::all[Upto(std::ssize(Everyone::all))];
    // Of twenty equal lots, five open a panel (15 to 19) and five close one (0 to 4), so neither
    // gets the upper hand. Two are taps.
    switch (Upto(20)) {
      default:
        return PanelUtils::OpenPanel(id);
      case 0:
      case 1:
      case 2:
      case 3:
      case 4:
        return PanelUtils::ClosePanel(id);
      case 5:
      case 6:
        // Zero is the middle of the screen: x runs from -960 to 959, y from -540 to 539.
        return Tap({Upto(1920) - 960, Upto(1080) - 540});
      case 7:
        // Reaches panels that are open too, so one may close under other modes than it opened
        // with.
        Everyone::ForAll(*screens, [&](auto& panel) { panel.modes = SomeModes(); });
        return;
      case 8:
        return ShowDialog<ME_AlertPopup>({});
      case 9:
        return ShowDialog<ME_ConfirmPopup>({});
      case 10:
        return ShowDialog<ME_WaitingPopup>({0.1f, Chance(2) ? 0.5f : 0, true});
      case 11:
        return PanelUtils::ClosePanel(PanelID::WaitingPanel);
      case 12:
        return NoticeUtils::ShowSimpleNotice("Again");
      case 13:
        PanelManager::Instance().CloseTopPanelPopup();
        return;
      case 14:
        // One step in 200 clears all windows, about 50 in the whole storm. Templates are forgotten
        // in one step out of 40.
        if (Chance(10)) PanelUtils::RemoveAllPopupPanel(true);
        if (Chance(10)) CancelAllTimers();  // as a scene switch does
        if (Chance(2)) ForgetTemplates();
        return;
    }
  }

  // They are made anew, and may fail again.
  static void ForgetTemplates() {
    for (const char* path : {"Mail/MailMainPanel", "Event/NoteEventInfoWindow", "MainUI/ResourceBar"}) {
      LogCapture quiet;
      // Unload takes the asset and not its path, so it is fetched first.
      Resources::Unload(Resources::LoadAny(std::string(PanelConst::PANEL_RES_PATH) + path));
    }
  }

  void CloseAll() {
    for (int32_t id : Everyone::all) PanelUtils::ClosePanel(id);
    for (int32_t id : {PanelID::AlertPanel, PanelID::ConfirmPanel, PanelID::WaitingPanel})
      PanelUtils::ClosePanel(id);
    // Time for animations, timers and late loads to end before the caches are emptied, as what is
    // still in use isn't free to go.
    Pass(5);
    ::Frame::Entrance::poolManager->UnloadAllFree();
    ObjectCache<ObjectCacheInfo>::Clear(true);
    UITextImageScaleComponent::ClearAllCacheObject();
    Frame(2);
    Story();
  }

  // A fixed seed, so that a failure comes again at the same step when the test is repeated with
  // the same library.
  std::mt19937 random{20};
  Everyone::Processor* screens = nullptr;
};

TEST_F(Storm, LeavesNothingBehind) {
  LogCapture log;
  auto openAll = [&] {
    Everyone::ForAll(*screens, [&](auto& panel) {
      panel.modes = {};
      // A template may fail one time in three, so a single try won't do; fifty failures in a row
      // are all but impossible.
      for (int tries = 0; tries < 50 && !panel.IsOpen(); tries++) {
        PanelUtils::OpenPanel(panel.id);
        Frame(4);
      }
      // A panel that was open already has skipped the loop and gets its call here.
      PanelUtils::OpenPanel(panel.id);
      Frame(4);
      EXPECT_TRUE(panel.PanelObject() && panel.PanelObject()->IsActiveInScene()) << panel.id;
    });
  };
  // When each panel has been open once, with nothing around it, and all are closed.
  auto countThings = [&] {
    // Clears what is left of earlier steps, so both counts start alike.
    PanelManager::Instance().RemoveAllPanelPopup(false);
    openAll();
    EXPECT_TRUE(UIManager::GetInst()->MainCamera()->IsEnabled());
    CloseAll();
    return Object::FindInScene("UIRoot")->GetAllBelow<UIRect>(true).size();
  };
  // Opened ahead of the first count, so that whatever these dialogs keep when closed is part of it
  // and doesn't look like a leak later.
  for (int32_t id : {PanelID::AlertPanel, PanelID::ConfirmPanel}) PanelUtils::OpenPanel(id);
  Frame(10);
  size_t before = countThings();

  for (int32_t i = 0; i < 10000; i++) {
    DoSomething();
    // Two steps in three pass no frame, so the next one meets loads and animations that have
    // barely begun.
    if (Chance(3)) Frame(1 + Upto(5));
    Story();
    Everyone::ForAll(*screens, [&](auto& panel) {
      // 2 would mean that a panel signed up twice, -1 that it signed off twice.
      ASSERT_TRUE(panel.listening == 0 || panel.listening == 1) << panel.id << " after " << i;
    });
    // ASSERT_TRUE leaves only the lambda, so the loop has to be ended by hand.
    if (HasFailure()) return;
  }

  CloseAll();
  // The closed main screen is parked near x 8000 in the root's own coordinates; a mask anywhere
  // nearer would still catch taps.
  for (PopupMask* mask : TheWorld().FindComponents<PopupMask>())
    EXPECT_GT(UIManager::GetInst()->uiRoot->object.PointToLocal(mask->object.Position()).x, 7000)
        << "only the main screen's, which is out of the way";
  EXPECT_FALSE(TheWorld().FindComponent<UICommonBgComponent>(true));
  EXPECT_TRUE(Gestures().IsEnabled());
  EXPECT_EQ(countThings(), before);
  // Shows that loads did fail on the way, without which the test would say nothing about them.
  EXPECT_TRUE(log.Contains("a bad day"));
  // Three kinds of error are expected here; any other one fails the test with its own text.
  for (const LogCapture::Line& line : log.lines)
    if (line.kind == LogKind::Error && line.text.find("a bad day") == line.text.npos &&
        line.text.find("当前加载的资源不存在") == line.text.npos &&
        line.text.find("  init ") == line.text.npos)
      ADD_FAILURE() << line.text;
}

}  // namespace HotFix_Project
