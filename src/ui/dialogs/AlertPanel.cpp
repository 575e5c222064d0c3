#include "ui/dialogs/AlertPanel.h"

#include "Code/Framework/Localization.h"
#include "engine/input/Picker.h"

namespace HotFix_Project {

using Engine::TouchEvents;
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
  TouchEvents::Of(window->okButton->object).Click.Add({this, &AlertPanel::OnClickOKBtn});
  TouchEvents::Of(window->closeButton->object).Click.Add({this, &AlertPanel::OnClickCloseBtn});
}
void AlertPanel::RemoveEvent() {
  TouchEvents::Of(window->okButton->object).Click.Remove({this, &AlertPanel::OnClickOKBtn});
  TouchEvents::Of(window->closeButton->object).Click.Remove({this, &AlertPanel::OnClickCloseBtn});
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
