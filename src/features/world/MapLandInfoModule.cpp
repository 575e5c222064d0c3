/*
 * Fills the panel of a single tile: its ground, who guards it, what event lies there and whose
 * city stands on it. UpdatePanelData, which runs again on each GcMoveEyeshot, stores the tile in
 * place, from which the buttons also work, and then goes from the general to the particular:
 * ground and its guards first, then the event, which may replace part of that, then the city.
 */
#include "features/world/MapLandInfoModule.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "config/MapTables.h"
#include "config/ResourceUtils.h"
#include "config/SettingTables.h"
#include "features/world/InfoRows.h"
#include "features/world/MapEventUtils.h"
#include "features/world/PanelID.h"
#include "map/data/GuardsFace.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "schema/messages/map.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::GcMoveEyeshot;

namespace {

struct MapLandInfoParts {
  Ref<Label> titleLabel, ownerLabel, ownerName, totalPowerTitle, totalPower, areaLabel, cityName, streetLabel,
      posLabel, moneyLabel, blockHealthLabel, ownerNoneLabel, eventDescLabel;
  Ref<Object> shareBtn, ownerObj, areaObj;
  Ref<SpriteWidget> flag, landIcon;
  Ref<Label> landLevelIcon;
  RowsOf<EventNpcPowerItemWindow> powerGrid;
  RowsOf<EventMonsterRewardItemWindow> rewardGrid;
};

class MapLandInfoPanel : public UIPanel<PanelID::MapLandInfoPanel, WindowOf<MapLandInfoParts>> {
  void InitLanguage() override {
    SetTexts({{window->ownerLabel, "占领者:"},
              {window->areaLabel, "区域:"},
              {window->ownerNoneLabel, "无"},
              {window->totalPowerTitle, "public2021"}});
  }
  void AddEvent() override {
    OnClick(window->shareBtn, &MapLandInfoPanel::OnShareBtnClick);
    OnClick(window->posLabel, &MapLandInfoPanel::OnLookToPosBtnClick);
    OnRow(window->rewardGrid, &MapLandInfoPanel::ShowReward);
    // Far from home a new login tells of the place last.
    OnMessage<GcMoveEyeshot>(&MapLandInfoPanel::UpdatePanelData);
  }

  void UpdatePanelData() override {
    const auto tile = PlaceInfo::PlaceIn(openData);
    // Without a tile in the open data the panel keeps its former place and contents.
    if (!tile) {
      Debug::LogError("MapLandNodeData null ");
      return;
    }
    place = *tile;
    const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
    const MetaResource* ground = scene.GetMetaResourceByPos(place.x, place.y);
    // Ground without a row, or with an npcId that has none, counts as unguarded: power 0, no
    // picture, no rewards.
    const MetaInitialNpc* defender = ground ? MetaInitialNpc::Get(ground->npcId) : nullptr;
    ShowGround(ground);
    ShowDefender(defender);
    RewardList rewards = defender ? RewardUtils::ConvertToRewardList(defender->npcReward) : RewardList();

    // A land may carry an event, and an event may lie on a land.
    window->eventDescLabel->SetText("");
    // Has to come after ShowGround and ShowDefender, as it overwrites their picture, power and
    // level display. It also changes rewards through the reference, so the grid is filled last.
    RenderEventInfo(scene.GetMapEventTileDataByPos(place.x, place.y), rewards);
    RenderCityInfo(scene.GetMapLandTileDataByPos(place.x, place.y));
    window->rewardGrid.Show(rewards);
  }

  void ShowGround(const MetaResource* land) {
    int32_t level = land ? land->level : 0;
    window->titleLabel->SetText(MapEventUtils::NameOf(place));
    window->landLevelIcon->SetText(land ? ToText(level) : "-");
    window->landLevelIcon->object.SetActive(false);  // its name tells, while it has one
    window->moneyLabel->SetText(land ? land->PerHourOutputFmtStr() : "-");
    window->blockHealthLabel->SetText(land ? ResourceUtils::GetResourceShowStr(land->honor) : "-");
    const std::string region = land ? PlaceInfo::ContinentName(level, place.x, place.y) : "";
    // The whole block goes when no region is known, not just its text.
    window->areaObj->SetActive(!region.empty());
    window->cityName->SetText(region);
    const auto& regions = MetaSetting::Inst()->regionlevel;
    // Levels count from 1 and the list from 0: level 3 reads entry 2. Level 0, or one beyond the
    // end of the list, leaves the text empty.
    bool hasRegion = level > 0 && level <= std::ssize(regions);
    window->streetLabel->SetText(hasRegion ? LocalizationManager::GetContent(regions[level - 1]) : "");
    window->posLabel->SetText(UIUtil::GetUILabelCommaCoordinateString(place.x, place.y));
  }

  void ShowDefender(const MetaInitialNpc* defender) {
    window->totalPower->SetText(PlaceInfo::PowerText(defender ? defender->totalPower : 0));
    window->landIcon->SetSpriteName(defender ? FaceOfGuards(*defender, place) : "");
    window->powerGrid.Show(PlaceInfo::PowerOf(defender));
  }

  void RenderEventInfo(MapEventNodeData* node, RewardList& rewards) {
    const auto* event = node ? MetaNodeEvent::Get(node->metaId) : nullptr;
    // Nothing is touched without an event, so what the ground has set remains; the description was
    // emptied before the call.
    if (!event) return;
    // The title now carries the event's name in place of the ground's, so the level has to be
    // shown separately.
    window->landLevelIcon->object.SetActive(true);
    window->eventDescLabel->SetText(LocalizationManager::GetContent(event->des));
    // Events of other types change only the picture here; power and rewards stay those of the
    // ground's guards.
    if (event->EventType() != MetaNodeEvent::EventTypeEnum::Event_Npc)
      return window->landIcon->SetSpriteName(event->image);
    const MetaInitialNpc* defender = MetaInitialNpc::Get(node->NpcMetaId);
    // The guards of the ground stay on display if the event's own cannot be found.
    if (!defender) return Debug::LogError("not find meta NpcMetaId============{0}", node->NpcMetaId);
    ShowDefender(defender);
    // Of an event's rewards just the first is listed. If there are none, those of the ground
    // remain, and the test also keeps first(1) from being asked of an empty span, which is not
    // allowed.
    if (!defender->npcReward.empty())
      rewards = RewardUtils::ConvertToRewardList(std::span(defender->npcReward).first(1));
  }

  void RenderCityInfo(const MapLandNodeData* land) {
    const MapCityData* city = land ? land->CityData() : nullptr;
    // Owner and "none" are switched against each other on each update, so nothing is left over
    // from a tile shown earlier. The heading of the rewards changes with them.
    window->ownerObj->SetActive(city);
    window->ownerNoneLabel->object.SetActive(!city);
    window->rewardGrid->title->SetText(
        LocalizationManager::GetContent(city ? "heroText020" : "commanderDetails031"));
    if (!city) return;
    window->ownerName->SetText(city->NameWithAllianceAlias() + " Lv." + ToText(city->Level()));
    PlaceInfo::ShowFlag(*window->flag, city->FlagPath());
  }

  void OnClickReturnBtnOrMaskAction() override {
    OpenPrePanel();
    PlaceInfo::ShowMenuAgain(place);
  }
  void OnShareBtnClick() { PlaceInfo::Share(place); }
  void OnLookToPosBtnClick() {
    PlaceInfo::LookAt(place);
    // Hidden after the map has been told where to look, so that the place can be seen.
    HidePanel();
  }
  void ShowReward(BaseRewardInfo& reward, Object& row) {
    RewardUtils::ShowRewardTipsInfo(reward, nullptr, row);
  }

  // The tile shown last, kept as a position and not as a pointer, so it stays usable when the
  // scene makes its tiles anew.
  Vector2Int place{0};
};

}  // namespace

ProcessorList MapLandInfoModule::ListProcessors() { return New<UIProcessor<MapLandInfoPanel>>(); }

}  // namespace HotFix_Project
