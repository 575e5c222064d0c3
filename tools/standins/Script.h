// What the stand-in servers do, written as JSON. Messages stand under the name of their class:
//
//   {
//     "gameServer": {
//       "answer": {"CgItemUse": {"GcItemUse": {}, "changes": {"id": 5}}},
//       "push": [{"every": 30, "GcSendMsgToPlayer": {}}],
//       "delay": 0.1, "cutAfter": 5000, "spoilAt": 700
//     },
//     "gateway": {"answer": {"AuthReq": {"AuthAck": {"errCode": 0}}}}
//   }
#pragma once

#include "engine/base/Json.h"
#include "tools/standins/GameServer.h"
#include "tools/standins/Gateway.h"

namespace StandIns {

class Script {
 public:
  // Throws std::runtime_error on a class that there is not.
  Script(const Engine::Json& script, GameServer& gameServer, Gateway& gateway);

  // Sends the messages that are due; called again and again.
  void PushWhatIsDue();

 private:
  struct Regular {
    std::function<void()> push;
    double every, next;
  };
  std::vector<Regular> regulars;
};

}  // namespace StandIns
