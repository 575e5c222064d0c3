// Servers, tables and the tutorial name screens by these numbers: here those that the framework or more than one
// feature opens. Each feature has its own in a header like this one, so that a new screen is no news to the others.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t PanelNone = 0;
inline constexpr int32_t AlertPanel = 2;
inline constexpr int32_t MainUIPanel = 3;
inline constexpr int32_t MainUI_BackCityPanel = 4;
inline constexpr int32_t BagPanel = 6;
inline constexpr int32_t OfficialListPanel = 7;
inline constexpr int32_t ResourceBarPanel = 9;
inline constexpr int32_t NoticePanel = 10;
inline constexpr int32_t ConfirmPanel = 14;
inline constexpr int32_t ResourcePanel = 16;
inline constexpr int32_t WaitingPanel = 25;
inline constexpr int32_t HeroListPanel = 26;
inline constexpr int32_t PlayerDetail = 27;
inline constexpr int32_t MailPanel = 31;
inline constexpr int32_t PlayerSetting = 34;
inline constexpr int32_t Chat = 37;
inline constexpr int32_t EventSpecialPanel = 42;
inline constexpr int32_t ArmyCreatePanel = 44;
inline constexpr int32_t TipsEquipPanel = 50;
inline constexpr int32_t TipsTreasureBoxPanel = 51;
inline constexpr int32_t TipsItemPanel = 52;
inline constexpr int32_t SoldierManage = 53;
inline constexpr int32_t AddAlliancePanel = 54;
inline constexpr int32_t BuildingUpgradePopupPanel = 60;
inline constexpr int32_t AllianceMainPanel = 84;
inline constexpr int32_t GuideDiaLogPanel = 91;
inline constexpr int32_t PayPanel = 92;
inline constexpr int32_t GuideStoryPanel = 97;
inline constexpr int32_t WorldMapUIPanel = 98;
inline constexpr int32_t GMPanel = 1000;

}  // namespace HotFix_Project::PanelID
