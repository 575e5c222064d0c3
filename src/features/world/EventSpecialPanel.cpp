/*
 * Lets the player pick one of several choices at a map event and sends the pick to the server. The
 * panel reads the army from its open data, waits until the window stands, and then fills the grid
 * with cards sorted by option. Cards report taps through item events, the panel keeps which one is
 * selected, and the button sends it and starts the closing animation. The award comes back later
 * as a message, which the processor turns into a notice and flying rewards without touching the
 * panel. CostOf and CanPay decide on prices for the cards, the button and the notice alike.
 */
#include "features/world/EventSpecialPanel.h"

#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "config/HeroTables.h"
#include "config/MapTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/scene/Tween.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierGameData.h"
#include "features/bag/BagGameData.h"
#include "features/bag/BagUtils.h"
#include "features/resources/CurrencyGameData.h"
#include "features/resources/CurrencyUtils.h"
#include "features/rewards/RewardUtils.h"
#include "model/GameData.h"
#include "schema/messages/battle.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/dialogs/TipsBubble.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/UIManager.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/widgets/ItemIcons.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaInitialNpc;
using Game::Meta::MetaNodeEvent;
using Game::Meta::MetaNodeEventSpecial;
using EventType = MetaNodeEventSpecial::EventTypeEnum;

namespace {

// One card's data. The panel writes `isSelect` and the card reads it in Show; `meta` points to an
// option of the tables and is not owned.
struct EventSpecialViewModel {
  const MetaNodeEventSpecial* meta;
  bool isSelect = false;
};

// What an exchange asks for; none for other choices.
RewardPtr CostOf(const MetaNodeEventSpecial& option) {
  if (option.EventType() != EventType::Event_Exchange) return nullptr;
  return RewardUtils::GetReward(option.ExchangeEventNeedItemId, option.ExchangeEventNeedItemCount,
                                option.ExchangeType);
}

// Choices that are no exchange cost nothing and can be taken at once. Holding exactly the price is
// enough.
bool CanPay(const MetaNodeEventSpecial& option) {
  if (option.EventType() != EventType::Event_Exchange) return true;
  const GameData& player = GameData::Instance();
  int32_t id = option.ExchangeEventNeedItemId;
  // The same id field means a currency when the price is a resource, and otherwise an item in the
  // bag.
  int64_t held = option.ExchangeType == RewardTypeEnum::REWARD_RESOURCE
                     ? player.CurrencyData->GetCurrencyCount(static_cast<GameCurrencyEnum>(id))
                     : player.BagData->GetItemCount(id);
  return held >= option.ExchangeEventNeedItemCount;
}

// Travels as the parameter of a custom item event. The panel casts it back to exactly this type,
// so a plain number sent instead would be ignored.
enum EventSpecialOperationTypeEnum : int32_t { SHOW_REWARD_DETAIL, SHOW_CONSUME_DETAIL };

struct EventSpecialItemParts {
  Ref<SpriteWidget> texture, optionIcon, rewardQuality, soldierType;
  Ref<Label> choiceLabel, descLabel, rewardCountLabel, rewardNameLabel, soldierCount, soldierLevel,
      soldierPower;
  Ref<UIKevValueSpriteTextComponent> iconProp;
  Ref<ItemSpriteShow> reward;
  Ref<Object> rewardCollider, soldierNewDisplay, selectBG;
};

// A choice, as a card.
class EventSpecialItemData : public RowOf<EventSpecialItemParts, EventSpecialViewModel> {
 public:
  // Set anew at each Show, and null when the choice has no reward to preview or asks no price. The
  // panel reads them through the row when a detail is tapped, and relies on the click handlers
  // having checked them.
  RewardPtr preview, cost;

  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    // Set once here, since the text is the same for each choice; Show merely switches the label on
    // or off.
    descLabel->SetText(LocalizationManager::GetContent("uiCommonTextNoPay"));
    icon.Init(iconProp->icon, iconAtlases);
    TouchEvents::Of(*rewardCollider).Click.Set({this, &EventSpecialItemData::OnClickReward});
    TouchEvents::Of(iconProp->icon->object).Click.Set({this, &EventSpecialItemData::OnClickCost});
  }

 protected:
  void Show(EventSpecialViewModel& option) override {
    const MetaNodeEventSpecial& meta = *option.meta;
    selectBG->SetActive(option.isSelect);
    choiceLabel->SetText(LocalizationManager::GetContent(meta.optionDes));
    if (const char* sprite = meta.GetOptionIcon()) optionIcon->SetSpriteName(sprite);
    if (const char* sprite = meta.GetBgSprite()) texture->SetSpriteName(sprite);
    cost = CostOf(meta);
    bool isFight = meta.EventType() == EventType::Event_Attack;
    // The icon line serves a fight's chances or an exchange's price. A choice has one type, so the
    // two never compete for it, and what is neither shows the "no pay" label instead.
    iconProp->object.SetActive(isFight || cost);
    descLabel->object.SetActive(!isFight && !cost);
    // For a fight `param1` is the enemy's id. Text that is no number becomes 0.
    if (isFight) ShowFight(MetaInitialNpc::Get(ParseInt32(meta.param1).value_or(0)));
    if (cost)
      ShowProp(cost->Icon(), "uiCommonTextPay",
               meta.ExchangeType == RewardTypeEnum::REWARD_RESOURCE
                   ? ResourceUtils::GetResourceShowStr(cost->Count)
                   : ToText(cost->Count),
               CanPay(meta) ? Tone::Text : Tone::Bad);
    ShowReward(meta);
  }
  void ShowSelected(bool) override {}  // the panel says which one is chosen

 private:
  // The icon line may show a resource, an item or the power sign of a fight, so the sprite is
  // looked for in several atlases.
  static constexpr const char* iconAtlases[] = {UIAtlasConst::ICON01, UIAtlasConst::ICON02,
                                                UIAtlasConst::ITEM1, UIAtlasConst::ITEM2};

  void ShowProp(const std::string& sprite, const char* key, const std::string& value, Tone tone) {
    icon.SetSpriteName(sprite);
    iconProp->keyLabel->SetText(LocalizationManager::GetContent(key));
    iconProp->valueLable->SetText(value);
    iconProp->valueLable->SetTone(tone);
  }
  // How the army would fare.
  void ShowFight(const MetaInitialNpc* enemy) {
    if (!enemy) Debug::LogError("The choice's enemy is not in the tables");
    int64_t power = enemy ? enemy->totalPower : 0;
    // The panel stores the army's power as the grid's context. The pointer form of any_cast gives
    // null for another type instead of throwing, and then the own power counts as 0.
    const int64_t* context = ItemHost() ? std::any_cast<int64_t>(&ItemHost()->ItemContext()) : nullptr;
    int64_t own = context ? *context : 0;
    const char* chance = "uiCommonTextBattleICanWin";
    Tone tone = Tone::Good;
    // Against an enemy of 1000, an army of 2000 or more can win, 1000 to 1999 is hardcore, and
    // below 1000 is a nightmare.
    if (own < 2 * power) {
      chance = own < power ? "uiCommonTextBattleNightmare" : "uiCommonTextBattleHardcore";
      tone = own < power ? Tone::Bad : Tone::Text;
    }
    ShowProp("menu_icon_zdl", chance, ResourceUtils::GetResourceShowStr(power), tone);
  }
  // Three cases: no preview hides the reward's parts, soldiers use a display of their own with
  // type, level and power, and anything else shows icon, name, quality and count. The switches are
  // set both ways, because a card may have shown another kind before.
  void ShowReward(const MetaNodeEventSpecial& meta) {
    auto shown = meta.GetPreviewReward();
    preview = shown ? RewardUtils::GetReward(shown->item, shown->count, shown->type) : nullptr;
    reward->object.SetActive(preview != nullptr);
    rewardQuality->object.SetActive(preview != nullptr);
    auto* soldiers = dynamic_cast<SoldierRewardInfo*>(preview.get());
    // Stays null for soldiers without a table entry too, and these are then shown like an ordinary
    // reward.
    const Game::Meta::MetaSoldier* kind = soldiers ? soldiers->Meta() : nullptr;
    soldierNewDisplay->SetActive(kind != nullptr);
    rewardNameLabel->object.SetActive(preview && !kind);
    rewardCountLabel->object.SetActive(preview && !kind);
    if (!preview) return reward->ResetShowInfo();
    if (!kind)
      return RewardUtils::UpdateRewardShowInfo(
          preview.get(),
          {.icon = reward, .name = rewardNameLabel, .quality = rewardQuality, .count = rewardCountLabel});
    // Only the icon is handed over here; the soldiers' own labels are filled below.
    RewardUtils::UpdateRewardShowInfo(preview.get(), {.icon = reward});
    soldierType->SetSpriteName(SoldierUtils::GetSoldierTypeIcon(static_cast<SoldierCategory>(kind->type)));
    soldierCount->SetText(ToText(preview->Count));
    soldierLevel->SetText(StringUtils::GetRomanNumber(kind->level));
    // Multiplied before the fraction is cut off: 100 soldiers of 2.5 make 250, where cutting first
    // would give 200.
    soldierPower->SetText(ResourceUtils::GetResourceShowStr(
        static_cast<int64_t>(SoldierViewModel(kind->id).power * static_cast<double>(preview->Count))));
  }

  void OnClickReward(Object&) {
    if (preview) Tell(ItemDataConst::ITEM_EVENT_CUSTOM, SHOW_REWARD_DETAIL);
  }
  void OnClickCost(Object&) {
    if (cost) Tell(ItemDataConst::ITEM_EVENT_CUSTOM, SHOW_CONSUME_DETAIL);
  }

  UIAtlasSpriteWrapper icon{nullptr};
};

struct EventSpecialParts {
  Ref<Label> titleLabel, descLabel;
  RowsOf<EventSpecialItemData> grid;
  Ref<UITextImageComponent> triggerBtn;
};

class EventSpecialPanel : public UIPanel<PanelID::EventSpecialPanel, WindowOf<EventSpecialParts>> {
  void AddEvent() override {
    OnEvent(window->grid, &UIGridListComponent::OnItemEventAction,
            &EventSpecialPanel::OnEventSpecialItemEvent);
    OnEvent(window->grid, &UIGridListComponent::OnValidateDataDoneAction, &EventSpecialPanel::PlayShowAnim);
    OnClick(window->triggerBtn, &EventSpecialPanel::OnClickEventBtn);
  }

  void UpdatePanelData() override {
    auto* army = OpenData<ArmyViewModel>();
    // Shared, so the army's data stays alive for as long as the panel needs it.
    armyData = army ? army->ArmyData : nullptr;
    event = armyData ? MetaNodeEvent::Get(armyData->eventMetaId.value_or(0)) : nullptr;
    if (!event) Debug::LogError("The army stands at no event that the tables know");
    window->titleLabel->SetText(event ? LocalizationManager::GetContent(event->title) : "");
    window->descLabel->SetText(event ? LocalizationManager::GetContent(event->specialDes) : "");
    // Must be an int64_t, also when there is no army, because the cards cast the context to that
    // very type. It is set before the choices arrive, as the cards read it while they are shown.
    window->grid->SetItemContext(army ? PowerOf(*army) : int64_t{0});
    // The cards' objects are used again, and a tween still running from the last opening would go
    // on moving them.
    for (const ItemDataPtr& row : window->grid->ItemList()) KillTweens(row->Obj());  // of the choice before
    // Left empty until the window stands; OnPanelAnimShowAfter brings the choices.
    window->grid->SetDataList(nullptr);
    isChoosing = hasFlownIn = false;
    selected = -1;
    UpdateBtnShow();
  }

  // The army may have gone on.
  void OnLoggedInAgain() override {
    // An army without an event has nothing left to choose, so the screen closes.
    if (!armyData || armyData->eventId.value_or("").empty()) return HidePanel();
    // While the closing animation runs the cards are left alone, since it hides the panel by
    // itself. Otherwise they are shown again with the same selection.
    if (!isChoosing) UpdateSelectItemData(selected);
  }

  static int64_t PowerOf(const ArmyViewModel& army) {
    const ArmyGameData::Soldiers none;
    const auto& soldiers = army.ArmyData && army.ArmyData->soldiers ? army.ArmyData->soldiers->datas : none;
    return static_cast<int64_t>(GameData::Instance().ArmyData->CalculateFightNum(army, soldiers));
  }

  // The choices come once the window stands.
  void OnPanelAnimShowAfter() override {
    // The event's `param1` names the group of its choices. Without an event or a known group the
    // grid stays empty, and so the button stays hidden.
    auto* group =
        event ? MetaNodeEventSpecial::GetEventSpecialListByGroupId(ParseInt32(event->param1).value_or(0))
              : nullptr;
    if (!group) return;
    // A copy, because sorting must not reorder the list that belongs to the tables.
    std::vector<const MetaNodeEventSpecial*> options = *group;
    std::ranges::stable_sort(options, {}, &MetaNodeEventSpecial::optionId);
    std::vector<EventSpecialViewModel> choices;
    for (const MetaNodeEventSpecial* option : options) choices.push_back({option});
    window->grid.Show(choices);
  }
  void OnPanelAnimHideBefore() override { tips.HidePanel(); }

  // Null for an index outside the list or while there is no list. Callers lean on this: -1 means
  // nothing is selected, and the loop in UpdateSelectItemData ends at the first null.
  EventSpecialViewModel* Choice(int32_t index) const {
    const ItemDataList& all = window->grid->DataList();
    if (!all || index < 0 || index >= static_cast<int32_t>(all->size())) return nullptr;
    return (*all)[index].As<EventSpecialViewModel>();
  }

  // From the left lower corner, one after another.
  void PlayShowAnim() {
    // The flight runs once for each filling of the grid. The exchange marks it as done and tells
    // whether it was already; with no choices yet the mark is taken back, so the first validation
    // that finds cards still lets them fly.
    if (std::exchange(hasFlownIn, true) || !Choice(0)) {
      hasFlownIn = Choice(0) != nullptr;
      return;
    }
    const UIManager& screen = *UIManager::GetInst();
    // Half the screen to the left and down. It is added to each card's own place, so the cards
    // keep their distances while they come in.
    Vector3 corner(-screen.uiWidth / 2, -screen.uiHeight / 2, 0);
    float delay = 0;
    for (const ItemDataPtr& row : window->grid->ItemList()) {
      // Rows without a choice are passed over and take no share of the delay.
      if (!row->Data()) continue;
      Object& card = *row->Obj();
      // Read before the card is moved away, as it is where the tween must bring it back to.
      Vector3 place = card.LocalPosition();
      card.SetLocalPosition(place + corner);
      card.SetLocalAngles({0, 0, -120});
      card.SetLocalScale(Vector3(0.2f));
      MoveLocal(card, place, 0.5f).SetDelay(delay).SetEase(Ease::OutQuart);
      RotateLocal(card, Vector3(0), 0.5f).SetDelay(delay).SetEase(Ease::OutQuart);
      ScaleTo(card, 1, 0.5f).SetDelay(delay).SetEase(Ease::InOutBack);
      // Cards start 0.2 seconds apart while each moves for 0.5, so they overlap: the third starts
      // at 0.4 and arrives at 0.9.
      delay += 0.2f;
    }
  }

  void OnEventSpecialItemEvent(IItemData& item, int32_t code, const std::any& param) {
    auto& row = static_cast<EventSpecialItemData&>(item);
    // A tap on the selected card takes the selection back. Once a choice was sent, taps change
    // nothing.
    if (code == ItemDataConst::ITEM_EVENT_CLICK && !isChoosing)
      UpdateSelectItemData(row.Index() == selected ? -1 : row.Index());
    auto* operation = std::any_cast<EventSpecialOperationTypeEnum>(&param);
    if (code != ItemDataConst::ITEM_EVENT_CUSTOM || !operation) return;
    if (*operation == SHOW_REWARD_DETAIL)
      RewardUtils::ShowRewardTipsInfo(*row.preview, &tips, *row.rewardCollider);
    else
      RewardUtils::ShowRewardTipsInfo(*row.cost, &tips, row.iconProp->icon->object);
  }

  // Takes -1 to select nothing. The marks are written before the refresh, because the cards read
  // them when they are shown again.
  void UpdateSelectItemData(int32_t index) {
    selected = index;
    for (int32_t i = 0; EventSpecialViewModel* choice = Choice(i); i++) choice->isSelect = i == index;
    window->grid->Refresh(-1);
    UpdateBtnShow();
  }

  // Without a selection there is no button. A choice that the player cannot pay keeps it visible,
  // but muted and not to be pressed.
  void UpdateBtnShow() {
    EventSpecialViewModel* choice = Choice(selected);
    window->triggerBtn->object.SetActive(choice != nullptr);
    if (!choice) return;
    bool enough = CanPay(*choice->meta);
    window->triggerBtn->SetInteractive(enough);
    window->triggerBtn->SetImageDisable(!enough);
    window->triggerBtn->label->SetText(LocalizationManager::GetContent(choice->meta->optionDes));
    window->triggerBtn->label->SetTone(enough ? Tone::Text : Tone::Muted);
  }

  void OnClickEventBtn() {
    EventSpecialViewModel* choice = Choice(selected);
    // `isChoosing` keeps a second press from sending the choice again. A selected choice also
    // means that event and army are set, since the grid is filled only from an event, which is
    // looked up through the army.
    if (!choice || isChoosing) return;
    // The closing animation starts only if sending succeeded; otherwise the screen stays and the
    // player may press again.
    if (NetManager::Instance().SendOrTell(CgEventSelect{.eventId = event->id,
                                                        .selectId = choice->meta->optionId,
                                                        .x = armyData->eventX.value_or(0),
                                                        .y = armyData->eventY.value_or(0),
                                                        .armyId = armyData->id.value_or("")}))
      PlayChooseAnim();
  }

  // The others shrink, then the chosen one goes to the middle and away; with it the screen.
  void PlayChooseAnim() {
    isChoosing = true;
    window->triggerBtn->SetInteractive(false);
    for (const ItemDataPtr& row : window->grid->ItemList()) {
      if (!row->Data()) continue;
      Object& card = *row->Obj();
      // A card may still be flying in, and its old tweens would work against the new ones.
      KillTweens(&card, true);
      if (row->Index() != selected) {
        ScaleTo(card, 0, 1).SetEase(Ease::InCirc);
        continue;
      }
      // Waits for the others, which shrink within the first second. The chosen card reaches the
      // middle at 1.3 seconds, is gone at 1.8, and its end closes the panel.
      MoveLocal(card, Vector3(0), 0.3f).SetDelay(1).SetEase(Ease::Linear);
      ScaleTo(card, 0, 0.5f)
          .SetDelay(1.3f)
          .SetEase(Ease::InBack)
          .OnComplete({this, &EventSpecialPanel::HidePanel});
    }
  }

  std::shared_ptr<MArmyData> armyData;
  const MetaNodeEvent* event = nullptr;
  // Index of the chosen card in the data list, -1 for none.
  int32_t selected = -1;
  // `isChoosing` lasts from the sent choice until the next update of the panel; `hasFlownIn` is
  // handled in PlayShowAnim.
  bool isChoosing = false, hasFlownIn = false;
  TipsBubble tips;
};

class EventSpecialProcessor : public UIProcessor<EventSpecialPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &EventSpecialProcessor::OnHandleEventSpecialAward}};
  }
  void OnHandleEventSpecialAward(const GcSpecialAward& award) {
    const MetaNodeEventSpecial* option = MetaNodeEventSpecial::Get(award.specialEventId);
    // Without the option neither the price nor the kind of event is known, so nothing is shown.
    if (!option) return Debug::LogError("There is no choice {0} to be rewarded", award.specialEventId);
    RewardList rewards = RewardUtils::GetRewardList(award.currency, award.item, award.soldier);
    // The message brings only what was won, so the price for the notice is taken from the tables.
    // The notice comes before the check for rewards, and so appears even when there are none.
    if (RewardPtr paid = CostOf(*option)) NoticeUtils::Tell("toast009", paid->Count, paid->Name());
    if (rewards.empty()) return;
    // After a fight, soldiers among the rewards get a screen of their own; otherwise the rewards
    // just fly to their places.
    option->EventType() == EventType::Event_Attack ? RewardUtils::PlayRewardAnimPanel(rewards)
                                                   : RewardUtils::PlayRewardAnimEffect(rewards);
  }
};

}  // namespace

ProcessorList EventSpecialModule::ListProcessors() { return New<EventSpecialProcessor>(); }

}  // namespace HotFix_Project
