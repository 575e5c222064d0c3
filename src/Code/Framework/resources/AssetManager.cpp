/*
 * Loads assets out of bundles, shares them by path and lets them go when nobody holds them.
 * LoadInternal finds or begins a handle, and polling IsDone takes it from waiting for its bundle,
 * through the request for the asset, to done. Unload only lowers a count; the manager's Update,
 * once a frame, disposes of finished handles whose count is used up. Upgrade works apart from the
 * handles and downloads the bundles that have changed.
 */
#include "Code/Framework/resources/AssetManager.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/BundleDownload.h"
#include "Code/Framework/resources/BundlesManager.h"
#include "Code/Framework/resources/PathUtils.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"

namespace Frame::Res {

namespace {

constexpr float sweepInterval = 120;  // seconds in which nothing is loading

constinit Engine::Ref<AssetManager> instance;
constinit Engine::Global<std::string> remoteAssetPath;

}  // namespace

// A handle

void Asset::Unload() {
  // Nothing is freed here. The manager's next Update sees the count, and an ask that comes before
  // it can still take up the same handle.
  if (--references < 0) Debug::LogError("refCount < 0");
}

void Asset::Begin(const std::string& path, Engine::AssetTest test) {
  fits = test;
  const BundleName* name = BundlesManager::GetBundleName(path);
  if (!name) {
    Debug::LogError("The BundleName is not found,  path =  " + path + "   assetNameInBundle  bundleName ");
    // Done without a bundle or a request: IsDone returns before it touches the bundle, and Get
    // gives null.
    done = true;
    return;
  }
  assetPath = name->assetNameInBundle;
  bundle = &BundlesManager::LoadAsync(name->bundleName);
}

// Each call moves the loading on by at most one step, so a handle that nobody polls stays where it
// is.
bool Asset::IsDone() {
  if (done) return true;
  if (!request) {
    if (!bundle->IsDone()) return false;
    if (Engine::Bundle* opened = bundle->AssetBundle()) {
      request = opened->LoadAsync(assetPath, fits);
      return false;
    }
    // The bundle is finished but could not be opened. The handle still becomes done, without a
    // request, so that waiting ends.
    Debug::LogError(bundle->error);
  } else if (!request->done) {
    return false;
  }
  return done = true;
}

void Asset::Finish() {
  if (done) return;
  bundle->Finish();
  // The first IsDone usually starts the request and returns false, the request is then finished on
  // the spot, and the second IsDone returns true.
  while (!IsDone())
    if (request) request->Finish();
}

float Asset::Progress() const {
  if (done) return 1;
  // Bundle and asset count half each: with the bundle at 1 and the request at 0.4 this gives 0.7.
  // Until there is a request it stays at 0.
  return request ? (request->progress + bundle->Progress()) / 2 : 0;
}

Engine::Asset* Asset::Get(Engine::AssetTest test) {
  if (!done || !request) return nullptr;
  Engine::Asset* asset = request->result;
  // Asking with the test used for loading gives the stored result even if it is null, so a failed
  // load isn't repeated.
  if (test == fits || (asset && test(*asset))) return asset;
  // A picture is a texture for one who asks and a sprite for another.
  return bundle->AssetBundle()->Load(assetPath, test);
}

std::vector<Engine::Asset*> Asset::GetAll(Engine::AssetTest test) {
  Engine::Bundle* opened = done && bundle ? bundle->AssetBundle() : nullptr;
  return opened ? opened->LoadAll(test) : std::vector<Engine::Asset*>();
}

void Asset::Update() {
  // Each number is the time left until one reference is given back. It runs in game time, and only
  // once the asset is done, as the manager updates no others.
  std::erase_if(delayUnloadTime, [this](float& left) {
    left -= Engine::Time().delta;
    if (left > 0) return false;
    Unload();
    return true;
  });
}

void Asset::Dispose() {
  Debug::Log("Unload " + assetPath);
  request = nullptr;
  // The exchange empties the pointer first, so a second Dispose can't give the bundle back twice.
  // Whoever still keeps the handle gets null from Get.
  if (bundle) std::exchange(bundle, nullptr)->Unload();
}

// The manager

AssetManager& AssetManager::Instance() { return *instance; }
void AssetManager::OnCreate() { instance = this; }

const std::string& AssetManager::RemoteAssetPath() { return *remoteAssetPath; }
void AssetManager::UpdateRemoteAssetPath(std::string url) { *remoteAssetPath = std::move(url); }

Engine::Routine AssetManager::Initialize(std::string url) {
  UpdateRemoteAssetPath(std::move(url));
  Engine::Routine catalogue = BundlesManager::Initialize();
  co_await std::move(catalogue);
}

bool AssetManager::Exists(const std::string& path) { return BundlesManager::GetBundleName(path) != nullptr; }

AssetManager::Handle AssetManager::LoadInternal(const std::string& path, Engine::AssetTest fits) {
  // Unload lowers the case in the same way, so spellings that differ only in case share one
  // handle.
  std::string key = Engine::ToLowerAscii(path);
  Handle handle = assets.Get(key);
  if (!handle) {
    handle = std::make_shared<Asset>();
    // Only the first caller's test shapes the request; later callers with another one are served
    // by Get.
    handle->Begin(key, fits);
    assets.Add(key, handle);
  }
  // Done for a found handle as well as for a new one, so that each ask is matched by its own
  // Unload.
  handle->Load();
  return handle;
}

AssetManager::Handle AssetManager::LoadAsset(const std::string& path, Engine::AssetTest fits) {
  Handle handle = LoadInternal(path, fits);
  handle->Finish();
  return handle;
}

AssetManager::Handle AssetManager::LoadAssetAsync(const std::string& path, Engine::AssetTest fits,
                                                  Completion completion) {
  // Takes what it needs as parameters, which are copied into the coroutine's frame. Captures would
  // be lost with the lambda when this method returns, while the routine still waits.
  auto wait = [](Handle handle, Completion completion) -> Engine::Routine {
    Engine::Wait loading = Engine::WaitWhile([=] { return !handle->IsDone(); });
    co_await loading;
    // Called after a failed load too, so the receiver must expect null from Get.
    if (completion) completion(*handle);
  };
  Handle handle = LoadInternal(path, fits);
  Engine::StartRoutine(this, wait(handle, std::move(completion)));
  return handle;
}

void AssetManager::Unload(const std::string& path) {
  if (!instance || path.empty()) return;
  if (Handle handle = instance->assets.Get(Engine::ToLowerAscii(path))) handle->Unload();
}

void AssetManager::Update() {
  bool loading = false;
  std::vector<std::string> gone;
  for (auto& [path, handle] : assets) {
    // This poll also drives the loading. A handle still under way is kept even if its count is
    // already 0.
    if (!handle->IsDone()) {
      loading = true;
      continue;
    }
    handle->Update();
    if (handle->references > 0) continue;
    handle->Dispose();
    gone.push_back(path);
  }
  // Removed after the loop, since taking entries out of the map while walking it would upset the
  // walk.
  for (const std::string& path : gone) assets.Remove(path);
  if (loading) return;
  BundlesManager::Update();
  // Despite its name this is a sum of elapsed game time, which stands still while anything is
  // loading.
  lastUnloadUnusedAssetsTime += Engine::Time().delta;
  if (lastUnloadUnusedAssetsTime <= sweepInterval) return;
  lastUnloadUnusedAssetsTime = 0;
  Engine::Resources::SweepAsync();
}

// The upgrade

Engine::Routine AssetManager::Upgrade(Progress dealcb, Progress overcb) {
  constexpr size_t atOnce = 8;
  struct Running {
    BundleData data;
    std::unique_ptr<BundleDownload> download;
  };
  std::vector<BundleData> changed = BundlesManager::GetChangedList();
  double total = 0, finished = 0, current = 0;
  for (const BundleData& data : changed) total += static_cast<double>(data.bundleSize);
  // With nothing to download the loop is skipped, but overcb is still called at the end.
  if (total <= 0) changed.clear();

  double start = Engine::Time().RealTime();
  std::vector<Running> running;
  for (size_t next = 0; next < changed.size() || !running.empty();) {
    // Refills the free places: of 20 bundles 8 start at once, and the ninth starts when one of
    // them is done.
    for (; next < changed.size() && running.size() < atOnce; next++) {
      const BundleData& data = changed[next];
      std::string address = Utils::PathUtils::GetDataPath(data.bundleName);
      running.push_back({data, std::make_unique<BundleDownload>(data.bundleName, data.bundleHash, address)});
    }
    co_await Engine::EndOfFrame();
    for (Running& one : running) {
      if (!one.download->IsDone()) continue;
      // A failed download counts with its full size too, so the progress reaches the total; its
      // error is logged and the rest go on.
      finished += static_cast<double>(one.data.bundleSize);
      if (!one.download->error.empty()) Debug::LogError(one.data.bundleName + ": " + one.download->error);
      one.download = nullptr;
    }
    std::erase_if(running, [](const Running& one) { return !one.download; });
    // Summed anew in each frame: 100 bytes finished and half of a running 40 give 120.
    current = finished;
    for (const Running& one : running)
      current += one.download->Progress() * static_cast<double>(one.data.bundleSize);
    if (dealcb) dealcb(current, total);
  }
  // The time is written in units of 100 nanoseconds, so 2.5 seconds appear as 25000000.
  if (!changed.empty())
    Debug::Log("Upgrade Assets UseTime:{0}", static_cast<int64_t>((Engine::Time().RealTime() - start) * 1e7));
  if (overcb) overcb(current, total);
}

}  // namespace Frame::Res
