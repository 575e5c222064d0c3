// What code sees of one copy of a template: the object, and the list of its parts. Windows name those that
// they work with in a table (engine/kit/Bindings.h).
#pragma once

#include "engine/scene/Object.h"
#include "ui/panel/UIObject.h"

namespace HotFix_Project {

class BasePanelWindow {
 public:
  Engine::Ref<Engine::Object> go;
  Engine::Ref<UIObject> uiObject;  // none when the template has no list

  virtual ~BasePanelWindow() = default;
  virtual void InitShow(Engine::Object* object) {
    if (go == object) return;
    go = object;
    uiObject = object ? object->Get<UIObject>() : nullptr;
  }
  virtual void Dispose() {
    go = nullptr;
    uiObject = nullptr;
  }
};

}  // namespace HotFix_Project
