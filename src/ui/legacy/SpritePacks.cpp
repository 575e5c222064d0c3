/*
 * Both packs walk all the sprite entries below their object and throw at the first repeated name
 * or path, before the newer pack's own Init runs. The advanced pack also poses its sprites, with
 * one fixed place for some of them.
 */
#include "ui/legacy/SpritePacks.h"

#include <set>

namespace Legacy {

namespace {

// Adds a name that isn't there yet.
void AddOnce(std::set<std::string>& names, const std::string& name) {
  if (!names.insert(name).second) throw std::invalid_argument("A sprite is there twice: " + name);
}

}  // namespace

void EngineSpritePack::Init() {
  std::set<std::string> names;
  for (const EngineSpriteGroup* group : object.GetAllBelow<EngineSpriteGroup>(true))
    for (const Engine::Sprite* sprite : group->sprites)
      if (sprite) AddOnce(names, sprite->name);
  UISpritePackComponent::Init();
}

void AdvancedEngineSpritePack::Init() {
  std::set<std::string> paths;
  for (const SingleSpriteInfo* info : object.GetAllBelow<SingleSpriteInfo>(true)) AddOnce(paths, info->path);
  UIAdvancedSpritePackComponent::Init();
}

// Cities have one place, whatever they say.
Engine::Matrix AdvancedEngineSpritePack::Pose(const SingleSpriteInfo& info) const {
  // The word may stand anywhere in the path. Only the place is replaced; the scale still comes
  // from info.
  const bool isCity = info.path.find("city") != info.path.npos;
  return Engine::PoseMatrix(isCity ? Engine::Vector3(-0.13f, 0.47f, 0) : info.pos,
                            Engine::FromEuler({-26, -142, -51}), info.scale);
}

}  // namespace Legacy
