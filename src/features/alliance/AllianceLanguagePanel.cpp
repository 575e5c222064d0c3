// The language in which an alliance talks.
#include "Code/Framework/texts/Localization.h"
#include "engine/kit/Label.h"
#include "features/alliance/AllianceGameData.h"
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
using AllianceLanguage = MetaAllianceItem::AllianceLanguage;

namespace {

// The order of the rows, which is not that of the values: the second row has index 1 but sends 6.
// Row indexes and language numbers must not be mixed up.
constexpr AllianceLanguage languages[] = {AllianceLanguage::AllLanguage, AllianceLanguage::Chanese,
                                          AllianceLanguage::English};

struct LanguageRowParts {
  Ref<Label> languageLabel;
  Ref<Object> chosenMark;
};
class AllianceLanguageItemWindow : public RowOf<LanguageRowParts, AllianceLanguage> {
  void Show(AllianceLanguage& language) override {
    languageLabel->SetText(AllianceUtils::LanguageName(static_cast<int32_t>(language)));
  }
  // Apart from Show, so the mark can move without filling the row again.
  void ShowSelected(bool selected) override { chosenMark->SetActive(selected); }
};

struct AllianceLanguageParts {
  Ref<Label> titleTextLabel, okTextLabel;
  Ref<Object> okBtn;
  RowsOf<AllianceLanguageItemWindow> languageGridList;
};

// A touch only records the language; the server hears of it when the player confirms.
class AllianceChangeLanguagePanel
    : public UIPanel<PanelID::AllianceChangeLanguagePanel, WindowOf<AllianceLanguageParts>> {
  void InitLanguage() override {
    SetTexts({{window->titleTextLabel, "修改联盟语言"}, {window->okTextLabel, "public678"}});
  }
  void AddEvent() override {
    OnRow(window->languageGridList, &AllianceChangeLanguagePanel::Choose);
    OnClick(window->okBtn, &AllianceChangeLanguagePanel::Confirm);
  }
  // The last choice stays.
  void UpdatePanelData() override {
    // The rows must be there before one of them can be marked. Without an earlier choice none is
    // marked.
    window->languageGridList.Show(languages);
    if (!chosen) return;
    // The distance from the start is the row's index, 2 for English. The search always finds
    // something, because chosen is only ever set from a row of this same array.
    const auto* marked = std::ranges::find(languages, *chosen);
    window->languageGridList->SetSelectIndex(static_cast<int32_t>(marked - languages));
  }

  void Choose(AllianceLanguage& language, Object&) { chosen = language; }
  // Without a choice there is a notice and nothing is sent. The panel closes through SendThen, not
  // right after the touch, so it is still open while the request is under way.
  void Confirm() {
    if (!chosen) return NoticeUtils::Refuse("未选择语言");
    SendThen(CgAllianceUpdateLanguage{.language = static_cast<int32_t>(*chosen)},
             &AllianceChangeLanguagePanel::HidePanel);
  }

  // Optional, because the value 0 is a real choice, AllLanguage, and can't stand for none. It is
  // never reset, so it outlives the closing of the panel.
  std::optional<AllianceLanguage> chosen;
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceLanguageProcessor() {
  return std::make_unique<UIProcessor<AllianceChangeLanguagePanel>>();
}

}  // namespace HotFix_Project
