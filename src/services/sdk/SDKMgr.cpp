/*
 * Holds the registered modules and tells them of start, frames, focus, pause and release. Init
 * creates a scene object that outlives scene changes, and its component turns the engine's
 * callbacks into calls here. Actions posted from other threads wait in a queue, which Update runs
 * once the modules have had their turn.
 */
#include "services/sdk/SDKMgr.h"

#include <algorithm>
#include <vector>

#include "engine/base/ActionQueue.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"

namespace QVW {

namespace {

using Modules = std::vector<std::shared_ptr<SDKBase>>;

struct State {
  Modules modules;
  Engine::Ref<Engine::Object> root;
  Engine::ActionQueue posted;
};
constinit Engine::Global<State> state;

// One module's trouble is not the others'.
template <class... Values, class... Arguments>
void TellAll(const Modules& modules, void (SDKBase::*step)(Values...), Arguments... arguments) {
  // Walks a copy, so a step may register or unregister modules without upsetting the loop. The
  // copied pointers also keep a module alive until the round ends.
  for (const auto& module : Modules(modules))
    Engine::Guarded(module->IdentifyID.c_str(), [&] { (module.get()->*step)(arguments...); });
}

class SDKBehaviour : public Engine::Component {
 public:
  void Update() override { SDKMgr::Update(); }
  void OnFocus(bool isFocus) override { SDKMgr::AppFocusChange(isFocus); }
  void OnPause(bool isPause) override { SDKMgr::AppPauseChange(isPause); }
};

}  // namespace

void SDKMgr::Init() {
  // A repeated Init keeps the root it has, but calls SDKInit on the modules again.
  if (!state->root) {
    Engine::Object& root = Engine::Object::Create("SDKRoot");
    root.Add<SDKBehaviour>();
    Engine::KeepAcrossScenes(root);
    state->root = &root;
  }
  // Equal orders keep their order of registration: 5, 1, 5 becomes 1, 5, 5 with the earlier 5
  // still ahead. A module registered afterwards stands last until the next Init.
  std::ranges::stable_sort(state->modules, {}, [](const auto& module) { return module->Order; });
  TellAll(state->modules, &SDKBase::SDKInit);
}

Engine::Object* SDKMgr::SDKSceneObject() { return state->root; }

bool SDKMgr::RegisterSDK(std::shared_ptr<SDKBase> module) {
  Engine::Log("RegisterSDK... [" + module->IdentifyID + "]");
  // Compares pointers, so a second module with the same IdentifyID is accepted.
  if (std::ranges::count(state->modules, module)) {
    Engine::LogError("RegisterSDK BaseSDK [" + module->IdentifyID + "] Aready Registered!");
    return false;
  }
  state->modules.push_back(std::move(module));
  return true;
}

bool SDKMgr::UnRegisterSDK(const SDKBase& module) {
  // Only takes the module off the list; SDKRelease isn't called for it.
  return std::erase_if(state->modules, [&](const auto& entry) { return entry.get() == &module; }) > 0;
}

bool SDKMgr::HasSDK(const std::string& identifyID) {
  return std::ranges::any_of(state->modules,
                             [&](const auto& module) { return module->IdentifyID == identifyID; });
}

void SDKMgr::Update() {
  TellAll(state->modules, &SDKBase::SDKUpdate);
  // Comes last, so that what modules post in their update needn't wait for the next frame.
  state->posted.Run();
}

void SDKMgr::AppFocusChange(bool isFocus) { TellAll(state->modules, &SDKBase::SDKAppFocusChange, isFocus); }
void SDKMgr::AppPauseChange(bool isPause) { TellAll(state->modules, &SDKBase::SDKAppPauseChange, isPause); }

void SDKMgr::Release() {
  // The list itself stays as it is, so released modules are still registered.
  TellAll(Modules(state->modules.rbegin(), state->modules.rend()), &SDKBase::SDKRelease);
}

void SDKMgr::RunOnMainThread(SDKAction action) { state->posted.Post(std::move(action)); }

}  // namespace QVW
