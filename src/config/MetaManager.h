// Loads the configuration tables. All of them are there once Init has returned. Choose the language before:
// some rows keep the texts that they show.
#pragma once

#include <string>

namespace Game::Meta {

class MetaManager {
 public:
  // Reads "<rootPath>/Item.bytes" and so on, in the order that tables.proto gives. Throws
  // std::runtime_error with the file's name at the first one that is missing or broken: the tables before it
  // are there, those behind it are not.
  static void Init(const std::string& rootPath);
  static void Reload();  // from the same place
};

}  // namespace Game::Meta

namespace HotFix_Project {
using ::Game::Meta::MetaManager;
}
