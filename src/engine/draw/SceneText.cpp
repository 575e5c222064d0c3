/*
 * Lays out a string as one textured quad for each glyph that has a width and hands the result to
 * the draw list as a single item. Lines splits the text and sums the advances in font pixels;
 * MeasureSize turns them into scene units by letterHeight / fontSize, and both WorldBounds and
 * Draw place the text from that size and the anchor. Draw fills the same mesh again at each call,
 * and OnDestroy gives it up.
 */
#include "engine/draw/SceneText.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

std::vector<SceneText::Line> SceneText::Lines() const {
  // There is one line from the start, so an empty text counts as one and MeasureSize can subtract
  // 1 from the count. "a\n" gives two lines, the second one empty.
  std::vector<Line> lines(1);
  for (char32_t letter : ToCodePoints(text)) {
    if (letter == '\n') {
      lines.emplace_back();
      continue;
    }
    lines.back().letters += letter;
    lines.back().width += UsedFont().Advance(letter, fontSize, Style());
  }
  return lines;
}

Vector2 SceneText::MeasureSize() const {
  std::vector<Line> lines = Lines();
  float width = 0;
  for (const Line& line : lines) width = std::max(width, line.width);
  // Three lines with a spacing of 1.2 and letters 1 high make 1 + 2 * 1.2 = 3.4.
  return {width * letterHeight / fontSize, (1 + (lines.size() - 1) * lineSpacing) * letterHeight};
}

Bounds SceneText::WorldBounds() const {
  Vector2 size = MeasureSize();
  Vector3 center((0.5f - anchor.x) * size.x, (0.5f - anchor.y) * size.y, 0);
  return Bounds{center, Vector3(size / 2.0f, 0)}.Moved(object.ToWorld());
}

void SceneText::Draw(std::vector<DrawItem>& items) {
  if (text.empty() || fontSize <= 0) return;
  if (!mesh) mesh = &Mesh::Create("Scene text");
  mesh->vertices.clear();
  mesh->triangles.clear();
  const float unit = letterHeight / fontSize;
  const Vector2 size = MeasureSize();
  Font& used = UsedFont();
  float baseLine = (1 - anchor.y) * size.y - used.Ascent(fontSize) * unit;
  for (const Line& line : Lines()) {
    float spare = size.x - line.width * unit;
    // The number of the alignment counts halves of the spare room: 0 for left, 1 for center, 2 for
    // right. The order of the enum matters here.
    float pen = -anchor.x * size.x + spare * static_cast<float>(align) / 2;
    for (char32_t letter : line.letters) {
      const Glyph& glyph = used.GlyphOf(letter, fontSize, Style());
      Vector2 high = Vector2(pen, baseLine) + Vector2(glyph.offset.x + glyph.size.x, glyph.offset.y) * unit;
      Vector2 low = high - glyph.size * unit;
      Vector4 on = glyph.texture;
      Color tint = glyph.hasColors ? Color().WithAlpha(color.a) : color;
      // A glyph without width gets no quad but still moves the pen.
      if (glyph.size.x > 0)
        mesh->AddQuad({{low, 0}, {on.x, on.y}, tint}, {{low.x, high.y, 0}, {on.x, on.w}, tint},
                      {{high, 0}, {on.z, on.w}, tint}, {{high.x, low.y, 0}, {on.z, on.y}, tint});
      pen += glyph.advance * unit;
    }
    baseLine -= lineSpacing * letterHeight;
  }
  mesh->Changed();
  DrawItem item = Item(mesh);
  item.texture = &used.GlyphTexture();
  items.push_back(item);
}

void SceneText::OnDestroy() {
  Renderer::OnDestroy();
  DestroyAsset(mesh);
}

void SceneText::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("text", text);
  fields("color", color);
  fields("font", font);
  fields("fontSize", fontSize);
  fields("letterHeight", letterHeight);
  fields("bold", bold);
  fields("align", align, {"left", "center", "right"});
  fields("anchor", anchor);
  fields("lineSpacing", lineSpacing);
}

}  // namespace Engine
