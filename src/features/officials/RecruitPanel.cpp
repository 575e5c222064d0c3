// Recruiting: the gate of the hall, and the price of opening it. Whoever comes in is shown alone. A hero may
// also arrive when the player has gone on; then a notice tells of him.
#include <optional>
#include <set>
#include <utility>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/RewardKinds.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "engine/input/TouchRouter.h"
#include "features/armies/SoldierGameData.h"
#include "features/bag/CostButton.h"
#include "features/bag/CostConfirmPanel.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "features/officials/RecruitResultEffect.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/StarRow.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using namespace Game::Meta;
using enum GameCurrencyEnum;

namespace {

constexpr auto recruiting = CommonOfficial::OfficialFunctionType::Recruit;

struct RecruitParts {
  Ref<Object> startShow, getHeroShow;  // before, and with whoever has come
  Ref<UITextImageComponent> recruitBtn, tenRecruitBtn, againBtn, completeBtn;
  Ref<Label> recruitCount, recruitCount2, tenRecruitCount, remainLabel, remainvalueLabel, noOfficaleTips,
      heroName, heroLeads;
  std::vector<Ref<SpriteWidget>> JinbiIcon;  // what the price is paid with
  Ref<StarRow> starArea;
};

class RecruitSubPanel : public UISubPanel<PanelID::RecruitSubPanel, WindowOf<RecruitParts>> {
 public:
  void OnRecruited(const GcRecruit& recruit) {
    constexpr float rest = 1.5f;
    for (UITextImageComponent* button : {window->recruitBtn.Get(), window->againBtn.Get()})
      OfficialViewUtils::LetRest(*button, rest);
    // Of several heroes the last one is shown. Where only things have come, which a notice names, nobody stands there
    // any more.
    HeroViewModelPtr comer;
    for (const auto& reward : recruit.rewards)
      if (auto hero = GameData::Instance().HeroData->GetHeroById(reward->heroId)) comer = hero;
    constexpr const char* consolations[] = {"recruitNobody", "recruitNobody2", "recruitNobody3",
                                            "recruitNobody4", "recruitNobody5"};
    consolation =
        comer || recruit.rewards.empty() ? nullptr : consolations[visits++ % std::size(consolations)];
    comer ? ShowHero(*comer) : ShowGate();
    ShowPrice();
  }

 private:
  void InitLanguage() override {
    SetTexts({{window->recruitBtn->label, "officialName002"},
              {window->againBtn->label, "recruitBtnMore"},
              {window->completeBtn->label, "collect008"}});
    window->tenRecruitBtn->SetImageDisable(true);
  }
  void AddEvent() override {
    OnClick(window->recruitBtn, &RecruitSubPanel::Recruit);
    OnClick(window->againBtn, &RecruitSubPanel::Recruit);
    OnClick(window->completeBtn, &RecruitSubPanel::ShowGate);
    OnClick(window->tenRecruitBtn,
            [] { NoticeUtils::ShowErrorNotice(LocalizationManager::GetContent("heroUpgradeTIp3")); });
    OnMessage(&RecruitSubPanel::OnRecruited);
    OnState({State::Player::currencyModule, State::CurrencyModule::currencyMap, State::Any},
            &RecruitSubPanel::ShowPrice);
  }
  void UpdatePanelData() override {
    consolation = nullptr;
    ShowGate();
  }
  void OnPanelAnimHideBefore() override { effect.Dispose(); }

  // Vigour comes back by itself, diamonds don't.
  void Recruit() {
    const auto& heroes = *GameData::Instance().HeroData;
    if (!costsDiamonds || heroes.GetHeroList().empty()) return OpenGate();
    BuyUtils::AskForPrice(
        {.title = LocalizationManager::GetContent("officialName002"),
         .currencyNeedCount = MetaSetting::Inst()->recruitCost,
         .currencyHaveCount = GameData::Instance().CurrencyData->GetCurrencyCount(CURRENCY_GIVE_GOLD),
         .OnOkAction = OpenGate});
  }
  static void OpenGate() { NetManager::Instance().SendOnce(CgRecruit{.single = true}); }

  void ShowGate() {
    effect.Dispose();
    OfficaleRoomUtils::SetRecruitSceneState(false);
    TellRoom(OpenState::RecruitPanel);
    window->startShow->SetActive(true);
    window->getHeroShow->SetActive(false);
    ShowPrice();
  }
  // The official's stamina, and when that is short, diamonds.
  void ShowPrice() {
    const OfficialGameData& officials = *GameData::Instance().OfficialData;
    const MetaOfficial* row = MetaOfficial::Get(static_cast<int32_t>(recruiting));
    auto official = officials.GetOfficerInfoByOfficialType(recruiting);
    bool hasOfficial = row && officials.SpecificOfficialHasHero(recruiting);
    int64_t stamina = hasOfficial ? official->stamina.value_or(0) : 0;
    bool isRested = hasOfficial && stamina >= row->unitCost;
    // Who taps for the price that he has just seen doesn't pay the other one.
    if (!std::exchange(costsDiamonds, !isRested) && !isRested)
      for (const auto& button : {window->recruitBtn, window->againBtn})
        if (button->object.IsActiveInScene()) TheTouchRouter().CostlyComesUp(button->object);
    const MetaSetting& setting = *MetaSetting::Inst();
    int32_t price = isRested ? row->unitCost : setting.recruitCost;
    int64_t left =
        isRested ? stamina : GameData::Instance().CurrencyData->GetCurrencyCount(CURRENCY_GIVE_GOLD);
    // A lord whom nobody serves yet gets the first one for nothing.
    const bool isShort = left < price && !GameData::Instance().HeroData->GetHeroList().empty();
    for (Label* label : {window->recruitCount.Get(), window->recruitCount2.Get()}) {
      label->SetText(ToText(price));
      label->SetTone(isShort ? Tone::Bad : Tone::Usual);
    }
    for (SpriteWidget* icon : window->JinbiIcon) icon->SetSpriteName(isRested ? "fire" : "icon_gold");
    window->remainvalueLabel->SetText(ToText(left));
    const MetaHero* payer =
        isRested ? GameData::Instance().HeroData->GetMetaHeroByID(*official->heroId) : nullptr;
    window->remainLabel->SetText(
        payer ? LocalizationManager::GetContent("recruitPaidBy", LocalizationManager::GetContent(payer->name))
              : LocalizationManager::GetContent("recruitTextLast"));
    window->tenRecruitCount->SetText(ToText(setting.recruitCostCutOff));
    window->noOfficaleTips->SetText(
        LocalizationManager::GetContent(consolation ? consolation : "recruitToastOfficial"));
    window->noOfficaleTips->object.SetActive(!hasOfficial || consolation);
  }

  void ShowHero(const HeroViewModel& hero) {
    effect.Show(hero.Id);
    TellRoom(OpenState::RecruitSubPanel);
    window->startShow->SetActive(false);
    window->getHeroShow->SetActive(true);
    window->heroName->SetText(hero.Meta() ? LocalizationManager::GetContent(hero.Meta()->name) : "");
    window->heroName->SetTone(ToneOfRank(hero.Quality()));
    window->starArea->Show(hero.Star);
    const auto kind = static_cast<SoldierCategory>(hero.Meta() ? hero.Meta()->type : 0);
    window->heroLeads->SetText(LocalizationManager::GetContent(
        "recruitLeads", LocalizationManager::GetContent(SoldierUtils::GetCategoryName(kind)),
        HeroGameData::GetHeroSoldierMax(hero)));
  }
  static void TellRoom(OpenState state) {
    GameFrame::DispatchEvent(ME_UpdateOfficialPanelOpenState{.state = state});
  }

  RecruitResultEffect effect;
  const char* consolation = nullptr;  // when nobody has stayed; each time another one
  size_t visits = 0;
  bool costsDiamonds = false;
};

class RecruitProcessor : public UIProcessor<RecruitSubPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &RecruitProcessor::OnRecruited},
            {this, &RecruitProcessor::OnUnanswered},
            On<ME_PlayerDataInitFinish>(this, &RecruitProcessor::OnLogin)};
  }

  // A link may be lost before its answer has come. Whoever is there after the next login was paid for. A server that
  // refuses gives a reason.
  void OnUnanswered(const BizReqError& error, const CgRecruit&) {
    if (!error.desc.empty()) return;
    before.emplace();
    for (const HeroViewModelPtr& hero : GameData::Instance().HeroData->GetHeroList())
      before->insert(hero->Id);
  }
  void OnLogin() {
    const auto known = std::exchange(before, std::nullopt);
    if (!known) return;
    GcRecruit recruit;
    for (const HeroViewModelPtr& hero : GameData::Instance().HeroData->GetHeroList())
      if (!known->contains(hero->Id))
        recruit.rewards.push_back(Schema::New(GcRecruit::RecruitReward{.type = ofHero, .heroId = hero->Id}));
    OnRecruited(recruit);
    if (Get<RecruitSubPanel>().isVisiable) Get<RecruitSubPanel>().OnRecruited(recruit);
  }

  void OnRecruited(const GcRecruit& recruit) {
    before.reset();
    for (const auto& reward : recruit.rewards) {
      const MetaItem* item = reward->type == ofItem ? MetaItem::Get(reward->itemId) : nullptr;
      if (item && reward->amount > 0) Tell("获得道具:{0} * {1}", item->name, reward->amount);
      const MetaHero* hero = GameData::Instance().HeroData->GetMetaHeroByID(reward->heroId);
      if (reward->type == ofHero && hero && !Get<RecruitSubPanel>().isVisiable)
        Tell("recruitCame", hero->name, 1);
    }
  }
  static void Tell(const char* key, const std::string& name, int32_t count) {
    NoticeUtils::ShowSimpleNotice(
        LocalizationManager::GetContent(key, LocalizationManager::GetContent(name), count));
  }

  static constexpr int32_t ofHero = 1, ofItem = 3;
  std::optional<std::set<std::string>> before;  // heroes, since a request went without an answer
};

}  // namespace

std::unique_ptr<Processor> MakeRecruitProcessor() { return std::make_unique<RecruitProcessor>(); }

}  // namespace HotFix_Project
