// A text on the interface. Its size, and with ResizeFreely its width, are right as soon as they are read.
#pragma once

#include <algorithm>

#include "engine/kit/Palette.h"
#include "engine/kit/TextPrinter.h"
#include "engine/kit/Widget.h"

namespace Engine {

class Label : public Widget {
 public:
  // What gives way when the text does not fit: the letters' size, the text's end, the label's width and
  // height, or its height alone. All but ResizeFreely wrap at the width.
  enum class Overflow : int32_t { ShrinkContent, ClampContent, ResizeFreely, ResizeHeight };
  enum class TextEffect : int32_t { None, Shadow, Outline, Outline8 };

  const std::string& Text() const { return text; }
  void SetText(std::string_view text);

  // Give it the letters and the colour that the style has for them.
  void SetRole(TextRole role);
  void SetTone(Tone tone);
  void SetGround(Ground ground);

  int32_t FontSize() const { return fontSize; }
  void SetFontSize(int32_t size) { Change(fontSize, std::clamp(size, 0, 256)); }
  Font::Style FontStyle() const { return fontStyle; }
  void SetFontStyle(Font::Style style) { Change(fontStyle, style); }
  Alignment GetAlignment() const { return alignment; }  // Automatic: by the pivot
  void SetAlignment(Alignment alignment) { Change(this->alignment, alignment); }
  Overflow OverflowMethod() const { return overflow; }
  void SetOverflowMethod(Overflow overflow) { Change(this->overflow, overflow); }
  // Below this size nobody reads letters: ShrinkContent cuts the text instead, with an ellipsis.
  void SetSmallestFontSize(int32_t size) { Change(smallestFontSize, std::max(size, 1)); }
  int32_t MaxLineCount() const { return maxLineCount; }
  void SetMaxLineCount(int32_t count) { Change(maxLineCount, std::max(count, 0)); }
  bool MultiLine() const { return maxLineCount != 1; }
  void SetMultiLine(bool multi) { SetMaxLineCount(multi ? 0 : 1); }
  int32_t SpacingX() const { return spacingX; }
  void SetSpacingX(int32_t spacing) { Change(spacingX, spacing); }
  int32_t SpacingY() const { return spacingY; }
  void SetSpacingY(int32_t spacing) { Change(spacingY, spacing); }
  bool SupportEncoding() const { return supportEncoding; }  // reads markup
  void SetSupportEncoding(bool support) { Change(supportEncoding, support); }
  // What ClampContent cuts off ends in an ellipsis.
  bool OverflowEllipsis() const { return overflowEllipsis; }
  void SetOverflowEllipsis(bool ellipsis) { Change(overflowEllipsis, ellipsis); }
  // The widest that ResizeFreely becomes; then the text wraps. 0 for no limit.
  int32_t OverflowWidth() const { return overflowWidth; }
  void SetOverflowWidth(int32_t width) { Change(overflowWidth, width); }

  TextEffect EffectStyle() const { return effectStyle; }
  void SetEffectStyle(TextEffect style) { Change(effectStyle, style); }
  Color EffectColor() const { return effectColor; }
  void SetEffectColor(Color color) { Change(effectColor, color); }
  Vector2 EffectDistance() const { return effectDistance; }
  void SetEffectDistance(Vector2 distance) { Change(effectDistance, distance); }
  bool ApplyGradient() const { return applyGradient; }
  void SetApplyGradient(bool apply) { Change(applyGradient, apply); }
  Color GradientTop() const { return gradientTop; }
  void SetGradientTop(Color color) { Change(gradientTop, color); }
  Color GradientBottom() const { return gradientBottom; }
  void SetGradientBottom(Color color) { Change(gradientBottom, color); }

  // As it shows: with line breaks, and without what did not fit.
  std::string ProcessedText() const;
  Vector2 PrintedSize() const;
  int32_t FinalFontSize() const;  // after shrinking
  // What the text takes with letters of its full size when it wraps at a width; at least the height of a
  // line.
  Vector2 NeededSize(int32_t width) const;
  int32_t Width() const override;
  int32_t Height() const override;
  // Puts in the line breaks by which another text would fit the label's width; false when it is too high.
  bool Wrap(std::string_view text, std::string& wrapped) const;
  // How many bytes to leave out at the start of a line that someone types, so that its end shows.
  size_t CalculateOffsetToFit(std::string_view text) const;

  // Positions count the bytes of Text(), markup included. Precise: the letter there, or -1; else where a
  // caret would stand.
  int32_t GetCharacterIndexAtPosition(Vector3 worldPoint, bool precise) const;
  int32_t GetCharacterIndexAtPosition(Vector2 localPoint, bool precise) const;
  std::string GetWordAtPosition(Vector3 worldPoint) const;
  std::string GetWordAtCharacterIndex(int32_t index) const { return WordAt(text, index); }
  std::string GetUrlAtPosition(Vector3 worldPoint) const;  // empty beside links
  std::string GetUrlAtCharacterIndex(int32_t index) const { return std::string(UrlAt(text, index)); }
  // The caret's position after "Up", "Down", "Home" or "End".
  int32_t GetCharacterIndex(int32_t currentIndex, std::string_view key) const;
  // Quads for a caret at `end` and a selection from `start`, in the label's space. Either list may be none.
  void PrintOverlay(int32_t start, int32_t end, std::vector<Vertex>* caret, std::vector<Vertex>* highlight,
                    Color caretColor, Color highlightColor) const;

  bool IsAnchoredHorizontally() const override;
  bool IsAnchoredVertically() const override;
  void MakePixelPerfect() override;
  void MarkAsChanged() override;
  Texture* MainTexture() const override;
  void OnFill(std::vector<Vertex>& vertices) override;
  void Describe(Fields& fields) override;

 protected:
  void FollowAnchors() override;
  virtual TextSettings Settings() const;
  std::string text;  // MarkAsChanged after changing it

 private:
  Ground FinalGround() const;
  void TakeColor();
  void Process() const;
  Vector2 Offset() const;  // of the text's left top corner

  TextRole role = TextRole::Nothing;
  Tone tone = Tone::Usual;
  Ground ground = Ground::Usual;
  Ref<Font> font;  // none: the client's own
  int32_t fontSize = 16, smallestFontSize = 18;
  Font::Style fontStyle = Font::Style::Normal;
  Alignment alignment = Alignment::Automatic;
  Overflow overflow = Overflow::ShrinkContent;
  int32_t maxLineCount = 0, spacingX = 0, spacingY = 0, overflowWidth = 0;
  bool supportEncoding = true, overflowEllipsis = false;
  TextEffect effectStyle = TextEffect::None;
  Color effectColor{0, 0, 0, 1};
  Vector2 effectDistance{1, 1};
  bool applyGradient = false;
  Color gradientTop, gradientBottom{0.7f, 0.7f, 0.7f, 1};

  // The text as it was laid out last, and for which size of the label.
  const std::string& Shown() const { return shortened.empty() ? text : shortened; }
  mutable std::string shortened;  // numbers take their short form rather than lose digits
  mutable TextPrinter printer;
  mutable Vector2Int processedFor{-1};
  struct Needed {
    int32_t width = -1;
    Vector2 size{0};
  };
  mutable std::array<Needed, 2> needed;  // the last answers
};

}  // namespace Engine
