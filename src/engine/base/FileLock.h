// A file that one holder has at a time, of all programs on this machine. It is free again when its holder
// ends, however that happens.
#pragma once

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <thread>

namespace Engine {

class FileLock {
 public:
  enum class Patience { Waits, WaitsAMoment, Asks };  // a moment: its last holder may be about to end

  // Makes the file, and the folder that it needs.
  explicit FileLock(const std::filesystem::path& path, Patience patience = Patience::Waits) {
    std::error_code ignored;
    std::filesystem::create_directories(path.parent_path(), ignored);
    file = open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    auto isFree = [&] { return flock(file, patience == Patience::Waits ? LOCK_EX : LOCK_EX | LOCK_NB) == 0; };
    isTaken = file >= 0 && !isFree() && errno == EWOULDBLOCK;
    for (int32_t tries = patience == Patience::WaitsAMoment ? 300 : 0; isTaken && tries > 0; tries--) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      isTaken = !isFree();
    }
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
