// Turns content/ into the folder that the client reads:
//
//   content_compiler SOURCE OUTPUT
#include <filesystem>
#include <iostream>
#include <set>

#include "engine/base/Text.h"
#include "tools/content/Art.h"
#include "tools/content/Model.h"

using namespace Content;

namespace {

// Files that are read by their names, beside the resources. Other programs show the pictures.
bool PlanStreaming(Plan& plan, const Source& source) {
  if (!source.name.starts_with("streaming/")) return false;
  if (source.Ending() == "svg") {
    const Shown shown = ShowPicture(plan, source);
    auto make = [paint = shown.paint](const Product&) { return paint().EncodePng(); };
    plan.products.push_back({source.Stem() + ".png", shown.sources, make, "", {}});
    return true;
  }
  plan.Copy(source, "");
  plan.products.back().paths.clear();
  return true;
}

bool PlanAsItIs(Plan& plan, const Source& source) {
  if (source.name == "bundles.txt") return true;  // the build's own
  static const std::map<std::string, std::string> kinds{
      {"png", "image"},  {"jpg", "image"},     {"wav", "audio"}, {"ogg", "audio"}, {"obj", "mesh"},
      {"asset", "data"}, {"shader", "shader"}, {"ttf", "font"},  {"otf", "font"}};
  constexpr size_t terrainSize = 2 * 1500 * 1500;  // two bytes a land
  if (source.Stem() == "Res/WorldMap/Terrain" && source.bytes.size() != terrainSize)
    throw Mistake(source, 1,
                  "the ground has " + Engine::ToText(uint64_t{source.bytes.size()}) + " bytes, not " +
                      Engine::ToText(uint64_t{terrainSize}));
  auto kind = kinds.find(source.Ending());
  plan.Copy(source, kind == kinds.end() ? "text" : kind->second);
  return true;
}

// The first one that knows a source plans it.
constexpr Rule rules[] = {PlanStreaming, PlanFilm,  PlanArt,     PlanSound,  PlanModel,
                          PlanTexts,     PlanTable, PlanObjects, PlanIsland, PlanAsItIs};

// The cells of a column, each once.
std::vector<std::string> ReadColumn(const Source& table, const std::string& column) {
  std::vector<std::string> cells;
  std::optional<size_t> place;
  for (const std::string& line : Engine::Split(Engine::AsText(table.bytes), "\n", true)) {
    if (line.starts_with('#')) continue;
    std::vector<std::string> row = Engine::Split(line, "\t");
    if (!place) {
      place = static_cast<size_t>(std::find(row.begin(), row.end(), column) - row.begin());
    } else if (*place < row.size() && !row[*place].empty() &&
               std::find(cells.begin(), cells.end(), row[*place]) == cells.end()) {
      cells.push_back(row[*place]);
    }
  }
  return cells;
}

// A file whose name holds "{TABLE.column}" stands for as many files as the column has different cells; several
// columns have commas between them. The same word within the file is replaced too.
void MultiplyPatterns(std::map<std::string, Source>& sources) {
  std::vector<Source> made;
  for (const auto& [name, source] : sources) {
    size_t start = name.find('{'), dot = name.find('.', start), end = name.find('}', start);
    if (start == name.npos || dot == name.npos || end == name.npos || dot > end) continue;
    std::string word = name.substr(start, end + 1 - start);
    std::set<std::string> cells;
    for (const std::string& column : Engine::Split(name.substr(start + 1, end - start - 1), ",")) {
      dot = column.find('.');
      auto table = sources.find("tables/" + column.substr(0, dot) + ".tsv");
      std::vector<std::string> found;
      if (table != sources.end() && dot != column.npos)
        found = ReadColumn(table->second, column.substr(dot + 1));
      if (found.empty()) throw Mistake(source, 1, "there is no column " + column);
      cells.insert(found.begin(), found.end());
    }
    for (const std::string& cell : cells) {
      std::string text = Engine::Replace(std::string(Engine::AsText(source.bytes)), word, cell);
      made.push_back({Engine::Replace(name, word, cell), {text.begin(), text.end()}});
    }
  }
  std::erase_if(sources, [](const auto& entry) { return entry.first.find('{') != std::string::npos; });
  for (Source& source : made) {
    std::string name = source.name;
    // A file of its own stands in for the pattern.
    sources.emplace(std::move(name), std::move(source));
  }
}

std::map<std::string, Source> ReadSources(const std::filesystem::path& folder) {
  std::map<std::string, Source> sources;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    std::string name = entry.path().lexically_relative(folder);
    bool isHidden = entry.path().filename().string().starts_with('.');
    if (!entry.is_regular_file() || isHidden || name.ends_with(".md")) continue;
    sources[name] = {name, Engine::ReadFile(entry.path()).value()};
  }
  MultiplyPatterns(sources);
  InsertParts(sources);
  DrawFlags(sources);
  return sources;
}

// What tells at a glance whether anything has changed: the names, sizes and times of all sources, and the
// compiler's own.
std::string Glance(const std::filesystem::path& folder) {
  std::string glance;
  auto add = [&](const std::filesystem::path& file) {
    glance += file.string() + " " + std::to_string(std::filesystem::file_size(file)) + " " +
              std::to_string(std::filesystem::last_write_time(file).time_since_epoch().count()) + "\n";
  };
  add(std::filesystem::read_symlink("/proc/self/exe"));
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.is_regular_file()) add(entry.path());
  return glance;
}

int Compile(const std::string& source, const std::string& output) {
  const std::string glance = Glance(source), glanceFile = output + "/.glance";
  std::optional<Engine::Bytes> before = Engine::ReadFile(glanceFile);
  if (before && Engine::AsText(*before) == glance) return 0;
  Plan plan;
  plan.sources = ReadSources(source);
  int mistakes = 0;
  for (const auto& [name, file] : plan.sources) {
    try {
      for (Rule rule : rules)
        if (rule(plan, file)) break;
    } catch (const std::exception& exception) {
      std::cerr << exception.what() << std::endl;
      mistakes++;
    }
  }
  for (auto step : {PlanAtlases, PlanPieces, PlanTerrain, RequireAllTables}) {
    try {
      step(plan);
    } catch (const std::exception& exception) {
      std::cerr << exception.what() << std::endl;
      mistakes++;
    }
  }
  mistakes += Build(plan, output);
  if (mistakes == 0) mistakes += Check(output);
  if (mistakes == 0) Engine::ReplaceFile(glanceFile, glance);
  return mistakes;
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "content_compiler SOURCE OUTPUT" << std::endl;
    return 2;
  }
  try {
    return Compile(arguments[1], arguments[2]) == 0 ? 0 : 1;
  } catch (const std::exception& exception) {
    std::cerr << exception.what() << std::endl;
    return 1;
  }
}
