/*
 * Controls the launcher's windows for logo, loading, network errors and updates. Each panel
 * extends the base Show, which gets a window from LancherUIManager, and then fills in texts and
 * buttons. The logo panel passes control on at once: it switches the state, shows the loading or
 * the update panel, and hides itself. Restarting from a network error leads back to the logo
 * through the context.
 */
#include "boot/LancherPanels.h"

#include "Code/Framework/core/Settings.h"
#include "Code/Framework/log/Debug.h"
#include "boot/LancherRoutine.h"
#include "boot/LancherStates.h"
#include "boot/LancherUtils.h"
#include "boot/LancherWindows.h"
#include "config/OfflineTables.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "gateway/platform/Logo.h"

namespace HotFix {

using Engine::Object;

void LancherBasePanel::Show() {
  isOpen = true;
  LancherUIManager& windows = LancherUIManager::Instance();
  // A container that was found elsewhere, like the logo in the scene, is made known to the
  // manager. In other cases, also when nothing was found, the manager opens the window and its
  // object becomes the container.
  if (container && !windows.Knows(panelType)) {
    windows.AddWindow(panelType, *container);
  } else {
    container = &windows.Open(panelType);
  }
}

void LancherBasePanel::Hide() {
  // Without a container there is nothing to close. The container itself is kept, and only
  // OnDestory lets go of it.
  if (!container) return;
  isOpen = false;
  LancherUIManager::Instance().Close(panelType);
}

void LancherBasePanel::OnDestory() {
  Engine::Destroy(container.Get());
  container = nullptr;
}

// Logo

void LancherLogoPanel::Show() {
  // Must be set before the base Show, which would otherwise have the manager open a window.
  container = Object::FindInScene("LogoWindowPre");
  LancherBasePanel::Show();
  LogoWindowPre* window = Window<LogoWindowPre>();
  if (window && window->logoTexture) window->logoTexture->object.SetActive(true);
  OnPlayOver();
}

// The state changes first: whatever becomes of the next screen, loading has begun.
void LancherLogoPanel::OnPlayOver() {
  context.machine->ChangeState<LoadLocalConfigState>();
  // The program is too old to go on, so the update panel takes the place of the loading panel.
  if (context.needUpdateGame) {
    context.Panel<LancherUpdatePanel>()->Show();
  } else {
    context.Panel<LancherLoadingPanel>()->Show();
  }
  Hide();
}

// Loading

namespace {

// The tables have texts by then.
Engine::Routine ShowTip(Engine::Ref<LoadingWindow> window) {
  while (window && window->currProgress < 0.9f) co_await Engine::NextFrame();
  // The loop also ends when the window is gone, hence the second test. Otherwise progress has
  // reached 0.9.
  if (window) window->UpdateTips(Game::Meta::MetaDemo_Key::GetStrByKey("loadingTips001"));
}

// The suffix tells the environments apart: version 1.2 gives "v1.2_b" for Beta, "v1.2_d" for Dev
// and "v1.2" for Gold. Any other environment shows no version.
std::string VersionText() {
  const std::string& version = Engine::TheDevice().version;
  switch (QVW::Logo::EnvType()) {
    case QVW::EnvironmentType::Beta:
      return "v" + version + "_b";
    case QVW::EnvironmentType::Dev:
      return "v" + version + "_d";
    case QVW::EnvironmentType::Gold:
      return "v" + version;
    default:
      return "";
  }
}

}  // namespace

void LancherLoadingPanel::Show() {
  LancherBasePanel::Show();
  LoadingWindow* window = Window<LoadingWindow>();
  if (!window) return;
  window->Begin();
  window->SetVerText(VersionText());
  LancherRoutine::Instance().StartRoutine(ShowTip(window));
}

void LancherLoadingPanel::UpdateProgress(float progress, std::string_view text) {
  // Progress may be reported while no loading window exists; it is then dropped.
  if (LoadingWindow* window = Window<LoadingWindow>()) window->UpdateProgress(progress, text);
}

// Errors

void LancherNetErrorPanel::ShowWithType(LancherErrorType type) {
  Show();
  NetErrorWindow* window = Window<NetErrorWindow>();
  if (!window) return ::Frame::Debug::LogWarning("按照预想这里不应该为空.");
  bool isSlow = type == LancherErrorType::NetSlow;
  // The window holds both messages, and exactly one is switched on. Only the slow one offers a
  // restart; the other can just quit.
  window->net_error_obj->SetActive(!isSlow);
  window->net_slow_obj->SetActive(isSlow);
  window->net_error_exit_btn->onClick.Set(&LancherApplicationUtils::QuitApplication);
  window->net_slow_exit_btn->onClick.Set({this, &LancherNetErrorPanel::Restart});
}

void LancherNetErrorPanel::Restart() {
  Hide();
  context.ResetAll();
}

void LancherNetErrorPanel::Hide() {
  LancherBasePanel::Hide();
  NetErrorWindow* window = Window<NetErrorWindow>();
  if (!window) return;
  // Both are cleared, whichever message was shown, as ShowWithType sets both each time.
  window->net_error_exit_btn->onClick.Clear();
  window->net_slow_exit_btn->onClick.Clear();
}

void LancherUpdatePanel::Show() {
  LancherBasePanel::Show();
  UpdateNoticeWindowPre* window = Window<UpdateNoticeWindowPre>();
  if (!window) return;
  window->versionNumber_txt->SetText("当前版本为 V" + context.localGameVersion);
  window->updateNow_btn->onClick.Set([] {
    // The address is looked up at the click, not when the window opens. Both buttons end the
    // program, so an outdated one cannot go on from here.
    Engine::OpenAddress(TheSettings().downloadPage);
    LancherApplicationUtils::QuitApplication();
  });
  window->updateLater_btn->onClick.Set(&LancherApplicationUtils::QuitApplication);
}

}  // namespace HotFix
