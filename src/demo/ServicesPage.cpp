/*
 * Opens one of the service screens without a game server. OnStart loads texts, tables and the
 * atlas index, creates the modules, fills the shared PayData from the gift table and leaves the
 * opening to a timer. A "Show" message replaces the word that ShowFirst reads when that timer
 * fires, so it counts only if it comes before.
 */
#include "demo/ServicesPage.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/texts/Localization.h"
#include "boot/console/GMModule.h"
#include "config/MetaManager.h"
#include "config/ShopTables.h"
#include "demo/LocalResources.h"
#include "engine/assets/Resources.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"
#include "model/GameData.h"
#include "services/pay/PayGameData.h"
#include "services/pay/PayModule.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaGift;

namespace {

class ServicesModules : public GameFrame {
  Modules ListModules() override { return New<NoticeModule, GMModule, PayModule>(); }
};

// Every gift of the table, once for its diamonds and once for what else is in it.
void FillShop(PayGameData& shop) {
  auto text = [](const std::string& key) { return LocalizationManager::GetContent(key); };
  for (const MetaGift& gift : MetaGift::GetAll()) {
    auto offer = std::make_shared<PayGameData::GameMail>();
    offer->ID = gift.id;
    offer->LeftDesc = text(gift.name);
    // Gifts 1 and 2 have icons of their own, gems1 and gems2; from 3 on they share gems3, so gift
    // 7 shows gems3.
    offer->GoldIconName = "gems" + ToText(std::min(gift.id, 3));
    offer->GoldName = PayGameData::ToChangeMoneyShow(gift.gold);
    offer->Money = PayGameData::GetMoneyById(gift.price, shop.CostType);
    offer->IsFirstCharge = gift.id == 1;
    PayGameData::GetTagInfo(gift, *offer);
    shop.gameMailDataList.push_back(offer);

    // The pack takes its label, price and amount from the offer, which therefore has to be filled
    // first, tag included.
    auto pack = std::make_shared<PayGameData::Sale>();
    pack->TopDesc2 = text(gift.name);
    pack->TopDesc1 = "+" + offer->GoldName + " " + text("gift_label_icon_1");
    pack->TagDesc = offer->TagLabel;
    pack->TimeDesc2 = text(gift.desc);
    pack->Money = offer->Money;
    pack->ItemList = PayGameData::GetListItem(gift.reward);
    shop.saleDataList.push_back(pack);
  }
}

}  // namespace

void ServicesPage::OnStart() {
  UseLocalResources();
  LocalizationManager::Init();
  MetaManager::Init("Config");
  if (const auto* index = Resources::Load<TextAsset>("Res/Atlas/Index"))
    UIAtlasSpriteInfoManager::Instance().InitAtlasInfo(index->Text());
  GameFrame::Create<ServicesModules>();
  // Needs the tables and texts loaded above. It appends without clearing, so a second call would
  // list each gift twice.
  FillShop(*GameData::Instance().PayData);
  constexpr double loadingTime = 0.2;
  CallAfter(this, loadingTime, {this, &ServicesPage::ShowFirst});
}

void ServicesPage::OnMessage(std::string_view method, std::string_view text) {
  if (method == "Show") first = text;
}

void ServicesPage::ShowFirst() {
  PanelUtils::OpenPanel(first == "console" ? PanelID::GMPanel : PanelID::PayPanel);
  if (first != "packs") return;
  // Packs have no panel of their own: they are option 1 of a toggle group, which must be in the
  // world half a second after PayPanel opens.
  CallAfter(this, 0.5, [] { TheWorld().FindComponent<UIToggleGroup>()->SetOption(1, true); });
}

}  // namespace HotFix_Project
