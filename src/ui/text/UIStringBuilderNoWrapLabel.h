// A label for a text that changes all the time, such as a countdown: it is put together piece by piece in a
// buffer that never grows, and shown by one call at the end.
//
//   label.SetString("Ready in ").AppendIntNumber(5, 2).AppendChar(':').AppendIntNumber(30, 2);    // 05:30
//   label.ApplyTextChange();
//
// It shows the text as it is written, in its own letter size: only the text itself breaks lines, and what is
// too long goes past the edge.
#pragma once

#include "Code/Framework/Names.h"
#include "engine/kit/Label.h"

namespace HotFix_Project {

class UIStringBuilderNoWrapLabel : public Engine::Label {
 public:
  static constexpr int32_t TEXT_CAPACITY = 50;  // UTF-16 units. What goes beyond throws std::out_of_range.

  UIStringBuilderNoWrapLabel();

  UIStringBuilderNoWrapLabel& SetChar(char32_t character);
  UIStringBuilderNoWrapLabel& AppendChar(char32_t character);
  UIStringBuilderNoWrapLabel& SetString(std::string_view string);
  UIStringBuilderNoWrapLabel& AppendString(std::string_view string);
  // With zeros in front up to a width, and never a sign.
  UIStringBuilderNoWrapLabel& SetIntNumber(int32_t num, int32_t fixedWidth = 0);
  UIStringBuilderNoWrapLabel& AppendIntNumber(int32_t num, int32_t fixedWidth = 0);
  void Clear(bool notifyChange);

  void ApplyTextChange() { MarkAsChanged(); }

 protected:
  Engine::TextSettings Settings() const override;
};

}  // namespace HotFix_Project
