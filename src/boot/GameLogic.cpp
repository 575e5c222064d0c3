/*
 * Carries the calls of a scene component over to the game code. InitGameLogic picks a proxy and
 * starts it; from then on the component's Update, LateUpdate and OnDestroy go to the proxy, which
 * passes them to the static functions of the game's Main. Both steps have a guard: no proxy yet,
 * or one that did not start, means that nothing is passed on.
 */
#include "boot/GameLogic.h"

#include <stdexcept>

#include "Code/Framework/core/LancherProgress.h"
#include "boot/GameMain.h"
#include "boot/LancherPanels.h"
#include "engine/scene/Fields.h"
#include "ui/widgets/RealTime.h"

namespace HotFix {

using GameCode = HotFix_Project::Main;

void ILProxyBase::Initialize() {
  try {
    InitAssembly();
  } catch (const std::exception& error) {
    throw std::runtime_error(std::string(" init assembly fail ") + error.what());
  }
  // Reached only when InitAssembly did not throw, so a failed start keeps every later call away
  // from the game code.
  initialized = true;
}
void ILProxyBase::Update() {
  if (initialized) GameCode::Update();
}
void ILProxyBase::LateUpdate() {
  if (initialized) GameCode::LateUpdate();
}
void ILProxyBase::Destory() {
  if (initialized) GameCode::Destory();
}

void ILProxyAssembly::InitAssembly() { GameCode::Initialize(); }
void ILProxyRuntime::InitAssembly() { throw std::runtime_error("there is no code to interpret"); }

namespace {
constinit Engine::Ref<GameLogic> instance;
}

GameLogic* GameLogic::GetInst() { return instance; }

void GameLogic::Describe(Engine::Fields& fields) { fields("useInterpreter", useInterpreter); }

void GameLogic::OnCreate() {
  Engine::KeepAcrossScenes(object);
  instance = this;
  HotFix_Project::RealTime::Reset();
}

void GameLogic::InitGameLogic(LancherContext* context) {
  lancherContext = context;
  // The closure holds a Ref and tests it, since it can be called when this component is gone.
  LancherProgressHandle::Instance().CloseWindow = [logic = Engine::Ref(this)] {
    if (logic) logic->CloseLoadingPanel();
  };
  if (useInterpreter)
    proxy = std::make_unique<ILProxyRuntime>();
  else
    proxy = std::make_unique<ILProxyAssembly>();
  proxy->Initialize();
}

void GameLogic::Update() {
  if (proxy) proxy->Update();
}
void GameLogic::LateUpdate() {
  if (proxy) proxy->LateUpdate();
}
void GameLogic::OnDestroy() {
  if (proxy) proxy->Destory();
}

void GameLogic::CloseLoadingPanel() {
  if (!lancherContext) return;
  if (auto* loading = lancherContext->Panel<LancherLoadingPanel>()) loading->Hide();
}

}  // namespace HotFix
