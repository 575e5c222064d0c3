/*
 * Looks sprites up by name and, on creation, can collect the renderers of its object in place of
 * those read from the fields.
 */
#include "Code/Framework/resources/SpriteList.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Frame::Components {

Engine::Sprite* SpriteList::GetSprite(std::string_view spriteName) const {
  // Empty entries are skipped; an unknown name gives null.
  for (const Engine::Ref<Engine::Sprite>& sprite : sprites)
    if (sprite && sprite->name == spriteName) return sprite;
  return nullptr;
}

void SpriteList::Describe(Engine::Fields& fields) {
  fields("sprites", sprites);
  fields("spriteRenderers", spriteRenderers);
  fields("getSubSprites", getSubSprites);
}

void SpriteList::OnCreate() {
  if (!getSubSprites) return;
  std::vector<Engine::SpriteRenderer*> below = object.GetAllBelow<Engine::SpriteRenderer>();
  // This replaces the list from the fields, it does not extend it.
  spriteRenderers.assign(below.begin(), below.end());
}

}  // namespace Frame::Components
