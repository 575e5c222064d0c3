// A list of which the game server tells one page at a time. Pulled past its end, it shows the next page; what
// is typed into its field searches all pages. A screen says what it asks for:
//
//   class AddAlliancePanel : public PagedListPanel<PanelID::AddAlliancePanel, AddAllianceParts> {
//     IMessage Page(int32_t page) override { return CgAllianceList{.page = page}; }
//     IMessage Search(const std::string& keyword) override { return CgAllianceSearch{.keyword = keyword}; }
//     void AddEvent() override {
//       Listen(window->allianceGird, window->inputBtn, window->searchBtn);
//       OnMessage(&AddAlliancePanel::OnPage);            ShowPage(&answer->alliances);
//       OnMessage(&AddAlliancePanel::OnFound);           ShowFound(&answer->alliances, "nothing");
//     }
//   };
#pragma once

#include "Code/Framework/texts/Localization.h"
#include "engine/kit/InputField.h"
#include "engine/kit/ScrollView.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/BaseUIPanel.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

template <int32_t panelId, class Parts>
class PagedListPanel : public UIPanel<panelId, WindowOf<Parts>> {
 protected:
  virtual IMessage Page(int32_t page) = 0;  // from 1
  virtual IMessage Search(const std::string& keyword) = 0;

  void Listen(UIGridListComponent* rows, Engine::InputField* field,
              const Engine::Ref<Engine::Object>& searchBtn) {
    list = rows;
    input = field;
    this->OnClick(searchBtn, &PagedListPanel::OnSearch);
    this->OnEvent(list->scrollView, &Engine::ScrollView::onDragFinished, &PagedListPanel::OnPulled);
  }
  void UpdatePanelData() override {
    input->SetValue("");
    ShowFirstPage();
  }
  void OnLoggedInAgain() override { this->Ask(isSearching ? Search(searched) : Page(page = shownPage)); }

  // After the last page come empty ones, and the last one stays. An answer may have no records at all.
  template <class Records>
  void ShowPage(const Records* records) {
    if (!records || records->empty()) return list->SetDataList(shown);
    shownPage = page;
    shown = MakeDataList(*records);
    list->ShowFromStart(shown);
  }
  template <class Records>
  void ShowFound(const Records* records, const char* nothingFound) {
    if (records && !records->empty()) return list->ShowFromStart(MakeDataList(*records));
    isSearching = false;
    NoticeUtils::Refuse(nothingFound);
  }

 private:
  void ShowFirstPage() {
    isSearching = false;
    this->Ask(Page(page = shownPage = 1));
  }
  void OnSearch() {
    if (input->Value().empty()) return ShowFirstPage();
    isSearching = true;
    this->Ask(Search(searched = input->Value()));
  }
  void OnPulled() {
    constexpr float enough = 250;
    if (!isSearching && list->scrollView->PullBeyondEnd().y >= enough) this->Ask(Page(++page));
  }

  Engine::Ref<UIGridListComponent> list;
  Engine::Ref<Engine::InputField> input;
  int32_t page = 1;          // that was asked for last
  ItemDataList shown;        // the last one that came
  int32_t shownPage = 1;     // its number
  bool isSearching = false;  // what was found has no further pages
  std::string searched;      // the words
};

}  // namespace HotFix_Project
