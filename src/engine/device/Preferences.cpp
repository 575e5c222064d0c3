#include "engine/device/Preferences.h"

#include <libdeflate.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <future>
#include <optional>
#include <variant>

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
constexpr const char* kinds[] = {"int", "float", "text"};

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

Values Decode(const std::string& file, std::string_view text) {
  Values values;
  std::vector<std::string> lines = Split(text, "\n", true);
  std::optional<int32_t> expected;
  if (!lines.empty() && lines[0].starts_with(title)) {
    expected = ParseInt32(std::string_view(lines[0]).substr(title.size()));
    lines.erase(lines.begin());
  }
  for (const std::string& line : lines) {
    try {
      DecodeLine(line, values);
    } catch (const std::runtime_error&) {
      // The count tells.
    }
  }
  if (!expected || static_cast<size_t>(*expected) != values.Count())
    LogError(file + " is damaged; kept what is whole: " + std::to_string(values.Count()) + " values of " +
             (expected ? std::to_string(*expected) : "an unknown number"));
  return values;
}

}  // namespace

struct Preferences::State {
  Values values;
  std::string file;
  bool changed = false;  // since the last writing began
  bool asked = false;    // to save
  bool failed = false;
  std::future<int> writing;  // 0, or the reason why it failed
  Token everyFrame = 0;

  template <class T>
  T Get(std::string_view key, T otherwise) const {
    const Value* value = values.Find(std::string(key));
    const T* held = value ? std::get_if<T>(value) : nullptr;
    return held ? *held : otherwise;
  }
  void Set(std::string_view key, Value value) {
    const Value* held = values.Find(std::string(key));
    if (held && *held == value) return;
    values.Set(std::string(key), std::move(value));
    changed = true;
  }

  void Write() {
    asked = false;
    if (!changed || file.empty()) return;
    changed = false;
    writing = std::async(std::launch::async, [file = file, values = values] {
      return ReplaceFile(file, Encode(values)) ? 0 : errno;
    });
  }
  // One writing at a time: what is saved meanwhile goes into the next one.
  void Step() {
    if (!asked || (writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready))
      return;
    Collect();
    Write();
  }
  void Collect() {
    if (!writing.valid()) return;
    int reason = writing.get();
    changed = changed || reason != 0;
    // A full disk fails every time: said once.
    if (reason != 0 && !failed) LogError(file + " cannot be written: " + std::strerror(reason));
    failed = reason != 0;
  }
};

Preferences& ThePreferences() { return *thePreferences; }

Preferences::Preferences() : state(std::make_unique<State>()) {
  state->everyFrame = Loop().Add(Stage::FrameEnd, {state.get(), &State::Step});
}

Preferences::~Preferences() {
  SaveNow();
  Loop().Remove(Stage::FrameEnd, state->everyFrame);
}

void Preferences::Open(const std::string& file) {
  SaveNow();
  state->file = file;
  state->values.Clear();
  state->changed = false;
  if (std::optional<Bytes> content = ReadFile(file)) {
    state->values = Decode(file, AsText(*content));
  } else if (errno != ENOENT) {
    LogError(file + " cannot be read: " + std::strerror(errno));
  }
}

void Preferences::Save() {
  state->asked = true;
  state->Step();
}

bool Preferences::SaveNow() {
  state->Collect();
  state->Write();
  state->Collect();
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
  if (state->values.Remove(std::string(key))) state->changed = true;
}
void Preferences::RemoveAll() {
  state->values.Clear();
  state->changed = true;
}

}  // namespace Engine
