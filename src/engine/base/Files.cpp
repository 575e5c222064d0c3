#include "engine/base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <utility>

#include "engine/base/Text.h"

namespace Engine {

namespace {

[[noreturn]] void Fail(const std::string& file, const char* what) {
  throw std::runtime_error(file + " " + what + ": " + std::strerror(errno));
}

class OpenFile {
 public:
  OpenFile(const std::string& file, int flags, const char* purpose)
      : name(file), descriptor(open(file.c_str(), flags | O_CLOEXEC, 0600)) {
    if (descriptor < 0) Fail(name, purpose);
  }
  OpenFile(const OpenFile&) = delete;
  ~OpenFile() {
    if (descriptor >= 0) close(descriptor);
  }

  template <class Content>
  Content ReadAll() {
    struct stat facts {};
    if (fstat(descriptor, &facts) != 0) Fail(name, "cannot be read");
    if (!S_ISREG(facts.st_mode)) throw std::runtime_error(name + " cannot be read: It is no file");
    Content content;
    content.resize(static_cast<size_t>(facts.st_size));
    size_t count = 0;
    while (count < content.size()) {
      ssize_t got = read(descriptor, &content[count], content.size() - count);
      if (got < 0 && errno == EINTR) continue;
      if (got < 0) Fail(name, "cannot be read");
      if (got == 0) break;
      count += static_cast<size_t>(got);
    }
    content.resize(count);
    return content;
  }

  void WriteAll(std::string_view content) {
    while (!content.empty()) {
      ssize_t written = write(descriptor, content.data(), content.size());
      if (written < 0 && errno == EINTR) continue;
      if (written < 0) Fail(name, "cannot be written");
      content.remove_prefix(static_cast<size_t>(written));
    }
    if (fsync(descriptor) != 0) Fail(name, "cannot be written");
    // A full disk may show only here.
    if (close(std::exchange(descriptor, -1)) != 0) Fail(name, "cannot be written");
  }

 private:
  const std::string& name;
  int descriptor;
};

}  // namespace

std::string ReadText(const std::string& file) {
  return OpenFile(file, O_RDONLY, "cannot be opened").ReadAll<std::string>();
}
std::vector<uint8_t> ReadBytes(const std::string& file) {
  return OpenFile(file, O_RDONLY, "cannot be opened").ReadAll<std::vector<uint8_t>>();
}

void ReplaceFile(const std::string& file, std::string_view content) {
  std::string folder = std::filesystem::path(file).parent_path().string();
  if (!folder.empty()) MakeFolder(folder);
  std::string half = file + ".new";
  try {
    OpenFile(half, O_WRONLY | O_CREAT | O_TRUNC, "cannot be written").WriteAll(content);
    if (std::rename(half.c_str(), file.c_str()) != 0) Fail(file, "cannot be replaced");
  } catch (...) {
    unlink(half.c_str());
    throw;
  }
  // The new name lasts once the folder is on the disk; some file systems have no such call.
  int place = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (place < 0) return;
  fsync(place);
  close(place);
}

bool FileExists(const std::string& file) {
  std::error_code ignored;
  return std::filesystem::is_regular_file(file, ignored);
}

void RemoveFile(const std::string& file) {
  if (unlink(file.c_str()) != 0 && errno != ENOENT) Fail(file, "cannot be removed");
}

void MakeFolder(const std::string& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  if (error) throw std::runtime_error(folder + " cannot be made: " + error.message());
}

std::vector<std::string> ListFolder(const std::string& folder) {
  std::vector<std::string> names;
  std::error_code error;
  for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
       entry.increment(error))
    names.push_back(entry->path().filename().string());
  std::sort(names.begin(), names.end());
  return names;
}

std::string JoinInside(const std::string& folder, std::string_view name) {
  std::vector<std::string> parts = Split(name, "/");
  bool wrong = name.find_first_of(std::string_view("\\\0", 2)) != std::string_view::npos;
  for (const std::string& part : parts) wrong = wrong || part.empty() || part == "." || part == "..";
  if (wrong) throw std::runtime_error("\"" + std::string(name) + "\" is no name of a file in " + folder);
  return folder + "/" + std::string(name);
}

}  // namespace Engine
