/*
 * Keeps typed values under text keys in memory and writes them as checksummed lines on a
 * background thread. Open reads the file, with the one ending in .last to fill gaps, and the
 * setters merely mark a change. Save asks for a writing, Step starts it when the one before is
 * done, and Collect takes its result and arranges another attempt after a failure. SaveNow does
 * all this at once and waits. State has no lock, so the calls belong on one thread; the writing
 * works on copies.
 */
#include "engine/device/Preferences.h"

#include <libdeflate.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <future>
#include <optional>
#include <thread>
#include <variant>

#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"

namespace Engine {

namespace {

constinit Global<Preferences> thePreferences;

using Value = std::variant<int32_t, float, std::string>;
using Values = OrderedMap<std::string, Value>;
// By the index of Value's alternatives: the order here and there must agree, and the words are
// part of the file's format.
constexpr const char* kinds[] = {"int", "float", "text"};
constexpr const char *lastSuffix = ".last", *damagedSuffix = ".damaged";

// The file's first line has the number of values. Each value is a line of its own behind the checksum of the
// rest of that line:  1c291ca3 ["int","MusicEnableKey",1]
constexpr std::string_view title = "preferences ";

std::string Checksum(std::string_view line) {
  char digits[9];
  std::snprintf(digits, sizeof digits, "%08x", libdeflate_crc32(0, line.data(), line.size()));
  return digits;
}

std::string Encode(const Values& values) {
  std::string text = std::string(title) + std::to_string(values.Count()) + "\n";
  for (const auto& [key, value] : values) {
    Json content = std::visit([](const auto& held) { return Json(held); }, value);
    std::string line = Json::Array({kinds[value.index()], key, content}).Write();
    text += Checksum(line) + " " + line + "\n";
  }
  return text;
}

// Throws, or leaves out, what is damaged.
void DecodeLine(std::string_view line, Values& values) {
  size_t space = line.find(' ');
  if (space == line.npos || Checksum(line.substr(space + 1)) != line.substr(0, space)) return;
  Json entry = Json::Parse(line.substr(space + 1));
  std::string kind = entry[0].AsText(), key = entry[1].AsText();
  const Json& value = entry[2];
  if (kind == kinds[0]) {
    values.Set(key, value.AsInt());
  } else if (kind == kinds[1]) {
    values.Set(key, static_cast<float>(value.AsDouble()));
  } else if (kind == kinds[2]) {
    values.Set(key, value.AsText());
  }
}

struct Content {
  enum class State { Missing, Unreadable, Damaged, Whole } state = State::Missing;
  Values values;
  std::string complaint;
};

Content Decode(std::string_view text) {
  Content content{.state = Content::State::Whole};
  std::vector<std::string> lines = Split(text, "\n", true);
  std::optional<int32_t> expected;
  if (!lines.empty() && lines[0].starts_with(title)) {
    expected = ParseInt32(std::string_view(lines[0]).substr(title.size()));
    lines.erase(lines.begin());
  }
  for (const std::string& line : lines) {
    try {
      DecodeLine(line, content.values);
    } catch (const std::runtime_error&) {
      // The count tells.
    }
  }
  // Damage shows in the count: a line that was left out, or a key that occurs twice, leaves fewer
  // values than the first line names. With 3 named and 2 kept the file is damaged, but the 2 are
  // returned. Without a proper first line it counts as damaged as well.
  if (expected && static_cast<size_t>(*expected) == content.values.Count()) return content;
  content.state = Content::State::Damaged;
  content.complaint = "is damaged; kept what is whole: " + std::to_string(content.values.Count()) +
                      " values of " + (expected ? std::to_string(*expected) : "an unknown number");
  return content;
}

// What keeps a file from being read may pass: another program holds it, or too many files are open.
Content ReadContent(const std::string& file) {
  constexpr int32_t attempts = 5;
  constexpr std::chrono::milliseconds pause(100);
  for (int32_t attempt = 1;; attempt++) {
    if (std::optional<Bytes> bytes = ReadFile(file)) return Decode(AsText(*bytes));
    const int reason = errno;
    if (reason == ENOENT || reason == ENOTDIR) return {};
    // Five attempts with four pauses hold the caller up for some 0.4 seconds. A folder in the
    // file's place won't pass, so that ends at once.
    if (attempt == attempts || reason == EISDIR)
      return {.state = Content::State::Unreadable,
              .complaint = std::string("cannot be read: ") + std::strerror(reason)};
    std::this_thread::sleep_for(pause);
  }
}

}  // namespace

struct Preferences::State {
  Values values;
  std::string file;
  bool isDamaged = false;    // the file, as it was found
  bool changed = false;      // since the last writing began
  bool asked = false;        // to save
  std::string problem;       // of the last writing; empty when all was well
  double nextAttempt = 0;    // after a failure, in real time
  std::future<int> writing;  // 0, or the reason why it failed
  Token everyFrame = 0;

  template <class T>
  T Get(std::string_view key, T otherwise) const {
    const Value* value = values.Find(std::string(key));
    // A value of another type counts as missing: what SetInt stored is not found by GetFloat.
    const T* held = value ? std::get_if<T>(value) : nullptr;
    return held ? *held : otherwise;
  }
  void Set(std::string_view key, Value value) {
    const Value* held = values.Find(std::string(key));
    // The same value again marks no change and so causes no writing. The type counts too: 1 and
    // 1.0f differ.
    if (held && *held == value) return;
    values.Set(std::string(key), std::move(value));
    changed = true;
  }

  void Read(const std::string& from) {
    using Found = Content::State;
    Content main = ReadContent(from);
    isDamaged = main.state == Found::Damaged || main.state == Found::Unreadable;
    values = std::move(main.values);
    if (main.state == Found::Whole) return;
    if (isDamaged) LogError(from + " " + main.complaint);
    Content last = ReadContent(from + lastSuffix);
    // What the main file still has wins; the last one only fills the gaps.
    for (auto& [key, value] : last.values)
      if (!values.Contains(key)) values.Set(key, std::move(value));
    // An unreadable file and no value from either: an exception rather than an empty start, which
    // a later writing would put in the file's place.
    for (const Content& content : {main, last})
      if (content.state == Found::Unreadable && values.Empty())
        throw std::runtime_error(from + " " + content.complaint);
  }

  void Write() {
    asked = false;
    if (!changed || file.empty()) return;
    // Works on copies, as the values may change meanwhile. When the file was found damaged, the
    // old name is a free one of its own instead of the .last file, which Read falls back on.
    auto write = [file = file, isDamaged = isDamaged, values = values] {
      const std::string old = isDamaged ? FreeName(file + damagedSuffix) : file + lastSuffix;
      // errno belongs to the thread that writes, so its value has to travel through the future.
      return ReplaceFile(file, Encode(values), old) ? 0 : errno;
    };
    try {
      writing = std::async(std::launch::async, write);
    } catch (const std::system_error&) {  // the system has no thread to give
      // Writes right here instead, and packs the result so that Collect sees no difference.
      std::promise<int> written;
      written.set_value(write());
      writing = written.get_future();
    }
    // From here on a change counts for the next writing; Collect sets this again if the present
    // one fails.
    changed = false;
  }
  // One writing at a time: what is saved meanwhile goes into the next one.
  void Step(const Event<const std::string&>& trouble) {
    if (writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    Collect(trouble);
    if (asked || (!problem.empty() && Time().RealTime() >= nextAttempt)) Write();
  }
  void Collect(const Event<const std::string&>& trouble) {
    if (!writing.valid()) return;
    int reason = writing.get();
    const bool hadFailed = !problem.empty();
    problem = reason != 0 ? std::strerror(reason) : "";
    if (reason != 0) {
      constexpr double pause = 5;
      // Step tries again after these 5 seconds without being asked, and changed lets Write go
      // ahead.
      nextAttempt = Time().RealTime() + pause;
      changed = true;
    } else {
      isDamaged = false;
    }
    if (hadFailed == (reason != 0)) return;  // a full disk fails every time: said once
    if (reason != 0) LogError(file + " cannot be written: " + problem);
    // Reached at a turn only: with the reason at the first failure, with an empty text when a
    // writing succeeds again.
    trouble(problem);
  }
};

Preferences& ThePreferences() { return *thePreferences; }

Preferences::Preferences() : state(std::make_unique<State>()) {
  state->everyFrame = Loop().Add(Stage::FrameEnd, [this] { state->Step(Trouble); });
}

Preferences::~Preferences() {
  Trouble.Clear();  // whoever listens may have gone before
  SaveNow();
  Loop().Remove(Stage::FrameEnd, state->everyFrame);
}

const std::string& Preferences::Problem() const { return state->problem; }

void Preferences::Open(const std::string& file) {
  // What is held is saved first, then dropped. The new name is set last: if Read throws, file
  // stays empty and Write does nothing.
  SaveNow();
  *state = {.everyFrame = state->everyFrame};
  RemoveLeftovers(file);
  state->Read(file);
  state->file = file;
}

void Preferences::Read(const std::string& file) {
  SaveNow();
  *state = {.everyFrame = state->everyFrame};
  // The name is not kept, so these values are not written anywhere, and SaveNow answers false
  // until Open is called.
  state->Read(file);
}

void Preferences::Save() {
  state->asked = true;
  // Starts right away if no writing is under way; otherwise asked stays set and Step begins the
  // next one at a frame's end.
  state->Step(Trouble);
}

bool Preferences::SaveNow() {
  // Waits for a writing under way, writes what changed since, and waits for that. A failure sets
  // changed again, which makes the answer false.
  state->Collect(Trouble);
  state->Write();
  state->Collect(Trouble);
  return !state->changed && !state->file.empty();
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
  return state->Get(key, std::string(otherwise));
}
int32_t Preferences::GetInt(std::string_view key, int32_t otherwise) const {
  return state->Get(key, otherwise);
}
float Preferences::GetFloat(std::string_view key, float otherwise) const {
  return state->Get(key, otherwise);
}
void Preferences::SetText(std::string_view key, std::string_view value) {
  state->Set(key, std::string(value));
}
void Preferences::SetInt(std::string_view key, int32_t value) { state->Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { state->Set(key, value); }
bool Preferences::Has(std::string_view key) const { return state->values.Contains(std::string(key)); }
void Preferences::Remove(std::string_view key) {
  // Removing a key that isn't there marks no change.
  if (state->values.Remove(std::string(key))) state->changed = true;
}
void Preferences::RemoveAll() {
  state->values.Clear();
  state->changed = true;
}

}  // namespace Engine
