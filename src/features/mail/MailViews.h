// What the screen of a letter shows, by the letter's kind. Each view has a part of that screen's template, of
// which one is on at a time.
#pragma once

#include <functional>
#include <memory>

#include "engine/scene/Object.h"
#include "features/mail/MailRecords.h"

namespace HotFix_Project {

struct BattleReport;
class UITextImageComponent;

class MailBaseDetailPanel {
 public:
  virtual ~MailBaseDetailPanel() = default;
  virtual void UpdatePanelData(const MailPtr& mail) = 0;
  // The report that the letter speaks of has come; none: it can't be had.
  virtual void UpdateMail(const BattleReport*) {}
};

// Views have no panel of their own that would hear their buttons.
void OnTap(UITextImageComponent& button, std::function<void()> action);

std::unique_ptr<MailBaseDetailPanel> MakeMailSystemDetailPanel(Engine::Object& place);
std::unique_ptr<MailBaseDetailPanel> MakeMailAllianceDetailPanel(Engine::Object& place);
std::unique_ptr<MailBaseDetailPanel> MakeMailFightDetailPanel(Engine::Object& place);
std::unique_ptr<MailBaseDetailPanel> MakeMailFightDetailByInvestigationPanel(Engine::Object& place);
std::unique_ptr<MailBaseDetailPanel> MakeMailFightDetailFightFailurePanel(Engine::Object& place);

}  // namespace HotFix_Project
