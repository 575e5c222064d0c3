#include "engine/assets/Resources.h"

#include <unordered_map>

#include "engine/assets/AssetKinds.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

// A line of the catalogue: kind, path, and the file in the folder.
struct Entry {
  std::string kind, path, file;
  std::vector<Ref<Asset>> assets;  // none until it is loaded
  bool loading = false;
};

// The form in which names are compared: small letters, no ending.
std::string KeyOf(std::string_view path) {
  size_t dot = path.rfind('.'), slash = path.rfind('/');
  if (dot != path.npos && (slash == path.npos || dot > slash)) path = path.substr(0, dot);
  return ToLowerAscii(path);
}

class Catalogue {
 public:
  std::string folder;

  void Read(std::string newFolder) {
    folder = std::move(newFolder);
    entries.clear();
    std::optional<Bytes> file = ReadFile(folder + "/catalogue.txt");
    if (!file) return LogError("There is no content in \"" + folder + "\": its catalogue.txt is missing");
    int number = 0;
    for (const std::string& line : Split(AsText(*file), "\n")) {
      number++;
      std::vector<std::string> parts = Split(line, "\t");
      if (line.empty()) continue;
      if (parts.size() != 3 || !FileInside(folder, parts[2])) {
        LogError(folder + "/catalogue.txt:" + ToText(number) + ": not a kind, a path and a file");
        continue;
      }
      entries[KeyOf(parts[1])].push_back({parts[0], parts[1], parts[2], {}, false});
    }
  }

  std::vector<Entry>* Find(std::string_view path) {
    auto found = entries.find(KeyOf(path));
    return found == entries.end() ? nullptr : &found->second;
  }

  Asset* Load(std::string_view path, AssetTest fits) {
    std::vector<Entry>* named = Find(path);
    if (!named) {
      LogError("There is no resource \"" + std::string(path) + "\"");
      return nullptr;
    }
    for (Entry& entry : *named)
      if (Asset* found = FindIn(entry, fits)) return found;
    for (Entry& entry : *named) {
      if (!IsLoaded(entry)) Load(entry);
      if (Asset* found = FindIn(entry, fits)) return found;
    }
    return nullptr;
  }

  std::unordered_map<std::string, std::vector<Entry>> entries;

 private:
  static Asset* FindIn(const Entry& entry, AssetTest fits) {
    for (const Ref<Asset>& asset : entry.assets)
      if (asset && fits(*asset)) return asset;
    return nullptr;
  }
  static bool IsLoaded(const Entry& entry) {
    return !entry.assets.empty() && std::all_of(entry.assets.begin(), entry.assets.end(),
                                                [](const Ref<Asset>& asset) { return bool(asset); });
  }

  void Load(Entry& entry) {
    std::string origin = folder + "/" + entry.file;
    if (entry.loading) return LogError(origin + ": this needs itself to be loaded");
    entry.loading = true;
    try {
      std::optional<Bytes> bytes = ReadFile(origin);
      if (!bytes) throw std::runtime_error("the file is missing");
      AssetFile file{entry.path, origin, std::move(*bytes), {}};
      const AssetKind& kind = FindAssetKind(entry.kind);
      if (kind.decode) kind.decode(file);
      std::vector<Asset*> made = kind.make(file);
      entry.assets.assign(made.begin(), made.end());
      for (Asset* asset : made) {
        asset->path = entry.path;
        if (asset->name.empty()) asset->name = entry.path.substr(entry.path.rfind('/') + 1);
      }
    } catch (const std::exception& exception) {
      LogError(origin + ": " + exception.what());
    }
    entry.loading = false;
  }
};

constinit Global<Catalogue> catalogue;

}  // namespace

Template::~Template() { Destroy(original.Get()); }

Object& Template::Instantiate(Object* parent) const { return Object::Clone(*original, parent); }

void Template::VisitAssets(const std::function<void(Asset*)>& visit) const {
  if (!original) return;
  for (Component* component : original->GetAllBelow<Component>(true)) {
    Fields fields;
    component->Describe(fields);
    for (const Field& field : fields.all)
      field.kind->visitAssets(
          field,
          [](Asset* asset, void* context) {
            (*static_cast<const std::function<void(Asset*)>*>(context))(asset);
          },
          const_cast<void*>(static_cast<const void*>(&visit)));
  }
}

namespace Resources {

void SetFolder(std::string folder) { catalogue->Read(std::move(folder)); }
const std::string& Folder() { return catalogue->folder; }
bool Exists(std::string_view path) { return catalogue->Find(path) != nullptr; }
Asset* LoadAny(std::string_view path, AssetTest fits) { return catalogue->Load(path, fits); }

std::vector<std::string> PathsOfKind(std::string_view kind) {
  std::vector<std::string> paths;
  for (const auto& [key, named] : catalogue->entries)
    for (const Entry& entry : named)
      if (entry.kind == kind) paths.push_back(entry.path);
  std::sort(paths.begin(), paths.end());
  return paths;
}

}  // namespace Resources

}  // namespace Engine
