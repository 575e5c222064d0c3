// The interface on a screen of 1920 by 1080 and a set clock, with panels that write down what happens to
// them.
#pragma once

#include <gtest/gtest.h>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "demo/ComponentTypes.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/kit/Label.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"
#include "tests/CalmFinger.h"
#include "tests/Content.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using namespace Engine;

class PanelScreen : public testing::Test {
 protected:
  // The clock is set by hand before anything can read it, and the folder is set before files of
  // the content are used. The story and the finger are static, so they would carry over from the
  // test before if they were not reset here.
  PanelScreen() {
    Time().UseManual();
    Resources::SetFolder(CONTENT);
    RegisterDemoTypes();
    ::Frame::Entrance::CreateEntrance();
    // Each line of the file names one built-in resource.
    std::vector<std::string> builtIn = Split(AsText(*ReadFile(CONTENT + "/streaming/Resconfig.txt")), "\n");
    ResourcesManager::AddOriginalResReference({builtIn.begin(), builtIn.end()});
    UIManager::Create();
    story.clear();
    finger = {};
  }
  ~PanelScreen() override { ResetGlobals(); }

  static void Frame(int32_t count = 1) {
    for (int32_t i = 0; i < count; i++) {
      // The clock moves first, so the frame already sees the new time.
      Time().Advance(0.02);
      Loop().RunFrame();
    }
  }
  // Rounds up to whole frames. The small amount taken off keeps a rounding error from adding one:
  // 0.6 seconds are 30 frames, not 31.
  static void Pass(double seconds) { Frame(static_cast<int32_t>(std::ceil(seconds / 0.02 - 1e-6))); }
  // Points from the middle of the screen, in units.
  static void Tap(Vector2 point) {
    finger.MoveTo(point, Frame);
    // Input counts from the lower left corner, so half of 1920 by 1080 is added. The frame between
    // Press and Release lets the press be seen, and two more let its effects happen.
    Input().Press(point + Vector2(960, 540));
    Frame();
    Input().Release();
    Frame(2);
  }

  static void Tap(const Object& object) {
    const Widget* widget = object.Get<Widget>();
    Vector3 place = widget ? widget->WorldCenter() : object.Position();
    Tap(Vector2(UIManager::GetInst()->uiRoot->object.PointToLocal(place)));
  }
  // Six units from the right and the lower edge, where windows of the tests leave the screen free.
  static constexpr Vector2 besideWindows{954, -534};

  // Registered as its module would do it.
  template <class P>
  P& Add() {
    // A local struct of a template is a type of its own for each P, so GetModule finds the module
    // that belongs to this processor.
    struct OneProcessor : Module {
      ProcessorList ListProcessors() override { return New<P>(); }
    };
    if (!GameFrame::Exists()) GameFrame::Create<GameFrame>();
    for (auto& module : GameFrame::New<OneProcessor>())
      GameFrame::Instance().RegisterModule(std::move(module));
    return *GameFrame::Instance().GetModule<OneProcessor>()->template GetProcessor<P>();
  }

  template <class... M>
  void AddModules() {
    // Made once and then shared, so Add and AddModules can be called in any order.
    if (!GameFrame::Exists()) GameFrame::Create<GameFrame>();
    for (auto& module : GameFrame::New<M...>()) GameFrame::Instance().RegisterModule(std::move(module));
  }

  // Returns what was written since the last call and leaves the story empty.
  static std::string Story() { return std::exchange(story, ""); }

 public:
  static inline std::string story;
  static inline CalmFinger finger;
};

struct PlainParts {
  Ref<Label> text;
};

// Writes each of its hooks into the story, with its id.
template <int32_t panelId>
class StoryPanel : public UIPanel<panelId, WindowOf<PlainParts>> {
 public:
  using Super = UIPanel<panelId, WindowOf<PlainParts>>;
  // To be set before the panel is opened; GetPanelPopupShowMode hands it on.
  PanelShowModes modes;
  // One more with AddEvent and one less with RemoveEvent: 0 means that they are in balance, and 2
  // that events were added twice.
  int32_t listening = 0;

  Vector3 Place() const { return this->panelObject->LocalPosition(); }
  int32_t Depth() const { return this->panelObject->template Get<DrawPanel>()->Depth(); }
  Object* Mask() const { return this->panelObject->FindChild("PopupBlackMaskAction"); }

 protected:
  // The id and the word stand together with a space behind them, as in "12shown " for an id of 12.
  static void Tell(const char* what) { PanelScreen::story += ToText(panelId) + what + " "; }

  std::shared_ptr<BasePanelShowWindow> CreatePanelShowWindow() override {
    Tell("window");
    return Super::CreatePanelShowWindow();
  }
  void InitLanguage() override { Tell("language"); }
  PanelShowModes GetPanelPopupShowMode() override { return modes; }
  void AddEvent() override {
    listening++;
    Tell("listens");
  }
  void OnPanelAnimShowBefore() override { Tell("coming"); }
  void InitSubPanel() override { Tell("inside"); }
  void UpdatePanelData() override { Tell("data"); }
  void UnlockConditionCheck() override { Tell("locks"); }
  void OnPanelAnimShowAfter() override { Tell("shown"); }
  void OnPanelAnimHideBefore() override { Tell("going"); }
  void OnPanelAnimHideAfter() override {
    // Written before the base class acts, so that what it sets off comes later in the story.
    // Destory keeps the same order.
    Tell("hidden");
    Super::OnPanelAnimHideAfter();
  }
  void RemoveEvent() override {
    listening--;
    Tell("deaf");
  }
  void Destory() override {
    Tell("gone");
    Super::Destory();
  }
};

}  // namespace HotFix_Project
