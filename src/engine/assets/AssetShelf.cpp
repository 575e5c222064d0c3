/*
 * Finds assets by path and loads them when they are first asked for, from files, from bundles or
 * from a function. Paths lead to places, and several places may share one content, which holds the
 * loaded assets. Reading and decoding may run ahead in the background through StartReading; Load
 * then takes up that result, or reads by itself, and makes the assets. A loading operation asks in
 * its steps whether the reading is done.
 */
#include "engine/assets/AssetShelf.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <utility>

#include "engine/base/Background.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Engine {

namespace {

// The form in which paths are compared: small letters, no ending.
std::string KeyOf(std::string_view path) {
  // Only a dot after the last slash begins an ending: "Res/v1.2/Hero.PNG" becomes "res/v1.2/hero",
  // and "Res/v1.2/Hero" keeps the dot of its folder.
  size_t dot = path.rfind('.'), slash = path.rfind('/');
  if (dot != path.npos && (slash == path.npos || dot > slash)) path = path.substr(0, dot);
  return ToLowerAscii(path);
}

class MappedFile {
 public:
  explicit MappedFile(const std::string& file) {
    const int number = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat facts{};
    const bool isFile = number >= 0 && fstat(number, &facts) == 0 && S_ISREG(facts.st_mode);
    size = isFile ? facts.st_size : 0;
    // mmap refuses a length of zero, so an empty file stays unmapped and gives an empty span.
    if (size > 0) start = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, number, 0);
    // The mapping outlives the descriptor. It is closed before the throw below, since no
    // destructor runs for an object whose constructor fails.
    if (number >= 0) close(number);
    if (!isFile || start == MAP_FAILED) throw std::runtime_error("the file is missing");
    bytes = {static_cast<const uint8_t*>(start), size};
  }
  ~MappedFile() {
    if (size > 0) munmap(start, size);
  }
  MappedFile(const MappedFile&) = delete;

  std::span<const uint8_t> bytes;

 private:
  void* start = nullptr;
  size_t size = 0;
};

Bytes ReadBytes(const AssetShelf::Entry& entry) {
  if (entry.bundle) {
    auto start = entry.bundle->begin() + entry.offset;
    return {start, start + entry.size};
  }
  std::optional<Bytes> bytes = ReadFile(entry.origin);
  if (!bytes) throw std::runtime_error("the file is missing");
  return std::move(*bytes);
}

// The holder in the result keeps the bundle or the mapping alive for as long as somebody looks at
// the bytes.
FileView LookAt(const AssetShelf::Entry& entry) {
  if (entry.bundle) return {entry.bundle, std::span(*entry.bundle).subspan(entry.offset, entry.size)};
  auto file = std::make_shared<const MappedFile>(entry.origin);
  return {file, file->bytes};
}

AssetFile Read(const AssetKind& kind, const AssetShelf::Entry& entry) {
  // The entry is captured by value, because the file may be read on another thread and outlive its
  // place on the shelf.
  AssetFile file{entry.path, entry.origin, {}, {}, {}, [entry] { return LookAt(entry); }};
  FileView glance;
  if (kind.isGlanced) {
    glance = LookAt(entry);
    file.view = glance.bytes;
  } else {
    file.view = file.bytes = ReadBytes(entry);
  }
  if (kind.decode) kind.decode(file);
  // The view must not leave this function: a glanced file is held only by the local `glance`.
  file.view = {};
  return file;
}

class ShelfLoading : public Loading<Asset> {
 public:
  ShelfLoading(const std::shared_ptr<AssetShelf>& shelf, std::string_view path, AssetTest fits)
      : shelf(shelf), path(path), fits(fits) {
    if (shelf) shelf->StartReading(path);
  }

 private:
  void Step(bool wait) override {
    // The operation does not keep the shelf alive; if that goes away, the load fails like one of
    // an unknown path.
    std::shared_ptr<AssetShelf> held = shelf.lock();
    if (!held || !held->Has(path)) throw std::runtime_error("There is no resource \"" + path + "\"");
    // When told to wait it goes straight on, and Load blocks until the reading is done.
    if (!wait && held->IsReading(path)) return;
    result = held->Load(path, fits);
    done = true;
  }

  std::weak_ptr<AssetShelf> shelf;
  std::string path;
  AssetTest fits;
};

}  // namespace

std::shared_ptr<Loading<Asset>> LoadFromShelf(const std::shared_ptr<AssetShelf>& shelf, std::string_view path,
                                              AssetTest fits) {
  auto loading = std::make_shared<ShelfLoading>(shelf, path, fits);
  StartOperation(loading);
  return loading;
}

bool AssetShelf::Content::IsLoaded() const {
  // If one asset of a file was destroyed, the whole file counts as not loaded and is made anew.
  return !assets.empty() &&
         std::all_of(assets.begin(), assets.end(), [](auto& asset) { return bool(asset); });
}

// A path other than the place's own names a part: for a place "Res/Icons", "Res/Icons/sword" finds
// the asset named "sword".
Asset* AssetShelf::Place::Find(std::string_view path, AssetTest fits) const {
  std::string key = KeyOf(path);
  bool isPart = key != KeyOf(this->path);
  for (const Ref<Asset>& asset : content->assets)
    if (asset && fits(*asset) && (!isPart || key.ends_with("/" + ToLowerAscii(asset->name)))) return asset;
  return nullptr;
}

void AssetShelf::Place::Load() {
  auto& [assets, coming, loading] = *content;
  // Making an asset may load others. If one of those leads back here, this stops what would
  // otherwise go round without end.
  if (loading) throw std::runtime_error(origin + ": this needs itself to be loaded");
  loading = true;
  try {
    std::vector<Asset*> made;
    if (make) {
      made = {&make()};
    } else {
      const AssetKind* how = FindAssetKind(kind);
      if (!how) throw std::runtime_error("unknown kind \"" + kind + "\"");
      // A mistake from the background comes out of get() here and receives the origin like any
      // other.
      AssetFile file = coming.valid() ? coming.get() : Read(*how, *this);
      made = how->make(file);
    }
    assets.assign(made.begin(), made.end());
    for (Asset* asset : made) {
      asset->path = path;
      if (asset->name.empty()) asset->name = path.substr(path.rfind('/') + 1);
    }
    loading = false;
  } catch (const std::exception& exception) {
    loading = false;
    throw std::runtime_error(origin + ": " + exception.what());
  }
}

void AssetShelf::Add(Entry entry) {
  auto content = std::make_shared<Content>();
  // Entries of the same kind and file share one content, so a file under two paths is loaded once.
  // If one is there already, emplace keeps it.
  if (!entry.bundle && !entry.make)
    content = files.emplace(entry.kind + ":" + entry.origin, std::move(content)).first->second;
  shelf[KeyOf(entry.path)].push_back({std::move(entry), std::move(content)});
}

void AssetShelf::Clear() {
  shelf.clear();
  files.clear();
}

const std::vector<AssetShelf::Place>* AssetShelf::Find(std::string_view path) const {
  std::string key = KeyOf(path);
  auto found = shelf.find(key);
  if (found != shelf.end()) return &found->second;
  // The last part is cut off only for an atlas: "ui/icons/sword" falls back to "ui/icons" if that
  // is one.
  found = shelf.find(key.substr(0, key.rfind('/')));
  return found != shelf.end() && found->second[0].kind == "atlas" ? &found->second : nullptr;
}
std::vector<AssetShelf::Place>* AssetShelf::Find(std::string_view path) {
  return const_cast<std::vector<Place>*>(std::as_const(*this).Find(path));
}

// An unknown path gives null, while a known one without a fitting asset throws.
Asset* AssetShelf::Load(std::string_view path, AssetTest fits) {
  std::vector<Place>* named = Find(path);
  if (!named) return nullptr;
  // All places are first searched for what is loaded already, so that nothing is read needlessly.
  for (Place& place : *named)
    if (Asset* found = place.Find(path, fits)) return found;
  for (Place& place : *named) {
    if (!place.content->IsLoaded()) place.Load();
    if (Asset* found = place.Find(path, fits)) return found;
  }
  throw std::runtime_error("The resource \"" + std::string(path) + "\" is of another kind");
}

// What is broken is left out, with an error line.
std::vector<Asset*> AssetShelf::LoadAll(AssetTest fits) {
  std::vector<Asset*> all;
  for (auto& [key, named] : shelf) {
    for (Place& place : named) {
      try {
        if (!place.content->IsLoaded()) place.Load();
      } catch (const std::exception& exception) {
        LogError(exception.what());
        continue;
      }
      for (const Ref<Asset>& asset : place.content->assets)
        if (fits(*asset)) all.push_back(asset);
    }
  }
  // The shelf is walked in the order of its keys' container, so the result is put in the order of
  // paths.
  std::sort(all.begin(), all.end(), [](Asset* a, Asset* b) { return a->path < b->path; });
  return all;
}

void AssetShelf::StartReading(std::string_view path) {
  std::vector<Place>* named = Find(path);
  if (!named) return;
  for (Place& place : *named) {
    if (place.make || place.content->IsLoaded() || place.content->coming.valid()) continue;
    const AssetKind* kind = FindAssetKind(place.kind);
    if (!kind) continue;  // the load will say so
    // Kind and entry are copied, as the shelf may change while the other thread reads.
    place.content->coming = InBackground([kind = *kind, entry = Entry(place)] { return Read(kind, entry); });
  }
}

bool AssetShelf::IsReading(std::string_view path) const {
  const std::vector<Place>* named = Find(path);
  return named && std::any_of(named->begin(), named->end(), [](const Place& place) {
           // Waiting for zero seconds only asks and never blocks.
           return place.content->coming.valid() &&
                  place.content->coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
         });
}

std::vector<std::string> AssetShelf::PathsOfKind(std::string_view kind) const {
  std::vector<std::string> paths;
  for (const auto& [key, named] : shelf)
    for (const Place& place : named)
      if (place.kind == kind) paths.push_back(place.path);
  std::sort(paths.begin(), paths.end());
  return paths;
}

// A content shared by two places has its assets listed once for each.
std::vector<Ref<Asset>> AssetShelf::Loaded() const {
  std::vector<Ref<Asset>> all;
  for (const auto& [key, named] : shelf)
    for (const Place& place : named)
      for (const Ref<Asset>& asset : place.content->assets)
        if (asset) all.push_back(asset);
  return all;
}

}  // namespace Engine
