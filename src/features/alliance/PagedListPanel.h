// A list of which the game server tells one page at a time. Pulled past its end, it shows the next page; what
// is typed into its field searches all pages. A screen says what it asks for:
//
//   class AddAlliancePanel : public PagedListPanel<PanelID::AddAlliancePanel, AddAllianceParts> {
//     IMessage Page(int32_t page) override { return CgAllianceList{.page = page}; }
//     IMessage Search(const std::string& keyword) override { return CgAllianceSearch{.keyword = keyword}; }
//     void AddEvent() override {
//       Listen(window->allianceGird, window->inputBtn, window->searchBtn);
//       OnMessage(&AddAlliancePanel::OnPage);            ShowPage(answer.alliances, request);
//       OnMessage(&AddAlliancePanel::OnFound);           ShowFound(answer.alliances, request, "nothing");
//     }
//   };
#pragma once

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/kit/InputField.h"
#include "engine/kit/ScrollView.h"
#include "schema/RecordJson.h"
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
    this->template OnMessage<ME_PlayerDataInitFinish>(&PagedListPanel::AskAgain);
  }
  // There may be more to see, and what there is fills the screen already.
  bool CanBePulled() const { return !isAtEnd && !isSearching && list->scrollView->ShouldMove(); }
  void UpdatePanelData() override {
    input->SetValue("");
    page = 0;
    ShowFirstPage();
  }

  // After the last page comes an empty one, and the last one stays.
  template <class Records, class Request>
  void ShowPage(const Records& records, const Request* request) {
    if (!IsWanted(request)) return;
    const int32_t told = request ? request->page : 1;
    isAtEnd = records.empty();
    if (isAtEnd && told != 1) return;
    page = told;
    isSearching = false;
    list->ShowFromStart(MakeDataList(records));
  }
  template <class Records, class Request>
  void ShowFound(const Records& records, const Request* request, const char* nothingFound) {
    if (!IsWanted(request)) return;
    isSearching = !records.empty();
    if (isSearching) return list->ShowFromStart(MakeDataList(records));
    NoticeUtils::ShowErrorNotice(LocalizationManager::GetContent(nothingFound));
  }

 private:
  void Ask(const IMessage& request) {
    asked = request;
    NetManager::Instance().SendQuestion(asked);
  }
  // Of several answers only the one to the last wish is shown.
  template <class Request>
  bool IsWanted(const Request* request) const {
    return !request || Schema::Equal(*request, asked);
  }
  void ShowFirstPage() { Ask(Page(1)); }
  // A new link brings what the old one owed.
  void AskAgain() { Ask(asked); }
  void OnSearch() { input->Value().empty() ? ShowFirstPage() : Ask(Search(input->Value())); }
  void OnPulled() {
    constexpr float enough = 250;
    const bool isWaiting = NetManager::Instance().IsWaiting(asked);
    if (!isWaiting && !isSearching && list->scrollView->PullBeyondEnd().y >= enough) Ask(Page(page + 1));
  }

  Engine::Ref<UIGridListComponent> list;
  Engine::Ref<Engine::InputField> input;
  IMessage asked;            // last
  int32_t page = 0;          // that is shown
  bool isAtEnd = false;      // no page comes after it
  bool isSearching = false;  // what was found is shown, of which there are no further pages
};

}  // namespace HotFix_Project
