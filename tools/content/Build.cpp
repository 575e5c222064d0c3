/*
 * Makes the products of a plan into an output folder, remaking only those whose fingerprint
 * changed or whose file is gone, and then has the engine load the result to find errors. Builder
 * first works out a fingerprint for each product, makes the products on several threads, and
 * afterwards, on one thread, writes the catalogues, the bundles and the state file that the next
 * run compares with. Check shares only the output folder and the mark in it with Build: Build
 * removes the mark when something changed, and Check sets it again after a run without errors.
 */
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <mutex>
#include <set>

#include "Hands.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/ObjectReader.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "tools/content/Plan.h"

namespace Content {

using namespace Engine;

namespace {

// A file that stands in the output since it was checked last.
constexpr const char* checkedMark = "/.checked";

// Grows by what it is given; equal only for equal sources.
class Fingerprint {
 public:
  Fingerprint& Add(std::span<const uint8_t> bytes) {
    for (uint8_t byte : bytes) value = (value ^ byte) * 0x100000001b3u;
    // The length goes in after the bytes, so that "ab" then "c" does not give the same value as
    // "a" then "bc". The multiplication wraps at 64 bits, which is wanted here.
    value = (value ^ bytes.size()) * 0x100000001b3u;
    return *this;
  }
  Fingerprint& Add(std::string_view text) { return Add(AsBytes(text)); }
  std::string Text() const { return ToText(value); }

 private:
  uint64_t value = 0xcbf29ce484222325u;
};

// The ending by which the client asks for a kind, where it gives one.
std::string EndingOf(const std::string& kind) {
  static const std::map<std::string, std::string> endings{{"template", ".prefab"}, {"image", ".png"},
                                                          {"audio", ".ogg"},       {"material", ".mat"},
                                                          {"data", ".asset"},      {"text", ".bytes"}};
  // A kind without an entry gives an empty text, not an error.
  auto found = endings.find(kind);
  return found == endings.end() ? "" : found->second;
}

class Builder {
 public:
  Builder(const Plan& plan, std::string output) : plan(plan), output(std::move(output)) {}

  int Run() {
    // The maps state and wanted are filled before the threads start and are not changed while they
    // run; that is why Make may read both without the lock.
    ReadState();
    Fingerprint tool;
    // HANDS is part of each fingerprint, so a change of it makes all products anew, even if no
    // source changed.
    tool.Add(HANDS);
    for (const Product& product : plan.products) {
      Fingerprint fingerprint = tool;
      fingerprint.Add(product.form);
      // Names and bytes go in by turns and in the order of the plan; renaming a source or changing
      // the order counts as a change too.
      for (const Source* source : product.sources) fingerprint.Add(source->name).Add(source->bytes);
      wanted[product.file] = fingerprint.Text();
    }
    InParallel(plan.products.size(), [this](size_t index) { Make(plan.products[index]); });
    // Files that the last state lists and this plan no longer has are removed. Only listed files
    // are touched, so others in the folder stay.
    for (const auto& [file, fingerprint] : state)
      if (!wanted.contains(file)) std::filesystem::remove(output + "/" + file);
    // This needs the finished products, since the bundles are packed from the files in the output.
    WriteCatalogues();
    // Written last: if an exception ends the run earlier, the old state stays, and products made
    // meanwhile are made again because their old fingerprints don't match.
    WriteState();
    if (made > 0 || isNew) std::filesystem::remove(output + checkedMark);
    if (made > 0)
      std::cout << "Content: made " << made << " of " << plan.products.size() << " files" << std::endl;
    // The number of products that failed, so 0 means success. Failures while writing catalogues or
    // the state are thrown instead.
    return mistakes;
  }

 private:
  std::string StateFile() const { return output + "/.state"; }

  // Old files beside new ones would not fit together.
  static void Write(const std::string& file, std::span<const uint8_t> bytes) {
    if (!ReplaceFile(file, bytes))
      throw std::runtime_error(file + " can't be written: " + std::strerror(errno));
  }

  void WriteIfNew(const std::string& name, std::span<const uint8_t> bytes) {
    std::string file = output + "/" + name;
    std::optional<Bytes> before = ReadFile(file);
    // An equal file is left alone, which keeps isNew false and so spares the next Check from
    // loading everything again.
    if (before && std::equal(before->begin(), before->end(), bytes.begin(), bytes.end())) return;
    Write(file, bytes);
    // Neither atomic nor under the lock, because it is set only after the parallel part has ended.
    isNew = true;
  }
  void WriteIfNew(const std::string& name, std::string_view text) { WriteIfNew(name, AsBytes(text)); }

  void ReadState() {
    std::optional<Bytes> file = ReadFile(StateFile());
    for (const std::string& line : Split(file ? AsText(*file) : "", "\n", true)) {
      size_t space = line.find(' ');
      // The line is cut at its first space, so "123 a b.png" gives the file "a b.png" with the
      // fingerprint "123". Without a state file nothing is known and everything is made.
      if (space != line.npos) state[line.substr(space + 1)] = line.substr(0, space);
    }
  }

  // What failed is forgotten, so that it is made again next time.
  void WriteState() {
    std::string text;
    for (const auto& [file, fingerprint] : wanted)
      if (!failed.contains(file)) text += fingerprint + " " + file + "\n";
    Write(StateFile(), AsBytes(text));
  }

  // Runs on several threads at once, one product each. Skipping needs all three: a known
  // fingerprint, an equal one, and a file that still exists. An exception here is turned into a
  // mistake, so that the other products are still made.
  void Make(const Product& product) {
    const std::string file = output + "/" + product.file;
    auto before = state.find(product.file);
    if (before != state.end() && before->second == wanted.at(product.file) && std::filesystem::exists(file))
      return;
    try {
      Write(file, MakeOrFetch(product));
      made++;
    } catch (const std::exception& exception) {
      // Guards complaints, failed and the output to cerr. The same message is shown once, yet each
      // product that failed counts as a mistake.
      std::lock_guard guard(lock);
      // Several products may be made of one source.
      if (complaints.insert(exception.what()).second) std::cerr << exception.what() << std::endl;
      mistakes++;
      failed.insert(product.file);
    }
  }

  // What takes long to make is kept for other copies of this repository on the same machine, in the folder
  // that CONTENT_CACHE names.
  Bytes MakeOrFetch(const Product& product) const {
    const char* folder = std::getenv("CONTENT_CACHE");
    // The product's file is part of the key, since two products may have equal form and sources
    // and so equal fingerprints.
    const std::string kept = folder ? std::string(folder) + "/" +
                                          Fingerprint().Add(product.file).Add(wanted.at(product.file)).Text()
                                    : "";
    if (folder)
      if (std::optional<Bytes> bytes = ReadFile(kept)) return std::move(*bytes);
    auto start = std::chrono::steady_clock::now();
    Bytes bytes = product.make(product);
    // Only what took more than 50 ms is kept; quicker products are simply made again.
    if (folder && std::chrono::steady_clock::now() - start > std::chrono::milliseconds(50))
      ReplaceFile(kept, bytes);  // without room for it, it is made again
    return bytes;
  }

  // What bundles.txt names is packed, all else is built in: the client looks there first.
  void WriteCatalogues() {
    std::map<std::string, std::vector<const Product*>> bundles;
    std::string catalogue, builtIn;
    std::vector<Json::Member> names;
    for (const Product& product : plan.products) {
      // A product without paths is made but stands in no catalogue. BundleOf relies on this, as it
      // reads the first path unasked.
      if (product.paths.empty()) continue;
      std::string bundle = BundleOf(product);
      if (!bundle.empty()) bundles[bundle].push_back(&product);
      for (const std::string& path : product.paths) {
        if (bundle.empty()) {
          catalogue += product.kind + "\t" + path + "\t" + product.file + "\n";
          builtIn += path + "\n";
        } else {
          // The path is entered both bare and with its ending, in lower case, while the asset
          // keeps its spelling: an image "UI/Icon" is found as "ui/icon" and "ui/icon.png", both
          // leading to "UI/Icon".
          for (const std::string& ending : {std::string(), EndingOf(product.kind)})
            names.push_back(
                {ToLowerAscii(path + ending), Json::Object({{"bundle", bundle}, {"asset", path}})});
        }
      }
    }
    WriteIfNew("catalogue.txt", catalogue);
    WriteIfNew("streaming/Resconfig.txt", builtIn);
    WriteBundles(bundles, Json::Object(std::move(names)));
  }

  // Lines of a bundle's name and how the paths in it begin.
  std::string BundleOf(const Product& product) const {
    const Source* list = plan.Find("bundles.txt");
    for (const std::string& line : Split(list ? AsText(list->bytes) : "", "\n", true)) {
      // The first line that fits wins, so a longer beginning has to stand above a shorter one.
      // With the line "menu UI/" the path "UI/Icon" goes to the bundle "menu". Only the first path
      // decides, for all paths of the product.
      std::vector<std::string> parts = Split(line, " ", true);
      if (parts.size() == 2 && product.paths[0].starts_with(parts[1])) return parts[0];
    }
    return "";
  }

  Bytes ReadProduct(const Product& product) const {
    std::optional<Bytes> bytes = ReadFile(output + "/" + product.file);
    // A missing file is an error only if its product was made. For a failed one, an older file is
    // used if there is one, else empty bytes, so that the bundles can still be written.
    if (!bytes && !failed.contains(product.file))
      throw std::runtime_error(product.file + " can't be read back: " + std::strerror(errno));
    return std::move(bytes).value_or(Bytes());
  }

  // The other bundles in which there is something that these items name.
  static Json DependenciesOf(const std::string& bundle, const std::vector<Bundle::Item>& items,
                             const std::map<std::string, std::string>& bundleOfPath) {
    std::set<std::string> others;
    for (const Bundle::Item& item : items) {
      if (item.kind == "audio" || item.kind == "image") continue;
      std::string_view text = AsText(item.bytes);
      // The paths are looked for as plain text anywhere in an item's bytes; sound and pictures are
      // left out above. A bundle already found isn't searched for again, and the set gives the
      // list a fixed order.
      for (const auto& [path, other] : bundleOfPath)
        if (other != bundle && !others.contains(other) && text.find(path) != text.npos) others.insert(other);
    }
    Json list = Json::Array();
    for (const std::string& other : others) list.Add(other);
    return list;
  }

  void WriteBundles(const std::map<std::string, std::vector<const Product*>>& bundles, Json names) {
    std::vector<Json::Member> datas, hashes;
    // This must be complete before the first bundle is written, as its items may name paths in
    // bundles that come later.
    std::map<std::string, std::string> bundleOfPath;
    for (const auto& [name, products] : bundles)
      for (const Product* product : products)
        for (const std::string& path : product->paths) bundleOfPath[path] = name;
    for (const auto& [name, products] : bundles) {
      std::vector<Bundle::Item> items;
      for (const Product* product : products)
        for (const std::string& path : product->paths)
          items.push_back({product->kind, path, ReadProduct(*product)});
      Bytes packed = Bundle::Pack(items);
      std::string hash = Bundle::HashOf(packed);
      datas.push_back({name, Json::Object({{"hash", hash},
                                           {"size", static_cast<int64_t>(packed.size())},
                                           {"dependencies", DependenciesOf(name, items, bundleOfPath)}})});
      hashes.push_back({name, hash});
      WriteIfNew("streaming/bundles/" + name, packed);
    }
    Json catalogue = Json::Object({{"Datas", Json::Object(std::move(datas))}, {"Names", std::move(names)}});
    WriteIfNew("streaming/bundles/catalogue.json", catalogue.WriteForPeople());
    WriteIfNew("streaming/bundles/bundles", Json::Object(std::move(hashes)).Write());
  }

  const Plan& plan;
  const std::string output;
  std::map<std::string, std::string> state, wanted;  // fingerprints by file
  std::atomic<int> made = 0, mistakes = 0;
  bool isNew = false;  // a catalogue or a bundle
  std::mutex lock;
  std::set<std::string> failed, complaints;
};

}  // namespace

int Build(const Plan& plan, const std::string& output) { return Builder(plan, output).Run(); }

int Check(const std::string& output) {
  // Nothing changed since the last check without errors, so loading is skipped.
  if (std::filesystem::exists(output + checkedMark)) return 0;
  SkipUnknownComponents({"singles", "multiples", "itemTemplate", "container", "scrollView"});
  int mistakes = 0;
  {
    // What the loads return is not looked at; mistakes are counted from the error lines caught
    // here. It therefore has to exist before the first load.
    LogCapture log;
    Resources::SetFolder(output);
    for (const char* kind :
         {"template", "material", "shader", "animations", "mesh", "atlas", "renderTexture"})
      for (const std::string& path : Resources::PathsOfKind(kind)) Resources::LoadAny(path);
    for (const std::string& path : Resources::PathsOfKind("scene")) LoadScene(path);
    for (const LogCapture::Line& line : log.lines) {
      if (line.kind != LogKind::Error) continue;
      // What was copied has the name that it has in the sources.
      std::cerr << Replace(line.text, output + "/", "content/") << std::endl;
      mistakes++;
    }
  }
  ResetGlobals();
  // Set only without mistakes, so that a failed check is repeated, with its messages, on the next
  // call.
  if (mistakes == 0) ReplaceFile(output + checkedMark, "");
  return mistakes;
}

}  // namespace Content
