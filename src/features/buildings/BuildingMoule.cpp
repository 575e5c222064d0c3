/*
 * Shows what the next level of the castle brings and costs, and sends the wish to raise it. The
 * open data leads to a piece of land on the map, whose city gives the current level; RowOf turns
 * that into table rows, and RefreshUIElementsDynamicly draws everything from them. The server's
 * reply and level changes lead back to the same redraw, so the panel holds no level of its own.
 */
#include "features/buildings/BuildingMoule.h"

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/ColorUtil.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/ResourceUtils.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/buildings/BuildingGameData.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/InfoRows.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "schema/messages/city.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::CgMainCityLevelUp, Game::Protocols::GcMainCityLevelUp;

namespace {

// What a level of the castle brings, line by line.
std::string GainsOf(const MetaBuilding& castle) {
  std::vector<std::string> gains;
  // Compares with the row one level below and lists only what grows: a property missing from
  // MetaProperty, or a value of 0 or less, gives no line.
  for (const auto& [id, value] : castle.GainsOver(MetaBuilding::GetMetaBuildingByLevel(castle.level - 1)))
    if (const auto* property = Game::Meta::MetaProperty::Get(id); property && value > 0)
      gains.push_back(LocalizationManager::GetContent("buildingBrings", property->Desc(), value));
  // Only soldiers whose limit is exactly this level are new. At level 5, those with limit 4 were
  // already told of a level earlier.
  for (const auto& kind : Game::Meta::MetaSoldier::GetAll())
    if (kind.buildingLvLimit == castle.level)
      gains.push_back(
          LocalizationManager::GetContent("buildingNewSoldiers", LocalizationManager::GetContent(kind.name)));
  return Join(gains, "\n");
}

struct BuildingUpgradePopupParts {
  Ref<SpriteWidget> buildingIocn, btnBG;
  Ref<Label> title, buildingName, curLvTitle, nextLv, curRes, needRes, curLandPt, maxLandPt, desLabel,
      upgradeLabel, highestLabel, gainsLabel;
  Ref<ProgressBar> slider;
  Ref<UITextImageComponent> upgradeBtn;
  Ref<Object> upPanel, highestPanel;
};

class BuildingUpgradePopupPanel
    : public UIPanel<PanelID::BuildingUpgradePopupPanel, WindowOf<BuildingUpgradePopupParts>> {
  void InitLanguage() override {
    SetTexts({{window->upgradeLabel, "equipUpgradeButtonNormal"},
              {window->title, "equipUpgradeButtonNormal"},
              {window->highestLabel, "uiBuildingHighest"}});
  }
  void AddEvent() override {
    OnClick(window->upgradeBtn, &BuildingUpgradePopupPanel::OnUpgradeBtnClick);
    OnMessage<GcMainCityLevelUp>(&BuildingUpgradePopupPanel::OnReciveUpgradeSucc);
    OnMessage<ME_PlayerCityLevelChange>(&BuildingUpgradePopupPanel::OnLevel);
  }

  void UpdatePanelData() override {
    const auto place = PlaceInfo::PlaceIn(openData);
    city = place ? GameData::Instance().MapSceneData->GetMapLandTileDataByPos(place->x, place->y) : nullptr;
    // The refresh still follows, and with no city it empties the texts and hides both lower panels
    // instead of leaving those of an earlier opening.
    if (!city) Debug::LogError("拿不到界面参数");
    RefreshUIElementsDynamicly();
  }

  // Reads the level from the city's data at each call. With a castle at level 7, RowOf(0) is the
  // row of level 7 and RowOf(1) that of level 8. It is null without city data or without such a
  // row, so callers have to check.
  const MetaBuilding* RowOf(int32_t levelsAbove) const {
    const MapCityData* data = city ? city->CityData() : nullptr;
    return data ? MetaBuilding::GetMetaBuildingByLevel(data->Level() + levelsAbove) : nullptr;
  }

  void RefreshUIElementsDynamicly() {
    const MetaBuilding *current = RowOf(0), *next = RowOf(1);
    if (!current) Debug::LogError("buildingMeta is null");
    window->buildingName->SetText(current ? LocalizationManager::GetContent(current->name) : "");
    window->curLvTitle->SetText(current ? "Lv." + ToText(current->level) : "");
    window->desLabel->SetText(current ? LocalizationManager::GetContent(current->desc) : "");
    window->buildingIocn->SetSpriteName(current ? current->icon : "");
    // Three cases: with both rows the upgrade is shown, with only the current one the castle is at
    // its highest, and with no current row neither panel shows.
    window->upPanel->SetActive(current && next);
    window->highestPanel->SetActive(current && !next);
    if (!current || !next) return;
    window->nextLv->SetText("Lv." + ToText(next->level));
    window->gainsLabel->SetText(GainsOf(*next));

    // Gold that is just enough is told as too little: the server has the last word on it.
    const int64_t gold =
        GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
    // Only the first entry of needResource is shown as the price; a level without entries costs 0.
    const int64_t price = next->needResource.empty() ? 0 : next->needResource[0].b;
    window->curRes->SetText(ResourceUtils::GetResourceShowStr(gold));
    window->curRes->SetTone(price < gold ? Tone::Good : Tone::Bad);
    window->needRes->SetText(ResourceUtils::GetResourceShowStr(price));

    const int32_t honour = GameData::Instance().MapSceneData->HonorPoint();
    window->curLandPt->SetText(ToText(honour));
    // Points that are just enough do count here, unlike the gold above: 40 of 40 is good.
    const bool isEnough = honour >= next->landPoint;
    window->curLandPt->SetTone(isEnough ? Tone::Good : Tone::Bad);
    window->maxLandPt->SetText(ToText(next->landPoint));
    // 30 points of 40 fill the bar to 0.75. A level that needs no points counts as full, which
    // also avoids dividing by zero. More points than needed give a value above 1.
    window->slider->SetValue(
        next->landPoint > 0 ? static_cast<float>(honour) / static_cast<float>(next->landPoint) : 1);
    // Only the background is changed; upgradeBtn isn't touched. A tap still reaches
    // OnUpgradeBtnClick, which says how many points are needed.
    window->btnBG->SetDisabled(!isEnough);
  }

  // The server decides about the gold.
  void OnUpgradeBtnClick() {
    const MetaBuilding* next = RowOf(1);
    // At the highest level there is nothing to ask the server for.
    if (!next) return;
    if (GameData::Instance().MapSceneData->HonorPoint() < next->landPoint)
      return NoticeUtils::Refuse("buildToastPoints", next->landPoint);
    // The message carries no level or price. The sound goes with the request, not with its
    // success, which OnReciveUpgradeSucc tells.
    NetManager::Instance().SendOrTell(CgMainCityLevelUp{});
    GameSounds::Answer(AudioConst::BUILD_OR_UPGRADE_BUILDING);
  }
  // A new login tells of it before the map, and once more while the map is made and has no city yet.
  void OnLevel() {
    // Without a current row the refresh would log an error and empty the panel, so it waits until
    // the city has data.
    if (RowOf(0)) RefreshUIElementsDynamicly();
  }
  // The reply itself isn't read: the level drawn is the one in the city's data at that moment.
  // OnLevel draws again when the level changes, so the two messages may come in either order.
  void OnReciveUpgradeSucc() {
    RefreshUIElementsDynamicly();
    NoticeUtils::Tell("uiHeroUpgradeComplete");
  }

  // Set anew by UpdatePanelData, and null when the open data leads to no land.
  Ref<MapLandNodeData> city;
};

}  // namespace

ProcessorList BuildingMoule::ListProcessors() { return New<UIProcessor<BuildingUpgradePopupPanel>>(); }

}  // namespace HotFix_Project
