// What the client knows of the player's alliance: his rank and rights in it, and what the alliance screens
// show or have chosen. The game server's answers fill it. When he changes his alliance only its chests are
// forgotten; all else stays until the next answer. Whether he has an alliance at all is told by his own state.
//
//   if (TheAllianceData().Allows(UnionClassAuthority::InvitationToJoin)) ...
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Game::Protocols {
struct GcAllianceBox;
struct GcAllianceEnter;
struct MAllianceAuctionData;
struct MAllianceMemberData;
struct MAllianceRequestData;
struct MAllianceSimpleInfoData;
}  // namespace Game::Protocols

namespace HotFix_Project {

struct MetaAllianceItem {
  enum class AllianceRank : int32_t {
    Normal = 1,
    Elite,
    Official,
    ViceLeader,
    Leader,
    Request  // no rank: who asks to join
  };
  enum class AllianceLanguage : int32_t {
    AllLanguage = 0,
    English = 1,
    Chanese = 6
  };  // rows of MetaLanguage
  // What a rank may do. The table AllianceRank describes them.
  enum class UnionClassAuthority : int32_t {
    UpdateAllianceTitle = 100,
    UpdateAllianceFlag,
    UpdateAllianceAlias = 103,
    UpdateAllianceName,
    DissolutionOfAlliance,
    TransferOfChampions,
    PlayLeague,
    UpdateAllianceDeclaration,
    UpdateAllianceAllAdd,
    InvitationToJoin,
    UpdateAllianceAnnouncement,
    UpdateAllianceLanguage,
    Test_113,
    Test_114,
    OpenTheActivity,
    BlockAllianceMessage,
    AuditToJoin,
    ImproveClass,
    TheLowerClass,
    ExitAlliance,
    ViewAlliancePermissionsDetails,
    Test_122,
    Test_123,
    ViewAllianceMembers,
    AllianceMemberMail
  };
};
using UnionClassAuthority = MetaAllianceItem::UnionClassAuthority;

// The member whom the player has chosen, and whether he is about to go up or down.
struct MemberData {
  std::shared_ptr<Game::Protocols::MAllianceMemberData> Data;
  bool UpRank = false;
};

class AllianceGameData {
 public:
  using Summary = std::shared_ptr<Game::Protocols::MAllianceSimpleInfoData>;
  using RankPermissions = Engine::OrderedMap<int32_t, bool>;  // by rank

  int32_t Rank = 0;            // the player's own, 1 to 5
  RankPermissions Permission;  // by right * 100 + rank
  Engine::OrderedMap<int32_t, std::string> RankName;

  Summary SelectAlliance;        // the player's own; before he has one, that which he looks at
  Summary OtherPanelSelectData;  // that which he looks at as a member of another
  MemberData SelectMemberData;
  std::shared_ptr<Game::Protocols::MAllianceMemberData> LeaderInfo;
  std::shared_ptr<Game::Protocols::MAllianceRequestData> AllianceRequestData;  // to be granted or refused

  // Auctions of cities: those to come, those where one may bid, and that on which the player bids.
  std::vector<std::shared_ptr<Game::Protocols::MAllianceAuctionData>> ShowList, AuctionList;
  std::shared_ptr<Game::Protocols::MAllianceAuctionData> AllianceAuctionData;

  int32_t Status = 0;    // bit i is set once treasure chest i is opened
  int32_t Vitality = 0;  // how active the player was, as the server counts

  bool isFounding = false;  // the player has ordered it, and there is no answer yet

  bool JoinedAlliance() const;
  int32_t MainScreen() const;  // the alliance's, or where one looks for one
  // Whether the player's rank has a right.
  bool Holds(UnionClassAuthority right) const { return GetPermissionByMyRank(Rank, right); }
  // The same when he makes use of it: if not, he is told.
  bool Allows(UnionClassAuthority right) const;
  bool GetPermissionByMyRank(int32_t rank, UnionClassAuthority right) const;
  // For each right, in the order of the server, which ranks have it.
  Engine::OrderedMap<int32_t, RankPermissions> GetGridPermission() const;
  static constexpr int32_t KeyOf(int32_t rank, int32_t right) {
    return static_cast<int32_t>(static_cast<uint32_t>(rank) + static_cast<uint32_t>(right) * _rankNum);
  }

  void Take(const Game::Protocols::GcAllianceEnter& answer);
  void Take(const Game::Protocols::GcAllianceBox& answer);

 private:
  static constexpr int32_t _rankNum = 100;
};

AllianceGameData& TheAllianceData();  // GameData's

}  // namespace HotFix_Project
