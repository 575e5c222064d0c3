/*
 * Splits source names, turns byte offsets into line numbers for mistakes, and finds sources or
 * plans them as products. A planned copy reads its bytes only when its make runs. What a worker
 * thread throws reaches the caller of InParallel after all threads have joined.
 */
#include "tools/content/Plan.h"

#include <atomic>
#include <mutex>
#include <thread>

#include "engine/base/Text.h"

namespace Content {

std::string Source::Stem() const { return name.substr(0, name.rfind('.')); }
// Without a dot, npos + 1 wraps to 0 and the whole name is the ending.
std::string Source::Ending() const { return name.substr(name.rfind('.') + 1); }
std::string Source::Title() const {
  std::string stem = Stem();
  return stem.substr(stem.rfind('/') + 1);
}
int Source::LineAt(ptrdiff_t offset) const {
  auto end = bytes.begin() + std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(bytes.size()));
  return 1 + static_cast<int>(std::count(bytes.begin(), end, '\n'));
}

Mistake::Mistake(const Source& source, const std::string& place, const std::string& what)
    : std::runtime_error("content/" + source.name + ":" + place + ": " + what) {}
Mistake::Mistake(const Source& source, int line, const std::string& what)
    : Mistake(source, Engine::ToText(line), what) {}
Mistake::Mistake(const Source& source, int line, int column, const std::string& what)
    : Mistake(source, Engine::ToText(line) + ":" + Engine::ToText(column), what) {}

const Source* Plan::Find(const std::string& name) const {
  auto found = sources.find(name);
  return found == sources.end() ? nullptr : &found->second;
}

void Plan::Copy(const Source& source, std::string kind) {
  // Holds a reference, so the source must outlive the product; adding other map entries does not
  // move it.
  auto make = [&source](const Product&) { return source.bytes; };
  products.push_back({source.name, {&source}, make, std::move(kind), {source.Stem()}});
}

void InParallel(size_t count, const std::function<void(size_t index)>& work) {
  std::atomic<size_t> next = 0;
  std::mutex lock;
  std::exception_ptr first;
  auto run = [&] {
    for (size_t index; (index = next++) < count;) {
      try {
        work(index);
      } catch (...) {
        std::lock_guard guard(lock);
        // Later exceptions are dropped, and the remaining indices still run.
        if (!first) first = std::current_exception();
      }
    }
  };
  // hardware_concurrency may be 0; then the calling thread does everything.
  std::vector<std::thread> threads(std::min<size_t>(count, std::thread::hardware_concurrency()));
  for (std::thread& thread : threads) thread = std::thread(run);
  run();
  for (std::thread& thread : threads) thread.join();
  if (first) std::rethrow_exception(first);
}

}  // namespace Content
