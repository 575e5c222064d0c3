// Everything that is read out of bundles, one handle for each path, shared by all who loaded it. A handle
// that nobody holds is let go in the next frame, and its bundle after it; from time to time, when nothing is
// being loaded, what no object uses any more is swept away. Game code asks the ResourcesManager instead.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/assets/Resources.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace Frame::Res {

class Bundle;

class Asset {
 public:
  int32_t references = 0;
  std::string assetPath;  // in its bundle
  Bundle* bundle = nullptr;

  void Load() { references++; }
  void Unload();
  void DelayUnload(float seconds) { delayUnloadTime.push_back(seconds); }

  // Asked again and again it moves on.
  bool IsDone();
  void Finish();  // returns when it is done
  float Progress() const;

  // None when it could not be loaded, and once the handle is let go.
  Engine::Asset* Get(Engine::AssetTest fits = Engine::IsOfType<Engine::Asset>);
  std::vector<Engine::Asset*> GetAll(Engine::AssetTest fits);  // of its bundle

 private:
  friend class AssetManager;
  void Begin(const std::string& path, Engine::AssetTest fits);
  void Update();
  void Dispose();

  Engine::AssetTest fits = nullptr;
  std::shared_ptr<Engine::Loading<Engine::Asset>> request;
  bool done = false;
  std::vector<float> delayUnloadTime;
};

class AssetManager : public Engine::Component {
 public:
  using Handle = std::shared_ptr<Asset>;
  using Completion = std::function<void(Asset& handle)>;
  using Progress = std::function<void(double current, double total)>;  // bytes

  static AssetManager& Instance();

  // Where bundles come from, ending in a slash.
  static const std::string& RemoteAssetPath();
  static void UpdateRemoteAssetPath(std::string url);
  static Engine::Routine Initialize(std::string url);

  static bool Exists(const std::string& path);
  // Each load adds a reference. The path counts in any case of letters.
  Handle LoadAsset(const std::string& path, Engine::AssetTest fits);
  // Calls back in a later frame, also when the load failed.
  Handle LoadAssetAsync(const std::string& path, Engine::AssetTest fits, Completion completion);
  static void Unload(const std::string& path);

  // Brings all bundles that changed to the device, at most eight at a time. What fails is logged, counts as
  // done and is fetched when it is needed. Told the progress in every frame, then once the end.
  static Engine::Routine Upgrade(Progress dealcb, Progress overcb);

  void OnCreate() override;
  void Update() override;

 private:
  Handle LoadInternal(const std::string& path, Engine::AssetTest fits);

  Engine::OrderedMap<std::string, Handle> assets;  // by path, in small letters
  float lastUnloadUnusedAssetsTime = 0;
};

}  // namespace Frame::Res
