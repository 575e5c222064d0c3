// Turns content/ into the folder that the client reads:
//
//   content_compiler SOURCE OUTPUT
//
// Files are served under their own path, without their ending, unless a rule says otherwise.
#include <atomic>
#include <filesystem>
#include <iostream>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/base/Text.h"
#include "tools/content/Plan.h"

using namespace Engine;
using namespace Content;

namespace {

namespace fs = std::filesystem;

// Files beside the client's own content, which are read by their names: settings, bundles.
bool PlanStreaming(Plan& plan, const Source& source) {
  if (!source.name.starts_with("streaming/")) return false;
  plan.Copy(source, "");
  plan.products.back().paths.clear();
  return true;
}

bool PlanAsItIs(Plan& plan, const Source& source) {
  static const std::map<std::string, std::string> kinds{{"png", "image"}, {"jpg", "image"},
                                                        {"wav", "audio"}, {"ogg", "audio"},
                                                        {"obj", "mesh"},  {"asset", "data"}};
  auto kind = kinds.find(source.Ending());
  plan.Copy(source, kind == kinds.end() ? "text" : kind->second);
  return true;
}

// The first one that knows a source has it.
constexpr Rule rules[] = {PlanStreaming, PlanArt, PlanSound, PlanTexts, PlanObjects, PlanAsItIs};

// Grows by what it is given; equal only for equal sources.
class Fingerprint {
 public:
  Fingerprint& Add(std::span<const uint8_t> bytes) {
    for (uint8_t byte : bytes) value = (value ^ byte) * 0x100000001b3u;
    value = (value ^ bytes.size()) * 0x100000001b3u;
    return *this;
  }
  Fingerprint& Add(std::string_view text) { return Add(AsBytes(text)); }
  std::string Text() const { return ToText(value); }

 private:
  uint64_t value = 0xcbf29ce484222325u;
};

std::map<std::string, Source> ReadSources(const fs::path& folder) {
  std::map<std::string, Source> sources;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
    std::string name = entry.path().lexically_relative(folder);
    if (!entry.is_regular_file() || name.ends_with(".md") || name.find("/.") != name.npos || name[0] == '.')
      continue;
    sources[name] = {name, ReadFile(entry.path()).value()};
  }
  return sources;
}

class Build {
 public:
  Build(Plan& plan, std::string output) : plan(plan), output(std::move(output)) {}

  // Says how many mistakes there were.
  int Run() {
    ReadState();
    Fingerprint tool;
    tool.Add(ReadFile("/proc/self/exe").value_or(Bytes()));
    for (const Product& product : plan.products) {
      Fingerprint fingerprint = tool;
      for (const Source* source : product.sources) fingerprint.Add(source->name).Add(source->bytes);
      wanted[product.file] = fingerprint.Text();
    }
    std::vector<std::thread> threads(std::max(1u, std::thread::hardware_concurrency()));
    for (std::thread& thread : threads) thread = std::thread([this] { MakeProducts(); });
    for (std::thread& thread : threads) thread.join();
    RemoveOldFiles();
    WriteCatalogue();
    WriteState();
    if (made + mistakes > 0)
      std::cout << "Content: " << made << " of " << plan.products.size() << " files made anew" << std::endl;
    return mistakes;
  }

 private:
  std::string StateFile() const { return output + "/.state"; }

  void ReadState() {
    std::optional<Bytes> file = ReadFile(StateFile());
    for (const std::string& line : Split(file ? AsText(*file) : "", "\n", true)) {
      size_t space = line.find(' ');
      if (space != line.npos) state[line.substr(space + 1)] = line.substr(0, space);
    }
  }

  void MakeProducts() {
    for (size_t i; (i = next++) < plan.products.size();) {
      const Product& product = plan.products[i];
      const std::string file = output + "/" + product.file;
      auto before = state.find(product.file);
      if (before != state.end() && before->second == wanted[product.file] && fs::exists(file)) continue;
      try {
        if (!ReplaceFile(file, product.make(product)))
          throw std::runtime_error(file + ": it cannot be written");
        made++;
      } catch (const std::exception& exception) {
        std::lock_guard guard(lock);
        std::cerr << exception.what() << std::endl;
        mistakes++;
        failed.push_back(product.file);
      }
    }
  }

  void RemoveOldFiles() {
    for (const auto& [file, fingerprint] : state)
      if (!wanted.contains(file)) fs::remove(output + "/" + file);
  }

  void WriteCatalogue() {
    std::string catalogue, builtIn;
    for (const Product& product : plan.products) {
      for (const std::string& path : product.paths) {
        catalogue += product.kind + "\t" + path + "\t" + product.file + "\n";
        builtIn += path + "\n";
      }
    }
    ReplaceFile(output + "/catalogue.txt", catalogue);
    ReplaceFile(output + "/streaming/Resconfig.txt", builtIn);
  }

  // What failed is made again next time.
  void WriteState() {
    for (const std::string& file : failed) wanted.erase(file);
    std::string text;
    for (const auto& [file, fingerprint] : wanted) text += fingerprint + " " + file + "\n";
    ReplaceFile(StateFile(), text);
  }

  Plan& plan;
  const std::string output;
  std::map<std::string, std::string> state, wanted;  // fingerprints by file
  std::atomic<size_t> next = 0;
  std::atomic<int> made = 0, mistakes = 0;
  std::mutex lock;
  std::vector<std::string> failed;
};

int Compile(const std::string& source, const std::string& output) {
  Plan plan;
  plan.sources = ReadSources(source);
  int mistakes = 0;
  for (const auto& [name, file] : plan.sources) {
    try {
      bool known =
          std::any_of(std::begin(rules), std::end(rules), [&](Rule rule) { return rule(plan, file); });
      if (!known) plan.Copy(file, "text");
    } catch (const std::exception& exception) {
      std::cerr << exception.what() << std::endl;
      mistakes++;
    }
  }
  mistakes += Build(plan, output).Run();
  return mistakes == 0 ? 0 : 1;
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "content_compiler SOURCE OUTPUT" << std::endl;
    return 2;
  }
  try {
    return Compile(arguments[1], arguments[2]);
  } catch (const std::exception& exception) {
    std::cerr << exception.what() << std::endl;
    return 1;
  }
}
