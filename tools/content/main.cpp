// Turns content/ into the folder that the client reads:
//
//   content_compiler SOURCE OUTPUT
#include <filesystem>
#include <iostream>

#include "tools/content/Plan.h"

using namespace Content;

namespace {

// Files that are read by their names, beside the resources.
bool PlanStreaming(Plan& plan, const Source& source) {
  if (!source.name.starts_with("streaming/")) return false;
  plan.Copy(source, "");
  plan.products.back().paths.clear();
  return true;
}

bool PlanAsItIs(Plan& plan, const Source& source) {
  if (source.name == "bundles.txt") return true;  // the build's own
  static const std::map<std::string, std::string> kinds{
      {"png", "image"},  {"jpg", "image"},     {"wav", "audio"}, {"ogg", "audio"}, {"obj", "mesh"},
      {"asset", "data"}, {"shader", "shader"}, {"ttf", "font"},  {"otf", "font"}};
  auto kind = kinds.find(source.Ending());
  plan.Copy(source, kind == kinds.end() ? "text" : kind->second);
  return true;
}

// The first one that knows a source plans it.
constexpr Rule rules[] = {PlanStreaming, PlanArt,   PlanSound,   PlanModel,
                          PlanTexts,     PlanTable, PlanObjects, PlanAsItIs};

std::map<std::string, Source> ReadSources(const std::filesystem::path& folder) {
  std::map<std::string, Source> sources;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    std::string name = entry.path().lexically_relative(folder);
    bool isHidden = entry.path().filename().string().starts_with('.');
    if (!entry.is_regular_file() || isHidden || name.ends_with(".md")) continue;
    sources[name] = {name, Engine::ReadFile(entry.path()).value()};
  }
  return sources;
}

int Compile(const std::string& source, const std::string& output) {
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
  for (auto step : {PlanAtlases, PlanTerrain, RequireAllTables}) {
    try {
      step(plan);
    } catch (const std::exception& exception) {
      std::cerr << exception.what() << std::endl;
      mistakes++;
    }
  }
  mistakes += Build(plan, output);
  if (mistakes == 0) mistakes += Check(output);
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
