// The gateway side of the client: starts its managers, once the platform knows where the gateway is, and
// takes them through every frame.
#pragma once

namespace ZEZiro {

struct Main {
  static void Init();
  static bool Inited();  // until then the frames do nothing
  static void Update();
  static void LateUpdate();
  static void ReStart() {}  // a lost link never ends the game: it goes on without
};

}  // namespace ZEZiro
