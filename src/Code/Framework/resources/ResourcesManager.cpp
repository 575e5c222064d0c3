/*
 * Finds things by path and hands them out in the form the caller asked for. Load and LoadAsync try
 * the pool, then what came with the program, then AssetManager, and pass the asset through Give,
 * which makes a copy of a template on demand. LoadAll, LoadAllAsync and LoadImage go straight to
 * AssetManager. Unload closes the circle by filling the pool that the next load searches. The set
 * of original paths and the time limit are shared by all calls, so they should be set before the
 * first load.
 */
#include "Code/Framework/resources/ResourcesManager.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/AssetManager.h"
#include "Code/Framework/resources/BundlesManager.h"
#include "Code/Framework/resources/PoolManager.h"
#include "Code/Framework/resources/ResourcesLoadingRecord.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/draw/Material.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/kit/SpriteWidget.h"

namespace Frame::Res {

using Engine::Object;
using Engine::Referable;
using Engine::Sprite;

namespace {

struct State {
  // Unset and empty are told apart only for the error lines in OriginalPath; either way nothing is
  // found in it.
  std::optional<std::unordered_set<std::string>> original;
  Engine::Ref<Sprite> defaultSprite;
  int32_t warningLoadUseTime = -1;
};
constinit Engine::Global<State> state;

// What the caller gets of an asset: itself, or a template's object or a copy of it.
Referable* Give(Engine::Asset* asset, const ResourceKind& kind, bool isClone) {
  // Other assets than templates are shared, so isClone means nothing for them.
  if (!asset || !kind.isSceneObject) return asset;
  // The cast relies on KindOf, which pairs isSceneObject with a test for Engine::Template.
  auto& original = static_cast<Engine::Template&>(*asset);
  return isClone ? &original.Instantiate() : original.original.Get();
}

Referable* TakeFromPool(const std::string& path, const ResourceKind& kind, bool isClone) {
  // Without a pool the load simply goes on to the other sources.
  if (!Entrance::poolManager) return nullptr;
  PoolManager::Taken taken = Entrance::poolManager->GetFreePoolItem(path, kind.fits);
  // The shared template must not become somebody's own.
  if (taken.thing && !taken.isInstance && isClone && kind.isSceneObject)
    return &Object::Clone(static_cast<Object&>(*taken.thing));
  return taken.thing;
}

// The path without its ending, when it came with the program; otherwise empty.
std::string OriginalPath(const std::string& path) {
  // These checks only log; the search goes on.
  if (path.empty()) Debug::LogError("IsNeedLoadOriginalRes string.IsNullOrEmpty(path) ={0}", path);
  if (!state->original) {
    Debug::LogError("IsNeedLoadOriginalRes _originalResHash == null");
  } else if (state->original->empty()) {
    Debug::LogError("IsNeedLoadOriginalRes _originalResHash.Count == 0");
  }
  // "UI/Main.prefab" becomes "UI/Main". Without a dot rfind gives npos and the path stays whole.
  std::string cut = path.substr(0, path.rfind('.'));
  // What the client makes itself gives way to what a bundle brings.
  bool isOriginal = (state->original && state->original->contains(cut)) ||
                    (Engine::Resources::IsProvided(cut) && !AssetManager::Exists(path));
  return isOriginal ? cut : "";
}

// What a widget shows of an asset: a texture, and which part of it.
struct Picture {
  Engine::Texture* texture = nullptr;
  Engine::Rect area{0, 0, 1, 1};
};
std::optional<Picture> PictureOf(Engine::Asset* asset) {
  if (auto* texture = dynamic_cast<Engine::Texture*>(asset)) return Picture{texture};
  if (auto* sprite = dynamic_cast<Sprite*>(asset)) {
    // Two corners become a corner and a size: (0.25, 0.5, 0.75, 1) gives x 0.25, y 0.5, width 0.5,
    // height 0.5.
    Engine::Vector4 area = sprite->TextureCoordinates();
    return Picture{sprite->texture, {area.x, area.y, area.z - area.x, area.w - area.y}};
  }
  auto* shown = dynamic_cast<Engine::Template*>(asset);
  if (!shown) return std::nullopt;
  // A sprite renderer goes before a texture widget. If it has no sprite, the inner call finds no
  // type that fits and there is no picture.
  if (auto* renderer = shown->original->Get<Engine::SpriteRenderer>()) return PictureOf(renderer->sprite);
  auto* image = shown->original->Get<Engine::TextureWidget>();
  return image ? std::optional(Picture{image->MainTexture(), image->TextureArea()}) : std::nullopt;
}

// Tells of loads from bundles that take too long.
class Stopwatch {
 public:
  void Check(const char* mode, const std::string& path) const {
    if (state->warningLoadUseTime < 0) return;
    // Seconds become whole milliseconds: 0.25 s is 250, which a limit of 250 lets pass and a limit
    // of 249 logs.
    auto used = static_cast<int64_t>((Engine::Time().RealTime() - start) * 1000);
    if (used > state->warningLoadUseTime)
      Debug::LogWarning("[Load Res {0}] Load Use Time {1} -> {2}", mode, used, path);
  }

 private:
  double start = Engine::Time().RealTime();
};

}  // namespace

void ResourcesManager::AddOriginalResReference(std::unordered_set<std::string> paths) {
  // Takes the place of the earlier set instead of adding to it. The paths must be cut at the last
  // dot, as OriginalPath looks them up that way.
  state->original = std::move(paths);
}
void ResourcesManager::SetWarningLoadUseTime(int32_t milliseconds) {
  state->warningLoadUseTime = milliseconds;
}
bool ResourcesManager::Exists(const std::string& path) { return AssetManager::Exists(path); }

Referable* ResourcesManager::Load(const std::string& path, const ResourceKind& kind, bool isClone) {
  if (Referable* pooled = TakeFromPool(path, kind, isClone)) return pooled;
  // Reached only when the pool had nothing, so a thing taken from the pool is not counted again.
  ResourcesLoadingRecord::Instance().ResLoadRecord(path);
  if (std::string original = OriginalPath(path); !original.empty()) {
    Engine::Asset* asset = Engine::Resources::LoadAny(original, kind.fitsAsset);
    // Only a missing template that was to be copied is logged here; for other kinds the caller
    // just gets null.
    if (!asset && isClone && kind.isSceneObject)
      Debug::LogError("LoadLocalOriginalResource error ={0}", original);
    return Give(asset, kind, isClone);
  }
  Stopwatch watch;
  AssetManager::Handle handle = AssetManager::Instance().LoadAsset(path, kind.fitsAsset);
  watch.Check("Sync", path);
  return Give(handle->Get(kind.fitsAsset), kind, isClone);
}

void ResourcesManager::LoadAsync(const std::string& path, const ResourceKind& kind, Callback onOver,
                                 bool isClone) {
  if (Referable* pooled = TakeFromPool(path, kind, isClone)) return onOver(pooled);
  ResourcesLoadingRecord::Instance().ResLoadRecord(path);
  if (std::string original = OriginalPath(path); !original.empty()) {
    // All it needs comes in as parameters, because a coroutine copies those into its own frame.
    // Captures would live in this lambda, which is gone when LoadAsync returns while the routine
    // still waits.
    auto wait = [](std::shared_ptr<Engine::Loading<Engine::Asset>> loading, ResourceKind kind,
                   Callback onOver, bool isClone) -> Engine::Routine {
      Engine::Wait arrival = Engine::WaitWhile([=] { return !loading->done; });
      co_await arrival;
      onOver(Give(loading->result, kind, isClone));
    };
    auto loading = Engine::Resources::LoadAsync(original, kind.fitsAsset);
    Engine::StartRoutine(nullptr, wait(std::move(loading), kind, std::move(onOver), isClone));
    return;
  }
  // The callback holds a copy with the same start, so the time runs from the request to the
  // arrival.
  Stopwatch watch;
  // The kind is held by reference, which works because KindOf returns a static. A kind built on
  // the stack would be gone when the callback runs.
  AssetManager::Instance().LoadAssetAsync(path, kind.fitsAsset,
                                          [=, &kind, onOver = std::move(onOver)](Asset& handle) {
                                            watch.Check("Async", path);
                                            onOver(Give(handle.Get(kind.fitsAsset), kind, isClone));
                                          });
}

std::vector<Engine::Asset*> ResourcesManager::LoadAll(const std::string& path, const ResourceKind& kind) {
  Stopwatch watch;
  // Neither the pool nor the program's own assets are asked, and the load is not recorded.
  AssetManager::Handle handle = AssetManager::Instance().LoadAsset(path, kind.fitsAsset);
  watch.Check("Sync", path);
  return handle->GetAll(kind.fitsAsset);
}
void ResourcesManager::LoadAllAsync(const std::string& path, const ResourceKind& kind,
                                    std::function<void(const std::vector<Engine::Asset*>&)> onOver) {
  Stopwatch watch;
  // As in LoadAsync, the kind must outlive this call.
  AssetManager::Instance().LoadAssetAsync(path, kind.fitsAsset,
                                          [=, &kind, onOver = std::move(onOver)](Asset& handle) {
                                            watch.Check("Async", path);
                                            onOver(handle.GetAll(kind.fitsAsset));
                                          });
}

Engine::Texture* ResourcesManager::LoadTexture(const std::string& path) {
  return LoadResource<Engine::Texture>(path);
}
Engine::Material* ResourcesManager::LoadMaterial(const std::string& path) {
  return LoadResource<Engine::Material>(path);
}

Sprite& ResourcesManager::LoadSprite(const std::string& path) {
  const BundleName* name = BundlesManager::GetBundleName(path);
  Sprite* sprite = nullptr;
  // For a sprite inside an atlas the atlas itself is loaded, so the pool is searched and the load
  // recorded under atlasName, not under the sprite's path.
  if (name && name->atlasSprite) {
    Engine::Atlas* atlas = LoadResource<Engine::Atlas>(name->atlasName);
    sprite = atlas ? atlas->Find(name->spriteName) : nullptr;
  } else if (name || !OriginalPath(path).empty()) {
    sprite = LoadResource<Sprite>(path);
  } else {
    Debug::LogError("bundleName is Null " + path);
  }
  return sprite ? *sprite : DefaultSprite();
}

Sprite& ResourcesManager::DefaultSprite() {
  // Made on first use and then shared by its callers, so changing it changes what they all show.
  if (!state->defaultSprite) state->defaultSprite = &Sprite::Create(Engine::Texture::White());
  return *state->defaultSprite;
}

void ResourcesManager::LoadImage(Engine::TextureWidget* image, const std::string& path) {
  // The widget may be gone before the asset arrives, so the callback holds a reference that it can
  // test.
  auto show = [path, held = Engine::Ref(image)](Asset& handle) {
    Engine::Asset* asset = handle.Get();
    if (!asset) return Debug::LogError("LoadImage [" + path + "] error !");
    std::optional<Picture> picture = PictureOf(asset);
    // An asset that holds no picture leaves the widget as it was.
    if (!held || !picture) return;
    held->SetTexture(picture->texture);
    held->SetTextureArea(picture->area);
  };
  AssetManager::Instance().LoadAssetAsync(path, Engine::IsOfType<Engine::Asset>, show);
}

std::vector<uint8_t> ResourcesManager::LoadTextBytes(const std::string& path) {
  auto* text = LoadResource<Engine::TextAsset>(path);
  // The bytes are copied out, so the result does not depend on the asset.
  return text ? text->bytes : std::vector<uint8_t>();
}
std::string ResourcesManager::LoadText(const std::string& path) {
  auto* text = LoadResource<Engine::TextAsset>(path);
  // Bytes that are not valid UTF-8 are mended here, while LoadTextBytes gives them as they are.
  return text ? Engine::ToValidUtf8(text->Text()) : "";
}

void ResourcesManager::Unload(const std::string& path, Referable* thing, bool isInstance,
                              std::function<void()> action) {
  if (!thing) return;
  if (!path.empty() && Entrance::poolManager)
    return Entrance::poolManager->RecycleItem(path, thing, isInstance, std::move(action));
  // From here on the thing cannot be pooled, for want of a path or of a pool. A copy is destroyed,
  // and a shared thing is left alone, since others may use it.
  if (path.empty()) Debug::LogError("unload res but path is null");
  if (isInstance) Engine::Destroy(dynamic_cast<Object*>(thing));
}

}  // namespace Frame::Res
