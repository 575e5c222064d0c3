/*
 * Logs a message between a begin and an end line, with the time and its content, if logging is on
 * for its module. A null message gets the begin line alone, whatever the switches say.
 */
#include "Code/Framework/DebugMsgExtend.h"

#include <ctime>

#include "Code/Framework/Debug.h"
#include "engine/base/Clock.h"
#include "schema/RecordJson.h"

namespace HotFix_Project {

namespace {

std::string LocalTime() {
  std::time_t seconds = Engine::Time().LocalMilliseconds() / 1000;
  std::tm parts;
  char text[32];
  // The milliseconds are local already, so gmtime_r only splits them; localtime_r would add the
  // zone again.
  return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", gmtime_r(&seconds, &parts))};
}

}  // namespace

void DebugMsgExtend::PrintRecivedMsgProperties(const IMessage& message, int32_t msgModule, int32_t msgId) {
  std::string kind = Engine::Format(" <color=green> type={0},msgId={1}</color>========",
                                    {message ? message.Description()->fullName : "null", msgId});
  if (!message) return Debug::Log("========  Msg Begin" + kind);
  if (!Debug::enableLogMsgModule || msgModule != Debug::LogMsgModule) return;
  Debug::Log("========  Msg Begin" + kind);
  Debug::Log(LocalTime());
  Debug::Log(Schema::ToText(message));
  Debug::Log("========  Msg End" + kind);
}

}  // namespace HotFix_Project
