/*
 * Turns plain numbers into the texts and picture names that alliance screens show, and decides
 * which typed names may be sent. Nothing is stored: each result comes from the arguments, the
 * configuration tables and the current language. Numbers outside the known ranges lead to a
 * neutral picture or an empty text, not an error. The name checks share the small helpers for
 * letters and length, and work byte by byte.
 */
#include "features/alliance/AllianceUtils.h"

#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "config/AllianceTables.h"
#include "config/TextTables.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

namespace {

constexpr int32_t ranks = 5, medals = 3;

// Only ASCII counts here and in IsLatin, so no byte of a Chinese character in UTF-8 passes.
bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }
bool IsLatin(char letter) { return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z'); }
bool HasLength(std::string_view text, size_t least, size_t most) {
  return text.size() >= least && text.size() <= most;
}

}  // namespace

std::string AllianceUtils::Fact(const char* caption, const std::string& value) {
  return LocalizationManager::GetContent("{0}:{1}", LocalizationManager::GetContent(caption), value);
}

std::string AllianceUtils::GetRankSpriteByType(int32_t rank) {
  // An unknown rank gets the picture with number 0.
  return "union_icon_quanxian" + Engine::ToText(rank >= 1 && rank <= ranks ? rank : 0);
}
std::string AllianceUtils::GetOldTextLabelByType(int32_t rank) {
  if (rank < 1 || rank > ranks) return "";
  return LocalizationManager::GetContent("旧的R" + Engine::ToText(rank) + "称谓:");
}
std::string AllianceUtils::GetBoxPanelMemberIndex(int32_t place) {
  return place >= 1 && place <= medals ? "union_icon_paihang" + Engine::ToText(place) : "";
}

std::string AllianceUtils::LanguageName(int32_t language) {
  if (language == 0) return LocalizationManager::GetContent("全部语言");
  const auto* row = Game::Meta::MetaLanguage::Get(language);
  return row ? row->model : "";
}

bool AllianceUtils::IsUnderstood(int32_t language) {
  const auto* row = Game::Meta::MetaLanguage::Get(language);
  return language == 0 ||
         (row && LocalizationManager::SymmetryLanguage(row->type) == LocalizationManager::CurrentLanguage());
}

bool AllianceUtils::IsChestUnlocked(int32_t vitality, int32_t share) {
  // Multiplying instead of dividing avoids rounding, and 64 bits avoid overflow. With a maximum of
  // 500 and a share of 60, a vitality of 3000 opens the chest and 2999 doesn't.
  return int64_t{vitality} * 10 >=
         int64_t{share} * Game::Meta::MetaAllianceSetting::Inst()->AllianceActiveMax;
}

// The server wants a name that everybody can type at least in part.
bool AllianceUtils::IsName(std::string_view text) {
  // The length comes first, since front() and back() need a text that isn't empty.
  return HasLength(text, 3, 16) &&
         (IsDigit(text.front()) || text.back() == ' ' || std::ranges::any_of(text, IsLatin));
}
bool AllianceUtils::IsAliasName(std::string_view text) {
  return HasLength(text, 1, 3) &&
         std::ranges::all_of(text, [](char letter) { return IsLatin(letter) || IsDigit(letter); });
}
bool AllianceUtils::IsRankTitle(std::string_view text) {
  return HasLength(text, 3, 10) && std::ranges::all_of(text, [](char letter) {
           return IsLatin(letter) || IsDigit(letter) || letter == ' ';
         });
}

}  // namespace HotFix_Project
