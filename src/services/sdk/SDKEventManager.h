// What the SDK modules tell of platform logins. A listener has one callback for each type.
#pragma once

#include <functional>
#include <string>

#include "gateway/link/Listeners.h"

namespace QVW {

enum class SDKEventType : int32_t { Default, AuthInitaize, AuthLoginSuccess, AuthLoginFailed };

struct SDKEventManager {
  using Callback = std::function<void(const std::string& trouble)>;  // empty when all is well
  using Listener = ::Common::Listener;

  static void RegisterEvent(SDKEventType type, Callback callback, const Listener& listener);
  static void UnregisterEvent(SDKEventType type, const Listener& listener);
  static void UnregisterEvent(const Listener& listener);
  static void UnregisterEvent(SDKEventType type);
  static void FireEvent(SDKEventType type, const std::string& trouble = "");
};

}  // namespace QVW
