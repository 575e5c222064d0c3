// A list as a part of a window, with rows of one class:
//
//   struct MailboxParts {
//     RowsOf<MailRow> mails;
//   };
//   window->mails.Show(GameData::Instance().MailData->GetMails());
#pragma once

#include "engine/kit/PartsOf.h"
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

template <class Row, class List>
struct Engine::PartMember<HotFix_Project::RowsOf<Row, List>> : PartMember<Ref<List>> {
  static constexpr std::span<const Binding> rows = Row::bindings;
  static void Assign(HotFix_Project::RowsOf<Row, List>& list, std::span<Object* const> objects) {
    list = PartOn<List>(objects.empty() ? nullptr : objects[0]);
  }
};
