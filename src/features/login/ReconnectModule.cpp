#include "features/login/ReconnectModule.h"

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "net/NetManager.h"
#include "net/ServerConfig.h"
#include "net/gameserver/NetworkManager.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using ::Game::Net::NetConst;

namespace {

struct ReconnectParts {
  Ref<Widget> alertArea, waitingArea;
  Ref<Label> titleLabel, contentLabel, waitingLabel;
  Ref<UITextImageScaleComponent> okButton;
};

class ReconnectPanel : public UIPanel<PanelID::ReconnectPanel, WindowOf<ReconnectParts>> {
 public:
  static constexpr int32_t MAX_DEPTH = 100000;
  static constexpr int32_t MAX_RECONNECT_COUNT = 3;
  static constexpr float RECONNECT_INTERVAL_TIME = 3;  // seconds

  void OnNetConnectStateChange(const ME_NetConnectStateChange& event) {
    if (IsOpen()) Follow(event.connectState);
  }

 protected:
  void AddEvent() override { OnClick(window->okButton, &ReconnectPanel::OnClickOkBtn); }
  // Whoever opened it waits for the result.
  void OnClickReturnBtnOrMaskAction() override {
    if (window->alertArea->object.IsActive()) OnClickOkBtn();
  }

  void UpdatePanelData() override {
    const auto* data = OpenData<ReconnectPanelOpenData>();
    if (!data) return;
    bool hasGivenUp = !data->lastDisconnectReason.empty();
    window->titleLabel->SetText(data->failedTitle);
    window->contentLabel->SetText(hasGivenUp ? data->lastDisconnectReason : data->failedDesc);
    window->waitingLabel->SetText(LocalizationManager::GetContent("public857"));
    window->okButton->label->SetText(LocalizationManager::GetContent("public001"));
    if (auto* panel = window->UIRootPanel()) panel->SetDepth(MAX_DEPTH);
    ShowView(hasGivenUp);
    if (!hasGivenUp && !::Game::Net::NetworkManager::Instance().IsConnected()) ConnectServer();
  }

 private:
  void ShowView(bool hasGivenUp) {
    window->alertArea->object.SetActive(hasGivenUp);
    window->waitingArea->object.SetActive(!hasGivenUp);
  }

  void Follow(int32_t connectState) {
    _reconnectResult.Cancel();
    switch (connectState) {
      case NetConst::NET_CONNECT_STATE_CONNECTED:  // all is well if it holds for a moment
        _reconnectResult.Call(2, [this] { Finish(true); });
        return;
      case NetConst::NET_CONNECT_STATE_CONNECT_FAIL:
      case NetConst::NET_CONNECT_STATE_CONNECT_TIME_OUT:
      case NetConst::NET_CONNECT_STATE_RECEIVE_TIME_OUT:
        if (++_reconnectCount >= MAX_RECONNECT_COUNT) return ShowView(true);
        _nextAttempt.Call(RECONNECT_INTERVAL_TIME, &ReconnectPanel::ConnectServer);
        return;
      case NetConst::NET_CONNECT_STATE_CONNECT_ERROR:
      case NetConst::NET_CONNECT_STATE_CONNECT_CLOSE:
      case NetConst::NET_CONNECT_STATE_CONNECT_SHOTDOWN:
        return ShowView(true);
      default:
        return;
    }
  }

  static void ConnectServer() {
    const ServerConfig& config = TheServerConfig();
    NetManager::Instance().Connect(config.SERVER_IP, config.SERVER_PORT);
  }

  void OnClickOkBtn() { Finish(false); }

  void Finish(bool result) {
    if (const auto* data = OpenData<ReconnectPanelOpenData>(); data && data->doneAction)
      data->doneAction(result);
    HidePanel();
  }

  SteadyTimer _reconnectResult, _nextAttempt;  // the login changes the scene meanwhile
  int32_t _reconnectCount = 0;                 // failed attempts, of all openings
};

class ReconnectProcessor : public UIProcessor<ReconnectPanel> {
 public:
  ListeningTable ListenModuleEvents() override {
    return {{&Get<ReconnectPanel>(), &ReconnectPanel::OnNetConnectStateChange}};
  }
};

}  // namespace

ProcessorList ReconnectModule::ListProcessors() { return New<ReconnectProcessor>(); }

}  // namespace HotFix_Project
