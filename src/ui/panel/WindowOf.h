// A panel's window of plain parts:  struct MailParts { Ref<Label> titleLabel; RowsOf<MailRow> mails; };
#pragma once

#include "engine/kit/PartsOf.h"
#include "ui/panel/BasePanelShowWindow.h"

namespace HotFix_Project {

template <class Parts, class Base = BasePanelShowWindow>
class WindowOf : public Base, public Parts {
 public:
  static constexpr auto& bindings = Engine::PartsOf<Parts>;
  void InitShow(Engine::Object* object) override {
    Base::InitShow(object);
    if (this->uiObject) Engine::BindParts(static_cast<Parts*>(this), bindings, *this->uiObject);
  }
};

}  // namespace HotFix_Project
