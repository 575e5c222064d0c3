// A label for a text that changes all the time, such as a countdown: it is put together piece by piece in a
// buffer that never grows, and shown by one call at the end. None of that takes memory.
//
//   label.SetString("Ready in ").AppendIntNumber(5, 2).AppendChar(':').AppendIntNumber(30, 2);    // 05:30
//   label.ApplyTextChange();
//
// It shows the text as it is written, in its own letter size: only the text itself breaks lines, and what is
// too long goes past the edge.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/kit/Label.h"

namespace HotFix_Project {

class UIStringBuilderNoWrapLabel : public Engine::Label {
 public:
  // UTF-16 units. What does not fit is left out, and throws std::out_of_range.
  static constexpr int32_t TEXT_CAPACITY = 50;

  UIStringBuilderNoWrapLabel();
  void SetText(std::string_view) = delete;

  UIStringBuilderNoWrapLabel& SetChar(char32_t character);
  UIStringBuilderNoWrapLabel& AppendChar(char32_t character);
  UIStringBuilderNoWrapLabel& SetString(std::string_view string);
  UIStringBuilderNoWrapLabel& AppendString(std::string_view string);
  // With zeros in front up to a width, and never a sign.
  UIStringBuilderNoWrapLabel& SetIntNumber(int32_t num, int32_t fixedWidth = 0);
  UIStringBuilderNoWrapLabel& AppendIntNumber(int32_t num, int32_t fixedWidth = 0);
  void Clear(bool notifyChange);

  void ApplyTextChange() { MarkAsChanged(); }

  // Between letters and between lines, in place of the whole numbers, when they are used.
  bool UseFloatSpacing() const { return useFloatSpacing; }
  void SetUseFloatSpacing(bool use) { Change(useFloatSpacing, use); }
  Engine::Vector2 FloatSpacing() const { return floatSpacing; }
  void SetFloatSpacing(Engine::Vector2 spacing) { Change(floatSpacing, spacing); }

  void Describe(Engine::Fields& fields) override;

 protected:
  Engine::TextSettings Settings() const override;

 private:
  bool useFloatSpacing = false;
  Engine::Vector2 floatSpacing{0};
};

}  // namespace HotFix_Project
