// Writes received messages into the log, field by field, while Debug::enableLogMsgModule is on.
#pragma once

#include "schema/IMessage.h"

namespace HotFix_Project {

struct DebugMsgExtend {
  static void PrintRecivedMsgProperties(const IMessage& message, int32_t msgModule, int32_t msgId);
};

}  // namespace HotFix_Project
