/*
 * Serves texts by key and language, and turns JSON descriptors into finished texts. Parse sends
 * sources that begin with LC_ straight to Get; others go to TextFrom, which picks a formatter by
 * "typ". The formatter for "lc" looks up a text and calls TextFrom again for each argument. One
 * global State holds the tables, languages and providers; Init reads the saved language into it,
 * so it belongs before lookups that rely on that language.
 */
#include "config/LocalizationMgr.h"

#include <cmath>

#include "Code/Framework/core/GamePrefs.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace QVW::Localization {

using Engine::Json;
using ::Frame::Utils::GamePrefs;
using std::string;

namespace {

struct State {
  string assetPath = LocalizationMgr::LL_DEFAULT_ASSERT_PATH;
  string currentLanguage = LocalizationMgr::LL_DEFAULT;
  string parseLanguage;  // of the descriptor that is being read
  // An index into Languages. It is kept apart from currentLanguage, and setting one does not
  // change the other.
  int32_t languageId = 0;
  bool showKeys = false;
  std::unordered_map<string, LocalizationMgr::Table> tables;  // by language
  std::unordered_map<string, LocalizationMgr::LuaFuncInvoke> providers;
  std::unordered_map<string, string> constants;  // what providers gave for good
};
constinit Engine::Global<State> state;

// Numbers as each language writes them

template <class T>
string Fixed(T number, int32_t decimals) {
  // Checked before the cast below, where a negative count would become a huge size.
  if (decimals < 0 || decimals > 99) throw std::runtime_error("no number has so many decimals");
  // Two decimals make the pattern "0.00", so zeros at the end are kept.
  return Engine::FormatNumber(number,
                              decimals == 0 ? "0" : "0." + string(static_cast<size_t>(decimals), '0'));
}

string Group(string digits, size_t size, std::string_view separator) {
  size_t first = digits.starts_with('-') ? 1 : 0;
  // Works from the right, so an insertion does not move the places still to come: "1234567" in
  // threes becomes "1234,567", then "1,234,567". Starting after a minus keeps "-123" from becoming
  // "-,123".
  for (size_t at = digits.size(); at > first + size;) digits.insert(at -= size, separator);
  return digits;
}
string GroupInteger(const string& language, string digits) {
  if (language == "en") return Group(std::move(digits), 3, ",");
  if (language == "cn") return Group(std::move(digits), 4, " ");
  return digits;
}

// Only the part before the point is grouped: 1234.5 with two decimals is "1,234.50" in "en". A
// precision of 0 leaves no point and throws.
string FormatFloat(const string& language, float number, int32_t precision) {
  string text = Fixed(number, precision);
  size_t point = text.find('.');
  if (point == string::npos) throw std::runtime_error("a fraction needs decimals");
  return GroupInteger(language, text.substr(0, point)) + text.substr(point);
}

// The number is a fraction of one: 0.25 with one decimal gives "25.0%", or "25.0" in languages
// other than "en" and "cn".
string FormatPercent(const string& language, float number, int32_t precision) {
  return Fixed(number * 100, precision) + (language == "en" || language == "cn" ? "%" : "");
}

// Large numbers are told in thousands, millions and so on, from so many digits on.
struct Unit {
  int32_t digits;
  const char* name;
};
struct LanguageUnits {
  const char* language;
  std::vector<Unit> units;
};

// Units have to stand in ascending order, because FormatWithUnit stops at the first one that is
// too large.
const std::vector<Unit>& UnitsOf(const string& language) {
  static const std::vector<LanguageUnits> all{
      {"en", {{4, "K"}, {7, "M"}, {10, "B"}, {13, "T"}}},
      {"de", {{4, "Tsd."}, {7, "Mio."}, {10, "Md."}, {13, "Bio."}}},
      {"ru", {{4, "тыс"}, {7, "млн"}, {10, "млрд"}, {13, "трлн"}}},
      {"fr", {{4, "K"}, {7, "M"}, {10, "Md"}, {13, "B"}}},
      {"sp", {{4, "K"}, {7, "M"}, {10, "Md"}, {13, "B"}}},
      {"cn", {{5, "万"}, {9, "亿"}, {13, "兆"}}},
      {"jp", {{5, "万"}, {9, "億"}, {13, "兆"}}},
      {"kr", {{5, "만"}, {9, "억"}, {13, "조"}}},
  };
  for (const LanguageUnits& each : all)
    if (language == each.language) return each.units;
  throw std::runtime_error("this language has no units");
}

// Takes the largest unit that the number reaches: in "en", 1500000 passes K and M but not B, so it
// is divided by 1000000 and gives "1.5 M" with one decimal.
string FormatWithUnit(const string& language, int64_t number, int32_t precision) {
  double divisor = 1;
  const char* name = nullptr;
  for (const Unit& unit : UnitsOf(language)) {
    double smallest = std::pow(10, unit.digits - 1);
    // Negative numbers stop at the first unit and are written in full. Both sides are compared as
    // floats, so 999999999 rounds to 1000000000 and already counts as B in "en".
    if (static_cast<float>(number) < static_cast<float>(smallest)) break;
    divisor = smallest;
    name = unit.name;
  }
  string text = Fixed(static_cast<double>(number) / divisor, precision);
  return name ? text + " " + name : text;
}

// Descriptors

const Json& Member(const Json& descriptor, std::string_view name) {
  // Throwing here and in the readers below lets formatters assume complete descriptors; Parse
  // catches it.
  if (!descriptor.Has(name)) throw std::runtime_error("\"" + string(name) + "\" is missing");
  return descriptor[name];
}
string TextOf(const Json& descriptor, std::string_view name) {
  const Json& member = Member(descriptor, name);
  if (member.GetKind() != Json::Kind::Text) throw std::runtime_error("\"" + string(name) + "\" is no text");
  return member.AsText();
}
double NumberOf(const Json& descriptor) {
  std::optional<double> number = Engine::ParseDouble(Member(descriptor, "val").AsText());
  if (!number) throw std::runtime_error("\"val\" is no number");
  return *number;
}
int64_t IntegerOf(const Json& descriptor) {
  // Called for its checks alone: it throws if "val" is missing or no number, before the integer is
  // read.
  NumberOf(descriptor);
  return descriptor["val"].AsInt64();
}
int32_t PrecisionOf(const Json& descriptor) { return Member(descriptor, "precision").AsInt(); }

// Declared ahead because Lookup and TextFrom call each other.
string TextFrom(const Json& descriptor);

string Lookup(const Json& descriptor) {
  // The text follows parseLanguage, while the number formatters follow currentLanguage, so the two
  // can differ within one result.
  string text = LocalizationMgr::Get(TextOf(descriptor, "txt"), state->parseLanguage);
  // Without "args" the text skips Format, and any braces in it stay as they are.
  if (!descriptor.Has("args")) return text;
  std::vector<Engine::FormatArgument> arguments;
  for (const Json& argument : descriptor["args"].Items()) {
    // A single argument with an empty "typ" empties the whole text, not just its own place.
    if (TextOf(argument, "typ").empty()) return "";
    arguments.emplace_back(TextFrom(argument));
  }
  return Engine::Format(text, arguments);
}
string PlainText(const Json& descriptor) {
  const Json& text = Member(descriptor, "txt");
  // A "txt" of another kind gives an empty text, whereas a missing one throws.
  return text.GetKind() == Json::Kind::Text ? text.AsText() : "";
}
string Integer(const Json& descriptor) {
  return GroupInteger(state->currentLanguage, Engine::ToText(IntegerOf(descriptor)));
}
string Fraction(const Json& descriptor) {
  return FormatFloat(state->currentLanguage, static_cast<float>(NumberOf(descriptor)),
                     PrecisionOf(descriptor));
}
string Percent(const Json& descriptor) {
  return FormatPercent(state->currentLanguage, static_cast<float>(NumberOf(descriptor)),
                       PrecisionOf(descriptor));
}
string IntegerWithUnit(const Json& descriptor) {
  return FormatWithUnit(state->currentLanguage, IntegerOf(descriptor), PrecisionOf(descriptor));
}
string UngroupedInteger(const Json& descriptor) { return Member(descriptor, "val").AsText(); }
// The value counts ten-thousandths. Only its whole part is shown.
string UngroupedFraction(const Json& descriptor) {
  // The integer division drops the rest before formatting: 25999 becomes 2, shown as "2.00" with
  // two decimals.
  return Fixed(IntegerOf(descriptor) / 10000, PrecisionOf(descriptor));
}

string TextFrom(const Json& descriptor) {
  static const std::unordered_map<string, string (*)(const Json&)> formatters{
      {"lc", Lookup},
      {"plain", PlainText},
      {"int", Integer},
      {"var", PlainText},
      {"float", Fraction},
      {"percent", Percent},
      {"int_unit", IntegerWithUnit},
      {"int_no_comma", UngroupedInteger},
      {"float_no_comma", UngroupedFraction},
  };
  string type = TextOf(descriptor, "typ");
  // An empty "typ" means no text. An unknown one makes at() throw, which Parse catches.
  return type.empty() ? "" : formatters.at(type)(descriptor);
}

}  // namespace

// The function returned is plain Parse and carries no language of its own; it reads the shared
// parseLanguage, so use it before another call sets a different one.
std::function<string(const string&)> LocalizationMgr::LocalizationParse::InitParseLanguage(string language) {
  state->parseLanguage = std::move(language);
  return Parse;
}

string LocalizationMgr::LocalizationParse::Parse(const string& descriptor) {
  // Malformed JSON, a missing member, an unknown "typ" or a language without units all end in the
  // same way: the source comes back unchanged and nothing is logged.
  try {
    return TextFrom(Json::Parse(descriptor));
  } catch (const std::exception&) {
    return descriptor;  // it is a text already
  }
}

void LocalizationMgr::LocalizationParse::RegisterFunction(const string& globaldata, LuaFuncInvoke function) {
  // emplace keeps the provider that is already there, so a second registration throws without
  // replacing it.
  if (!state->providers.emplace(globaldata, std::move(function)).second)
    throw std::logic_error("The value \"" + globaldata + "\" has a provider already");
}

string LocalizationMgr::LocalizationParse::GetGlobalValue(const string& name) {
  if (auto known = state->constants.find(name); known != state->constants.end()) return known->second;
  auto provider = state->providers.find(name);
  if (provider == state->providers.end()) {
    Engine::LogError("[LocalizationParse] GetGlobalValue : not find lua function");
    return name;
  }
  std::vector<string> answer = provider->second();
  string value = answer.empty() ? "" : answer[0];
  // An answer of {"7", "true"} is remembered and its provider not asked again; {"7"} alone is
  // asked for at each call.
  if (answer.size() == 2 && answer[1] == "true") state->constants[name] = value;
  return value.empty() ? name : value;
}

// Texts

void LocalizationMgr::Init(string assetPath) {
  state->assetPath = assetPath.empty() ? LL_DEFAULT_ASSERT_PATH : std::move(assetPath);
  Engine::Log("LocalizationMgr Init");
  // The preferences come before Load(), which without a language takes currentLanguage.
  state->showKeys = GamePrefs::GetInt("ShowLCKey") != 0;
  state->currentLanguage = GamePrefs::GetString(LL_PREFS_KEY, LL_DEFAULT);
  Load();
  Engine::Log("LocalizationMgr Over");
}

namespace {

string LanguageAt(int32_t id) {
  bool exists = id >= 0 && id < static_cast<int32_t>(std::size(LocalizationMgr::Languages));
  return exists ? LocalizationMgr::Languages[id] : "";
}

}  // namespace

string LocalizationMgr::Language() {
  string language = LanguageAt(state->languageId);
  // This shift suits the letters a to z only: "en" becomes "EN".
  for (char& letter : language) letter = static_cast<char>(letter - 'a' + 'A');
  return language;
}
int32_t LocalizationMgr::LanguageID() { return state->languageId; }
void LocalizationMgr::SetLanguageID(int32_t id) { state->languageId = id; }

const string& LocalizationMgr::CurrentLanguage() { return state->currentLanguage; }
void LocalizationMgr::SetLocalizationLanguage(string language) {
  // Saved first, because the string is moved from at the end.
  GamePrefs::SetString(LL_PREFS_KEY, language);
  GamePrefs::Save();
  state->currentLanguage = std::move(language);
}
void LocalizationMgr::SetShowLCKey(bool show) { state->showKeys = show; }

LocalizationMgr::Table& LocalizationMgr::Load(const string& language) {
  // The subscript adds an empty table for a language that has none, so there is one to return in
  // every case. The reference stays valid while other languages are added, until Realse clears
  // them.
  return state->tables[language.empty() ? state->currentLanguage : language];
}
string LocalizationMgr::GetLanguageFileName(const string& language) {
  return "Assets/" + state->assetPath + language + "." + LL_ASSETS_TYPE;
}
void LocalizationMgr::Realse() { state->tables.clear(); }

string LocalizationMgr::Get(const string& key, const string& language) {
  if (key.empty() || state->showKeys) return key;
  const Table& texts = Load(language);
  auto text = texts.find(key);
  // A missing or empty text gives back the key, so a gap shows on the screen as its key.
  return text == texts.end() || text->second.empty() ? key : text->second;
}

string LocalizationMgr::FormatWith(const string& key,
                                   std::initializer_list<Engine::FormatArgument> arguments) {
  if (key.empty()) return key;
  try {
    // Arguments that do not fit the text are logged, and the caller gets the bare key.
    return Engine::Format(Get(key), arguments);
  } catch (const std::exception& error) {
    Engine::LogError(Engine::Format("Failed format. key:{0}, args.Length = {1}. {2}",
                                    {key, arguments.size(), error.what()}));
    return key;
  }
}

bool LocalizationMgr::HasKeyByStrIndex(const string& key, const string& language) {
  // Unlike Get, this ignores showKeys and also counts keys whose text is empty.
  return Load(language).contains(key);
}
bool LocalizationMgr::HasKey(const string& key, int32_t language) {
  // Only positive numbers within Languages count. For others the language of languageId is taken,
  // and if that is out of range too, Load falls back to currentLanguage.
  string named = language > 0 ? LanguageAt(language) : "";
  return HasKeyByStrIndex(key, named.empty() ? LanguageAt(state->languageId) : named);
}
std::vector<string> LocalizationMgr::GetAllLocaleKeys(const string& language) {
  std::vector<string> keys;
  for (const auto& [key, text] : Load(language)) keys.push_back(key);
  return keys;
}

string LocalizationMgr::Parse(const string& source, const string& language) {
  if (source.starts_with("LC_")) return Get(source, language);
  return LocalizationParse::InitParseLanguage(language)(source);
}

void LocalizationMgr::RegisterFunction(const string& globaData, LuaFuncInvoke function) {
  // Refused here because an empty function would otherwise throw only later, when GetGlobalValue
  // calls it.
  if (!function || globaData.empty())
    return Engine::LogError("[LocalizationMgr] RegisterFunction error： globaData or function is error");
  LocalizationParse::RegisterFunction(globaData, std::move(function));
}

}  // namespace QVW::Localization
