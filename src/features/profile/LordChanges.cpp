// What others see of the player, chosen anew: his flag, his portrait, his name. The server's answer closes
// these windows, and the main screen shows the change.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/TextEditorPanel.h"
#include "features/chat/ChatGameData.h"
#include "features/profile/LordInfoGameData.h"
#include "features/profile/PanelID.h"
#include "features/profile/ProfileModules.h"
#include "model/GameData.h"
#include "schema/messages/player.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using ChangeType = LordInfoGameData::ChangeType;

namespace {

// As the server knows them, which are the names of their sprites, too. One stands there twice.
constexpr std::string_view flags =
    "AE AL AM AO AOH AR AT AU AW AZ BA BD BE BG BH BL BR BY CA CH CL CN COP CP CR CY CZ DE DK DO DZ EC EE EG "
    "ENG ES FAL FI FR GB GE GH GR HK HN HR HU ID IE IL IN IQ IR IT JM JO JP KE KH KR KW KZ LA LB LI LK LT LU "
    "LV LY MA MD ME MK MM MN MX MY NG NL NO NP NZ OM PA PE PH PK PL PR PT QA RO RS RU SA SE SG SI SK SV SY "
    "VE TH TR TW UA UN US UZ VN VE YE YU ZA";
// Single blanks part the names, because the panel cuts both lists with Split at " ". The first
// portrait is the one LordInfoGameData::Head falls back to.
constexpr std::string_view portraits =
    "head_img_1 head_img_2 head_img_3 head_img_4 head_img_5 head_img_6 head_img_7 head_img_8 head_img_9 "
    "head_img_10 head_img_11";

// Flag, portrait and name all travel in the same message, told apart by the number of the type. A
// flag "DE" goes out as type 3 with content "DE", a portrait "head_img_2" as type 2.
IMessage Change(ChangeType type, const std::string& content) {
  return CgChangePlayerInfo{.type = static_cast<int32_t>(type), .content = content};
}

struct PictureParts {
  Ref<SpriteWidget> flag;
  Ref<Object> SelectObj;
};
class PictureCell : public RowOf<PictureParts, std::string> {
  void Show(std::string& sprite) override { flag->SetSpriteName(sprite); }
  void ShowSelected(bool selected) override { SelectObj->SetActive(selected); }
};

struct FlagParts {
  Ref<SpriteWidget> flag;
  Ref<Label> label;
};
class FlagCell : public RowOf<FlagParts, std::string> {
  void Show(std::string& country) override {
    flag->SetSpriteName(country);
    // The country's name is found under "flag" plus its code, such as "flagDE", so a new code in
    // the list needs a text of that key.
    label->SetText(LocalizationManager::GetContent("flag" + country));
  }
  // No mark is needed, since Choose sends the flag and hides the window with the same touch.
  void ShowSelected(bool) override {}
};

struct PlayerFlagParts {
  Ref<Label> titleLabel;
  RowsOf<FlagCell> grid;
};
// A touch is the choice.
class PlayerFlagPanel : public UIPanel<PanelID::PlayerFlag, WindowOf<PlayerFlagParts>> {
  void InitLanguage() override { SetTexts({{window->titleLabel, "国旗"}}); }
  void AddEvent() override { OnRow(window->grid, &PlayerFlagPanel::Choose); }
  void UpdatePanelData() override { window->grid.Show(Split(flags, " ")); }
  // The row's string is the country code itself, so it goes into the message unchanged. The window
  // hides at once and does not wait for the answer.
  void Choose(std::string& code, Object&) {
    NetManager::Instance().SendOrTell(Change(ChangeType::Country, code));
    HidePanel();
  }
};

struct ChangeAvatorParts {
  Ref<Label> titleLabel;
  RowsOf<PictureCell> grid;
  Ref<SpriteWidget> Icon;  // the chosen one, large
  Ref<UITextImageComponent> ConfirmBtn;
};
// Choosing takes two steps here: a touch on a portrait only remembers it and shows it large, and
// the button sends it. An empty chosen means that nothing was touched since the grid was last
// filled.
class ChangeAvatorPanel : public UIPanel<PanelID::ChangeAvator, WindowOf<ChangeAvatorParts>> {
  void InitLanguage() override {
    SetTexts({{window->titleLabel, "头像"}, {window->ConfirmBtn->label, "public678"}});
  }
  void AddEvent() override {
    OnRow(window->grid, &ChangeAvatorPanel::Choose);
    OnClick(window->ConfirmBtn, &ChangeAvatorPanel::Confirm);
  }
  void UpdatePanelData() override {
    // Without this, a portrait touched during an earlier visit could be confirmed without a new
    // touch.
    chosen.clear();
    window->grid.Show(Split(portraits, " "));
    // Until something is touched, the large picture shows the portrait the player has now.
    window->Icon->SetSpriteName(GameData::Instance().LordInfoData->Head());
  }
  void OnLoggedInAgain() override {
    // A choice already made outlives the new login, together with its large picture. Only an
    // untouched window is filled again, as the portrait in the state may differ by then.
    if (chosen.empty()) UpdatePanelData();
  }
  void Choose(std::string& portrait, Object&) {
    chosen = portrait;
    window->Icon->SetSpriteName(chosen);
  }
  void Confirm() {
    if (chosen.empty()) return NoticeUtils::Tell("没有更换新的头像！！！");
    // The window stays open after sending; OnChanged closes it when the answer arrives.
    NetManager::Instance().SendOrTell(Change(ChangeType::Avator, chosen));
  }

  std::string chosen;
};

// Length counts UTF-16 units, so a common Chinese character counts as one and an emoji beyond the
// basic plane as two. Both ends are allowed: "Maria" with 5 passes, "Anna" with 4 does not. The
// length must be tested first, as it keeps an empty text from reaching the tests of the first
// character.
bool IsLordName(const std::string& typed) {
  int32_t length = Utf16Length(typed);
  return length >= 5 && length <= 12 && !GameData::Instance().ChatData->Contain(typed) && typed[0] != ' ' &&
         !(typed[0] >= '1' && typed[0] <= '9');
}
constexpr TextEditor name{.title = "改名",
                          .hint = "点击输入名称",
                          .rule = "名字需要5到12个字符，不能以空格或数字开头",
                          .request = [](const std::string& typed) {
                            if (IsLordName(typed)) return Change(ChangeType::Name, typed);
                            NoticeUtils::Refuse("输入的名字不合法！！！");
                            // Both ways must return an IMessage, so a refused name yields an empty
                            // one after the notice.
                            return IMessage();
                          }};

// Holds the three windows together because the same answer ends a change in each of them.
class LordChangesProcessor
    : public UIProcessor<PlayerFlagPanel, ChangeAvatorPanel, TextEditorPanel<PanelID::ChangeName, name>> {
  ListeningTable ListenModuleEvents() override {
    return {On<GcChangePlayerInfo>(this, &LordChangesProcessor::OnChanged)};
  }
  // The answer is not asked which change it confirms, so the main screen is told in any case and
  // every window registered here is closed, whichever of them sent the request.
  void OnChanged() {
    GameFrame::DispatchEvent(ME_MainUIHead());
    for (int32_t panel : RegisterPanel()) PanelUtils::ClosePanel(panel);
  }
};

}  // namespace

std::unique_ptr<Processor> MakeLordChangesProcessor() { return std::make_unique<LordChangesProcessor>(); }

}  // namespace HotFix_Project
