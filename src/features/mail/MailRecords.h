// A letter as the client keeps it, made once of what the server sent. The store (MailGameData.h) owns them;
// lists and screens hold the same ones, always as MailPtr, and so see it change.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "features/rewards/RewardUtils.h"

namespace Client {
struct AllianceJsonAlliance;
struct BattleDropItems;
struct ReconJsonContent;
}  // namespace Client
namespace Game::Protocols {
struct MMailData;
struct MRewardData;
}  // namespace Game::Protocols

namespace HotFix_Project {

// The boxes, as the server numbers them.
enum class MailMainMetaTypeEnum : int32_t { SYSTEM = 1, ALLIANCE, FIGHT };

// What has happened; the hundreds are those of the box.
enum class MailSubMetaTypeEnum : int32_t {
  WELCOME = 101,
  CITY_DESTRYED,
  UNDER_ATTACK,
  ALLIANCE_INVITE = 201,
  ALLIANCE_EXIT,
  ALLIANCE_REFUSE,
  ALLIANCE_WELCOME,
  ALLIANCE_NEW_LEADER,
  ALLIANCE_DISBAND,
  ALLIANCE_CANCLE_LEADER,
  ALLIANCE_BECOME_LEADER,
  BATTLE_SUCCESS = 301,
  PLAYER_RECONED,
  BATTLE_FAILURE
};

// How a letter is shown when it is open.
enum class MailTypeEnum : int32_t {
  Text,
  Alliance,
  Battle,
  Scouted,
  Failure  // of the player's scouts; the server writes no such letter yet
};

struct MailBaseViewModel {
  enum class MailStatusTypeEnum : int32_t { MAIL_NEW, MAIL_OPENED, MAIL_RECEIVED_REWARD };

  std::string Id;
  MailMainMetaTypeEnum MainMalType{};
  MailSubMetaTypeEnum SubType{};
  MailTypeEnum MailType{};
  MailStatusTypeEnum MailStatus{};
  bool IsLock = false;  // against being deleted
  int64_t mailTime = 0, ValidTime = 0;

  std::string previewTitle, PreviewText, Sender;
  std::string Content;                // the whole text
  std::vector<RewardPtr> RewardList;  // claimed ones, too
  bool canReward = false;             // an alliance's gift may be claimed; an invitation is answered

  std::shared_ptr<const Client::AllianceJsonAlliance> Alliance;  // whose letter it is
  std::string BattleReportID;
  bool BattleSucess = false;
  int32_t PosX = 0, PosZ = 0;  // where scouts failed
  std::shared_ptr<const Client::ReconJsonContent> ReconInfo;

  bool IsNew() const { return MailStatus == MailStatusTypeEnum::MAIL_NEW; }
  // There is something in it that the player has not taken yet.
  bool HasReward() const {
    return !RewardList.empty() && MailStatus != MailStatusTypeEnum::MAIL_RECEIVED_REWARD;
  }
  bool CanGetReward() const { return MainMalType != MailMainMetaTypeEnum::ALLIANCE || canReward; }
  std::string MailTime() const;  // "2026-12-24 18:30:00", where the player is
};
using MailPtr = std::shared_ptr<MailBaseViewModel>;

struct MailUtils {
  // None, with a word in the log, for a letter that can't be read.
  static MailPtr ReadMail(const Game::Protocols::MMailData& data);
  static RewardList GenerateRewards(const std::vector<std::shared_ptr<Game::Protocols::MRewardData>>& datas);
  static RewardList GenerateRewards(const std::vector<std::shared_ptr<Client::BattleDropItems>>& datas);
  static RewardPtr GenerateRewardByType(int32_t type, int32_t count, int32_t metaId);  // or none
  static std::string GetMailTime(int64_t time);
  static std::string GetMailPreviewTitleBySubType(MailSubMetaTypeEnum subType);
  static std::string GetMailPreviewTextBySubType(MailSubMetaTypeEnum subType);
  static const char* GetMailCategaryTypeEnumKey(MailMainMetaTypeEnum type);  // of the box's name
};

}  // namespace HotFix_Project
