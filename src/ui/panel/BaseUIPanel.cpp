/*
 * Runs a panel from opening to unloading: it gets a template copy, builds a window on it, hands
 * that to PanelManager and listens to the game for it. Open leads through LoadUITemplate and
 * LoadUITemplateDone to ReallyOpen; Close hides the window, moves it off the screen or takes it
 * away, depending on removeActionType. isOpen says that the panel is wanted, isVisiable that it is
 * on view, so a hidden panel is still open. Listeners share one flag per showing, isListening, and
 * a list of endings that EndListening runs. BaseUISubPanel borrows a part of its parent's object
 * and bypasses the popup handling.
 */
#include "ui/panel/BaseUIPanel.h"

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/base/TypeName.h"
#include "engine/input/Picker.h"
#include "engine/kit/InputField.h"
#include "schema/RecordJson.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/map.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/effects/ObjectPoolManager.h"
#include "ui/lists/UIAbtractListComponent.h"
#include "ui/panel/PanelAnimations.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using Engine::LogWarning, Engine::Object, Engine::Ref, Engine::ToText;
using enum PanelRemoveActionTypeEnum;

// Must come before any other call, since the rest reads panelData unchecked. OnInit runs last and
// may use both pointers.
void BaseUIPanel::Initialize(BaseUIProcessor& owner, int32_t panelId) {
  processor = &owner;
  panelData = &UIPanelData::Register(panelId);
  OnInit();
}

BaseUIPanel::~BaseUIPanel() {
  if (PanelManager::Exists()) PanelManager::Instance().RemoveShowPanel(*this);
  EndListening();
  if (panelShowContext) DisposeWindow();
}

// Opening

bool BaseUIPanel::Open() {
  PanelManager& manager = PanelManager::Instance();
  // Whoever destroyed its object has closed it.
  if (!isLoading && panelObject.IsLost()) isOpen = isVisiable = false;
  // Still open means that Close only hid the window or moved it away, or that others took it. A
  // panel that is loading falls through to the refusal below, as isOpen is already set.
  if (isOpen && !isLoading) {
    if (!panelShowContext || !manager.HasPanelPopup(*panelShowContext, false)) {
      // Others have taken the window away: its time was over, or the map jumped to a place.
      ReallyOpen();
      return true;
    }
    // Close left this window listening when it moved it off the screen, so it is only moved back,
    // without BeginListening.
    if (!isVisiable && panelData->removeActionType == OutScreen) {
      PanelUtils::PanelPosEnterScreen(panelShowContext.get());
      manager.SetPanelPopupAway(*panelShowContext, false);
      isVisiable = true;
      return true;
    }
    if (!isVisiable && panelData->removeActionType == JustHide) {
      ShowAgain();
      return true;
    }
  }
  if (isOpen || isVisiable || !IsCanOpen()) {
    LogWarning("当前已经打开，或者处于不可打开状态 " + ToText(panelData->panelID));
    return false;
  }
  isOpen = true;
  // Joins the shown panels before its template is there; LoadUITemplateDone takes it out again if
  // the load fails or is no longer wanted.
  manager.AddShowPanel(*this);
  if (isLoading) {
    LogWarning("目前已经在加载中了.");  // it was closed on the way, and shall open after all
  } else {
    LoadUITemplate();
  }
  return true;
}

void BaseUIPanel::LoadUITemplate() {
  isLoading = true;
  // A copy kept from before is used again without asking the manager.
  if (panelObject) return LoadUITemplateDone(panelObject);
  PanelManager& manager = PanelManager::Instance();
  int32_t id = panelData->panelID;
  if (panelData->loadType == PanelLoadTypeEnum::LoadAsync) {
    // The load may outlast the panel, so the callback holds a Ref and checks it instead of
    // trusting a bare this.
    manager.LoadTemplateAsync(id, [panel = Ref(this)](int32_t, Object* object) {
      if (panel) panel->LoadUITemplateDone(object);
    });
    return;
  }
  Object* object = manager.LoadTemplateSync(id);
  // Told even of a null object, so that isLoading and isOpen are reset before the exception
  // leaves.
  LoadUITemplateDone(object);
  if (!object) throw std::runtime_error("同步加载模式中并未找到合适的加载资源" + ToText(id));
}

void BaseUIPanel::LoadUITemplateDone(Object* object) {
  PanelManager& manager = PanelManager::Instance();
  isLoading = false;
  // Asked again because an asynchronous load leaves time for Close, or for a change in what
  // IsCanOpen says.
  if (object && isOpen && IsCanOpen()) {
    // Of panels that share a load each needs a copy of its own.
    bool isTaken = object != panelObject && manager.IsUsed(*object);
    panelObject = isTaken ? manager.LoadTemplateSync(panelData->panelID) : object;
    return ReallyOpen();
  }
  isOpen = false;
  manager.RemoveShowPanel(*this);
  if (!object) return;
  LogWarning("加载完毕后 发现之前需要打开的面板现在已经关闭了，或者当前不能打开Panel");
  // Goes back only if no other panel uses this copy; otherwise it would be pulled from under that
  // one.
  if (!manager.IsUsed(*object)) manager.UnLoadTemplate(panelData->panelID, object);
}

void BaseUIPanel::ReallyOpen() {
  PanelManager::Instance().AddShowPanel(*this);
  // Read before SetVisiable changes it: sub panels are set up only when the panel comes into view,
  // not when a visible one gets its window back.
  bool isComing = !isVisiable;
  SetVisiable(true);
  if (!HasRightWindow()) MakeWindow();
  ShowPanelPopup();
  if (isComing) InitSubPanel();
  UpdatePanelData();
  UnlockConditionCheck();
  if (isVisiable) SwitchMap(false);  // one that has nothing to show may have closed itself
}

void BaseUIPanel::LogNothingToShow(const std::type_info& subject) const {
  Engine::LogError("Panel " + ToText(panelData->panelID) + " shows " + Engine::NameOf(subject) +
                   ", and was opened with " + Engine::NameOf(openData.type()));
}

void BaseUIPanel::SetVisiable(bool visiable) {
  // Without an object nothing changes, not even the flag, so isVisiable can't become true for a
  // panel that has nothing to show.
  if (visiable == isVisiable || !panelObject) return;
  isVisiable = visiable;
  panelObject->SetActive(visiable);
}

// For its own code a window that was only hidden comes back as any other.
void BaseUIPanel::ShowAgain() {
  PanelManager& manager = PanelManager::Instance();
  manager.AddShowPanel(*this);
  manager.BringToFront(*panelShowContext);
  SetVisiable(true);
  manager.SetPanelPopupAway(*panelShowContext, false);
  BeginListening();
  // The window is still with the manager and isn't added anew, so the panel gives itself the
  // notice that otherwise comes through showPanelBeforeAction.
  OnPanelAnimShowBefore();
  GrowAgain();
  UpdatePanelData();
  if (isVisiable) SwitchMap(false);  // one that has nothing to show may have closed itself
}

// As it did when it came first; but by now the window carries its mask, which must not shrink.
void BaseUIPanel::GrowAgain() {
  Engine::Widget* whole = panelShowContext->UIRootWidget();
  bool isAnimated = whole && GetPanelPopupShowMode().contains(PanelPopupShowMode::ANIMATED);
  using Const = PanelAnimationConst;
  // OnWindowShown comes by this timer, not from the scaling below; a panel that isn't animated
  // gets it with a delay of 0.
  arrival.Call(isAnimated ? Const::DEFAULT_ANIM_TIME : 0, [this] { OnWindowShown(); });
  if (!isAnimated) return;
  whole->object.SetLocalScale(Const::DEFAULT_ANIM_ZOOM_EXPAND_SHOW_ORIGINAL_SCALE);
  Engine::ScaleTweener::Begin(whole->object, Const::DEFAULT_ANIM_TIME, Engine::Vector3(1)).method =
      Engine::Tweener::Method::EaseInOut;
}

void BaseUIPanel::SwitchMap(bool isShown) {
  // A panel that uses the main camera leaves it alone; for others the camera goes off while they
  // show and on when they leave.
  if (!panelData->isUseMainCamera) UIManager::ShowMainCameraActive(isShown);
}

// The window

// Panels with one template take turns with its copies, so this one's may have had another window since.
bool BaseUIPanel::HasRightWindow() const {
  const BasePanelShowWindow* window = panelShowContext.get();
  // InitShow writes the window's number into shownBy. If window 7 set up this copy and window 8
  // did so later, 7 reads 8 here and has to be made anew. A copy without a list can't be told
  // apart this way and passes.
  return window && window->go == panelObject &&
         (!window->uiObject || window->uiObject->shownBy == window->PanelShowId);
}

void BaseUIPanel::MakeWindow() {
  if (panelShowContext) DisposeWindow();
  auto made = CreatePanelShowWindow();
  InitLanguage();
  panelShowContext = std::move(made);  // one that fails halfway is made anew next time
  BasePanelShowWindow& window = *panelShowContext;
  if (window.returnBtn)
    Engine::TouchEvents::Of(*window.returnBtn).Click.Set({this, &BaseUIPanel::HearReturnBtn});
  // These handlers point at the panel itself, so DisposeWindow must clear them before the panel
  // goes.
  window.OnClickMask.Set({this, &BaseUIPanel::OnClickMaskAction});
  window.showPanelBeforeAction = {this, &BaseUIPanel::OnPanelAnimShowBefore};
  window.showPanelAfterAction = {this, &BaseUIPanel::OnWindowShown};
  window.hidePanelBeforeAction = {this, &BaseUIPanel::OnWindowHiding};
  window.hidePanelAfterAction = {this, &BaseUIPanel::OnWindowHidden};
}

void BaseUIPanel::DisposeWindow() {
  BasePanelShowWindow& window = *panelShowContext;
  // Another window may have set up this copy since, and then the click handler on the button is
  // that window's and must stay.
  if (window.returnBtn && window.uiObject && window.uiObject->shownBy == window.PanelShowId)
    Engine::TouchEvents::Of(*window.returnBtn).Click.Clear();
  // Cleared before RemovePanelPopup, so that the removal can't call back into a panel that is
  // being taken apart.
  window.OnClickMask.Clear();
  window.showPanelBeforeAction = window.showPanelAfterAction = nullptr;
  window.hidePanelBeforeAction = window.hidePanelAfterAction = nullptr;
  // One whose object was destroyed still has its background.
  if (PanelManager::Exists()) PanelManager::Instance().RemovePanelPopup(window);
  window.Dispose();
  panelShowContext = nullptr;
}

PanelShowModes BaseUIPanel::GetPanelPopupShowMode() {
  PanelShowModes modes;
  // Splits the flags into one entry for each set bit: bits & -bits is the lowest one, and bits &=
  // bits - 1 drops it. For 6 this gives the keys 2 and 4, each with an empty parameter.
  for (auto bits = static_cast<uint32_t>(panelData->showMode); bits; bits &= bits - 1)
    modes[static_cast<int32_t>(bits & -bits)] = {};
  return modes;
}

void BaseUIPanel::ShowPanelPopup() {
  PanelManager& manager = PanelManager::Instance();
  if (manager.HasPanelPopup(*panelShowContext, false)) return;
  // One that comes back halfway was never told that it had gone.
  if (manager.ForceRemoveHidingPanelPopup(*panelShowContext, false)) StopListening();
  PanelShowModes modes = GetPanelPopupShowMode();
  int32_t showMode = 0;
  // Joins the keys again, so that the number and the map handed to the manager agree.
  for (const auto& [bit, parameter] : modes) showMode |= bit;
  bool isAbove = panelData->uiLayerType == PanelUILayerType::PANEL_UI_LAYER_GUIDE ||
                 panelData->uiLayerType == PanelUILayerType::PANEL_UI_3D_LAYER;
  // A panel with any show mode moves to the popup layer, unless it belongs to the guide or 3D
  // layer. This is written to panelData and so holds for later openings too.
  if (showMode && !isAbove) panelData->uiLayerType = PanelUILayerType::PANEL_UI_LAYER_POPUP;
  // Before the window is added, because the notices of its arrival count only while isListening is
  // true and hasArrived is false.
  BeginListening();
  manager.AddPanelPopup(panelShowContext, showMode, panelData->uiLayerType, PanelPopupShowQueueEnum::None,
                        std::move(modes));
}

// A hidden panel has been told all this: others may take its window away later.

void BaseUIPanel::OnWindowShown() {
  // Both the manager's notice and the timer of GrowAgain end here; the exchange lets only the
  // first one of each showing through.
  if (*isListening && !std::exchange(hasArrived, true)) OnPanelAnimShowAfter();
}
void BaseUIPanel::OnWindowHiding() {
  if (*isListening) OnPanelAnimHideBefore();
}
void BaseUIPanel::OnWindowHidden() {
  isVisiable = false;
  SwitchMap(true);
  // Read before EndListening clears the flag, else OnPanelAnimHideAfter would never be called. A
  // JustHide panel passes here on Close, and a later removal of its window finds the flag false
  // and tells nothing twice.
  bool wasShown = *isListening;
  EndListening();
  if (wasShown) OnPanelAnimHideAfter();
}

void BaseUIPanel::HearClicks(Object* object, std::function<void()> action) {
  if (!object) return;
  // Held as a Ref because the object may be destroyed before listening ends; the removal is then
  // skipped.
  Ref touches = &Engine::TouchEvents::Of(*object);
  Engine::Token token = touches->Click.Add([action = std::move(action)](Object&) { action(); });
  listening.push_back([=] {
    if (touches) touches->Click.Remove(token);
  });
}

// A login after a lost link switches the scene below the open panels, and that cancels all timers.
void BaseUIPanel::HearTime(double seconds, Engine::Callback<> action) {
  using ::Frame::Tools::Tick;
  // By the clock, so that no second of a countdown is left out.
  auto look = [=, due = std::make_shared<double>(Engine::Time().now + seconds)] {
    constexpr double rounding = 1e-6;  // sums of frame times miss the round figure by a little
    const double now = Engine::Time().now;
    // Calls at most once per look. With seconds 1, due 10 and now 13.5, due becomes 13.5, so a
    // look at 13.6 calls again and moves due to 14.5: a long gap is made up by one extra call, not
    // by three.
    if (now + rounding < *due) return;
    *due = std::max(*due + seconds, now);
    action();
  };
  listening.push_back([id = Tick::AddCallback(look, 0, 0, false)] { Tick::RemoveCallback(id); });
}

template <class Call>
auto BaseUIPanel::WhileListening(Call call) const {
  // Copies the shared flag, not the panel. EndListening sets that flag to false and BeginListening
  // makes a new one, so an answer meant for an earlier showing stays unheard even if the panel is
  // open again.
  return [is = isListening, object = panelObject, call = std::move(call)](const auto& heard) {
    if (*is && object) call(heard);
  };
}

// Calls the action for changes at the place and for a parent that newly appears. For a path of
// three parts it registers three listeners on the full path and two on each of the two shorter
// ones, seven in all.
void BaseUIPanel::HearState(Game::Protocols::Path place, Engine::Callback<> action) {
  using namespace Game::Protocols;
  auto hear = [&](const HandleFunc& handler, DiffType change) {
    DiffEventHandler::RegisterEventListener(handler, change, place);
    // Copies place as it is now. The loop below shortens it, and each listener has to be removed
    // under the path it was registered with.
    listening.push_back([=] { DiffEventHandler::UnregisterEventListener(handler, change, place); });
  };
  const HandleFunc any = WhileListening([action](const auto&) { action(); });
  for (DiffType change : {DiffType::Add, DiffType::Update, DiffType::Del}) hear(any, change);
  // What comes new brings all that is below it, and is told of alone.
  const HandleFunc whole = WhileListening([action](const EventParam& news) {
    if (news.OldValue.IsNone()) action();
  });
  for (place.pop_back(); !place.empty(); place.pop_back())
    for (DiffType change : {DiffType::Add, DiffType::Update}) hear(whole, change);
}

void BaseUIPanel::HearMessage(Listener listener) {
  // A key other than 0 names a module event; with 0 the listener waits for a network message by
  // its id.
  if (int32_t key = listener.key) {
    Engine::Token token = Frame::ModuleEventManager::AddEvent(
        key, WhileListening(std::move(listener.onEvent)), Engine::NameOf(typeid(*this)));
    listening.push_back([=] { Frame::ModuleEventManager::RemoveEvent(key, token); });
    return;
  }
  Game::Net::MsgHandlerCallback handler = WhileListening(std::move(listener.onMessage));
  NetManager::Instance().RegisterMsgHandler(listener.messageId, handler);
  listening.push_back([id = listener.messageId, handler] {
    // The panel may outlive the network manager at shutdown, so the ending must not bring a new
    // one to life or call a dead one.
    if (NetManager::Exists()) NetManager::Instance().UnRegisterMsgHandler(id, handler);
  });
}

Game::Net::Answered BaseUIPanel::WhenAnswered(std::function<void()> action) const {
  return WhileListening([action = std::move(action)](const Game::Net::Msg::BizMsg& answer) {
    // A refusal is dropped silently here, so the action may count on the request having been
    // accepted.
    if (!answer.IsRefusal()) action();
  });
}
bool BaseUIPanel::SendThen(const IMessage& request, std::function<void()> answered) {
  return NetManager::Instance().SendOrTell(request, WhenAnswered(std::move(answered)));
}

// Of one kind the newest counts: another page, or other words that are looked for.
bool BaseUIPanel::Ask(const IMessage& question) {
  std::erase_if(asked, [&](const IMessage& one) { return one.Description() == question.Description(); });
  asked.push_back(question);
  // The question stays in asked after a good answer, ready for AskAgain. A refusal with a reason
  // takes it out, since asking the same again after a login would be pointless.
  const bool isSent = NetManager::Instance().SendQuestion(
      question, WhileListening([this, question](const Game::Net::Msg::BizMsg& answer) {
        const auto refusal = answer.Body.As<Game::Protocols::BizReqError>();
        if (refusal && !refusal->desc.empty())  // a link that ends gives no reason
          std::erase_if(asked, [&](const IMessage& one) { return Schema::Equal(one, question); });
        if (--awaited <= 0 && goesOn) GoOn(false);
      }));
  // Counts only what was sent, because GoOnAfterLogin reads 0 as "no answer will come" and then
  // ends the keeping of places itself.
  awaited += isSent;
  return isSent;
}
void BaseUIPanel::AskAgain() {
  // Takes the list away first, as Ask erases from it and adds to it during the loop.
  for (const IMessage& question : std::exchange(asked, {})) Ask(question);
}

void BaseUIPanel::GoOnAfterLogin() {
  if (!IsShown()) return;
  awaited = 0;
  // Lists keep their place from here until the last awaited answer has arrived, or until listening
  // ends.
  GoOn(true);
  OnLoggedInAgain();
  if (awaited == 0) GoOn(false);
}
void BaseUIPanel::OnLoggedInAgain() {
  // With an input field below it the panel only repeats its questions; otherwise it is filled anew
  // through UpdatePanelData.
  panelObject->GetBelow<Engine::InputField>() ? AskAgain() : UpdatePanelData();
}
void BaseUIPanel::GoOn(bool isNow) {
  goesOn = isNow;
  if (!panelObject) return;  // it had nothing to show, and has closed itself
  for (auto* list : panelObject->GetAllBelow<UIAbtractListComponent>(true)) list->keepsPlace = isNow;
}

void BaseUIPanel::BeginListening() {
  // Drops the earlier registrations first, so that a second call doesn't make everything heard
  // twice.
  EndListening();
  isListening = std::make_shared<bool>(true);
  hasArrived = false;
  asked.clear();
  awaited = 0;
  OnMessage<Game::Protocols::GcEyeshotInited>(&BaseUIPanel::GoOnAfterLogin);
  // Comes last, so that what a panel registers here gets the new flag and isn't wiped by the
  // resets above.
  AddEvent();
}
void BaseUIPanel::EndListening() {
  *isListening = false;
  if (goesOn) GoOn(false);  // its answers won't be heard
  // The list is emptied before its endings run, so an ending that leads back here finds nothing to
  // repeat.
  for (const auto& end : std::exchange(listening, {})) end();
}
// For a window that comes back before its hiding was finished: RemoveEvent is called as well,
// which EndListening alone doesn't do.
void BaseUIPanel::StopListening() {
  EndListening();
  RemoveEvent();
}

// Closing

void BaseUIPanel::Close() {
  if (!isOpen) return;
  PanelManager& manager = PanelManager::Instance();
  manager.LeaveHistory(panelData->panelID);
  // There is no window to take away yet. A running load isn't stopped; LoadUITemplateDone sees
  // isOpen false and deals with the copy.
  if (isLoading || !panelShowContext) {  // it has never shown
    SetVisiable(false);
    isOpen = false;
    manager.RemoveShowPanel(*this);
    return;
  }
  if (panelData->removeActionType == OutScreen) {
    isVisiable = false;
    PanelUtils::PanelPosOutScreen(panelShowContext.get());
    manager.SetPanelPopupAway(*panelShowContext, true);
  } else if (panelData->removeActionType == JustHide) {
    if (!panelObject) LogWarning("在关闭的时候 PanelObject已经为空了!");
    if (!isVisiable) return;
    // Hiding plays no animation, so both notices are given at once. isOpen stays true, which sends
    // the next Open to ShowAgain.
    OnWindowHiding();
    SetVisiable(false);
    manager.SetPanelPopupAway(*panelShowContext, true);
    return OnWindowHidden();
  } else {
    isVisiable = isOpen = false;
    ObjectPoolManager::Instance().RecyclePanelIdAllCacheObject(panelData->panelID);
    // Loops over a copy, so that a panel which changes the list while closing can't upset the
    // loop.
    for (const Ref<BaseUIPanel>& panel : std::vector(_subPanelList))
      if (panel) panel->Close();
    manager.RemoveShowPanel(*this);
    RemoveWindow();
  }
  SwitchMap(true);
}

void BaseUIPanel::RemoveWindow() {
  PanelManager& manager = PanelManager::Instance();
  // Its time may be over already.
  manager.ForceRemoveHidingPanelPopup(*panelShowContext, true);
  auto remove = [panel = Ref(this)] {
    if (panel) panel->PanelRemove();
  };
  // The unloading waits for the manager to be done with the window; if it reports false, the
  // callback isn't relied on and the unloading happens right here.
  if (!manager.RemovePanelPopup(*panelShowContext, false, remove)) PanelRemove();
}

void BaseUIPanel::PanelRemove() {
  // Emptied before the unloading, so the callback can tell: if panelObject is set again by then,
  // the panel was reopened and must not be torn down.
  Object* object = std::exchange(panelObject, nullptr);
  PanelManager::Instance().UnLoadTemplate(panelData->panelID, object, [panel = Ref(this)] {
    if (panel && !panel->panelObject) panel->Destory();
  });
}

void BaseUIPanel::Destory() {
  if (IsOpen()) Close();
  if (panelShowContext) DisposeWindow();
  for (const Ref<BaseUIPanel>& panel : std::exchange(_subPanelList, {}))
    if (panel) panel->Close();
}

// Ways to other screens

void BaseUIPanel::HidePanel() { PanelUtils::ClosePanel(panelData->panelID); }

void BaseUIPanel::OpenOtherPanel(int32_t panelId, std::any data, bool hideSelf) {
  PanelUtils::OpenPanel(panelId, std::move(data));
  // Hides itself only if the other panel is known; an unknown id would otherwise leave neither on
  // the screen.
  if (hideSelf && BaseUIProcessor::HasPanel(panelId)) HidePanel();
}

void BaseUIPanel::OpenPrePanel() {
  PanelManager& manager = PanelManager::Instance();
  // What never joined the history covers its newest screen.
  const ME_OpenCloseUI* newest = manager.NewestInHistory();
  bool isNewest = newest && newest->panelId == panelData->panelID;
  // If this panel is the newest entry, the one before it is second from the top; if it isn't in
  // front, the top entry is already the screen to go back to.
  ME_OpenCloseUI previous = manager.GetTopOpenPanelHistory(isNewest ? 2 : 1);
  if (previous.panelId != PanelID::PanelNone && previous.panelId != panelData->panelID)
    PanelUtils::OpenPanel(previous.panelId, previous.data);
  HidePanel();
}

void BaseUIPanel::OnClickReturnBtn() {
  PlayClickReturnBtnSound();
  OnClickReturnBtnOrMaskAction();
}
void BaseUIPanel::PlayClickReturnBtnSound() { GameSounds::Answer(AudioConst::CLOSE_PANEL); }
void BaseUIPanel::PlayClickReturnMaskSound() { GameSounds::Answer(AudioConst::CLOSE_PANEL); }
void BaseUIPanel::OnClickMaskAction() {
  PlayClickReturnMaskSound();
  OnClickReturnBtnOrMaskAction();
}

bool BaseUIPanel::OnBackKey() {
  if (!panelShowContext) return false;
  if (Object* button = panelShowContext->returnBtn; button && button->IsActiveInScene()) {
    OnClickReturnBtn();
    return true;
  }
  const PanelShowModes modes = GetPanelPopupShowMode();
  for (int32_t mask : {PanelPopupShowMode::ADD_BLACK_MASK, PanelPopupShowMode::ADD_MASK,
                       PanelPopupShowMode::ADD_COMMON_BG}) {
    auto mode = modes.find(mask);
    if (mode == modes.end()) continue;
    const bool* canClick = std::any_cast<bool>(&mode->second);
    // A bool given with the mode decides whether a tap counts; without one the window's
    // MaskInteractive does. The key is used up either way, so a mask that ignores taps also keeps
    // it from what lies below.
    if (canClick ? *canClick : panelShowContext->MaskInteractive) OnClickMaskAction();
    return true;
  }
  return false;
}

// Panels inside others

bool BaseUISubPanel::Open() {
  if (isOpen || isVisiable || !IsCanOpen()) {
    ::Frame::Debug::LogWarning("当前已经打开，或者处于不可打开状态 {0}", panelData->panelID);
    return false;
  }
  isOpen = true;
  LoadUITemplate();
  // Not simply true: LoadUITemplate clears isOpen when the parent isn't shown or lacks the place.
  return isOpen;
}

void BaseUISubPanel::LoadUITemplate() {
  PanelManager& manager = PanelManager::Instance();
  int32_t parentId = panelData->parentPanelID;
  BaseUIPanel* parent = manager.GetShowPanel(parentId);
  Object* around = parent ? parent->PanelObject() : nullptr;
  Object* object = around ? around->FindChild(panelData->panelPath) : nullptr;
  if (!around) ::Frame::Debug::LogError("  Parent Panel {0} Not Show   ", parentId);
  if (around && !object)
    ::Frame::Debug::LogError("Panel {0} has no place \"{1}\" for panel {2}", parentId, panelData->panelPath,
                             panelData->panelID);
  if (!object) {
    isOpen = false;
    return;
  }
  manager.AddShowPanel(*this);
  auto& siblings = parent->_subPanelList;
  // The parent closes its sub panels through this list, so each stands in it once, however often
  // it is opened.
  if (std::ranges::find(siblings, this, &Ref<BaseUIPanel>::Get) == siblings.end()) siblings.push_back(this);
  panelObject = object;
  ReallyOpen();
}

void BaseUISubPanel::ReallyOpen() {
  isVisiable = true;
  panelObject->SetActive(true);
  // The window is kept between openings as long as the parent's part is the same object; a new
  // copy of the parent brings a new one.
  if (!panelShowContext || panelShowContext->go != panelObject) {
    panelShowContext = CreatePanelShowWindow();
    InitLanguage();
  }
  BeginListening();
  UpdatePanelData();
}

void BaseUISubPanel::Close() {
  if (isOpen) {
    isVisiable = isOpen = false;
    // Has to come before EndListening, as it tells the panel only while the flag is true.
    OnWindowHiding();
    EndListening();
    OnPanelAnimHideAfter();
    ObjectPoolManager::Instance().RecyclePanelIdAllCacheObject(panelData->panelID);
    // With OutScreen the object stays active inside its parent, although the panel counts as
    // closed.
    if (panelData->removeActionType != OutScreen) {
      if (panelObject) panelObject->SetActive(false);
      if (!panelObject) ::Frame::Debug::LogWarning("在关闭的时候 PanelObject已经为空了!");
    }
  }
  PanelManager::Instance().RemoveShowPanel(*this);
}

}  // namespace HotFix_Project
