// What the client can load by name. The content build writes one folder with a catalogue; a name such as
// "Res/Prefabs/UI/Notice/NoticePanel" leads to a file and its kind. Names never leave that folder, count
// with or without their ending, and in any case of letters.
//
// A synchronous load answers at once. An asynchronous one never completes in the frame in which it starts.
// What is missing or broken gives none and one clear error line. What was loaded once is shared.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Loading.h"

namespace Engine {

class Object;

// A text or bytes, as a file has them.
class TextAsset : public Asset {
 public:
  std::vector<uint8_t> bytes;
  std::string_view Text() const { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
};

// An object tree to make copies of.
class Template : public Asset {
 public:
  Ref<Object> original;  // asleep

  ~Template() override;
  Object& Instantiate(Object* parent = nullptr) const;
  void VisitAssets(const std::function<void(Asset*)>& visit) const override;
};

// Objects to begin with: what LoadScene reads.
class SceneAsset : public Asset {
 public:
  std::string text, file;
};

// One path may lead to several assets: a picture is a texture and a sprite. A test tells which is meant.
using AssetTest = bool (*)(const Asset& asset);
template <class T>
bool IsOfType(const Asset& asset) {
  if constexpr (std::is_same_v<T, Asset>) return true;
  return dynamic_cast<const T*>(&asset) != nullptr;
}

namespace Resources {

// The folder that the content build wrote; names are looked up in its catalogue.
void SetFolder(std::string folder);
const std::string& Folder();

bool Exists(std::string_view path);
// The one that every load asks. Throws std::runtime_error, the reason, when there is no such asset.
Asset& Require(std::string_view path, AssetTest fits);
Asset* LoadAny(std::string_view path, AssetTest fits = IsOfType<Asset>);
template <class T>
T* Load(std::string_view path) {
  return dynamic_cast<T*>(LoadAny(path, IsOfType<T>));
}
std::shared_ptr<Loading<Asset>> LoadAsync(std::string_view path, AssetTest fits = IsOfType<Asset>);
// For what the client can make itself, such as a plain screen: it is asked when the folder has nothing by
// that path.
void Provide(std::string kind, std::string path, std::function<Asset&()> make);
bool IsProvided(std::string_view path);  // written as it was there
// The paths of everything of that kind.
std::vector<std::string> PathsOfKind(std::string_view kind);

// Ends it at once; a later load makes it anew.
void Unload(Asset* asset);
// Ends what was left over when its bundle was closed, unless a component refers to it.
void Sweep();
std::shared_ptr<Operation> SweepAsync();
void LeaveToSweep(std::vector<Ref<Asset>> assets);

}  // namespace Resources

// Puts another scene in the place of the present one, by path or by its name alone. Objects kept across
// scenes stay, timers are cancelled; the old objects are gone at the end of the frame. False, and nothing
// changed, when there is no such scene.
bool LoadScene(std::string_view name);
std::shared_ptr<Operation> LoadSceneAsync(std::string_view name);

}  // namespace Engine
