// What the panel framework and every screen agree on: the screens' ids, the layers they stand on, and what a
// window may ask for around itself.
#pragma once

#include <cstdint>

#include "engine/base/Math.h"

namespace HotFix_Project {

// One for each screen. Servers, tables and the tutorial name screens by these numbers.
struct PanelID {
  enum : int32_t {
    PanelNone = 0,
    LoginPanel = 1,
    AlertPanel = 2,
    MainUIPanel = 3,
    MainUI_BackCityPanel = 4,
    MainUI_PlayerInfoPanel = 5,
    BagPanel = 6,
    OfficialListPanel = 7,
    TechPanel = 8,
    ResourceBarPanel = 9,
    NoticePanel = 10,
    OfficialAppointmentSubPanel = 11,
    TreatmentSubPanel = 12,
    CollectionPanel = 13,
    ConfirmPanel = 14,
    CostConfirmPanel = 15,
    ResourcePanel = 16,
    ArmyTrainingSubPanel = 17,
    ArmyListPanel = 18,
    OfficialInfoPanel = 20,
    MapCityInfoPanel = 21,
    MapNodeInfoPanel = 22,
    RecruitSubPanel = 23,
    AllianceManagePanel = 24,
    WaitingPanel = 25,
    HeroListPanel = 26,
    PlayerDetail = 27,
    HeroDetailPanel = 28,
    ReconnectPanel = 29,
    TreatmentPopupPanel = 30,
    MailPanel = 31,
    MailCategaryPanel = 32,
    MailCategaryDetailPanel = 33,
    PlayerSetting = 34,
    PlayerFlag = 35,
    ArmyChoosePanel = 36,
    Chat = 37,
    HeroStarUpPanel = 38,
    HeroSkillPop = 39,
    MapLandInfoPanel = 40,
    EventInfoPanel = 41,
    EventSpecialPanel = 42,
    ChooseArmyHeroPanel = 43,
    ArmyCreatePanel = 44,
    SoldierTrainPopupPanel = 45,
    HeroEquipPop = 46,
    MainUI_QueuePanel = 47,
    ResolvePanel = 48,
    BuyExpPanel = 49,
    TipsEquipPanel = 50,
    TipsTreasureBoxPanel = 51,
    TipsItemPanel = 52,
    SoldierManage = 53,
    AddAlliancePanel = 54,
    CreateAlliancePanel = 55,
    AllianceInfoPanel = 56,
    AllianceSettionPanel = 57,
    AllianceNoticeExitPanel = 58,
    RewardSoldierAnimPanel = 59,
    BuildingUpgradePopupPanel = 60,
    ChangeAvator = 61,
    ChangeName = 62,
    AllianceFlagPanel = 63,
    ReconReportPanel = 64,
    AllianceUpdateSettingPanel = 65,
    AllianceAllAddPanel = 66,
    AddAllianceInfoPanel = 67,
    AllianceUpdateName = 68,
    AllianceUpdateAliasName = 69,
    AllianceMemberPanel = 70,
    AllianceMemberInfoPanel = 71,
    AllianceSalePanel = 72,
    AllianceCustomPanel = 73,
    AllianceAwardPanel = 74,
    AllianceDonatePanel = 75,
    AllianceChangeLanguagePanel = 76,
    AllianceDeclarationPanel = 77,
    AllianceRequestAgreePanel = 78,
    AllianceRequestRefusePanel = 79,
    AllianceTitlePanle = 80,
    MySelfAllianceInfoPanel = 81,
    OtherAllianceInfoPanel = 82,
    LookOtherAllianceInfoPanel = 83,
    AllianceMainPanel = 84,
    AllianceRankPopPanel = 85,
    AlliancePlayLeaguePanel = 86,
    AllianceAuthorityPanel = 87,
    AllianceInvitePanel = 88,
    AllianceWarPanel = 89,
    AllianceTreasureChestPanel = 90,
    GuideDiaLogPanel = 91,
    PayPanel = 92,
    GuidePanel = 93,
    MainUI_TrainQueuePanel = 94,
    CityHallLevelUpPanel = 95,
    FirstSynthesisPanel = 96,
    GuideStoryPanel = 97,
    WorldMapUIPanel = 98,
    GMPanel = 1000,
    HeroTestShowPanel = 1001
  };
};

enum class OpenOrClose : int32_t { OPEN, CLOSE };

// What closing a panel does: its template goes back to the pool, or the window is only switched off, or it
// moves out of sight.
enum class PanelRemoveActionTypeEnum : int32_t { Default, JustHide, OutScreen };
enum class PanelLoadTypeEnum : int32_t { LoadAsync, LoadSync };

struct PanelConst {
  static constexpr const char* PANEL_RES_PATH = "Res/Prefabs/UI/";
  static constexpr int32_t PANEL_INITIALIZE_COMMON_SHOW_DEPTH = 9999;
  static constexpr int32_t PANEL_INITIALIZE_COMMON_SHOW_Z = 5100;
  static constexpr int32_t PANEL_DEPTH_INCREMENT = 10;
  static constexpr int32_t PANEL_Z_INCREAMENT = -1500;
  static constexpr Engine::Vector3 UI_LAYER_ENABLE_POS{0, 0, 5100};
  static constexpr Engine::Vector3 UI_LAYER_UN_ENABLE_POS{8000, 8000, 5100};
};

struct PanelUILayerType {
  enum : int32_t {
    PANEL_UI_LAYER_EFFECT = 1,
    PANEL_UI_LAYER_GUIDE = 2,
    PANEL_UI_LAYER_POPUP = 3,
    PANEL_UI_LAYER_DEFAULT = 4,
    PANEL_UI_LAYER_SCENE = 5,
    PANEL_UI_3D_LAYER = 6
  };
};

// What a window wants around it, as bits; PanelPopupHandles.h says what each brings.
struct PanelPopupShowMode {
  enum : int32_t {
    NONE = 0,
    ADD_MASK = 2,
    ADD_BLACK_MASK = 4,
    HIDE_CAMERA = 8,
    AUTO_HIDE = 16,
    ADD_COMMON_BG = 32,
    ANIMATED = 1024,
    DEFAULT = ADD_BLACK_MASK,
    MASK_SHOW = ADD_BLACK_MASK
  };
};

// Where a new window stands among those that wait for the present one to go.
enum class PanelPopupShowQueueEnum : int32_t { None, Last, First, FirstAndShow };

}  // namespace HotFix_Project
