// The bundles that are open: each is shared by all who need it, brings along the bundles it depends on, and
// is closed when nobody holds it any more.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Code/Framework/resources/BundleDatas.h"
#include "engine/scene/Routine.h"

namespace Engine {
class Bundle;
}

namespace Frame::Res {

class BundleDownload;

class Bundle {
 public:
  int32_t references = 0;
  const std::string name;
  std::string error;  // empty when all is well

  explicit Bundle(std::string name);
  ~Bundle();

  void Load() { references++; }
  void Unload();

  // Asked again and again it moves on.
  bool IsDone();
  void Finish();  // returns when it is done
  float Progress() const;
  Engine::Bundle* AssetBundle() { return IsDone() && error.empty() ? opened.get() : nullptr; }

 private:
  friend class BundlesManager;
  void Open();

  std::vector<Bundle*> dependencies;  // on which it holds a reference
  std::unique_ptr<BundleDownload> coming;
  std::unique_ptr<Engine::Bundle> opened;
};

class BundlesManager {
 public:
  // Reads the catalogue, and which bundles came with the program.
  static Engine::Routine Initialize();

  static const BundleName* GetBundleName(const std::string& assetPath);  // none for an unknown path
  static const BundleData* GetBundleData(const std::string& bundleName);
  static bool IsInternal(const std::string& bundleName);
  // What is neither in the package nor already on the device, in the order of the catalogue.
  static std::vector<BundleData> GetChangedList();

  // Each adds a reference to the bundle; its own dependencies are held by the bundle. Load returns when all
  // of them are there.
  static Bundle& Load(const std::string& bundleName);
  static Bundle& LoadAsync(const std::string& bundleName);

  static void Update();  // closes what nobody holds any more
};

}  // namespace Frame::Res
