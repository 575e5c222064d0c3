// Module events: plain records that any code raises and every processor that listens to their class hears,
// at once and in the order of registration.
//
//   struct ME_SceneSwitch : ModuleEvent { std::string sceneName; };
//   GameFrame::DispatchEvent(ME_SceneSwitch{.sceneName = "WorldMap"});
//
// An event that nobody listens to is dropped. Every listener hears it; then the first exception of one
// reaches whoever raised the event.
#pragma once

#include <any>
#include <string>

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"

namespace HotFix_Project::Frame {

struct ModuleEvent {
  int32_t key = -1;  // when set, the event travels under this key and not under its class's
};

// One number for each class, the same throughout a run.
int32_t NewClassKey();
template <class T>
int32_t ClassKey() {
  static const int32_t key = NewClassKey();
  return key;
}

struct Notification {
  int32_t key = 0;
  std::any body;  // a pointer to the event, or whatever was raised under a plain key
};

// Who listens to what, below the processors.
class ModuleEventManager {
 public:
  using Observer = Engine::Callback<const Notification&>;

  template <class T>
  static void DispatchEvent(const T& event) {
    static_assert(std::is_base_of_v<ModuleEvent, T>);
    DispatchEvent(event.key == -1 ? ClassKey<T>() : event.key, &event);
  }
  static void DispatchEvent(int32_t key, std::any body);
  // The owner's name removes all of its observers again, the token this one.
  static Engine::Token AddEvent(int32_t key, Observer observer, const std::string& owner);
  static void RemoveEvent(int32_t key, Engine::Token token);
  static void RemoveEvent(int32_t key, const std::string& owner);
  static void RemoveEventByOwner(const std::string& owner);
};

}  // namespace HotFix_Project::Frame

namespace HotFix_Project {

using Frame::ModuleEvent;

}  // namespace HotFix_Project
