#include "features/login/ReconnectModule.h"

#include <algorithm>

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "features/login/PanelID.h"
#include "gateway/login/GSStateUtil.h"
#include "map/flow/MapDebugUtils.h"
#include "net/ServerConfig.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/session.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using ::Game::Net::NetConst;
using ::Game::Protocols::BizReqError, ::Game::Protocols::CgLogin, ::Game::Protocols::GcClose;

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

  void Follow(int32_t connectState) {
    switch (connectState) {
      case NetConst::NET_CONNECT_STATE_CONNECTED:
        return WaitForTheLogin();
      case NetConst::NET_CONNECT_STATE_CONNECT_FAIL:
      case NetConst::NET_CONNECT_STATE_CONNECT_TIME_OUT:
      case NetConst::NET_CONNECT_STATE_RECEIVE_TIME_OUT:
        return OnAttemptFailed();
      case NetConst::NET_CONNECT_STATE_CONNECT_ERROR:
      case NetConst::NET_CONNECT_STATE_CONNECT_CLOSE:
      case NetConst::NET_CONNECT_STATE_CONNECT_SHOTDOWN:
        return GiveUp();
      default:
        return;
    }
  }

  void OnLoggedIn() {
    _next.Cancel();
    hasPlayed = true;
    if (!IsOpen()) return;
    Tell(true);
    HidePanel();
  }
  void OnRefused(const std::string& reason) {
    window->contentLabel->SetText(reason);
    GiveUp(reason.c_str());
  }

 protected:
  void AddEvent() override { OnClick(window->okButton, &ReconnectPanel::TryAgain); }
  // Behind it there is no game that could go on.
  void OnClickReturnBtnOrMaskAction() override {}

  void UpdatePanelData() override {
    const auto* data = OpenData<ReconnectPanelOpenData>();
    if (!data) return;
    window->titleLabel->SetText(data->failedTitle);
    window->waitingLabel->SetText(LocalizationManager::GetContent("public857"));
    window->okButton->label->SetText(LocalizationManager::GetContent("public001"));
    if (auto* panel = window->UIRootPanel()) panel->SetDepth(MAX_DEPTH);
    if (data->lastDisconnectReason.empty()) return TryAgain();  // also over a link: nobody has answered there
    window->contentLabel->SetText(data->lastDisconnectReason);
    ShowView(true);
  }

 private:
  void ShowView(bool hasGivenUp) {
    window->alertArea->object.SetActive(hasGivenUp);
    window->waitingArea->object.SetActive(!hasGivenUp);
  }

  void TryAgain() {
    if (!IsOpen()) return;  // it is on its way out
    // What ended the last link is no reason for the next failure.
    if (const auto* data = OpenData<ReconnectPanelOpenData>())
      window->contentLabel->SetText(data->failedDesc);
    _reconnectCount = 0;
    ShowView(false);
    ConnectServer();
  }

  void ConnectServer() {
    WaitForTheLogin();
    const ServerConfig& config = TheServerConfig();
    NetManager::Instance().Connect(config.SERVER_IP, config.SERVER_PORT);
  }
  // Also of a server that takes everything and says nothing. The last attempt has as long as any request, for a server
  // that is always slow.
  void WaitForTheLogin() {
    const float patience = _reconnectCount + 1 < MAX_RECONNECT_COUNT ? 10 : 20;
    _next.Call(patience, [this] { OnAttemptFailed(); });
  }

  void OnAttemptFailed() {
    if (++_reconnectCount >= MAX_RECONNECT_COUNT) return GiveUp();
    _next.Call(RECONNECT_INTERVAL_TIME, [this] { ConnectServer(); });
  }
  void GiveUp(const char* reason = "无法登录服务器,点击重试") {
    _next.Cancel();
    Tell(false);
    if (hasPlayed) return ShowView(true);
    // There is no game to come back to yet, and the login knows other ways into one.
    HidePanel();
    GSStateUtil::TellTrouble(reason);
  }

  void Tell(bool isBack) {
    if (const auto* data = OpenData<ReconnectPanelOpenData>(); data && data->doneAction)
      data->doneAction(isBack);
  }

  SteadyTimer _next;            // the login changes the scene meanwhile
  int32_t _reconnectCount = 0;  // failed attempts since the player was asked
  bool hasPlayed = false;       // since the start
};

class ReconnectProcessor : public UIProcessor<ReconnectPanel> {
 public:
  ListeningTable ListenModuleEvents() override {
    return {{this, &ReconnectProcessor::OnNetConnectStateChange},
            {this, &ReconnectProcessor::OnPlayerDataInitFinish},
            {this, &ReconnectProcessor::OnLoginRefused},
            {this, &ReconnectProcessor::OnSentAway}};
  }

 private:
  void OnNetConnectStateChange(const ME_NetConnectStateChange& event) {
    const bool isLost = event.connectState != NetConst::NET_CONNECT_STATE_CONNECTED;
    if (!isLost) isSentAway = false;
    if (Get<ReconnectPanel>().IsOpen()) return Get<ReconnectPanel>().Follow(event.connectState);
    if (isLost && !isSentAway && isLoggedIn && !MapDebugUtils::enabelLocalMode) ConnectGameServer();
  }
  void OnPlayerDataInitFinish(const ME_PlayerDataInitFinish&) {
    isLoggedIn = true;
    Get<ReconnectPanel>().OnLoggedIn();
  }
  // Whoever came back by himself would take the link from the player's other device, and lose it again.
  void OnSentAway(const GcClose& news) {
    if (!isLoggedIn || MapDebugUtils::enabelLocalMode) return;
    constexpr const char* reasons[] = {"loginElsewhere", "loginEnded", "loginServerStops"};
    const auto reason = std::clamp<size_t>(static_cast<size_t>(news.reason), 0, std::size(reasons) - 1);
    const std::string why = LocalizationManager::GetContent(reasons[reason]);
    isSentAway = true;
    if (Get<ReconnectPanel>().IsOpen()) {  // he is on his way back
      Get<ReconnectPanel>().OnRefused(why);
    } else {
      ConnectGameServer(why);
    }
    ::Game::Net::NetworkManager::Instance().Close();
  }
  // A link that ends refuses what was asked over it, and gives no reason.
  void OnLoginRefused(const BizReqError& error, const CgLogin&) {
    if (!error.desc.empty() && Get<ReconnectPanel>().IsOpen()) Get<ReconnectPanel>().OnRefused(error.desc);
  }

  bool isLoggedIn = false;  // once, since the start
  bool isSentAway = false;  // by the server, until the player asks to come back
};

}  // namespace

void ConnectGameServer(const std::string& lastDisconnectReason) {
  PanelUtils::OpenPanel(
      PanelID::ReconnectPanel,
      ReconnectPanelOpenData{.failedTitle = LocalizationManager::GetContent("提示"),
                             .failedDesc = LocalizationManager::GetContent("无法登录服务器,点击重试"),
                             .lastDisconnectReason = lastDisconnectReason});
}

ProcessorList ReconnectModule::ListProcessors() { return New<ReconnectProcessor>(); }

}  // namespace HotFix_Project
