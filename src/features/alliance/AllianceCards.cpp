// What is told of one alliance: of that which the player may join, of his own, and of any other.
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PanelID.h"
#include "schema/messages/alliance.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct AllianceCardParts {
  Ref<Label> panelName, addAllianceLabel, inputLabel;
  Ref<SpriteWidget> banner, badge;
  Ref<Object> assAllianceBtn;                // only who may join has it
  std::vector<Ref<Label>> allianceInfoGrid;  // name, leader, lands, members, language
};

// What all cards share: the texts and how an alliance is laid out. A derived card only decides
// where the alliance comes from and when it is shown.
template <int32_t panelId>
class AllianceCard : public UIPanel<panelId, WindowOf<AllianceCardParts>> {
 protected:
  void InitLanguage() override {
    constexpr bool isOther = panelId == PanelID::LookOtherAllianceInfoPanel;
    SetTexts({{this->window->panelName, isOther ? "其他联盟" : "联盟信息"},
              {this->window->addAllianceLabel, "lianmengText006"}});
    // Visible in one of the cards only, so the others need no click for it.
    this->window->assAllianceBtn->SetActive(panelId == PanelID::AddAllianceInfoPanel);
  }
  void ShowAlliance(const AllianceGameData::Summary& alliance) {
    // Nothing chosen or nothing answered leaves the card as it was.
    if (!alliance) return;
    // In the order of the labels in allianceInfoGrid, which are filled by position. A new line
    // here needs its label at the same place there.
    const std::string lines[] = {
        LocalizationManager::GetContent("[{0}]{1}", alliance->aliasName.value_or(""),
                                        alliance->name.value_or("")),
        LocalizationManager::GetContent("public328", alliance->leaderName.value_or("")),
        AllianceUtils::Fact("lianmengText012", ToText(alliance->landSize.value_or(0))),
        AllianceUtils::Fact("联盟成员", Format("{0}/{1}", {alliance->curMember.value_or(0),
                                                           alliance->maxMember.value_or(0)})),
        AllianceUtils::Fact("lianmengText013", AllianceUtils::LanguageName(alliance->language.value_or(0)))};
    auto& labels = this->window->allianceInfoGrid;
    // Stops at the shorter one, so a window with fewer labels leaves out the last lines.
    for (size_t i = 0; i < std::min(labels.size(), std::size(lines)); i++) labels[i]->SetText(lines[i]);
    this->window->banner->SetSpriteName(alliance->banner.value_or(""));
    this->window->badge->SetSpriteName(alliance->badge.value_or(""));
    this->window->inputLabel->SetText(alliance->declaration.value_or(""));
  }
};

// One that was chosen from a list. That lies behind its card, which follows when the list is told anew.
template <int32_t panelId, AllianceGameData::Summary AllianceGameData::* chosen>
class ChosenAllianceCard : public AllianceCard<panelId> {
 protected:
  // The card listens to the same answers as the list behind it, both for pages and for searches.
  void AddEvent() override {
    this->OnMessage(&ChosenAllianceCard::OnPage);
    this->OnMessage(&ChosenAllianceCard::OnFound);
  }
  // chosen points to a field of the shared alliance data. The list sets that field before it opens
  // the card, so no request is needed.
  void UpdatePanelData() override { this->ShowAlliance(TheAllianceData().*chosen); }

 private:
  void OnPage(const GcAllianceList& answer) { Follow(answer.alliances); }
  void OnFound(const GcAllianceSearch& answer) { Follow(answer.alliances); }
  // Looks for the shown alliance by its id and puts the newer data in its place. If a page of 20
  // doesn't contain it, the old data stays. Both pointers are tested before the ids, since an
  // entry of the list or the choice itself may be empty.
  void Follow(const std::vector<AllianceGameData::Summary>& list) {
    // A reference, so the assignment below changes the shared choice and not just a copy.
    AllianceGameData::Summary& shown = TheAllianceData().*chosen;
    for (const auto& alliance : list)
      if (alliance && shown && alliance->id == shown->id) shown = Schema::New(*alliance);
    UpdatePanelData();
  }
};

// The card with the button to apply. It sends the application and tells what became of it.
class AddAllianceInfoPanel
    : public ChosenAllianceCard<PanelID::AddAllianceInfoPanel, &AllianceGameData::SelectAlliance> {
  void AddEvent() override {
    // Without this call the card would no longer follow the list.
    ChosenAllianceCard::AddEvent();
    OnClick(window->assAllianceBtn, &AddAllianceInfoPanel::Apply);
    OnMessage(&AddAllianceInfoPanel::OnApplied);
  }

  void Apply() {
    const auto& alliance = TheAllianceData().SelectAlliance;
    if (!alliance) return;
    // A full alliance is refused without asking the server: 50 of 50 is full, and so is one whose
    // numbers are missing, as 0 of 0.
    if (alliance->curMember.value_or(0) >= alliance->maxMember.value_or(0))
      return NoticeUtils::Refuse("该联盟人数已满");
    NetManager::Instance().SendOrTell(CgAllianceApplyJoin{
        .id = alliance->id.value_or(""), .message = LocalizationManager::GetContent("联盟申请")});
  }
  // Without an answer's body its leaders will decide.
  void OnApplied(const GcAllianceApplyJoin* answer) {
    // simpleInfo comes only with a player who is in at once. Then the card closes, and
    // AddAlliancePanel closes on the same answer; otherwise both stay open.
    const bool hasJoined = answer && answer->simpleInfo;
    NoticeUtils::Refuse(hasJoined ? "已加入联盟" : "已提交申请");
    if (hasJoined) HidePanel();
  }
};

// The player's own alliance. It isn't chosen from a list, so it is asked for with each update and
// drawn when the answer arrives.
class MyselfAllianceInfoPanel : public AllianceCard<PanelID::MySelfAllianceInfoPanel> {
  void AddEvent() override { OnMessage(&MyselfAllianceInfoPanel::OnEntered); }
  void UpdatePanelData() override { Ask(CgAllianceEnter{}); }
  void OnEntered(const GcAllianceEnter& answer) { ShowAlliance(answer.simpleInfo); }
};

using LookOtherAllianceInfoPanel =
    ChosenAllianceCard<PanelID::LookOtherAllianceInfoPanel, &AllianceGameData::OtherPanelSelectData>;

}  // namespace

// The three cards share one processor, which AddAllianceModule lists beside that of its own
// panels.
std::unique_ptr<Processor> MakeAllianceCards() {
  return std::make_unique<
      UIProcessor<AddAllianceInfoPanel, MyselfAllianceInfoPanel, LookOtherAllianceInfoPanel>>();
}

}  // namespace HotFix_Project
