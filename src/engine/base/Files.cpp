/*
 * Reads whole files, replaces them by way of a fresh file beside them, and checks names that come
 * from outside. ReplaceFile writes and syncs the fresh file, gives the old one its second name if
 * asked to, and only then renames the new one over it. If the process dies before that, the fresh
 * file stays behind under a marked name, by which RemoveLeftovers finds it. Failures are told by
 * the result, with errno kept through the cleanup.
 */
#include "engine/base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>

namespace Engine {

namespace {

class Descriptor {
 public:
  explicit Descriptor(int number) : number(number) {}
  ~Descriptor() {
    // close may change errno, which the caller still wants to read.
    int reason = errno;
    if (number >= 0) close(number);
    errno = reason;
  }
  Descriptor(const Descriptor&) = delete;
  const int number;
};

constexpr std::string_view leftoverMark = ".new-XXXXXX";  // in which the last six letters are drawn

// A second name costs nothing, and at no moment is there no file. Where a disk knows no second names, the
// file is moved.
void KeepAs(const std::string& file, const std::string& kept) {
  std::error_code ignored;
  // link refuses a name that exists, so the earlier kept file has to go first.
  std::filesystem::remove_all(kept, ignored);
  if (link(file.c_str(), kept.c_str()) != 0) std::rename(file.c_str(), kept.c_str());
}

// A file is as private as the folder in which it lies.
mode_t ModeIn(const std::filesystem::path& folder) {
  struct stat facts{};
  const bool isKnown = stat(folder.empty() ? "." : folder.c_str(), &facts) == 0;
  // Execute bits and writing by others are masked out: a folder of 0755 gives 0644, one of 0700
  // gives 0600. An unknown folder counts as private.
  return isKnown ? facts.st_mode & 0644 : 0600;
}

bool WriteAll(int file, std::span<const uint8_t> bytes) {
  while (!bytes.empty()) {
    ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes = bytes.subspan(written);
  }
  // The bytes must be on the disk before the rename, or a crash could leave the new name with
  // incomplete contents.
  return fsync(file) == 0;
}

}  // namespace

std::optional<Bytes> ReadFile(const std::string& file) {
  Descriptor open(::open(file.c_str(), O_RDONLY | O_CLOEXEC));
  struct stat facts{};
  if (open.number < 0 || fstat(open.number, &facts) != 0) return std::nullopt;
  // A folder can be opened for reading too, so it is turned away here.
  if (!S_ISREG(facts.st_mode)) {
    errno = EISDIR;
    return std::nullopt;
  }
  Bytes bytes(facts.st_size);
  size_t filled = 0;
  while (filled < bytes.size()) {
    ssize_t got = read(open.number, bytes.data() + filled, bytes.size() - filled);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) return std::nullopt;
    // The file has become shorter since its size was asked; the resize below cuts off the unfilled
    // rest. What was added since then is not read.
    if (got == 0) break;
    filled += got;
  }
  bytes.resize(filled);
  return bytes;
}

bool ReplaceFile(const std::string& file, std::span<const uint8_t> bytes, const std::string& keepOldAs) {
  std::error_code ignored;
  std::filesystem::path folder = std::filesystem::path(file).parent_path();
  if (!folder.empty()) std::filesystem::create_directories(folder, ignored);
  // A name of its own, so that two writers never mix their bytes.
  std::string fresh = file + std::string(leftoverMark);
  bool written;
  {
    // Puts the drawn letters into fresh itself, which the rename and unlink below rely on. The
    // file lies in the target's folder, since a rename cannot cross file systems.
    Descriptor open(mkostemp(fresh.data(), O_CLOEXEC));
    if (open.number < 0) return false;
    written = fchmod(open.number, ModeIn(folder)) == 0 && WriteAll(open.number, bytes);
  }
  if (written && !keepOldAs.empty()) KeepAs(file, keepOldAs);
  if (written && std::rename(fresh.c_str(), file.c_str()) == 0) return true;
  int reason = errno;
  unlink(fresh.c_str());
  errno = reason;
  return false;
}

bool ReplaceFile(const std::string& file, std::string_view text, const std::string& keepOldAs) {
  return ReplaceFile(file, AsBytes(text), keepOldAs);
}

std::string FreeName(const std::string& name) {
  std::string free = name;
  std::error_code ignored;
  // Looks at the link itself, so a link that leads nowhere also counts as taken. The name is only
  // found, not reserved.
  for (int32_t number = 2; std::filesystem::exists(std::filesystem::symlink_status(free, ignored)); number++)
    free = name + std::to_string(number);
  return free;
}

void RemoveLeftovers(const std::string& file) {
  const std::filesystem::path whole(file);
  // For "save.json" this is "save.json.new-". A replacement under way has a file of that kind too,
  // so this must not run while another writer replaces the same file.
  const std::string start =
      whole.filename().string() + std::string(leftoverMark.substr(0, leftoverMark.find('X')));
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(whole.parent_path(), ignored)) {
    const std::string name = entry.path().filename().string();
    if (name.starts_with(start)) std::filesystem::remove(entry, ignored);
  }
}

std::optional<std::string> FileInside(const std::string& folder, std::string_view name) {
  std::filesystem::path path(name);
  // A zero byte would end the name early in system calls that take C strings.
  if (name.empty() || path.is_absolute() || name.find('\0') != name.npos || name.find('\\') != name.npos)
    return std::nullopt;
  // Compares whole steps: "a/../b" is refused, "a..b" is not.
  for (const std::filesystem::path& step : path)
    if (step == "..") return std::nullopt;
  return folder + "/" + std::string(name);
}

}  // namespace Engine
