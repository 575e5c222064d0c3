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

template <int32_t panelId>
class AllianceCard : public UIPanel<panelId, WindowOf<AllianceCardParts>> {
 protected:
  void InitLanguage() override {
    constexpr bool isOther = panelId == PanelID::LookOtherAllianceInfoPanel;
    SetTexts({{this->window->panelName, isOther ? "其他联盟" : "联盟信息"},
              {this->window->addAllianceLabel, "lianmengText006"}});
    this->window->assAllianceBtn->SetActive(panelId == PanelID::AddAllianceInfoPanel);
  }
  void ShowAlliance(const AllianceGameData::Summary& alliance) {
    if (!alliance) return;
    const std::string lines[] = {
        LocalizationManager::GetContent("[{0}]{1}", alliance->aliasName.value_or(""),
                                        alliance->name.value_or("")),
        LocalizationManager::GetContent("public328", alliance->leaderName.value_or("")),
        AllianceUtils::Fact("lianmengText012", ToText(alliance->landSize.value_or(0))),
        AllianceUtils::Fact("联盟成员", Format("{0}/{1}", {alliance->curMember.value_or(0),
                                                           alliance->maxMember.value_or(0)})),
        AllianceUtils::Fact("lianmengText013", AllianceUtils::LanguageName(alliance->language.value_or(0)))};
    auto& labels = this->window->allianceInfoGrid;
    for (size_t i = 0; i < std::min(labels.size(), std::size(lines)); i++) labels[i]->SetText(lines[i]);
    this->window->banner->SetSpriteName(alliance->banner.value_or(""));
    this->window->badge->SetSpriteName(alliance->badge.value_or(""));
    this->window->inputLabel->SetText(alliance->declaration.value_or(""));
  }
};

class AddAllianceInfoPanel : public AllianceCard<PanelID::AddAllianceInfoPanel> {
  void AddEvent() override {
    OnClick(window->assAllianceBtn, &AddAllianceInfoPanel::Apply);
    OnMessage(&AddAllianceInfoPanel::OnApplied);
  }
  void UpdatePanelData() override { ShowAlliance(TheAllianceData().SelectAlliance); }

  void Apply() {
    const auto& alliance = TheAllianceData().SelectAlliance;
    if (!alliance) return;
    if (alliance->curMember.value_or(0) >= alliance->maxMember.value_or(0))
      return NoticeUtils::Refuse("该联盟人数已满");
    NetManager::Instance().SendOrTell(CgAllianceApplyJoin{
        .id = alliance->id.value_or(""), .message = LocalizationManager::GetContent("联盟申请")});
  }
  // Without an answer's body its leaders will decide.
  void OnApplied(const GcAllianceApplyJoin* answer) {
    const bool hasJoined = answer && answer->simpleInfo;
    NoticeUtils::Refuse(hasJoined ? "已加入联盟" : "已提交申请");
    if (hasJoined) HidePanel();
  }
};

class MyselfAllianceInfoPanel : public AllianceCard<PanelID::MySelfAllianceInfoPanel> {
  void AddEvent() override { OnMessage(&MyselfAllianceInfoPanel::OnEntered); }
  void UpdatePanelData() override { Ask(CgAllianceEnter{}); }
  void OnEntered(const GcAllianceEnter& answer) { ShowAlliance(answer.simpleInfo); }
};

class LookOtherAllianceInfoPanel : public AllianceCard<PanelID::LookOtherAllianceInfoPanel> {
  void UpdatePanelData() override { ShowAlliance(TheAllianceData().OtherPanelSelectData); }
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceCards() {
  return std::make_unique<
      UIProcessor<AddAllianceInfoPanel, MyselfAllianceInfoPanel, LookOtherAllianceInfoPanel>>();
}

}  // namespace HotFix_Project
