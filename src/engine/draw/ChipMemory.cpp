/*
 * Keeps one entry on the chip for each texture and mesh in use, found by its instance's number,
 * and sends what has changed since the last time. Fetch goes first: it spreads reading and sending
 * over several frames, and Bring then uploads or updates a texture, which Use binds for drawing.
 * Each walk over the shown items stamps their textures with the current time, and MakeRoom goes by
 * these stamps when it decides what may leave. Where the driver draws with the processor, memory
 * is asked for ahead and colours may lie with blue first. All of it needs the OpenGL context to be
 * current, from the constructor to the destructor.
 */
#include "engine/draw/ChipMemory.h"

#include <GLES3/gl3.h>

#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cstring>

#include "engine/base/Clock.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/ReadyPixels.h"

namespace Engine {

namespace {

// Pixels. Who comes back to a screen finds its pictures where they were, as long as there is room for them beside those
// that are shown now.
constexpr int64_t mostHeldPixels = 8'000'000;
// Where what is shown takes all of it, there is still room for a menu that opens again and again.
constexpr int64_t alwaysHeldPixels = 1'000'000;
// Seconds. What was read for a screen that doesn't come waits no longer.
constexpr double patience = 10, lookEvery = 1;
// The driver's compiler takes 8 MB, and comes back by itself.
constexpr double compilerPatience = 3;

// That go to the chip in one frame: a millisecond or so for each million. As many wait for it in memory.
constexpr int64_t mostPixels = 2'000'000;

// Widened before it is multiplied, so large sides can't overflow. Smaller versions are not
// counted.
int64_t PixelsOf(const Texture& texture) { return int64_t{texture.width} * texture.height; }

}  // namespace

// OpenGL passes over names that are 0, so parts that were never made need no check. The names stay
// in the entry, which must be erased or cleared afterwards.
void ChipMemory::TextureOnChip::Delete() const {
  glDeleteTextures(1, &name);
  for (const GLuint* one : {&frame, &bareFrame}) glDeleteFramebuffers(1, one);
  glDeleteRenderbuffers(1, &depth);
  DeleteSampledFrame();
}

void ChipMemory::TextureOnChip::DeleteSampledFrame() const {
  glDeleteFramebuffers(1, &sampledFrame);
  for (const GLuint* one : {&sampledColor, &sampledDepth}) glDeleteRenderbuffers(1, one);
}

void ChipMemory::MeshOnChip::Delete() const {
  glDeleteBuffers(1, &vertices);
  glDeleteBuffers(1, &triangles);
}

bool ChipMemory::HasExtension(std::string_view name) {
  const char* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  return extensions && std::string_view(extensions).find(name) != std::string_view::npos;
}

// What came with OpenGL ES 3 is only asked for where the version says so; otherwise mostSamples
// stays 1 and no processor is noted.
ChipMemory::ChipMemory() {
  std::string_view version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
  isRecent = version.starts_with("OpenGL ES 3");
  if (isRecent) glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
  std::string_view chip = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  // What is done for a processor needs copies between frames.
  for (const char* processor : {"llvmpipe", "softpipe", "SwiftShader"})
    isProcessor |= isRecent && chip.find(processor) != chip.npos;
  // Windows have it, and a processor would have to change it for each pixel.
  hasBlueFirst = isProcessor && isRecent && HasExtension("GL_EXT_texture_format_BGRA8888");
}

ChipMemory::~ChipMemory() {
  for (const auto& [id, texture] : textures) texture.Delete();
  for (const auto& [id, mesh] : meshes) mesh.Delete();
}

// Where the chip knows 4, asking for 8 gives 4, and 0 gives 1. Frames that exist follow when they
// are next drawn into.
void ChipMemory::SetSamples(int32_t count) { samples = std::clamp(count, 1, std::max(mostSamples, 1)); }

// An entry whose object was destroyed has an empty reference. Its names on the chip are deleted
// before it is erased, as nothing else knows them.
void ChipMemory::DropWhatIsGone() {
  std::erase_if(textures, [](const auto& entry) {
    if (entry.second.texture) return false;
    entry.second.Delete();
    return true;
  });
  std::erase_if(meshes, [](const auto& entry) {
    if (entry.second.mesh) return false;
    entry.second.Delete();
    return true;
  });
  blocks.DropThoseOfGone();
}

bool ChipMemory::Fetch(const std::vector<DrawItem>& items) {
  std::vector<const Texture*> coming, missing;
  int64_t waiting = 0, sent = 0;
  ForEachShown(items, [&](const Texture& texture) {
    // Only stored textures that have no entry yet matter here; the others are brought when they
    // are used.
    if (!texture.IsStored() || textures.contains(texture.InstanceId())) return;
    const bool isComing = texture.ready || texture.coming.valid();
    (isComing ? coming : missing).push_back(&texture);
    if (isComing) waiting += PixelsOf(texture);
  });
  // Old pictures leave before new ones are asked for.
  if (!missing.empty()) MakeRoom();
  bool isAllHere = missing.empty();
  for (const Texture* texture : coming) {
    // The limit is checked before each picture, so the last may pass it: after 1.9 million pixels,
    // one of a million still goes, and the next waits for another frame.
    if (sent > mostPixels || !texture->FetchStored() || !HasRoomFor(*texture)) {
      isAllHere = false;
      continue;
    }
    Bring(*texture);
    sent += PixelsOf(*texture);
    waiting -= PixelsOf(*texture);
  }
  for (const Texture* texture : missing) {
    // A picture beyond the limit would never begin if it had to fit, so it may start when nothing
    // else waits.
    if (waiting > 0 && waiting + PixelsOf(*texture) > mostPixels) continue;
    // The answers don't matter yet: this picture already counts as not here, and the next Fetch
    // asks again.
    texture->FetchStored();
    HasRoomFor(*texture);
    waiting += PixelsOf(*texture);
  }
  LetGoOfUnseen(items);
  return isAllHere;
}

bool ChipMemory::HasRoomFor(const Texture& texture, bool hasDepth) {
  constexpr int64_t few = 100'000;  // found as fast as another thread is asked
  if (!isProcessor || PixelsOf(texture) < few || textures.contains(texture.InstanceId())) return true;
  // As the driver rounds each side up.
  auto size = [](int32_t width, int32_t height) {
    return (std::max(width, 1) + size_t{15}) / 16 * 16 * ((std::max(height, 1) + size_t{3}) / 4 * 4);
  };
  size_t pixels = size(texture.width, texture.height), smaller = 0;
  // A side may come to 0 while the other is still halved; size counts it as 1.
  if (texture.IsStored() && texture.mipmaps)
    for (int32_t width = texture.width, height = texture.height; width > 1 || height > 1;)
      smaller += size(width /= 2, height /= 2);
  // Four bytes for each pixel, with all smaller versions in the same block. The depths below take
  // two, as a processor gets 16 bits of them.
  std::vector<size_t> sizes{4 * (pixels + smaller)};
  if (hasDepth && !texture.IsStored()) sizes.push_back(2 * pixels);
  return blocks.AreThere(texture, sizes);
}

void ChipMemory::LetGoOfUnseen(const std::vector<DrawItem>& items) {
  const double now = Time().unscaledNow;
  if (now < nextLook) return;
  nextLook = now + lookEvery;
  if (now > compiledAt + compilerPatience) glReleaseShaderCompiler();
  blocks.DropForgotten(lookEvery);
  // Only stamps the textures. Without it, those of a picture that stays as it is would look unseen
  // to MakeRoom, and would leave while they are shown.
  ForEachShown(items, [](const Texture&) {});
  MakeRoom();
}

// Those that were seen last stay longest.
void ChipMemory::MakeRoom() {
  // First adds up what is shown now, then gives the room that is left to the unseen ones in order.
  // What is refused loses both its read pixels and its place on the chip.
  const double now = Time().unscaledNow;
  int64_t pixels = 0;
  std::vector<const Texture*> unseen;
  for (const Asset* asset : AllAssets()) {
    const auto* texture = dynamic_cast<const Texture*>(asset);
    if (!texture) continue;
    if (texture->shownAt < now) {
      unseen.push_back(texture);
    } else if (texture->shownAt == now) {
      pixels += PixelsOf(*texture);
    }
  }
  // With 3 million pixels shown, the limit is 8 million; with 9 million shown it rises to 10.
  const int64_t most = std::max(mostHeldPixels, pixels + alwaysHeldPixels);
  std::ranges::sort(unseen, std::greater(), &Texture::shownAt);
  for (const Texture* texture : unseen) {
    auto found = textures.find(texture->InstanceId());
    const bool isOnChip = found != textures.end();
    if (!isOnChip && !texture->ready && !texture->coming.valid()) continue;
    const int64_t size = PixelsOf(*texture);
    // What is on the chip stays as long as it fits, but what was only read also has to have been
    // shown within the time of patience. After one that is too large, a smaller one may still fit.
    if (pixels + size <= most && (isOnChip || texture->shownAt + patience > now)) {
      pixels += size;
      continue;
    }
    texture->LetGoOfStored();
    if (!isOnChip) continue;
    found->second.Delete();
    textures.erase(found);
  }
}

// Once for each texture, and notes that it is shown.
void ChipMemory::ForEachShown(const std::vector<DrawItem>& items, auto visit) {
  const double now = Time().unscaledNow;
  auto see = [&](const Texture* texture) {
    // The stamp also tells whether it was visited: a second walk at the same time visits nothing.
    if (texture && std::exchange(texture->shownAt, now) != now) visit(*texture);
  };
  auto seeAll = [&](const PropertyBlock& values) {
    for (const auto& [name, texture] : values.textures) see(texture);
  };
  for (const DrawItem& item : items) {
    see(item.texture);
    see(item.lightMap);
    if (item.material) seeAll(item.material->values);
    if (item.values) seeAll(*item.values);
  }
}

void ChipMemory::Use(int32_t unit, const Texture* wanted, bool isLarge) {
  const Texture& texture = wanted ? *wanted : Texture::White();
  // Bring binds to the active unit while it sends, so the unit is chosen first, or another unit
  // would lose its texture.
  glActiveTexture(GL_TEXTURE0 + unit);
  TextureOnChip& onChip = Bring(texture);
  // Bring binds nothing when there is nothing to send.
  glBindTexture(GL_TEXTURE_2D, onChip.name);
  GLint filter = texture.smooth ? GL_LINEAR : GL_NEAREST;
  // Asking for smaller versions that don't exist would make the texture incomplete, and it would
  // be sampled as black.
  GLint smaller = !onChip.hasMipmaps || isLarge ? filter
                  : isProcessor                 ? GL_LINEAR_MIPMAP_NEAREST
                                                : GL_LINEAR_MIPMAP_LINEAR;
  GLint wrap = texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

ChipMemory::TextureOnChip& ChipMemory::Bring(const Texture& texture) {
  // Makes an empty entry when there is none. The reference stays good while others are added,
  // until this entry is erased.
  TextureOnChip& onChip = textures[texture.InstanceId()];
  const bool isNew = !onChip.name;
  if (isNew) {
    onChip.texture = &texture;
    blocks.HandOver(texture);
  }
  // A stored picture is sent once. Its pixels in memory can go after that, and no changed rows are
  // left to send.
  if (texture.IsStored()) {
    if (isNew) Upload(onChip, texture.ReadStored());
    texture.LetGoOfStored();
    texture.changedFrom = texture.changedTo = 0;
    return onChip;
  }
  const Image& image = texture.image;
  // No pixels in memory means that it is drawn into: it gets its place on the chip once, with
  // undefined contents.
  if (image.pixels.empty()) {
    if (!isNew) return onChip;
    // Several samples come together only in the usual order of colours.
    onChip.isBlueFirst = hasBlueFirst && samples == 1;
    const uint32_t order = onChip.isBlueFirst ? GL_BGRA_EXT : GL_RGBA;
    // What is drawn into may still be given another size.
    glGenTextures(1, &onChip.name);
    glBindTexture(GL_TEXTURE_2D, onChip.name);
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(order), texture.width, texture.height, 0, order,
                 GL_UNSIGNED_BYTE, nullptr);
    return onChip;
  }
  // The changed rows run from the first up to, but without, the last, counted from the top. They
  // are cleared here, so each change is sent once.
  int32_t from = texture.changedFrom, to = texture.changedTo;
  texture.changedFrom = texture.changedTo = 0;
  // A new entry has width and height 0, so it comes here as one of another size does.
  if (onChip.width != texture.width || onChip.height != texture.height) {
    // A driver without a chip takes longer to begin making smaller versions than they take to make here.
    if (isRecent && texture.smooth && texture.mipmaps) {
      Upload(onChip, ReadyPixels(image, true));
      return onChip;
    }
    // Only makes the place; the loop below then sends every row.
    Upload(onChip, ReadyPixels(texture.width, texture.height, false));
    from = 0;
    to = texture.height;
  }
  if (from == to) return onChip;

  // The bottom row goes first, and some at a time, as there are pictures of many megabytes.
  glBindTexture(GL_TEXTURE_2D, onChip.name);
  // At a width of 1024 that is 64 rows, or 256 KB.
  const int32_t most = std::max(1, 65'536 / texture.width);
  std::vector<uint8_t> rows(size_t{4} * texture.width * std::min(to - from, most));
  while (from < to) {
    const int32_t count = std::min(to - from, most);
    uint8_t* out = rows.data();
    for (int32_t y = to; y-- > to - count;) {
      const uint8_t* in = &image.pixels[size_t{4} * y * texture.width];
      for (int32_t x = 0; x < texture.width; x++, in += 4, out += 4) {
        // Multiplies by alpha, rounded: 200 at alpha 128 becomes 100.
        for (int i = 0; i < 3; i++) out[i] = static_cast<uint8_t>((in[i] * in[3] + 127) / 255);
        out[3] = in[3];
      }
    }
    // Of 256 rows at a width of 1024, rows 255 to 192 go first, to the chip's rows 0 to 63; then
    // to is 192 and the next ones begin at 64.
    SendRows(0, texture.width, count, texture.height - to, rows.data());
    to -= count;
  }
  // Only the largest version was changed, so the smaller ones are made from it again.
  if (onChip.hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  return onChip;
}

void ChipMemory::Upload(TextureOnChip& onChip, const ReadyPixels& ready) const {
  // Storage from glTexStorage2D can't change its size, so another size needs a new name. A name of
  // 0 is passed over.
  glDeleteTextures(1, &onChip.name);
  glGenTextures(1, &onChip.name);
  glBindTexture(GL_TEXTURE_2D, onChip.name);
  int32_t width = onChip.width = ready.width, height = onChip.height = ready.height;
  const int32_t levels = isRecent ? ready.levels : 1;
  onChip.hasMipmaps = levels > 1;
  // A driver that hears of smaller versions later moves the whole texture for them.
  if (isRecent && !hasBlueFirst) glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, width, height);
  // OpenGL's own default asks for smaller versions, and a texture with only one would be
  // incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
  const uint8_t* level = ready.bytes.data();
  for (int32_t i = 0; i < levels; i++) {
    if (!isRecent || hasBlueFirst)
      glTexImage2D(GL_TEXTURE_2D, i, static_cast<GLint>(Order()), width, height, 0, Order(), GL_UNSIGNED_BYTE,
                   nullptr);
    if (ready.bytes.empty()) break;  // they come later
    SendRows(i, width, height, 0, level);
    // The versions lie one after another, and no side falls below 1: 8 by 2, 4 by 1, 2 by 1 and 1
    // by 1 take 64, 16, 8 and 4 bytes.
    level += size_t{4} * width * height;
    width = std::max(1, width / 2);
    height = std::max(1, height / 2);
  }
}

uint32_t ChipMemory::Order() const { return hasBlueFirst ? GL_BGRA_EXT : GL_RGBA; }

// Sends to the texture that the caller has bound, in rows without gaps. Where blue comes first, it
// changes a copy, so the caller's pixels stay as they are.
void ChipMemory::SendRows(int32_t level, int32_t width, int32_t rows, int32_t firstRow,
                          const uint8_t* pixels) const {
  if (!hasBlueFirst) {
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, firstRow, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    return;
  }
  // Some at a time, as there are pictures of many megabytes.
  const int32_t most = std::max(1, 65'536 / width);
  std::vector<uint32_t> changed(size_t(std::min(rows, most)) * width);
  for (int32_t done = 0; done < rows; done += most) {
    const int32_t count = std::min(rows - done, most);
    std::memcpy(changed.data(), pixels + size_t{4} * done * width, size_t{4} * count * width);
    // Red and blue change places while green and alpha stay: 0xFF102030 becomes 0xFF302010.
    for (uint32_t& pixel : changed)
      pixel = (pixel & 0xFF00FF00) | (pixel & 0xFF) << 16 | (pixel >> 16 & 0xFF);
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, firstRow + done, width, count, GL_BGRA_EXT, GL_UNSIGNED_BYTE,
                    changed.data());
  }
}

void ChipMemory::Use(const Mesh& mesh) {
  MeshOnChip& onChip = meshes[mesh.InstanceId()];
  if (!onChip.vertices) {
    onChip.mesh = &mesh;
    glGenBuffers(1, &onChip.vertices);
    glGenBuffers(1, &onChip.triangles);
  }
  glBindBuffer(GL_ARRAY_BUFFER, onChip.vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, onChip.triangles);
  // Both buffers are bound by now, which is all that an unchanged mesh needs. An entry begins at
  // version 0, so a mesh is sent once its own version differs from that.
  if (onChip.version == mesh.Version()) return;
  onChip.version = mesh.Version();
  std::span<const uint8_t> pieces[] = {
      {reinterpret_cast<const uint8_t*>(mesh.vertices.data()), mesh.vertices.size() * sizeof(Vertex)},
      {reinterpret_cast<const uint8_t*>(mesh.normals.data()), mesh.normals.size() * sizeof(Vector3)},
      {reinterpret_cast<const uint8_t*>(mesh.secondTexture.data()),
       mesh.secondTexture.size() * sizeof(Vector2)}};
  size_t size = 0;
  for (std::span<const uint8_t> piece : pieces) size += piece.size();
  glBufferData(GL_ARRAY_BUFFER, size, nullptr, GL_STATIC_DRAW);
  // Each part begins where the one before it ends, and an empty one takes no room. Whoever sets up
  // the drawing has to count its offsets in the same way.
  for (size_t start = 0; std::span<const uint8_t> piece : pieces) {
    glBufferSubData(GL_ARRAY_BUFFER, start, piece.size(), piece.data());
    start += piece.size();
  }
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, mesh.triangles.size() * sizeof(uint32_t), mesh.triangles.data(),
               GL_STATIC_DRAW);
}

}  // namespace Engine
