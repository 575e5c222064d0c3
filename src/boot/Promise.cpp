/*
 * Turns promise states and caught errors into text for messages.
 */
#include "boot/Promise.h"

namespace HotFix {

const char* ToText(PromiseState state) {
  // In the order of PromiseState, whose value is the index.
  constexpr const char* names[] = {"Pending", "Rejected", "Resolved"};
  return names[static_cast<int32_t>(state)];
}

std::string MessageOf(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& exception) {
    return exception.what();
  } catch (...) {
    return "unknown error";
  }
}

}  // namespace HotFix
