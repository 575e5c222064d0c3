#include "features/alliance/AllianceGameData.h"

#include <algorithm>

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/texts/Localization.h"
#include "config/AllianceTables.h"
#include "features/alliance/AllianceUtils.h"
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
  NoticeUtils::Refuse("没有该权限，不能进行操作");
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

void AllianceGameData::Take(const Game::Protocols::GcAllianceEnter& answer) {
  if (answer.simpleInfo) SelectAlliance = answer.simpleInfo;
  Rank = answer.rank;
  Permission = answer.permission;
}

void AllianceGameData::Take(const Game::Protocols::GcAllianceBox& answer) {
  Status = answer.status;
  Vitality = 0;
  for (const auto& member : answer.members)
    if (member->roleId == PlayerGameInfo::Instance().PlayerData()->id)
      Vitality = member->vitality.value_or(0);
}

int32_t AllianceGameData::ChestsToOpen() const {
  int32_t count = 0, place = 0;
  for (const auto& [reward, share] : Game::Meta::MetaAllianceSetting::Inst()->AllianceRewarditem)
    if (!(Status & 1 << place++) && AllianceUtils::IsChestUnlocked(Vitality, share)) count++;
  return count;
}

int32_t AllianceGameData::RewardsToClaim() const {
  return static_cast<int32_t>(std::ranges::count_if(Rewards, [](const auto& award) {
    return !award->isReceived && award->reward &&
           award->reward->expireTime.value_or(0) > TheGameConfig().ServerTime();
  }));
}

void AllianceGameData::ForgetReward(const std::string& id) {
  std::erase_if(Rewards, [&](const auto& award) { return award->reward && award->reward->id == id; });
}

void AllianceGameData::ForgetNews() {
  Status = Vitality = Applicants = 0;
  Rewards.clear();
}

}  // namespace HotFix_Project
