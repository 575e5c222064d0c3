/*
 * Brings objects and components to life, runs their callbacks and deletes them. Object::Add enters
 * a new component in the update lists with its entry off, and RefreshLive decides from its own and
 * its object's flags whether it is live. RunStarts calls OnStart on those waiting for it and turns
 * their entries on, and Run walks one list for a frame. Destroy only queues, RunDestructions
 * empties the queues, and DestroyNow deletes at once. Callbacks may re-enter nearly all of this,
 * so flags are set before a callback is called.
 */
#include "engine/scene/World.h"

#include <unordered_map>
#include <utility>

#include "engine/base/Global.h"
#include "engine/base/Log.h"

namespace Engine {

namespace {

constinit Global<World> theWorld;
// The object that a component is being made for; the component's constructor reads it.
constinit Object* receiving = nullptr;

}  // namespace

World& TheWorld() { return *theWorld; }

void LogCallbackException(const char* where) { LogCaughtException(where); }

// Needs Add to be running: at other times there is no object to read here.
Component::Component() : object(*receiving) {}

Component& Object::Add(const ComponentType& type) {
  // Saved and put back, also when create throws, because a constructor may itself add a component
  // to another object.
  Object* before = std::exchange(receiving, this);
  Component* component;
  try {
    component = type.create();
  } catch (...) {
    receiving = before;
    throw;
  }
  receiving = before;
  component->type = &type;
  // Without an OnStart there is nothing to wait for, so the entry may run as soon as the component
  // is live.
  component->started = !(type.callbacks & ComponentType::hasStart);
  components.push_back(component);
  TheWorld().Enlist(*component);
  if (activeInScene) component->RefreshLive();
  return *component;
}

void Component::SetEnabled(bool newEnabled) {
  enabled = newEnabled;
  RefreshLive();
}

void Component::RefreshLive() {
  World& world = TheWorld();
  if (world.ending) return;  // those whom it would tell may be gone already
  if (!created && object.activeInScene && !destroying) {
    // Set before the call, so that a refresh from inside OnCreate does not run it again. The live
    // state is worked out afterwards, since OnCreate may disable the component or its object.
    created = true;
    Guarded(type->name, [this] { OnCreate(); });
  }
  bool now = enabled && created && object.activeInScene && !destroying;
  if (now == live) return;
  live = now;
  world.SetLive(*this, live && started);
  // Switched off and on again before its start, a component is queued twice; RunStarts skips the
  // second entry because started is set by then.
  if (live && !started) world.starting.push_back(this);
  Guarded(type->name, [this] { live ? OnEnable() : OnDisable(); });
}

void Destroy(Object* object) {
  if (object) TheWorld().DestroyLater(*object);
}
void Destroy(Component* component) {
  if (component) TheWorld().DestroyLater(*component);
}
void DestroyNow(Object* object) {
  if (object) TheWorld().Delete(*object);
}
void KeepAcrossScenes(Object& object) { TheWorld().Keep(object); }

void World::DestroyLater(Object& object) {
  if (std::exchange(object.destroying, true)) return;
  dyingObjects.push_back(&object);
}
void World::DestroyLater(Component& component) { dyingComponents.push_back(&component); }
// The mark goes on the root because DestroyScene looks at roots only, so keeping a child keeps its
// whole tree.
void World::Keep(Object& object) { object.Root()->keptAcrossScenes = true; }

World::Sleep::Sleep() { TheWorld().sleeping++; }
World::Sleep::~Sleep() { TheWorld().sleeping--; }

void World::Wake(std::span<Object* const> sleepers) {
  for (Object* object : sleepers) object->asleep = false;
  Object::RefreshActive(sleepers);
}

World::~World() {
  ending = true;
  while (!roots.empty()) Delete(*roots.back());
}

void World::DestroyScene() {
  std::vector<Object*> leaving;
  for (Object* root : roots)
    if (!root->keptAcrossScenes && !root->asleep) leaving.push_back(root);
  // The callbacks of RefreshActive may delete some of these roots, so the last loop goes through
  // references instead of the plain pointers.
  std::vector<Ref<Object>> held(leaving.begin(), leaving.end());
  for (Object* root : leaving) root->asleep = true;
  Object::RefreshActive(leaving);
  for (const Ref<Object>& root : held) Destroy(root.Get());
}

template <class Call>
void World::ForAll(Call call) {
  for (Component* component : FindComponents<Component>(true)) {
    Ref<Component> held = component;
    if (held && held->created) Guarded(component->type->name, [&] { call(*component); });
  }
}

void World::TellPause(bool paused) {
  ForAll([=](Component& component) { component.OnPause(paused); });
}
void World::TellFocus(bool focused) {
  ForAll([=](Component& component) { component.OnFocus(focused); });
}
void World::TellQuit() {
  ForAll([](Component& component) { component.OnQuit(); });
}

bool World::SendMessage(std::string_view objectName, std::string_view method, std::string_view text) {
  Object* receiver = Object::FindInScene(objectName);
  if (!receiver) return false;
  for (Component* component : std::vector<Component*>(receiver->components))
    Guarded(component->type->name, [&] { component->OnMessage(method, text); });
  return true;
}

void World::RunStarts() {
  // A start may bring further ones to life: they start in the same round.
  for (size_t i = 0; i < starting.size(); i++) {
    Component* component = starting[i].Get();
    if (!component || component->started || !component->live) continue;
    component->started = true;
    // Turned on before OnStart, so that a component which disables itself there stays off.
    SetLive(*component, true);
    Guarded(component->type->name, [&] { component->OnStart(); });
  }
  starting.clear();
}

void World::Run(int which, void (Component::*callback)()) {
  UpdateList& list = lists[which];
  list.running++;
  // What is made during the round waits for the next frame. But what late updates make is drawn in this one: before
  // that it starts, and has its own late update, unless there is no end to it.
  constexpr int32_t mostLateRounds = 8;
  const bool isLate = callback == &Component::LateUpdate;
  size_t i = 0;
  for (int32_t round = 0; round < (isLate ? mostLateRounds : 1); round++) {
    // Entries added during a round lie beyond this count. As i is not reset, a second late round
    // takes only the new ones: with 10 entries and 2 added, it runs 10 and 11.
    const size_t count = list.entries.size();
    while (i < count) {
      Component* running = nullptr;
      try {
        for (; i < count; i++) {
          // A copy, since a callback that adds components may move the vector's storage.
          const Entry entry = list.entries[i];
          if (!entry.live) continue;
          running = entry.component;
          (running->*callback)();
        }
      } catch (...) {
        LogCallbackException(running->type->name);
        // Steps past the one that threw; otherwise the outer loop would call it again without end.
        i++;
      }
    }
    if (!isLate || starting.empty()) break;
    RunStarts();
  }
  list.running--;
  // Closing up moves entries, so it waits until no Run is inside this list. With 400 entries it
  // takes 164 dead ones (64 + 400 / 4).
  if (list.running > 0 || list.gone < 64 + list.entries.size() / 4) return;
  size_t kept = 0;
  for (const Entry& entry : list.entries) {
    if (!entry.component) continue;
    entry.component->updateIndex[which] = static_cast<int32_t>(kept);
    list.entries[kept++] = entry;
  }
  list.entries.resize(kept);
  list.gone = 0;
}

void World::Enlist(Component& component) {
  for (int i = 0; i < 3; i++) {
    // The three callback bits follow one another in the order of the lists: update, late update,
    // fixed update.
    if (!(component.type->callbacks & (ComponentType::hasUpdate << i))) continue;
    component.updateIndex[i] = static_cast<int32_t>(lists[i].entries.size());
    lists[i].entries.push_back({&component, false});
  }
}

void World::SetLive(Component& component, bool live) {
  for (int i = 0; i < 3; i++)
    if (component.updateIndex[i] >= 0) lists[i].entries[component.updateIndex[i]].live = live;
}

void World::Delist(Component& component) {
  for (int i = 0; i < 3; i++) {
    if (component.updateIndex[i] < 0) continue;
    // Blanked, not erased: the stored indices of other components and the position of a running
    // loop stay right.
    lists[i].entries[component.updateIndex[i]] = {nullptr, false};
    lists[i].gone++;
  }
}

void World::RunDestructions() {
  // The end of one thing may be the end of others.
  while (!dyingComponents.empty() || !dyingObjects.empty()) {
    for (const Ref<Component>& component : std::exchange(dyingComponents, {})) {
      if (!component) continue;
      // Delete does not unlink a component from its object, so the caller must do it first.
      std::erase(component->object.components, component.Get());
      Delete(*component);
    }
    for (const Ref<Object>& object : std::exchange(dyingObjects, {}))
      if (object) Delete(*object);
  }
}

void World::Delete(Component& component) {
  component.destroying = true;
  if (!ending) {
    // With destroying set this can only switch off: OnDisable comes if it was live, and OnCreate
    // is no longer made up for.
    component.RefreshLive();
    if (component.created) Guarded(component.type->name, [&] { component.OnDestroy(); });
  }
  Delist(component);
  component.ForgetReferences();
  delete &component;
}

// Callbacks may do anything meanwhile: save children, destroy them, add more.
void World::Delete(Object& object) {
  if (std::exchange(object.ending, true)) return;
  object.destroying = true;
  if (object.parent) {
    std::vector<Object*>& siblings = std::exchange(object.parent, nullptr)->children;
    // Searched from the back, where the loop below takes its children. A match at index 1 has its
    // base at 2, hence the step back.
    siblings.erase(std::prev(std::find(siblings.rbegin(), siblings.rend(), &object).base()));
  } else {
    RemoveRoot(object);
  }
  object.asleep = true;
  if (!ending) object.RefreshActive();
  while (!object.components.empty()) {
    Component* component = object.components.front();
    object.components.erase(object.components.begin());
    Delete(*component);
  }
  // The first child goes first; taken from the end, thousands leave quickly.
  std::reverse(object.children.begin(), object.children.end());
  while (!object.children.empty()) Delete(*object.children.back());
  object.ForgetReferences();
  delete &object;
}

void World::AddRoot(Object& object) {
  object.rootIndex = static_cast<int32_t>(roots.size());
  object.asleep = sleeping > 0;
  roots.push_back(&object);
}

void World::RemoveRoot(Object& object) {
  if (object.rootIndex < 0) return;
  // The last root fills the gap, so the order of roots may change: removing B from A, B, C, D
  // leaves A, D, C. When the object is itself the last, this writes its own index, so the -1 must
  // come at the end.
  roots.back()->rootIndex = object.rootIndex;
  std::swap(roots[object.rootIndex], roots.back());
  roots.pop_back();
  object.rootIndex = -1;
}

}  // namespace Engine
