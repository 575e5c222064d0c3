// What the city knows of war: the soldiers that it can train, and those that a higher city hall will bring. A
// link leads to what is needed for them.
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "features/armies/SoldierCard.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/PanelID.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/text/UITextSuperLink.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Meta;
using namespace Game::Protocols;

namespace {

// Lists the kinds of soldiers under three tabs and shows the details of the chosen one. A tab that
// is selected leads to ShowTab, which fills the list and passes its first entry to ShowSoldiers; a
// tap on a row leads there directly. Which kinds are known isn't stored but asked of CanTrained
// each time. When the city hall's level changes, OnCityHallGrown therefore filters again and keeps
// the choice if it can. The link among the details opens the upgrade window for the city.
class TechCard : public SoldierCardItemDataWindow {
  void ShowSelected(bool selected) override { selectBG->SetActive(selected); }
};

struct TechParts {
  Ref<Label> title, nameLbl, desLbl, researchCostLbl, needLbl;
  Ref<UIToggleGroup> tabs;
  RowsOf<TechCard> aleardyHaveGrid;
  Ref<Object> chosenObj;
  Ref<SpriteWidget> soldierSP;
  std::vector<Ref<UIKevValueSpriteTextComponent>> figureRows;
};

class TechPanel : public UIPanel<PanelID::TechPanel, WindowOf<TechParts>> {
  // The toggle group takes these values as its options, so they must follow the order of its
  // toggles.
  enum Tab : int32_t { All, Known, Unknown };

  void InitLanguage() override {
    SetTexts({{window->title, "techTitle"}});
    for (const auto& [tab, name] :
         {std::pair(All, "public699"), {Known, "techKnown"}, {Unknown, "techUnknown"}})
      window->tabs->SetTitle(tab, LocalizationManager::GetContent(name));
    // Made before any soldiers are shown, as ShowSoldiers writes the needs through it without a
    // check.
    needs = std::make_unique<UITextSuperLink>(window->needLbl);
    needs->AddLinkMatchAction(LinkMatchTypeEnum::TECH_ATTRIBUTE_MATCH,
                              [this](const auto&) { OpenCityHall(); });
  }
  void AddEvent() override {
    OnEvent(window->tabs, &UIToggleGroup::onSelect, &TechPanel::ShowTab);
    OnRow(window->aleardyHaveGrid, &TechPanel::ShowSoldiers);
    OnState({State::Player::buildingModule, State::BuildingModule::mainBuilding, State::Building::level},
            &TechPanel::OnCityHallGrown);
    window->tabs->IsActive = true;
  }
  void UpdatePanelData() override { ShowTabs(All); }
  void OnLoggedInAgain() override { OnCityHallGrown(); }
  // Whoever looks at some soldiers goes on with them, where they are still in the list.
  void OnCityHallGrown() {
    const int32_t tab = window->tabs->Current();
    const auto* chosen = window->aleardyHaveGrid->SelectData().As<SoldierViewModel>();
    // The table's row is kept, not the view model: SoldiersOf makes new models at each call, and
    // what they share with the old ones is the row.
    const MetaSoldier* kind = chosen ? chosen->meta : nullptr;
    LockEmptyTabs();
    const auto shown = SoldiersOf(tab);
    auto place = std::ranges::find(shown, kind, &SoldierViewModel::meta);
    // A kind that can now be trained has left the Unknown tab, for instance. ShowTabs then starts
    // over in the same tab, or in All if that tab has become empty.
    if (place == shown.end()) return ShowTabs(tab);
    window->aleardyHaveGrid->SetDataList(MakeDataList(shown));
    // The place in the list may have moved even though the kind is the same: with two kinds gone
    // from before it, index 5 becomes 3.
    window->aleardyHaveGrid->SetSelectIndex(static_cast<int32_t>(place - shown.begin()));
    // The details change as well, since the line about what is needed goes once the kind can be
    // trained.
    ShowSoldiers(**place, window->aleardyHaveGrid->object);
  }

  // Only those with soldiers: the highest city hall knows them all.
  void ShowTabs(int32_t chosen) {
    LockEmptyTabs();
    window->tabs->SetOption(SoldiersOf(chosen).empty() ? All : chosen, true);
  }
  void LockEmptyTabs() {
    // All is left out, because ShowTabs falls back on it when the wanted tab is empty.
    for (int32_t tab : {Known, Unknown}) window->tabs->SetOptionDisabled(tab, SoldiersOf(tab).empty());
  }
  static std::vector<SoldierViewModelPtr> SoldiersOf(int32_t tab) {
    std::vector<SoldierViewModelPtr> all;
    for (const MetaSoldier& kind : MetaSoldier::GetAll())
      all.push_back(std::make_shared<SoldierViewModel>(kind.id));
    // Known keeps the kinds for which CanTrained is true, Unknown those for which it is false. For
    // Unknown the right side is false, so a trainable kind differs from it and is erased.
    if (tab != All) std::erase_if(all, [=](const auto& one) { return one->CanTrained() != (tab == Known); });
    return all;
  }

  void ShowTab(Object&, int32_t tab, bool) {
    const auto shown = SoldiersOf(tab);
    window->aleardyHaveGrid.Show(shown);
    // An empty list hides the details, and the return below keeps shown[0] from being read.
    window->chosenObj->SetActive(!shown.empty());
    if (shown.empty()) return;
    window->aleardyHaveGrid->SetSelectIndex(0);
    ShowSoldiers(*shown[0], window->aleardyHaveGrid->object);
  }

  void ShowSoldiers(SoldierViewModel& soldiers, Object&) {
    // Reads through meta without a check: the models in this list are made from rows of the table.
    const MetaSoldier& kind = *soldiers.meta;
    window->nameLbl->SetText(LocalizationManager::GetContent(kind.name));
    window->desLbl->SetText(LocalizationManager::GetContent(kind.desc));
    window->soldierSP->SetSpriteName(kind.icon);
    window->researchCostLbl->SetText(ToText(static_cast<int64_t>(kind.needResource1.b)));
    ShowSoldierFigures(kind, window->figureRows);
    const MetaBuilding* hall = MetaBuilding::GetMetaBuildingByLevel(kind.buildingLvLimit);
    // Shown only for kinds that can't be trained yet, and only if the table has a building for the
    // level they need.
    window->needLbl->object.SetActive(hall && !soldiers.CanTrained());
    if (hall)
      needs->UpdateShowText(LocalizationManager::GetContent(
          "techNeeds", LocalizationManager::GetContent(hall->name), kind.buildingLvLimit));
  }

  void OpenCityHall() {
    const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
    // Before the city is known a tap on the link does nothing. The upgrade window is given the map
    // tile at the city's position, not the city itself.
    if (const MapCityData* city = scene.MainCityData)
      OpenOtherPanel(PanelID::BuildingUpgradePopupPanel,
                     Engine::Ref<MapLandNodeData>(scene.GetMapLandTileDataByPos(city->X, city->Y)));
  }

  std::unique_ptr<UITextSuperLink> needs;
};

}  // namespace

std::unique_ptr<Processor> MakeTechProcessor() { return std::make_unique<UIProcessor<TechPanel>>(); }

}  // namespace HotFix_Project
