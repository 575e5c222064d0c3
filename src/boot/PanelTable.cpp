// Every screen of the game. A new one needs a row here, and a processor that knows its panel
// (BaseUIProcessor.h).
#include "features/alliance/PanelID.h"
#include "features/armies/PanelID.h"
#include "features/bag/PanelID.h"
#include "features/guide/PanelID.h"
#include "features/heroes/PanelID.h"
#include "features/login/PanelID.h"
#include "features/mail/PanelID.h"
#include "features/main/PanelID.h"
#include "features/officials/PanelID.h"
#include "features/profile/PanelID.h"
#include "features/rewards/PanelID.h"
#include "features/world/PanelID.h"
#include "offline/screens/PanelID.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/UIPanelData.h"

namespace HotFix_Project {

namespace {

// What closing does
constexpr auto Unload = PanelRemoveActionTypeEnum::Default;
// Rows give their values by position, and this group is the fourth value. Hide stands in the rows
// of AlertPanel, NoticePanel and ConfirmPanel, for example, while LoginPanel has Unload. A panel
// inside another one has its own choice: TreatmentSubPanel has Hide and CollectionPanel has
// Unload, though both lie in OfficialListPanel, which itself has Hide.
constexpr auto Hide = PanelRemoveActionTypeEnum::JustHide;
// Only MainUIPanel uses this one. Two rows name that panel as their parent in the second value,
// MainUI_PlayerInfoPanel and MainUI_QueuePanel, and both have Unload. In a row with a parent the
// third value is a path such as "Widget/TopLeft/PlayerInfoContainer", without ".prefab"; in a row
// with 0 there, it is a prefab of its own.
constexpr auto MoveOut = PanelRemoveActionTypeEnum::OutScreen;
// How the template is loaded
constexpr auto Later = PanelLoadTypeEnum::LoadAsync;
// The template is there before the load returns, at the price that the caller waits for it. The
// two guide panels, several hero panels and the whole alliance block are loaded like this. With
// Later the template may come after the call that asked for it, so before changing a row from
// AtOnce to Later, look for code that uses the window right after opening it.
constexpr auto AtOnce = PanelLoadTypeEnum::LoadSync;
// The layer
constexpr int32_t Popup = PanelUILayerType::PANEL_UI_LAYER_POPUP;
// The layer and the show mode below are both plain int32_t and stand next to each other in a row,
// as the sixth and the seventh value, so the compiler does not notice when they are swapped. The
// layer also says nothing about the mask: GuidePanel is on Screen and GuideDiaLogPanel on Popup,
// and both are Dark.
constexpr int32_t Screen = PanelUILayerType::PANEL_UI_LAYER_DEFAULT;
// What is around it: nothing behind it can be touched, it is dark there, and the window grows as it comes
constexpr int32_t Dark = PanelPopupShowMode::ADD_BLACK_MASK | PanelPopupShowMode::ANIMATED;
// The modes are flags joined with |, and a row names one finished combination. This one differs
// from Dark in a single flag, ADD_MASK in place of ADD_BLACK_MASK, so touches are still held back
// while what lies behind stays visible. GuideStoryPanel, MapNodeInfoPanel, EventInfoPanel,
// ReconReportPanel and Chat use it.
constexpr int32_t Clear = PanelPopupShowMode::ADD_MASK | PanelPopupShowMode::ANIMATED;  // without the dark
// This is Dark less the ANIMATED flag: the mask is the same, only the growth is gone. Two rows
// have it, RewardSoldierAnimPanel and AllianceMainPanel. A further combination is best given a
// name here too, so that the rows stay readable as columns.
constexpr int32_t Still = PanelPopupShowMode::ADD_BLACK_MASK;                           // without growing
// Or a picture, which the panel names
constexpr int32_t Full = PanelPopupShowMode::ADD_COMMON_BG | PanelPopupShowMode::ANIMATED;
// No flag at all: no mask, no picture and no animation, so nothing here keeps touches from what
// lies beside or behind the window. The rows with a parent all have it, as they are pieces of a
// larger window. It is not only for the Screen layer, though: NoticePanel, ArmyCreatePanel and
// AllianceInfoPanel are popups and have it as well.
constexpr int32_t Plain = PanelPopupShowMode::NONE;
// Whether the way back leads through it
constexpr bool Back = true, NoBack = false;

namespace ID = PanelID;

// clang-format off
constexpr UIPanelData table[] = {
    {ID::LoginPanel, 0, "Login/View/LoginView.prefab", Unload, Later, Screen, Plain, Back},
    {ID::AlertPanel, 0, "Common/Component/AlertView.prefab", Hide, Later, Popup, Dark, Back},
    {ID::NoticePanel, 0, "Notice/NoticePanel.prefab", Hide, Later, Popup, Plain, NoBack},
    {ID::ConfirmPanel, 0, "Common/Component/ConfirmView.prefab", Hide, Later, Popup, Dark, Back},
    {ID::CostConfirmPanel, 0, "Common/Component/CostConfirmView.prefab", Hide, Later, Popup, Dark, Back},
    {ID::WaitingPanel, 0, "Common/Component/WaitingView.prefab", Unload, Later, Popup, Dark, Back},
    {ID::ReconnectPanel, 0, "Common/Component/ReconnectView.prefab", Unload, Later, Popup, Dark, Back},
    {ID::GMPanel, 0, "GM/GMPanel.prefab", Unload, Later, Screen, Plain, NoBack},

    // The main screen and what lies over the map
    {ID::MainUIPanel, 0, "MainUI/MainUI.prefab", MoveOut, Later, Screen, Plain, Back},
    {ID::MainUI_PlayerInfoPanel, ID::MainUIPanel, "Widget/TopLeft/PlayerInfoContainer", Unload, Later, Screen, Plain, Back},
    {ID::MainUI_QueuePanel, ID::MainUIPanel, "Widget/Left/MainUIQueueSubView", Unload, Later, Screen, Plain, Back},
    {ID::MainUI_BackCityPanel, 0, "MainUI/MapBackCityArrowView.prefab", Hide, Later, Screen, Plain, Back},
    {ID::ResourceBarPanel, 0, "MainUI/ResourceBar.prefab", Hide, Later, Screen, Plain, Back},
    {ID::WorldMapUIPanel, 0, "MainUI/WorldMapUIPanel.prefab", Unload, Later, Screen, Plain, Back},
    {ID::CityHallLevelUpPanel, 0, "MainUI/CityHallLevelUpPanel.prefab", Unload, Later, Screen, Plain, Back},
    {ID::FirstSynthesisPanel, 0, "MainUI/FirstSynthesisPanel.prefab", Unload, Later, Screen, Plain, Back},
    {ID::GuideStoryPanel, 0, "MainUI/GuideStoryPanel.prefab", Unload, Later, Screen, Clear, Back},
    {ID::GuidePanel, 0, "Guide/GuidePanel.prefab", Unload, AtOnce, Screen, Dark, NoBack},
    {ID::GuideDiaLogPanel, 0, "Guide/GuideDiaLog.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::MapCityInfoPanel, 0, "City/MapCityInfoWindow.prefab", Unload, Later, Popup, Dark, NoBack},
    {ID::MapLandInfoPanel, 0, "City/MapLandInfoWindow.prefab", Unload, Later, Popup, Dark, Back},
    {ID::MapNodeInfoPanel, 0, "Event/NoteEventInfoWindow.prefab", Unload, Later, Popup, Clear, NoBack},
    {ID::EventInfoPanel, 0, "Event/NoteEventInfoWindow.prefab", Unload, Later, Popup, Clear, NoBack},
    {ID::EventSpecialPanel, 0, "Event/EventSpecialWindow.prefab", Unload, Later, Screen, Dark, NoBack},
    {ID::ReconReportPanel, 0, "Notice/ReconReportView.prefab", Hide, Later, Popup, Clear, NoBack},

    // Armies, soldiers and heroes
    {ID::ArmyChoosePanel, 0, "Army/NewChooseArmyPanel.prefab", Unload, Later, Popup, Dark, NoBack},
    {ID::ChooseArmyHeroPanel, 0, "Army/NewChooseArmyHeroPanel.prefab", Unload, Later, Popup, Plain, NoBack},
    {ID::ArmyCreatePanel, 0, "Army/NewArmyCreatePanel.prefab", Unload, Later, Popup, Plain, NoBack},
    {ID::ArmyListPanel, 0, "Officale/ArmyListPanel.prefab", Hide, Later, Popup, Dark, Back},
    {ID::SoldierManage, 0, "SoldierManage/SoldierManage.prefab", Unload, Later, Screen, Dark, NoBack},
    {ID::SoldierTrainPopupPanel, 0, "Officale/SoldierTraningPopupPanel.prefab", Unload, Later, Popup, Dark, Back},
    {ID::RewardSoldierAnimPanel, 0, "Rewards/RewardsSoldierPanel.prefab", Hide, Later, Screen, Still, Back},
    {ID::HeroListPanel, 0, "Hero/NewPanel/NewHeroListPanel.prefab", Unload, Later, Popup, Dark, NoBack, false},
    {ID::HeroDetailPanel, 0, "Hero/NewPanel/NewHeroDetailPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::HeroStarUpPanel, 0, "Hero/NewPanel/HeroStarUpPanel.prefab", Unload, Later, Popup, Dark, NoBack},
    {ID::HeroSkillPop, 0, "Hero/NewPanel/HeroSkillPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::HeroEquipPop, 0, "Hero/NewPanel/HeroEquipPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::BuyExpPanel, 0, "Hero/NewPanel/BuyHeroExpBook.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::ResolvePanel, 0, "Hero/NewPanel/ResolvePanel.prefab", Hide, AtOnce, Popup, Dark, Back},
    {ID::HeroTestShowPanel, 0, "Hero/NewPanel/HeroTestShowPanel.prefab", Unload, AtOnce, Popup, Dark, Back},

    // Bag and shop
    {ID::BagPanel, 0, "Bag/BagPanel.prefab", Unload, Later, Screen, Dark, NoBack},
    {ID::ResourcePanel, 0, "Resource/ResourcePanel.prefab", Unload, Later, Popup, Full, NoBack},
    {ID::PayPanel, 0, "Pay/PayPanel.prefab", Unload, Later, Popup, Dark, Back},
    {ID::TipsEquipPanel, 0, "Hero/EquipTipsPanel.prefab", Unload, Later, Popup, Dark, Back},
    {ID::TipsTreasureBoxPanel, 0, "Item/TreasureBoxDetailPanel.prefab", Unload, Later, Popup, Dark, Back},
    {ID::TipsItemPanel, 0, "Item/CommonItemDetailPanel.prefab", Unload, Later, Popup, Dark, Back},

    // The officials' room
    {ID::OfficialListPanel, 0, "Officale/OfficaleList.prefab", Hide, Later, Screen, Plain, Back},
    {ID::OfficialInfoPanel, 0, "Officale/OfficaleInfoPanel.prefab", Hide, Later, Screen, Dark, Back},
    {ID::OfficialAppointmentSubPanel, ID::OfficialListPanel, "Left/OfficialAppointmentSubPanel", Hide, Later, Screen, Plain, Back},
    {ID::TreatmentSubPanel, ID::OfficialListPanel, "Right/TreatmentSubPanel", Hide, Later, Screen, Plain, Back},
    {ID::CollectionPanel, ID::OfficialListPanel, "Center/CollectionSubPanel", Unload, Later, Screen, Plain, Back},
    {ID::ArmyTrainingSubPanel, ID::OfficialListPanel, "Right/SoldierTraningSubPanel", Hide, Later, Screen, Plain, Back},
    {ID::RecruitSubPanel, ID::OfficialListPanel, "Center/RecruitSubPanel", Hide, Later, Screen, Plain, Back},
    {ID::TechPanel, 0, "Officale/TechPanel.prefab", Hide, Later, Popup, Dark, Back},
    {ID::TreatmentPopupPanel, 0, "Officale/SoldierTraningPopupPanel.prefab", Unload, Later, Popup, Dark, Back},
    {ID::BuildingUpgradePopupPanel, 0, "Officale/UpgradeBuildingPanel.prefab", Unload, Later, Popup, Dark, NoBack},

    // Mail, chat and the player
    {ID::MailPanel, 0, "Mail/MailMainPanel.prefab", Unload, Later, Popup, Dark, Back},
    {ID::MailCategaryPanel, 0, "Mail/MailCategaryPanel.prefab", Unload, Later, Popup, Dark, NoBack},
    {ID::MailCategaryDetailPanel, 0, "Mail/MailCategaryDetailPanel.prefab", Unload, Later, Popup, Dark, NoBack},
    {ID::Chat, 0, "Chat/ChatMainPanel.prefab", Unload, Later, Popup, Clear, NoBack},
    {ID::PlayerDetail, 0, "PlayerDetail/PlayerDetailPanel.prefab", Unload, Later, Popup, Dark, Back},
    {ID::PlayerFlag, 0, "PlayerDetail/PlayerNationChangePanel.prefab", Unload, Later, Popup, Dark, NoBack},
    {ID::PlayerSetting, 0, "PlayerSetting/PlayerSettingPanel.prefab", Unload, Later, Screen, Dark, NoBack},
    {ID::ChangeAvator, 0, "PlayerSetting/ChangeAvator.prefab", Unload, Later, Popup, Dark, NoBack},
    {ID::ChangeName, 0, "PlayerSetting/ChangeName.prefab", Unload, Later, Popup, Dark, NoBack},

    // The alliance
    {ID::AddAlliancePanel, 0, "Alliance/NewPanel/AddAlliance.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::OtherAllianceInfoPanel, 0, "Alliance/NewPanel/AddAlliance.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::CreateAlliancePanel, 0, "Alliance/NewPanel/CreateAlliancePanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceInfoPanel, 0, "Alliance/NewPanel/AllianceInfo.prefab", Unload, AtOnce, Popup, Plain, NoBack},
    {ID::AllianceSettionPanel, 0, "Alliance/NewPanel/AllianceSettingPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceNoticeExitPanel, 0, "Alliance/NewPanel/AllianceNoticeExitPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceAllAddPanel, 0, "Alliance/NewPanel/AllianceNoticeExitPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceRequestAgreePanel, 0, "Alliance/NewPanel/AllianceNoticeExitPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceRequestRefusePanel, 0, "Alliance/NewPanel/AllianceNoticeExitPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AlliancePlayLeaguePanel, 0, "Alliance/NewPanel/AllianceNoticeExitPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceFlagPanel, 0, "Alliance/NewPanel/AllianceFlag.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceUpdateSettingPanel, 0, "Alliance/NewPanel/AllianceUpdateSettingPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AddAllianceInfoPanel, 0, "Alliance/NewPanel/AddAllianceInfoPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::MySelfAllianceInfoPanel, 0, "Alliance/NewPanel/AddAllianceInfoPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::LookOtherAllianceInfoPanel, 0, "Alliance/NewPanel/AddAllianceInfoPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceUpdateName, 0, "Alliance/NewPanel/AllianceName.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceUpdateAliasName, 0, "Alliance/NewPanel/AllianceName.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceDeclarationPanel, 0, "Alliance/NewPanel/AllianceDeclaration.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceChangeLanguagePanel, 0, "Alliance/NewPanel/AllianceChangeLanguage.prefab", Unload, AtOnce, Popup, Dark, Back},
    {ID::AllianceMemberPanel, 0, "Alliance/NewPanel/AllianceMember.prefab", Unload, AtOnce, Popup, Plain, NoBack},
    {ID::AllianceMemberInfoPanel, 0, "Alliance/NewPanel/AllianceMemberInfoPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceRankPopPanel, 0, "Alliance/NewPanel/AlliancePopWindow.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceSalePanel, 0, "Alliance/NewPanel/AllianceSale.prefab", Hide, AtOnce, Popup, Plain, NoBack},
    {ID::AllianceCustomPanel, 0, "Alliance/NewPanel/AllianceCustomPrice.prefab", Hide, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceAwardPanel, 0, "Alliance/NewPanel/AllianceAward.prefab", Unload, AtOnce, Popup, Plain, NoBack},
    {ID::AllianceDonatePanel, 0, "Alliance/NewPanel/AllianceDonate.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceTitlePanle, 0, "Alliance/NewPanel/AllianceTitle.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceMainPanel, 0, "Alliance/NewPanel/AllianceWindow.prefab", Unload, AtOnce, Popup, Still, NoBack},
    {ID::AllianceAuthorityPanel, 0, "Alliance/NewPanel/AllianceAuthority.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceInvitePanel, 0, "Alliance/NewPanel/AllianceInvite.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceWarPanel, 0, "Alliance/NewPanel/AllianceWarPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
    {ID::AllianceTreasureChestPanel, 0, "Alliance/NewPanel/AllianceTreasurechestPanel.prefab", Unload, AtOnce, Popup, Dark, NoBack},
};
// clang-format on

constexpr int32_t GivenTwice() {
  // Each row is compared with the rows behind it only, so no row meets itself and no pair is
  // looked at twice; for the last row the inner loop does not run. Only the id counts. Templates
  // may be shared: MapNodeInfoPanel and EventInfoPanel both use
  // "Event/NoteEventInfoWindow.prefab", and five alliance rows use
  // "AllianceNoticeExitPanel.prefab".
  for (const UIPanelData& row : table)
    for (const UIPanelData* other = &row + 1; other != std::end(table); other++)
      if (row.panelID == other->panelID) return row.panelID;
  // Reached when all pairs differ. PanelNone is the answer for "no id is given twice", so it must
  // not be the id of a row: a pair of such rows would look the same as a table without any pair.
  return ID::PanelNone;
}
// Both the table and the function are constexpr, so the check runs while compiling and costs the
// game nothing. Say the row of AllianceNoticeExitPanel is copied for a new screen and its id is
// left as it was: GivenTwice then returns AllianceNoticeExitPanel, which is not PanelNone, and the
// build stops. Paths are not checked here, so a misspelt one still compiles.
static_assert(GivenTwice() == ID::PanelNone, "Two screens have this id");

}  // namespace

// The table itself is visible in this file alone, and this is the way to it. The span is only a
// view: nothing is copied, the rows can't be changed through it, and it stays valid for the whole
// run because the table is static. Its length follows from the rows, so there is no count to keep
// up to date. As the table is a compile-time constant, it is complete even for code that runs
// before main. HeroListPanel alone gives a ninth value; the other rows leave that one to
// UIPanelData.
std::span<const UIPanelData> UIPanelData::All() { return table; }

}  // namespace HotFix_Project
