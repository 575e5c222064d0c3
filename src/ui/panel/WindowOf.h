// A panel's window made of plain parts, each named once. The template has parts of the same names.
//
//   struct MailParts {
//     Ref<Label> titleLabel, senderLabel;
//     Ref<Object> shareBtn;
//     RowsOf<RewardRow> rewards;
//   };
//   class MailPanel : public UIPanelOf<PanelID::MailPanel, WindowOf<MailParts>, MailRecord> { ... };
#pragma once

#include "engine/kit/PartsOf.h"
#include "ui/panel/BasePanelShowWindow.h"

namespace HotFix_Project {

template <class Parts, class Base = BasePanelShowWindow>
class WindowOf : public PanelWindow<WindowOf<Parts, Base>, Base>, public Parts {
 public:
  using PlainParts = Parts;
  static constexpr auto& bindings = Engine::PartsOf<Parts>;
};

}  // namespace HotFix_Project
