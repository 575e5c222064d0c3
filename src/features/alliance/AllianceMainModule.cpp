// The frame in which a member sees his alliance: a title, and tabs whose contents are panels of their own
// that lie on it. They come and go with it.
#include "Code/Framework/texts/Localization.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceModules.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/PanelID.h"
#include "schema/messages/alliance.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

// Opens one page at a time on the alliance's frame, by a table of tabs. A click goes through
// Choose, which wants a page behind the tab and, where the table names one, a right to it. Show
// then closes the former page, opens the new one and redraws the buttons. UpdatePanelData goes
// straight to Show(0), past those tests, so the first tab must have a page and need no right. The
// table, the buttons and `shown` share one index.
struct Tab {
  const char* title;
  int32_t panelId;  // none: there is nothing yet
  std::optional<UnionClassAuthority> right = {};
};
constexpr Tab tabs[] = {
    {"allincetextlabe001", PanelID::AllianceInfoPanel},
    {"allincetextlabe002", PanelID::AllianceMemberPanel, UnionClassAuthority::ViewAllianceMembers},
    {"联盟奖励", PanelID::AllianceAwardPanel},
    {"allincetextlabe003", PanelID::AllianceSalePanel},
    {"联盟战争", PanelID::PanelNone}};

struct AllianceMainParts {
  Ref<Label> titleLabel;
  std::vector<Ref<UITextImageComponent>> menuBtn;  // one for each tab
  Ref<UITextImageComponent> cupBtn;
  Ref<Object> settingBtn;
};

class AllianceMainPanel : public UIPanel<PanelID::AllianceMainPanel, WindowOf<AllianceMainParts>> {
  void InitLanguage() override {
    // The at() throws if the window has fewer buttons than the table has tabs. The other loops
    // index without a check and count on the same number.
    for (size_t i = 0; i < std::size(tabs); i++)
      window->menuBtn.at(i)->label->SetText(LocalizationManager::GetContent(tabs[i].title));
    window->cupBtn->SetImageDisable(true);
  }
  void AddEvent() override {
    for (size_t i = 0; i < std::size(tabs); i++) OnClick(window->menuBtn[i], [this, i] { Choose(i); });
    OnClick(window->settingBtn, [this] { OpenOtherPanel(PanelID::AllianceSettionPanel); });
    OnClick(window->cupBtn, &AllianceMainPanel::TellNotOpen);
    OnMessage<GcAllianceExit>(&AllianceMainPanel::HidePanel);
  }
  void UpdatePanelData() override { Show(0); }
  // Its page tells what is so. Only the first one asks for the player's own rank, on which all rely.
  void OnLoggedInAgain() override {
    if (shown != 0) Ask(CgAllianceEnter{});
  }

  void Choose(size_t tab) {
    // Without this test a late click would open a page with no frame beneath it.
    if (!IsOpen()) return;  // it has just closed
    const auto& right = tabs[tab].right;
    if (tabs[tab].panelId == PanelID::PanelNone) return TellNotOpen();
    // The tab already shown is passed over before its right is looked at, so a second click
    // doesn't load its page again.
    if (tab != shown && (!right || TheAllianceData().Allows(*right))) Show(tab);
  }
  void Show(size_t tab) {
    // Comes first, since the former page would otherwise stay open beside the new one.
    ClosePages();
    OpenOtherPanel(tabs[tab].panelId);
    shown = tab;
    window->titleLabel->SetText(LocalizationManager::GetContent(tabs[tab].title));
    for (size_t i = 0; i < std::size(tabs); i++) {
      window->menuBtn[i]->image->SetSpriteName(i == tab ? "setting_common_btn_yq"
                                                        : "setting_common_btn_yq_1");
      window->menuBtn[i]->SetImageDisable(tabs[i].panelId == PanelID::PanelNone);
      window->menuBtn[i]->label->SetGround(i == tab ? Ground::Parchment : Ground::Dark);
    }
  }
  void TellNotOpen() { NoticeUtils::Refuse("该功能未开放"); }

  // The pages are panels of their own and no part of this window, so they have to be closed by
  // name here.
  void Close() override {
    BaseUIPanel::Close();
    ClosePages();
  }
  // Goes by the whole table and not by `shown`, so it also holds when no page is open yet.
  static void ClosePages() {
    for (const Tab& tab : tabs)
      if (PanelManager::Instance().GetShowPanel(tab.panelId)) PanelUtils::ClosePanel(tab.panelId);
  }

  size_t shown = 0;
};

}  // namespace

ProcessorList AllianceMainModule::ListProcessors() {
  return New(std::unique_ptr<Processor>(std::make_unique<UIProcessor<AllianceMainPanel>>()),
             MakeAllianceNews());
}

}  // namespace HotFix_Project
