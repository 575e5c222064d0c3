#include "engine/draw/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <filesystem>
#include <stdexcept>

#include "engine/assets/Resources.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Loop.h"

namespace Engine {

namespace {

constexpr int32_t textureWidth = 2048, textureHeight = 1024;
constexpr int32_t gap = 1;  // around each letter, so that filtering never meets its neighbour

// Of what Debian, its relatives and the phones ship, the first that is there.
constexpr const char* normalFiles[] = {"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
                                       "/usr/share/fonts/noto-cjk/NotoSansCJK-Regular.ttc",
                                       "/system/fonts/NotoSansCJK-Regular.ttc",
                                       "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"};
constexpr const char* boldFiles[] = {
    "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", "/usr/share/fonts/noto-cjk/NotoSansCJK-Bold.ttc",
    "/system/fonts/NotoSansCJK-Bold.ttc", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"};

struct Letters {
  FT_Library library = nullptr;
  Letters() {
    if (FT_Init_FreeType(&library)) throw std::runtime_error("The font library does not start");
  }
  ~Letters() { FT_Done_FreeType(library); }
};

class FileFont : public Font {
 public:
  // The machine's.
  FileFont() : FileFont(Bytes()) {
    faces[0] = Open(normalFiles);
    faces[1] = Open(boldFiles);
    if (!faces[0]) throw std::runtime_error("There is no font: install fonts-noto-cjk");
  }
  explicit FileFont(Bytes bytes) : file(std::move(bytes)) {
    if (!file.empty() &&
        FT_New_Memory_Face(letters.library, file.data(), static_cast<FT_Long>(file.size()), 0, &faces[0]))
      throw std::runtime_error("A font file is broken");
    texture = &Texture::Create("Letters", Image(textureWidth, textureHeight));
    texture->mipmaps = false;
  }
  ~FileFont() override {
    for (FT_Face face : faces)
      if (face) FT_Done_Face(face);
    DestroyAsset(texture);
  }

  const Glyph& GlyphOf(char32_t letter, int32_t size, Style style) override {
    Entry& entry = EntryOf(letter, size, style);
    if (!entry.drawn) {
      entry.drawn = true;
      DrawLetter(letter, size, style, entry.glyph);
    }
    return entry.glyph;
  }

  float Advance(char32_t letter, int32_t size, Style style) override {
    return EntryOf(letter, size, style).glyph.advance;
  }

  float Ascent(int32_t size) override { return std::round(size * 0.88f); }
  float Descent(int32_t size) override { return std::round(size * 0.12f); }
  Texture& GlyphTexture() override { return *texture; }

 private:
  struct Entry {
    Glyph glyph;
    bool drawn = false;
  };

  template <size_t count>
  FT_Face Open(const char* const (&files)[count]) {
    for (const char* file : files) {
      FT_Face face = nullptr;
      if (!std::filesystem::exists(file) || FT_New_Face(letters.library, file, 0, &face)) continue;
      // A collection has a face for each region; the letters' shapes differ a little.
      for (FT_Long i = 1; i < face->num_faces && !std::string_view(face->family_name).ends_with("SC"); i++) {
        FT_Done_Face(face);
        if (FT_New_Face(letters.library, file, i, &face)) return nullptr;
      }
      return face;
    }
    return nullptr;
  }

  bool LoadLetter(char32_t letter, int32_t size, Style style) {
    bool bold = style == Style::Bold;
    FT_Face face = bold && faces[1] ? faces[1] : faces[0];
    loaded = face->glyph;
    FT_Set_Pixel_Sizes(face, 0, size);
    if (FT_Load_Char(face, letter, FT_LOAD_TARGET_LIGHT)) return false;
    if (bold && !faces[1]) FT_Outline_Embolden(&face->glyph->outline, size * 64 / 24);
    return true;
  }

  Entry& EntryOf(char32_t letter, int32_t size, Style style) {
    uint64_t key =
        uint64_t{letter} << 32 | uint64_t{style == Style::Bold} << 31 | static_cast<uint32_t>(size);
    auto [place, isNew] = entries.try_emplace(key);
    if (isNew && size > 0 && LoadLetter(letter, size, style))
      place->second.glyph.advance = std::round(loaded->linearHoriAdvance / 65536.0f);
    return place->second;
  }

  void DrawLetter(char32_t letter, int32_t size, Style style, Glyph& glyph) {
    if (size <= 0 || !LoadLetter(letter, size, style) || FT_Render_Glyph(loaded, FT_RENDER_MODE_NORMAL))
      return;
    const FT_Bitmap& bitmap = loaded->bitmap;
    int32_t width = static_cast<int32_t>(bitmap.width), height = static_cast<int32_t>(bitmap.rows);
    if (width == 0 || height == 0 || !FindPlace(width + gap, height + gap)) return;
    Image image(width, height, {1, 1, 1, 0});
    for (int32_t y = 0; y < height; y++)
      for (int32_t x = 0; x < width; x++)
        image.pixels[size_t{4} * (y * width + x) + 3] = bitmap.buffer[y * bitmap.pitch + x];
    texture->SetPixels(penX, penY, image);
    glyph.size = {width, height};
    glyph.offset = {loaded->bitmap_left, loaded->bitmap_top};
    Vector2 whole(texture->width, texture->height);
    glyph.texture = {penX / whole.x, 1 - (penY + height) / whole.y, (penX + width) / whole.x,
                     1 - penY / whole.y};
    penX += width + gap;
    rowHeight = std::max(rowHeight, height + gap);
  }

  // Letters stand in rows, from the top down.
  bool FindPlace(int32_t width, int32_t height) {
    if (gap + width > texture->width || gap + height > texture->height) return false;
    if (penX + width > texture->width) {
      penX = gap;
      penY += rowHeight;
      rowHeight = 0;
    }
    if (penY + height <= texture->height) return true;
    StartAnewLater();
    return false;
  }

  // This frame lacks a letter; the next one has room for all that it shows.
  void StartAnewLater() {
    if (std::exchange(startsAnew, true)) return;
    Loop().Post([font = Ref<FileFont>(this)] {
      if (font) font->StartAnew();
    });
  }
  void StartAnew() {
    startsAnew = false;
    for (auto& [key, entry] : entries) entry = {{entry.glyph.advance}, false};
    texture->SetPixels(Image(texture->width, texture->height));
    penX = penY = gap;
    rowHeight = 0;
    Rebuilt();
  }

  Letters letters;
  Bytes file;  // the face reads from it
  FT_Face faces[2] = {};
  FT_GlyphSlot loaded = nullptr;
  Ref<Texture> texture;
  std::unordered_map<uint64_t, Entry> entries;
  int32_t penX = gap, penY = gap, rowHeight = 0;
  bool startsAnew = false;
};

constinit Global<Ref<Font>> standard;

}  // namespace

Font& Font::Default() {
  constexpr const char* own = "Res/Fonts/Default";
  if (!*standard && Resources::Exists(own)) *standard = Resources::Load<Font>(own);
  if (!*standard) *standard = new FileFont();
  return **standard;
}

Font& Font::Create(std::vector<uint8_t> file) {
  if (file.empty()) throw std::runtime_error("A font file is empty");
  return *new FileFont(std::move(file));
}

}  // namespace Engine
