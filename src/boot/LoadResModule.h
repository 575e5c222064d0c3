// What the start loads before the first screen: the configuration tables at once, then the resources that the
// table PreLoadRes lists, one in each frame.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

struct ME_InitMeta : ModuleEvent {};
struct ME_PreLoadRes : ModuleEvent {};

// Throws std::runtime_error when a table is missing or broken.
class LoadMetaProcessor : public Processor {
 public:
  ListeningTable ListenModuleEvents() override;

 private:
  void OnInitMetaRes(const ME_InitMeta&);
};

class PreLoadProcessor : public Processor {
 public:
  ListeningTable ListenModuleEvents() override;
  // The models of all heroes instead, for whoever needs them soon.
  void OnStartHeroPreLoadRes();

 private:
  void OnStartPreLoadRes(const ME_PreLoadRes&);
};

class LoadResModule : public Module {
  ProcessorList ListProcessors() override { return New<LoadMetaProcessor, PreLoadProcessor>(); }
};

}  // namespace HotFix_Project
