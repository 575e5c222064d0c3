// The game without a server. It has texts of its own: MetaDemo_Key.
#pragma once

#include <string_view>
#include <vector>

#include "config/Table.h"
#include "schema/tables/offline.h"

namespace Game::Meta {

struct MetaDemo_Key : KeyedTable<MetaDemo_Key, Columns::MetaDemo_Key> {
  // In the player's language; "Not Key" when there is none.
  static const std::string& GetStrByKey(std::string_view storyKey);

  static void ClearIndexes();

 private:
  void Init() override;
};

struct MetaDemo_Setting : SingleRowTable<MetaDemo_Setting, Columns::MetaDemo_Setting> {};
struct MetaDemo_Building : KeyedTable<MetaDemo_Building, Columns::MetaDemo_Building> {};

struct MetaSoldierEffect : KeyedTable<MetaSoldierEffect, Columns::MetaSoldierEffect> {};

struct MetaDemo_Soldier : KeyedTable<MetaDemo_Soldier, Columns::MetaDemo_Soldier> {
  using List = std::vector<const MetaDemo_Soldier*>;

  const std::string& Name() const { return MetaDemo_Key::GetStrByKey(name); }
  // How the soldier looks and strikes; an empty text and an error line when nothing says it.
  const std::string& Asset() const;
  const std::string& HitEffect() const;
  const std::string& NpcHitEffect() const;

  static int32_t MaxLevel();                                                       // 0 before loading
  static const List* GetMetaListByLevel(int32_t level);                            // or none
  static const MetaDemo_Soldier* GetMetaListByLevel(int32_t level, int32_t type);  // the first, or none
  static List FilterListByType(const List& list, int32_t type);
  static const MetaDemo_Soldier* LastData() { return Last(); }  // or none

  static void ClearIndexes();

 private:
  void Init() override;
};

struct MetaDemo_Npc : KeyedTable<MetaDemo_Npc, Columns::MetaDemo_Npc> {
  const std::string& Name() const { return MetaDemo_Key::GetStrByKey(name); }
};

struct MetaDemo_Guide : KeyedTable<MetaDemo_Guide, Columns::MetaDemo_Guide> {};
struct MetaDemo_LoadingTips : KeyedTable<MetaDemo_LoadingTips, Columns::MetaDemo_LoadingTips> {};
struct MetaIsland : KeyedTable<MetaIsland, Columns::MetaIsland> {};

struct MetaIslandResource : KeyedTable<MetaIslandResource, Columns::MetaIslandResource> {
  static const MetaIslandResource* GetMetaByType(int32_t type);  // or none, and an error line

  static void ClearIndexes();

 private:
  void Init() override;
};

struct MetaWarFog : KeyedTable<MetaWarFog, Columns::MetaWarFog> {};

}  // namespace Game::Meta
