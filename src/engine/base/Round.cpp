/*
 * Stores the current exception if it is the first, otherwise logs it.
 */
#include "engine/base/Round.h"

#include "engine/base/Log.h"

namespace Engine {

void Round::Keep() {
  if (first) {
    LogCaughtException("After another failure of the same round");
  } else {
    first = std::current_exception();
  }
}

}  // namespace Engine
