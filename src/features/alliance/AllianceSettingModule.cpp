// The menus of an alliance's settings, and the small windows in which its texts are written anew.
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceModules.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PanelID.h"
#include "features/alliance/TextEditorPanel.h"
#include "schema/messages/alliance.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaAllianceSetting;

namespace {

// Menus

struct MenuEntry {
  const char *text, *sprite;
  int32_t panelId;                                // where it leads
  // An entry without a right is open to everybody.
  std::optional<UnionClassAuthority> right = {};  // that it takes
};

struct MenuEntryParts {
  Ref<SpriteWidget> image;
  Ref<Label> label;
};
class MenuEntryRow : public RowOf<MenuEntryParts, MenuEntry> {
  void Show(MenuEntry& entry) override {
    image->SetSpriteName(entry.sprite);
    label->SetText(LocalizationManager::GetContent(entry.text));
    // This decides only how the entry looks. The click is tested on its own in Choose.
    bool isAllowed = !entry.right || TheAllianceData().Holds(*entry.right);
    image->SetDisabled(!isAllowed);
  }
};

struct MenuParts {
  Ref<Label> panelName;
  RowsOf<MenuEntryRow> settingGrid;
};

// Title and entries are template arguments, so each menu is a class of its own with its own panel
// id. As the base depends on them too, inherited members are reached through this->.
template <int32_t panelId, const auto& title, const auto& entries>
class MenuPanel : public UIPanel<panelId, WindowOf<MenuParts>> {
  void InitLanguage() override { SetTexts({{this->window->panelName, title}}); }
  void AddEvent() override {
    this->OnRow(this->window->settingGrid, &MenuPanel::Choose);
    // Entering an alliance draws the entries again, because which of them are greyed is decided
    // while a row is shown. Leaving the alliance closes the menu.
    this->template OnMessage<GcAllianceEnter>(&MenuPanel::UpdatePanelData);
    this->template OnMessage<GcAllianceExit>(&MenuPanel::HidePanel);
  }
  void UpdatePanelData() override { this->window->settingGrid.Show(entries); }

  // Entries without a right open at once; for the others Allows has the last word, and if it says
  // no, nothing opens.
  void Choose(MenuEntry& entry, Object&) {
    if (!entry.right || TheAllianceData().Allows(*entry.right)) this->OpenOtherPanel(entry.panelId);
  }
};

using enum UnionClassAuthority;
// These are named arrays because a template can't take a string literal as its argument, only
// something with a fixed place in the program.
constexpr char allianceTitle[] = "public319", settingsTitle[] = "lianmengText004";
// The fourth entry takes no right, as it only leads to the second menu, where each text has a
// right of its own. A member without any of these can therefore open that menu but finds its six
// entries greyed.
constexpr MenuEntry settings[] = {
    {"lianmengText001", "union_icon_big_qizhi", PanelID::AllianceFlagPanel, UpdateAllianceFlag},
    {"lianmengText002", "union_icon_big_chakan1", PanelID::MySelfAllianceInfoPanel},
    {"lianmengText003", "union_icon_big_chakan2", PanelID::OtherAllianceInfoPanel},
    {"lianmengText004", "union_icon_big_set", PanelID::AllianceUpdateSettingPanel},
    {"lianmengText005", "union_icon_big_exit", PanelID::AllianceNoticeExitPanel, ExitAlliance}};

// Name, alias and declaration lead to the editors below, the others to panels that have their own
// classes.
constexpr MenuEntry texts[] = {
    {"lianmengText026", "book", PanelID::AllianceDeclarationPanel, UpdateAllianceDeclaration},
    {"lianmengText027", "key", PanelID::AllianceAllAddPanel, UpdateAllianceAllAdd},
    {"lianmengText028", "alliance", PanelID::AllianceUpdateName, UpdateAllianceName},
    {"lianmengText029", "shield", PanelID::AllianceUpdateAliasName, UpdateAllianceAlias},
    {"lianmengText030", "crown", PanelID::AllianceTitlePanle, UpdateAllianceTitle},
    {"lianmengText031", "language", PanelID::AllianceChangeLanguagePanel, UpdateAllianceLanguage}};

using Menus = UIProcessor<MenuPanel<PanelID::AllianceSettionPanel, allianceTitle, settings>,
                          MenuPanel<PanelID::AllianceUpdateSettingPanel, settingsTitle, texts>>;

// Editors

template <class Request>
IMessage Rename(const std::string& typed, bool (*isName)(std::string_view)) {
  // The name is tested before anything is sent. If it is refused, the player is told here, and the
  // null request makes TextEditorPanel send nothing and leave the typed text in its field.
  if (isName(typed)) return Request{.name = typed};
  NoticeUtils::Refuse("字符不合法");
  return nullptr;
}

// The price is a pointer to a column of the settings table, not a number. TextEditorPanel reads
// the amount through it to show it, and notes the player's diamonds before sending.
constexpr TextEditor name{.title = "lianmengText028",
                          .hint = "lianmengText019",
                          .rule = "lianmengText020",
                          .price = &MetaAllianceSetting::changeNameConsume,
                          .request = [](const std::string& typed) {
                            return Rename<CgAllianceRename>(typed, AllianceUtils::IsName);
                          }};

// Differs from the name in its request, its price column and its rule: "Ab1" passes, while "A-1"
// and "Abcd" are refused.
constexpr TextEditor aliasName{.title = "lianmengText029",
                               .hint = "请在此输入联盟简称",
                               .rule = "只能输入3个以内的字符，仅限字母和数字",
                               .price = &MetaAllianceSetting::changeShortNameConsume,
                               .request = [](const std::string& typed) {
                                 return Rename<CgAllianceRenameAliasName>(typed, AllianceUtils::IsAliasName);
                               }};

// A declaration costs nothing and isn't tested here: the text goes to the server as it was typed,
// even when empty.
constexpr TextEditor declaration{
    .title = "修改联盟宣言", .hint = "allianceDeclarationHint", .request = [](const std::string& typed) {
      return IMessage(CgAllianceUpdateDeclaration{.declaration = typed});
    }};

using Editors = UIProcessor<TextEditorPanel<PanelID::AllianceUpdateName, name>,
                            TextEditorPanel<PanelID::AllianceUpdateAliasName, aliasName>,
                            TextEditorPanel<PanelID::AllianceDeclarationPanel, declaration>>;

}  // namespace

ProcessorList AllianceSettingModule::ListProcessors() {
  // Both are turned into pointers to Processor, the type that the Make functions return, so all
  // five arguments are alike.
  return New(std::unique_ptr<Processor>(std::make_unique<Menus>()),
             std::unique_ptr<Processor>(std::make_unique<Editors>()), MakeAllianceFlagProcessor(),
             MakeAllianceTitleProcessor(), MakeAllianceLanguageProcessor());
}

}  // namespace HotFix_Project
