/*
 * Fills the panel of a single city with its name, level, walls, output and strength.
 * UpdatePanelData, which runs again on each GcMoveEyeshot, works out the land from the open data
 * and passes its city to ShowCity; that one chooses between the waiting armies of an own city and
 * the resources of a foreign one, and calls ShowPower where strength may be told. The fields land
 * and recon are set there first, and the other methods and the buttons depend on them. A report,
 * where there is one, goes before the player's own knowledge.
 */
#include "features/world/MapCityInfoModule.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "features/armies/ArmyGameData.h"
#include "features/officials/OfficialGameData.h"
#include "features/rewards/RewardRows.h"
#include "features/world/InfoRows.h"
#include "features/world/PanelID.h"
#include "features/world/ReconUtils.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "schema/messages/map.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"
#include "ui/widgets/UITextImageComponent.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::GcMoveEyeshot;

namespace {

struct LeaderAttribsItemParts {
  Ref<SpriteWidget> leaderHeadImg, soldierNumIcon;
  Ref<Label> leaderNameLabel, powerLabel, energeLabel, soldierNumLabel;
  Ref<UITextImageComponent> battleBtn;
};

// An army that waits in the city, and may be sent out.
class LeaderAttribsItemData : public RowOf<LeaderAttribsItemParts, ArmyViewModel> {
 public:
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    battleBtn->label->SetText(LocalizationManager::GetContent("出征"));
    TouchEvents::Of(battleBtn->object).Click.Set({this, &LeaderAttribsItemData::OnClicKBattleBtn});
  }

 protected:
  void Show(ArmyViewModel& army) override {
    // Without its data the row is left as it was.
    if (!army.ArmyData) return;
    const auto* hero = MetaHero::Get(army.ArmyData->heroMetaId.value_or(0));
    head.Init(leaderHeadImg, {});
    head.SetSpriteName(hero ? hero->icon : "");
    leaderNameLabel->SetText(hero ? LocalizationManager::GetContent(hero->name) : "-");

    // An army with no soldier record is treated as one with no soldiers, so power and number are
    // still worked out and shown.
    const ArmyGameData::Soldiers none;
    const auto& soldiers = army.ArmyData->soldiers ? army.ArmyData->soldiers->datas : none;
    powerLabel->SetText(
        ResourceUtils::GetResourceShowStr(GameData::Instance().ArmyData->CalculateFightNum(army, soldiers)));
    int64_t total = 0;
    auto category = SoldierCategory::Invalid;
    for (const auto& [id, count] : soldiers) {
      total += count;
      // The icon follows the last kind in the record that has a table row. Kinds without a row
      // still count towards the total but leave the icon alone; if none has one, it stays Invalid.
      if (const MetaSoldier* kind = MetaSoldier::Get(id)) category = static_cast<SoldierCategory>(kind->type);
    }
    soldierNumIcon->SetSpriteName(SoldierUtils::GetSoldierTypeIconNew(category));
    // The number stands on both sides of the stroke, so 150 soldiers read "150/150".
    soldierNumLabel->SetText(Format("{0}/{0}", {total}));
    energeLabel->SetText(StaminaOf(army.ArmyData->heroId.value_or("")));
  }

 private:
  // A hero's stamina is that of his office.
  static std::string StaminaOf(const std::string& hero) {
    // A hero without an office has no stamina of his own to show, which gives "0/0".
    if (auto post = GameData::Instance().OfficialData->GetOfficerInfoByHeroId(hero))
      return Format("{0}/{1}", {post->stamina.value_or(0), post->staminaLimit.value_or(0)});
    return "0/0";
  }
  void OnClicKBattleBtn(Object&) {
    PanelUtils::ClosePanel(PanelID::MapCityInfoPanel);
    PanelUtils::OpenPanel(PanelID::ArmyCreatePanel);
  }

  UIAtlasSpriteWrapper head{nullptr};
};

struct MapCityInfoParts {
  Ref<Label> titleLabel, cityNameLabel, countryLabel, baseLabel, levelHintLabel, levelLabel, playerNameLabel,
      localLinkLabel, blockHealthLabel, moneyLabel, defHintLabel, defLabel, defPowerHintLabel, defPowerLabel,
      leaderHint, rewardHint, detectHintLabel, detectValueLabel;
  Ref<SpriteWidget> playerCountryImg, cityImg;
  Ref<Object> moreInfoBtn, editBtn, shareBtn, cityNameLeftImg, leaderAll, rewardAll;
  Ref<UITextImageComponent> reportBtn;  // since scouts have been there
  RowsOf<EventNpcPowerItemWindow> powerGrid;
  RowsOf<LeaderAttribsItemData> leaderGrid;
  RowsOf<RewardAttribsItemData> rewardGrid;
};

class MapCityInfoPanel : public UIPanel<PanelID::MapCityInfoPanel, WindowOf<MapCityInfoParts>> {
  void InitLanguage() override {
    // These texts hold whatever city is shown. The hints for level and walls depend on the city or
    // the report and are set in ShowCity.
    SetTexts({{window->titleLabel, "public2016"},
              {window->baseLabel, "主基地"},
              {window->detectHintLabel, "spyTime1"},
              {window->rewardHint, "可获得资源:"},
              {window->leaderHint, "出征队列:"},
              {window->reportBtn->label, "investigation001"},
              {window->defPowerHintLabel, "public2021"}});
  }
  void AddEvent() override {
    OnClick(window->moreInfoBtn, &MapCityInfoPanel::OnMoreBtnClick);
    OnClick(window->editBtn, &MapCityInfoPanel::OnEditorNameBtnClick);
    OnClick(window->shareBtn, &MapCityInfoPanel::OnShareBtnClick);
    OnClick(window->localLinkLabel, &MapCityInfoPanel::OnLookToPosBtnClick);
    OnClick(window->reportBtn, &MapCityInfoPanel::OnReportBtnClick);
    // Far from home a new login tells of the place last.
    OnMessage<GcMoveEyeshot>(&MapCityInfoPanel::UpdatePanelData);
  }

  void UpdatePanelData() override {
    const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
    // Opened with a land instead of a report, this gives null, and recon being null is what the
    // rest of the panel takes as "no report".
    recon = OpenData<ReconViewModel>();
    land = recon ? recon->LandNodeData.Get() : nullptr;
    if (recon && !land) {  // a new login has made all tiles anew
      land = scene.GetMapLandTileDataByPos(recon->PosX, recon->PoxZ);
      // The land found by the report's own position is handed over here, so that the report and
      // the renewed tile belong together again.
      ReconUtils::ReportOf(land);  // brings the report up to date
    }
    // A place read from the open data wins over the land found above. The tile is fetched from the
    // scene on each update and not carried over from the last one, because tiles may have been
    // replaced since.
    if (const auto place = PlaceInfo::PlaceIn(openData))
      land = scene.GetMapLandTileDataByPos(place->x, place->y);
    // What the panel showed before stays as it is. land is null from now on, which is why the
    // buttons that need a place test it.
    if (!land) {
      Debug::LogError("MapCityInfoPanel LandData is null");
      return;
    }
    window->localLinkLabel->SetText(UIUtil::GetUILabelCommaCoordinateString(land->x, land->y));
    if (const MapCityData* city = land->CityData()) {
      ShowCity(*city);
    } else {
      Debug::LogError("MapCityInfoPanel CityData is null");
    }
  }

  void ShowCity(const MapCityData& city) {
    const MetaInitialCity* row = MetaInitialCity::Get(city.MetaId);
    // A missing table row is logged but does not stop the panel: region, honor and output fall
    // back to an empty text or 0, and the rest comes from the city itself.
    if (!row) Debug::LogError("not find meta city by meta id ={0}", city.MetaId);
    std::string level = "Lv." + ToText(city.Level());
    window->cityNameLabel->SetText(city.Name());
    window->countryLabel->SetText(row ? PlaceInfo::ContinentName(row->baseLvel, city.X, city.Y) : "");
    window->playerNameLabel->SetText(level + " " + city.NameWithAllianceAlias());
    PlaceInfo::ShowFlag(*window->playerCountryImg, city.Country());
    window->levelLabel->SetText(level);
    // Without a building row for this level the picture stays what it was.
    if (const MetaBuilding* hall = MetaBuilding::GetMetaBuildingByLevel(city.Level()))
      window->cityImg->SetSpriteName(hall->icon);
    window->levelHintLabel->SetText(LocalizationManager::GetContent(city.IsSub ? "主基地:" : "城市等级:"));
    window->baseLabel->object.SetActive(!city.IsSub);
    window->blockHealthLabel->SetText(ToText(row ? row->honor : 0));
    window->moneyLabel->SetText(row ? row->PerHourOutputFmtStr() : "0");
    window->cityNameLeftImg->SetActive(row && row->type == 1);

    bool isSelf = city.IsSelf();
    // Armies and rewards exclude each other: exactly one of the two blocks is visible, and further
    // down only the grid of that block is filled.
    window->leaderAll->SetActive(isSelf);
    window->rewardAll->SetActive(!isSelf);
    window->reportBtn->object.SetActive(recon);
    window->detectHintLabel->object.SetActive(!isSelf);
    window->detectValueLabel->object.SetActive(!isSelf);
    // Scouts count what stands of the walls, the player what is broken.
    window->defHintLabel->SetText(LocalizationManager::GetContent(recon ? "investigation004" : "城防值:"));
    // Used for foreign cities. A report with 1500 of 2000 left reads "1500/2000"; with no report
    // there is just a question mark.
    const std::string standing =
        recon ? Format("{0}/{1}", {recon->CityCurDefence, recon->CityMaxDefence}) : "?";
    window->defLabel->SetText(isSelf ? "0/2000" : standing);
    window->detectValueLabel->SetText(recon ? ReconUtils::GetReconTimeFormat(recon->ReconTime)
                                            : LocalizationManager::GetContent("从未侦查过"));
    if (isSelf) {
      window->leaderGrid.Show(
          GameData::Instance().ArmyData->GetSelfArmyStateList(ArmyConfig::ArmyWorkState::NONE));
    } else {
      window->rewardGrid.Show(Resources());
    }
    // Cities that stand on no land of their own tell nothing of their strength.
    const bool isTold = GameData::Instance().MapSceneData->GetMetaResourceByPos(city.X, city.Y);
    // Emptied first, since ShowPower is skipped for cities that tell nothing and the total of a
    // city shown earlier would remain.
    window->defPowerLabel->SetText("");
    window->powerGrid->object.SetActive(isTold);
    if (isTold) ShowPower(isSelf);
  }

  RewardList Resources() const {
    // Without a report the list is not empty but holds a single row, dollars with a count of -1.
    if (!recon) return {std::make_shared<ResourceRewardInfo>(GameCurrencyEnum::CURRENCY_DOLLAR, -1)};
    RewardList list;
    for (const auto& found : recon->ResList)
      list.push_back(std::make_shared<ResourceRewardInfo>(found.currencyType, found.count));
    return list;
  }

  // Takes the powers from the first source that applies: the report, then the player's own
  // soldiers, then three rows for the types 1 to 3 with no power given.
  void ShowPower(bool isSelf) {
    std::vector<NpcPowerViewModel> powers;
    int64_t total = 0;
    if (recon) {
      powers = {{1, recon->InfantryPower}, {2, recon->CavalryPower}, {3, recon->ArcherPower}};
    } else if (isSelf) {
      for (const SoldierViewModelPtr& soldier : GameData::Instance().SoldierData->GetAllSoldier())
        if (soldier->meta)
          powers.push_back(
              {soldier->meta->type, std::llround(static_cast<double>(soldier->power) * soldier->count)});
    } else {
      powers = {{1}, {2}, {3}};
      total = NpcPowerViewModel::unknown;
    }
    // Adds up only while no total has been set: 500, 300 and 200 from a report make 1000. For an
    // unscouted foreign city the total was already set to unknown above.
    if (total == 0)
      for (const NpcPowerViewModel& power : powers) total += power.power;
    window->defPowerLabel->SetText(PlaceInfo::PowerText(total));
    window->powerGrid.Show(powers);
  }

  void OnMoreBtnClick() { NoticeUtils::Tell("征收收益信息面板"); }
  void OnEditorNameBtnClick() { NoticeUtils::Tell("修改城市名字面板"); }
  void OnClickReturnBtnOrMaskAction() override {
    // The previous panel is opened first, then the menu of the tile the player came from.
    OpenPrePanel();
    if (land) PlaceInfo::ShowMenuAgain({land->x, land->y});
  }
  void OnShareBtnClick() {
    if (land) PlaceInfo::Share({land->x, land->y});
  }
  void OnLookToPosBtnClick() {
    if (!land) return;
    PlaceInfo::LookAt({land->x, land->y});
    HidePanel();
  }

  // The button is visible only with a report, so the open data passed on here is a ReconViewModel.
  void OnReportBtnClick() { OpenOtherPanel(PanelID::ReconReportPanel, openData, true); }

  // The tile that is shown, or null if the last update found none.
  Ref<MapLandNodeData> land;
  // Not owned: it points into the open data and is fetched again on each update.
  const ReconViewModel* recon = nullptr;  // in the open data
};

}  // namespace

ProcessorList MapCityInfoModule::ListProcessors() { return New<UIProcessor<MapCityInfoPanel>>(); }

}  // namespace HotFix_Project
