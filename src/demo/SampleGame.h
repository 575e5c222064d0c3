// The whole game with its content and with every screen, without its start: to look at single screens, and to
// test them. Either a player's state is given, or the player logs in to a game server and stands in its
// world:
//
//   SampleGame::Start();
//   SampleGame::LogIn("127.0.0.1", port);              true from SampleGame::IsInWorld() on
#pragma once

#include <any>
#include <string>
#include <string_view>

namespace HotFix_Project {

struct SampleGame {
  // Modules, tables and texts. Needs the interface (UIManager) before any screen opens.
  static void Start();
  // The player's state, as JSON of MPlayerData: the whole at first, then changes, which listeners hear of.
  static void UpdateState(std::string_view json);

  static void Connect(const std::string& host, int32_t port);  // what the server says arrives with each frame
  // Connects, and enters the map, of which there is no picture, but all that the server tells.
  static void LogIn(const std::string& host, int32_t port);
  static bool IsInWorld();
  // What a screen may be opened with, by its name in the world: a city, a land, an event. None if there is no
  // such.
  static std::any Thing(const std::string& id);
};

}  // namespace HotFix_Project
