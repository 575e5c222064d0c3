/*
 * Knows what each menu button is called, which icon and priority it has, and where it stands among
 * the others. The constant rows are read once into a map with their names translated, and callers
 * get copies out of it. Places come from two tables, one of rows and one of rings around the
 * tapped thing, each built on its first use and unchanged afterwards. Both are read through Find,
 * which expects the list for n buttons at position n - 1.
 */
#include "ui/popupmenu/PopupMenuAsset.h"

#include "Code/Framework/texts/Localization.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

using Engine::Vector2, Engine::Vector3;

namespace {

// The name is a key for the localization, not a text to show. A row that gives no priority has 0.
struct Row {
  const char *id, *nameKey, *icon;
  int32_t priority = 0;
};

// Some ids are other names for the same string: Dwellings uses the row of Recon, Officer that of
// Build, Acc that of Attack and Upgrade that of Return. A change to one of these rows changes
// both. SortByPriority puts high numbers first, so Info (900) comes before Attack (899), MoveCity
// (800) and Explore (400), and the rest follow with 0.
constexpr Row rows[] = {
    {PopupMenuAsset::Explore, "public2018", "button_icon_4", 400},
    {PopupMenuAsset::MoveCity, "public1084", "menu_btn_qc", 800},
    {PopupMenuAsset::Train, "training001", "button_icon_10"},
    {PopupMenuAsset::Cure, "curing001", "button_icon_8"},
    {PopupMenuAsset::ReconReport, "commanderDetails030", "menu_btn_bg"},
    {PopupMenuAsset::Recon, "sexaCityCenter014", "menu_btn_zc"},
    {PopupMenuAsset::ReconAgain, "spyinfo23", "menu_btn_zc"},
    {PopupMenuAsset::Build, "construct002", "button_icon_9"},
    {PopupMenuAsset::BuildingUpgrade, "equipUpgradeButtonNormal", "Icon_UpArrow_1"},
    {PopupMenuAsset::ArmyDetail, "uiCommonBtnDetailInfo", "dialog_btn_xx"},
    {PopupMenuAsset::Attack, "uiCommonTextBattle", "Icon_Attack", 899},
    {PopupMenuAsset::Despoil, "public1095", "button_icon_2"},
    {PopupMenuAsset::Occupy, "public1088", "icon_zhanling"},
    {PopupMenuAsset::Return, "public1376", "button_icon_5"},
    {PopupMenuAsset::Recall, "public1376", "dialog_btn_fh"},
    {PopupMenuAsset::Speedup, "public700", "menu_btn_js"},
    {PopupMenuAsset::GiveUpLand, "public2008", "button_icon_11"},
    {PopupMenuAsset::Camping, "public1241", "button_icon_3"},
    {PopupMenuAsset::Info, "commanderDetails029", "Icon_Info_1", 900},
    {PopupMenuAsset::GotoEvent, "public1241", "button_icon_16"},
    {PopupMenuAsset::TriggerEvent, "uiEventBtnBattle", "button_icon_2"},
    {PopupMenuAsset::ExploitDetail, "public2022", "button_icon_12"},
    {PopupMenuAsset::SendMessage, "message", "button_icon_20"},
    {PopupMenuAsset::GatherDespoil, "groundClick_btn_21", "button_icon_22"},
    {PopupMenuAsset::Reinforce, "public1094", "button_icon_23"},
    {PopupMenuAsset::CityDetail, "public302", "icon_jianzhuxiangqing"},
    {PopupMenuAsset::AttackGroup, "groundClick_btn_11", "icon_putonglueduo"},
    {PopupMenuAsset::GatherOccupy, "groundClick_btn_22", "icon_jijiezhanling"},
    {PopupMenuAsset::GotoBase, "public1376", "menu_btn_fh"},
    {PopupMenuAsset::Extinguishing, "cityDefense008", "button_icon_3"},
    {PopupMenuAsset::BoneTower_Rank, "ActivityBoneTowerBtnRank", "button_icon_25"},
    {PopupMenuAsset::BoneTower_Info, "public302", "button_icon_15"},
    {PopupMenuAsset::BoneTower_Goto, "ActivityBoneTowerBtnBattle", "button_icon_24"},
    {PopupMenuAsset::GatherDetail, "option330711", "button_icon_22"},
    {PopupMenuAsset::Goto, "public1241", "menu_btn_qw"},
    {PopupMenuAsset::AllianceStateArmyDetail, "sexaCityCenter007", "button_icon_25"},
    {PopupMenuAsset::AllianceStateRank, "public807", "button_icon_25"},
    {PopupMenuAsset::AllianceStateGoto, "ActivityBoneTowerBtnBattle", "button_icon_24"},
    {PopupMenuAsset::AllianceStateCamping, "public1241", "button_icon_3"},
    {PopupMenuAsset::AllianceArmyReinforce, "public2102", "button_icon_23"},
    {PopupMenuAsset::AllianceArmyGoto, "public2102", "button_icon_24"},
    {PopupMenuAsset::AllianceProtect, "public2146", "button_icon_3"},
    {PopupMenuAsset::SendToKing, "message", "button_icon_27"},
    {PopupMenuAsset::SoldierManage, "public1097", "button_icon_28"},
};

struct AssetTable {
  Engine::OrderedMap<std::string, PopupMenuAsset::Asset> rowOf;
  AssetTable() { Read(); }
  void Read() {
    // Read also runs on a full table, when Clear asks for the names again, so the old rows have to
    // go first.
    rowOf.Clear();
    for (const Row& row : rows)
      rowOf.Add(row.id, {row.id, LocalizationManager::GetContent(row.nameKey), row.icon, row.priority});
  }
};
constinit Engine::Global<AssetTable> table;

// Measured from the button, not from the menu, so one value fits every button of every row.
constexpr Vector3 belowButton(0, -62, 0);
// Of those that have no place of their own.
const BtnItemPattern fallback{{0, -400, 0}, {69, -13, 0}, Engine::Alignment::Center, {}, {}, {}};

BtnItemPattern Find(const std::vector<std::vector<BtnItemPattern>>& styles, const char* layer, int32_t index,
                    int32_t totalCount) {
  size_t count = static_cast<size_t>(totalCount), place = static_cast<size_t>(index);
  // The index counts from 0, the total from 1: button 2 of 3 is styles[2][2], at (181, -400). The
  // signed checks also keep out negative values, which the casts above have turned into huge ones.
  // Eight buttons in a row, or seven in a ring, have no list and end at the fallback.
  if (totalCount > 0 && count <= styles.size() && index >= 0 && place < styles[count - 1].size())
    return styles[count - 1][place];
  Engine::LogError(Engine::Format("GetLayer{0}MenuButtonStyle wrong: {1}/{2}", {layer, index, totalCount}));
  return fallback;
}

// Rows of buttons by their number, from one on.
std::vector<std::vector<BtnItemPattern>> MakeRows() {
  // The lists have to stay in the order of their length without a gap, because Find takes the
  // number of buttons as the position. These are for one to four; the loop below appends five to
  // seven.
  std::vector<std::vector<Vector2>> places = {{{0, -400}},
                                              {{-93, -400}, {93, -400}},
                                              {{-181, -400}, {0, -400}, {181, -400}},
                                              {{-224, -400}, {-82, -400}, {90, -400}, {211, -400}}};
  // Larger menus stand above the tapped thing. Five buttons run from the right to the left.
  for (int32_t count : {5, 6, 7}) {
    float step = count == 5 ? -400 : 180;
    std::vector<Vector2>& row = places.emplace_back();
    // Centres the row on x = 0. Six buttons with a step of 180 run from -450 to 450, seven from
    // -540 to 540. Five have a step of -400, so button 0 stands at 800 and button 4 at -800.
    for (int32_t i = 0; i < count; i++) row.push_back({(i - (count - 1) * 0.5f) * step, 205});
  }
  std::vector<std::vector<BtnItemPattern>> styles;
  for (const std::vector<Vector2>& row : places) {
    std::vector<BtnItemPattern>& buttons = styles.emplace_back();
    for (Vector2 place : row) {
      // Wires and arrow keep their defaults, with state false: a row has no lines to the tapped
      // thing.
      BtnItemPattern& button = buttons.emplace_back();
      button.bgPos = Vector3(place, 0);
      button.lblPosition = belowButton;
    }
  }
  return styles;
}

std::vector<std::vector<BtnItemPattern>> MakeRings() {
  using Engine::Alignment;
  using Wire = BtnItemPattern::Wire;
  auto place = [](float x, float y) { return Vector3(x, y, 0); };
  // Every ring button has its caption centred and an arrow that is on, with length 0; only the
  // arrow's place and angle differ.
  auto style = [&](Vector3 button, Vector3 caption, Wire first, Wire second, Vector3 arrow, float angle) {
    return BtnItemPattern{button, caption, Alignment::Center, first, second, {true, 0, arrow, angle}};
  };
  // All six buttons stand about 275 from the middle: the corner ones at 60 degrees above or below
  // the horizontal, as 275 * 0.5 = 137.5 and 275 * 0.866 = 238.2. The left side mirrors the right
  // with x negated, so moving one button means moving its partner. Corner buttons have two wires
  // of 123, side buttons a single one of 184.
  const BtnItemPattern
      rightTop = style(place(137.5f, 238.2f), place(272, 226), {true, 123, place(275, 218), 180},
                       {true, 123, place(179, 178), 224}, place(115, 115), 45),
      rightBottom = style(place(137.5f, -238.2f), place(273, -212), {true, 123, place(275, -218), 180},
                          {true, 123, place(179, -179), 135}, place(115, -115), 315),
      right = style(place(275, 0), place(307, 3), {true, 184, place(282, -2), 180}, {}, place(162, -1), 0),
      leftTop = style(place(-137.5f, 238.2f), place(-272, 226), {true, 123, place(-275, 218), 0},
                      {true, 123, place(-179, 178), 315}, place(-115, 115), 135),
      leftBottom = style(place(-137.5f, -238.2f), place(-273, -212), {true, 123, place(-275, -218), 0},
                         {true, 123, place(-179, -179), 45}, place(-115, -115), 225),
      left = style(place(-275, 0), place(-307, 3), {true, 184, place(-282, -2), 0}, {}, place(-162, -1), 180);
  // The right side fills first, and from four buttons on the left is used as well. The place of an
  // index depends on the total: button 1 stands at the right of three, but at the bottom right of
  // four.
  return {{rightTop},
          {rightTop, rightBottom},
          {rightTop, right, rightBottom},
          {rightTop, rightBottom, leftTop, leftBottom},
          {rightTop, right, rightBottom, leftTop, leftBottom},
          {rightTop, right, rightBottom, leftTop, left, leftBottom}};
}

}  // namespace

PopupMenuAsset::Asset PopupMenuAsset::GetPopupMenuItemAsset(const std::string& id) {
  // The result is a copy, so a button made earlier keeps its old name when Clear reads the table
  // again.
  return table->rowOf.At(id);
}
// Leaves the table full, not empty; look-ups right after it work.
void PopupMenuAsset::Clear() { table->Read(); }

BtnItemPattern PopupMenuAsset::GetLayerOneMenuButtonStyle(int32_t index, int32_t totalCount) {
  // Built by the first call and shared by all later ones. Button 0 of 2 gets (-93, -400).
  static const auto styles = MakeRows();
  return Find(styles, "One", index, totalCount);
}
BtnItemPattern PopupMenuAsset::GetLayerTwoMenuButtonStyle(int32_t index, int32_t totalCount) {
  static const auto styles = MakeRings();
  return Find(styles, "Two", index, totalCount);
}

}  // namespace HotFix_Project
