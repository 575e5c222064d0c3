#include "features/main/ResourceBarModule.h"

#include "Code/Framework/core/ModuleEvents.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/main/MoneyCounter.h"
#include "features/main/ResourceGetAnimEffectManager.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/effects/RewardAnimEvents.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using namespace Engine;
using enum GameCurrencyEnum;

namespace {

// A resource with its icon and amount.
struct ResourceBarItemParts {
  Ref<SpriteWidget> icon;
  Ref<Label> value, speed;  // and below it all digits, or what has just come in
};

struct ResourceBarParts {
  Ref<Object> gold, addDiamondBtn, addSign;
  Ref<SpriteWidget> diamondIcon;
  Ref<Label> diamondLabel;
  std::vector<Ref<Object>> moneyEffectList;  // coins, from which those that fly here are copied
};

class ResourceBarPanel : public UIPanel<PanelID::ResourceBarPanel, WindowOf<ResourceBarParts>> {
  void InitLanguage() override {
    coins.InitShow(window->gold);
    ResourceGetAnimEffectManager::Instance().UpdateResourceBarInfo(
        {&window->diamondIcon->object, &coins.icon->object, coins.value});
    MoneyCounter::Get() = {&coins.icon->object, window->moneyEffectList};
  }
  void AddEvent() override {
    // Where there is no shop, the bar tells what the player has, and what it is for.
    const bool hasShop = BaseUIProcessor::HasPanel(PanelID::PayPanel);
    const bool isServersWorld = BaseUIProcessor::HasPanel(PanelID::ResourcePanel);
    window->addSign->SetActive(hasShop);
    OnClick(window->addDiamondBtn, [=, this] {
      if (hasShop) return OpenShop();
      Tell(isServersWorld ? "diamondsWithoutShopInWorld" : "diamondsWithoutShop");
    });
    OnClick(window->gold, [=, this] {
      // A game server's world has its own ways to more gold.
      if (isServersWorld) return OpenOtherPanel(PanelID::ResourcePanel, CURRENCY_DOLLAR);
      if (hasShop) return OpenShop();
      Tell("goldWithoutShop", GameData::Instance().CurrencyData->GetCurrencyCount(CURRENCY_DOLLAR));
    });
    OnMessage<ME_RefreshResource>(&ResourceBarPanel::ShowResourceInfo);
    OnState({State::Player::currencyModule, State::CurrencyModule::currencyMap, State::Any},
            &ResourceBarPanel::ShowResourceInfo);
  }
  void UpdatePanelData() override {
    EndGain();
    shown = -1;
    ShowResourceInfo();
  }

  void ShowResourceInfo() {
    const CurrencyGameData& held = *GameData::Instance().CurrencyData;
    int64_t money = held.GetCurrencyCount(CURRENCY_DOLLAR);
    // There are no debts; and once the state has an amount, its changes are heard as updates.
    if (auto* amounts = held.GetCurrencyDic(); amounts && money <= 0)
      money = amounts->Set(static_cast<int32_t>(CURRENCY_DOLLAR), 0);
    ShowDiamonds();
    coins.value->SetText(ResourceUtils::GetResourceShowStr(money));
    ShowGain(money);
  }
  // In all digits: of thousands one sees only the first two. Coins that arrive one by one add up.
  void ShowGain(int64_t money) {
    constexpr float moment = 2.5f;
    const int64_t before = std::exchange(shown, money);
    if (!coins.speed) return;
    if (before < 0 || money <= before) return;
    gain += money - before;
    coins.speed->SetText("+" + ToText(gain));
    coins.speed->object.SetActive(true);
    gainTimer.Call(moment, [this] { EndGain(); });
  }
  void EndGain() {
    gainTimer.Cancel();
    gain = 0;
    if (coins.speed) coins.speed->object.SetActive(false);
  }
  void ShowDiamonds() {
    window->diamondLabel->SetText(
        ToText(GameData::Instance().CurrencyData->GetCurrencyCount(CURRENCY_GIVE_GOLD)));
  }
  void OpenShop() { OpenOtherPanel(PanelID::PayPanel); }
  template <class... Values>
  static void Tell(const char* text, Values... values) {
    NoticeUtils::Tell(text, values...);
  }

  WindowOf<ResourceBarItemParts, BasePanelWindow> coins;
  int64_t shown = -1, gain = 0;
  SteadyTimer gainTimer;  // a new login tells of gains, and then changes the scene
};

class ResourceBarProcessor : public UIProcessor<ResourceBarPanel> {
  // It comes with the main screen, and stays when that closes. After a lost link that comes back below the lord's
  // card, which hides the bar until it closes.
  std::vector<int32_t> RegisterPanel() override { return {PanelID::ResourceBarPanel, PanelID::MainUIPanel}; }
  void PanelOpenOrClose(const ME_OpenCloseUI& event) override {
    const bool isItsOwn = event.panelId == PanelID::ResourceBarPanel;
    const BaseUIPanel* card = PanelManager::Instance().GetShowPanel(PanelID::PlayerDetail);
    if (isItsOwn || (event.operateType == OpenOrClose::OPEN && !(card && card->IsShown())))
      OpenOrClosePanel(Get<ResourceBarPanel>(), event);
  }

  ListeningTable ListenModuleEvents() override {
    return {{this, &ResourceBarProcessor::OnShowGetResourceAnimEffect},
            {this, &ResourceBarProcessor::SetPaneActive}};
  }
  void OnShowGetResourceAnimEffect(const ME_GetResourceAnimEffect& event) {
    ResourceGetAnimEffectManager::Instance().PlayResourceGetAnim(
        event.rewardList,
        {.startPos = event.startPos, .receivedReward = event.rewardReceived, .scale = event.scale});
  }
  void SetPaneActive(const ME_ResourceControl& event) {
    if (event.isShow) {
      Get<ResourceBarPanel>().Open();
    } else {
      Get<ResourceBarPanel>().Close();
    }
  }
};

}  // namespace

ProcessorList ResourceBarModule::ListProcessors() { return New<ResourceBarProcessor>(); }

}  // namespace HotFix_Project
