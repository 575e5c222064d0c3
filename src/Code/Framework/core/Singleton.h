// A manager or data holder of which there is one: class MapManager : public Singleton<MapManager>. It is made
// on first use and lives to the end of the program. After Dispose the next use makes a new one, while those
// who hold the old one may go on with it.
#pragma once

#include "engine/base/Global.h"
#include "engine/base/TypeName.h"

namespace Frame::Utils {

template <class T>
class Singl {
 public:
  static T& Instance() {
    if (!current) Engine::KeepGlobal(std::make_unique<T>());
    return static_cast<T&>(*current);
  }
  static bool Exists() { return current != nullptr; }

  Singl(const Singl&) = delete;
  virtual void Dispose() { Leave(); }

 protected:
  // The slot is T's: an object of a class derived from T takes it too.
  Singl() {
    if (current) throw std::logic_error(Engine::FullName<T>() + "单例！");
    current = this;
  }
  virtual ~Singl() { Leave(); }

 private:
  void Leave() {
    if (current == this) current = nullptr;
  }
  static constinit inline Singl* current = nullptr;
};

}  // namespace Frame::Utils

namespace HotFix_Project {

template <class T>
using Singleton = ::Frame::Utils::Singl<T>;

}  // namespace HotFix_Project
