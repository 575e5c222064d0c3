// A screen of the game. Its processor makes it, opens it and closes it; the panel loads its template, shows
// its window on the panel manager's stack, and gives back what it took. A panel class says what is its own:
//
//   class MailPanel : public UIPanel<PanelID::MailPanel, WindowOf<MailParts>> {
//     void AddEvent() override {
//       OnClick(window->sendButton, &MailPanel::Send);
//       OnState({State::Player::mailModule, State::Any}, &MailPanel::ShowMails);
//       OnMessage(&MailPanel::OnMailSent);  // void OnMailSent(const GcMailSend&)
//     }
//     void UpdatePanelData() override;  // window->titleLabel->SetText(...)
//   };
//
// It listens only while it shows. src/features/alliance/AllianceLanguagePanel.cpp is the example to follow.
#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "Code/Framework/core/Processor.h"
#include "engine/base/Ref.h"
#include "model/DiffEventHandler.h"
#include "ui/lists/ItemData.h"
#include "ui/panel/BasePanelShowWindow.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/panel/UIPanelData.h"

namespace Game::Protocols::ModelsSchema {}

namespace HotFix_Project {

// The fields of the player's state by name, as State::Player::bagModule: modules have the same names.
namespace State = Game::Protocols::ModelsSchema;
using Game::Protocols::DiffType;

class BaseUIProcessor;
class BaseUISubPanel;

// What a panel wants around its window: bits of PanelPopupShowMode, each with what its handle is told.
using PanelShowModes = std::map<int32_t, std::any>;

class BaseUIPanel : public Engine::Referable {
 public:
  std::any openData;  // what the one who opens it wants to be shown
  bool isLoading = false;
  bool isVisiable = false;  // its window is switched on
  bool isOpen = false;      // also while it is loading, hidden or out of the screen

  bool IsOpen() const { return panelObject && isOpen; }
  bool IsShown() const { return IsOpen() && isVisiable; }
  const UIPanelData& PanelData() const { return *panelData; }
  Engine::Object* PanelObject() const { return panelObject; }

  // What its window works with, by which a template can be checked.
  virtual std::span<const Engine::Binding> Parts() const { return {}; }

  // False when it is open already or may not open.
  virtual bool Open();
  virtual void Close();
  // By the event that everyone else uses, so that its processor has a say.
  void HidePanel();
  // Back to the screen from which this one was opened.
  void OpenPrePanel();
  // The phone's back key, while no screen in front of this one answers it: as the return button, or else a
  // tap beside the window. False when it has neither.
  virtual bool OnBackKey();
  // This one stays when there is no such screen.
  void OpenOtherPanel(int32_t panelId, std::any data = {}, bool hideSelf = false);

  template <class Panel>
  static std::unique_ptr<Panel> New(BaseUIProcessor& processor) {
    auto panel = std::make_unique<Panel>();
    static_cast<BaseUIPanel&>(*panel).Initialize(processor, Panel::id);
    return panel;
  }
  ~BaseUIPanel() override;

 protected:
  // What a panel may add, in the order in which it is called

  virtual void OnInit() {}  // when it is made
  virtual bool IsCanOpen() { return true; }
  virtual std::shared_ptr<BasePanelShowWindow> CreatePanelShowWindow() = 0;
  virtual void InitLanguage() {}  // once for each window: texts that never change, what lists make rows of
  virtual PanelShowModes GetPanelPopupShowMode();  // what the table of panels says
  virtual void AddEvent() {}                       // begins to listen, see below
  virtual void OnPanelAnimShowBefore() {}
  virtual void InitSubPanel() {}     // opens those inside this one
  virtual void UpdatePanelData() {}  // fills in what changes, each time that it is shown
  virtual void UnlockConditionCheck() {}
  // After a lost link, when the new login has told of everything, the map included: the screen is as if it had just been
  // opened. One in which the player writes stays as it is and asks its questions again. Where he has chosen something
  // the screen says how he goes on with that:  void OnLoggedInAgain() override { ShowHeroes(); }
  virtual void OnLoggedInAgain();
  // Calls it, by itself with the map. That comes up to two seconds after the login: where the player would pay again
  // meanwhile, AddEvent says  OnMessage<ME_PlayerDataInitFinish>(&HeroDetailPanel::GoOnAfterLogin);
  void GoOnAfterLogin();
  virtual void OnPanelAnimShowAfter() {}
  virtual void OnPanelAnimHideBefore() {}
  virtual void OnPanelAnimHideAfter() { RemoveEvent(); }
  virtual void RemoveEvent() {}

  // The return button, and what lies behind the window
  virtual void OnClickReturnBtn();
  virtual void OnClickMaskAction();
  virtual void OnClickReturnBtnOrMaskAction() { OpenPrePanel(); }
  virtual void PlayClickReturnBtnSound();
  virtual void PlayClickReturnMaskSound();

  virtual void LoadUITemplate();
  virtual void LoadUITemplateDone(Engine::Object* object);  // none: there is no such template
  virtual void ReallyOpen();
  virtual void Destory();  // its template is gone

  // For AddEvent. All of it ends when the window has gone, and rests while the panel is hidden.

  // Taps. A part that the template lacks is ignored.
  template <class Part, class Panel>
  void OnClick(const Engine::Ref<Part>& part, void (Panel::*method)()) {
    Engine::Object* object = nullptr;
    if constexpr (std::is_same_v<Part, Engine::Object>) {
      object = part;
    } else if (part) {
      object = &part->object;
    }
    HearClicks(object, [panel = static_cast<Panel*>(this), method] { (panel->*method)(); });
  }
  // What a tap does in a line or two stands beside its button:  OnClick(window->shareBtn, [this] { ... });
  template <class Part>
  void OnClick(const Engine::Ref<Part>& part, std::function<void()> action) {
    if constexpr (std::is_same_v<Part, Engine::Object>) {
      HearClicks(part, std::move(action));
    } else if (part) {
      HearClicks(&part->object, std::move(action));
    }
  }
  // A tap on a row, with the row's record:  OnRow(window->rewards, &MailPanel::ShowReward)
  template <class Rows, class Panel, class Record>
  void OnRow(const Rows& rows, void (Panel::*method)(Record&, Engine::Object& row)) {
    if (!rows) return;
    auto token = rows->OnItemEventAction.Add(
        [panel = static_cast<Panel*>(this), method](auto& row, int32_t event, const std::any&) {
          auto* record = row.Data().template As<Record>();
          if (event == ItemDataConst::ITEM_EVENT_CLICK && record) (panel->*method)(*record, *row.Obj());
        });
    listening.push_back([rows, token] {
      if (rows) rows->OnItemEventAction.Remove(token);
    });
  }
  // The same for any event of a part:  OnEvent(window->list, &UIGridListComponent::OnItemEventAction, ...)
  template <class Part, class Owner, class... Arguments, class Panel>
  void OnEvent(const Engine::Ref<Part>& part, Engine::Event<Arguments...> Owner::* event,
               void (Panel::*method)(Arguments...)) {
    if (!part) return;
    Engine::Token token = (part.Get()->*event).Add({static_cast<Panel*>(this), method});
    listening.push_back([=] {
      if (part) (part.Get()->*event).Remove(token);
    });
  }
  // What counts down, or asks again and again:  Every(1, &LevyPanel::ShowTimeLeft)
  template <class Panel>
  void Every(double seconds, void (Panel::*method)()) {
    HearTime(seconds, {static_cast<Panel*>(this), method});
  }
  // What is added, changed or taken away at a place of the player's state (model/DiffEventHandler.h)
  template <class Panel>
  void OnState(Game::Protocols::Path place, void (Panel::*method)()) {
    HearState(std::move(place), {static_cast<Panel*>(this), method});
  }
  // A module event or a message of the game server, which the method's parameter names.
  template <class Panel, class T>
  void OnMessage(void (Panel::*method)(const T&)) {
    HearMessage({static_cast<Panel*>(this), method});
  }
  template <class Panel, class T>
  void OnMessage(void (Panel::*method)(const T*)) {
    HearMessage({static_cast<Panel*>(this), method});
  }
  // A reply with its request, or a refusal of such requests: void OnSent(const GcMailSend&, const
  // CgMailSend*) and void OnRefused(const BizReqError&, const CgMailSend&)
  template <class Panel, class T, class Request>
  void OnMessage(void (Panel::*method)(T, Request)) {
    HearMessage({static_cast<Panel*>(this), method});
  }
  // For a method without a parameter:  OnMessage<ME_RefreshResource>(&ResourceBarPanel::ShowResourceInfo)
  template <class T, class Panel>
  void OnMessage(void (Panel::*method)()) {
    HearMessage(::HotFix_Project::On<T>(static_cast<Panel*>(this), method));
  }

  // Asks the game server for what the screen shows; OnMessage hears the answer. False without a link.
  bool Ask(const IMessage& question);
  // All that the screen has asked, but for what the server has refused.
  void AskAgain();
  // While it shows anew after a login, until the last answer: its lists stay where the player has scrolled to.
  bool GoesOn() const { return goesOn; }
  // Sends what the player wants, for each touch. The answer calls the method while the window shows on; a refusal leaves
  // all as it is, for another try:  SendThen(CgMailSend{...}, &MailPanel::HidePanel)
  bool SendThen(const IMessage& request, std::function<void()> answered);
  template <class Panel>
  bool SendThen(const IMessage& request, void (Panel::*method)()) {
    return SendThen(request, [panel = static_cast<Panel*>(this), method] { (panel->*method)(); });
  }

  void SetVisiable(bool visiable);
  // What it was opened with: a T, or a pointer to one. None if it was something else.
  template <class T>
  const T* OpenData() const {
    if (auto* row = std::any_cast<const T*>(&openData)) return *row;
    if (auto* thing = std::any_cast<T*>(&openData)) return *thing;
    if (auto* record = std::any_cast<std::shared_ptr<T>>(&openData)) return record->get();
    return std::any_cast<T>(&openData);
  }
  void LogNothingToShow(const std::type_info& subject) const;

  BaseUIProcessor* processor = nullptr;
  UIPanelData* panelData = nullptr;
  Engine::Ref<Engine::Object> panelObject;  // its copy of the template
  std::shared_ptr<BasePanelShowWindow> panelShowContext;

 private:
  friend class BaseUISubPanel;
  void Initialize(BaseUIProcessor& owner, int32_t panelId);
  bool HasRightWindow() const;
  void MakeWindow();
  void DisposeWindow();
  void ShowPanelPopup();
  void ShowAgain();
  void OnWindowShown();
  void OnWindowHiding();
  void OnWindowHidden();
  void RemoveWindow();
  void PanelRemove();
  void GrowAgain();
  void SwitchMap(bool isShown);
  void HearReturnBtn(Engine::Object&) { OnClickReturnBtn(); }
  void HearClicks(Engine::Object* object, std::function<void()> action);
  void HearState(Game::Protocols::Path place, Engine::Callback<> action);
  void HearMessage(Listener listener);
  void HearTime(double seconds, Engine::Callback<> action);
  // What is heard in a round that began before the panel went comes to nothing.
  template <class Call>
  auto WhileListening(Call call) const;
  Game::Net::Answered WhenAnswered(std::function<void()> action) const;
  void GoOn(bool isNow);
  void BeginListening();
  void EndListening();
  void StopListening();

  std::vector<std::function<void()>> listening;  // each ends one
  std::shared_ptr<bool> isListening = std::make_shared<bool>(false);
  std::vector<IMessage> asked;  // questions of this showing
  int32_t awaited = 0;          // answers to them
  bool hasArrived = false;
  bool goesOn = false;
  SteadyTimer arrival;  // of a window that was only hidden
  std::vector<Engine::Ref<BaseUIPanel>> _subPanelList;
};

// A panel inside another one's template, whose panel opens it in InitSubPanel. It has no place of its own on
// the stack or in the history.
class BaseUISubPanel : public BaseUIPanel {
 public:
  bool OnBackKey() override { return false; }
  bool Open() override;
  void Close() override;

 protected:
  void LoadUITemplate() override;
  void ReallyOpen() override;
};

// Its row in the table of panels, and its window.
template <int32_t panelId, class Window, class Base = BaseUIPanel>
class UIPanel : public Base {
 public:
  static constexpr int32_t id = panelId;

  std::span<const Engine::Binding> Parts() const override {
    if constexpr (requires { Window::bindings; }) return Window::bindings;
    return {};
  }

 protected:
  std::shared_ptr<Window> window;  // from CreatePanelShowWindow on

  std::shared_ptr<BasePanelShowWindow> CreatePanelShowWindow() override {
    window = std::make_shared<Window>();
    window->InitShow(this->panelObject);
    return window;
  }
};
// A screen about something: it is shown as a row shows its record, and closes when there is nothing to show.
template <int32_t panelId, class Window, class Subject>
class UIPanelOf : public UIPanel<panelId, Window> {
 protected:
  virtual void Show(const Subject& subject) = 0;

 private:
  void UpdatePanelData() final {
    if (const Subject* subject = this->template OpenData<Subject>()) {
      Show(*subject);
    } else {
      this->LogNothingToShow(typeid(Subject));
      this->HidePanel();
    }
  }
};
template <int32_t panelId, class Window>
using UISubPanel = UIPanel<panelId, Window, BaseUISubPanel>;

}  // namespace HotFix_Project
