// Several clients may run beside servers of their own, which share one folder: who reads and writes there
// holds this meanwhile.
#pragma once

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>
#include <stdexcept>

namespace StandIns {

class FolderLock {
 public:
  explicit FolderLock(const std::filesystem::path& folder)
      : file(open((folder / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)) {
    if (file < 0 || flock(file, LOCK_EX) != 0)
      throw std::runtime_error("Nothing can be locked in " + folder.string());
  }
  FolderLock(const FolderLock&) = delete;
  ~FolderLock() { close(file); }

 private:
  int file;
};

}  // namespace StandIns
