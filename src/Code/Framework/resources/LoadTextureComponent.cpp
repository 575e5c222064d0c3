/*
 * Keeps a texture widget in step with a path. LoadTexture first gives back the picture shown
 * before, then asks ResourcesManager, and the answer, inside the call or later, comes to
 * LoadTextureDone. The token in request ties an answer to its load: once it is reset by a new load
 * or by Dispose, a late answer goes straight back to the manager.
 */
#include "Code/Framework/resources/LoadTextureComponent.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/kit/SpriteWidget.h"

namespace HotFix_Project {

using Engine::Referable;

LoadTextureComponent::LoadTextureComponent(Engine::TextureWidget* texture) : texture(texture) {}
Engine::TextureWidget* LoadTextureComponent::Texture() const { return texture; }

void LoadTextureComponent::LoadTexture(const std::string& newPath, Options newOptions) {
  Options old = std::exchange(options, newOptions);
  // True also while this path is still loading: that load goes on, and reads the options stored
  // above when it ends.
  if (newPath == texPath) {
    bool changed = options.isSetPixelPerfect != old.isSetPixelPerfect || options.isGray != old.isGray;
    if (changed) UpdateShowTextureInfo();
    return;
  }
  UnloadShowTexture();
  texPath = newPath;
  if (texPath.empty()) return;
  // Made before the load starts, because the pool can answer inside the call.
  request = std::make_shared<int>();
  if (!options.async) return LoadTextureDone(ResourcesManager::LoadResource<Referable>(texPath));
  ResourcesManager::LoadResourceAsync<Referable>(
      texPath, [this, newPath, request = std::weak_ptr<int>(request)](Referable* object) {
        if (request.expired()) return ResourcesManager::Unload(newPath, object, false);
        LoadTextureDone(object);
      });
}

void LoadTextureComponent::LoadTextureDone(Referable* object) {
  // Who hears of it may drop this loader, or ask it for another picture.
  std::string path = texPath;
  // Held weakly outside the object: once onDone has run, this component may be destroyed, and no
  // member may be touched until the token proves alive.
  std::weak_ptr<int> current = request;
  auto done = onDone;
  done();
  if (current.expired()) return ResourcesManager::Unload(path, object, false);
  if (!object) return Debug::LogError(" Texture is null path " + path);
  obj = object;
  if (!texture) return;
  if (auto* apart = dynamic_cast<Engine::ETC1TextureInfo*>(object)) {
    texture->SetEtc1Info(apart);
  } else {
    texture->SetTexture(dynamic_cast<Engine::Texture*>(object));
  }
  UpdateShowTextureInfo();
}

void LoadTextureComponent::UpdateShowTextureInfo() {
  if (!texture) return;
  if (options.isSetPixelPerfect) texture->MakePixelPerfect();
  texture->SetDisabled(options.isGray);
}

void LoadTextureComponent::UnloadShowTexture() {
  request = nullptr;
  // The path is kept for Unload, but emptied here so that asking for it again starts a new load.
  std::string path = std::exchange(texPath, "");
  if (!obj) return;
  ResourcesManager::Unload(path, obj, false);
  obj = nullptr;
  if (!texture) return;
  texture->SetEtc1Info(nullptr);
  texture->SetTexture(nullptr);
}

void LoadTextureComponent::Dispose() {
  UnloadShowTexture();
  texture = nullptr;
  options = {};
}

}  // namespace HotFix_Project
