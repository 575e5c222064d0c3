/*
 * Shows an alert with a title, a text and up to two buttons, as its request asks. UpdatePanelData
 * fills the window from the request. Pressing a button runs the request's callback for it and then
 * closes the panel, unless the callback has put another request in place.
 */
#include "ui/dialogs/AlertPanel.h"

#include "Code/Framework/texts/Localization.h"
#include "engine/kit/Containers.h"
#include "ui/dialogs/Dialog.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using Data = AlertPanelOpenData;

namespace {

struct AlertParts {
  Engine::Ref<Engine::SpriteWidget> closeButton;
  Engine::Ref<UITextImageScaleComponent> okButton;
  Engine::Ref<Engine::Label> titleLabel, contentLabel, cancelLabel, okLabel;
  // May be absent, unlike the other parts, which are used without a test.
  Engine::Ref<Engine::Table> table;  // keeps the buttons in the middle
};

class AlertPanel : public Dialog<PanelID::AlertPanel, WindowOf<AlertParts>, AlertPanelOpenData> {
 protected:
  void UpdatePanelData() override;
  void AddEvent() override;
  void OnClickReturnBtnOrMaskAction() override;
  bool OnBackKey() override;

 private:
  void OnClickOKBtn() { Answer(&AlertPanelOpenData::onOk); }
  void OnClickCloseBtn() { Answer(&AlertPanelOpenData::onClose); }
  void Answer(std::function<void()> AlertPanelOpenData::* action);
};

void AlertPanel::UpdatePanelData() {
  if (!request) return;
  window->titleLabel->SetText(request->title);
  window->contentLabel->SetText(request->content);
  window->contentLabel->SetAlignment(request->contentAlignment);
  // Only the OK button has a default text; an empty cancelBtn stays empty.
  std::string ok = request->okBtn.empty() ? LocalizationManager::GetContent("public001") : request->okBtn;
  window->okButton->label->SetText(ok);
  window->cancelLabel->SetText(request->cancelBtn);
  // showMask holds bits, so one request can show both buttons.
  window->okButton->object.SetActive(request->showMask & Data::SHOW_INFO_OK);
  window->closeButton->object.SetActive(request->showMask & Data::SHOW_INFO_CLOSE);
  // Comes after the switching, since the layout depends on which buttons are shown.
  if (window->table) window->table->Reposition();
}

void AlertPanel::AddEvent() {
  OnClick(window->okButton, &AlertPanel::OnClickOKBtn);
  OnClick(window->closeButton, &AlertPanel::OnClickCloseBtn);
}

void AlertPanel::OnClickReturnBtnOrMaskAction() {
  // While a button is shown, a tap beside the panel does nothing.
  if (!request || request->showMask == Data::SHOW_INFO_NONE) Close();
}

bool AlertPanel::OnBackKey() {
  // A decision swallows the back key: the panel stays and no callback runs.
  if (request && request->isDecision) return true;
  if (!request || !(request->showMask & Data::SHOW_INFO_CLOSE)) return Dialog::OnBackKey();
  PlayClickReturnBtnSound();
  // Back counts as a press of the close button, so onClose runs too.
  OnClickCloseBtn();
  return true;
}

void AlertPanel::Answer(std::function<void()> AlertPanelOpenData::* action) {
  // Remembers which request was answered, as the callback may replace it.
  auto answered = request;
  if (answered && (*answered).*action) ((*answered).*action)();
  // The answer may have raised the next alert.
  if (request == answered) Close();
}

}  // namespace

ProcessorList AlertModule::ListProcessors() { return New<DialogProcessor<AlertPanel, ME_AlertPopup>>(); }

}  // namespace HotFix_Project
