/*
 * Starts the game code and drives it from frame to frame. Initialize brings up the services in a
 * fixed order and ends by starting a routine that waits for tables and resources, then opens the
 * login and notice panels. Update and LateUpdate pass the frames to UpdateManager once that setup
 * has come far enough. The state they share lives outside Main, and GoBack is given to the input
 * manager as the answer to the back key.
 */
#include "boot/GameMain.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/InputManager.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/core/UpdateManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/log/GameDebug.h"
#include "Code/Framework/scene/LevelSetting.h"
#include "Code/Framework/texts/Localization.h"
#include "boot/LoadResModule.h"
#include "boot/ModuleList.h"
#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/device/Preferences.h"
#include "engine/input/Input.h"
#include "engine/kit/InputField.h"
#include "engine/scene/Loop.h"
#include "features/login/PanelID.h"
#include "map/data/MapManager.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapLeader.h"
#include "map/flow/SceneModule.h"
#include "map/menus/MapPopupMenuController.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "services/ads/AppLovinAds.h"
#include "services/ads/HouseVideos.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project {

namespace {

// Shared by the static functions of Main. The module list outlives a repeated Initialize, while
// the running routine is replaced.
struct State {
  bool initialized = false, showDebugInfo = false;
  ModuleList* moduleList = nullptr;
  Engine::RoutineHandle currentExecute;
};
constinit Engine::Global<State> state;

// Releases say only what went wrong; whoever develops reads and sees it all.
void InitLog() {
  // Channels 2 and 3 count as releases. With 3, showDebugInfo is false, the level is Exception,
  // and GameDebug is not started; with 1, showDebugInfo is true, the level is Log, and GameDebug
  // starts.
  int32_t channel = Frame::Entrance::platformManager->CurrChannel;
  bool isRelease = channel == 2 || channel == 3;
  state->showDebugInfo = !isRelease;
  Debug::LogLevel = state->showDebugInfo ? Debug::Level::Log : Debug::Level::Exception;
  if (isRelease) return;
  GameDebug::Init(&UIManager::GetInst()->fpsLayer->object, state->showDebugInfo,
                  DeviceLevelSetting::ToText(DeviceLevelSetting::CURR_DEVICE_LEVEL()));
}

void InitQuality() {
  // The setting must be chosen first, because the next line reads the ensemble level from the
  // current one.
  LevelSetting::SetCurrentSetting(LevelSetting::JudgeDeviceLevel());
  QualityManager::SetEnsembleQuality(LevelSetting::CurrentSetting().m_EnsembleLevel);
}

// Whoever plays on while nothing can be saved has to know it.
void TellOfSaving(const std::string& problem) {
  // An empty problem means that saving works. OpenFirstScreens therefore tests for emptiness
  // before it calls, or each start without trouble would bring this message.
  if (problem.empty()) return NoticeUtils::Tell("savingWorks");
  ShowDialog<ME_ConfirmPopup>({.title = LocalizationManager::GetContent("savingFailsTitle"),
                               .content = LocalizationManager::GetContent("savingFails"),
                               .okBtn = "public933",
                               .showInfo = ConfirmPanelOpenData::SHOW_INFO_OK});
}

void OpenPanel(int32_t panelId) {
  Engine::Log(Engine::Format("Opening panel {0}", {panelId}));
  PanelUtils::OpenPanel(panelId);
}

// For developers alone: it gives gold and energy.
void OpenConsoleByKey() {
  // A G typed into a selected input field is text and must not open the panel.
  if (Engine::Input().WasKeyPressed("G") && !Engine::InputField::Selection()) OpenPanel(PanelID::GMPanel);
}

Engine::Routine OpenFirstScreens() {
  const MarkGameData* mark = GameData::Instance().MarkData.get();
  // The first of two waits. The event for preloading goes out only when the tables are done, and
  // no panel opens before the resources are done too.
  Engine::Wait tables = Engine::WaitWhile([mark] { return !mark->IsMetaLoadDone; });
  co_await tables;
  GameFrame::DispatchEvent(ME_PreLoadRes{});
  Engine::Wait resources = Engine::WaitWhile([mark] { return !mark->IsPreLoadResDone; });
  co_await resources;
  OpenPanel(PanelID::LoginPanel);
  OpenPanel(PanelID::NoticePanel);
  Engine::Preferences& stored = Engine::ThePreferences();
  // The handler is set before the stored problem is asked for: it hears of later changes, while
  // the next line tells of trouble that arose before anyone listened.
  stored.Trouble.Set(&TellOfSaving);
  if (const std::string problem = stored.Problem(); !problem.empty()) TellOfSaving(problem);
}

void AskWhetherToLeave() {
  ShowDialog<ME_ConfirmPopup>(
      {.title = LocalizationManager::GetContent("leaveTitle"),
       .content = LocalizationManager::GetContent("leaveText"),
       .okBtn = "launcherQuit",
       .cacelBtn = "commonButtonCancel",
       .showInfo = ConfirmPanelOpenData::SHOW_INFO_OK | ConfirmPanelOpenData::SHOW_INFO_CLOSE,
       .OnOkAction = {[](const std::any&) { Engine::Loop().Quit(); }}});
}

// The key is heard like a touch. It closes what is on top, and at last the game.
void GoBack() {
  GameSounds::Answer(AudioConst::TAP);
  // The order decides who gets the key: an open panel, then the popup menu, then the map, and at
  // last the question whether to leave.
  if (PanelManager::Instance().AnswerBackKey()) return;
  auto* menus = MapManager::Instance().popupMenuCtrl;
  const bool isMenuOpen = menus && PopupMenuManager::Instance().IsActive();
  // An open menu is hidden unless the map leader wants to keep it; then the key goes on to the map
  // leader. Without a menu controller both steps are skipped and the player is asked at once.
  if (isMenuOpen && !TheMapLeader().KeepsMenuOpen()) return menus->TryHidePopupMenu();
  if (menus && TheMapLeader().AnswerBackKey()) return;
  AskWhetherToLeave();
}

}  // namespace

void Main::Initialize() {
  MapDebugUtils::enabelLocalMode = HotFix::TheSettings().screens == HotFix::Settings::Screens::Start;
  NetManager::Instance().Init();
  InputManager::Instance().InitInput(&GoBack);
  // Created only once, so calling Initialize again does not add a second list.
  if (!state->moduleList) state->moduleList = &GameFrame::Create<ModuleList>();
  InitLog();
  InitQuality();
  TheGameConfig().Init();
  GameSounds::Init();

  // A routine left from an earlier call would otherwise go on waiting and open the first screens a
  // second time.
  state->currentExecute.Stop();
  GameFrame::DispatchEvent(ME_InitMeta{});

  PlayerGameInfo::Instance().InitPlayerGameInfo();
  PanelManager::Instance();  // from here on windows may have masks and backgrounds
  // Set before the last steps. If one of them throws, ILProxyBase has not set its own flag and
  // still holds the frames back.
  state->initialized = true;
  VQD::InstallHouseVideos();
  VQD::AppLovinAds::Instance().Init();
  // Without its first screen, or the map's scene, the game would load for ever.
  Engine::Resources::Require(std::string(PanelConst::PANEL_RES_PATH) + "Login/View/LoginView",
                             Engine::IsOfType<Engine::Template>);
  Engine::Resources::Require(SceneConst::WORLD_MAP_SCENE_RES_PATH, Engine::IsOfType<Engine::SceneAsset>);
  // At the end: where something above fails, no screen opens behind the complaint.
  state->currentExecute = RoutineManager::Instance().StartRoutine(OpenFirstScreens());
}

void Main::Update() {
  if (!state->initialized) return;
  UpdateManager::Update();
  // In releases a frame ends here, which also keeps the console key from working.
  if (!state->showDebugInfo) return;
  GameDebug::Update();
  OpenConsoleByKey();
}

void Main::LateUpdate() {
  if (state->initialized) UpdateManager::LateUpdate();
}

void Main::Destory() { UpdateManager::ClearAll(); }

}  // namespace HotFix_Project
