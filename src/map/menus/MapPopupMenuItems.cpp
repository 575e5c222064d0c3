/*
 * Shows a tile's card and coordinates in the map's menus, and makes some of the wording from the
 * config tables. The data classes hand out their windows through ItemFactory, which is the only
 * way to them from outside, as they are local to this place. ShowData casts ItemData back to the
 * kind it expects and hides the window's object when that fails.
 */
#include "map/menus/MapPopupMenuItems.h"

#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/MapTables.h"
#include "config/OfflineTables.h"
#include "config/ResourceUtils.h"
#include "engine/kit/Controls.h"
#include "engine/kit/SpriteWidget.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapLeader.h"
#include "map/grid/MapConfig.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaDemo_Key;

namespace {

struct MapNodeInfoMenuItemParts {
  Ref<Label> titleLabel, power, levelUpNeed, levelUpNeedDes, soldierLv, soldierName, cityLv, cityName,
      cityNextLv, landName;
  Ref<Object> powerRoot, hallLevelUpRoot, goldIcon;
  Ref<SpriteWidget> defaultHead;
};

class MapNodeInfoMenuItemWindow : public WindowOf<MapNodeInfoMenuItemParts, BasePopupMenuItemWindow> {
 public:
  static constexpr const char* ASSET_PATH =
      "Res/Templates/UI/MapCore/PopupMenuItem/MapNodeInfoMenuItemWindow.template";

  int32_t ItemType() const override { return MapPopupMenuItemType::MapNodeInfo; }

 protected:
  void ShowData() override {
    // The cast gives null for data of another kind and for none at all. Both hide the window
    // below, and so does data without a tile.
    auto* data = dynamic_cast<const MapNodeInfoMenuItemData*>(ItemData.get());
    IMapTileData* tile = data ? data->tileData : nullptr;
    go->SetActive(tile);
    if (!tile) return;
    // The card is asked for anew on each ShowData, so it tells the state of that moment and
    // doesn't follow later changes.
    const MapNodeCard card = TheMapLeader().TellNode(*tile);
    Write(titleLabel, card.title);
    Write(cityName, card.cityName);
    Write(cityLv, card.cityLv);
    Write(levelUpNeed, card.levelUpNeed);
    Write(levelUpNeedDes, card.levelUpNeedDes);
    Write(soldierName, card.soldierName);
    Write(soldierLv, card.soldierLv);
    Write(landName, card.landName);
    Write(power, card.power);
    Write(cityNextLv, "");
    // Null for events and bare ground, which hides both roots. A city base shows hallLevelUpRoot;
    // other land shows powerRoot, and that only if the card has a power. The two never show
    // together.
    auto* land = dynamic_cast<MapLandNodeData*>(tile);
    Show(hallLevelUpRoot, land && land->IsCityBase());
    Show(powerRoot, land && !land->IsCityBase() && !card.power.empty());
    Show(goldIcon, card.isGold);
    // Without a head the sprite stays as it was.
    if (defaultHead && !card.head.empty()) defaultHead->SetSpriteName(card.head);
  }

 private:
  // A part that is unset is passed over, so the window still works with a template that lacks some
  // of them.
  static void Write(Label* label, const std::string& text) {
    if (label) label->SetText(text);
  }
  static void Show(Object* part, bool isShown) {
    if (part) part->SetActive(isShown);
  }
};

struct CoordinatePopupMenuItemParts {
  Ref<Label> coordinateLabel;
};

class CoordinatePopupMenuItemWindow : public WindowOf<CoordinatePopupMenuItemParts, BasePopupMenuItemWindow> {
 public:
  static constexpr const char* ASSET_PATH =
      "Res/Templates/UI/MapCore/PopupMenuItem/CoordinatePopupMenuItemWindow.template";

  int32_t ItemType() const override { return MapPopupMenuItemType::Coordinate; }

 protected:
  void ShowData() override {
    auto* data = dynamic_cast<const CoordinatePopupMenuItemData*>(ItemData.get());
    go->SetActive(data);
    if (data && coordinateLabel) coordinateLabel->SetText(MapUtils::GetFormatStrByPos(data->x, data->z));
  }
};

struct CoordinateToPopupMenuItemParts {
  Ref<Label> coordinateLabel, coordinateLabelDec;
  Ref<SpriteWidget> bg;
};

class CoordinateToPopupMenuItemWindow
    : public WindowOf<CoordinateToPopupMenuItemParts, BasePopupMenuItemWindow> {
 public:
  static constexpr const char* ASSET_PATH =
      "Res/Templates/UI/MapCore/PopupMenuItem/CoordinateToPopupMenuItemWindow.template";

  int32_t ItemType() const override { return MapPopupMenuItemType::CoordinateTo; }

 protected:
  void ShowData() override {
    auto* data = dynamic_cast<const CoordinateToPopupMenuItemData*>(ItemData.get());
    go->SetActive(data);
    if (!data) return;
    if (coordinateLabelDec) coordinateLabelDec->SetText(LocalizationManager::GetContent("public2040"));
    // With true the text stands between underline tags: for 12 and 34 it is the same X 12  Y 34 as
    // on the plain plate, drawn as a link.
    if (coordinateLabel) coordinateLabel->SetText(MapUtils::GetFormatStrByPos(data->x, data->z, true));
  }
};

// Places that alliances fight for, a bone tower and an alliance's state: who holds them, and for how long. They have
// their parts; no menu shows them, and nothing is told to them yet.

struct MapBoneTowerInfoMenuItemParts {
  Ref<ProgressBar> bar;
  Ref<Label> occupantInfo, remainTitle;
  Ref<SpriteWidget> flag, barFg;
};

class MapBoneTowerInfoMenuItemWindow
    : public WindowOf<MapBoneTowerInfoMenuItemParts, BasePopupMenuItemWindow> {
 public:
  int32_t ItemType() const override { return MapPopupMenuItemType::MapBoneTowerInfo; }

 protected:
  // Fills nothing in, so the parts keep what they were loaded with, and the object isn't switched
  // on or off here.
  void ShowData() override {}
};

struct MapAllianceStateTitleInfoMenuItemParts {
  Ref<ProgressBar> remainTimeBar;
  Ref<Label> occupantInfo, remainTitle;
  Ref<SpriteWidget> flag, barFg;
  Ref<UIKeyValueTextComponent> powerArea;
  Ref<UIKevValueSpriteTextComponent> resourceArea;
};

class MapAllianceStateTitleInfoMenuItemWindow
    : public WindowOf<MapAllianceStateTitleInfoMenuItemParts, BasePopupMenuItemWindow> {
 public:
  int32_t ItemType() const override { return MapPopupMenuItemType::MapAllianceStateInfo; }

 protected:
  void ShowData() override {}
};

}  // namespace

std::string GroundName(Vector2Int tile) {
  const MapSceneGameData& map = *GameData::Instance().MapSceneData;
  const int32_t index = MapUtils::GetIndexFromGrid(tile);
  // A city tile has its name in another table, under the id that the map holds for it. It is
  // settled here: when that record is missing, the resource table isn't asked.
  if (map.GetMapTileResType(index) == MapConfig::MAP_TILE_RES_TYPE_NPC_CITY) {
    const auto* city = MetaInitialCity::Get(map.GetMapTileResId(index));
    return city ? LocalizationManager::GetContent(city->name) : "";
  }
  const auto* ground = map.GetMetaResourceByPos(tile.x, tile.y);
  return ground ? LocalizationManager::GetContent(ground->name, ground->level) : "";
}

MapNodeCard CityHallCard(const std::string& name, int32_t level, bool isBest, const std::string& lack,
                         int32_t missing, int64_t price) {
  // The named fields must keep the order in which MapNodeCard declares them; those left out keep
  // their defaults.
  MapNodeCard card{.head = "castle", .cityName = name, .cityLv = Engine::Format("Lv.{0}", {level})};
  // isBest wins over missing, so a finished hall shows neither price nor count. Otherwise missing
  // decides: 0 shows the price, while level 5 with 2 missing gives Lv.5, a need of 2 and the text
  // in lack. Each of price and lack is read in one case only.
  if (isBest) {
    card.levelUpNeedDes = MetaDemo_Key::GetStrByKey("buildLevelMax");
  } else if (missing == 0) {
    // Where other calls pass the key of a text, this one passes the pattern that joins the two
    // parts.
    card.levelUpNeedDes = LocalizationManager::GetContent(
        "{0}:{1}", MetaDemo_Key::GetStrByKey("buildCanUpgrade"), ResourceUtils::GetResourceShowStr(price));
  } else {
    card.levelUpNeed = Engine::ToText(missing);
    card.levelUpNeedDes = lack;
  }
  return card;
}

const BasePopupMenuItemFactory& MapNodeInfoMenuItemData::ItemFactory() const {
  return PopupMenuItemFactory<MapNodeInfoMenuItemWindow>::Get();
}
// The tile's numbers are copied, but of the tile itself only the address is kept, so it must live
// as long as tileData is used. The window reads just the copied numbers.
CoordinatePopupMenuItemData::CoordinatePopupMenuItemData(IMapTileData& tileData,
                                                         std::vector<PopupMenuItemAnimationPtr> animations,
                                                         Vector3 position, std::string bg, bool active)
    : x(tileData.TilePosX()), z(tileData.TilePosZ()), bg(std::move(bg)), tileData(&tileData) {
  ItemAnims = std::move(animations);
  ItemPos = position;
  Interactive = active;
}
const BasePopupMenuItemFactory& CoordinatePopupMenuItemData::ItemFactory() const {
  return PopupMenuItemFactory<CoordinatePopupMenuItemWindow>::Get();
}
const BasePopupMenuItemFactory& CoordinateToPopupMenuItemData::ItemFactory() const {
  return PopupMenuItemFactory<CoordinateToPopupMenuItemWindow>::Get();
}

}  // namespace HotFix_Project
