// A feature: the processors that belong together. A module says which, and the rest is done for it:
//
//   class MailModule : public Module {
//     ProcessorList ListProcessors() override { return New<MailProcessor, MailCategaryProcessor>(); }
//   };
#pragma once

#include <typeindex>

#include "Code/Framework/core/Processor.h"
#include "engine/base/OrderedMap.h"

namespace HotFix_Project::Frame {

using ProcessorList = std::vector<std::unique_ptr<Processor>>;

class Module {
 public:
  bool isVisiable = true;

  Module() = default;
  Module(const Module&) = delete;
  virtual ~Module() = default;

  // The processors are made, then OnInit runs. Registration runs each processor's OnRegister, then this
  // one's.
  virtual void OnInit() {}
  virtual void OnRegister() {}
  virtual void OnRemove() {}
  virtual ProcessorList ListProcessors() { return {}; }

  void RegisterProcessor(std::unique_ptr<Processor> processor);
  void RegisterProcessors();
  void RemoveProcessors();

  // None where no processor of exactly this class is registered. A removed one stays the module's.
  template <class T>
  T* GetProcessor() const {
    return static_cast<T*>(processorMap.Get(typeid(T)));
  }
  template <class T>
  bool HasProcessor() const {
    return processorMap.Contains(typeid(T));
  }
  template <class T>
  T* RemoveProcessor() {
    return static_cast<T*>(RemoveProcessor(typeid(T)));
  }
  std::vector<Processor*> GetAllRegisterProcessor() const;

 protected:
  template <class... Processors>
  ProcessorList New() {
    ProcessorList list;
    (list.push_back(Make(std::make_unique<Processors>())), ...);
    return list;
  }
  // Of classes that only their own .cpp knows:  return New(MakeMailProcessor(), MakeMailCategaryProcessor());
  template <class... Made>
  requires(sizeof...(Made) > 0 && (std::is_same_v<Made, std::unique_ptr<Processor>> && ...))
  ProcessorList New(Made... made) {
    ProcessorList list;
    (list.push_back(Make(std::move(made))), ...);
    return list;
  }

 private:
  friend class GameFrame;
  std::unique_ptr<Processor> Make(std::unique_ptr<Processor> processor);
  void Initialize();
  void Register(Processor& processor);
  Processor* RemoveProcessor(std::type_index type);

  ProcessorList originalProcessorList;
  ProcessorList furtherProcessors;
  Engine::OrderedMap<std::type_index, Processor*> processorMap;
};

}  // namespace HotFix_Project::Frame

namespace HotFix_Project {

using Frame::Module;
using Frame::ProcessorList;

}  // namespace HotFix_Project
