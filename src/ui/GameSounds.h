// What the game lets hear, beside its music. What happens by itself is played as it comes. A touch has one
// answer: the weightiest of those that were given while it was handled, and a tap on wood when nobody gave
// one.
#pragma once

#include <string>

namespace HotFix_Project {

struct GameSounds {
  static void Init();  // from now on touches are answered, as the player has last chosen
  static void Play(const std::string& path);
  static void Answer(const std::string& path);

  // The player's switch, kept on this device. Without it nothing new is heard.
  static bool AreOn();
  static void TurnOn(bool on);
};

}  // namespace HotFix_Project
