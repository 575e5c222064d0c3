// Push messages: who hears of them, and how the platform learns where to send them.
#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "services/sdk/ServiceFacade.h"

namespace QVW {

struct PushTokenReceivedEventArgs {
  std::string Token;
};
struct PushMessageReceivedEventArgs {
  std::any Message;  // as the service made it
};

// What the platform is told of this device. What there is none of is not sent.
struct DeviceRegisterSNSArgs {
  std::string DeviceType, DeviceToken, Language, UserID, UserName, UserAccount;
  std::optional<std::string> Location, BaiduAppID, BaiduUserID, BaiduChannel, BundleID, DeviceID;
};

struct SDKPush {
  enum class Mode : int32_t { FM };
  enum class ResultCode : int32_t { OK = 1, Error };
  using InitCallBack = std::function<void(ResultCode code, const std::string& msg, const std::any& data)>;
  using OnTokenReceived = Engine::Callback<const PushTokenReceivedEventArgs&>;
  using OnMessageReceived = Engine::Callback<const PushMessageReceivedEventArgs&>;

  static bool CheckInst() { return SDKMgr::HasSDK("SDKPush"); }
  static void Init(Mode mode, const InitCallBack& cb, const std::string& first, const std::string& second,
                   bool debugMode);
  static void AddTokenReceived(Mode mode, const OnTokenReceived& handler);
  static void RemoveTokenReceived(Mode mode, const OnTokenReceived& handler);
  static void AddMessageReceived(Mode mode, const OnMessageReceived& handler);
  static void RemoveMessageReceived(Mode mode, const OnMessageReceived& handler);

  static void RegistPushTokenToSNS(const DeviceRegisterSNSArgs& args, InitCallBack callBack);
};

namespace Push {

class Proxy : public ProxyBase<SDKPush::Mode, Proxy> {
 public:
  using ProxyBase::ProxyBase;
  virtual void Init(const SDKPush::InitCallBack&, const std::string&, const std::string&, bool) {}
  virtual void AddTokenReceived(const SDKPush::OnTokenReceived&) {}
  virtual void RemoveTokenReceived(const SDKPush::OnTokenReceived&) {}
  virtual void AddMessageReceived(const SDKPush::OnMessageReceived&) {}
  virtual void RemoveMessageReceived(const SDKPush::OnMessageReceived&) {}
};

// Writes while the platform's debug lines of "SDKPush" are on.
struct SDKPushLogger {
  static void Log(const std::string& msg);
  static void Error(const std::string& msg);
};

}  // namespace Push

}  // namespace QVW
