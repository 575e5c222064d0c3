// How the bytes of a file become assets, for each kind that the catalogue and the bundles name. The engine's
// own kinds are there from the start; others register theirs.
#pragma once

#include <any>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Files.h"

namespace Engine {

// A whole file, of which only those parts are read that somebody looks at.
struct FileView {
  std::shared_ptr<const void> holder;
  std::span<const uint8_t> bytes;
};

struct AssetFile {
  std::string path;    // by which it is loaded
  std::string origin;  // for error lines
  Bytes bytes;
  std::span<const uint8_t> view;  // of the whole file, while it is decoded
  std::any decoded;
  std::function<FileView()> lookAgain;  // on any thread; throws std::runtime_error when it is gone
};

struct AssetKind {
  // The long part of the work, done on any thread: leaves what it makes in `decoded`. May be none.
  void (*decode)(AssetFile& file) = nullptr;
  // On the main thread. The first asset is the one that a load without a type gives. Both throw
  // std::runtime_error for what is broken.
  std::vector<Asset*> (*make)(AssetFile& file) = nullptr;
  // `decode` looks at little of the file, and nobody else needs it: then `bytes` stay empty.
  bool isGlanced = false;
};

void RegisterAssetKind(std::string_view name, AssetKind kind);
const AssetKind* FindAssetKind(std::string_view name);  // none for an unknown name

}  // namespace Engine
