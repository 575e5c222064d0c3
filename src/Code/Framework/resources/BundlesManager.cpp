/*
 * Keeps the catalogue and the open bundles in one shared state. Initialize has to fill the
 * catalogue before paths and dependencies can be found. LoadAsync starts a bundle's file and takes
 * a reference on each dependency; IsDone, asked repeatedly, then carries it to opened or error.
 * Unload only counts down, and Update does the closing.
 */
#include "Code/Framework/resources/BundlesManager.h"

#include <unordered_set>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/BundleDownload.h"
#include "Code/Framework/resources/PathUtils.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"

namespace Frame::Res {

using Utils::PathUtils;

namespace {

struct State {
  BundleDatas catalogue;
  Engine::OrderedMap<std::string, std::unique_ptr<Bundle>> bundles;
  // Such a bundle is not in bundles yet, so without this set a cycle would call LoadAsync without
  // end.
  std::unordered_set<std::string> loading;  // those whose dependencies are being looked for

  // The newest first: it may need those before it.
  ~State() {
    while (const auto* newest = bundles.Last()) bundles.Remove(newest->key);
  }
};
constinit Engine::Global<State> state;

}  // namespace

// A bundle

Bundle::Bundle(std::string name) : name(std::move(name)) {}
// Defined here because the header only declares the types that the unique pointers must destroy.
Bundle::~Bundle() = default;

void Bundle::Unload() {
  if (--references < 0) Debug::LogError("refCount < 0");
}

void Bundle::Open() {
  if (BundlesManager::IsInternal(name)) {
    coming = std::make_unique<BundleDownload>(PathUtils::GetInternalPath(name));
    return;
  }
  const BundleData* data = BundlesManager::GetBundleData(name);
  // A bundle the catalogue does not know has no hash, so its file is taken unchecked and not kept.
  coming = std::make_unique<BundleDownload>(name, data ? data->bundleHash : "", PathUtils::GetDataPath(name));
}

// True means finished, not successful, so callers must look at error. Dependencies come first, and
// the first failed one fails this bundle too.
bool Bundle::IsDone() {
  if (!error.empty() || opened) return true;
  for (Bundle* other : dependencies) {
    if (!other->IsDone()) return false;
    if (other->error.empty()) continue;
    error = "Falied to load Dependencies " + other->name + " : " + other->error;
    return true;
  }
  if (!coming->IsDone()) return false;
  // From here on either opened or error gets set, so the empty pointer is not used again.
  auto came = std::move(coming);
  try {
    // Sends a failed download the same way as a file that can't be opened: details to the log, a
    // short text to error.
    if (!came->error.empty()) throw std::runtime_error(came->error);
    opened = std::make_unique<Engine::Bundle>(std::move(came->bytes), name);
  } catch (const std::exception& exception) {
    Debug::LogError(name + ": " + exception.what());
    error = name + " LoadFromFile failed.";
  }
  return true;
}

void Bundle::Finish() {
  for (Bundle* other : dependencies) other->Finish();
  if (coming) coming->Finish();
  IsDone();
}

// The mean of its own file and its direct dependencies: 0.5 with others at 1 and 0 gives 1.5 / 3 =
// 0.5.
float Bundle::Progress() const {
  if (!error.empty()) return 1;
  float sum = coming ? coming->Progress() : 1;
  for (const Bundle* other : dependencies) sum += other->Progress();
  return sum / static_cast<float>(dependencies.size() + 1);
}

// The catalogue

namespace {

// A file of the package's folder of bundles; empty, and a warning, when it can't be read.
Engine::Routine ReadPackageFile(const char* name, std::string* text) {
  std::string address = PathUtils::GetInternalPath(name);
  auto file = std::make_shared<BundleDownload>(address);
  Engine::Wait arrival = Engine::WaitWhile([=] { return !file->IsDone(); });
  co_await arrival;
  if (!file->error.empty()) Debug::LogWarning("Get " + address + " -> " + file->error);
  *text = Engine::AsText(file->bytes);
}

}  // namespace

Engine::Routine BundlesManager::Initialize() {
  // Emptied first, so when the file can't be read no path is found, rather than those of an
  // earlier catalogue.
  state->catalogue = {};
  std::string text;
  Engine::Routine reading = ReadPackageFile("catalogue.json", &text);
  co_await std::move(reading);
  if (text.empty()) co_return;
  state->catalogue = BundleDatas::Deserialize(text);

  Engine::Routine readingHashes = ReadPackageFile(PathUtils::BundleSaveName, &text);
  co_await std::move(readingHashes);
  // Without the list of hashes no bundle counts as part of the package, and all come from the
  // cache or the server.
  if (text.empty()) co_return;
  Engine::Json hashes = Engine::Json::Parse(text);
  for (auto& [name, data] : state->catalogue.Datas)
    data.bundleInPack = !data.bundleHash.empty() && hashes[name].AsText() == data.bundleHash;
}

const BundleName* BundlesManager::GetBundleName(const std::string& assetPath) {
  // Paths count with and without their ending.
  std::string path = Engine::ToLowerAscii(PathUtils::FixTextAssetExt(assetPath));
  // The full path wins; only when "res/ui/hall.prefab" is unknown is "res/ui/hall" tried.
  const BundleName* name = state->catalogue.Names.Find(path);
  size_t dot = path.rfind('.');
  return name || dot == path.npos ? name : state->catalogue.Names.Find(path.substr(0, dot));
}
const BundleData* BundlesManager::GetBundleData(const std::string& bundleName) {
  return state->catalogue.Datas.Find(bundleName);
}
bool BundlesManager::IsInternal(const std::string& bundleName) {
  const BundleData* data = GetBundleData(bundleName);
  return data && data->bundleInPack;
}

std::vector<BundleData> BundlesManager::GetChangedList() {
  std::vector<BundleData> changed;
  // A bundle without a hash is never cached, so unless it is empty of changes by bundleInPack it
  // is listed each time.
  for (const auto& [name, data] : state->catalogue.Datas)
    if (!data.bundleInPack && !BundleDownload::IsCached(name, data.bundleHash)) changed.push_back(data);
  return changed;
}

// Opening and closing

Bundle& BundlesManager::Load(const std::string& bundleName) {
  Bundle& bundle = LoadAsync(bundleName);
  bundle.Finish();
  return bundle;
}

Bundle& BundlesManager::LoadAsync(const std::string& bundleName) {
  // A bundle that failed is shared too, error and all, until Update has removed it.
  if (auto* found = state->bundles.Find(bundleName)) {
    (*found)->Load();
    return **found;
  }
  auto made = std::make_unique<Bundle>(bundleName);
  made->Open();
  if (const BundleData* data = GetBundleData(bundleName)) {
    state->loading.insert(bundleName);
    for (const std::string& other : data->bundleDependencies) {
      // If a needs b and b needs a, loading a reaches b, which leaves a out; a then holds b, but
      // not the other way round.
      if (!state->loading.contains(other)) {
        made->dependencies.push_back(&LoadAsync(other));
      } else if (data->bundleInPack) {
        Debug::LogWarning("Cyclic dependence " + bundleName);
      }
    }
    state->loading.erase(bundleName);
  }
  made->Load();
  // Added after its dependencies, which is the order the destructor of State relies on.
  return *state->bundles.Add(bundleName, std::move(made));
}

void BundlesManager::Update() {
  std::vector<std::string> closed;
  for (auto& [name, bundle] : state->bundles) {
    // One that is still loading is moved on here and closed only when it is done.
    if (bundle->references > 0 || !bundle->IsDone()) continue;
    Debug::Log("Unload " + name);
    bundle->opened = nullptr;
    // Dependencies stand earlier in the map, so this pass is already beyond them and they close in
    // the next Update.
    for (Bundle* other : std::exchange(bundle->dependencies, {})) other->Unload();
    closed.push_back(name);
  }
  for (const std::string& name : closed) state->bundles.Remove(name);
}

}  // namespace Frame::Res
