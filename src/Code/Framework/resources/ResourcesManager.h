// The one door to what the client loads by path. A load looks among what was given back (the pool), then
// among what came with the program, then in the bundles.
//
//   Object* panel = ResourcesManager::LoadSceneObject(path, true);  // a copy of the template
//   ResourcesManager::Unload(path, panel, true);                    // back to the pool
//
// What is missing gives none, and an error line. Whoever loads something gives it back in the end: a copy as
// an instance; what is shared, such as a texture or the template itself, not.
#pragma once

#include <functional>
#include <string>
#include <unordered_set>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/assets/Resources.h"
#include "engine/scene/Object.h"

namespace Engine {
class Material;
class Sprite;
class Texture;
class TextureWidget;
}  // namespace Engine

namespace Frame::Res {

// What a load asks for.
struct ResourceKind {
  bool (*fits)(const Engine::Referable& thing);
  Engine::AssetTest fitsAsset;
  bool isSceneObject;
};
template <class T>
const ResourceKind& KindOf() {
  constexpr bool isSceneObject = std::is_same_v<T, Engine::Object>;
  using Stored =
      std::conditional_t<isSceneObject, Engine::Template,
                         std::conditional_t<std::is_base_of_v<Engine::Asset, T>, T, Engine::Asset>>;
  static constexpr ResourceKind kind{[](const Engine::Referable& thing) {
                                       if constexpr (std::is_same_v<T, Engine::Referable>) {
                                         return true;
                                       } else {
                                         return dynamic_cast<const T*>(&thing) != nullptr;
                                       }
                                     },
                                     Engine::IsOfType<Stored>, isSceneObject};
  return kind;
}

class ResourcesManager {
 public:
  using Callback = std::function<void(Engine::Referable* thing)>;

  // T is Engine::Object for a template, the class of an asset, or Engine::Referable for whatever is there.
  // Only templates are ever copied.
  template <class T>
  static T* LoadResource(const std::string& path, bool isClone = false) {
    return static_cast<T*>(Load(path, KindOf<T>(), isClone));
  }
  // Calls back once: inside this call when the pool has it, so store your data first; else in a later frame.
  template <class T>
  static void LoadResourceAsync(const std::string& path, std::function<void(T*)> onOver,
                                bool isClone = false) {
    LoadAsync(
        path, KindOf<T>(),
        [onOver = std::move(onOver)](Engine::Referable* thing) {
          if (onOver) onOver(static_cast<T*>(thing));
        },
        isClone);
  }
  // All of that class in the bundle that holds the path.
  template <class T>
  static std::vector<T*> LoadAllResource(const std::string& path) {
    return Cast<T>(LoadAll(path, KindOf<T>()));
  }
  template <class T>
  static void LoadAllResourceAsync(const std::string& path, std::function<void(std::vector<T*>)> onOver) {
    LoadAllAsync(path, KindOf<T>(), [onOver = std::move(onOver)](const std::vector<Engine::Asset*>& all) {
      if (onOver) onOver(Cast<T>(all));
    });
  }

  static Engine::Object* LoadSceneObject(const std::string& path, bool isClone = false) {
    return LoadResource<Engine::Object>(path, isClone);
  }
  static void LoadSceneObjectAsync(const std::string& path, std::function<void(Engine::Object*)> onOver,
                                   bool isClone = false) {
    LoadResourceAsync<Engine::Object>(path, std::move(onOver), isClone);
  }
  static Engine::Texture* LoadTexture(const std::string& path);
  static Engine::Material* LoadMaterial(const std::string& path);
  static Engine::Sprite& LoadSprite(const std::string& path);  // plain white when there is none
  static Engine::Sprite& DefaultSprite();
  // Shows what a bundle has by the path, as soon as it is there: a texture, a sprite, or a template's sprite.
  static void LoadImage(Engine::TextureWidget* image, const std::string& path);
  static std::string LoadText(const std::string& path);  // empty when there is none
  static std::vector<uint8_t> LoadTextBytes(const std::string& path);
  static bool Exists(const std::string& path);  // in a bundle

  // The pool keeps it for the next load; the action runs when the pool lets go of it. None is ignored.
  static void Unload(const std::string& path, Engine::Referable* thing, bool isInstance,
                     std::function<void()> action = nullptr);

  // The paths, without their endings, of what came with the program. They count as they are written.
  static void AddOriginalResReference(std::unordered_set<std::string> paths);

  // Loads from bundles that take more milliseconds are logged; none while it is negative, as at first.
  static void SetWarningLoadUseTime(int32_t milliseconds);

 private:
  static Engine::Referable* Load(const std::string& path, const ResourceKind& kind, bool isClone);
  static void LoadAsync(const std::string& path, const ResourceKind& kind, Callback onOver, bool isClone);
  static std::vector<Engine::Asset*> LoadAll(const std::string& path, const ResourceKind& kind);
  static void LoadAllAsync(const std::string& path, const ResourceKind& kind,
                           std::function<void(const std::vector<Engine::Asset*>&)> onOver);
  template <class T>
  static std::vector<T*> Cast(const std::vector<Engine::Asset*>& assets) {
    std::vector<T*> all;
    for (Engine::Asset* asset : assets) all.push_back(static_cast<T*>(asset));
    return all;
  }
};

}  // namespace Frame::Res

namespace HotFix_Project {

using ::Frame::Res::ResourcesManager;

}  // namespace HotFix_Project
