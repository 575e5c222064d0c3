// Asks the platform where the gateway is. The entrance service knows; when it is silent, the way leads over
// the address that worked before, and the name servers. What the answer says is kept on the device, so that a
// later run has an address even when nobody answers.
#pragma once

#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/GlobalValue.h"
#include "engine/base/Json.h"
#include "engine/scene/Routine.h"

namespace QVW {

struct GateAddress {
  std::string host;
  int32_t port;
};

struct Entrance {
  // One attempt, with all its detours. NeedDoEntranceReq says afterwards whether another one is needed.
  static Engine::Routine EntranceReq();
  static bool NeedDoEntranceReq();

  // What the last answer said: "gate_addr" is the gateway's "host:port"; empty when it never did.
  static std::string GetEntranceInfo(const std::string& key);
  static std::optional<GateAddress> GatewayAddress();  // none when it is no "host:port"
  static void AskAgain();                              // beside everything else: the gateway may have moved
  static void SetEntranceInfo(const std::string& key, const std::string& val);
  static std::string ClientIP();

  static Engine::Event<const Engine::Json&>& OnEntrance();  // every answer, once it is kept

  static inline Engine::GlobalValue<bool> isSilenceTold{false};  // by the login screen: no notice has to
};

}  // namespace QVW
