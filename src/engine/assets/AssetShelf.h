// Assets by path, each made from its file when it is first asked for, and shared from then on, also by those who know
// the file by another path. The content folder is one shelf and every open bundle another. "Res/Atlas/Icons/gold" is a
// sprite of "Res/Atlas/Icons".
#pragma once

#include <future>
#include <unordered_map>

#include "engine/assets/AssetKinds.h"
#include "engine/assets/Resources.h"

namespace Engine {

class AssetShelf {
 public:
  struct Entry {
    std::string kind, path;
    std::string origin;  // the file; of a part of a bundle, its name for error lines
    // The bundle and the place in it; without one the origin is read.
    std::shared_ptr<const Bytes> bundle;
    size_t offset = 0, size = 0;
    std::function<Asset&()> make;  // in place of any file
  };

  void Add(Entry entry);
  void Clear();

  bool Has(std::string_view path) const { return Find(path) != nullptr; }
  // None when there is nothing by that path. Throws std::runtime_error, the reason, when what there is cannot
  // be loaded or is of another kind.
  Asset* Load(std::string_view path, AssetTest fits);
  std::vector<Asset*> LoadAll(AssetTest fits);
  // Other threads begin to read it; a load later takes what they bring.
  void StartReading(std::string_view path);
  bool IsReading(std::string_view path) const;

  std::vector<std::string> PathsOfKind(std::string_view kind) const;
  std::vector<Ref<Asset>> Loaded() const;

 private:
  struct Content {
    std::vector<Ref<Asset>> assets;
    std::future<AssetFile> coming;  // valid while another thread reads it
    bool loading = false;

    bool IsLoaded() const;
  };
  struct Place : Entry {
    std::shared_ptr<Content> content;

    Asset* Find(std::string_view path, AssetTest fits) const;
    void Load();
  };
  // Those of that path, or the atlas that has a sprite by it.
  const std::vector<Place>* Find(std::string_view path) const;
  std::vector<Place>* Find(std::string_view path);

  std::unordered_map<std::string, std::vector<Place>> shelf;
  std::unordered_map<std::string, std::shared_ptr<Content>> files;  // by kind and origin
};

// An asynchronous load. It fails when the shelf is none, or gone by then.
std::shared_ptr<Loading<Asset>> LoadFromShelf(const std::shared_ptr<AssetShelf>& shelf, std::string_view path,
                                              AssetTest fits);

}  // namespace Engine
