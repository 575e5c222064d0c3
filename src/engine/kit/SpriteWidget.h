// A picture from an atlas: as it is, with its borders unstretched, tiled, or filled to a share. And a whole
// texture, from a file or a camera.
#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "engine/kit/Widget.h"

namespace Engine {

// How a picture answers to being switched off or pressed: bits.
enum Effect : int32_t { Effect_None = 0, Effect_Gray = 1, Effect_Highlight = 2 };

// What sprites and textures share: ways of drawing a part of a texture on a rectangle.
class PictureWidget : public Widget {
 public:
  enum class Type : int32_t { Simple, Sliced, Tiled, Filled };
  enum class Flip : int32_t { Nothing, Horizontally, Vertically, Both };
  enum class FillDirection : int32_t { Horizontal, Vertical, Radial90, Radial180, Radial360 };

  Type GetType() const { return type; }
  void SetType(Type type) { Change(this->type, type); }
  Flip GetFlip() const { return flip; }
  void SetFlip(Flip flip) { Change(this->flip, flip); }
  // Of a sliced or tiled picture: whether the middle is drawn.
  bool FillCenter() const { return fillCenter; }
  void SetFillCenter(bool fill) { Change(fillCenter, fill); }
  float FillAmount() const { return fillAmount; }
  void SetFillAmount(float share) { Change(fillAmount, Clamp01(share)); }
  FillDirection GetFillDirection() const { return fillDirection; }
  void SetFillDirection(FillDirection direction) { Change(fillDirection, direction); }
  void SetFillInverted(bool inverted) { Change(fillInverted, inverted); }

  int32_t GetEffect() const { return effect; }
  void SetEffect(int32_t effect);
  // Grey or not; switching it off takes a highlight away too.
  bool Disabled() const { return effect & Effect_Gray; }
  void SetDisabled(bool disabled) { SetEffect(disabled ? Effect_Gray : Effect_None); }

  void OnFill(std::vector<Vertex>& vertices) override;
  void Describe(Fields& fields) override;

 protected:
  // What is drawn: its place on the texture, its size in units and its border. False: nothing.
  struct Picture {
    Vector4 texture{0, 0, 1, 1};  // left, bottom, right, top, as shares
    Vector2 size{0};
    Vector4 border{0};  // left, bottom, right, top
  };
  virtual bool GetPicture(Picture& picture) const = 0;

  Type type = Type::Simple;
  Flip flip = Flip::Nothing;
  bool fillCenter = true;
  FillDirection fillDirection = FillDirection::Radial360;
  float fillAmount = 1;
  bool fillInverted = false;
  int32_t effect = Effect_None;

 private:
  void FillShare(const Vector4& place, const Vector4& texture, std::vector<Vertex>& vertices) const;
};

class SpriteWidget : public PictureWidget {
 public:
  Atlas* GetAtlas() const { return atlas; }
  void SetAtlas(Atlas* atlas);
  const std::string& SpriteName() const { return spriteName; }
  void SetSpriteName(std::string_view name);  // a name the atlas lacks shows nothing
  Sprite* GetSprite() const;

  int32_t MinimumWidth() const override;
  int32_t MinimumHeight() const override;
  void MakePixelPerfect() override;
  Material* GetMaterial() const override;
  Texture* MainTexture() const override;
  void Describe(Fields& fields) override;

 protected:
  bool GetPicture(Picture& picture) const override;

 private:
  const Sprite* DrawnSprite() const;  // the larger one where its own would be stretched
  Ref<Atlas> atlas;
  std::string spriteName;
};

// A texture whose colours and transparency are stored apart.
class ETC1TextureInfo : public Asset {
 public:
  int32_t width = 0, height = 0;
  Ref<Material> etcMat;
};

class TextureWidget : public PictureWidget {
 public:
  Texture* MainTexture() const override;  // its own, else that of its material
  void SetTexture(Texture* texture);
  Material* OwnMaterial() const { return material; }  // none: drawn as a plain sprite
  void SetMaterial(Material* material);
  // Drawn instead of a texture.
  ETC1TextureInfo* Etc1Info() const { return etc1Info; }
  void SetEtc1Info(ETC1TextureInfo* info);
  const Rect& TextureArea() const { return textureArea; }
  void SetTextureArea(Rect shares) { Change(textureArea, shares); }
  Vector4 border{0};         // left, bottom, right, top: what slicing leaves unstretched
  std::string effectShader;  // while it is greyed or highlighted; empty: the same as otherwise

  void MakePixelPerfect() override;
  Material* GetMaterial() const override;
  void Describe(Fields& fields) override;

 protected:
  bool GetPicture(Picture& picture) const override;

 private:
  Ref<Texture> texture;
  Ref<Material> material;
  Ref<ETC1TextureInfo> etc1Info;
  Rect textureArea{0, 0, 1, 1};
  mutable EffectMaterials effectMaterials;
};

}  // namespace Engine
