// A button of the page of dialogs.
#pragma once

#include <span>

namespace HotFix_Project {

struct DialogEntry {
  const char* caption;
  void (*action)();
};
using DialogEntries = std::span<const DialogEntry>;

}  // namespace HotFix_Project
