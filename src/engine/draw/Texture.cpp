/*
 * Keeps the pixels of textures and cuts sprites out of them. A texture either owns its pixels in
 * `image` or is stored: then `source` can read them, `coming` is a read under way and `ready` its
 * result, which can be dropped and read again. Setting pixels ends the stored state for good. The
 * rows from changedFrom up to before changedTo are those the chip still lacks. Sprites turn their
 * area into shares of the texture, and into a mesh when the scene first asks.
 */
#include "engine/draw/Texture.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Background.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/ReadyPixels.h"

namespace Engine {

namespace {
constinit Global<Ref<Texture>> white;
}

Texture& Texture::Create(std::string name, Image image) {
  Texture& texture = *new Texture();
  texture.name = std::move(name);
  texture.SetPixels(std::move(image));
  return texture;
}

// `ready` must not be null, as the size is taken from it even when it has no bytes. Without bytes
// it is not kept, and the pixels then come from `source`.
Texture& Texture::Create(std::string name, Stored ready, std::function<Stored()> source) {
  Texture& texture = *new Texture();
  texture.name = std::move(name);
  texture.width = ready->width;
  texture.height = texture.changedTo = ready->height;
  texture.mipmaps = ready->levels > 1;
  if (!ready->bytes.empty()) texture.ready = std::move(ready);
  texture.source = std::move(source);
  texture.shownAt = Time().unscaledNow - Time().unscaledDelta;  // as if in the last frame
  return texture;
}

// A stored picture is unpacked once, and the image then stays. The packed form is dropped after
// that, if it can be read again.
const Image& Texture::Pixels() const {
  if (IsStored() && image.pixels.empty()) {
    image = ReadStored().ToImage();
    LetGoOfStored();
  }
  return image;
}

// Waits for a read that is under way, or else reads on this thread. A failed read, or one of
// another size, is logged and replaced by an empty picture of the known size, so callers always
// get one that fits.
const ReadyPixels& Texture::ReadStored() const {
  if (ready) return *ready;
  try {
    ready = coming.valid() ? coming.get() : source();
    if (ready->width != width || ready->height != height)
      throw std::runtime_error("it is another picture now");
  } catch (const std::exception& problem) {
    LogError("The picture " + path + " cannot be read: " + problem.what());
    ready = std::make_shared<ReadyPixels>(Image(width, height), false);
  }
  return *ready;
}

// Never waits for the other thread: the first call starts the read, and later ones ask again until
// it is done. Needs a `source` unless `ready` is there.
bool Texture::FetchStored() const {
  if (ready) return true;
  if (!coming.valid()) coming = InBackground(source);
  if (coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
  ReadStored();
  return true;
}

// Without a source nothing could bring the pixels back, so they stay.
void Texture::LetGoOfStored() const {
  if (!source) return;
  ready.reset();
  coming = {};
}

void Texture::ForgetStored() {
  ready.reset();
  source = {};
  coming = {};
}

Texture& Texture::White() {
  if (!*white) *white = &Create("White", Image(1, 1, {1, 1, 1, 1}));
  return **white;
}

void Texture::SetPixels(Image newImage) {
  ForgetStored();
  image = std::move(newImage);
  width = image.width;
  height = image.height;
  changedFrom = 0;
  changedTo = height;
}

void Texture::SetPixels(int32_t x, int32_t y, const Image& part) {
  if (x < 0 || y < 0 || x + part.width > width || y + part.height > height)
    throw std::logic_error("Pixels are set outside of the texture " + name);
  // Has to come before ForgetStored, or the rest of a stored picture would be lost with its
  // source.
  Pixels();
  ForgetStored();
  for (int32_t row = 0; row < part.height; row++)
    std::copy_n(&part.pixels[size_t{4} * row * part.width], size_t{4} * part.width,
                &image.pixels[size_t{4} * ((y + row) * width + x)]);
  // An empty range must not count, or its old place would be drawn in. Otherwise the range grows
  // to hold both: rows 10 to 20 and then 50 to 60 make 10 to 60, with those between sent again.
  bool unchanged = changedFrom == changedTo;
  changedFrom = unchanged ? y : std::min(changedFrom, y);
  changedTo = unchanged ? y + part.height : std::max(changedTo, y + part.height);
}

// Has no image and no changed rows, so there is nothing to send to the chip.
RenderTexture& RenderTexture::Create(std::string name, int32_t width, int32_t height) {
  RenderTexture& texture = *new RenderTexture();
  texture.name = std::move(name);
  texture.width = width;
  texture.height = height;
  return texture;
}

Sprite& Sprite::Create(Texture& texture) {
  return Create(texture.name, texture,
                {0, 0, static_cast<float>(texture.width), static_cast<float>(texture.height)});
}

Sprite& Sprite::Create(std::string name, Texture& texture, Rect area, Vector4 border) {
  Sprite& sprite = *new Sprite();
  sprite.name = std::move(name);
  sprite.texture = &texture;
  sprite.area = area;
  sprite.border = border;
  return sprite;
}

// An area 64 wide and 32 high at (64, 32) on a texture of 256 by 128 gives 0.25, 0.25, 0.5, 0.5.
// Without a texture, or with an empty one, it is the whole.
Vector4 Sprite::TextureCoordinates() const {
  if (!texture || texture->width == 0 || texture->height == 0) return {0, 0, 1, 1};
  Vector2 size(texture->width, texture->height);
  return {area.x / size.x, area.y / size.y, area.Right() / size.x, area.Top() / size.y};
}

Sprite::~Sprite() { DestroyAsset(sceneMesh); }

// Made once and kept: later changes of area, pivot or pixelsPerUnit do not reach it. 200 by 100
// pixels at 100 per unit, held in the middle, reach from (-1, -0.5) to (1, 0.5).
const Mesh& Sprite::SceneMesh() {
  if (sceneMesh) return *sceneMesh;
  Mesh& mesh = Mesh::Create(name);
  sceneMesh = &mesh;
  Vector2 size = Vector2(area.width, area.height) / pixelsPerUnit;
  Vector2 low = -pivot * size, high = low + size;
  Vector4 on = TextureCoordinates();
  mesh.AddQuad({{low.x, low.y, 0}, {on.x, on.y}}, {{low.x, high.y, 0}, {on.x, on.w}},
               {{high.x, high.y, 0}, {on.z, on.w}}, {{high.x, low.y, 0}, {on.z, on.y}});
  mesh.normals.assign(4, {0, 0, -1});
  return mesh;
}

Sprite* Atlas::Find(std::string_view name) const {
  const Ref<Sprite>* found = sprites.Find(std::string(name));
  return found ? found->Get() : nullptr;
}

Material* Atlas::GetEffectMaterial(int32_t effect) {
  return effect ? &effectMaterials.Get(material, effectShader, effect) : material.Get();
}

void Sprite::VisitAssets(const std::function<void(Asset*)>& visit) const {
  visit(texture);
  visit(larger);
}

void Atlas::VisitAssets(const std::function<void(Asset*)>& visit) const {
  visit(texture);
  visit(material);
  for (const auto& [name, sprite] : sprites) visit(sprite);
}

}  // namespace Engine
