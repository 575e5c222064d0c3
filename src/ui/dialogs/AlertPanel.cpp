#include "ui/dialogs/AlertPanel.h"

#include "Code/Framework/texts/Localization.h"

namespace HotFix_Project {

using Data = AlertPanelOpenData;

bool AlertPanel::UpdatePanelData() {
  if (!request) return false;
  window->titleLabel->SetText(request->title);
  window->contentLabel->SetText(request->content);
  window->contentLabel->SetAlignment(request->contentAlignment);
  std::string ok = request->okBtn.empty() ? LocalizationManager::GetContent("public001") : request->okBtn;
  window->okButton->label->SetText(ok);
  window->cancelLabel->SetText(request->cancelBtn);
  window->okButton->object.SetActive(request->showMask & Data::SHOW_INFO_OK);
  window->closeButton->object.SetActive(request->showMask & Data::SHOW_INFO_CLOSE);
  if (window->table) window->table->Reposition();
  return true;
}

void AlertPanel::AddEvent() {
  OnClick(window->okButton, &AlertPanel::OnClickOKBtn);
  OnClick(window->closeButton, &AlertPanel::OnClickCloseBtn);
}

void AlertPanel::OnClickReturnBtnOrMaskAction() {
  if (!request || request->showMask == Data::SHOW_INFO_NONE) Close();
}

void AlertPanel::Answer(std::function<void()> AlertPanelOpenData::*action) {
  auto answered = request;
  if (answered && (*answered).*action) ((*answered).*action)();
  // The answer may have raised the next alert.
  if (request == answered) Close();
}

}  // namespace HotFix_Project
