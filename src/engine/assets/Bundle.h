// Many assets in one file, behind an index that is checked when the file is opened. While a bundle is open
// its assets are found by path like all others. Closing it leaves what was loaded from it to the next sweep.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/base/Files.h"

namespace Engine {

class AssetShelf;

class Bundle {
 public:
  struct Item {
    std::string kind, path;
    Bytes bytes;
  };
  static Bytes Pack(const std::vector<Item>& items);
  // By which versions of a bundle are told apart: 32 hexadecimal digits.
  static std::string HashOf(std::span<const uint8_t> bytes);

  // Throws std::runtime_error when the bytes are no whole bundle. The name is for error lines.
  Bundle(Bytes bytes, const std::string& name);
  ~Bundle();
  Bundle(const Bundle&) = delete;

  // None, and an error line, where it is missing, broken or of another kind.
  Asset* Load(std::string_view path, AssetTest fits = IsOfType<Asset>);
  std::shared_ptr<Loading<Asset>> LoadAsync(std::string_view path, AssetTest fits = IsOfType<Asset>);
  std::vector<Asset*> LoadAll(AssetTest fits = IsOfType<Asset>);  // by path

  static std::vector<std::shared_ptr<AssetShelf>> OpenShelves();  // of all open bundles

 private:
  std::shared_ptr<AssetShelf> shelf;
};

}  // namespace Engine
