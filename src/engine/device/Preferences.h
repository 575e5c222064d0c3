// The small values that stay on the device, by key, the player's progress among them. They lie in one file
// that is replaced as a whole, so that a crash or a full disk leaves the old one or the new one, never half
// of either.
//
//   FILE           the values; each has a checksum of its own
//   FILE.last      the good file before it, from which comes what can't be read there
//   FILE.damaged   one that could not be read whole, as it was; the next is FILE.damaged2
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Event.h"

namespace Engine {

class Preferences {
 public:
  // A value of another kind reads as none.
  std::string GetText(std::string_view key, std::string_view otherwise = "") const;
  int32_t GetInt(std::string_view key, int32_t otherwise = 0) const;
  float GetFloat(std::string_view key, float otherwise = 0) const;
  void SetText(std::string_view key, std::string_view value);
  void SetInt(std::string_view key, int32_t value);
  void SetFloat(std::string_view key, float value);
  bool Has(std::string_view key) const;
  void Remove(std::string_view key);
  void RemoveAll();

  // Has the file written beside the frames, which never wait for the disk.
  void Save();
  // Waits for it, and says whether all values are on the disk now. Done at the end of the program too.
  bool SaveNow();
  // Why the values can't be written: raised when that begins, and with an empty text when they are safe
  // again. It is tried every few seconds.
  Event<const std::string&> Trouble;
  const std::string& Problem() const;  // the last that was raised

  // The file that is read at once and written from now on. Without one the values live as long as the
  // program. Throws std::runtime_error when there are values and none of them can be read: whoever went on
  // would begin anew.
  void Open(const std::string& file);
  // Only takes over what a file holds, which somebody else writes.
  void Read(const std::string& file);

  Preferences();
  ~Preferences();

 private:
  struct State;
  std::unique_ptr<State> state;
};

Preferences& ThePreferences();

}  // namespace Engine
