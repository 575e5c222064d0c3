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
#include "ui/effects/RewardAnimEvents.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using namespace Engine;
using enum GameCurrencyEnum;

namespace {

// A resource with its icon and amount.
struct ResourceBarItemParts {
  Ref<SpriteWidget> icon;
  Ref<Label> value;
};

struct ResourceBarParts {
  Ref<Object> gold, addDiamondBtn;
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
    OnClick(window->addDiamondBtn, &ResourceBarPanel::OpenShop);
    // A game server's world has its own ways to more gold.
    OnClick(window->gold, [this] {
      if (!BaseUIProcessor::HasPanel(PanelID::ResourcePanel)) return OpenShop();
      OpenOtherPanel(PanelID::ResourcePanel, CURRENCY_DOLLAR);
    });
    OnMessage<ME_RefreshResource>(&ResourceBarPanel::ShowResourceInfo);
    OnState(DiffType::Update, {State::Player::currencyModule, State::CurrencyModule::currencyMap, State::Any},
            &ResourceBarPanel::ShowResourceInfo);
    // A new player's first diamonds are no update: the state had no such amount.
    Every(1, &ResourceBarPanel::ShowDiamonds);
  }
  void UpdatePanelData() override { ShowResourceInfo(); }

  void ShowResourceInfo() {
    const CurrencyGameData& held = *GameData::Instance().CurrencyData;
    int64_t money = held.GetCurrencyCount(CURRENCY_DOLLAR);
    // There are no debts; and once the state has an amount, its changes are heard as updates.
    if (auto* amounts = held.GetCurrencyDic(); amounts && money <= 0)
      money = amounts->Set(static_cast<int32_t>(CURRENCY_DOLLAR), 0);
    ShowDiamonds();
    coins.value->SetText(ResourceUtils::GetResourceShowStr(money));
  }
  void ShowDiamonds() {
    window->diamondLabel->SetText(
        ToText(GameData::Instance().CurrencyData->GetCurrencyCount(CURRENCY_GIVE_GOLD)));
  }
  void OpenShop() { OpenOtherPanel(PanelID::PayPanel); }

  WindowOf<ResourceBarItemParts, BasePanelWindow> coins;
};

class ResourceBarProcessor : public UIProcessor<ResourceBarPanel> {
  // It comes with the main screen, and stays when that closes.
  std::vector<int32_t> RegisterPanel() override { return {PanelID::ResourceBarPanel, PanelID::MainUIPanel}; }
  void PanelOpenOrClose(const ME_OpenCloseUI& event) override {
    if (event.operateType == OpenOrClose::OPEN || event.panelId == PanelID::ResourceBarPanel)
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
