/*
 * Makes a folder and strips group and other permissions from it and its contents; failures are
 * passed over.
 */
#include "engine/base/PrivateFolder.h"

#include <filesystem>

namespace Engine {

void KeepPrivate(const std::string& folder) {
  namespace fs = std::filesystem;
  std::error_code ignored;
  fs::create_directories(folder, ignored);
  fs::permissions(folder, fs::perms::owner_all, ignored);
  for (fs::recursive_directory_iterator entry(folder, ignored), end; entry != end; entry.increment(ignored)) {
    const fs::file_status found = entry->symlink_status(ignored);
    // fs::permissions follows links, so a link is skipped, or its target would be changed instead.
    if (fs::is_symlink(found) ||
        (found.permissions() & (fs::perms::group_all | fs::perms::others_all)) == fs::perms::none)
      continue;
    fs::permissions(*entry, found.permissions() & fs::perms::owner_all, ignored);
  }
}

}  // namespace Engine
