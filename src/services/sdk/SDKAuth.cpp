/*
 * Exchanges a platform login for an access token and keeps the service's last answer for each
 * platform. A renewal or login first runs in SDKLogin; its success leads to Authorize, whose reply
 * is parsed, stored, announced as an event and then told to the caller. Binding an account chains
 * all of these, asks for the account's characters and links it when there are none. The client key
 * and the device id must be set through Initalize beforehand, since later steps read them from
 * shared state.
 */
#include "services/sdk/SDKAuth.h"

#include <map>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/device/Http.h"
#include "gateway/platform/Foundation.h"
#include "gateway/platform/Names.h"
#include "services/sdk/SDKEventManager.h"

namespace QVW {

using Engine::Json;
using QV::Names;
using QVW::Login::DebugProxy;
using enum QVW::Login::ResultCode;

namespace {

// The answers are kept by platform, while mLastPlatform names the one that last brought a token;
// AccessToken needs both. TmpAccessToken is set from outside and is used when there is no such
// answer.
struct State {
  std::string mClientKey, TmpAccessToken;
  std::map<SDKAuth::Platform, SDKAuth::JsonAuthResponse> mJsonAuthResponses;
  SDKAuth::Platform mLastPlatform{};
};
constinit Engine::Global<State> state;

// An answer as the log and listeners may have it.
std::string WithoutSecrets(std::string answer) {
  // Blanks the values and keeps the names: {"access_token":"abc","x":1} becomes
  // {"access_token":"","x":1}. It works on the raw text, not on parsed JSON, so that a body that
  // does not parse can be shown as well.
  for (std::string_view name : {"\"access_token\"", "\"account_password\""}) {
    for (size_t place = answer.find(name); place != answer.npos; place = answer.find(name, place)) {
      place += name.size();
      // Steps over the colon and white space to the first character of the value; when nothing
      // follows the name, there is nothing to blank.
      size_t begin = answer.find_first_not_of(" \t\r\n:", place);
      if (begin == answer.npos) break;
      // A quoted value runs to its closing quote, which the next line includes; a bare one, such
      // as null or a number, stops before the comma or brace. In the example above the value
      // begins at 16, its closing quote is at 20, and the cut covers 16 up to 21.
      size_t end = answer[begin] == '"' ? answer.find('"', begin + 1) : answer.find_first_of(",}", begin);
      if (end != answer.npos && answer[begin] == '"') end++;
      // When no end was found, as in a body cut short, the minimum brings it back to the text's
      // length and all the rest is removed.
      answer.replace(begin, std::min(end, answer.size()) - begin, "\"\"");
    }
  }
  return answer;
}

void Tell(const SDKAuth::LoginCallBack& cb, Login::ResultCode code, const std::string& msg,
          std::any data = {}) {
  // Listeners may be empty here; SDK::Login relies on it when it passes null for the
  // authorization.
  if (cb) cb(code, msg, data);
}

SDKAuth::JsonAuthResponse Read(const Json& json) {
  SDKAuth::JsonAuthResponse answer;
  // A null token leaves the optional unset, and that alone decides later whether the authorization
  // counts as a success.
  if (const Json& token = json["access_token"]; !token.IsNull()) answer.access_token = token.AsText();
  answer.account_id_str = json["account_id_str"].AsText();
  answer.account_id = json["account_id"].AsText();
  answer.account_name = json["account_name"].AsText();
  answer.account_password = json["account_password"].AsText();
  // Without the field the -1 from the declaration stays.
  if (json.Has("expire_at")) answer.expire_at = json["expire_at"].AsInt();
  for (const Json& scope : json["allowed_scopes"].Items()) answer.allowed_scopes.push_back(scope.AsText());
  return answer;
}

void HandleAuthJsonStructure(SDKAuth::Platform platform, const std::string& body,
                             const SDKAuth::LoginCallBack& cb) {
  // Only this blanked form goes into the log, the events and the messages to listeners; the raw
  // body is used for parsing alone.
  std::string shown = WithoutSecrets(body);
  std::string complaint = "token is empty or json Serialization error\n json = " + shown;
  Json json;
  // A body that cannot be parsed returns before anything is stored, so an earlier answer for the
  // platform stays in force.
  try {
    json = Json::Parse(body);
  } catch (const std::runtime_error& mistake) {
    SDKEventManager::FireEvent(SDKEventType::AuthLoginFailed,
                               std::string("MSG Auth exception") + mistake.what());
    return Tell(cb, Error, complaint, std::string());
  }
  DebugProxy("HandleAuthJsonStructure:  json = " + shown);
  SDKAuth::JsonAuthResponse answer = Read(json);
  // Any body that parses replaces the old answer, even one without a token; a bare JSON null just
  // removes it.
  state->mJsonAuthResponses.erase(platform);
  if (!json.IsNull()) state->mJsonAuthResponses[platform] = answer;
  if (answer.access_token) {
    // Answer and platform are both in place before the event and the callback, so whoever they
    // wake can call AccessToken and get the new token. A refusal leaves mLastPlatform as it was.
    state->mLastPlatform = platform;
    SDKEventManager::FireEvent(SDKEventType::AuthLoginSuccess);
    return Tell(cb, OK, "success", *answer.access_token);
  }
  std::string error = "HandleAuthJsonStructure: error = " + shown;
  SDKEventManager::FireEvent(SDKEventType::AuthLoginFailed, error);
  Tell(cb, Error, complaint, std::string());
  DebugProxy(error);
}

// The steps of joining an account

void AcoountLink(const SDKAuth::LoginCallBack& cb) {
  DebugProxy("SDKAuth.AcoountLink init!");
  // Joins two identities: the access token is the anonymous account's, while user and password
  // come from the current login, such as "facebook:42" for user id 42. The values are left in
  // Names as attributes, and the request below lists which of them to send.
  Names::SetAttribute("access_token",
                      SDKAuth::Answer(SDKAuth::Platform::Anonymous).access_token.value_or(""));
  Names::SetAttribute("for_user", "me");
  Names::SetAttribute("user", "facebook:" + Login::TheAccount().mUserId);
  Names::SetAttribute("password", Login::TheAccount().mToken);
  Names::PfRequestPost("auth2", "/account_link", {"access_token", "for_user", "user", "password"},
                       [cb](const std::string* body) {
                         if (!body) return DebugProxy("AccountLink: error in account link ");
                         // Starts as false, so a reply that does not parse is reported as an
                         // error.
                         bool success = false;
                         try {
                           success = Json::Parse(*body)["success"].AsBool();
                         } catch (const std::runtime_error&) {
                         }
                         DebugProxy("AccountLink: receive: " + WithoutSecrets(*body));
                         DebugProxy(success ? "SDKAuth.AcoountLink Success!" : "SDKAuth.AcoountLink failed!");
                         Tell(cb, success ? OK : Error,
                              success ? "MSG: ActionAccountLink success" : "MSG: ActionAccountLink Error");
                       });
}

void BindAcoountAction(SDKAuth::Platform platform, const SDKAuth::LoginCallBack& cb) {
  DebugProxy("SDKAuth.Find account  init!");
  // Reads the stored answer, so the platform must have been authorized before; otherwise token, id
  // and name are all sent empty.
  SDKAuth::JsonAuthResponse account = SDKAuth::Answer(platform);
  // Each value is escaped, since an & or = inside an account name would break up the query.
  std::string query = "access_token=" + Engine::EscapeForAddress(account.access_token.value_or("")) +
                      "&account_id=" + Engine::EscapeForAddress(account.account_id) +
                      "&account_name=" + Engine::EscapeForAddress(account.account_name);
  Names::PfRequest("gateway", "/characters", query, [cb](const std::string* body) {
    if (!body) {
      DebugProxy("SDKAuth.Find account  failed!");
      return Tell(cb, Error, "Msg Account has charactor");
    }
    DebugProxy("FindAccount: receive: " + WithoutSecrets(*body));
    bool hasAccount = false;
    try {
      hasAccount = Json::Parse(*body)["characters"].Count() > 0;
    } catch (const std::runtime_error&) {
    }
    DebugProxy("SDKAuth.Find account success!");
    // An account with no characters goes on to the link, which then answers the callback. One that
    // has some is not joined, and the callback gets Error with false as its data.
    if (!hasAccount) return AcoountLink(cb);
    DebugProxy("SDKAuth.Find account  failed!");
    Tell(cb, Error, "NOChatactor", false);
  });
}

}  // namespace

void SDKAuth::Initalize(Platform platform, const LoginCallBack& cb, const std::string& udid,
                        const std::string& clientKey, bool isDebug) {
  // Kept for the authorizations that follow a platform login, which read the key from the state
  // when that login has succeeded.
  state->mClientKey = clientKey;
  Names::SetAttribute("udid", udid);
  SDKLogin::Init(platform, cb, "", "", isDebug);
}

bool SDKAuth::Authorize(Platform platform, const std::string& user, const std::string& password,
                        const std::string& client_key, LoginCallBack cb) {
  bool isAnonymous = platform == Platform::Anonymous;
  // An anonymous user is told apart by the device: user "guest" with udid "X1" is sent as
  // "guest:X1". The udid is the one Initalize stored, so that has to come first.
  Names::SetAttribute("user", isAnonymous ? user + ":" + Names::GetAttribute("udid") : user);
  Names::SetAttribute("password", password);
  Names::SetAttribute("client_key", client_key);
  Names::PfRequestPost("auth2", isAnonymous ? "/authorize_anonymous" : "/authorize",
                       {"client_id", "user", "password", "scope", "device_id", "udid", "client_key"},
                       [platform, cb = std::move(cb)](const std::string* body) {
                         if (!body) return DebugProxy("auth: error in translating ");
                         HandleAuthJsonStructure(platform, *body, cb);
                         DebugProxy("auth: receive: " + WithoutSecrets(*body));
                       });
  // Says only that the request was handed over; how it ended is told through the callback.
  return true;
}

namespace {

// What a platform login is followed by.
SDKAuth::LoginCallBack ThenAuthorize(const char* what, SDKAuth::Platform platform, SDKAuth::LoginCallBack cb,
                                     SDKAuth::LoginCallBack authCB) {
  return [=](Login::ResultCode code, const std::string& msg, const std::any& data) {
    // Called without a check, so this listener must be set, whereas authCB may be empty. It hears
    // of the platform login before the authorization starts.
    cb(code, msg, data);
    if (code != OK) return DebugProxy(std::string("SDKAuth.") + what + " Faild! err = " + msg);
    DebugProxy(std::string("SDKAuth.") + what + " Success!");
    // User and password are asked for only now, after the login has succeeded.
    SDKAuth::Authorize(platform, SDKLogin::GetUser(platform), SDKLogin::GetPassword(platform),
                       state->mClientKey, authCB);
  };
}

}  // namespace

void SDKAuth::RefreshAccessToken(Platform platform, const LoginCallBack& cb, const LoginCallBack& authCB) {
  SDKLogin::RefreshAccessToken(platform, ThenAuthorize("RefreshAccessToken", platform, cb, authCB), false);
}
void SDKAuth::Login(Platform platform, const LoginCallBack& cb, const LoginCallBack& authCB) {
  SDKLogin::Login(platform, ThenAuthorize("Login", platform, cb, authCB), false, "");
}

// The callbacks are built last step first, since each one captures the next. The run itself goes
// from Initalize to a token renewal, with a full login if the renewal fails, and then from the
// authorization to BindAcoountAction.
void SDKAuth::BindAcoount(Platform platform, const LoginCallBack& cb) {
  LoginCallBack bind = [=](auto, const auto&, const auto&) { BindAcoountAction(platform, cb); };
  LoginCallBack loggedIn = [](auto code, const auto&, const auto&) {
    DebugProxy(code == Error ? "登录失败." : "登录成功.");
  };
  LoginCallBack refreshed = [=](auto code, const auto&, const auto&) {
    // Success needs no further step here: the authorization that follows it calls bind. After an
    // Error no authorization is started, so the new login is given bind in its turn.
    if (code != Error) return DebugProxy("token 刷新成功");
    DebugProxy("token 刷新失败,登录开始.");
    Login(platform, loggedIn, bind);
  };
  std::vector<std::string> ids = QV::Foundation::OpenUUIDs();
  auto initialized = [=](auto code, const auto&, const auto&) {
    if (code == Error) return DebugProxy("登录初始化 失败");
    DebugProxy(" 登录初始化成功, token 刷新开始");
    RefreshAccessToken(platform, refreshed, bind);
  };
  // Hands the stored key back in, because Initalize overwrites it with whatever it is given.
  // Without a device id the udid is empty.
  Initalize(platform, initialized, ids.empty() ? "" : ids[0], state->mClientKey, true);
}

SDKAuth::JsonAuthResponse SDKAuth::Answer(Platform platform) {
  auto found = state->mJsonAuthResponses.find(platform);
  if (found != state->mJsonAuthResponses.end()) return found->second;
  DebugProxy("not get AccessToken, auth is not success");
  return {};
}

std::string SDKAuth::AccessToken() {
  auto found = state->mJsonAuthResponses.find(state->mLastPlatform);
  // Once an answer is stored for the last platform it is the one used, even if it holds no token;
  // the text is then empty and not the temporary token.
  if (found != state->mJsonAuthResponses.end()) return found->second.access_token.value_or("");
  DebugProxy("not get AccessToken, auth is not success");
  return state->TmpAccessToken;
}
std::string SDKAuth::TmpAccessToken() { return state->TmpAccessToken; }
void SDKAuth::SetTmpAccessToken(const std::string& token) { state->TmpAccessToken = token; }

}  // namespace QVW
