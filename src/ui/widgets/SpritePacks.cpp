/*
 * Builds tables from names to sprites at the first lookup, from the components on and below the
 * pack's object. The simple pack keeps sprites and materials in two tables; the advanced one keeps
 * whole SingleSpriteInfo components and fills in their material and matrix while reading. Lookups
 * give null for an empty or unknown name.
 */
#include "ui/widgets/SpritePacks.h"

#include "engine/scene/Fields.h"

namespace HotFix_Project {

namespace {

template <class T>
T* Find(const std::unordered_map<std::string, Engine::Ref<T>>& all, const std::string& key) {
  auto found = all.find(key);
  return found == all.end() ? nullptr : found->second.Get();
}

}  // namespace

void UISpriteGroup::Describe(Engine::Fields& fields) {
  fields("sprites", sprites);
  fields("mat", mat);
}

void UISpritePackComponent::Init() {
  // Set once, so groups that are added after the first lookup are found only after another call of
  // Init, which adds to the tables without emptying them.
  hasInit = true;
  for (const UISpriteGroup* group : object.GetAllBelow<UISpriteGroup>(true)) {
    for (Engine::Sprite* sprite : group->sprites) {
      if (!sprite) continue;
      // A sprite whose group has no material gets no entry, and GetMat gives null for it.
      if (group->mat) materials[sprite->name] = group->mat;
      // Of two sprites with the same name the one read last stays.
      sprites[sprite->name] = sprite;
    }
  }
}

Engine::Sprite* UISpritePackComponent::GetSprite(const std::string& name) {
  if (name.empty()) return nullptr;
  if (!hasInit) Init();
  return Find(sprites, name);
}
Engine::Material* UISpritePackComponent::GetMat(const std::string& name) {
  if (name.empty()) return nullptr;
  if (!hasInit) Init();
  return Find(materials, name);
}

void SingleSpriteInfo::Describe(Engine::Fields& fields) {
  fields("path", path);
  fields("sprite", sprite);
  fields("pos", pos);
  fields("scale", scale);
}

Engine::Matrix UIAdvancedSpritePackComponent::Pose(const SingleSpriteInfo& info) const {
  return Engine::PoseMatrix(info.pos, Engine::FromEuler({45, 0, 45}), info.scale);
}

void UIAdvancedSpritePackComponent::Init() {
  hasInit = true;
  for (SingleSpriteInfo* info : object.GetAllBelow<SingleSpriteInfo>(true)) {
    const auto* group = info->object.Get<UISpriteGroup>();
    info->mat = group ? group->mat.Get() : nullptr;
    // The matrix is worked out here and not at each lookup: a later change of pos or scale shows
    // in it only after another Init.
    info->matrix = Pose(*info);
    sprites[info->path] = info;
  }
}

SingleSpriteInfo* UIAdvancedSpritePackComponent::GetSprite(const std::string& path) {
  if (path.empty()) return nullptr;
  if (!hasInit) Init();
  return Find(sprites, path);
}
Engine::Material* UIAdvancedSpritePackComponent::GetSpriteMat(const std::string& path) {
  // Goes through GetSprite, because the material is filled in only when the pack is read.
  const SingleSpriteInfo* info = GetSprite(path);
  return info ? info->mat.Get() : nullptr;
}

}  // namespace HotFix_Project
