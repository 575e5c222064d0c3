/*
 * Shows what a map tile's event is, what the land yields, who defends it and what beating him
 * brings. One panel template serves two modules under two panel ids. On each update it finds the
 * tile's place from the open data, looks the node up in the map data, and fills the description,
 * the rewards and the power from it.
 */
#include "features/world/EventModule.h"

#include "Code/Framework/texts/Localization.h"
#include "config/MapTables.h"
#include "features/resources/CurrencyUtils.h"
#include "features/world/InfoRows.h"
#include "features/world/MapEventUtils.h"
#include "features/world/NoteEventInfoWindow.h"
#include "features/world/PanelID.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "ui/dialogs/ItemLook.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

namespace {

// The same screen stands in two features.
template <int32_t panelId>
class EventNodePanel : public UIPanel<panelId, NoteEventInfoWindow> {
  using Base = UIPanel<panelId, NoteEventInfoWindow>;
  using Base::window;

  void InitLanguage() override {
    SetTexts({{window->rewardGrid->title, "commanderDetails031"},
              {window->totalPowerTitle, "public2021"},
              {window->landOutputDescLabel, "领土生产:"}});
  }
  void AddEvent() override {
    this->OnEvent(window->rewardGrid, &UIGridListComponent::OnItemEventAction,
                  &EventNodePanel::OnRewardItemHandler);
  }
  // The bubble goes before the window starts to close, so it does not hang over the closing
  // animation.
  void OnPanelAnimHideBefore() override { window->HideTipsInfo(); }

  void UpdatePanelData() override {
    // Only the place is taken from the open data. The node itself is looked up again by its
    // position, so the window shows what the map data holds now.
    const auto place = PlaceInfo::PlaceIn(this->openData);
    const MapEventNodeData* node =
        place ? GameData::Instance().MapSceneData->GetMapEventTileDataByPos(place->x, place->y) : nullptr;
    if (!node) return;
    UpdateMapNodeInfo(*node);
    UpdateRewardInfo(*node);
    UpdatePowerInfo(MapEventUtils::GetMetaInitialNpcByTileData(node));
  }

  // An event that the tables do not know leaves title, description and picture empty, so nothing
  // of an earlier tile remains. A tile without a resource shows "-" as its output.
  void UpdateMapNodeInfo(const MapEventNodeData& node) {
    const auto* event = MetaNodeEvent::Get(node.metaId);
    window->titleLabel->SetText(event ? LocalizationManager::GetContent(event->title) : "");
    window->descLabel->SetText(event ? LocalizationManager::GetContent(event->des) : "");
    window->picture->SetSpriteName(event ? event->image : "");
    const MetaResource* land = GameData::Instance().MapSceneData->GetMetaResourceByPos(node.x, node.y);
    window->landOutputLabel->SetText(land ? CurrencyUtils::GetCurrencyShowName(land->OutputType()) + " " +
                                                land->PerHourOutputFmtStr()
                                          : "-");
  }
  void UpdateRewardInfo(const MapEventNodeData& node) {
    RewardList rewards = MapEventUtils::GetMapNodeRewards(&node);
    window->rewardContainer->SetActive(!rewards.empty());
    window->rewardGrid.Show(rewards);
  }
  // Without a defender the power is shown as that of 0.
  void UpdatePowerInfo(const MetaInitialNpc* defender) {
    window->totalPower->SetText(PlaceInfo::PowerText(defender ? defender->totalPower : 0));
    window->powerGrid.Show(PlaceInfo::PowerOf(defender));
  }

  void OnRewardItemHandler(IItemData& row, int32_t event, const std::any&) {
    auto* reward = row.Data().As<BaseRewardInfo>();
    if (event != ItemDataConst::ITEM_EVENT_CLICK || !reward) return;
    auto* item = dynamic_cast<ItemRewardInfo*>(reward);
    // No bubble for equipment, nor for an item without a table entry. Resources and soldiers are
    // no ItemRewardInfo, so they pass this check and get their bubble.
    if (item && (!item->Meta() || ItemLook::IsEquipment(*item->Meta()))) return;
    window->ShowTipsInfo(row.Obj()->Position(), reward->Name(), reward->Desc());
  }
};

using EventInfoProcessor = UIProcessor<EventNodePanel<PanelID::EventInfoPanel>>;
using MapNodeInfoProcessor = UIProcessor<EventNodePanel<PanelID::MapNodeInfoPanel>>;

}  // namespace

// The two modules differ in the panel id alone; a change to the template reaches both screens.
ProcessorList EventModule::ListProcessors() { return New<EventInfoProcessor>(); }
ProcessorList MapNodeInfoModule::ListProcessors() { return New<MapNodeInfoProcessor>(); }

}  // namespace HotFix_Project
