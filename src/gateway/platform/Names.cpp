#include "gateway/platform/Names.h"

#include "Code/Framework/core/RoutineMgr.h"
#include "Code/Framework/core/Settings.h"
#include "engine/base/Background.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Http.h"
#include "gateway/platform/Foundation.h"

namespace QV {

using Engine::Format;
using Engine::Json;

namespace {

constexpr double refreshTime = 1800;                  // seconds between two answers
constexpr double ConnectDelay[] = {10, 30, 60, 180};  // after each failure in a row
constexpr const char* services[] = {"auth2", "chat", "translate", "gateway", "message"};

// Where a service is.
struct NameResponseItem {
  std::string schema = "https", host;
  int32_t https_port = 443;
};

struct State {
  std::map<std::string, std::string> Params;
  std::map<std::string, NameResponseItem> mNameResponses;
  std::string mNamesFilePath;
};
constinit Engine::Global<State> state;

void Log(const std::string& msg) { FoundationLogger::Log(msg); }

// Tokens are for the service alone.
std::string WithoutSecrets(std::string url) {
  size_t begin = url.find("access_token=");
  if (begin == url.npos) return url;
  begin += std::string_view("access_token=").size();
  return url.replace(begin, std::min(url.find('&', begin), url.size()) - begin, "...");
}

// "name." and the services stand before the environment's domain, which may name a port of its own.
NameResponseItem ServiceAt(Names::Env env, const std::string& service) {
  static constexpr size_t places[] = {2, 0, 1};  // gold, beta and dev, in a list of Beta, Dev and Gold
  const std::vector<std::string>& domains = HotFix::TheSettings().serviceDomains;
  size_t place = std::min(places[static_cast<size_t>(env)] + 1, domains.size());
  std::vector<std::string> domain = Engine::Split(place > 0 ? domains[place - 1] : "", ":");
  NameResponseItem item{.host = service + "." + domain[0]};
  if (domain.size() > 1) item.https_port = Engine::ParseInt32(domain[1]).value_or(443);
  return item;
}

std::string AddressOf(const NameResponseItem& item) {
  return Format("{0}://{1}:{2}/", {item.schema, item.host, item.https_port});
}

Json ParsedOrNull(const std::string& text) {
  try {
    return Json::Parse(text);
  } catch (const std::runtime_error& mistake) {
    Log(std::string("Get Name: ") + mistake.what());
    return nullptr;
  }
}

// What the answer lacks stays as it was.
void HandleJsonStructure(const std::string& text) {
  std::string chat = HotFix::TheSettings().chatService;
  Json answer = ParsedOrNull(chat.empty() ? text : Engine::Replace(text, chat, "chatServer"));
  for (const char* name : {"auth2", "chat", "translate", "gateway", "chatServer", "message"}) {
    const Json& told = answer["servers"][name];
    if (told["host"].AsText().empty() || told["https_port"].AsInt() <= 0) continue;
    NameResponseItem item{.host = told["host"].AsText(), .https_port = told["https_port"].AsInt()};
    if (std::string schemas = told["schema"].AsText(); !schemas.empty())
      item.schema = Engine::Split(schemas, "|")[0];
    state->mNameResponses[name] = item;
  }
}

void ReadLocalNames() {
  auto bytes = Engine::ReadFile(state->mNamesFilePath);
  if (!bytes) return Log("There is no " + state->mNamesFilePath);
  HandleJsonStructure(std::string(Engine::AsText(*bytes)));
}

void SyncListToFile(const std::string& line) {
  Engine::RunInBackground([file = state->mNamesFilePath, line] {
    if (!Engine::ReplaceFile(file, line + "\n")) Engine::LogError(file + " cannot be written");
  });
}

using AnswerRef = std::shared_ptr<const Engine::HttpAnswer>;

Engine::Routine LocateForEver(std::string url) {
  for (size_t failures = 0;;) {
    Log("Get Name Compoent: send: " + url);
    AnswerRef answer = Engine::Send({.address = url});
    Engine::Wait wait = Engine::WaitWhile([answer] { return !answer->done; });
    co_await wait;
    double pause = refreshTime;
    if (answer->error.empty()) {
      failures = 0;
      Log("Get Name: receive: " + answer->Text());
      HandleJsonStructure(answer->Text());
      SyncListToFile(answer->Text());
    } else {
      Log("Get Name Compoent: send: error in translating ");
      if (failures < std::size(ConnectDelay)) {
        pause = ConnectDelay[failures++];
      } else {
        Log("can not connect Name server");
        failures = 0;
      }
    }
    co_await Engine::Seconds(pause);
  }
}

void SendTo(const char* what, Engine::HttpRequest request, Names::Answer answer) {
  Log(what + WithoutSecrets(request.address));
  Engine::Send(std::move(request), [answer = std::move(answer)](const Engine::HttpAnswer& came) {
    if (!came.error.empty()) Log("Get Name Compoent: Error ");
    std::string text = came.Text();
    if (answer) answer(came.error.empty() ? &text : nullptr);
  });
}

void SendForm(const std::string& address, const Names::Fields& fields,
              Names::PFGeneralRequestCallBack callBack) {
  SendTo("GeneralPostRequest Post url: send url == ", Engine::HttpRequest::Form(address, fields),
         [callBack = std::move(callBack)](const std::string* content) {
           if (!callBack) return;
           callBack(content, content ? "success" : "GeneralPostRequest net work error or http error !",
                    content);
         });
}

const NameResponseItem* Find(const char* caller, const std::string& serverName) {
  auto found = state->mNameResponses.find(serverName);
  if (found != state->mNameResponses.end()) return &found->second;
  Log(std::string(caller) + " error:  unkown server" + serverName);
  return nullptr;
}

}  // namespace

void Names::Init(const std::string& GameID, const std::string&, Env env, const std::string& clientID,
                 const std::string& user, const std::string& savePath) {
  *state = {.mNamesFilePath = savePath + "/pfName.txt"};
  for (const char* service : services) state->mNameResponses[service] = ServiceAt(env, service);
  ReadLocalNames();
  state->Params = {{"scope", "auth,pay,message"},
                   {"client_id", clientID},
                   {"user", user},
                   {"device_id", Engine::TheDevice().uniqueId},
                   {"game_id", GameID}};
  std::vector<std::string> wanted(std::begin(services), std::end(services));
  wanted.push_back(HotFix::TheSettings().chatService);
  QVW::RoutineMgr::StartRoutine(
      LocateForEver(Format("{0}batchlocate?client_id={1}&services={2}&user={3}",
                           {AddressOf(ServiceAt(env, "name")), clientID, Engine::Join(wanted, ","), user})));
  GetNames(env, clientID, user);
}

void Names::GetNames(Env env, const std::string& ClientID, const std::string& User,
                     PFGeneralRequestCallBack CallBack, std::string wanted) {
  if (wanted.empty()) wanted = "auth2,chat,translate,gateway,message,fileserver";
  Log("names services = " + wanted);
  SendForm(AddressOf(ServiceAt(env, "name")) + "batchlocate",
           {{"client_id", ClientID}, {"services", wanted}, {"user", User}},
           [CallBack](bool success, const std::string& message, const std::string* content) {
             if (!CallBack) return;
             if (!success) return CallBack(false, message, content);
             bool hasServers = ParsedOrNull(*content).Has("servers");
             CallBack(hasServers, hasServers ? "初始化 names 成功!" : "初始化 names services 列表为空",
                      content);
           });
}

void Names::SetAttribute(const std::string& key, const std::string& value) { state->Params[key] = value; }
std::string Names::GetAttribute(const std::string& key) {
  auto found = state->Params.find(key);
  return found == state->Params.end() ? "" : found->second;
}

bool Names::PfRequest(const std::string& serverName, const std::string& path, const std::string& query,
                      Answer answer) {
  const NameResponseItem* server = Find("PfRequest", serverName);
  if (server)
    SendTo("PfRequest url", {.address = AddressOf(*server) + path + "?" + query}, std::move(answer));
  return server;
}

bool Names::PfRequestPost(const std::string& serverName, const std::string& path,
                          const std::vector<std::string>& forms, Answer answer) {
  const NameResponseItem* server = Find("PfRequest", serverName);
  if (!server) return false;
  Fields fields;
  for (const std::string& name : forms) fields.emplace_back(name, GetAttribute(name));
  Log(Engine::Join(forms, "\n"));
  SendTo("WebRequstPostPF Post url: send: ", Engine::HttpRequest::Form(AddressOf(*server) + path, fields),
         std::move(answer));
  return true;
}

bool Names::PFGeneralPostRequest(const std::string& serverName, const std::string& path, const Fields& fields,
                                 PFGeneralRequestCallBack callBack) {
  Log("server name == " + serverName);
  const NameResponseItem* server = Find("PFGeneralPostRequest", serverName);
  if (!server) {
    if (callBack) callBack(false, "PFGeneralPostRequest error:  unkown server" + serverName, nullptr);
    return false;
  }
  SendForm(AddressOf(*server) + path, fields, std::move(callBack));
  return true;
}

}  // namespace QV
