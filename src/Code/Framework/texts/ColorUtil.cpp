/*
 * Finds the colour for a governor's rank, writes colours as hexadecimal codes and replaces such
 * codes inside label texts.
 */
#include "Code/Framework/texts/ColorUtil.h"

#include "engine/base/Text.h"

namespace HotFix_Project {

Engine::Color ColorUtil::GetGovernorRankColor(int32_t rank) {
  constexpr int32_t colors[] = {0xFFD700, 0xA020F0, 0x4169E1, 0xFFC0CB, 0xFF6100, 0x00C78C, 0x0B1746,
                                0xFFFF00, 0xD2691E, 0xFF7F50, 0x872657, 0xFF9912, 0x802A2A, 0x6A5ACD,
                                0x385E0F, 0xDA70D6, 0x734A12, 0xB0E0E6, 0x00FFFF};
  bool hasColor = rank >= 1 && rank <= static_cast<int32_t>(std::size(colors));
  return hasColor ? ColorOf(colors[rank - 1]) : GovernorAreaEmptyColor;
}

std::string ColorExtensions::ToUICode(Engine::Color color) {
  constexpr const char* digits = "0123456789abcdef";
  std::string code;
  for (float part : {color.r, color.g, color.b, color.a}) {
    // Cuts off instead of rounding: 0.5 becomes 127, written "7f". The clamp keeps the byte within
    // 0 to 255, so that both digits exist.
    int32_t byte = static_cast<int32_t>(Engine::Clamp01(part) * 255);
    code += digits[byte / 16];
    code += digits[byte % 16];
  }
  return code;
}

std::string ColorExtensions::ChangeBBcode(std::string_view text, std::string_view code) {
  // A bracket that opens no full code is passed over: in "[b][FF0000]Hi" the match is the one at
  // position 3.
  for (size_t at = text.find('['); at != text.npos; at = text.find('[', at + 1)) {
    std::string_view found = text.substr(at, 8);
    if (found.size() == 8 && found[7] == ']' &&
        found.substr(1, 6).find_first_not_of("0123456789abcdefABCDEF") == found.npos)
      return Engine::Replace(text, found, code);
  }
  return std::string(text);
}

}  // namespace HotFix_Project
