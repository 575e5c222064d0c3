/*
 * Answers questions about the player's alliance from what the server last told. The two Take
 * methods overwrite that state, and the rights are then looked up by a key made of right and rank.
 * Whether he has an alliance is read from the player's own state instead, so it doesn't depend on
 * Take.
 */
#include "features/alliance/AllianceGameData.h"

#include "Code/Framework/texts/Localization.h"
#include "model/GameData.h"
#include "model/StateValue.h"
#include "schema/messages/alliance.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {

AllianceGameData& TheAllianceData() { return *GameData::Instance().AllianceData; }

bool AllianceGameData::JoinedAlliance() const {
  using namespace Game::Protocols;
  return !StateValue(&MPlayerData::playerInfo, &MPlayerInfoData::allianceId).empty();
}

int32_t AllianceGameData::MainScreen() const {
  return JoinedAlliance() ? PanelID::AllianceMainPanel : PanelID::AddAlliancePanel;
}

bool AllianceGameData::Allows(UnionClassAuthority right) const {
  if (Holds(right)) return true;
  NoticeUtils::Refuse("没有该权限，不能进行操作");
  return false;
}

bool AllianceGameData::GetPermissionByMyRank(int32_t rank, UnionClassAuthority right) const {
  return Permission.Get(KeyOf(rank, static_cast<int32_t>(right)));
}

// Undoes KeyOf: key 10103 is right 101 (10103 / 100) for rank 3 (the remainder).
Engine::OrderedMap<int32_t, AllianceGameData::RankPermissions> AllianceGameData::GetGridPermission() const {
  Engine::OrderedMap<int32_t, RankPermissions> grid;
  for (const auto& [key, isAllowed] : Permission) grid[key / _rankNum].Set(key % _rankNum, isAllowed);
  return grid;
}

// An answer without a summary keeps the old one, but rank and rights are always replaced.
void AllianceGameData::Take(const Game::Protocols::GcAllianceEnter& answer) {
  if (answer.simpleInfo) SelectAlliance = answer.simpleInfo;
  Rank = answer.rank;
  Permission = answer.permission;
}

void AllianceGameData::Take(const Game::Protocols::GcAllianceBox& answer) {
  Status = answer.status;
  // Cleared first, so a player who isn't among the members ends with 0 and not with an old value.
  Vitality = 0;
  for (const auto& member : answer.members)
    if (member->roleId == PlayerGameInfo::Instance().PlayerData()->id)
      Vitality = member->vitality.value_or(0);
}

}  // namespace HotFix_Project
