// A list as a part of a window, with rows of one class:
//
//   struct MailWindow : PanelWindow<MailWindow> {
//     RowsOf<MailRow> mails;                                   bound like any part; the template has the list
//     static constexpr auto bindings = Bind<&MailWindow::mails, &MailWindow::titleLabel>();
//   };
//   window->mails.Show(GameData::Instance().MailData->GetMails());
#pragma once

#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/UIBaseListComponent.h"

namespace HotFix_Project {

template <class Row, class List = UIGridListComponent>
class RowsOf : public Engine::Ref<List> {
 public:
  RowsOf& operator=(List* list) {
    Engine::Ref<List>::operator=(list);
    if (list) list->ItemFactory = std::make_shared<ItemDataFactory<Row>>();
    return *this;
  }
  // From the first one on.
  template <class Records>
  void Show(Records&& records) const {
    (*this)->ShowFromStart(MakeDataList(std::forward<Records>(records)));
  }
};

}  // namespace HotFix_Project

template <class Window, class Row, class List>
struct Engine::BindingDetails::Member<HotFix_Project::RowsOf<Row, List> Window::*> {
  using Owner = Window;
  using Part = List;
  static constexpr bool isList = false;
  static void Assign(Window& window, HotFix_Project::RowsOf<Row, List> Window::*member,
                     std::span<Object* const> objects) {
    window.*member = PartOf<List>(objects.empty() ? nullptr : objects[0]);
  }
};
