// Pictures as the scene uses them. Their size is known without a screen; they reach the graphics chip when
// they are first drawn. One that lies in a file is not kept here, too: it is read again when somebody wants
// its pixels, or when it is shown again after the chip has let it go.
#pragma once

#include <functional>
#include <future>
#include <limits>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/OrderedMap.h"
#include "engine/draw/Image.h"
#include "engine/draw/Material.h"

namespace Engine {

class Mesh;
struct ReadyPixels;

class Texture : public Asset {
 public:
  static Texture& Create(std::string name, Image image);
  using Stored = std::shared_ptr<const ReadyPixels>;
  // `source` reads the pixels, on any thread; `ready` may be without them then. If there is none, they stay.
  static Texture& Create(std::string name, Stored ready, std::function<Stored()> source = {});
  static Texture& White();  // one white pixel, always there

  int32_t width = 0, height = 0;
  bool smooth = true;    // filtered when it is scaled
  bool repeats = false;  // beyond its edges, where otherwise the edge goes on
  bool mipmaps = true;   // looks calm when it is drawn much smaller

  const Image& Pixels() const;
  void SetPixels(Image image);
  // Puts a smaller image over a part: its left top corner, counted from the left top of the texture.
  void SetPixels(int32_t x, int32_t y, const Image& part);
  bool HasChanged() const { return changedFrom != changedTo; }  // since it was last drawn
  // A picture that lies in a file is read again when somebody wants it.
  void LetGoOfStored() const;

 protected:
  friend class ChipMemory;
  bool IsStored() const { return ready || source; }
  const ReadyPixels& ReadStored() const;
  // Lets another thread read them. True when they are here.
  bool FetchStored() const;
  void ForgetStored();

  mutable Image image;  // of a stored picture only once somebody looks at its pixels
  mutable Stored ready;
  std::function<Stored()> source;
  mutable std::future<Stored> coming;  // valid while another thread reads it
  // Last, by the unscaled clock. What was never shown stays: pictures are drawn on it.
  mutable double shownAt = std::numeric_limits<double>::infinity();
  // The rows that the graphics chip does not have yet.
  mutable int32_t changedFrom = 0, changedTo = 0;
};

// What a camera draws into instead of the screen.
class RenderTexture : public Texture {
 public:
  static RenderTexture& Create(std::string name, int32_t width, int32_t height);
};

// A part of a texture, with what stretching it and placing it need.
class Sprite : public Asset {
 public:
  static Sprite& Create(Texture& texture);  // all of it
  static Sprite& Create(std::string name, Texture& texture, Rect area, Vector4 border = Vector4(0));

  Ref<Texture> texture;
  Rect area;                  // in pixels, y counted from the bottom of the texture
  Vector4 border{0};          // left, bottom, right, top: what slicing leaves unstretched
  Vector2 pivot{0.5f, 0.5f};  // where it is held when it stands in the scene
  float pixelsPerUnit = 100;
  Ref<Sprite> larger;  // the same in more pixels, for widgets that would stretch this one; or none

  // As shares of the texture: left, bottom, right, top.
  Vector4 TextureCoordinates() const;
  // The sprite as it stands in the scene, its pivot at the origin.
  const Mesh& SceneMesh();
  void VisitAssets(const std::function<void(Asset*)>& visit) const override;

 private:
  ~Sprite() override;
  Ref<Mesh> sceneMesh;
};

// Many sprites, by name. What does not fit on one texture goes on with the next: a sprite knows its own.
class Atlas : public Asset {
 public:
  Ref<Texture> texture;  // the first one
  OrderedMap<std::string, Ref<Sprite>> sprites;

  Ref<Material> material;    // none: drawn as plain sprites
  std::string effectShader;  // of greyed and highlighted sprites; empty: the same as of the others

  Sprite* Find(std::string_view name) const;
  // By the bits of the effect; the atlas's own for 0.
  Material* GetEffectMaterial(int32_t effect);
  void VisitAssets(const std::function<void(Asset*)>& visit) const override;

 private:
  EffectMaterials effectMaterials;
};

}  // namespace Engine
