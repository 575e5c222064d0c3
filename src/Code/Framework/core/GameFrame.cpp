/*
 * Registers modules by their exact class. `modules` owns them for good while `moduleMap` holds
 * those now registered, so a removed module stays valid and can be registered again by reference.
 */
#include "Code/Framework/core/GameFrame.h"

namespace HotFix_Project::Frame {

std::unique_ptr<Module> GameFrame::Make(std::unique_ptr<Module> module) {
  module->Initialize();
  return module;
}

void GameFrame::Initialize() {
  for (auto& module : ListModules()) RegisterModule(std::move(module));
}

void GameFrame::RegisterModule(std::unique_ptr<Module> module) {
  Module& added = *module;
  modules.push_back(std::move(module));
  RegisterModule(added);
}

void GameFrame::RegisterModule(Module& module) {
  std::type_index type = typeid(module);
  if (moduleMap.Contains(type)) throw std::logic_error("不能注册两个相同的Module");
  moduleMap.Add(type, &module);
  // The module is in the map by now, so its processors can already find it.
  module.RegisterProcessors();
  module.OnRegister();
}

Module* GameFrame::RemoveModule(std::type_index type) {
  Module* module = moduleMap.Get(type);
  if (!module) return nullptr;
  moduleMap.Remove(type);
  module->RemoveProcessors();
  module->OnRemove();
  return module;
}

}  // namespace HotFix_Project::Frame
