// The alliance's screens.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

// Each number stands for one panel, both as the template argument of its class and in
// OpenOtherPanel, so no two may be equal.
inline constexpr int32_t AllianceManagePanel = 24;
inline constexpr int32_t CreateAlliancePanel = 55;
inline constexpr int32_t AllianceInfoPanel = 56;
// The first settings menu; its entries refer to further panels by these numbers.
inline constexpr int32_t AllianceSettionPanel = 57;
inline constexpr int32_t AllianceNoticeExitPanel = 58;
inline constexpr int32_t AllianceFlagPanel = 63;
// The second menu, reached from the first, with the texts that can be changed.
inline constexpr int32_t AllianceUpdateSettingPanel = 65;
inline constexpr int32_t AllianceAllAddPanel = 66;
inline constexpr int32_t AddAllianceInfoPanel = 67;
inline constexpr int32_t AllianceUpdateName = 68;
inline constexpr int32_t AllianceUpdateAliasName = 69;
inline constexpr int32_t AllianceMemberPanel = 70;
inline constexpr int32_t AllianceMemberInfoPanel = 71;
inline constexpr int32_t AllianceSalePanel = 72;
// Works on the auction in AllianceAuctionData, which the sale panel sets before opening it.
inline constexpr int32_t AllianceCustomPanel = 73;
inline constexpr int32_t AllianceAwardPanel = 74;
inline constexpr int32_t AllianceDonatePanel = 75;
inline constexpr int32_t AllianceChangeLanguagePanel = 76;
inline constexpr int32_t AllianceDeclarationPanel = 77;
inline constexpr int32_t AllianceRequestAgreePanel = 78;
inline constexpr int32_t AllianceRequestRefusePanel = 79;
// The settings menu and the panel's class both use this spelling, so it can only be changed in all
// places together.
inline constexpr int32_t AllianceTitlePanle = 80;
inline constexpr int32_t MySelfAllianceInfoPanel = 81;
inline constexpr int32_t OtherAllianceInfoPanel = 82;
inline constexpr int32_t LookOtherAllianceInfoPanel = 83;
inline constexpr int32_t AllianceRankPopPanel = 85;
inline constexpr int32_t AlliancePlayLeaguePanel = 86;
inline constexpr int32_t AllianceAuthorityPanel = 87;
inline constexpr int32_t AllianceInvitePanel = 88;
inline constexpr int32_t AllianceWarPanel = 89;
inline constexpr int32_t AllianceTreasureChestPanel = 90;

}  // namespace HotFix_Project::PanelID
