#include "engine/assets/Resources.h"

#include <unordered_map>
#include <unordered_set>

#include "engine/assets/AssetKinds.h"
#include "engine/assets/ObjectReader.h"
#include "engine/base/Background.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

// A line of the catalogue, and what became of it.
struct Entry {
  std::string kind, path, file;
  std::vector<Ref<Asset>> assets;
  std::future<AssetFile> coming;  // valid while another thread reads it
  bool loading = false;

  bool IsLoaded() const {
    return !assets.empty() &&
           std::all_of(assets.begin(), assets.end(), [](auto& asset) { return bool(asset); });
  }
  Asset* Find(AssetTest fits) const {
    for (const Ref<Asset>& asset : assets)
      if (asset && fits(*asset)) return asset;
    return nullptr;
  }
};

// The form in which names are compared: small letters, no ending.
std::string KeyOf(std::string_view path) {
  size_t dot = path.rfind('.'), slash = path.rfind('/');
  if (dot != path.npos && (slash == path.npos || dot > slash)) path = path.substr(0, dot);
  return ToLowerAscii(path);
}

AssetFile ReadAssetFile(const AssetKind& kind, std::string path, std::string origin) {
  std::optional<Bytes> bytes = ReadFile(origin);
  if (!bytes) throw std::runtime_error("the file is missing");
  AssetFile file{std::move(path), std::move(origin), std::move(*bytes), {}};
  if (kind.decode) kind.decode(file);
  return file;
}

class Catalogue {
 public:
  std::string folder;
  std::unordered_map<std::string, std::vector<Entry>> entries;

  void Read(std::string newFolder) {
    folder = std::move(newFolder);
    entries.clear();
    std::optional<Bytes> file = ReadFile(folder + "/catalogue.txt");
    if (!file) return LogError("There is no content in \"" + folder + "\": its catalogue.txt is missing");
    int number = 0;
    for (const std::string& line : Split(AsText(*file), "\n")) {
      number++;
      if (line.empty()) continue;
      std::vector<std::string> parts = Split(line, "\t");
      if (parts.size() != 3 || !FileInside(folder, parts[2])) {
        LogError(folder + "/catalogue.txt:" + ToText(number) + ": not a kind, a path and a file");
        continue;
      }
      Entry entry;
      entry.kind = parts[0];
      entry.path = parts[1];
      entry.file = parts[2];
      entries[KeyOf(entry.path)].push_back(std::move(entry));
    }
  }

  std::vector<Entry>* Find(std::string_view path) {
    auto found = entries.find(KeyOf(path));
    return found == entries.end() ? nullptr : &found->second;
  }

  // Throws std::runtime_error, the reason, when there is none.
  Asset& Load(std::string_view path, AssetTest fits) {
    std::vector<Entry>* named = Find(path);
    if (!named) throw std::runtime_error("There is no resource \"" + std::string(path) + "\"");
    for (Entry& entry : *named)
      if (Asset* found = entry.Find(fits)) return *found;
    for (Entry& entry : *named) {
      if (!entry.IsLoaded()) Load(entry);
      if (Asset* found = entry.Find(fits)) return *found;
    }
    throw std::runtime_error("The resource \"" + std::string(path) + "\" is of another kind");
  }

  void StartReading(Entry& entry) {
    if (entry.IsLoaded() || entry.coming.valid()) return;
    entry.coming = InBackground([kind = FindAssetKind(entry.kind), path = entry.path,
                                 origin = OriginOf(entry)] { return ReadAssetFile(kind, path, origin); });
  }

 private:
  std::string OriginOf(const Entry& entry) const { return folder + "/" + entry.file; }

  void Load(Entry& entry) {
    if (entry.loading) throw std::runtime_error(OriginOf(entry) + ": this needs itself to be loaded");
    entry.loading = true;
    try {
      const AssetKind& kind = FindAssetKind(entry.kind);
      AssetFile file =
          entry.coming.valid() ? entry.coming.get() : ReadAssetFile(kind, entry.path, OriginOf(entry));
      std::vector<Asset*> made = kind.make(file);
      entry.assets.assign(made.begin(), made.end());
      for (Asset* asset : made) {
        asset->path = entry.path;
        if (asset->name.empty()) asset->name = entry.path.substr(entry.path.rfind('/') + 1);
      }
      entry.loading = false;
    } catch (const std::exception& exception) {
      entry.loading = false;
      throw std::runtime_error(OriginOf(entry) + ": " + exception.what());
    }
  }
};

constinit Global<Catalogue> catalogue;

class ResourceLoading : public Loading<Asset> {
 public:
  ResourceLoading(std::string_view path, AssetTest fits) : path(path), fits(fits) {
    if (std::vector<Entry>* named = catalogue->Find(path))
      for (Entry& entry : *named) catalogue->StartReading(entry);
  }

 private:
  void Step(bool wait) override {
    if (std::vector<Entry>* named = catalogue->Find(path); named && !wait)
      for (Entry& entry : *named)
        if (entry.coming.valid() &&
            entry.coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
          return;
    result = &catalogue->Load(path, fits);
    done = true;
  }

  std::string path;
  AssetTest fits;
};

using AssetVisitor = std::function<void(Asset*)>;

void VisitAssetsBelow(const Object& object, const AssetVisitor& visit) {
  for (Component* component : object.Components()) {
    Fields fields;
    component->Describe(fields);
    for (const Field& field : fields.all)
      field.kind->visitAssets(
          field, [](Asset* asset, void* context) { (*static_cast<const AssetVisitor*>(context))(asset); },
          const_cast<AssetVisitor*>(&visit));
  }
  for (const Object* child : object.Children()) VisitAssetsBelow(*child, visit);
}

// What the sweep looks at.
struct Leftovers {
  std::vector<Ref<Asset>> assets;
  struct Pin {
    Ref<Asset> asset;
    int count = 0;
  };
  std::unordered_map<int64_t, Pin> pins;  // by the asset's instance id

  void Sweep() {
    std::unordered_set<const Asset*> needed;
    AssetVisitor need = [&](Asset* asset) {
      if (asset && needed.insert(asset).second) asset->VisitAssets(need);
    };
    for (const Object* root : TheWorld().Roots()) VisitAssetsBelow(*root, need);
    for (const auto& [id, pin] : pins) need(pin.asset);
    std::erase_if(assets, [&](const Ref<Asset>& asset) {
      if (asset && needed.contains(asset)) return false;
      DestroyAsset(asset);
      return true;
    });
  }
};
constinit Global<Leftovers> leftovers;

class Sweeping : public Operation {
  void Step(bool) override {
    leftovers->Sweep();
    done = true;
  }
};

// By path, or by the last part of the path.
SceneAsset* FindScene(std::string_view name) {
  if (Resources::Exists(name)) return Resources::Load<SceneAsset>(name);
  for (const std::string& path : Resources::PathsOfKind("scene"))
    if (KeyOf(path).ends_with("/" + KeyOf(name))) return Resources::Load<SceneAsset>(path);
  LogError("There is no scene \"" + std::string(name) + "\"");
  return nullptr;
}

class SceneLoading : public Operation {
 public:
  explicit SceneLoading(std::string_view name) : name(name) {}

 private:
  void Step(bool) override {
    if (!LoadScene(name)) error = "The scene \"" + name + "\" was not loaded";
    done = true;
  }
  std::string name;
};

}  // namespace

Template::~Template() { Destroy(original.Get()); }

Object& Template::Instantiate(Object* parent) const { return Object::Clone(*original, parent); }

void Template::VisitAssets(const AssetVisitor& visit) const {
  if (original) VisitAssetsBelow(*original, visit);
}

namespace Resources {

void SetFolder(std::string folder) { catalogue->Read(std::move(folder)); }
const std::string& Folder() { return catalogue->folder; }
bool Exists(std::string_view path) { return catalogue->Find(path) != nullptr; }

Asset* LoadAny(std::string_view path, AssetTest fits) {
  try {
    return &catalogue->Load(path, fits);
  } catch (const std::exception& exception) {
    LogError(exception.what());
    return nullptr;
  }
}

std::shared_ptr<Loading<Asset>> LoadAsync(std::string_view path, AssetTest fits) {
  auto loading = std::make_shared<ResourceLoading>(path, fits);
  StartOperation(loading);
  return loading;
}

std::vector<std::string> PathsOfKind(std::string_view kind) {
  std::vector<std::string> paths;
  for (const auto& [key, named] : catalogue->entries)
    for (const Entry& entry : named)
      if (entry.kind == kind) paths.push_back(entry.path);
  std::sort(paths.begin(), paths.end());
  return paths;
}

void Unload(Asset* asset) { DestroyAsset(asset); }

void LeaveToSweep(std::vector<Ref<Asset>> assets) {
  leftovers->assets.insert(leftovers->assets.end(), assets.begin(), assets.end());
}
void Sweep() { leftovers->Sweep(); }
std::shared_ptr<Operation> SweepAsync() {
  auto sweeping = std::make_shared<Sweeping>();
  StartOperation(sweeping);
  return sweeping;
}
void Pin(const Asset& asset) {
  Leftovers::Pin& pin = leftovers->pins[asset.InstanceId()];
  pin.asset = &asset;
  pin.count++;
}
void Unpin(const Asset& asset) {
  auto pin = leftovers->pins.find(asset.InstanceId());
  if (pin != leftovers->pins.end() && --pin->second.count == 0) leftovers->pins.erase(pin);
}

}  // namespace Resources

bool LoadScene(std::string_view name) {
  SceneAsset* scene = FindScene(name);
  if (!scene) return false;
  std::vector<Object*> roots = ReadObjects(scene->text, scene->file);
  if (roots.empty()) {
    LogError(scene->file + ": there is no object in this scene");
    return false;
  }
  CancelAllTimers();
  TheWorld().DestroyScene();
  Time().sinceSceneLoad = 0;
  TheWorld().Wake(roots);
  return true;
}

std::shared_ptr<Operation> LoadSceneAsync(std::string_view name) {
  auto loading = std::make_shared<SceneLoading>(name);
  StartOperation(loading);
  return loading;
}

}  // namespace Engine
