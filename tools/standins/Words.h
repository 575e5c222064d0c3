// What the stand-in world says, in the language of whoever hears it.
#pragma once

#include <functional>

#include "engine/base/Json.h"
#include "schema/IMessage.h"

namespace StandIns {

// A message like this one, of which all texts that stand among the words are in these.
IMessage Translated(const IMessage& message, const Engine::Json& words);
// What a rule makes of it as JSON.
IMessage Rewritten(const IMessage& message, const std::function<Engine::Json(const Engine::Json&)>& rule);

}  // namespace StandIns
