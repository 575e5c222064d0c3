/*
 * Shows what scouts found out and links the map's scouting order to its show. ReconReportPanel
 * gets a ReconViewModelPtr as its open data, has the store refresh that record, and fills its
 * labels and three grids from it, with a row class drawing each entry. ReconReportProcessor
 * listens for the order and for the server's refusal and passes both to the ReconController it
 * owns. Going back from the report leads to the city's screen with the same record.
 */
#include "features/world/ReconModule.h"

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "features/resources/CurrencyUtils.h"
#include "features/world/PanelID.h"
#include "features/world/ReconController.h"
#include "features/world/ReconGameData.h"
#include "features/world/ReconUtils.h"
#include "map/camera/CameraUtils.h"
#include "model/GameData.h"
#include "schema/messages/battle.h"
#include "schema/messages/envelopes.h"
#include "ui/dialogs/TipsBubble.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct ReconPowerItemParts {
  Ref<SpriteWidget> typeSprite;
  Ref<Label> powerLabel;
};

class ReconPowerItemData : public RowOf<ReconPowerItemParts, ReconViewModel::ReconPowerViewModel> {
 protected:
  void Show(ReconViewModel::ReconPowerViewModel& power) override {
    typeSprite->SetSpriteName(SoldierUtils::GetSoldierTypeIcon(power.soldierType));
    powerLabel->SetText(ResourceUtils::GetResourceShowStr(power.count));
  }
};

struct ReconResourceItemParts {
  Ref<SpriteWidget> icon;
  Ref<Label> valueLabel;
};

class ReconResourceItemData : public RowOf<ReconResourceItemParts, ReconViewModel::ReconResourceViewModel> {
 protected:
  void Show(ReconViewModel::ReconResourceViewModel& resource) override {
    icon->SetSpriteName(CurrencyUtils::GetCurrencyIcon(resource.currencyType));
    valueLabel->SetText(ResourceUtils::GetResourceShowStr(resource.count));
  }
};

struct ReconPropItemParts {
  Ref<Label> descLabel, valueLabel;
};

class ReconPropItemData : public RowOf<ReconPropItemParts, PropertyViewModel> {
 protected:
  void Show(PropertyViewModel& property) override {
    descLabel->SetText(GetDescString(property.PropertyKey));
    valueLabel->SetText(property.CountStrWithIntFormat());
  }

 private:
  // What a building grants begins with its name.
  static std::string GetDescString(const FloatPropertyViewModel& property) {
    std::string desc = property.Meta ? LocalizationManager::GetContent(property.Meta->desc) : "";
    auto* building = dynamic_cast<const Game::Meta::MetaBuilding*>(property.SourceMeta);
    // SourceMeta may be null or a row of another table, and the cast gives null for both;
    // SourceType has to agree as well before the name is put in front.
    if (property.SourceType != PropertySourceTypeEnum::PROPERTY_BUILDING || !building) return desc;
    // A building called Hall at level 5 that grants Attack reads: Hall, the level text filled with
    // 5, a space, Attack.
    return LocalizationManager::GetContent(building->name) +
           LocalizationManager::GetContent("territoryMng018", building->level) + " " + desc;
  }
};

struct ReconReportParts {
  Ref<Label> titleLabel, descLabel, powerTitleLabel, resourceTitleLabel, playerNameLabel, positionLabel;
  RowsOf<ReconResourceItemData> resourceGrid;
  RowsOf<ReconPowerItemData> powerGrid;
  RowsOf<ReconPropItemData> additionDetailGrid;
  Ref<Object> armyDetailBtn;
  Ref<UIKeyValueTextComponent> cityDefenceProp;
  Ref<SpriteWidget> icon;
};

class ReconReportPanel : public UIPanel<PanelID::ReconReportPanel, WindowOf<ReconReportParts>> {
  void InitLanguage() override {
    SetTexts({{window->titleLabel, "investigation001"},
              {window->powerTitleLabel, "public2009"},
              {window->resourceTitleLabel, "investigation002"},
              {window->cityDefenceProp->keyText, "investigation004"}});
  }
  void AddEvent() override {
    OnClick(window->positionLabel, &ReconReportPanel::OnClickPosBtn);
    OnClick(window->armyDetailBtn, &ReconReportPanel::OnClickArmyDetailBtn);
  }
  void OnPanelAnimHideBefore() override { tips.HidePanel(); }

  void UpdatePanelData() override {
    // any_cast on a pointer gives null instead of throwing when openData holds another type, and
    // the panel then leaves its widgets as they are.
    auto* given = std::any_cast<ReconViewModelPtr>(&openData);
    shown = given ? *given : nullptr;
    if (!shown) return;
    // What is known of the city may have changed since.
    GameData::Instance().ReconData->GetReconDataById(shown->TargetId);
    // The refresh writes into the shared record itself, so its result is not needed here. If the
    // history has lost the entry, the values last known are shown.
    UpdateReconInfo(*shown);
  }

  void UpdateReconInfo(const ReconViewModel& report) {
    std::string name = report.PlayerName;
    if (report.IsCity) name += " " + LocalizationManager::GetContent("public2017", report.CityLevel);
    window->playerNameLabel->SetText(name);
    // The hall of that level lends its icon; a target that is no city, or a level without a table
    // row, gets the empty name.
    const auto* hall = report.IsCity ? MetaBuilding::GetMetaBuildingByLevel(report.CityLevel) : nullptr;
    window->icon->SetSpriteName(hall ? hall->icon : "");
    window->cityDefenceProp->object.SetActive(report.IsCity);
    // Reads like 1200/3000. For other targets the text is set too, but its object has just been
    // switched off.
    window->cityDefenceProp->valueText->SetText(
        Format("{0}/{1}", {report.CityCurDefence, report.CityMaxDefence}));
    window->positionLabel->SetText(UIUtil::GetUILabelCommaCoordinateString(report.PosX, report.PoxZ));
    window->descLabel->SetText(LocalizationManager::GetContent("spyTime1") +
                               ReconUtils::GetReconTimeFormat(report.ReconTime));
    window->resourceGrid.Show(report.ResList);
    window->powerGrid.Show(report.PowerList);
    window->additionDetailGrid.Show(report.PropList);
    // The heading is the sum of the three rows in the grid, without the defending hero's power.
    window->powerGrid->title->SetText(ResourceUtils::GetResourceShowStr(report.TotalPower));
  }

  void OnClickReturnBtnOrMaskAction() override {
    // openData is passed on as it came, still holding a ReconViewModelPtr, so the city's screen
    // gets the record shown here.
    if (shown) PanelUtils::OpenPanel(PanelID::MapCityInfoPanel, openData);
    HidePanel();
  }
  void OnClickPosBtn() {
    if (shown) CameraUtils::JumpToPos({shown->PosX, shown->PoxZ}, true);
  }
  void OnClickArmyDetailBtn() {
    tips.UpdateShowInfo(LocalizationManager::GetContent("investigation012"),
                        window->armyDetailBtn->Position(),
                        TipsBubble::TipsBubbleArrowPosTypeEnum::BOTTOM_RIGHT);
  }

  ReconViewModelPtr shown;
  TipsBubble tips;
};

// `scouts` is a single member, so order and refusal meet the same show, and a second order
// restarts it instead of running beside it.
class ReconReportProcessor : public UIProcessor<ReconReportPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &ReconReportProcessor::OnStartRecon}, {this, &ReconReportProcessor::OnRefused}};
  }
  void OnStartRecon(const ME_StartRecon& event) {
    // The cast needs the exact type the sender put in: an IMapTileData*, not a pointer to a class
    // derived from it. Anything else, and a tile that is no land, ends as null, which
    // ShowStartRecon ignores.
    auto* tile = std::any_cast<IMapTileData*>(&event.tileData);
    scouts.ShowStartRecon(tile ? dynamic_cast<MapLandNodeData*>(*tile) : nullptr);
  }

  void OnRefused(const Game::Protocols::BizReqError&, const Game::Protocols::CgRecon& request) {
    // The refused request comes along with the error, and its tile tells whether the running show
    // is the one meant. Its y is the z of CallBack.
    scouts.CallBack(request.x, request.y);
  }

  ReconController scouts;
};

}  // namespace

ProcessorList ReconModule::ListProcessors() { return New<ReconReportProcessor>(); }

}  // namespace HotFix_Project
