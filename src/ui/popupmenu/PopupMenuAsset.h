// The buttons of the map's menus: what each is called and looks like, and where it stands among the others.
#pragma once

#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/Math.h"
#include "engine/kit/TextPrinter.h"

namespace HotFix_Project {

struct PopupMenuConst {
  static constexpr const char* POPUP_MENU_ROOT_PATH =
      "Res/Prefabs/UI/Common/Component/PopupMenu/PopupMenuRoot.prefab";
};

// Where the parts of a button go. Places are the menu's, except for the caption's, which is the button's.
struct BtnItemPattern {
  struct Wire {  // a line from the tapped thing to the button
    bool state = false;
    int32_t len = 0;
    Engine::Vector3 pos{0};
    float angle = 0;
  };
  Engine::Vector3 bgPos{0}, lblPosition{0};
  Engine::Alignment txtAlign = Engine::Alignment::Center;
  Wire wire1, wire2, arrow;
};

class PopupMenuAsset {
 public:
  struct Asset {
    std::string id, name, icon;
    int32_t priority = 0;
  };

  static constexpr const char *Explore = "popupMenu_Explore", *MoveCity = "popupMenu_MoveCity",
                              *Train = "popupMenu_train", *Cure = "popupMenu_cure",
                              *ReconReport = "popupMenu_reconReport", *Recon = "popupMenu_recon",
                              *Dwellings = Recon, *ReconAgain = "popupMenu_reconAgain",
                              *Build = "popupMenu_build", *Officer = Build,
                              *BuildingUpgrade = "popupMenu_BuildingUpgrade",
                              *ArmyDetail = "popupMenu_ArmyDetail", *Attack = "popupMenu_Attack",
                              *Acc = Attack, *Despoil = "popupMenu_Despoil", *Occupy = "popupMenu_Occupy",
                              *Return = "popupMenu_Return", *Upgrade = Return, *Recall = "popupMenu_Recall",
                              *Speedup = "popupMenu_Speedup", *GiveUpLand = "popupMenu_GiveUpLand",
                              *Camping = "popupMenu_Camping", *Info = "popupMenu_Info",
                              *GotoEvent = "popupMenu_GotoEvent", *TriggerEvent = "popupMenu_TriggerEvent",
                              *ExploitDetail = "popupMenu_ExploitDetail",
                              *SendMessage = "popupMenu_SendMessage",
                              *GatherDespoil = "popupMenu_GatherDespoil", *Reinforce = "popupMenu_Reinforce",
                              *CityDetail = "popupMenu_CityDetail", *AttackGroup = "popupMenu_AttackGroup",
                              *GatherOccupy = "popupMenu_GatherOccupy", *GotoBase = "popupMenu_GotoBase",
                              *Extinguishing = "popupMenu_Extinguishing",
                              *BoneTower_Rank = "popupMenu_BoneTower_Rank",
                              *BoneTower_Info = "popupMenu_BoneTower_Info",
                              *BoneTower_Goto = "popupMenu_BoneTower_Goto",
                              *GatherDetail = "popupMenu_GatherDetail", *Goto = "popupMenu_Goto",
                              *AllianceStateArmyDetail = "popupMenu_AllianceStateArmyDetail",
                              *AllianceStateRank = "popupMenu_AllianceStateRank",
                              *AllianceStateGoto = "popupMenu_AllianceStateGoto",
                              *AllianceStateCamping = "popupMenu_AllianceStateCamping",
                              *AllianceArmyReinforce = "popupMenu_AllianceArmyReinforce",
                              *AllianceArmyGoto = "popupMenu_AllianceArmyGoto",
                              *AllianceProtect = "popupMenu_AllianceProtect",
                              *SendToKing = "popupMenu_SendToKing",
                              *SoldierManage = "popupMenu_SoldierManage";
  static constexpr const char* More = "popupMenu_Detail";  // has no row

  // Throws std::out_of_range for an id without a row. Names are in the language of the first look-up.
  static Asset GetPopupMenuItemAsset(const std::string& id);
  static void Clear();  // reads the names anew

  // Of the button `index` of so many. All that have no place of their own share one, and an error line.
  static BtnItemPattern GetLayerOneMenuButtonStyle(int32_t index, int32_t totalCount);
  // Around the tapped thing.
  static BtnItemPattern GetLayerTwoMenuButtonStyle(int32_t index, int32_t totalCount);
};

}  // namespace HotFix_Project
