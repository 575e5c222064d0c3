// All alliances, to join one or only to look at them, and the form that founds a new one.
#include "Code/Framework/core/NetManager.h"
#include "config/AllianceTables.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceModules.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PagedListPanel.h"
#include "features/alliance/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/messages/alliance.h"
#include "schema/messages/envelopes.h"
#include "schema/records.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaAllianceSetting;

namespace {

struct AllianceRowParts {
  Ref<SpriteWidget> flagBg, flagIcon;
  Ref<Label> allianceName, alliancePlayerName, alliancePlayerCount, alliancePlayerPlaceCount,
      allianceLanguage;
};

// One row for both lists. Values that the server left out become empty texts or 0.
class AllianceItemRender : public RowOf<AllianceRowParts, MAllianceSimpleInfoData> {
  void Show(MAllianceSimpleInfoData& alliance) override {
    flagBg->SetSpriteName(alliance.banner.value_or(""));
    flagIcon->SetSpriteName(alliance.badge.value_or(""));
    allianceName->SetText(alliance.aliasName.value_or("") + "\n" + alliance.name.value_or(""));
    alliancePlayerName->SetText(alliance.leaderName.value_or(""));
    const int32_t members = alliance.curMember.value_or(0), most = alliance.maxMember.value_or(0);
    alliancePlayerCount->SetText(Format("{0}/{1}", {members, most}));
    // 49/50 is shown as good, 50/50 as bad. Without numbers it is 0/0, which counts as full.
    alliancePlayerCount->SetTone(members < most ? Tone::Good : Tone::Bad);  // has it room for one more?
    alliancePlayerPlaceCount->SetText(ToText(alliance.landSize.value_or(0)));
    const int32_t language = alliance.language.value_or(0);
    allianceLanguage->SetText(AllianceUtils::LanguageName(language));
    allianceLanguage->SetTone(AllianceUtils::IsUnderstood(language) ? Tone::Good : Tone::Usual);
  }
};

struct AddAllianceParts {
  Ref<Label> panelName, searchLabel, createLabel, assLabel;
  Ref<InputField> inputBtn;
  Ref<Object> closeBtn, searchBtn, createAllianceBtn, assAllianceBtn;
  RowsOf<AllianceItemRender> allianceGird;
  std::vector<Ref<Label>> infoGrid;  // the headings of the columns
};

// For who looks for an alliance and for who has one: the latter sees those of the game itself, too.
template <int32_t panelId>
class AllianceListPanel : public PagedListPanel<panelId, AddAllianceParts> {
 protected:
  // Known at compile time from the panel's id. It decides whether the game's own alliances are
  // asked for, which title is shown and whether the two buttons below the list are there.
  static constexpr bool isMember = panelId == PanelID::OtherAllianceInfoPanel;

  IMessage Page(int32_t page) override { return CgAllianceList{.page = page, .withNpc = isMember}; }
  IMessage Search(const std::string& keyword) override { return CgAllianceSearch{.keyword = keyword}; }

  void InitLanguage() override {
    auto& window = *this->window;
    SetTexts({{window.panelName, isMember ? "lianmengText003" : "lianmengText006"},
              {window.searchLabel, "lianmengText007"},
              {window.createLabel, "lianmengText014"},
              {window.assLabel, "lianmengText015"}});
    window.inputBtn->SetDefaultText(LocalizationManager::GetContent("lianmengText019"));
    // In the order of the columns. The loop stops at the shorter of the two, so a window with
    // fewer labels, or with more, is no problem.
    constexpr const char* headings[] = {"lianmengText008", "lianmengText009", "lianmengText010",
                                        "lianmengText011", "lianmengText012", "lianmengText013"};
    for (size_t i = 0; i < std::min(window.infoGrid.size(), std::size(headings)); i++)
      SetTexts({{window.infoGrid[i], headings[i]}});
    // Founding and the other button are only for who has no alliance yet.
    window.createAllianceBtn->SetActive(!isMember);
    window.assAllianceBtn->SetActive(!isMember);
  }
  // What both lists have in common: paging, searching and closing. A derived panel calls this
  // first and then adds its own clicks and messages. The calls need this-> because the base class
  // depends on the template's parameter.
  void AddEvent() override {
    auto& window = *this->window;
    this->Listen(window.allianceGird, window.inputBtn, window.searchBtn);
    this->OnClick(window.closeBtn, &AllianceListPanel::HidePanel);
    this->OnMessage(&AllianceListPanel::OnPage);
    this->OnMessage(&AllianceListPanel::OnFound);
  }
  // An answer can come without a body. The base then gets nullptr in place of a list, here as well
  // as in OnFound, which also hands over the text for a search that found nothing.
  void OnPage(const GcAllianceList* answer) { this->ShowPage(answer ? &answer->alliances : nullptr); }
  void OnFound(const GcAllianceSearch* answer) {
    this->ShowFound(answer ? &answer->alliances : nullptr, "您搜索的联盟还不存在");
  }
};

// The list for a player without an alliance. A click on a row leads to the card from which he can
// apply, and the button to the form for a new one.
class AddAlliancePanel : public AllianceListPanel<PanelID::AddAlliancePanel> {
  void AddEvent() override {
    AllianceListPanel::AddEvent();
    OnRow(window->allianceGird, &AddAlliancePanel::ShowAlliance);
    OnClick(window->createAllianceBtn, [this] { OpenOtherPanel(PanelID::CreateAlliancePanel); });
    OnClick(window->assAllianceBtn, [] { NoticeUtils::Refuse("该功能未开放"); });
    OnMessage(&AddAlliancePanel::OnFounded);
    OnMessage(&AddAlliancePanel::OnApplied);
  }
  void ShowAlliance(MAllianceSimpleInfoData& alliance, Object&) {
    // Has to be set before the card opens, because the card takes what it shows from
    // SelectAlliance.
    TheAllianceData().SelectAlliance = Schema::New(alliance);
    OpenOtherPanel(PanelID::AddAllianceInfoPanel);
  }
  // CreateAlliancePanel listens to the same answer and closes itself; this one goes on to the main
  // panel of the new alliance. Without simpleInfo nothing was founded.
  void OnFounded(const GcAllianceCreate* answer) {
    if (answer && answer->simpleInfo) return OpenOtherPanel(PanelID::AllianceMainPanel, {}, true);
    NoticeUtils::Refuse("联盟创建失败");
  }
  // The card of that alliance tells whether he is in it.
  void OnApplied(const GcAllianceApplyJoin& answer) {
    // With simpleInfo he is a member already and the list has served its purpose. A mere
    // application leaves it open, so he can look at others.
    if (answer.simpleInfo) HidePanel();
  }
};

// The list for a member. It only leads to cards to look at.
class OtherAllianceInfoPanel : public AllianceListPanel<PanelID::OtherAllianceInfoPanel> {
  void AddEvent() override {
    AllianceListPanel::AddEvent();
    OnRow(window->allianceGird, &OtherAllianceInfoPanel::ShowAlliance);
    OnClick(window->inputBtn, [this] { window->inputBtn->SetValue(""); });
  }
  void ShowAlliance(MAllianceSimpleInfoData& alliance, Object&) {
    // Kept apart from SelectAlliance, so that looking at an alliance doesn't change the one chosen
    // for joining.
    TheAllianceData().OtherPanelSelectData = Schema::New(alliance);
    OpenOtherPanel(PanelID::LookOtherAllianceInfoPanel);
  }
};

// createBtn has two texts, the word and the price under valueText.
struct CreateAllianceParts {
  Ref<Label> panelName, allianceName, nameError, allianceDec;
  Ref<InputField> allianceInput, allianceDecInput;
  Ref<Object> closeBtn;
  Ref<UITextImageComponent> canelBtn;
  Ref<UIKeyValueTextComponent> createBtn;
};

// The form for a new alliance. Create checks the name and the gold on this side, sends the request
// and leaves the form open; OnFounded closes it once the server has agreed.
class CreateAlliancePanel : public UIPanel<PanelID::CreateAlliancePanel, WindowOf<CreateAllianceParts>> {
  void InitLanguage() override {
    SetTexts({{window->panelName, "lianmengText014"},
              {window->allianceName, "lianmengText009"},
              {window->nameError, "lianmengText020"},
              {window->allianceDec, "lianmengText021"},
              {window->canelBtn->label, "heroText002"},
              {window->createBtn->keyText, "lianmengText022"}});
    window->allianceInput->SetDefaultText(LocalizationManager::GetContent("lianmengText019"));
    window->allianceDecInput->SetDefaultText(LocalizationManager::GetContent("allianceDeclarationHint"));
  }
  void AddEvent() override {
    OnClick(window->closeBtn, &CreateAlliancePanel::HidePanel);
    OnClick(window->canelBtn, &CreateAlliancePanel::HidePanel);
    OnClick(window->createBtn, &CreateAlliancePanel::Create);
    OnMessage(&CreateAlliancePanel::OnFounded);
  }
  // Empties what was typed before and shows the price, in the bad tone when the gold doesn't
  // suffice. The button can be pressed even then, and Create refuses.
  void UpdatePanelData() override {
    window->allianceInput->SetValue("");
    window->allianceDecInput->SetValue("");
    window->createBtn->valueText->SetText(ToText(MetaAllianceSetting::Inst()->createConsume));
    window->createBtn->valueText->SetTone(CanPay() ? Tone::Usual : Tone::Bad);
  }
  // Having exactly the price is enough: at a price of 500, 500 passes and 499 doesn't. The colour
  // of the price and the check in Create both rest on this, so they agree.
  static bool CanPay() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD) >=
           MetaAllianceSetting::Inst()->createConsume;
  }

  void Create() {
    const std::string& name = window->allianceInput->Value();
    // The name is checked before the gold. A bad one is emptied, while the declaration stays as it
    // was typed.
    if (!AllianceUtils::IsName(name)) {
      window->allianceInput->SetValue("");
      return NoticeUtils::Refuse("字符不合法");
    }
    if (!CanPay()) return NoticeUtils::Refuse("金币不足");
    // isFounding first takes what SendOrTell returns, and the handler may take it back later. The
    // handler holds nothing of the panel, so it doesn't matter whether the form is still open by
    // then.
    TheAllianceData().isFounding = NetManager::Instance().SendOrTell(
        CgAllianceCreate{.name = name, .declaration = window->allianceDecInput->Value()},
        [](const Game::Net::Msg::BizMsg& answer) {
          // Silence and a lost link give no reason: he may have founded it.
          const auto refusal = answer.Body.As<BizReqError>();
          // The mark stays when the answer is a BizReqError with an empty desc. A refusal with
          // words, or a body of another kind, ends it.
          if (!refusal || !refusal->desc.empty()) TheAllianceData().isFounding = false;
        });
  }
  void OnFounded(const GcAllianceCreate* answer) {
    // Only success closes the form. After a failure the player's text is still there to be
    // changed.
    if (answer && answer->simpleInfo) return HidePanel();
    NoticeUtils::Refuse("联盟创建失败");
  }
};

}  // namespace

ProcessorList AddAllianceModule::ListProcessors() {
  using Lists = UIProcessor<AddAlliancePanel, OtherAllianceInfoPanel, CreateAlliancePanel>;
  return New(std::unique_ptr<Processor>(std::make_unique<Lists>()), MakeAllianceCards());
}

}  // namespace HotFix_Project
