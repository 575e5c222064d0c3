// The world map: lands, their defenders, continents and events.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "config/PerHourOutput.h"
#include "config/RewardKinds.h"
#include "config/Table.h"
#include "schema/tables/map.h"

namespace Game::Meta {

// A kind of land.
struct MetaResource : KeyedTable<MetaResource, Columns::MetaResource> {
  HotFix_Project::GameCurrencyEnum OutputType() const {
    return static_cast<HotFix_Project::GameCurrencyEnum>(type);
  }
  const std::string& PerHourOutputFmtStr() const { return perHourOutput.Text(output); }

 private:
  PerHourOutput perHourOutput;
};

// A defender of lands.
struct MetaInitialNpc : KeyedTable<MetaInitialNpc, Columns::MetaInitialNpc> {
  int64_t totalPower = 0;
  std::map<int32_t, int64_t> powerDic;  // by category, 1 to 3; those without power are left out

 private:
  void Init() override;
  void AddToPowerDic(int64_t power, int32_t category);
};

// Only this client's own configuration has this one.
struct MetaGuardsFace : KeyedTable<MetaGuardsFace, Columns::MetaGuardsFace> {};

struct MetaInitialState : KeyedTable<MetaInitialState, Columns::MetaInitialState> {};

struct MetaNodeEvent : KeyedTable<MetaNodeEvent, Columns::MetaNodeEvent> {
  enum class EventTypeEnum : int32_t {
    Event_None = 0,
    Event_Npc = 1,
    Event_Drop = 2,
    Event_Special = 3,
    Event_Reward = 4,
  };
  EventTypeEnum EventType() const { return static_cast<EventTypeEnum>(type); }
  bool IsBattleEvent() const {
    return EventType() == EventTypeEnum::Event_Npc || EventType() == EventTypeEnum::Event_Drop;
  }
};

// A choice that a special event offers.
struct MetaNodeEventSpecial : KeyedTable<MetaNodeEventSpecial, Columns::MetaNodeEventSpecial> {
  enum class EventTypeEnum : int32_t {
    Event_None = 0,
    Event_Attack = 1,
    Event_Reward = 2,
    Event_Exchange = 3,
    Event_Ignore = 4,
  };
  struct Preview {
    HotFix_Project::RewardTypeEnum type;
    int32_t item;
    int64_t count;
  };

  EventTypeEnum EventType() const { return static_cast<EventTypeEnum>(type); }
  std::string OpetionDes;  // in the language in which the table was loaded
  // What an exchange asks for.
  int32_t ExchangeEventNeedItemId = 0, ExchangeEventNeedItemCount = 0;
  HotFix_Project::RewardTypeEnum ExchangeType{};

  std::vector<int32_t> DropList() const;  // rewards; none for fights and for leaving
  const char* GetOptionIcon() const;      // sprites; none for other kinds
  const char* GetBgSprite() const;
  std::optional<Preview> GetPreviewReward() const;

  // The choices of an event, in the order of the table, or none.
  static const std::vector<const MetaNodeEventSpecial*>* GetEventSpecialListByGroupId(int32_t groupId);
  static bool IsHaveEventSpecialTypeInGroup(int32_t groupId, EventTypeEnum type);

  static void ClearIndexes();

 private:
  void Init() override;
};

struct MetaNodeEventGroup : KeyedTable<MetaNodeEventGroup, Columns::MetaNodeEventGroup> {};

}  // namespace Game::Meta
