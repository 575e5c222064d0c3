/*
 * Settles which texture, material and size a widget showing a whole texture is drawn with. A
 * texture set directly goes before the "mainTexture" of a material, and a material set directly
 * before that of the ETC1 info. Setters ignore an unchanged value; otherwise they take the widget
 * off its panel, and those that change the source material also drop the effect materials made
 * from it.
 */
#include "engine/kit/SpriteWidget.h"

#include "engine/base/Global.h"

namespace Engine {

namespace {

constinit Global<EffectMaterials> plainEffects;

}  // namespace

Texture* TextureWidget::MainTexture() const {
  if (texture) return texture;
  const Material* source = material ? material.Get() : etc1Info ? etc1Info->etcMat.Get() : nullptr;
  const Ref<Texture>* main = source ? source->values.textures.Find("mainTexture") : nullptr;
  return main ? main->Get() : nullptr;
}

void TextureWidget::SetTexture(Texture* newTexture) {
  if (texture == newTexture) return;
  texture = newTexture;
  RemoveFromPanel();
}

void TextureWidget::SetMaterial(Material* newMaterial) {
  if (material == newMaterial) return;
  material = newMaterial;
  effectMaterials.Clear();
  RemoveFromPanel();
}

void TextureWidget::SetEtc1Info(ETC1TextureInfo* info) {
  if (etc1Info == info) return;
  etc1Info = info;
  effectMaterials.Clear();
  RemoveFromPanel();
}

// Without an effect the source material is returned as it is, null when there is none.
Material* TextureWidget::GetMaterial() const {
  Material* plain = material ? material.Get() : etc1Info ? etc1Info->etcMat.Get() : nullptr;
  if (!effect) return plain;
  // Without a look of their own, all of them share one material and can be drawn together.
  return &(plain || !effectShader.empty() ? effectMaterials : *plainEffects).Get(plain, effectShader, effect);
}

void TextureWidget::MakePixelPerfect() {
  Widget::MakePixelPerfect();
  if (GetType() == Type::Tiled) return;
  if (etc1Info) {
    // The size in the ETC1 info goes first, even when a texture was set directly.
    SetSize(etc1Info->width, etc1Info->height);
  } else if (const Texture* shown = MainTexture()) {
    SetSize(shown->width, shown->height);
  }
}

bool TextureWidget::GetPicture(Picture& picture) const {
  const Texture* shown = MainTexture();
  if (!shown) return false;
  picture.texture = {textureArea.x, textureArea.y, textureArea.Right(), textureArea.Top()};
  // Pixels actually shown: half the width of a texture 256 wide counts as 128.
  picture.size = Vector2(shown->width, shown->height) * Vector2(textureArea.width, textureArea.height);
  picture.border = border;
  return true;
}

void TextureWidget::Describe(Fields& fields) {
  PictureWidget::Describe(fields);
  fields("texture", texture);
  fields("material", material);
  fields("etc1Info", etc1Info);
  fields("effectShader", effectShader);
  fields("textureArea", textureArea);
  fields("border", border);
}

}  // namespace Engine
