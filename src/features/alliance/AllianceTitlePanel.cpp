// What the five ranks of an alliance are called. A field that stays empty keeps its title.
#include <set>

#include "Code/Framework/texts/Localization.h"
#include "engine/kit/InputField.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PanelID.h"
#include "schema/messages/alliance.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

// What was typed is kept here and not only in the input field, so that it outlasts the row that
// shows it and Confirm can read it.
struct AllianceRankNameViewModel {
  int32_t Rank = 0;
  std::string Name;
  std::string Typed = "";
};

struct TitleRowParts {
  Ref<SpriteWidget> rankImg;
  Ref<Label> oldTitleTextLabel, oldTitleLabel;
  Ref<InputField> inputBtn;
};
class AllianceTitleItemWindow : public RowOf<TitleRowParts, AllianceRankNameViewModel> {
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    inputBtn->SetDefaultText(LocalizationManager::GetContent("allianceNewTitle"));
    // The handler is set once for the row and asks for the record at each change, because the row
    // may show another rank by then, or none.
    inputBtn->onChange.Set([this](InputField& field) {
      if (AllianceRankNameViewModel* rank = ItemRecord()) rank->Typed = field.Value();
    });
  }
  void Show(AllianceRankNameViewModel& rank) override {
    rankImg->SetSpriteName(AllianceUtils::GetRankSpriteByType(rank.Rank));
    oldTitleTextLabel->SetText(AllianceUtils::GetOldTextLabelByType(rank.Rank));
    oldTitleLabel->SetText(rank.Name);
    // The field gets back what was typed for this rank; otherwise it would still hold the text of
    // the rank shown before.
    inputBtn->SetValue(rank.Typed, false);
  }
};

struct AllianceTitleParts {
  Ref<Label> titleTextLabel, hintTextLabel, okTextLabel;
  Ref<Object> okBtn;
  RowsOf<AllianceTitleItemWindow> inputGridList;
};

class AllianceTitlePanel : public UIPanel<PanelID::AllianceTitlePanle, WindowOf<AllianceTitleParts>> {
  void InitLanguage() override {
    SetTexts({{window->titleTextLabel, "修改联盟称谓"},
              {window->hintTextLabel, "新的称谓可以输入3-10个字符，只能是字母、数字或者空格"},
              {window->okTextLabel, "public678"}});
  }
  void AddEvent() override {
    OnClick(window->okBtn, &AllianceTitlePanel::Confirm);
    OnMessage(&AllianceTitlePanel::ShowTitles);
  }
  void UpdatePanelData() override {
    // Opening the panel starts afresh: with the ranks, the typed titles go as well.
    ranks.clear();
    window->inputGridList.Show(ranks);
    Ask(CgAllianceRankName{});
  }

  void ShowTitles(const GcAllianceRankName& answer) {
    if (answer.rankNames.Empty()) return;
    const auto written = std::exchange(ranks, {});  // stays, also when it is asked again
    // Ranks run from 5 down to 1, so ranks.size() is the place of the same rank in the earlier
    // list: 0 for rank 5, 4 for rank 1. It is read before the new record is added. Whoever changes
    // this order must keep both lists alike.
    for (int32_t rank = 5; rank >= 1; rank--)
      ranks.push_back(std::make_shared<AllianceRankNameViewModel>(
          rank, answer.rankNames.Get(rank), written.empty() ? "" : written[ranks.size()]->Typed));
    window->inputGridList.Show(ranks);
  }

  void Confirm() {
    // Before the titles have come there is nothing to confirm, so they are asked for again.
    if (ranks.empty()) return UpdatePanelData();
    CgAllianceUpdateRankName request;
    std::set<std::string> titles;
    for (const auto& rank : ranks) {
      // Only newly typed titles are tested. An old one is sent on as it is, even if it breaks the
      // rule.
      if (!rank->Typed.empty() && !AllianceUtils::IsRankTitle(rank->Typed))
        return NoticeUtils::Refuse("输入的名称不合法");
      const std::string& title = rank->Typed.empty() ? rank->Name : rank->Typed;
      request.rankNames.Set(rank->Rank, title);
      titles.insert(title);
    }
    // Titles are compared as they would be afterwards, old and new together. If rank 3 is "Elder"
    // and the same is typed for rank 4, four titles remain for five ranks and nothing is sent.
    // Exchanging two titles is allowed.
    if (titles.size() < ranks.size()) return NoticeUtils::Refuse("不能有相同的命名");
    SendThen(request, &AllianceTitlePanel::HidePanel);
  }

  std::vector<std::shared_ptr<AllianceRankNameViewModel>> ranks;  // the highest first
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceTitleProcessor() {
  return std::make_unique<UIProcessor<AllianceTitlePanel>>();
}

}  // namespace HotFix_Project
