// What alliance screens show with a number, by a rank, a language or a place in a ranking, and which names they take.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace HotFix_Project {

struct AllianceUtils {
  static std::string Fact(const char* caption, const std::string& value);  // "Lands: 36"
  static std::string GetRankSpriteByType(int32_t rank);
  static std::string GetOldTextLabelByType(int32_t rank);    // the caption of its title
  static std::string GetBoxPanelMemberIndex(int32_t place);  // a medal; empty from the fourth place on
  static std::string LanguageName(int32_t language);         // 0 stands for all; empty for an unknown one
  static bool IsUnderstood(int32_t language);                // by the player, as far as his own texts tell

  // Whether a chest opens for who has been so active: the server counts ten points for each that is shown,
  // the chest a share of the most that there can be, in hundredths.
  static bool IsChestUnlocked(int32_t vitality, int32_t share);

  // Names are measured in bytes, as the game server does: 16 of them hold five Chinese characters.
  static bool IsName(std::string_view text);
  static bool IsAliasName(std::string_view text);
  static bool IsRankTitle(std::string_view text);
};

}  // namespace HotFix_Project
