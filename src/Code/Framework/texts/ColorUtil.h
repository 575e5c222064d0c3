// The game's named colours, and colours as labels write them inside their texts.
#pragma once

#include <string>
#include <string_view>

#include "Code/Framework/core/Names.h"
#include "engine/base/Math.h"

namespace HotFix_Project {

// Turns channels of 0 to 255 into fractions of 1, while alpha is one already. Nothing is clamped:
// 510 would give 2.
constexpr Engine::Color ColorOf(int32_t r, int32_t g, int32_t b, float alpha = 1) {
  return {static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255, alpha};
}
// Takes the channels from the lowest 24 bits, red on top: 0xFF6600 gives 255, 102 and 0. Higher
// bits are ignored, so alpha can come only from the second argument.
constexpr Engine::Color ColorOf(int32_t hex, float alpha = 1) {
  return ColorOf(hex >> 16 & 0xFF, hex >> 8 & 0xFF, hex & 0xFF, alpha);
}

// The constants are worked out at compile time, so other constants can use them without any
// concern for the order of initialisation.
struct ColorUtil {
  // GRAY is written as fractions because 0.5 lies between 127 and 128 of 255, which ColorOf could
  // not give exactly.
  static constexpr Engine::Color WHITE = ColorOf(0xFFFFFF), BLACK = ColorOf(0x000000),
                                 RED = ColorOf(0xFF0000), GRAY{0.5f, 0.5f, 0.5f, 1},
                                 GREEN = ColorOf(0x039400), BLUE = ColorOf(0x001C6E),
                                 PURPLE = ColorOf(0x550067), GOLD = ColorOf(0x957700),
                                 ORANGLE = ColorOf(0xBB4200);
  static constexpr Engine::Color SHARE_GREEN = ColorOf(0x006600), SHARE_BLUE = ColorOf(0x0033FF),
                                 SHARE_PURPLE = ColorOf(0xFF00FF), SHARE_GOLD = ColorOf(0xF69400);
  static constexpr Engine::Color MineAllianceNameColor = ColorOf(0x66FF00),
                                 OtherAllianceNameColor = ColorOf(0xFF6600);
  // These names spell out their value, with FF at the end for full alpha, so another value calls
  // for another name.
  static constexpr Engine::Color Color_BDB285FF = ColorOf(0xBDB285), Color_BABA9AFF = ColorOf(0xBABA9A),
                                 Color_FFCC99FF = ColorOf(0xFFCC99), Color_FFFFCCFF = ColorOf(0xFFFFCC),
                                 Color_666666FF = ColorOf(0x666666), Color_66FF00FF = ColorOf(0x66FF00),
                                 Color_FFFF99FF = ColorOf(0xFFFF99), Color_66FFFFFF = ColorOf(0x66FFFF),
                                 Color_FF6600FF = ColorOf(0xFF6600), Color_FFDB72FF = ColorOf(0xFFDB72);
  static constexpr Engine::Color Color_ToggleSelect = ColorOf(0xF8EBB8),
                                 Color_ToggleUnSelect = ColorOf(0x999999);
  // GovernorAreaEmptyColor is also the answer of GetGovernorRankColor for a rank outside its
  // table.
  static constexpr Engine::Color GovernorAreaSelfColor = ColorOf(0x0DFF00),
                                 GovernorAreaEmptyColor = ColorOf(0x242424);

  // Unlike ColorOf, this has no default for alpha, so callers must state it.
  static constexpr Engine::Color CreateColor(int32_t r, int32_t g, int32_t b, float alpha) {
    return ColorOf(r, g, b, alpha);
  }
  static constexpr Engine::Color CreateColor(int32_t hex, float alpha) { return ColorOf(hex, alpha); }
  static Engine::Color GetGovernorRankColor(int32_t rank);  // of ranks 1 to 19; else that of an empty area
};

struct ColorExtensions {
  static std::string ToUICode(Engine::Color color);  // "ff0000ff"
  // Puts another text in the place of the first colour code, "[FFFFFF]", wherever that code stands.
  static std::string ChangeBBcode(std::string_view text, std::string_view code);
};

}  // namespace HotFix_Project

namespace Frame::Utils {

struct GameColorUtils {
  // Text codes, not colours: each has the form that ColorExtensions::ChangeBBcode looks for,
  // brackets included, and can serve as its replacement.
  static constexpr const char *UIColorRed = "[FF0000]", *UIColorGreen = "[00FF00]", *UIColorBlue = "[0000FF]",
                              *UIColorWhite = "[FFFFFF]", *UIColorGlod = "[FFD700]";
  // Red, green and blue up to 255, alpha up to 1.
  static constexpr Engine::Color GetColor(float r, float g, float b, float a) {
    // The channels are floats, so steps between whole values survive: 127.5 gives exactly 0.5.
    return {r / 255, g / 255, b / 255, a};
  }
};

}  // namespace Frame::Utils
