#include "map/menus/MapPopupMenuItems.h"

#include "Code/Framework/texts/Localization.h"
#include "config/MapTables.h"
#include "config/OfflineTables.h"
#include "engine/kit/SpriteWidget.h"
#include "features/GameData.h"
#include "features/resources/ResourceUtils.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "map/grid/MapUtils.h"
#include "offline/SMapManager.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/MapResPointController.h"
#include "offline/island/PlayerSoldier.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaDemo_Key;
using VQD::SMapManager;

namespace {

class MapNodeInfoMenuItemWindow : public PopupMenuItemWindow<MapNodeInfoMenuItemWindow> {
 public:
  static constexpr const char* ASSET_PATH =
      "Res/Templates/UI/MapCore/PopupMenuItem/MapNodeInfoMenuItemWindow.template";

  Ref<Label> titleLabel, power, levelUpNeed, levelUpNeedDes, soldierLv, soldierName, cityLv, cityName,
      cityNextLv, landName;
  Ref<Object> powerRoot, hallLevelUpRoot, goldIcon;
  Ref<SpriteWidget> defaultHead;
  static constexpr auto bindings =
      Bind<&MapNodeInfoMenuItemWindow::titleLabel, &MapNodeInfoMenuItemWindow::power,
           &MapNodeInfoMenuItemWindow::powerRoot, &MapNodeInfoMenuItemWindow::hallLevelUpRoot,
           &MapNodeInfoMenuItemWindow::levelUpNeed, &MapNodeInfoMenuItemWindow::goldIcon,
           &MapNodeInfoMenuItemWindow::levelUpNeedDes, &MapNodeInfoMenuItemWindow::soldierLv,
           &MapNodeInfoMenuItemWindow::soldierName, &MapNodeInfoMenuItemWindow::cityLv,
           &MapNodeInfoMenuItemWindow::cityName, &MapNodeInfoMenuItemWindow::cityNextLv,
           &MapNodeInfoMenuItemWindow::landName, &MapNodeInfoMenuItemWindow::defaultHead>();

  int32_t ItemType() const override { return MapPopupMenuItemType::MapNodeInfo; }

 protected:
  void ShowData() override {
    auto* data = dynamic_cast<const MapNodeInfoMenuItemData*>(ItemData.get());
    IMapTileData* tile = data ? data->tileData : nullptr;
    go->SetActive(tile);
    if (!tile) return;
    for (Label* label :
         {titleLabel.Get(), power.Get(), levelUpNeed.Get(), levelUpNeedDes.Get(), soldierLv.Get(),
          soldierName.Get(), cityLv.Get(), cityName.Get(), cityNextLv.Get(), landName.Get()})
      Write(label, "");
    for (Object* part : {powerRoot.Get(), hallLevelUpRoot.Get(), goldIcon.Get()}) Show(part, false);
    auto* land = dynamic_cast<MapLandNodeData*>(tile);
    if (!land)
      ShowTile(*tile);
    else if (land->IsCityBase())
      ShowCity(*land);
    else
      ShowLand(*land);
  }

 private:
  static void Write(Label* label, const std::string& text) {
    if (label) label->SetText(text);
  }
  void SetHead(const std::string& sprite) {
    if (defaultHead) defaultHead->SetSpriteName(sprite);
  }
  static void Show(Object* part, bool isShown) {
    if (part) part->SetActive(isShown);
  }
  static VQD::NpcLand* NpcLandOf(const IMapTileData& tile) {
    int32_t index = MapUtils::GetIndexFromGrid(tile.TilePosX(), tile.TilePosZ());
    return SMapManager::Instance().actorCtrl->GetNpcLandByIndex(index);
  }

  void ShowCity(const MapLandNodeData& land) {
    Show(hallLevelUpRoot, true);
    SetHead("castle");
    if (const MapCityData* city = land.CityData(); city && !MapDebugUtils::enabelLocalMode) {
      Write(cityName, city->NameWithAllianceAlias());
      return Write(cityLv, Format("Lv.{0}", {city->Level()}));
    }
    const VQD::MapMainBuildingController& hall = *SMapManager::Instance().mainBuildingCtrl;
    Write(cityName, hall.CurBuildingName());
    Write(cityLv, Format("Lv.{0}", {hall.curLevel}));
    int32_t missingLands = hall.GetLevelUpCount();
    if (hall.IsMaxLevel()) return Write(levelUpNeedDes, MetaDemo_Key::GetStrByKey("buildLevelMax"));
    if (missingLands == 0) return Write(levelUpNeedDes, MetaDemo_Key::GetStrByKey("buildCanUpgrade"));
    Write(levelUpNeed, ToText(missingLands));
    Write(levelUpNeedDes,
          Format("[74EB2D]Lv.{0}[-] {1}: {2}",
                 {hall.curLevel + 1, MetaDemo_Key::GetStrByKey("landInfo001"), missingLands}));
  }

  void ShowLand(const MapLandNodeData& land) {
    Show(powerRoot, true);
    VQD::NpcLand* npcLand = NpcLandOf(land);
    if (VQD::PlayerSoldier* soldier = npcLand ? npcLand->ownerSoldier.Get() : nullptr) {
      SetHead(soldier->soldierInfo->meta->Asset());
      Write(soldierLv, Format("Lv.{0}", {soldier->soldierInfo->meta->level}));
      Write(soldierName, soldier->soldierInfo->meta->Name());
      Write(power, ResourceUtils::GetResourceShowStr(soldier->CurPower()));
      return soldier->PlaySelectAnim();
    }
    int32_t index = MapUtils::GetIndexFromGrid(land.x, land.y);
    if (auto* mine = SMapManager::Instance().resPointCtrl->GetResPointMeta(index)) {
      Show(goldIcon, true);
      SetHead("chest");
      Write(soldierName, MetaDemo_Key::GetStrByKey(mine->name));
      return Write(power, Format("{0}/s", {mine->output}));
    }
    SetHead("flag");
    Write(landName, npcLand ? npcLand->landNpcMeta->Name() : GroundName({land.x, land.y}));
    Write(power, "0");
  }

  void ShowTile(const IMapTileData& tile) {
    VQD::NpcLand* npcLand = NpcLandOf(tile);
    if (!npcLand) return;
    VQD::PlayerSoldier* soldier = npcLand->ownerSoldier.Get();
    Write(titleLabel, soldier ? soldier->soldierInfo->meta->Name() : npcLand->landNpcMeta->Name());
  }
};

class CoordinateToPopupMenuItemWindow : public PopupMenuItemWindow<CoordinateToPopupMenuItemWindow> {
 public:
  static constexpr const char* ASSET_PATH =
      "Res/Templates/UI/MapCore/PopupMenuItem/CoordinateToPopupMenuItemWindow.template";

  Ref<Label> coordinateLabel, coordinateLabelDec;
  Ref<SpriteWidget> bg;
  static constexpr auto bindings =
      Bind<&CoordinateToPopupMenuItemWindow::coordinateLabel, &CoordinateToPopupMenuItemWindow::bg,
           &CoordinateToPopupMenuItemWindow::coordinateLabelDec>();

  int32_t ItemType() const override { return MapPopupMenuItemType::CoordinateTo; }

 protected:
  void ShowData() override {
    auto* data = dynamic_cast<const CoordinateToPopupMenuItemData*>(ItemData.get());
    go->SetActive(data);
    if (!data) return;
    if (coordinateLabelDec) coordinateLabelDec->SetText(LocalizationManager::GetContent("public2040"));
    if (coordinateLabel) coordinateLabel->SetText(MapUtils::GetFormatStrByPos(data->x, data->z, true));
  }
};

}  // namespace

std::string GroundName(Vector2Int tile) {
  const auto* ground = GameData::Instance().MapSceneData->GetMetaResourceByPos(tile.x, tile.y);
  return ground ? LocalizationManager::GetContent(ground->name, ground->level) : "";
}

const BasePopupMenuItemFactory& MapNodeInfoMenuItemData::ItemFactory() const {
  return PopupMenuItemFactory<MapNodeInfoMenuItemWindow>::Get();
}
const BasePopupMenuItemFactory& CoordinateToPopupMenuItemData::ItemFactory() const {
  return PopupMenuItemFactory<CoordinateToPopupMenuItemWindow>::Get();
}

}  // namespace HotFix_Project
