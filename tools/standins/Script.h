// What the stand-in servers do, written as JSON. Messages stand under the name of their class:
//
//   {
//     "gameServer": {
//       "answer": {"CgItemUse": {"GcItemUse": {}, "changes": {"id": 5}}},
//       "push": [{"every": 30, "GcSendMsgToPlayer": {}}],
//       "delay": 0.1, "cutAfter": 5000, "spoilAt": 700, "isSilent": false, "isGarbled": false,
//       "secondsPerByte": 0
//     },
//     "gateway": {"answer": {"AuthReq": {"AuthAck": {"errCode": 0}}}}
//   }
#pragma once

#include "engine/base/Json.h"
#include "tools/standins/GameServer.h"
#include "tools/standins/Gateway.h"

namespace Schema {
struct File;
}

namespace StandIns {

// The message among the members of a JSON object, which stands under its class. Members in lower case say
// something about it. Throws std::runtime_error on a class that there is not.
IMessage MessageIn(const Engine::Json& json, const Schema::File& file);
Engine::Json AsJson(const IMessage& message);  // as it would stand there
// The same, in objects without the members that are like that.
Engine::Json Without(const Engine::Json& value, const std::function<bool(const Engine::Json&)>& isLeftOut);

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
