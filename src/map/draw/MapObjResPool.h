// The map's scene objects, by the template that they are copies of. What is given back waits, switched off,
// under "MapPoolContainer"; the one that waits longest is the next to be used. Whoever takes one places it
// and switches it on.
#pragma once

#include <string>

namespace Engine {
class Object;
}

namespace HotFix_Project {

struct MapObjResPool {
  static void PreloadMapGameObj(const std::string& path);
  static Engine::Object* GetMapGameObj(const std::string& path);  // none when there is no such template
  // Its timers, tweens and routines end. None is ignored.
  static void RecycleMapGameObj(Engine::Object* go, const std::string& path);

  static Engine::Object& Container();
  static int32_t IdleCount(const std::string& path);
  static void Unload(const std::string& path);  // what waits under this path
  static void Dispose();                        // and everything else, with the container
};

}  // namespace HotFix_Project
