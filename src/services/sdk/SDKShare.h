// Sharing to social platforms, the help desk, and reports of crashes: what a proxy for one of them serves,
// once there is one. Until then these calls lead nowhere.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/Json.h"
#include "services/sdk/ServiceFacade.h"

namespace QVW {

namespace Share {
class Proxy;
}
// Facade for sharing. The callback may be empty, and then the error and editor answers are
// dropped. Those two answers arrive before the call returns, so a caller must have its own state
// ready before it calls.
struct SDKShare {
  // Not the numbers of Login::Platform: WeiXin is 3 here and 4 there, so a cast from one to the
  // other picks the wrong service.
  enum class Platform : int32_t { Facebook = 1, GooglePlay, WeiXin, QQ, WeiBo };
  // Counts from 1, so a zeroed value is neither result.
  enum class ResultCode : int32_t { OK = 1, Error };
  using ShareCallBack = std::function<void(ResultCode code, const std::string& msg)>;
  using Text = const std::string&;

  // Passed on to the proxy as a whole. A caller fills in what its request needs; strings left
  // alone are empty.
  struct RequestArgs {
    std::string message, title, objectId, listTo, listFilters, listExcludeIds, data;
    // The defaults matter: without them a plain local RequestArgs would carry random numbers.
    int32_t actionType = 0, maxRecipients = 0;
  };

  // Looks for a registered module with exactly this IdentifyID, anew on each call, so the answer
  // follows registration and removal.
  static bool CheckInst() { return SDKMgr::HasSDK("SDKShare"); }
  static void Init(Platform platform, const ShareCallBack& cb, Text first, Text second, bool debugMode);
  static void ShareText(Platform platform, Text title, Text description, bool flag, const ShareCallBack& cb,
                        Text contentUrl, Text imageWebUrl, Text userId);
  static void ShareLinkUrl(Platform platform, Text title, Text description, Text url, bool flag,
                           const ShareCallBack& cb, Text imageWebUrl, Text userId);
  static void ShareImage(Platform platform, Text imagePath, bool flag, const ShareCallBack& cb, Text message,
                         Text userId);
  static void Request(Platform platform, const RequestArgs& args, const ShareCallBack& cb);
  static void Invite(Platform platform, Text appUrl, Text imageUrl, const ShareCallBack& cb);
  static void GetFriendsList(Platform platform, const ShareCallBack& cb);
  static void DoAPI(Platform platform, Text query, int32_t methodType, const ShareCallBack& cb,
                    Text jsonData);
};

namespace Share {
// Base for a platform's share proxy, which overrides what it supports. An operation left as it is
// does nothing and leaves its callback uncalled, since Reach adds no answer after the proxy.
// Arguments are references: copy what is needed after the call returns.
class Proxy : public ProxyBase<SDKShare::Platform, Proxy> {
 public:
  using ProxyBase::ProxyBase;
  using CallBack = SDKShare::ShareCallBack;
  using Text = SDKShare::Text;
  virtual void Init(const CallBack&, Text, Text, bool) {}
  virtual void ShareText(Text, Text, bool, const CallBack&, Text, Text, Text) {}
  virtual void ShareLinkUrl(Text, Text, Text, bool, const CallBack&, Text, Text) {}
  virtual void ShareImage(Text, bool, const CallBack&, Text, Text) {}
  virtual void Request(const SDKShare::RequestArgs&, const CallBack&) {}
  virtual void Invite(Text, Text, const CallBack&) {}
  virtual void GetFriendsList(const CallBack&) {}
  virtual void DoAPI(Text, int32_t, const CallBack&, Text) {}
};
}  // namespace Share

// Facade for the help desk. Nothing comes back from these calls, so a caller can't tell one that
// was served from one that met no module, no proxy or the editor.
struct SDKHelper {
  enum class Mode : int32_t { Helpshift };
  using Text = const std::string&;

  static bool CheckInst() { return SDKMgr::HasSDK("SDKHelper"); }
  // configData is a JSON object; anything else counts as none.
  static void Init(Mode mode, Text appkey, Text domainName, Text appid, Text configData, bool debugMode);
  static void Login(Mode mode, Text userID, Text userName, Text userEmail);
  static void Logout(Mode mode);
  static void ShowFAQSection(Mode mode, Text sectionPublishId, Text configData);
  static void ShowSingleFAQ(Mode mode, Text questionPublishId, Text configData);
  static void ShowFAQs(Mode mode, Text configData);
  static void ShowConversation(Mode mode, Text configData);
  static void SetSDKLanguage(Mode mode, Text locale);
};

namespace Helper {
// Must stay a class that can be instantiated, as Desk makes one to stand in when nobody serves. A
// pure virtual method would break that. A Configuration may be nullopt, so an override has to test
// it before reading.
class Proxy : public ProxyBase<SDKHelper::Mode, Proxy> {
 public:
  using ProxyBase::ProxyBase;
  using Text = SDKHelper::Text;
  using Configuration = std::optional<Engine::Json>;
  virtual void Init(Text, Text, Text, const Configuration&, bool) {}
  virtual void Login(Text, Text, Text) {}
  virtual void Logout() {}
  virtual void ShowFAQSection(Text, const Configuration&) {}
  virtual void ShowSingleFAQ(Text, const Configuration&) {}
  virtual void ShowFAQs(const Configuration&) {}
  virtual void ShowConversation(const Configuration&) {}
  virtual void SetSDKLanguage(Text) {}
};
}  // namespace Helper

// Facade for crash reports. Without its module a call is logged as an error and otherwise does
// nothing.
struct SDKDebug {
  // A second mode would also need a change in SDKDebug::Init, whose log line names Bugly whatever
  // the mode.
  enum class Mode : int32_t { Bugly };
  using Text = const std::string&;

  static bool CheckInst() { return SDKMgr::HasSDK("SDKDebug"); }
  static void Init(Mode mode, Text appid, bool debugMode);
  static void ReportException(Mode mode, Text errName, Text errMsg, Text errStack);
  static void ReportSystemException(Mode mode, const std::exception& e, Text extraMsg);
};

namespace SDebug {
class Proxy : public ProxyBase<SDKDebug::Mode, Proxy> {
 public:
  using ProxyBase::ProxyBase;
  using Text = SDKDebug::Text;
  virtual void Init(Text, bool) {}
  virtual void ReportException(Text, Text, Text) {}
  virtual void ReportSystemException(const std::exception&, Text) {}
};
}  // namespace SDebug

}  // namespace QVW
