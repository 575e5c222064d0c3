// Rows of the screens that tell about a place on the map: who defends it, and what taking it brings.
#pragma once

#include "features/rewards/RewardUtils.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/widgets/ItemIcons.h"

namespace Game::Meta {
struct MetaInitialNpc;
}

namespace HotFix_Project {

class IMapTileData;

// How strong the defenders of one category are.
struct NpcPowerViewModel {
  static constexpr int64_t unknown = -1;
  int32_t category = 0;  // SoldierCategory
  int64_t power = unknown;
};

struct EventNpcPowerItemParts {
  Engine::Ref<Engine::SpriteWidget> iconSprite;
  Engine::Ref<Engine::Label> powerLabel;
};

class EventNpcPowerItemWindow : public RowOf<EventNpcPowerItemParts, NpcPowerViewModel> {
 protected:
  void Show(NpcPowerViewModel& power) override;
};

struct EventMonsterRewardItemParts {
  Engine::Ref<Engine::Label> nameLabel, innerLabel, countLabel;
  Engine::Ref<Engine::SpriteWidget> qualitySprite;
  Engine::Ref<ItemSpriteShow> icon;
};

// Of soldiers it shows no more than the slot.
class EventMonsterRewardItemWindow : public RowOf<EventMonsterRewardItemParts, BaseRewardInfo> {
 protected:
  void Show(BaseRewardInfo& reward) override;
};

// What these screens do alike
struct PlaceInfo {
  // Where the tile is that a screen is opened with, whatever its kind; or none. From then on the data are that place:
  // another login makes all tiles anew.
  static std::optional<Engine::Vector2Int> PlaceIn(std::any& openData);
  // "Northreach"; empty, with a word in the log, where the tables say nothing.
  static std::string ContinentName(int32_t level, int32_t x, int32_t z);
  // "?" for what nobody knows.
  static std::string PowerText(int64_t power);
  static std::vector<NpcPowerViewModel> PowerOf(const Game::Meta::MetaInitialNpc* defender);  // or none
  static void LookAt(Engine::Vector2Int place);  // moves the map there
  static void Share(Engine::Vector2Int place);
  // The map's menu that led to the screen, and had to go for it. Not while the map keeps touches away: what is there may
  // not have been told yet.
  static void ShowMenuAgain(Engine::Vector2Int tile);
  // The flag of a country, or a plain one.
  static void ShowFlag(Engine::SpriteWidget& sprite, const std::string& country);
};

}  // namespace HotFix_Project
