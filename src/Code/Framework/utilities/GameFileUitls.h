// Parts of file names.
#pragma once

#include <string>
#include <string_view>

#include "Code/Framework/core/Names.h"

namespace Frame::Utils {

struct GameFileUitls {
  static std::string_view GetFileName(std::string_view path, char separator) {
    return path.substr(path.rfind(separator) + 1);
  }
  static std::string_view GetExtensionName(std::string_view path);      // ".png"; empty when there is none
  static std::string_view GetDirectoryName(std::string_view fileName);  // throws for a name without a folder
  static void CreateDirectoryName(const std::string& path);             // with those above it
};

}  // namespace Frame::Utils
