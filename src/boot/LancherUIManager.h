// The launcher's own windows, from templates that came with the program: they show before there is a panel
// framework.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "engine/scene/Object.h"

namespace Engine {
class Object;
}

namespace HotFix {

enum class EnumPreWindow : int32_t { Logo, Loading, Before_game, PhoneType_Filter, NetError, Update };

class LancherUIManager : public ::Frame::Utils::Singl<LancherUIManager> {
 public:
  // Shows it, in front of the others of its layer when it is new.
  Engine::Object& Open(EnumPreWindow kind);
  void Close(EnumPreWindow kind);
  // One that stands in the scene already.
  void AddWindow(EnumPreWindow kind, Engine::Object& window) { opendWindow.Set(kind, &window); }
  bool Knows(EnumPreWindow kind) const { return opendWindow.Get(kind); }

  void Dispose() override;

 private:
  Engine::OrderedMap<EnumPreWindow, Engine::Ref<Engine::Object>> opendWindow;
};

}  // namespace HotFix
