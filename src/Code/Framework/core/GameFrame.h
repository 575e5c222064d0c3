// The registry of the game's modules. One class lists them, and making it starts them all:
//
//   class ModuleList : public GameFrame {
//     Modules ListModules() override { return New<LoadResModule, SceneModule, InputModule>(); }
//   };
//   GameFrame::Create<ModuleList>();
//
// Modules are made in this order, each with its processors; then each is registered, in the same order.
#pragma once

#include "Code/Framework/core/Module.h"
#include "Code/Framework/core/Singleton.h"

namespace HotFix_Project::Frame {

using Modules = std::vector<std::unique_ptr<Module>>;

class GameFrame : public Singleton<GameFrame> {
 public:
  template <class T>
  static T& Create() {
    auto frame = std::make_unique<T>();
    static_cast<GameFrame&>(*frame).Initialize();
    return Engine::KeepGlobal(std::move(frame));
  }

  virtual Modules ListModules() { return {}; }

  void RegisterModule(std::unique_ptr<Module> module);
  void RegisterModule(Module& module);  // one that was removed

  // None where no module of exactly this class is registered. A removed one stays this registry's.
  template <class T>
  T* GetModule() const {
    return static_cast<T*>(moduleMap.Get(typeid(T)));
  }
  template <class T>
  bool HasModule() const {
    return moduleMap.Contains(typeid(T));
  }
  template <class T>
  T* RemoveModule() {
    return static_cast<T*>(RemoveModule(typeid(T)));
  }

  std::vector<Module*> AllModules() const {
    std::vector<Module*> all;
    for (const auto& [type, module] : moduleMap) all.push_back(module);
    return all;
  }

  template <class T>
  static void DispatchEvent(const T& event) {
    ModuleEventManager::DispatchEvent(event);
  }

  template <class... All>
  static Modules New() {
    Modules list;
    (list.push_back(Make(std::make_unique<All>())), ...);
    return list;
  }

 private:
  static std::unique_ptr<Module> Make(std::unique_ptr<Module> module);
  void Initialize();
  Module* RemoveModule(std::type_index type);

  Modules modules;
  Engine::OrderedMap<std::type_index, Module*> moduleMap;
};

}  // namespace HotFix_Project::Frame

namespace HotFix_Project {

using Frame::GameFrame;
using Frame::Modules;

}  // namespace HotFix_Project
