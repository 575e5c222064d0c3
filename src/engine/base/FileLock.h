// A file that one holder has at a time, of all programs on this machine. It is free again when its holder
// ends, however that happens.
#pragma once

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

namespace Engine {

class FileLock {
 public:
  enum class Patience { Waits, Asks };

  // Makes the file, and the folder that it needs.
  explicit FileLock(const std::filesystem::path& path, Patience patience = Patience::Waits) {
    std::error_code ignored;
    std::filesystem::create_directories(path.parent_path(), ignored);
    file = open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    const bool isHeld =
        file >= 0 && flock(file, patience == Patience::Waits ? LOCK_EX : LOCK_EX | LOCK_NB) == 0;
    isTaken = !isHeld && errno == EWOULDBLOCK;
  }
  FileLock(const FileLock&) = delete;
  ~FileLock() {
    if (file >= 0) close(file);
  }

  bool IsTaken() const { return isTaken; }  // by somebody else; a disk may also know no locks

 private:
  int file = -1;
  bool isTaken = false;
};

}  // namespace Engine
