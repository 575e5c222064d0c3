// The player's block in the corner of the main screen: his portrait and city hall, his lands, power and
// energy.
#include "Code/Framework/core/ModuleEvents.h"
#include "config/OfflineTables.h"
#include "config/ResourceUtils.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/main/MainScreens.h"
#include "features/main/PanelID.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapLeader.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/lands.h"
#include "schema/records.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::GcLandAddOrUpdate, Game::Protocols::GcLandInfo, Game::Protocols::GcLandRemove;

namespace {

// The name and the animator of the land count may be missing, and the code checks for them. The
// other parts are used unchecked, so a layout must have them.
struct MainUI_PlayerInfoParts {
  Ref<SpriteWidget> icon, physicalStrengthProgress;
  Ref<Label> playerName, level, landCount, powerNum, physicalStrength;
  Ref<Animator> landCountRoot;
};

// Opening the panel and news of the player or his lands run the full ShowPlayerInfo. Level, power,
// honour points and energy also have messages of their own, which redraw just their part.
class MainUI_PlayerInfoPanel
    : public UISubPanel<PanelID::MainUI_PlayerInfoPanel, WindowOf<MainUI_PlayerInfoParts>> {
  void AddEvent() override {
    OnMessage<ME_MainUIHead>(&MainUI_PlayerInfoPanel::ShowPlayerInfo);
    OnState({State::Player::playerInfo, State::PlayerInfo::name}, &MainUI_PlayerInfoPanel::ShowPlayerInfo);
    OnMessage<ME_PlayerCityLevelChange>(&MainUI_PlayerInfoPanel::RefreshLevel);
    OnMessage<ME_RefreshPower>(&MainUI_PlayerInfoPanel::RefreshPower);
    OnState({State::Player::soldierModule, State::SoldierModule::soldierMap, State::Any},
            &MainUI_PlayerInfoPanel::RefreshPower);
    // Those who are away count, too.
    OnState({State::Player::armyModule, State::ArmyModule::armyMap, State::Any},
            &MainUI_PlayerInfoPanel::RefreshPower);
    // The message type comes from the handler's parameter here, because the handler needs the
    // values the message carries. The handlers registered with an explicit type take nothing and
    // read the current state themselves.
    OnMessage(&MainUI_PlayerInfoPanel::OnHonorPointChange);
    OnMessage<GcLandInfo>(&MainUI_PlayerInfoPanel::ShowPlayerInfo);
    OnMessage<GcLandAddOrUpdate>(&MainUI_PlayerInfoPanel::ShowPlayerInfo);
    OnMessage<GcLandRemove>(&MainUI_PlayerInfoPanel::ShowPlayerInfo);
    OnMessage(&MainUI_PlayerInfoPanel::OnPhysicalStrength);
    OnState({State::Player::currencyModule, State::CurrencyModule::currencyMap, State::Any},
            &MainUI_PlayerInfoPanel::ShowEnergy);
  }
  void UpdatePanelData() override { ShowPlayerInfo(); }

  void ShowPlayerInfo();
  void ShowEnergy();
  void RefreshLevel();
  void RefreshPower() {
    window->powerNum->SetText(ResourceUtils::GetResourceShowStr(TheMapLeader().TellPlayer().power));
  }
  void RefreshHonorPoint(int32_t honorPoint);
  void RefreshPhysicalStrength(int64_t energy, int64_t most);
  void OnHonorPointChange(const ME_HonorPointChange& change) { RefreshHonorPoint(change.honorPoint); }
  // Here the message brings both the energy and its maximum, whereas ShowEnergy looks both up.
  void OnPhysicalStrength(const ME_RefreshPhysicalStrength& energy) {
    RefreshPhysicalStrength(energy.curPhysicalStrength, energy.maxPhysicalStrength);
  }
};

void MainUI_PlayerInfoPanel::ShowPlayerInfo() {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  std::string head = player && player->playerInfo ? player->playerInfo->head.value_or("") : "";
  // Without player data the head is an empty text, and that, like the plain value "head", gives
  // the default portrait.
  window->icon->SetSpriteName(head.empty() || head == "head" ? "head_img_1" : head);
  if (window->playerName) {
    const std::string name = player && player->playerInfo ? player->playerInfo->name.value_or("") : "";
    window->playerName->SetText(name);
    window->playerName->object.SetActive(!name.empty());  // else the map is touched there
  }
  RefreshLevel();
  RefreshPower();
  // Stands in for the city's land count less one while there is no main city. RefreshHonorPoint
  // adds the one again, so Conquests then gets 4.
  constexpr int32_t withoutCity = 3;
  const MapCityData* city = GameData::Instance().MapSceneData->MainCityData;
  // RefreshHonorPoint expects the number without one land, as the honour point message has it. A
  // city with 6 lands passes 5, and Conquests gets 6 again.
  RefreshHonorPoint(city ? city->LandCount() - 1 : withoutCity);
  ShowEnergy();
}

// The maximum is the initial energy from the settings. If these are not there it is 0, which
// leaves the bar empty.
void MainUI_PlayerInfoPanel::ShowEnergy() {
  const auto* setting = MetaDemo_Setting::Inst();
  RefreshPhysicalStrength(TheMapLeader().TellPlayer().energy, setting ? setting->initialEnergy : 0);
}

void MainUI_PlayerInfoPanel::RefreshLevel() {
  // A level below 1, such as 0, is shown as 1.
  window->level->SetText(ToText(std::max(TheMapLeader().TellPlayer().level, 1)));
}

// Shared by the full refresh and the honour point message, so both must pass the count less one.
// What is shown is what Conquests makes of the full count, not the count itself.
void MainUI_PlayerInfoPanel::RefreshHonorPoint(int32_t honorPoint) {
  window->landCount->SetText(ToText(TheMapLeader().TellPlayer().Conquests(honorPoint + 1)));
  // Plays at every call, thus also when a full refresh leaves the number as it was.
  if (window->landCountRoot) window->landCountRoot->Play("jinbi_bar", 0);
}

void MainUI_PlayerInfoPanel::RefreshPhysicalStrength(int64_t energy, int64_t most) {
  window->physicalStrength->SetText(Format("{0}/{1}", {energy, most}));
  // 30 of 120 fills a quarter of the bar. The check keeps a maximum of 0 from becoming a division
  // by zero, and the cast keeps the fraction that integers would drop.
  float share = most > 0 ? static_cast<float>(energy) / static_cast<float>(most) : 0;
  window->physicalStrengthProgress->SetFillAmount(share);
}

}  // namespace

std::unique_ptr<Processor> MakePlayerInfoProcessor() {
  return std::make_unique<UIProcessor<MainUI_PlayerInfoPanel>>();
}

}  // namespace HotFix_Project
