/*
 * Finds out where the gateway is and stores what the entrance tells. EntranceReq asks the entrance
 * first; if it is silent, AskElsewhere tries the stored configuration address and then looks for a
 * new one through the name servers. Each request is a Step, filled by Ask and shared with the
 * routine that awaits it. Answers end in OnEntranceAck, which stores the values and tells the
 * listeners. NeedDoEntranceReq is cleared at the start and set again when no usable address came
 * of it.
 */
#include "gateway/platform/Entrance.h"

#include <memory>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/RoutineMgr.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Http.h"
#include "gateway/platform/AppInfo.h"
#include "gateway/platform/PlatformUtils.h"
#include "model/PlayerGameInfo.h"
#include "ui/dialogs/NoticeGameData.h"

namespace QVW {

using Engine::Json;
using Engine::Log;
using Engine::LogError;
using Game = ::Frame::Entrance;

namespace {

constexpr double answerTime = 3;  // seconds for each request
constexpr double pause = 1;       // before the next place is asked

struct State {
  bool NeedDoEntranceReq = true;
  Engine::Event<const Json&> OnEntrance;
};
constinit Engine::Global<State> state;

// A request of the chain, and what came of it.
struct Step {
  const char *failed, *empty;  // for the log
  std::string url;
  std::string body = "", error = "";
  bool Worked() const { return !body.empty(); }
};
using StepRef = std::shared_ptr<Step>;

// A routine returns no value, so the result is left in the step. Both sides hold it by shared
// pointer, which keeps it alive across the wait.
Engine::Routine Ask(StepRef step) {
  auto answer = Engine::Send({.address = step->url, .timeout = answerTime});
  Engine::Wait wait = Engine::WaitWhile([answer] { return !answer->done; });
  co_await wait;
  step->error = answer->error;
  // The body is taken only without an error. A failed request and an empty answer therefore both
  // count as not having worked.
  if (step->error.empty()) step->body = answer->Text();
  if (!step->error.empty())
    LogError(step->failed + step->error);
  else if (step->body.empty())
    LogError(step->empty + step->url);
}

std::string ClientID() { return "client_id=" + AppInfo::GameID() + ":" + AppInfo::Version(); }
std::string Query() { return "?" + ClientID() + "&bundle_id=" + AppInfo::BundleID(); }

// None when it is no JSON object, which is logged.
Json ObjectIn(const std::string& body, const char* heading, const char* complaint) {
  Log(heading + body);
  try {
    Json json = Json::Parse(body);
    // Valid JSON of another kind, such as a list or a number, falls through to the same complaint
    // as a parse error.
    if (json.GetKind() == Json::Kind::Object) return json;
  } catch (const std::runtime_error&) {
  }
  LogError(complaint + body);
  return nullptr;
}

std::optional<GateAddress> AddressIn(const std::string& text) {
  std::vector<std::string> parts = Engine::Split(text, ":");
  std::optional<int32_t> port = parts.size() == 2 ? Engine::ParseInt32(parts[1]) : std::nullopt;
  // Accepts host:7001. Refused are a text without a port, an empty host, ports 0 and 70000, and a
  // text with more than one colon, so a bare IPv6 address does not pass.
  if (!port || parts[0].empty() || *port <= 0 || *port > 0xFFFF) return std::nullopt;
  return GateAddress{parts[0], *port};
}

void OnEntranceAck(const std::string& body) {
  Json json = ObjectIn(body, "OnEntranceAck:", "");
  for (const Json::Member& member : json.Members()) {
    // Each member is stored as text under its own name, to be read back with GetEntranceInfo. A
    // null result of ObjectIn has no members, and nothing is stored.
    const std::string value = member.value.AsText();
    if (member.name == "gate_addr" && !AddressIn(value)) {
      LogError("Bad gate addr: " + value);  // the last good one stays
    } else {
      Game::SetEntranceInfo(member.name, value);
    }
  }
  if (json.IsNull()) return;
  try {
    // Called after the loop, so listeners find the new values stored. An exception from one of
    // them is logged here and does not end the routine that brought the answer.
    state->OnEntrance(json);
  } catch (...) {
    Engine::LogCaughtException("TryPraseEntrance");
  }
}

// The name servers of the live environment, in the answer's order.
std::vector<std::string> NameServers(const std::string& body) {
  std::vector<std::string> servers;
  Json groups = ObjectIn(body, "OnEveAck:", "OnEveAck. json content error; ");
  for (const Json::Member& group : groups.Members()) {
    std::string name = group.value["servers"]["name"].AsText();
    if (group.value["env"].AsText() == "gold" && !name.empty()) servers.push_back(name);
  }
  if (servers.empty()) LogError("OnEveAck. No Server");
  return servers;
}

// Where a name server says that the gateway's configuration is; empty when it does not say enough.
std::string ConfigAddress(const std::string& body) {
  Json json = ObjectIn(body, "OnNameAck:", "OnNameAck json content error:");
  // Without one of these four the address would have a gap, so nothing is built.
  for (const char* member : {"schema", "host", "https_port", "path"})
    if (!json.Has(member)) return "";
  if (json["schema"].AsText().find("https") == std::string::npos) return "";
  // With host h, https_port 443 and path p the address ends in h:443/p/client/config. An empty
  // path adds no slash of its own: h:443/client/config.
  std::string path = json["path"].AsText();
  return Engine::Format("https://{0}:{1}{2}/client/config",
                        {json["host"].AsText(), json["https_port"].AsText(), path.empty() ? "" : "/" + path});
}

// Asks the name servers, one after the other, for a new configuration address.
Engine::Routine FindConfigAddress(std::shared_ptr<std::string> address) {
  auto eve =
      std::make_shared<Step>(Step{"EveReq: ", "Eve Get Empty - ", AppInfo::EveUrl() + "?" + ClientID()});
  Engine::Routine askEve = Ask(eve);
  co_await std::move(askEve);
  // The address stays empty, which AskElsewhere takes as the end of the search.
  if (!eve->Worked()) co_return;
  for (const std::string& server : NameServers(eve->body)) {
    std::string url = server + "/locate?" + ClientID() + "&service=gateway";
    Log("NameReq:" + url);
    auto name = std::make_shared<Step>(Step{"NameReq: ", "NameReq: Server Get Empty - ", url});
    Engine::Routine askName = Ask(name);
    co_await std::move(askName);
    if (name->Worked()) {
      *address = ConfigAddress(name->body);
      // The first server that answers ends the search, even if ConfigAddress could make nothing of
      // its answer. Only a silent one passes the turn to the next.
      co_return;
    }
    co_await Engine::Seconds(pause);
  }
}

// Asks the address that worked before, and as long as it is silent, the name servers for another one.
Engine::Routine AskElsewhere() {
  // Each round asks the stored address and, on silence, replaces it and starts over. The loop ends
  // with an answer or when no new address is found.
  while (true) {
    std::string url = Game::EntranceEveUrl() + Query();
    Log("EveEntranceReq: " + url);
    auto config = std::make_shared<Step>(Step{"EveEntranceReq:", "Entrance Get Empty - ", url});
    Engine::Routine askConfig = Ask(config);
    co_await std::move(askConfig);
    if (config->Worked()) {
      // Even an answer that can't be read ends the search; EntranceReq then checks whether a
      // gateway address is known.
      OnEntranceAck(config->body);
      co_return;
    }
    co_await Engine::Seconds(pause);
    auto address = std::make_shared<std::string>();
    Engine::Routine find = FindConfigAddress(address);
    co_await std::move(find);
    if (address->empty()) {
      // Lets whoever checks the flag begin the whole request anew.
      state->NeedDoEntranceReq = true;
      co_return;
    }
    // The next round reads this address back through EntranceEveUrl.
    Game::SetEntranceEveUrl(*address);
  }
}

}  // namespace

Engine::Routine Entrance::EntranceReq() {
  // Cleared before the first wait, so that code which checks the flag meanwhile does not see
  // another request as due.
  state->NeedDoEntranceReq = false;
  std::string url = AppInfo::EntranceUrl() + Query();
  Log("EntranceReq: url = " + url);
  auto entrance = std::make_shared<Step>(Step{"EntranceReq: www.error ", "EntranceReq: Get Empty ", url});
  Engine::Routine ask = Ask(entrance);
  co_await std::move(ask);
  if (entrance->Worked()) {
    OnEntranceAck(entrance->body);
  } else {
    co_await Engine::Seconds(pause);
    // Who plays on this device already, or has read that nobody answers, is left in peace.
    const bool isPlaying = HotFix_Project::PlayerGameInfo::Instance().PlayerData() != nullptr;
    if (!entrance->error.empty() && !isPlaying && !isSilenceTold)
      HotFix_Project::NoticeUtils::Tell("Try to reconnect......");
    Engine::Routine elsewhere = AskElsewhere();
    co_await std::move(elsewhere);
  }
  // Whatever was answered: without an address there is nowhere to go.
  if (!GatewayAddress()) state->NeedDoEntranceReq = true;
}

// Read from the stored text on each call. A bad gate_addr in an answer was not stored, so an
// earlier good one still counts; none at all gives nullopt.
std::optional<GateAddress> Entrance::GatewayAddress() { return AddressIn(GetEntranceInfo("gate_addr")); }

void Entrance::AskAgain() {
  constexpr const char* routine = "EntranceAgain";
  // The name keeps this to one routine at a time: a call while it still runs does nothing.
  if (!RoutineMgr::HasRoutine(routine)) RoutineMgr::StartRoutine(EntranceReq(), routine);
}

bool Entrance::NeedDoEntranceReq() { return state->NeedDoEntranceReq; }

std::string Entrance::GetEntranceInfo(const std::string& key) { return Game::GetEntranceInfo(key); }
void Entrance::SetEntranceInfo(const std::string& key, const std::string& val) {
  Game::SetEntranceInfo(key, val);
}
std::string Entrance::ClientIP() {
  // The address that the entrance reported comes first; the device's own is used until one is
  // known.
  std::string told = GetEntranceInfo("client_ip");
  return told.empty() ? NetUtils::GetIPAddress() : told;
}
Engine::Event<const Json&>& Entrance::OnEntrance() { return state->OnEntrance; }

}  // namespace QVW
