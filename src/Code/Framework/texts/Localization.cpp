/*
 * Settles the reader's language, loads its table of texts from a binary asset and looks up keys in
 * it. Init takes the language from the preferences or the device and loads its table at once;
 * other tables are loaded when first asked for, and all are kept in the shared state. Lookups go
 * through LoadLanguageConfig, where an empty language means the current one. When a file is absent
 * or can't be read, LanguagesFor names the next language to try.
 */
#include "Code/Framework/texts/Localization.h"

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Languages.h"
#include "Code/Framework/utilities/ByteArray.h"
#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"

namespace Frame::Localization {

namespace {

struct State {
  std::string language;
  // Keyed by the language asked for, not by the file that served it. An unordered_map keeps its
  // elements in place when it grows, so the references that LoadLanguageConfig hands out stay
  // valid.
  std::unordered_map<std::string, LocalizationManager::Table> tables;
};
constinit Engine::Global<State> state;

constexpr std::pair<std::string_view, std::string_view> shortNames[] = {
    {"Afrikaans", "af"},  {"Arabic", "ar"},
    {"Bulgarian", "bg"},  {"Basque", "es"},
    {"Catalan", "ca"},    {"Czech", "cs"},
    {"Danish", "da"},     {"German", "de"},
    {"Greek", "el"},      {"English", "en"},
    {"Spanish", "es"},    {"Estonian", "et"},
    {"Finnish", "fi"},    {"French", "fr"},
    {"Hebrew", "he"},     {"Hungarian", "hu"},
    {"Indonesian", "id"}, {"Italian", "it"},
    {"Japanese", "ja"},   {"Korean", "ko"},
    {"Lithuanian", "lt"}, {"Latvian", "lv"},
    {"Norwegian", "nb"},  {"Dutch", "nl"},
    {"Polish", "pl"},     {"Portuguese", "pt"},
    {"Romanian", "ro"},   {"Russian", "ru"},
    {"Slovak", "sk"},     {"Slovenian", "sl"},
    {"Swedish", "sv"},    {"Thai", "th"},
    {"Turkish", "tr"},    {"Ukrainian", "uk"},
    {"Vietnamese", "vi"}, {"ChineseSimplified", "zh-CN"},
    {"Chinese", "zh-CN"}, {"ChineseTraditional", "zh-Hant"}};

LocalizationManager::Table ReadDict(ByteArray& reader) {
  int32_t count = reader.ReadInt();
  // Every entry takes eight bytes at least.
  size_t room = (reader.Bytes().size() - static_cast<size_t>(reader.Position())) / 8;
  // Tested before the table makes room, so that a damaged count can't claim huge amounts of
  // memory: with 80 bytes left, 10 entries pass and 11 don't. The sign comes first, since the cast
  // would turn -1 into a huge number.
  if (count < 0 || static_cast<size_t>(count) > room)
    throw std::runtime_error("A table of texts cannot have " + Engine::ToText(count) + " entries here");
  LocalizationManager::Table table(static_cast<size_t>(count));
  for (int32_t i = 0; i < count; i++) {
    // The key stands before its text in the file, so it is read in a statement of its own.
    std::string key = reader.ReadUTF();
    if (!table.emplace(key, reader.ReadUTF()).second)
      throw std::runtime_error("A table of texts has \"" + key + "\" twice");
  }
  return table;
}

LocalizationManager::Table ReadTexts(const std::string& language) {
  for (const std::string& file : LanguagesFor(language)) {
    std::string path = "Res/Texts/" + file;
    if (!Engine::Resources::Exists(path)) continue;
    auto* texts = Engine::Resources::Load<Engine::TextAsset>(path);
    if (!texts) continue;
    // A damaged file is logged and the next language gets its turn, so a bad table doesn't break
    // the lookup that asked for it.
    try {
      return LocalizationManager::DeserializeLocale(texts->bytes);
    } catch (const std::exception& exception) {
      Debug::LogError("The texts \"{0}\" cannot be read: {1}", path, exception.what());
    }
  }
  // LoadLanguageConfig stores this empty table too, which spares later lookups from trying the
  // files again.
  return {};
}

}  // namespace

std::string_view LocalizationConst::ShortName(std::string_view language) {
  for (auto [name, shortName] : shortNames)
    if (name == language) return shortName;
  return {};
}

const std::vector<std::vector<std::string>>& LocalizationConst::languageDataArry() {
  // The Russian name begins with a Latin letter.
  static const std::vector<std::vector<std::string>> names{
      {"English", "Deutsche", "français", "Português", "Pусский"},
      {"简体中文", "繁體中文", "한국어", "日本語", "ภาษาไทย"},
      {"Tiếng Việt", "Melayu", "Türk dili", "indonesia", "Tagalog"}};
  return names;
}

std::vector<std::string> LanguagesFor(const std::string& reader) {
  using Const = LocalizationConst;
  std::vector<std::string> languages{reader, Const::LANGUAGE_ENGLISH};
  if (reader.ends_with("Traditional"))
    languages = {reader, Const::LANGUAGE_TRADITIONAL, Const::LANGUAGE_CHINESE};
  // Joins only equal neighbours, which is where a repeat stands: a reader of LANGUAGE_ENGLISH
  // starts with the same name twice, and its file should be tried once.
  languages.erase(std::unique(languages.begin(), languages.end()), languages.end());
  return languages;
}

void LocalizationManager::Init() {
  std::string language = Utils::GamePrefs::GetString(LocalizationConst::LOCALIZATION_LANGUAGE);
  if (language.empty()) language = Engine::TheDevice().language;
  // Comes before the next test, so that the default language passes through that one as well.
  if (language == LocalizationConst::LANGUAGE_UNKONWN) language = LocalizationConst::DEFAULT_LANGUAGE;
  if (language == LocalizationConst::DEFAULT_CHINESE_SIMPLIFIED)
    language = LocalizationConst::LANGUAGE_CHINESE;
  SetCurrentLanguage(std::move(language));
  LoadLanguageConfig();
}

const std::string& LocalizationManager::CurrentLanguage() { return state->language; }
void LocalizationManager::SetCurrentLanguage(std::string language) { state->language = std::move(language); }

// Changes only the saved choice. The current language and its table stay until Init reads the
// preference again.
void LocalizationManager::SetLanguageByPrefs(std::string_view shownLanguage) {
  Utils::GamePrefs::SetString(LocalizationConst::LOCALIZATION_LANGUAGE, SymmetryLanguage(shownLanguage));
}

// Knows just three of the names in languageDataArry; others, such as "한국어", give the default
// language.
const char* LocalizationManager::SymmetryLanguage(std::string_view shownLanguage) {
  if (shownLanguage == "English") return LocalizationConst::LANGUAGE_ENGLISH;
  if (shownLanguage == "简体中文") return LocalizationConst::LANGUAGE_CHINESE;
  if (shownLanguage == "繁體中文") return LocalizationConst::LANGUAGE_TRADITIONAL;
  return LocalizationConst::DEFAULT_LANGUAGE;
}

const LocalizationManager::Table& LocalizationManager::LoadLanguageConfig(std::string_view language) {
  std::string name(language.empty() ? state->language : language);
  static const Table none;
  // Before a language has been set there is nothing to load, and no table is stored under an empty
  // name.
  if (name.empty()) return none;
  auto found = state->tables.find(name);
  if (found == state->tables.end()) found = state->tables.emplace(name, ReadTexts(name)).first;
  return found->second;
}

std::string LocalizationManager::GetContentOf(std::string_view language, std::string_view key) {
  const Table& table = LoadLanguageConfig(language);
  auto found = table.find(std::string(key));
  // A missing key comes back as its own text, so only HasContent tells whether there is an entry.
  return found == table.end() ? std::string(key) : found->second;
}

bool LocalizationManager::HasContent(std::string_view key, std::string_view language) {
  return !key.empty() && LoadLanguageConfig(language).contains(std::string(key));
}

bool LocalizationManager::IsKeyPattern(std::string_view text) {
  // The length test keeps a single "@" from counting as both ends. "@@" passes, with an empty key.
  return text.size() >= 2 && text.front() == '@' && text.back() == '@' && text.find('\n') == text.npos;
}

std::string LocalizationManager::GetProcessedText(std::string_view text, bool withoutCheck) {
  if (!withoutCheck && !IsKeyPattern(text)) return std::string(text);
  // Cuts off the first and last characters whatever they are: "@ok@" looks up "ok". Shorter texts
  // are caught first, because size() - 2 would wrap around.
  return text.size() < 2 ? "" : GetContent(text.substr(1, text.size() - 2));
}

LocalizationManager::Table LocalizationManager::DeserializeLocale(std::span<const uint8_t> file) {
  ByteArray reader(file);
  int32_t tables = reader.ReadInt();
  // Read although it isn't used, as this moves the reader on to the first table.
  reader.ReadUTF();  // a heading for people
  Table last;
  // Only the last table counts, but those before it must be read to find where it begins. Without
  // any table the result is empty.
  for (int32_t i = 0; i < tables; i++) last = ReadDict(reader);
  return last;
}

}  // namespace Frame::Localization
