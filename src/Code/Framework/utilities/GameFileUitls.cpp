/*
 * Cuts paths at '/' alone and makes folders; the cut parts are views into the caller's text, which
 * must outlive them.
 */
#include "Code/Framework/utilities/GameFileUitls.h"

#include <filesystem>

namespace Frame::Utils {

std::string_view GameFileUitls::GetExtensionName(std::string_view path) {
  // Taking the name first keeps dots in folders out: "v1.2/readme" has no extension, and
  // "a.tar.gz" gives ".gz".
  std::string_view name = GetFileName(path, '/');
  size_t dot = name.rfind('.');
  return dot == name.npos ? std::string_view() : name.substr(dot);
}

std::string_view GameFileUitls::GetDirectoryName(std::string_view fileName) {
  size_t slash = fileName.rfind('/');
  if (slash == fileName.npos)
    throw std::invalid_argument("\"" + std::string(fileName) + "\" names no folder");
  return fileName.substr(0, slash);
}

void GameFileUitls::CreateDirectoryName(const std::string& path) {
  // The whole path becomes folders, its last part included.
  std::filesystem::create_directories(path);
}

}  // namespace Frame::Utils
