// The parts of one copy of a template, each named once. The template has parts of the same names; one that it
// lacks is none.
//
//   struct MailParts {
//     Ref<Label> titleLabel, senderLabel;
//     Ref<Object> shareBtn;
//     RowsOf<RewardRow> rewards;
//   };
//   class MailPanel : public UIPanelOf<PanelID::MailPanel, WindowOf<MailParts>, MailRecord> { ... };
//
// Panels have a BasePanelShowWindow. Rows (ui/lists/RowOf.h), bars over the map and entries of menus stand on
// bases of their own.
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
    if (this->uiObject) Engine::BindParts(static_cast<Parts&>(*this), *this->uiObject);
  }
};

}  // namespace HotFix_Project
