// What the screens say: texts/LANGUAGE.txt has a line for each text, "key = text", with \n for a line break,
// \s for a blank at either end, and # for remarks. Each language becomes the table "Res/Texts/LANGUAGE",
// counts in four bytes, lowest first:
//
//   tables (1), header, entries, then key and text of each; every text with its length in bytes before it
#include <unordered_map>

#include "engine/base/Text.h"
#include "engine/base/WrittenText.h"
#include "tools/content/Plan.h"

namespace Content {

using namespace Engine;

namespace {

void Write(Bytes& table, size_t number) {
  for (int i = 0; i < 4; i++) table.push_back(static_cast<uint8_t>(number >> (8 * i)));
}
void Write(Bytes& table, std::string_view text) {
  Write(table, text.size());
  table.insert(table.end(), text.begin(), text.end());
}

std::string Unescape(std::string_view text) { return Replace(Replace(Trim(text), "\\n", "\n"), "\\s", " "); }

Bytes MakeTable(const Source& source) {
  std::vector<std::pair<std::string, std::string>> entries;
  std::unordered_map<std::string, int> lines;
  int line = 0;
  for (const std::string& text : Split(AsWrittenText(source.bytes), "\n")) {
    line++;
    std::string_view trimmed = Trim(text);
    if (trimmed.empty() || trimmed[0] == '#') continue;
    size_t equals = trimmed.find('=');
    std::string key = Unescape(trimmed.substr(0, equals));
    if (equals == trimmed.npos || key.empty()) throw Mistake(source, line, "this is not \"key = text\"");
    if (auto [first, isNew] = lines.emplace(key, line); !isNew)
      throw Mistake(source, line, "\"" + key + "\" stands in line " + ToText(first->second) + " too");
    std::string value = Unescape(trimmed.substr(equals + 1));
    if (ToValidUtf8(value) != value) throw Mistake(source, line, "these letters are not UTF-8");
    try {
      Format(value, {0, 0, 0, 0, 0, 0, 0, 0});
    } catch (const std::exception& exception) {
      throw Mistake(source, line, exception.what());
    }
    entries.emplace_back(std::move(key), std::move(value));
  }
  Bytes table;
  Write(table, 1);
  Write(table, source.Title());
  Write(table, entries.size());
  for (const auto& [key, value] : entries) {
    Write(table, key);
    Write(table, value);
  }
  return table;
}

}  // namespace

bool PlanTexts(Plan& plan, const Source& source) {
  if (!source.name.starts_with("texts/")) return false;
  std::string path = "Res/Texts/" + source.Title();
  auto make = [&source](const Product&) { return MakeTable(source); };
  plan.products.push_back({path + ".bytes", {&source}, make, "text", {path}});
  return true;
}

}  // namespace Content
