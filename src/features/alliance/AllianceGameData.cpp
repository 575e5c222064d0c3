#include "features/alliance/AllianceGameData.h"

#include "Code/Framework/texts/Localization.h"
#include "model/GameData.h"
#include "model/StateValue.h"
#include "schema/messages.h"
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
  NoticeUtils::ShowErrorNotice(LocalizationManager::GetContent("没有该权限，不能进行操作"));
  return false;
}

bool AllianceGameData::GetPermissionByMyRank(int32_t rank, UnionClassAuthority right) const {
  return Permission.Get(KeyOf(rank, static_cast<int32_t>(right)));
}

Engine::OrderedMap<int32_t, AllianceGameData::RankPermissions> AllianceGameData::GetGridPermission() const {
  Engine::OrderedMap<int32_t, RankPermissions> grid;
  for (const auto& [key, isAllowed] : Permission) grid[key / _rankNum].Set(key % _rankNum, isAllowed);
  return grid;
}

// An answer without content says nothing about rank and rights.
void AllianceGameData::Take(const Game::Protocols::GcAllianceEnter& answer) {
  if (answer.simpleInfo) SelectAlliance = answer.simpleInfo;
  if (answer.rank > 0) Rank = answer.rank;
  if (!answer.permission.Empty()) Permission = answer.permission;
}

}  // namespace HotFix_Project
