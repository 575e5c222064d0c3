/*
 * Makes a module's processors and keeps track of which of them are registered. Two lists own them,
 * and processorMap only points to the registered ones, by their exact class. Initialize has to run
 * before RegisterProcessors, which walks the list that it fills. Removing a processor takes it out
 * of the map and leaves it in its list.
 */
#include "Code/Framework/core/Module.h"

#include "engine/base/TypeName.h"

namespace HotFix_Project::Frame {

std::unique_ptr<Processor> Module::Make(std::unique_ptr<Processor> processor) {
  processor->module = this;
  processor->ownerKey = Engine::NameOf(typeid(*processor));
  processor->Initialize();
  return processor;
}

void Module::Initialize() {
  originalProcessorList = ListProcessors();
  OnInit();
}

void Module::RegisterProcessors() {
  for (const auto& processor : originalProcessorList) Register(*processor);
}

void Module::RegisterProcessor(std::unique_ptr<Processor> processor) {
  furtherProcessors.push_back(Make(std::move(processor)));
  Register(*furtherProcessors.back());
}

void Module::Register(Processor& processor) {
  std::type_index type = typeid(processor);
  // Checked before anything is added, so a duplicate throws without having its events registered.
  if (processorMap.Contains(type)) throw std::logic_error("同一Module不能注册两个相同的Processor");
  processorMap.Add(type, &processor);
  processor.RegisterEvents();
  processor.OnRegister();
}

Processor* Module::RemoveProcessor(std::type_index type) {
  Processor* processor = processorMap.Get(type);
  if (!processor) return nullptr;
  // Out of the map first: while OnRemove runs, GetProcessor no longer finds it.
  processorMap.Remove(type);
  processor->RemoveEvents();
  processor->eventDic.clear();
  processor->OnRemove();
  return processor;
}

void Module::RemoveProcessors() {
  // The keys are copied because RemoveProcessor changes the map.
  std::vector<std::type_index> types;
  for (const auto& [type, processor] : processorMap) types.push_back(type);
  for (std::type_index type : types) RemoveProcessor(type);
}

std::vector<Processor*> Module::GetAllRegisterProcessor() const {
  std::vector<Processor*> all;
  for (const auto& [type, processor] : processorMap) all.push_back(processor);
  return all;
}

}  // namespace HotFix_Project::Frame
