/*
 * Builds a label's text piece by piece in a buffer reserved beforehand, and has it laid out
 * without wrapping. The Set methods empty the text and then use their Append counterparts, and
 * appending ends in AppendString, which guards the capacity. Of these methods Clear alone calls
 * MarkAsChanged, and only when asked.
 */
#include "ui/text/UIStringBuilderNoWrapLabel.h"

#include <charconv>
#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

UIStringBuilderNoWrapLabel::UIStringBuilderNoWrapLabel() {
  text.reserve(3 * TEXT_CAPACITY);  // no UTF-16 unit takes more bytes
}

UIStringBuilderNoWrapLabel& UIStringBuilderNoWrapLabel::AppendString(std::string_view string) {
  // Tested before the text is touched, so a failed append leaves it as it was, while a failed Set
  // leaves it empty.
  if (Engine::Utf16Length(text) + Engine::Utf16Length(string) > TEXT_CAPACITY)
    throw std::out_of_range("The label's buffer is full");
  text += string;
  return *this;
}

UIStringBuilderNoWrapLabel& UIStringBuilderNoWrapLabel::AppendChar(char32_t character) {
  std::string bytes;
  Engine::AppendCodePoint(bytes, character);
  return AppendString(bytes);
}

UIStringBuilderNoWrapLabel& UIStringBuilderNoWrapLabel::AppendIntNumber(int32_t num, int32_t fixedWidth) {
  char number[TEXT_CAPACITY + 1];
  char digits[10];
  // In 64 bits even the lowest int32_t has an absolute value, 2147483648, which just fills the ten
  // digits.
  const char* end = std::to_chars(digits, std::end(digits), std::abs(int64_t{num})).ptr;
  const auto count = static_cast<int32_t>(end - digits);
  // 7 at width 3 gets two zeros and gives 007; 1234 gets none. A huge width is cut to one
  // character beyond the capacity, which still fits into number and makes AppendString throw.
  const int32_t zeros = std::clamp(fixedWidth - count, 0, TEXT_CAPACITY + 1 - count);
  std::copy(digits, digits + count, std::fill_n(number, zeros, '0'));
  return AppendString({number, static_cast<size_t>(zeros + count)});
}

UIStringBuilderNoWrapLabel& UIStringBuilderNoWrapLabel::SetChar(char32_t character) {
  text.clear();
  return AppendChar(character);
}
UIStringBuilderNoWrapLabel& UIStringBuilderNoWrapLabel::SetString(std::string_view string) {
  text.clear();
  return AppendString(string);
}
UIStringBuilderNoWrapLabel& UIStringBuilderNoWrapLabel::SetIntNumber(int32_t num, int32_t fixedWidth) {
  text.clear();
  return AppendIntNumber(num, fixedWidth);
}

void UIStringBuilderNoWrapLabel::Clear(bool notifyChange) {
  text.clear();
  if (notifyChange) MarkAsChanged();
  if (autoResizeBoxCollider) ResizeCollider();
}

Engine::TextSettings UIStringBuilderNoWrapLabel::Settings() const {
  Engine::TextSettings settings = Label::Settings();
  // The area is that of fresh settings, not the label's own.
  settings.area = Engine::TextSettings().area;
  settings.wraps = settings.shrinks = settings.ellipsis = false;
  if (useFloatSpacing) settings.spacing = floatSpacing;
  return settings;
}

void UIStringBuilderNoWrapLabel::Describe(Engine::Fields& fields) {
  Label::Describe(fields);
  fields("useFloatSpacing", useFloatSpacing);
  fields("floatSpacing", floatSpacing);
}

}  // namespace HotFix_Project
