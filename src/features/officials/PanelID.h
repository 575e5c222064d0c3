// Screens of the officials' hall.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

// These numbers tie a panel's class, which takes one as its template argument, to the calls that
// open it, so two screens must not share a value.
inline constexpr int32_t TechPanel = 8;
inline constexpr int32_t OfficialAppointmentSubPanel = 11;
inline constexpr int32_t TreatmentSubPanel = 12;
inline constexpr int32_t CollectionPanel = 13;
inline constexpr int32_t ArmyTrainingSubPanel = 17;
inline constexpr int32_t ArmyListPanel = 18;
inline constexpr int32_t OfficialInfoPanel = 20;
inline constexpr int32_t RecruitSubPanel = 23;
inline constexpr int32_t TreatmentPopupPanel = 30;
inline constexpr int32_t SoldierTrainPopupPanel = 45;

}  // namespace HotFix_Project::PanelID
