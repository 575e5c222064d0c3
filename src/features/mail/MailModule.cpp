/*
 * Shows the boxes with their numbers of unread letters, and takes in the letters that the server
 * sends unasked. MailProcessor puts them into MailGameData and then calls TellMailsChanged. An
 * open MailPanel draws its rows again on ME_MainUI_UpdateCount, and a tap on a row opens that
 * box's letters.
 */
#include "features/mail/MailModule.h"

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/mail/MailScreens.h"
#include "features/mail/PanelID.h"
#include "schema/messages/mail.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/PanelID.h"
#include "ui/widgets/NewsCount.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::GcMailAllList, Game::Protocols::GcMailNotice;

namespace {

struct MailCategaryViewModel {
  const char *icon, *name;
  MailMainMetaTypeEnum type;  // none of them: lords don't write to each other yet
};
// The order here is the order on the screen. The first has type 0, whose list stays empty, so it
// counts 0 new letters.
constexpr MailCategaryViewModel boxes[] = {
    {"icon_xinxi", "email002", {}},
    {"icon_lianmeng2", "email003", MailMainMetaTypeEnum::ALLIANCE},
    {"icon_zhandoubaogao", "email004", MailMainMetaTypeEnum::FIGHT},
    {"icon_xitong", "email008", MailMainMetaTypeEnum::SYSTEM},
};

struct MailCategaryParts {
  Ref<SpriteWidget> bg, icon;
  Ref<Label> name, newNum;
};

class MailCategaryItemData : public RowOf<MailCategaryParts, MailCategaryViewModel> {
  void Show(MailCategaryViewModel& box) override {
    const int32_t newMails = Mails().GetSpecificCategaryUnReadMailsCount(box.type);
    bg->SetSpriteName(newMails > 0 ? "cardTeal" : "cardWood");
    icon->SetSpriteName(box.icon);
    name->SetText(LocalizationManager::GetContent(box.name));
    ShowNews(newNum, newMails);
  }
};

struct MailParts {
  Ref<Label> titleLbl;
  RowsOf<MailCategaryItemData> mailCategaryGrid;
};

class MailPanel : public UIPanel<PanelID::MailPanel, WindowOf<MailParts>> {
  void AddEvent() override {
    OnRow(window->mailCategaryGrid, &MailPanel::OnMailCategaryItemEvent);
    // The same method fills the panel on opening and after each change, so the counts are always
    // read afresh.
    OnMessage<ME_MainUI_UpdateCount>(&MailPanel::UpdatePanelData);
  }
  void UpdatePanelData() override {
    window->titleLbl->SetText(LocalizationManager::GetContent("mailBoxes"));
    window->mailCategaryGrid.Show(boxes);
  }
  void OnMailCategaryItemEvent(MailCategaryViewModel& box, Object&) {
    // Type 0 has no letters to open, so the player gets a notice instead.
    if (box.type == MailMainMetaTypeEnum{}) return NoticeUtils::Tell("AllianceText061");
    OpenOtherPanel(PanelID::MailCategaryPanel, box.type, true);
  }
};

class MailProcessor : public UIProcessor<MailPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &MailProcessor::OnReciveAllMails}, {this, &MailProcessor::OnReciveNewMail}};
  }
  void OnReciveAllMails(const GcMailAllList& all) {
    // Replaces everything that was held, unlike DealMails below, which adds to it.
    Mails().UpdateMails(all.mails);
    TellMailsChanged();
  }
  void OnReciveNewMail(const GcMailNotice& news) {
    // A list of one. Add skips it if the letter is null or already known.
    Mails().DealMails({news.mail});
    TellMailsChanged();
  }
};

}  // namespace

ProcessorList MailModule::ListProcessors() {
  return New(std::unique_ptr<Processor>(std::make_unique<MailProcessor>()), MakeMailCategaryProcessor(),
             MakeMailCategaryDetailProcessor());
}

}  // namespace HotFix_Project
