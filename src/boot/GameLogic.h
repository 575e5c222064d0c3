// Where the launcher and the game meet: a component that stays through all scenes, starts the game code when
// the launcher is done, and passes it every frame from then on.
#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace HotFix {

class LancherContext;

// The game code, as the launcher sees it.
class ILProxyBase {
 public:
  virtual ~ILProxyBase() = default;
  // Throws std::runtime_error when the game code cannot start; then no frame reaches it.
  void Initialize();
  void Update();
  void LateUpdate();
  void Destory();

 protected:
  virtual void InitAssembly() = 0;

 private:
  bool initialized = false;
};

// The code that is part of the program.
class ILProxyAssembly : public ILProxyBase {
  void InitAssembly() override;
};

// Code that is loaded and interpreted. The client comes without any, so this never starts.
class ILProxyRuntime : public ILProxyBase {
  void InitAssembly() override;
};

class GameLogic : public Engine::Component {
 public:
  bool useInterpreter = false;

  static GameLogic* GetInst();

  void InitGameLogic(LancherContext* context);  // throws as ILProxyBase does
  // The launcher's loading screen has done its work.
  void CloseLoadingPanel();

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  std::unique_ptr<ILProxyBase> proxy;
  Engine::Ref<LancherContext> lancherContext;
};

}  // namespace HotFix

namespace HotFix_Project {
using ::HotFix::GameLogic;
}
