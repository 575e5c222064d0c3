// The modules by which the client talks to outside services, and their one way back: what a service answers
// on a thread of its own is posted here and runs on the main thread.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/Ref.h"

namespace Engine {
class Object;
}

namespace QVW {

class SDKBase {
 public:
  SDKBase(int32_t order, std::string identifyID) : Order(order), IdentifyID(std::move(identifyID)) {}
  virtual ~SDKBase() = default;

  const int32_t Order;           // lower ones come first
  const std::string IdentifyID;  // its name in the log

  virtual bool SDKBootstrap() { return true; }
  virtual void SDKInit() {}
  virtual void SDKUpdate() {}
  virtual void SDKRelease() {}
  virtual void SDKAppFocusChange(bool) {}
  virtual void SDKAppPauseChange(bool) {}
};

using SDKAction = std::function<void()>;

struct SDKMgr {
  // Makes the object "SDKRoot", which passes every frame to the modules, and starts them in their order.
  static void Init();
  static Engine::Object* SDKSceneObject();  // none before Init

  static bool RegisterSDK(std::shared_ptr<SDKBase> module);  // false when it is registered already
  static bool UnRegisterSDK(const SDKBase& module);
  static bool HasSDK(const std::string& identifyID);

  static void Update();
  static void AppFocusChange(bool isFocus);
  static void AppPauseChange(bool isPause);
  static void Release();  // the last module first

  // From any thread. Before Init it waits.
  static void RunOnMainThread(SDKAction action);
};

}  // namespace QVW
