// What the rows of the table Guide name: a button on a screen, a row of a list, the secretary in the hall.
#pragma once

#include <cstdint>

namespace Engine {
class Object;
}
namespace Game::Meta {
struct MetaGuide;
}

namespace HotFix_Project {

struct GuideWay {
  // None while the player can't touch it: not there, beside the screen, or below another one. What the guide itself
  // lays over it doesn't count.
  static Engine::Object* ButtonOf(const Game::Meta::MetaGuide& row);
  static bool IsSecretary(const Game::Meta::MetaGuide& row);
  static void PointAt(const Game::Meta::MetaGuide& row, const Engine::Object& button);
  // He can touch something of this group.
  static bool IsOn(int32_t way);
  // The player stands before his map, and no screen is in the way.
  static bool IsMapFree();
  // The button that leads out of the screen that is; none where there is none, or he can't touch it.
  static Engine::Object* WayBack();
};

}  // namespace HotFix_Project
