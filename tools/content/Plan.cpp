#include "tools/content/Plan.h"

#include "engine/base/Text.h"

namespace Content {

std::string Source::Stem() const { return name.substr(0, name.rfind('.')); }
std::string Source::Ending() const { return name.substr(name.rfind('.') + 1); }
std::string Source::Title() const {
  std::string stem = Stem();
  return stem.substr(stem.rfind('/') + 1);
}

int Source::LineAt(ptrdiff_t offset) const {
  auto end = bytes.begin() + std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(bytes.size()));
  return 1 + static_cast<int>(std::count(bytes.begin(), end, '\n'));
}

Mistake::Mistake(const Source& source, int line, const std::string& what)
    : std::runtime_error("content/" + source.name + ":" + Engine::ToText(line) + ": " + what) {}

const Source* Plan::Find(const std::string& name) const {
  auto found = sources.find(name);
  return found == sources.end() ? nullptr : &found->second;
}

void Plan::Copy(const Source& source, std::string kind) {
  products.push_back({source.name,
                      {&source},
                      [&source](const Product&) { return source.bytes; },
                      std::move(kind),
                      {source.Stem()}});
}

}  // namespace Content
