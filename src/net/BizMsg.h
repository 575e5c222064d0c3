// What the game code hears of the game server: a reply, a refusal, or news that nobody asked for.
#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "schema/IMessage.h"

namespace Game::Net::Msg {

struct BizMsg {
  int32_t Type = 0;  // the message id
  IMessage Body;     // none for a message that is not in the table, or a reply without one
  IMessage Request;  // what it answers; none for what the server tells by itself
  bool IsRefusal() const;
};

}  // namespace Game::Net::Msg

namespace Game::Net {

using MsgHandlerCallback = Engine::Callback<const Msg::BizMsg&>;
using Answered = std::function<void(const Msg::BizMsg&)>;

}  // namespace Game::Net
