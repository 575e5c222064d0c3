/*
 * Keeps lookups beside the offline tables: texts by key, soldiers by level and resource points by
 * type. Each such row enters itself in its Init, and ClearIndexes empties the lookup again. The
 * lookups hold plain pointers to rows, so they must be emptied whenever the rows go. Soldiers take
 * their looks from a second table, through EffectText.
 */
#include "config/OfflineTables.h"

#include <map>

#include "Code/Framework/log/Debug.h"
#include "config/Index.h"

namespace Game::Meta {

using std::string;

namespace {

// Of two rows with the same key the later one stays, as with the types below.
constinit RowIndex<string, MetaDemo_Key> textsByKey;
constinit RowIndex<int32_t, MetaIslandResource> resourcesByType;
// Ordered by level, which lets MaxLevel take the last entry.
constinit Engine::Global<std::map<int32_t, MetaDemo_Soldier::List>> soldiersByLevel;

// A text of the row that says how the soldier looks.
const string& EffectText(int32_t id, const string MetaSoldierEffect::* text, const char* what) {
  // Static, because callers get a reference that must outlive the call.
  static const string none;
  if (const MetaSoldierEffect* effect = MetaSoldierEffect::Get(id)) return effect->*text;
  Engine::LogError(string("Soldier not find ") + what + " by id=" + Engine::ToText(id));
  return none;
}

}  // namespace

// Texts

void MetaDemo_Key::Init() { (*textsByKey)[keyID] = this; }
void MetaDemo_Key::ClearIndexes() { textsByKey->clear(); }

const string& MetaDemo_Key::GetStrByKey(std::string_view storyKey) {
  static const string none = "Not Key";
  const MetaDemo_Key* row = Find(textsByKey, string(storyKey));
  return row ? row->desc : none;
}

// Soldiers

void MetaDemo_Soldier::Init() { (*soldiersByLevel)[level].push_back(this); }
void MetaDemo_Soldier::ClearIndexes() { soldiersByLevel->clear(); }

int32_t MetaDemo_Soldier::MaxLevel() {
  // If the only levels were -2 and -1, the answer would be 0, not -1.
  return soldiersByLevel->empty() ? 0 : std::max(soldiersByLevel->rbegin()->first, 0);
}
const MetaDemo_Soldier::List* MetaDemo_Soldier::GetMetaListByLevel(int32_t level) {
  auto found = soldiersByLevel->find(level);
  return found == soldiersByLevel->end() ? nullptr : &found->second;
}
const MetaDemo_Soldier* MetaDemo_Soldier::GetMetaListByLevel(int32_t level, int32_t type) {
  const List* list = GetMetaListByLevel(level);
  // This list ends with the call, but the returned pointer leads to the row itself and stays good.
  List fitting = list ? FilterListByType(*list, type) : List();
  return fitting.empty() ? nullptr : fitting.front();
}
// Keeps the order of the given list, so the first match above is the first one loaded.
MetaDemo_Soldier::List MetaDemo_Soldier::FilterListByType(const List& list, int32_t type) {
  List fitting;
  for (const MetaDemo_Soldier* soldier : list)
    if (soldier->type == type) fitting.push_back(soldier);
  return fitting;
}

const string& MetaDemo_Soldier::Asset() const {
  return EffectText(asset, &MetaSoldierEffect::asset, "asset");
}
const string& MetaDemo_Soldier::HitEffect() const {
  return EffectText(asset, &MetaSoldierEffect::hitEffect, "hitEffect");
}
const string& MetaDemo_Soldier::NpcHitEffect() const {
  return EffectText(asset, &MetaSoldierEffect::enemyHitEffect, "hitEffect");
}

// Resource points

void MetaIslandResource::Init() { (*resourcesByType)[type] = this; }
void MetaIslandResource::ClearIndexes() { resourcesByType->clear(); }

const MetaIslandResource* MetaIslandResource::GetMetaByType(int32_t type) {
  const MetaIslandResource* row = Find(resourcesByType, type);
  if (!row) ::Frame::Debug::LogError("not find MetaIslandResource by type ={0}", type);
  return row;
}

}  // namespace Game::Meta
