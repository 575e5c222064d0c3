// A row of a list: its parts, each named once, and what it shows of a record.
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

#include "ui/lists/BaseItemDataWindow.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

template <class Parts, class Record>
class RowOf : public WindowOf<Parts, BaseItemDataWindow> {
 public:
  void InitShow(Engine::Object* object) override {
    WindowOf<Parts, BaseItemDataWindow>::InitShow(object);
    if (this->go) ShowSelected(this->Selected());
  }
  void SetData(const Datum& data) override {
    BaseItemDataWindow::SetData(data);
    ItemRefresh();
  }
  void SetSelected(bool selected) override {
    BaseItemDataWindow::SetSelected(selected);
    if (this->go) ShowSelected(selected);
  }
  void ItemRefresh() override {
    if (Record* record = this->ItemRecord(); record && this->go) Show(*record);
  }
  // None while the row is free, or shows something else.
  Record* ItemRecord() const { return this->Data().template As<Record>(); }

 protected:
  virtual void Show(Record& record) = 0;
  // A row that stands in the usual frame shows it by that.
  virtual void ShowSelected(bool selected) { this->ShowFrameSelected(selected); }
};

}  // namespace HotFix_Project
