// Whole files, and names from outside that must stay inside a folder. After a failure, errno says why.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

using Bytes = std::vector<uint8_t>;

// None when there is no such file or it cannot be read.
std::optional<Bytes> ReadFile(const std::string& file);
// Leaves the old file or the new one, never half of either, whatever happens in between; makes the folders
// that it needs. Says whether the new one is there. The old one can be kept under another name.
bool ReplaceFile(const std::string& file, std::span<const uint8_t> bytes, const std::string& keepOldAs = "");
bool ReplaceFile(const std::string& file, std::string_view text, const std::string& keepOldAs = "");
// The name itself, or the first with a number behind it that no file has: "x", "x2", "x3".
std::string FreeName(const std::string& name);
// What a program that was killed while it replaced this file has left beside it.
void RemoveLeftovers(const std::string& file);

// The file of that name in the folder; none when the name is empty, absolute or leads out of it.
std::optional<std::string> FileInside(const std::string& folder, std::string_view name);

inline std::string_view AsText(std::span<const uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

}  // namespace Engine
