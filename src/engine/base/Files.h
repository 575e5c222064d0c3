// Files as a whole. What fails throws std::runtime_error with the file's name and the reason.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

std::string ReadText(const std::string& file);
std::vector<uint8_t> ReadBytes(const std::string& file);
// Afterwards the file has the new content, or, after a crash or a failure, all of the old one. Makes the
// folders that it lacks.
void ReplaceFile(const std::string& file, std::string_view content);

bool FileExists(const std::string& file);
void RemoveFile(const std::string& file);  // one that isn't there is fine
void MakeFolder(const std::string& folder);
std::vector<std::string> ListFolder(const std::string& folder);  // names in order; none where there is none

// The path of a name from outside, such as "maps/1.bytes". Throws when it would lead out of the folder.
std::string JoinInside(const std::string& folder, std::string_view name);

}  // namespace Engine
