/*
 * On start it instantiates the template, handing over its own object, and switches the copy on;
 * the reference kept lets OnDestroy end that same copy.
 */
#include "Code/Framework/resources/RuntimeObjectCreator.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

void RuntimeObjectCreator::Describe(Engine::Fields& fields) { fields("template", source); }

void RuntimeObjectCreator::OnStart() {
  if (!source) return;
  runtimeInst = &source->Instantiate(&object);
  runtimeInst->SetActive(true);
}

void RuntimeObjectCreator::OnDestroy() { Engine::Destroy(runtimeInst.Get()); }

}  // namespace HotFix_Project
