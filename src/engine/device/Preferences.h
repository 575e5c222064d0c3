// The small values that stay on the device, by key. They lie in one file that is replaced as a whole, so that
// a crash or a full disk leaves the old one or the new one, never half of either.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Engine {

class Preferences {
 public:
  std::string GetText(std::string_view key, std::string_view otherwise = "") const;
  int32_t GetInt(std::string_view key, int32_t otherwise = 0) const;
  float GetFloat(std::string_view key, float otherwise = 0) const;
  void SetText(std::string_view key, std::string_view value);
  void SetInt(std::string_view key, int32_t value);
  void SetFloat(std::string_view key, float value);
  bool Has(std::string_view key) const;
  void Remove(std::string_view key);
  void RemoveAll();
  // Also done at the end of the program. Says whether the file was written.
  bool Save();

  // The file it reads at once and writes later; none for tests that need no file.
  void Open(std::string file);

 private:
  struct State;
  State& Loaded() const;
};

Preferences& ThePreferences();

}  // namespace Engine
