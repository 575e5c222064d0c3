// Sprites that a template brings along, by name, and the sprite renderers of its object.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/draw/Renderer.h"

namespace Frame::Components {

class SpriteList : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::Sprite>> sprites;
  // Its own and all active ones below, when the template asks for them.
  std::vector<Engine::Ref<Engine::SpriteRenderer>> spriteRenderers;
  bool getSubSprites = false;

  Engine::Sprite* GetSprite(std::string_view spriteName) const;  // the first of that name

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
};

}  // namespace Frame::Components
