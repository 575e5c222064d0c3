// Recruiting: the gate of the hall, and the price of opening it. Whoever comes in is shown alone.
#include <map>
#include <optional>
#include <set>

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
#include "features/armies/SoldierGameData.h"
#include "features/bag/BagGameData.h"
#include "features/guide/GuideManager.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "features/officials/RecruitResultEffect.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/messages/city.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/map.h"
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

// Orders a recruit from the server and shows what its answer brings: items as notices, a hero at
// the gate. The sub panel switches between two views, ShowGate and ShowHero, and ShowPrice reads
// the costs anew from the game data for both. The processor listens on its own for the same answer
// and tells of the items. When an answer is lost with the link, it compares the player's
// belongings before and after the next login, and sends the difference down the same path as a
// real answer.
constexpr auto recruiting = CommonOfficial::OfficialFunctionType::Recruit;
constexpr int32_t ofHero = 1, ofItem = 3;  // kinds of rewards

struct RecruitParts {
  Ref<Object> startShow, getHeroShow;  // before, and with whoever has come
  Ref<UITextImageComponent> recruitBtn, tenRecruitBtn, againBtn, completeBtn;
  Ref<Label> recruitCount, recruitCount2, tenRecruitCount, collectionName, remainLabel, remainvalueLabel,
      noOfficaleTips, heroName, heroLeads;
  std::vector<Ref<SpriteWidget>> JinbiIcon;  // what the price is paid with
  Ref<StarRow> starArea;
};

class RecruitSubPanel : public UISubPanel<PanelID::RecruitSubPanel, WindowOf<RecruitParts>> {
  void InitLanguage() override {
    SetTexts({{window->recruitBtn->label, "officialName002"},
              {window->againBtn->label, "recruitBtnMore"},
              {window->completeBtn->label, "collect008"},
              {window->collectionName, "levyDescResource"},
              {window->remainLabel, "recruitTextLast"},
              {window->noOfficaleTips, "recruitToastOfficial"}});
    // Greyed, but still with a click handler: AddEvent answers a tap with a refusal, and no order
    // for ten is sent from here.
    window->tenRecruitBtn->SetImageDisable(true);
  }
  void AddEvent() override {
    OnClick(window->recruitBtn, &RecruitSubPanel::Recruit);
    OnClick(window->againBtn, &RecruitSubPanel::Recruit);
    OnClick(window->completeBtn, &RecruitSubPanel::ShowGate);
    OnClick(window->tenRecruitBtn, [] { NoticeUtils::Refuse("heroUpgradeTIp3"); });
    OnMessage(&RecruitSubPanel::OnRecruited);
    // Diamonds may be what pays, so a change of currency redraws the price. Stamina isn't watched
    // here: it is read again when the gate is shown, after an answer and after a new login.
    OnState({State::Player::currencyModule, State::CurrencyModule::currencyMap, State::Any},
            &RecruitSubPanel::ShowPrice);
  }
  void UpdatePanelData() override { ShowGate(); }
  void OnLoggedInAgain() override { ShowPrice(); }  // whoever has just come is still there
  // Also stops the effect's timer, so that no hero steps into the hall after the panel has begun
  // to close.
  void OnPanelAnimHideBefore() override { effect.Dispose(); }

  // What it costs, and whether somebody comes, is the server's to say.
  void Recruit() {
    // The first button and the one for another try both come here, so one pause holds for both.
    if (!pause.IsOver()) return;
    TellGuide();
    NetManager::Instance().SendOrTell(CgRecruit{.single = true});
  }

 public:
  void OnRecruited(const GcRecruit& recruit) {
    pause.Begin();
    // Of several heroes the last one is shown.
    HeroViewModelPtr comer;
    for (const auto& reward : recruit.rewards)
      if (reward->type == ofHero) comer = GameData::Instance().HeroData->GetHeroById(reward->heroId);
    // An answer with items alone leaves comer null. The view then stays as it was, and only the
    // price is redrawn.
    if (comer) ShowHero(*comer);
    ShowPrice();
  }

 private:
  // Takes back all that ShowHero does: the effect, the scene's state, the room's state and the two
  // objects. It also runs whenever the panel is filled, so the panel starts from the gate whatever
  // was shown last.
  void ShowGate() {
    effect.Dispose();
    OfficaleRoomUtils::SetRecruitSceneState(false);
    TellRoom(OpenState::RecruitPanel);
    TellGuide();
    window->startShow->SetActive(true);
    window->getHeroShow->SetActive(false);
    ShowPrice();
  }
  // The official's stamina, and when that is short, or nobody holds the post, diamonds.
  void ShowPrice() {
    const OfficialGameData& officials = *GameData::Instance().OfficialData;
    const MetaSetting& setting = *MetaSetting::Inst();
    window->tenRecruitCount->SetText(
        Format("{0} -{1}", {LocalizationManager::GetContent("Currency1"), setting.recruitCostCutOff}));
    const MetaOfficial* row = MetaOfficial::Get(static_cast<int32_t>(recruiting));
    // Without a row for the post the labels below keep their last text. The price for ten is set
    // before this, as it needs the settings alone.
    if (!row) return;
    const bool isHeld = officials.SpecificOfficialHasHero(recruiting);
    const int64_t stamina =
        isHeld ? officials.GetOfficerInfoByOfficialType(recruiting)->stamina.value_or(0) : 0;
    // Exactly enough is enough. With a unitCost of 20, a stamina of 50 or of 20 gives a price of
    // 20 in stamina; with 19 the price becomes recruitCost, and what is left is counted in
    // diamonds.
    const bool isRested = isHeld && stamina >= row->unitCost;
    const int32_t price = isRested ? row->unitCost : setting.recruitCost;
    const int64_t left =
        isRested ? stamina : GameData::Instance().CurrencyData->GetCurrencyCount(CURRENCY_GIVE_GOLD);
    // One label belongs to each view. Only a price in diamonds can turn bad, because stamina is
    // chosen only when it covers the price.
    for (Label* label : {window->recruitCount.Get(), window->recruitCount2.Get()}) {
      label->SetText(ToText(price));
      label->SetTone(left < price ? Tone::Bad : Tone::Usual);
    }
    for (SpriteWidget* icon : window->JinbiIcon) icon->SetSpriteName(isRested ? "fire" : "icon_gold");
    window->remainvalueLabel->SetText(ToText(left));
  }

  // Also runs while another hero is still on show, after a second try: the effect then starts
  // over, and every text is written again.
  void ShowHero(const HeroViewModel& hero) {
    effect.Show(hero.Id);
    TellRoom(OpenState::RecruitSubPanel);
    window->startShow->SetActive(false);
    window->getHeroShow->SetActive(true);
    window->heroName->SetText(hero.Meta() ? LocalizationManager::GetContent(hero.Meta()->name) : "");
    window->heroName->SetTone(ToneOfRank(hero.Quality()));
    window->starArea->Show(hero.Star);
    // Without a row of the table the name is empty and the category is 0.
    const auto kind = static_cast<SoldierCategory>(hero.Meta() ? hero.Meta()->type : 0);
    window->heroLeads->SetText(LocalizationManager::GetContent(
        "recruitLeads", LocalizationManager::GetContent(SoldierUtils::GetCategoryName(kind)),
        HeroGameData::GetHeroSoldierMax(hero)));
  }
  static void TellRoom(OpenState state) {
    GameFrame::DispatchEvent(ME_UpdateOfficialPanelOpenState{.state = state});
  }
  static void TellGuide() {
    GuideManager::Instance().UpdateGuideInfo({}, GuideTriggerTypeEnum::GUIDE_CLICK_UI);
  }

  RecruitResultEffect effect;
  Pause pause{1.5f};
};

// All that a recruit may add to.
struct Belongings {
  std::set<std::string> heroes;
  std::map<int32_t, int32_t> things;  // how many of each kind

  static Belongings Now() {
    Belongings now;
    for (const HeroViewModelPtr& hero : Heroes().GetHeroList()) now.heroes.insert(hero->Id);
    // The bag may hold one kind in several entries, so they are added up: entries of 5 and 3 make
    // 8.
    for (const ItemViewModelPtr& item : GameData::Instance().BagData->GetMainBagList())
      now.things[item->Meta->id] += item->Count;
    return now;
  }
};

// Recovery goes in steps: a refusal without a description sets isSilent, the next change of the
// link turns that into a snapshot, and the login compares it with the new data. A real answer at
// any step clears both, so that nothing is told twice.
class RecruitProcessor : public UIProcessor<RecruitSubPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &RecruitProcessor::OnRecruited},
            {this, &RecruitProcessor::OnRefused},
            {this, &RecruitProcessor::OnLink},
            On<ME_PlayerDataInitFinish>(this, &RecruitProcessor::FindWhatCame),
            On<GcEyeshotInited>([this] {  // some servers tell of heroes only after the login
              // If the look at ME_PlayerDataInitFinish found something, OnRecruited has dropped
              // the snapshot already, and this second look does nothing.
              FindWhatCame();
              // A snapshot that stayed would make a later login take everything gained since for
              // the fruit of this order.
              before.reset();
            })};
  }

  // Things are told of wherever he is by now.
  void OnRecruited(const GcRecruit& recruit) {
    // FindWhatCame calls this as well, so it must be done with the old snapshot by then.
    before.reset();
    isSilent = false;
    for (const auto& reward : recruit.rewards) {
      // Heroes are passed over here, as the panel shows them.
      const MetaItem* item = reward->type == ofItem ? MetaItem::Get(reward->itemId) : nullptr;
      if (item && reward->amount > 0)
        NoticeUtils::Tell("获得道具:{0} * {1}", LocalizationManager::GetContent(item->name), reward->amount);
    }
  }

  // When the answer is lost with the link, the next login tells as much, also where the player no longer waits for it.
  void OnRefused(const BizReqError& refusal, const CgRecruit&) { isSilent |= refusal.desc.empty(); }
  // The snapshot has to be taken before the login replaces the game data. The exchange lets one
  // silent order take just one, so further changes of the link leave it as it is.
  void OnLink(const ME_NetConnectStateChange&) {
    if (std::exchange(isSilent, false)) before = Belongings::Now();
  }
  void FindWhatCame() {
    if (!before) return;
    GcRecruit answer;
    using Reward = GcRecruit::RecruitReward;
    const Belongings now = Belongings::Now();
    for (const std::string& id : now.heroes)
      if (!before->heroes.contains(id))
        answer.rewards.push_back(Schema::New(Reward{.type = ofHero, .heroId = id}));
    // Only gains count: 3 before and 5 now give 2, while fewer than before give nothing. A kind
    // that wasn't there counts from 0, since the map's operator adds it with that value.
    for (const auto& [id, count] : now.things)
      if (const int32_t more = count - before->things[id]; more > 0)
        answer.rewards.push_back(Schema::New(Reward{.type = ofItem, .amount = more, .itemId = id}));
    // The snapshot stays, so that the look at GcEyeshotInited can still find a hero who is told of
    // late.
    if (answer.rewards.empty()) return;
    OnRecruited(answer);
    // This answer was made here and didn't arrive as a message, so the panel has to be handed it
    // directly.
    if (Get<RecruitSubPanel>().IsShown()) Get<RecruitSubPanel>().OnRecruited(answer);
  }

  bool isSilent = false;             // the server: an answer may still come
  std::optional<Belongings> before;  // the order whose answer was lost
};

}  // namespace

std::unique_ptr<Processor> MakeRecruitProcessor() { return std::make_unique<RecruitProcessor>(); }

}  // namespace HotFix_Project
