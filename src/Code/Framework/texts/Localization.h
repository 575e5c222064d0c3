// The texts of the screens, by key, in the player's language. A key without a text shows as itself.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Text.h"

namespace Frame::Localization {

struct LocalizationConst {
  static constexpr const char* DEFAULT_LANGUAGE = "Chinese";
  static constexpr const char* DEFAULT_CHINESE_SIMPLIFIED = "ChineseSimplified";
  static constexpr const char* LOCALIZATION_LANGUAGE = "LOCALIZATION_LANGUAGE";  // the setting's key
  static constexpr const char* LANGUAGE_UNKONWN = "Unknown";
  static constexpr const char* LANGUAGE_CHINESE = "Chinese";
  static constexpr const char* LANGUAGE_TRADITIONAL = "Traditional";
  static constexpr const char* LANGUAGE_ENGLISH = "English";

  // "de" for "German"; empty for a language without one.
  static std::string_view ShortName(std::string_view language);
  // As the settings screen offers them, row by row.
  static const std::vector<std::vector<std::string>>& languageDataArry();
};

class LocalizationManager {
 public:
  using Table = std::unordered_map<std::string, std::string>;

  // Takes the player's choice, or else the device's language. Called once, when the resources are there.
  static void Init();
  static const std::string& CurrentLanguage();
  static void SetCurrentLanguage(std::string language);
  // Keeps a choice of the settings screen, given as it is shown there, for the next start.
  static void SetLanguageByPrefs(std::string_view shownLanguage);
  static const char* SymmetryLanguage(std::string_view shownLanguage);

  static std::string GetContent(std::string_view key) { return GetContentOf("", key); }
  // With the places {0}, {1} ... filled.
  template <class... Arguments>
  static std::string GetContent(std::string_view key, const Arguments&... arguments) {
    return Engine::Format(GetContent(key), {arguments...});
  }
  static std::string GetContentOf(std::string_view language, std::string_view key);
  static bool HasContent(std::string_view key, std::string_view language = "");
  // What servers send: "@key@" is the text of that key, anything else stays.
  static std::string GetProcessedText(std::string_view text, bool withoutCheck = false);

  static bool IsKeyPattern(std::string_view text);  // "@key@"
  static bool IsLanguageString(std::string_view text) { return text.starts_with("langStr_"); }

  // The texts of a language, or of the current one; read from its file when they are first needed. A language
  // without a file borrows another one's.
  static const Table& LoadLanguageConfig(std::string_view language = "");
  // Reads a file of tables and gives the last one.
  static Table DeserializeLocale(std::span<const uint8_t> file);
};

using LocalizationUtils = LocalizationManager;  // for its tests of texts

}  // namespace Frame::Localization

namespace HotFix_Project {

using ::Frame::Localization::LocalizationConst;
using ::Frame::Localization::LocalizationManager;
using ::Frame::Localization::LocalizationUtils;

}  // namespace HotFix_Project
