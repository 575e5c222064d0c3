#include "features/login/LoginModule.h"
#include "features/login/DeviceGame.h"

#include <algorithm>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/device/Device.h"
#include "engine/kit/Containers.h"
#include "engine/kit/InputField.h"
#include "engine/scene/Timer.h"
#include "features/login/AccountHistory.h"
#include "features/login/GameServerLogin.h"
#include "features/login/PanelID.h"
#include "features/login/ReconnectModule.h"
#include "gateway/link/GameServer.h"
#include "gateway/login/GSStateUtil.h"
#include "gateway/login/LoginEvents.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/platform/Entrance.h"
#include "map/flow/MapDebugUtils.h"
#include "model/PlayerGameInfo.h"
#include "net/ServerConfig.h"
#include "net/gameserver/NetworkManager.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using Logic::LoginMgr;
using VQD::ME_AuthLogin, VQD::ME_CharacterLogin, VQD::ME_LoginTrouble;

namespace {

struct AccountHistoryItemParts {
  Ref<Label> account;
};

// A row of the accounts, and of the zones.
class AccountHistoryItemDataWindow : public RowOf<AccountHistoryItemParts, std::string> {
 protected:
  void Show(std::string& text) override { account->SetText(text); }
};

struct LoginParts {
  Ref<Object> loginRoot;  // the form
  Ref<Label> loginStateTips;
  Ref<InputField> input, serverInput;  // the account, the chosen server
  Ref<Grid> gridParent;                // of the servers
  Ref<Object> serverItem;              // what each of them is a copy of
  Ref<UITextImageComponent> startButton;
  Ref<SpriteWidget> expandButton;  // plays on this device, without a server
  RowsOf<AccountHistoryItemDataWindow> historyGrid;

  // The zone
  Ref<Object> mapContainer;
  Ref<Label> mapIdArea;
  Ref<SpriteWidget> mapExpandBtn;
  RowsOf<AccountHistoryItemDataWindow> mapGrid;

  // The game server to test against
  Ref<UITextImageScaleComponent> devBtn, devServerABtn, devServerBBtn, devServerCBtn, devServerDBtn;
};

// The game servers of the developers. A second address takes turns with the shared one.
struct DeveloperServer {
  Ref<UITextImageScaleComponent> LoginParts::* button;
  std::string HotFix::Settings::* ownAddress;  // none: always the shared one
  int32_t ownPort, sharedPort;

  // A player's settings name none.
  bool IsNamed() const {
    const HotFix::Settings& settings = HotFix::TheSettings();
    return !settings.developerServer.empty() && !(ownAddress && (settings.*ownAddress).empty());
  }
};
constexpr DeveloperServer developerServers[] = {
    {&LoginParts::devBtn, nullptr, 0, 20001},
    {&LoginParts::devServerABtn, &HotFix::Settings::developerServerA, 20101, 20101},
    {&LoginParts::devServerBBtn, nullptr, 0, 20102},
    {&LoginParts::devServerCBtn, &HotFix::Settings::developerServerC, 8888, 20103},
    {&LoginParts::devServerDBtn, &HotFix::Settings::developerServerD, 8888, 20104},
};

class LoginPanel : public UIPanel<PanelID::LoginPanel, WindowOf<LoginParts>> {
 public:
  // For whoever chooses nothing else: where his island lies, or else where everybody lands. 0 when neither is
  // offered.
  static int32_t UsualServer() {
    const int32_t home = DeviceGame::LatestServer(Public::PlatformInfo::I().GetUDID());
    int32_t usual = 0;
    for (const auto& server : LoginMgr::I().GetSeverList(true)) {
      const int32_t id = server->serverID;
      if (id == home && home != MapDebugUtils::withoutServer) return id;
      if (id == 402 || id == 101) usual = id;
    }
    return usual;
  }

  // Its question may come just as he touches the form, and would lie over his game.
  void Close() override {
    if (!question.expired()) PanelUtils::ClosePanel(PanelID::AlertPanel);
    BaseUIPanel::Close();
  }
  void OnAuthLogin() {
    if (IsOpen()) InitServerList();
  }
  // Why the login stands still, with a way to try again and another one: to the player's own island, which
  // lies on this device, or to the form.
  void ShowTrouble() {
    std::string& trouble = LoginMgr::I().trouble;
    if (trouble.empty()) return;
    reason = LocalizationManager::GetContent(std::exchange(trouble, ""));
    QVW::Entrance::isSilenceTold = true;
    if (IsOpen()) window->loginStateTips->SetText(reason);
    const std::string account = Public::PlatformInfo::I().GetUDID();
    const bool hasIsland = HasIsland();
    const char* otherWay = hasIsland ? "loginOffline" : "loginOtherWays";
    auto asked = std::make_shared<AlertPanelOpenData>(AlertPanelOpenData{
        .title = LocalizationManager::GetContent("提示"),
        .content = reason,
        .okBtn = LocalizationManager::GetContent("loginRetry"),
        .cancelBtn = LocalizationManager::GetContent(otherWay),
        .onOk = [this] { TryAgain(); },
        .onClose = [this, account, hasIsland] { hasIsland ? PlayHere(account) : ShowForm(); }});
    question = asked;
    GameFrame::DispatchEvent(ME_AlertPopup{.openData = asked});
  }

 protected:
  void AddEvent() override {
    OnClick(window->startButton, &LoginPanel::OnClickStartBtn);
    OnClick(window->expandButton, &LoginPanel::OnClickExpandBtn);
    OnClick(window->input, &LoginPanel::OnClickUserInput);
    OnEvent(window->historyGrid, &UIGridListComponent::OnItemEventAction, &LoginPanel::OnHistoryItemEvent);
    OnClick(window->mapExpandBtn, &LoginPanel::OnClickMapExpandBtn);
    OnEvent(window->mapGrid, &UIGridListComponent::OnItemEventAction, &LoginPanel::OnMapListItemEvent);
    for (const DeveloperServer& server : developerServers) {
      auto* button = (window.get()->*server.button).Get();
      if (!button) continue;
      button->object.SetActive(server.IsNamed());
      TouchEvents::Of(button->object).Click.Set([this, &server](Object&) { ChooseServer(server); });
    }
  }

  void UpdatePanelData() override {
    TheNoticeData().ShowNotice = true;
    if (StartsByItself() && MapDebugUtils::enabelLocalMode && !HotFix::TheSettings().HasGateway())
      return PlayHere(Public::PlatformInfo::I().GetUDID());
    window->serverInput->SetValue("");
    window->input->SetValue(Public::PlatformInfo::I().GetUDID());
    window->mapIdArea->SetText(Zone(TheServerConfig().SERVER_ID));
    InitView();
    ShowTrouble();  // of the time before there was a screen
    AwaitAnswer();
  }

 private:
  // One that he has played on, which needs no server.
  static bool HasIsland() {
    return MapDebugUtils::enabelLocalMode && DeviceGame::HasIsland(Public::PlatformInfo::I().GetUDID());
  }

  void InitView() {
    window->loginRoot->SetActive(!StartsByItself());
    FitSheet();
    InitServerList();
    if (!reason.empty()) window->loginStateTips->SetText(reason);
  }

  bool StartsByItself() const {
    return MapDebugUtils::enableAutoLogin && HotFix::TheSettings().automaticLogin && !isFormWanted;
  }

  void ShowForm() {
    isFormWanted = true;
    // What the gateway has said is of no use without its link. A game server goes by it all the same.
    if (MapDebugUtils::enabelLocalMode && !Common::GameServer::IsConnected()) LoginMgr::I().ForgetAuthData();
    if (!Open()) InitView();
  }

  void AwaitAnswer() {
    CallAfter(this, HasIsland() ? patienceAtHome : patienceSeconds, {this, &LoginPanel::OnPatienceEnds});
  }
  // Nobody has answered: the player may want to go on without.
  void OnPatienceEnds() {
    if (!IsOpen()) return;
    window->loginRoot->SetActive(true);
    QVW::Entrance::isSilenceTold = true;
    LightTheWay();
    if (!LoginMgr::I().NowAuthAck() && reason.empty()) Tell(HasIsland() ? "loginGoOn" : "loginNoAnswer");
  }

  // As high as what there is to choose from.
  void FitSheet() {
    constexpr int32_t lowHeight = 452, heightWithZones = 704, rowHeight = 100, gap = 12;
    int32_t height = lowHeight;
    if (std::ranges::any_of(developerServers, &DeveloperServer::IsNamed)) height += rowHeight;
    if (const auto servers = std::ssize(LoginMgr::I().GetSeverList(true)); servers > 0)
      height += gap + static_cast<int32_t>(servers + 1) / 2 * rowHeight;
    if (isMapExpand) height = std::max(height, heightWithZones);
    if (auto* sheet = window->loginRoot->Get<SpriteWidget>()) sheet->SetSize(sheet->Width(), height);
  }

  // The bright button is the one that leads on.
  void LightTheWay() {
    const bool isServerThere = LoginMgr::I().NowAuthAck() != nullptr;
    FitSheet();
    auto* start = window->startButton ? window->startButton->object.Get<SpriteWidget>() : nullptr;
    if (start) start->SetSpriteName(isServerThere ? "button" : "buttonSecondary");
    if (window->expandButton)
      window->expandButton->SetSpriteName(isServerThere ? "buttonSecondary" : "button");
  }

  static std::string Zone(int32_t id) { return LocalizationManager::GetContent("{0}服", id); }

  void Tell(std::string_view text) { window->loginStateTips->SetText(LocalizationManager::GetContent(text)); }

  // The servers

  void InitServerList() {
    Log("====================InitServerList=================");
    window->startButton->object.SetActive(true);
    LightTheWay();
    if (!LoginMgr::I().NowAuthAck()) {
      ShowServers({});  // those of a lost link would lie over the fields
      return Tell("还未进行授权");
    }
    auto servers = LoginMgr::I().GetSeverList(true);
    if (servers.empty()) {
      LogError("LoginMgr.I.m_Servers count is 0!");
    } else {
      ShowServers(servers);
    }
    if (StartsByItself()) return OnClickStartBtn();
    Tell("loginChoose");
  }

  void ShowServers(const std::vector<std::shared_ptr<cspb::Server>>& servers) {
    const int32_t usual = UsualServer();
    Object& parent = window->gridParent->object;
    for (Object* child : parent.Children()) Destroy(child);
    for (const auto& server : servers) {
      Object& row = Object::Clone(*window->serverItem, &parent);
      row.SetActive(true);
      row.SetLocalScale(Vector3(1));
      row.name = ToText(server->serverID);
      TouchEvents::Of(row).Click.Add([this](Object& touched) { ChooseGameServer(touched.name); });
      row.FindChild("Label")->Get<Label>()->SetText(
          Format("{0}_{1}_{2}", {server->label, server->name, server->serverID}));
    }
    if (usual > 0) ChooseGameServer(ToText(usual));
    window->gridParent->Reposition();
  }

  void ChooseGameServer(const std::string& id) {
    window->serverInput->SetValue(id);
    LoginMgr::I().selectGameServer = ParseInt32(id).value_or(0);
    for (Object* row : window->gridParent->object.Children())
      if (auto* frame = row->Get<SpriteWidget>())
        frame->SetSpriteName(row->name == id ? "rowSelected" : "row");
  }

  // The ways into the game

  void OnClickStartBtn() {
    if (!LoginMgr::I().NowAuthAck()) {
      // Only here: a gateway that has answered may be on this machine, which needs no network.
      if (TheDevice().network() == Network::None) {
        LogWarning("请检查网络后,重试");
        return Tell("请检查网络后,重试");
      }
      LogWarning("还未进行平台验证,尝试平台验证..");
      Tell("还未进行平台验证,尝试平台验证..");
      AwaitAnswer();
      return TryAgain();
    }
    Tell("OnStartGame..");
    OnStartGame();
  }

  void TryAgain() {
    isFormWanted = false;  // an answer leads straight into the game
    reason.clear();
    GSStateUtil::TryAgain();
    if (!LoginMgr::I().NowAuthAck()) Open();
  }

  void OnStartGame() {
    GamePrefs::SetString("SaveAccountKey", window->input->Value());
    SaveUserAccount();
    // A developer may have typed an address in place of a server's number, or touched one of his own servers.
    if (const std::string& typed = window->serverInput->Value(); !typed.empty() && !ParseInt32(typed)) {
      TheServerConfig().SERVER_IP = typed;
    } else {
      HotFix::TheSettings().ApplyGameServer();
    }
    if (!MapDebugUtils::enabelLocalMode) PlayerGameInfo::Instance().userId = AccountId();
    GamePrefsConst::RefreshUserId(PlayerGameInfo::Instance().userId);
    window->startButton->object.SetActive(false);
    if (!MapDebugUtils::enabelLocalMode) return ConnectGameServer();
    LoginMgr::I().DoLogin();
    HidePanel();
  }

  // The game server knows the player by the gateway's number.
  static std::string AccountId() { return ToText(LoginMgr::I().NowAuthAck()->accountID); }

  void OnClickExpandBtn() {
    isExpand = !isExpand;
    PlayHere(window->input->Value());
  }

  void PlayHere(const std::string& account) {
    MapDebugUtils::enabelLocalMode = true;  // no server leads this game, nor begins another one over it
    ::Game::Net::NetworkManager::Instance().Close();
    MapDebugUtils::SimulationLogin(MapDebugUtils::withoutServer, account, true);
    HidePanel();
    GameFrame::DispatchEvent(ME_LoginTrouble{});  // what stood still goes on beside the game
  }

  // The accounts before this one. The device's own can't be changed, so nothing unfolds them yet.

  std::string SaveUserAccount() {
    history.Choose(window->input->Value());
    return history.Latest();
  }
  void SetUserHistoryListShow(bool show) {
    window->expandButton->SetFlip(show ? SpriteWidget::Flip::Both : SpriteWidget::Flip::Nothing);
    auto rows = std::make_shared<std::vector<Datum>>();
    if (show)
      for (const std::string& account : history.accounts) rows->push_back(Datum::Of(account));
    window->historyGrid->SetDataList(rows);
  }
  void OnClickUserInput() {
    if (std::exchange(isExpand, false)) SetUserHistoryListShow(false);
  }
  void OnHistoryItemEvent(IItemData& row, int32_t eventType, const std::any&) {
    if (eventType != ItemDataConst::ITEM_EVENT_CLICK) return;
    const std::string account = *row.Data().As<std::string>();
    window->input->SetValue(account);
    history.Choose(account);
    isExpand = false;
    SetUserHistoryListShow(false);
  }

  // The zone, and the servers of the developers

  void ChooseServer(const DeveloperServer& server) {
    bool isOwn = server.ownAddress && !isLocal;
    if (server.ownAddress) isLocal = !isLocal;
    const HotFix::Settings& settings = HotFix::TheSettings();
    ServerConfig& config = TheServerConfig();
    config.SERVER_IP = isOwn ? settings.*server.ownAddress : settings.developerServer;
    config.SERVER_PORT = isOwn ? server.ownPort : server.sharedPort;
    window->serverInput->SetValue(config.SERVER_IP);
  }

  void OnClickMapExpandBtn() { ShowZones(!isMapExpand); }

  void ShowZones(bool show) {
    isMapExpand = show;
    window->mapExpandBtn->SetFlip(show ? SpriteWidget::Flip::Both : SpriteWidget::Flip::Nothing);
    window->mapContainer->SetActive(show);
    FitSheet();
    if (!show || window->mapGrid->DataList()) return;
    auto zones = std::make_shared<std::vector<Datum>>();
    for (int32_t id = 1; id <= zoneCount; id++) zones->push_back(Datum::Of(Zone(id)));
    window->mapGrid->SetDataList(zones);
  }

  void OnMapListItemEvent(IItemData& row, int32_t eventType, const std::any&) {
    if (eventType != ItemDataConst::ITEM_EVENT_CLICK) return;
    if (row.Index() >= 0) {
      TheServerConfig().SERVER_ID = row.Index() + 1;
      window->mapIdArea->SetText(*row.Data().As<std::string>());
    }
    ShowZones(false);
  }

  static constexpr double patienceSeconds = 8, patienceAtHome = 4;
  static constexpr int32_t zoneCount = 3;

  bool isFormWanted = false;
  std::string reason;                          // why it did not go on by itself
  std::weak_ptr<AlertPanelOpenData> question;  // until another one takes its place
  AccountHistory history;
  bool isExpand = false, isMapExpand = false, isLocal = false;
};

class LoginProcessor : public UIProcessor<LoginPanel> {
 public:
  ListeningTable ListenModuleEvents() override {
    return {{this, &LoginProcessor::OnAuthLogin},
            {this, &LoginProcessor::OnCharacterLogin},
            {this, &LoginProcessor::OnTrouble}};
  }

 private:
  // Who plays without the link is not asked anything: the login goes on by itself.
  static bool IsPlaying() { return DeviceGame::IsPlaying(); }

  void OnAuthLogin(const ME_AuthLogin& event) {
    if (!Common::ArgumentAt<bool>(event.args, 0)) return;
    if (IsPlaying()) return LoginBesideTheGame();
    Get<LoginPanel>().OnAuthLogin();
  }
  // The world is the device's own; the gateway keeps a copy of the save.
  void OnCharacterLogin(const ME_CharacterLogin& event) {
    auto answer = Common::ArgumentAt<IMessage>(event.args, 2).As<cspb::LoginAck>();
    if (!Common::ArgumentAt<bool>(event.args, 0) || !answer) return;
    const auto* player = answer->playerInfo ? answer->playerInfo->unifyInfo.get() : nullptr;
    int32_t server = LoginMgr::I().loginData.serverid;
    LogWarning(Format("OnCharacterLogin serId={0},loginAck.playerID={1},playerInfo.unifyInfo.ID={2}",
                      {server, answer->playerID, player ? player->ID : 0}));
    Get<LoginPanel>().Close();  // a link that ends with its last answer has raised the question
    MapDebugUtils::SimulationLogin(server, Public::PlatformInfo::I().GetUDID(), false);
  }

  void OnTrouble(const ME_LoginTrouble&) {
    constexpr float pause = 20;
    if (IsPlaying()) return again.Call(pause, [] { TryAgainBesideTheGame(); });
    if (TheNoticeData().ShowNotice) Get<LoginPanel>().ShowTrouble();
  }
  static void LoginBesideTheGame() {
    if (const int32_t usual = LoginPanel::UsualServer(); usual > 0) LoginMgr::I().selectGameServer = usual;
    LoginMgr::I().DoLogin();
  }
  static void TryAgainBesideTheGame() {
    if (!LoginMgr::I().IsLogin()) GSStateUtil::TryAgain();
  }

  SteadyTimer again;
};

}  // namespace

ProcessorList LoginModule::ListProcessors() { return New<LoginProcessor, GameServerLoginProcessor>(); }

}  // namespace HotFix_Project
