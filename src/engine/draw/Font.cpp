/*
 * Draws letters with FreeType into one shared texture and tells callers where each lies. A request
 * goes through EntryOf, which keeps the advance for each letter, size and weight; GlyphOf alone
 * goes on to DrawLetter, which puts the pixels at the pen. LoadLetter leaves its result in loaded
 * and loadedScale, so both must be read before the next load. When room runs short, StartAnew is
 * posted to the loop: it empties the texture, up to a limit doubles its height, and raises
 * Rebuilt.
 */
#include "engine/draw/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <filesystem>
#include <stdexcept>

#include "engine/assets/Resources.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Loop.h"

namespace Engine {

namespace {

// It begins small: most players see few letters. It grows before it is full, so that no letter is missing
// meanwhile.
constexpr int32_t textureWidth = 2048, firstHeight = 256, mostHeight = 1024;
constexpr int32_t gap = 1;  // around each letter, so that filtering never meets its neighbour

// Of what Debian, its relatives and the phones ship, the first that is there.
constexpr const char* normalFiles[] = {"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
                                       "/usr/share/fonts/noto-cjk/NotoSansCJK-Regular.ttc",
                                       "/system/fonts/NotoSansCJK-Regular.ttc",
                                       "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"};
constexpr const char* boldFiles[] = {
    "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", "/usr/share/fonts/noto-cjk/NotoSansCJK-Bold.ttc",
    "/system/fonts/NotoSansCJK-Bold.ttc", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"};

// What the others lack, above all the small pictures that people write.
constexpr const char* emojiFiles[] = {"/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf",
                                      "/usr/share/fonts/noto/NotoColorEmoji.ttf",
                                      "/system/fonts/NotoColorEmoji.ttf"};

// They choose between forms of their neighbours and show nothing themselves.
bool IsInvisible(char32_t letter) {
  return (letter >= 0xFE00 && letter <= 0xFE0F) || (letter >= 0x200B && letter <= 0x200F) || letter == 0xFEFF;
}

// Smaller, each pixel the mean of those that it stands for. The source has its colours multiplied by alpha.
Image Shrink(const FT_Bitmap& bitmap, float scale) {
  Image image(std::max(1, static_cast<int32_t>(std::lround(bitmap.width * scale))),
              std::max(1, static_cast<int32_t>(std::lround(bitmap.rows * scale))));
  // Gives the first source pixel of a target pixel. Neighbouring ranges meet without gap or
  // overlap: 10 source pixels shrunk to 4 are cut at 0, 2, 5, 7 and 10.
  auto edge = [](int32_t place, int32_t count, uint32_t all) {
    return place * static_cast<int32_t>(all) / count;
  };
  for (int32_t y = 0; y < image.height; y++) {
    for (int32_t x = 0; x < image.width; x++) {
      uint32_t sum[4] = {}, pixels = 0;
      for (int32_t v = edge(y, image.height, bitmap.rows); v < edge(y + 1, image.height, bitmap.rows); v++) {
        for (int32_t u = edge(x, image.width, bitmap.width); u < edge(x + 1, image.width, bitmap.width);
             u++) {
          for (int i = 0; i < 4; i++) sum[i] += bitmap.buffer[v * bitmap.pitch + 4 * u + i];
          pixels++;
        }
      }
      // Both divisions below would fail on zero; the pixel stays transparent.
      if (sum[3] == 0) continue;
      uint8_t* to = &image.pixels[size_t{4} * (y * image.width + x)];
      // The source has blue first, so 2 - i turns the order round. Dividing by the sum of alpha
      // undoes the multiplication: an opaque red pixel and an empty one give red 255 and alpha
      // 127.
      for (int i = 0; i < 3; i++) to[i] = static_cast<uint8_t>(std::min(255u, sum[2 - i] * 255 / sum[3]));
      to[3] = static_cast<uint8_t>(sum[3] / pixels);
    }
  }
  return image;
}

// It is the first member of FileFont, so the library is there before a face is opened and goes
// only after the destructor has closed the faces.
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
    // The other constructor has finished by now, so when this one throws, the destructor still
    // runs and removes the texture. A missing bold face is no failure: LoadLetter thickens the
    // normal one.
    faces[0] = Open(normalFiles);
    faces[1] = Open(boldFiles);
    if (!faces[0]) throw std::runtime_error("There is no font: install fonts-noto-cjk");
  }
  explicit FileFont(Bytes bytes) : file(std::move(bytes)) {
    if (!file.empty() &&
        FT_New_Memory_Face(letters.library, file.data(), static_cast<FT_Long>(file.size()), 0, &faces[0]))
      throw std::runtime_error("A font file is broken");
    texture = &Texture::Create("Letters", Image(textureWidth, firstHeight));
    texture->mipmaps = false;
  }
  ~FileFont() override {
    for (FT_Face face : {faces[0], faces[1], emoji})
      if (face) FT_Done_Face(face);
    DestroyAsset(texture);
  }

  // The mark is set before drawing, so a letter without pixels, or one that fails, is not tried
  // again until StartAnew. The reference outlives later insertions, but StartAnew resets what it
  // refers to.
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

  // Fixed shares of the size, not the face's own measures: size 20 gives 18 above and 2 below.
  float Ascent(int32_t size) override { return std::round(size * 0.88f); }
  float Descent(int32_t size) override { return std::round(size * 0.12f); }
  Texture& GlyphTexture() override { return *texture; }

 private:
  // The advance is filled in when the entry is made, the rest of the glyph only when it is drawn.
  struct Entry {
    Glyph glyph;
    bool drawn = false;
  };

  // Takes the first file that exists and opens. In a collection it goes on to the face whose
  // family name ends with "SC", closing each one before it opens the next; without such a name the
  // last face stays.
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

  // False means that there is nothing to show. Pictures are tried only for what the chosen face
  // lacks; if they lack it too, the face gives its sign for a missing letter.
  bool LoadLetter(char32_t letter, int32_t size, Style style) {
    if (IsInvisible(letter)) return false;
    bool bold = style == Style::Bold;
    FT_Face face = bold && faces[1] ? faces[1] : faces[0];
    loadedScale = 0;
    if (!FT_Get_Char_Index(face, letter) && LoadEmoji(letter, size)) return true;
    loaded = face->glyph;
    // All sizes share one face, so the size is set before each load.
    FT_Set_Pixel_Sizes(face, 0, size);
    if (FT_Load_Char(face, letter, FT_LOAD_TARGET_LIGHT)) return false;
    // Outlines count in 64ths of a pixel, so this is a 24th of the size: 64, or one pixel, at size
    // 24. The advance stays that of the normal letter.
    if (bold && !faces[1]) FT_Outline_Embolden(&face->glyph->outline, size * 64 / 24);
    return true;
  }

  // They come in one size.
  bool LoadEmoji(char32_t letter, int32_t size) {
    // The search happens once, even when it finds nothing, so that missing letters do not reach
    // for the disk again and again.
    if (!std::exchange(lookedForEmoji, true)) emoji = Open(emojiFiles);
    if (!emoji || emoji->num_fixed_sizes == 0 || !FT_Get_Char_Index(emoji, letter)) return false;
    if (FT_Select_Size(emoji, 0) || FT_Load_Char(emoji, letter, FT_LOAD_COLOR)) return false;
    if (emoji->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return false;
    loaded = emoji->glyph;
    // A picture made for 80 pixels and asked for at 20 gets 0.25, by which its pixels, offset and
    // advance are all multiplied.
    loadedScale = static_cast<float>(size) / emoji->size->metrics.y_ppem;
    return true;
  }

  Entry& EntryOf(char32_t letter, int32_t size, Style style) {
    // The letter takes the upper 32 bits, bold bit 31 and the size the bits below, so the three
    // never mix for a size from 0 up.
    uint64_t key =
        uint64_t{letter} << 32 | uint64_t{style == Style::Bold} << 31 | static_cast<uint32_t>(size);
    auto [place, isNew] = entries.try_emplace(key);
    // The first advance counts in 64ths of a pixel, the second in 65536ths: 747110 is 11.4 and
    // becomes 11. A letter that does not load keeps the advance 0.
    if (isNew && size > 0 && LoadLetter(letter, size, style))
      place->second.glyph.advance = std::round(loadedScale > 0 ? loaded->advance.x / 64.0f * loadedScale
                                                               : loaded->linearHoriAdvance / 65536.0f);
    return place->second;
  }

  void DrawLetter(char32_t letter, int32_t size, Style style, Glyph& glyph) {
    // Loads again even if EntryOf has just done so, since the slot holds only what its face loaded
    // last. On each early return the glyph keeps its advance and has no size.
    if (size <= 0 || !LoadLetter(letter, size, style)) return;
    // A reference, not a copy: for an outline the bitmap is filled only by FT_Render_Glyph below.
    const FT_Bitmap& bitmap = loaded->bitmap;
    Image image;
    if (loadedScale > 0) {
      image = Shrink(bitmap, loadedScale);
      glyph.hasColors = true;
      glyph.offset = glm::round(Vector2(loaded->bitmap_left, loaded->bitmap_top) * loadedScale);
    } else {
      if (FT_Render_Glyph(loaded, FT_RENDER_MODE_NORMAL)) return;
      // White everywhere, with the letter's coverage as alpha.
      image = Image(static_cast<int32_t>(bitmap.width), static_cast<int32_t>(bitmap.rows), {1, 1, 1, 0});
      for (int32_t y = 0; y < image.height; y++)
        for (int32_t x = 0; x < image.width; x++)
          image.pixels[size_t{4} * (y * image.width + x) + 3] = bitmap.buffer[y * bitmap.pitch + x];
      glyph.offset = {loaded->bitmap_left, loaded->bitmap_top};
    }
    const int32_t width = image.width, height = image.height;
    // A space has no pixels and must not take a place; its advance is enough.
    if (width == 0 || height == 0 || !FindPlace(width + gap, height + gap)) return;
    texture->SetPixels(penX, penY, image);
    glyph.size = {width, height};
    Vector2 whole(texture->width, texture->height);
    // The pen counts from the top, texture shares from the bottom. A letter of 16 by 20 at pen 1,
    // 1 on 2048 by 256 has left 1/2048, bottom 235/256, right 17/2048 and top 255/256.
    glyph.texture = {penX / whole.x, 1 - (penY + height) / whole.y, (penX + width) / whole.x,
                     1 - penY / whole.y};
    penX += width + gap;
    rowHeight = std::max(rowHeight, height + gap);
  }

  // Letters stand in rows, from the top down.
  bool FindPlace(int32_t width, int32_t height) {
    // What is larger than the whole texture is left out without asking for a new start.
    if (gap + width > texture->width || gap + height > texture->height) return false;
    if (penX + width > texture->width) {
      penX = gap;
      penY += rowHeight;
      rowHeight = 0;
    }
    const bool fits = penY + height <= texture->height;
    // At a height of 256 a letter that ends below row 192 is still drawn, but the larger texture
    // is already asked for. At the greatest height only a letter that does not fit asks.
    if (!fits || (penY + height > texture->height * 3 / 4 && texture->height < mostHeight)) StartAnewLater();
    return fits;
  }

  // This frame may lack a letter; the next one has room for all that it shows.
  void StartAnewLater() {
    // One request is enough until StartAnew clears the mark. It is posted and not done here,
    // because glyphs already handed out still point to the present pixels.
    if (std::exchange(startsAnew, true)) return;
    Loop().Post([font = Ref<FileFont>(this)] {
      if (font) font->StartAnew();
    });
  }
  void StartAnew() {
    startsAnew = false;
    // Advances do not depend on the texture and stay, so texts keep their widths.
    for (auto& [key, entry] : entries) entry = {{entry.glyph.advance}, false};
    texture->SetPixels(Image(textureWidth, std::min(2 * texture->height, mostHeight)));
    penX = penY = gap;
    rowHeight = 0;
    // Comes last, since listeners may ask for glyphs at once and need the new texture and pen.
    Rebuilt();
  }

  Letters letters;
  Bytes file;  // the face reads from it
  FT_Face faces[2] = {};
  FT_Face emoji = nullptr;
  bool lookedForEmoji = false;
  FT_GlyphSlot loaded = nullptr;
  float loadedScale = 0;  // of a picture to the size that is asked for; 0: a letter
  Ref<Texture> texture;
  std::unordered_map<uint64_t, Entry> entries;
  int32_t penX = gap, penY = gap, rowHeight = 0;
  bool startsAnew = false;
};

constinit Global<Ref<Font>> standard;

}  // namespace

Font& Font::Default() {
  constexpr const char* own = "Res/Fonts/Default";
  // The content's font goes before the machine's. If neither can be made, the exception leaves
  // this empty and the next call tries again.
  if (!*standard && Resources::Exists(own)) *standard = Resources::Load<Font>(own);
  if (!*standard) *standard = new FileFont();
  return **standard;
}

Font& Font::Create(std::vector<uint8_t> file) {
  // Without bytes FileFont would open no face, and LoadLetter needs faces[0].
  if (file.empty()) throw std::runtime_error("A font file is empty");
  return *new FileFont(std::move(file));
}

}  // namespace Engine
