/*
 * Reads the player's data from the current state on each call, plain fields through StateValue,
 * flag and portrait through Choice, which puts a standard value where no choice was made.
 */
#include "features/profile/LordInfoGameData.h"

#include "model/StateValue.h"

namespace HotFix_Project {

using Game::Protocols::MPlayerData, Game::Protocols::MPlayerInfoData;

namespace {

// Servers write the field's own name for a choice that nobody has made.
std::string Choice(std::optional<std::string> MPlayerInfoData::* field, const char* nothing,
                   const char* standard) {
  auto player = PlayerGameInfo::Instance().PlayerData();
  const MPlayerInfoData* info = player ? player->playerInfo.get() : nullptr;
  std::string chosen = info ? (info->*field).value_or(nothing) : nothing;
  // A missing player, missing info and a missing field have all become the field's own name by
  // now, so one comparison covers them. For the country, "country" gives "CN", while "DE" stays
  // "DE".
  return chosen == nothing ? standard : chosen;
}

}  // namespace

std::string LordInfoGameData::Name() const {
  return StateValue(&MPlayerData::playerInfo, &MPlayerInfoData::name);
}
std::string LordInfoGameData::Country() const { return Choice(&MPlayerInfoData::country, "country", "CN"); }
std::string LordInfoGameData::Head() const { return Choice(&MPlayerInfoData::head, "head", "head_img_1"); }
int32_t LordInfoGameData::Level() const {
  return StateValue(&MPlayerData::playerInfo, &MPlayerInfoData::level);
}
int64_t LordInfoGameData::CreatTime() const {
  return StateValue(&MPlayerData::playerInfo, &MPlayerInfoData::createTime);
}
std::string LordInfoGameData::AllianceId() const {
  return StateValue(&MPlayerData::playerInfo, &MPlayerInfoData::allianceId);
}

}  // namespace HotFix_Project
