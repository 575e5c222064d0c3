/*
 * Draws one sprite of an atlas, looked up by name whenever it is needed, so no sprite pointer is
 * kept. DrawnSprite chooses between the sprite and its larger one, and both the texture and the
 * picture go by that choice, so they belong together. The setters take the widget off its panel
 * when its texture may become another.
 */
#include "engine/kit/SpriteWidget.h"

namespace Engine {

void SpriteWidget::SetAtlas(Atlas* newAtlas) {
  if (atlas == newAtlas) return;
  atlas = newAtlas;
  RemoveFromPanel();
}

void SpriteWidget::SetSpriteName(std::string_view name) {
  if (spriteName == name) return;
  // MainTexture goes by the current name, so it is asked before the new one is stored.
  const Texture* before = MainTexture();
  spriteName = name;
  if (MainTexture() != before) {
    RemoveFromPanel();
  } else {
    MarkAsChanged();
  }
}

Sprite* SpriteWidget::GetSprite() const {
  return atlas && !spriteName.empty() ? atlas->Find(spriteName) : nullptr;
}

const Sprite* SpriteWidget::DrawnSprite() const {
  constexpr float mostStretched = 1.2f;
  const Sprite* sprite = GetSprite();
  if (!sprite || !sprite->larger || type == Type::Sliced || type == Type::Tiled) return sprite;
  // A sprite 100 wide is drawn as itself up to 120 and by its larger one from 121; either side is
  // enough.
  const bool isStretched = static_cast<float>(Width()) > sprite->area.width * mostStretched ||
                           static_cast<float>(Height()) > sprite->area.height * mostStretched;
  return isStretched ? sprite->larger.Get() : sprite;
}

int32_t SpriteWidget::MinimumWidth() const {
  const Sprite* sprite = GetType() == Type::Sliced ? GetSprite() : nullptr;
  // The left and right borders have to fit: 12 and 8 make 20.
  return std::max(Widget::MinimumWidth(),
                  sprite ? static_cast<int32_t>(sprite->border.x + sprite->border.z) : 0);
}
int32_t SpriteWidget::MinimumHeight() const {
  const Sprite* sprite = GetType() == Type::Sliced ? GetSprite() : nullptr;
  return std::max(Widget::MinimumHeight(),
                  sprite ? static_cast<int32_t>(sprite->border.y + sprite->border.w) : 0);
}

void SpriteWidget::MakePixelPerfect() {
  Widget::MakePixelPerfect();
  // Its own sprite, not the drawn one, as that choice hangs on the size being set here.
  const Sprite* sprite = GetSprite();
  if (!sprite || GetType() == Type::Sliced || GetType() == Type::Tiled) return;
  SetSize(static_cast<int32_t>(sprite->area.width), static_cast<int32_t>(sprite->area.height));
}

Material* SpriteWidget::GetMaterial() const {
  if (!atlas) return nullptr;
  return effect ? atlas->GetEffectMaterial(effect) : atlas->material.Get();
}
Texture* SpriteWidget::MainTexture() const {
  if (const Sprite* sprite = DrawnSprite()) return sprite->texture;
  return atlas ? atlas->texture.Get() : nullptr;
}

bool SpriteWidget::GetPicture(Picture& picture) const {
  const Sprite* sprite = DrawnSprite();
  if (!sprite) return false;
  picture = {sprite->TextureCoordinates(), {sprite->area.width, sprite->area.height}, sprite->border};
  return true;
}

void SpriteWidget::Describe(Fields& fields) {
  PictureWidget::Describe(fields);
  fields("atlas", atlas);
  fields("spriteName", spriteName);
}

}  // namespace Engine
