#include "ui/text/UIStringBuilderNoWrapLabel.h"

#include <charconv>
#include <stdexcept>

#include "engine/base/Text.h"

namespace HotFix_Project {

UIStringBuilderNoWrapLabel::UIStringBuilderNoWrapLabel() {
  text.reserve(3 * TEXT_CAPACITY);  // no UTF-16 unit takes more bytes
}

UIStringBuilderNoWrapLabel& UIStringBuilderNoWrapLabel::AppendString(std::string_view string) {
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
  char digits[10];
  char* end = std::to_chars(digits, std::end(digits), std::abs(int64_t{num})).ptr;
  for (auto written = static_cast<int32_t>(end - digits); written < fixedWidth; written++) AppendString("0");
  return AppendString({digits, end});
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
  settings.area = Engine::TextSettings().area;
  settings.wraps = settings.shrinks = settings.ellipsis = false;
  return settings;
}

}  // namespace HotFix_Project
