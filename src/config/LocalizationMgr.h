// A second, small set of texts beside the main one (Code/Framework/texts/Localization.h), with a language and
// a setting of its own. Servers hear of the player's language from here.
//
// Texts are looked up by key, or made from a descriptor, with numbers as the language writes them:
//
//   LocalizationMgr::Parse("LC_title")
//   LocalizationMgr::Parse(R"({"typ":"lc","txt":"LC_gain","args":[{"typ":"int","val":3600000}]})")
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Text.h"

namespace QVW::Localization {

class LocalizationMgr {
 public:
  static constexpr const char* LL_DEFAULT = "en";
  static constexpr const char* LL_PREFS_KEY = "LOCALIZATION_LANGUAGE_PLAYER_SETTING";
  static constexpr const char* LL_DEFAULT_ASSERT_PATH = "/Res/i18n/";
  static constexpr const char* LL_ASSETS_TYPE = "tsv";
  static constexpr const char* Languages[] = {"en", "cn", "ar", "de", "fr", "jd", "jp",
                                              "kr", "po", "ru", "sp", "th", "tr", "zh"};
  using Table = std::unordered_map<std::string, std::string>;
  using LuaFuncInvoke = std::function<std::vector<std::string>()>;

  // Takes the player's settings.
  static void Init(std::string assetPath = "");

  // What the servers are told: one of Languages, as "EN"; empty when the number is none of them.
  static std::string Language();
  static int32_t LanguageID();
  static void SetLanguageID(int32_t id);

  // The language of lookups that name none.
  static const std::string& CurrentLanguage();
  static void SetLocalizationLanguage(std::string language);  // also for the next start

  // The key itself when there is no text.
  static std::string Get(const std::string& key, const std::string& language = "");
  static std::string GetUIString(const std::string& key, const std::string& language = "") {
    return Get(key, language);
  }
  template <class... Arguments>
  static std::string Format(const std::string& key, const Arguments&... arguments) {
    return FormatWith(key, {arguments...});
  }
  static bool HasKeyByStrIndex(const std::string& key, const std::string& language = "");
  static bool HasKey(const std::string& key, int32_t language = 0);  // by the number of the language
  static std::vector<std::string> GetAllLocaleKeys(const std::string& language = "");
  static void SetShowLCKey(bool show);  // keys in place of texts

  // A key that begins with "LC_", or a descriptor. What is neither comes back as it is.
  static std::string Parse(const std::string& source, const std::string& language = "");
  static std::string GetText(const std::string& key) { return Parse(key); }

  // The texts of a language, for whoever brings them; and the name of the file that would hold them.
  static Table& Load(const std::string& language = "");
  static std::string GetLanguageFileName(const std::string& language);
  static void Realse();  // drops all texts

  // A value that texts may name. The provider gives it, and "true" behind it when it never changes.
  static void RegisterFunction(const std::string& globaData, LuaFuncInvoke function);

  class LocalizationParse {
   public:
    // Makes descriptors into texts of that language.
    static std::function<std::string(const std::string&)> InitParseLanguage(std::string language);
    static std::string Parse(const std::string& descriptor);
    static void RegisterFunction(const std::string& globaldata, LuaFuncInvoke function);
    static std::string GetGlobalValue(const std::string& name);  // the name itself when nobody gives one
  };

 private:
  static std::string FormatWith(const std::string& key,
                                std::initializer_list<Engine::FormatArgument> arguments);
};

}  // namespace QVW::Localization
