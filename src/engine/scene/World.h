// Everything that lives in the scene, and the lists by which the frame loop reaches it.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Object.h"

namespace Engine {

class World {
 public:
  World() = default;
  ~World();

  const std::vector<Object*>& Roots() const { return roots; }
  // Objects made while one of these lives are not part of the scene: nothing on them runs. Templates are
  // kept like this, to be cloned.
  class Sleep {
   public:
    Sleep();
    ~Sleep();
  };
  // Lets roots that were made asleep take part in the scene, all of them before the first callback.
  void Wake(std::span<Object* const> sleepers);
  // Ends every object that is not kept across scenes: from now on they take no part, and at the end of the
  // frame they are gone. Used by scene loading.
  void DestroyScene();

  template <class T>
  T* FindComponent(bool inactiveToo = false) const {
    for (Object* root : roots)
      if (!root->asleep)
        if (T* found = root->GetBelow<T>(inactiveToo)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> FindComponents(bool inactiveToo = false) const {
    std::vector<T*> all;
    for (Object* root : std::vector<Object*>(roots)) {
      if (root->asleep) continue;
      for (T* found : root->GetAllBelow<T>(inactiveToo)) all.push_back(found);
    }
    return all;
  }
  // To every component, live or not.
  void TellPause(bool paused);
  void TellFocus(bool focused);
  void TellQuit();
  bool SendMessage(std::string_view objectName, std::string_view method, std::string_view text);

  // What the frame loop runs.
  void RunStarts();
  void RunFixedUpdates() { Run(2, &Component::FixedUpdate); }
  void RunUpdates() { Run(0, &Component::Update); }
  void RunLateUpdates() { Run(1, &Component::LateUpdate); }
  void RunDestructions();

 private:
  friend class Object;
  friend class Component;
  friend void Destroy(Object* object);
  friend void Destroy(Component* component);
  friend void DestroyNow(Object* object);
  friend void KeepAcrossScenes(Object& object);

  struct Entry {
    Component* component;
    bool live;
  };
  // In the order in which the components were made. An entry whose component is gone stays, dead, until
  // enough of them are worth closing up.
  struct UpdateList {
    std::vector<Entry> entries;
    size_t gone = 0;
    int running = 0;
  };

  void DestroyLater(Object& object);
  void DestroyLater(Component& component);
  void Keep(Object& object);
  void Run(int list, void (Component::*callback)());
  void Enlist(Component& component);
  void SetLive(Component& component, bool live);
  void Delist(Component& component);
  void Delete(Object& object);
  void Delete(Component& component);
  void AddRoot(Object& object);
  void RemoveRoot(Object& object);
  template <class Call>
  void ForAll(Call call);

  std::vector<Object*> roots;
  UpdateList lists[3];
  std::vector<Ref<Component>> starting;
  std::vector<Ref<Object>> dyingObjects;
  std::vector<Ref<Component>> dyingComponents;
  int sleeping = 0;
  bool ending = false;
};

World& TheWorld();

// Runs a callback at the edge of the frame loop: what it throws is logged and goes no further.
template <class Call>
void Guarded(const char* where, Call&& call);
void LogCallbackException(const char* where);

template <class Call>
void Guarded(const char* where, Call&& call) {
  try {
    call();
  } catch (...) {
    LogCallbackException(where);
  }
}

}  // namespace Engine
