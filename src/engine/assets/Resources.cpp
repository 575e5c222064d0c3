/*
 * Finds assets by path, first on the shelf of the content folder and then on those of the open
 * bundles, and loads scenes from what it finds. Require throws when there is nothing to return;
 * LoadAny turns that into an error line and null. Assets handed to LeaveToSweep wait in a list
 * until a sweep has walked the world's objects and destroys those it did not reach. LoadScene
 * reads the new scene before it touches the old one, so a failed load leaves the old one in place.
 */
#include "engine/assets/Resources.h"

#include <unordered_set>

#include "engine/assets/AssetShelf.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/ObjectReader.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

struct Content {
  std::string folder;
  std::shared_ptr<AssetShelf> shelf = std::make_shared<AssetShelf>();
  // Kept apart from the shelf, which is cleared for a new folder; Read then puts these on it
  // again.
  std::vector<AssetShelf::Entry> provided;

  void Read(std::string newFolder) {
    folder = std::move(newFolder);
    shelf->Clear();
    ReadCatalogue();
    // After the catalogue, since AddProvided gives way to a path that is already taken. So a file
    // wins over a provided asset, and the first provided one over a later one.
    for (const AssetShelf::Entry& entry : provided) AddProvided(entry);
  }
  void AddProvided(const AssetShelf::Entry& entry) {
    if (!shelf->Has(entry.path)) shelf->Add(entry);
  }

  void ReadCatalogue() {
    std::optional<Bytes> file = ReadFile(folder + "/catalogue.txt");
    if (!file) return LogError("There is no content in \"" + folder + "\": its catalogue.txt is missing");
    int number = 0;
    for (const std::string& line : Split(AsText(*file), "\n")) {
      // Empty lines count too, so that the number in an error line fits the file.
      number++;
      if (line.empty()) continue;
      // Kind, path, and the file in the folder.
      std::vector<std::string> parts = Split(line, "\t");
      if (parts.size() != 3 || !FileInside(folder, parts[2])) {
        LogError(folder + "/catalogue.txt:" + ToText(number) + ": not a kind, a path and a file");
        continue;
      }
      shelf->Add({parts[0], parts[1], folder + "/" + parts[2]});
    }
  }

  // The folder's own, or an open bundle's.
  std::shared_ptr<AssetShelf> ShelfWith(std::string_view path) const {
    if (shelf->Has(path)) return shelf;
    for (const std::shared_ptr<AssetShelf>& other : Bundle::OpenShelves())
      if (other->Has(path)) return other;
    return nullptr;
  }
};

constinit Global<Content> content;

using AssetVisitor = std::function<void(Asset*)>;

// Sees assets only through fields that components describe. One that is held in any other way does
// not count as needed in a sweep, unless another needed asset leads to it.
void VisitAssetsBelow(const Object& object, const AssetVisitor& visit) {
  for (Component* component : object.Components()) {
    Fields fields;
    component->Describe(fields);
    // The callback is a plain function without captures, so the visitor travels through the
    // context pointer and is cast back inside.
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

  void Sweep() {
    std::unordered_set<const Asset*> needed;
    // Insert tells whether the asset is new. Each is thus followed once, and assets that refer to
    // each other do not recurse without end.
    AssetVisitor need = [&](Asset* asset) {
      if (asset && needed.insert(asset).second) asset->VisitAssets(need);
    };
    for (const Object* root : TheWorld().Roots()) VisitAssetsBelow(*root, need);
    // Only assets on this list can be destroyed here. Those still needed stay on it and are looked
    // at again in the next sweep.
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
  // "town" finds "Res/Scenes/Town", as case is ignored. In a path without a slash, npos plus 1 is
  // 0 and the whole path is compared. The first match wins.
  for (const std::string& path : Resources::PathsOfKind("scene"))
    if (ToLowerAscii(path.substr(path.rfind('/') + 1)) == ToLowerAscii(name))
      return Resources::Load<SceneAsset>(path);
  LogError("There is no scene \"" + std::string(name) + "\"");
  return nullptr;
}

class SceneLoading : public Operation {
 public:
  explicit SceneLoading(std::string_view name) : name(name) {}

 private:
  void Step(bool) override {
    // The whole load happens in this one step, so the progress goes from 0 to 1 at once.
    if (!LoadScene(name)) error = "The scene \"" + name + "\" was not loaded";
    done = true;
  }
  std::string name;
};

}  // namespace

Template::~Template() { Destroy(original.Get()); }

Object& Template::Instantiate(Object* parent) const { return Object::Clone(*original, parent); }

// Lets a sweep go on from a needed template to the assets that its objects use.
void Template::VisitAssets(const AssetVisitor& visit) const {
  if (original) VisitAssetsBelow(*original, visit);
}

namespace Resources {

void SetFolder(std::string folder) { content->Read(std::move(folder)); }
const std::string& Folder() { return content->folder; }
bool Exists(std::string_view path) { return content->ShelfWith(path) != nullptr; }

Asset& Require(std::string_view path, AssetTest fits) {
  // The shared pointer keeps the shelf alive during the load, even if its bundle is closed
  // meanwhile.
  if (std::shared_ptr<AssetShelf> shelf = content->ShelfWith(path))
    if (Asset* asset = shelf->Load(path, fits)) return *asset;
  throw std::runtime_error("There is no resource \"" + std::string(path) + "\"");
}

Asset* LoadAny(std::string_view path, AssetTest fits) {
  try {
    return &Require(path, fits);
  } catch (const std::exception& exception) {
    LogError(exception.what());
    return nullptr;
  }
}

std::shared_ptr<Loading<Asset>> LoadAsync(std::string_view path, AssetTest fits) {
  return LoadFromShelf(content->ShelfWith(path), path, fits);
}

void Provide(std::string kind, std::string path, std::function<Asset&()> make) {
  // With no file behind it, the path serves as the origin too.
  AssetShelf::Entry entry{std::move(kind), path, path};
  entry.make = std::move(make);
  // Goes on the list for later folders and on the current shelf at once.
  content->AddProvided(content->provided.emplace_back(std::move(entry)));
}

bool IsProvided(std::string_view path) {
  return std::ranges::find(content->provided, path, &AssetShelf::Entry::path) != content->provided.end();
}

// A path that is both in the folder and in a bundle, or in two bundles, comes more than once.
std::vector<std::string> PathsOfKind(std::string_view kind) {
  std::vector<std::string> paths = content->shelf->PathsOfKind(kind);
  for (const std::shared_ptr<AssetShelf>& other : Bundle::OpenShelves())
    for (std::string& path : other->PathsOfKind(kind)) paths.push_back(std::move(path));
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

}  // namespace Resources

bool LoadScene(std::string_view name) {
  SceneAsset* scene = FindScene(name);
  if (!scene) return false;
  std::vector<Object*> roots = ReadObjects(scene->text, scene->file);
  // Nothing of the running scene has been changed up to here, so returning false leaves it as it
  // was.
  if (roots.empty()) {
    LogError(scene->file + ": there is no object in this scene");
    return false;
  }
  // Has to come before Wake, or timers that the new objects start as they wake would be cancelled
  // as well.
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
