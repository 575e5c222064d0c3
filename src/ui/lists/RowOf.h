// A row of a list made of plain parts, each named once, and what it shows of a record.
//
//   struct MailRowParts {
//     Ref<Label> titleLabel;
//     Ref<SpriteWidget> icon;
//   };
//   class MailRow : public RowOf<MailRowParts, MailViewModel> {
//     void Show(MailViewModel& mail) override { titleLabel->SetText(mail.title); }
//   };
//
// A window shows many of them by a part of its own: RowsOf<MailRow> mails (RowsOf.h).
#pragma once

#include "engine/kit/PartsOf.h"
#include "ui/lists/BaseItemDataWindow.h"

namespace HotFix_Project {

template <class Parts, class Record>
class RowOf : public ItemRow<RowOf<Parts, Record>, Record>, public Parts {
 public:
  using PlainParts = Parts;
  static constexpr auto& bindings = Engine::PartsOf<Parts>;
};

}  // namespace HotFix_Project
