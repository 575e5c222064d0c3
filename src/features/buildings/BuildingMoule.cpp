#include "features/buildings/BuildingMoule.h"

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/ColorUtil.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Clock.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/buildings/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/InfoRows.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/FeastPanel.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::CgMainCityLevelUp, Game::Protocols::GcMainCityLevelUp;

namespace {

// What a level of the castle brings.
struct Gain {
  std::string icon, text;
};
std::vector<Gain> GainsOf(const MetaBuilding& castle) {
  std::vector<Gain> gains;
  for (const auto& [id, value] : castle.GainsOver(MetaBuilding::GetMetaBuildingByLevel(castle.level - 1)))
    if (const auto* property = Game::Meta::MetaProperty::Get(id); property && value > 0)
      gains.push_back(
          {property->icon, LocalizationManager::GetContent("buildingBrings", property->Desc(), value)});
  for (const auto& kind : Game::Meta::MetaSoldier::GetAll())
    if (kind.buildingLvLimit == castle.level)
      gains.push_back({kind.icon, LocalizationManager::GetContent(
                                      "buildingNewSoldiers", LocalizationManager::GetContent(kind.name))});
  return gains;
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
  }

  void UpdatePanelData() override {
    city = dynamic_cast<MapLandNodeData*>(PlaceInfo::TileIn(openData));
    if (!city) Debug::LogError("拿不到界面参数");
    RefreshUIElementsDynamicly();
  }

  const MetaBuilding* RowOf(int32_t levelsAbove) const {
    const MapCityData* data = city ? city->CityData() : nullptr;
    return data ? MetaBuilding::GetMetaBuildingByLevel(data->Level() + levelsAbove) : nullptr;
  }
  static int32_t LandPoints() { return GameData::Instance().MapSceneData->HonorPoint(); }
  bool IsPointEnough() const {
    const MetaBuilding* next = RowOf(1);
    return RowOf(0) && next && LandPoints() >= next->landPoint;
  }

  void RefreshUIElementsDynamicly() {
    const MetaBuilding *current = RowOf(0), *next = RowOf(1);
    if (!current) Debug::LogError("buildingMeta is null");
    window->buildingName->SetText(current ? LocalizationManager::GetContent(current->name) : "");
    window->curLvTitle->SetText(current ? "Lv." + ToText(current->level) : "");
    window->desLabel->SetText(current ? LocalizationManager::GetContent(current->desc) : "");
    window->buildingIocn->SetSpriteName(current ? current->icon : "");
    window->upPanel->SetActive(current && next);
    window->highestPanel->SetActive(current && !next);
    if (!current || !next) return;
    window->nextLv->SetText("Lv." + ToText(next->level));
    std::string gains;
    for (const Gain& gain : GainsOf(*next)) gains += (gains.empty() ? "" : "\n") + gain.text;
    window->gainsLabel->SetText(gains);

    int64_t have = GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
    int64_t need = next->needResource.empty() ? 0 : next->needResource[0].b;
    window->curRes->SetText(ResourceUtils::GetResourceShowStr(have));
    window->curRes->SetTone(need < have ? Tone::Good : Tone::Bad);
    window->needRes->SetText(ResourceUtils::GetResourceShowStr(need));

    bool isReady = IsPointEnough();
    window->curLandPt->SetText(ToText(LandPoints()));
    window->curLandPt->SetTone(isReady ? Tone::Good : Tone::Bad);
    window->maxLandPt->SetText(ToText(next->landPoint));
    window->slider->SetValue(
        next->landPoint > 0 ? static_cast<float>(LandPoints()) / static_cast<float>(next->landPoint) : 1);
    window->btnBG->SetDisabled(!isReady || have < need);
  }

  // The server decides about the gold. Who taps on while the castle's feast is coming wants no second level.
  void OnUpgradeBtnClick() {
    if (Time().unscaledNow < feastIsSeenAt) return;
    const MetaBuilding* next = RowOf(1);
    if (IsPointEnough()) {
      NetManager::Instance().SendOnce(CgMainCityLevelUp{});
      GameSounds::Answer(AudioConst::BUILD_OR_UPGRADE_BUILDING);
    } else if (next) {
      NoticeUtils::ShowErrorNotice(LocalizationManager::GetContent("buildToastPoints", next->landPoint));
    }
  }
  void OnReciveUpgradeSucc() {
    constexpr double comingTime = 1.5;
    feastIsSeenAt = Time().unscaledNow + comingTime;
    RefreshUIElementsDynamicly();
    NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("uiHeroUpgradeComplete"));
    if (RowOf(0)) PanelUtils::OpenPanel(PanelID::CastleRaisedPanel, RowOf(0));
  }

  Ref<MapLandNodeData> city;
  double feastIsSeenAt = 0;
};

struct GainParts {
  Ref<SpriteWidget> icon;
  Ref<Label> text;
};
class GainWindow : public RowOf<GainParts, Gain> {
  void Show(Gain& gain) override {
    icon->SetSpriteName(gain.icon);
    text->SetText(gain.text);
  }
  void ShowSelected(bool) override {}
};

struct CastleRaisedParts {
  Ref<Object> shade;
  Ref<SpriteWidget> castle;
  Ref<Label> level;
  RowsOf<GainWindow> gains;
};

class CastleRaisedPanel
    : public Feast<UIPanelOf<PanelID::CastleRaisedPanel, WindowOf<CastleRaisedParts>, MetaBuilding>> {
  void AddEvent() override { EndByTap(window->shade); }
  void Show(const MetaBuilding& castle) override {
    constexpr double shownAtLeast = 1.5;
    Begin(shownAtLeast);
    window->castle->SetSpriteName(castle.icon);
    window->level->SetText("Lv." + ToText(castle.level));
    window->gains.Show(GainsOf(castle));
  }
};

}  // namespace

ProcessorList BuildingMoule::ListProcessors() {
  return New<UIProcessor<BuildingUpgradePopupPanel, CastleRaisedPanel>>();
}

}  // namespace HotFix_Project
