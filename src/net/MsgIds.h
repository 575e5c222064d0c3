// The ids of the game server's messages. The constants, MsgIds::CgItemUse and the others, are generated.
#pragma once

#include "schema/IMessage.h"

namespace Game::Protocols::MsgIds {

// Fills the table; once, before the first message is sent.
void Init();
// 0, and a line in the log, for a class that is not in the table.
int32_t GetMsgId(const Schema::Description& msgType);

}  // namespace Game::Protocols::MsgIds
