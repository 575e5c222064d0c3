/*
 * Asks one question in a window and reports how it was closed. DialogProcessor passes the event's
 * request to Raise, which stores it and, at once or by opening the panel, has UpdatePanelData fill
 * the window. A click merely notes a code in CloseBy and starts the closing. The callbacks run
 * later, from OnPanelAnimHideAfter, so an answer that raises the next question finds this window
 * already gone.
 */
#include "ui/dialogs/ConfirmPanel.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/kit/Containers.h"
#include "ui/dialogs/Dialog.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using Data = ConfirmPanelOpenData;

namespace {

struct ConfirmParts {
  Engine::Ref<Engine::Object> closeButton, titlePlate;
  Engine::Ref<UITextImageScaleComponent> okButton, cancelButton;  // a template may do without cancel
  Engine::Ref<Engine::Label> titleLabel, contentLabel;
  Engine::Ref<Engine::Envelope> bgEnvlop;  // keeps the window around its text
  Engine::Ref<Engine::Widget> buttonContainer;
  Engine::Ref<Engine::Widget> bottomBG;  // below the buttons
};

class ConfirmPanel : public Dialog<PanelID::ConfirmPanel, WindowOf<ConfirmParts>, ConfirmPanelOpenData> {
 public:
  static constexpr int32_t MAX_DEPTH = 999999;

 protected:
  void OnInit() override;
  void UpdatePanelData() override;
  void AddEvent() override;
  void OnPanelAnimHideAfter() override;
  // Goes through CloseBy instead of the plain hiding of Dialog, so that the code is noted before
  // the panel goes.
  void OnClickReturnBtnOrMaskAction() override { CloseBy(ConfirmPanelOpenData::CLOSED_BY_RETURN); }

 private:
  void ShowButtons(int32_t showInfo);
  void CloseBy(int32_t code);
  void TellAnswer();
  void OnClickOKBtn() { CloseBy(ConfirmPanelOpenData::CLOSED_BY_OK); }
  void OnClickCloseBtn() { CloseBy(ConfirmPanelOpenData::CLOSED_BY_RETURN); }
  void OnClickCancelBtn() { CloseBy(ConfirmPanelOpenData::CLOSED_BY_CANCEL); }

  // Kept from the click until the hiding has ended.
  int32_t _clickObjCode = 0;
};

// One button stands in the middle, two beside it.
constexpr float mirrorOffset = 187;
constexpr int32_t singleWidth = 420, doubleWidth = 335;

void Place(UITextImageScaleComponent& button, float x, int32_t width) {
  button.object.SetLocalPosition({x, 0, 0});
  button.image->SetWidth(width);
  button.label->UpdateAnchors();
}

// Releases write nothing below errors.
void ConfirmPanel::OnInit() { ::Frame::Debug::LogError("  init Confirm panel  "); }

void ConfirmPanel::UpdatePanelData() {
  // Opened by its id before any event came, the panel has nothing to show yet.
  if (!request) return;
  window->UIRootPanel()->SetDepth(MAX_DEPTH);
  window->titleLabel->SetText(request->title);
  if (window->titlePlate) window->titlePlate->SetActive(!request->title.empty());
  window->contentLabel->SetText(request->content);
  // The frame is fitted after the text is set, and the buttons' container is anchored once the
  // frame has its new size.
  if (window->bgEnvlop) window->bgEnvlop->Execute();
  if (window->buttonContainer) window->buttonContainer->UpdateAnchors();
  // Set for both cases, as the same window may have shown a dangerous question before.
  window->okButton->image->SetSpriteName(request->isDangerous ? "buttonDanger" : "button");
  window->okButton->label->SetText(LocalizationManager::GetContent(request->okBtn));
  if (window->cancelButton)
    window->cancelButton->label->SetText(LocalizationManager::GetContent(request->cacelBtn));
  ShowButtons(request->showInfo);
}

// A mask of 6 puts cancel at -187 and OK at 187, each 335 wide. The default mask of 10 leaves OK
// alone at 0, 420 wide, with the cross.
void ConfirmPanel::ShowButtons(int32_t showInfo) {
  bool hasOk = showInfo & Data::SHOW_INFO_OK;
  // In a template without cancel, OK counts as alone and takes the middle.
  bool hasCancel = showInfo & Data::SHOW_INFO_CLOSE && window->cancelButton;
  window->okButton->object.SetActive(hasOk);
  window->closeButton->SetActive(showInfo & Data::SHOW_INFO_RETURN);
  if (window->cancelButton) {
    window->cancelButton->object.SetActive(hasCancel);
    Place(*window->cancelButton, hasOk ? -mirrorOffset : 0, hasOk ? doubleWidth : singleWidth);
  }
  Place(*window->okButton, hasCancel ? mirrorOffset : 0, hasCancel ? doubleWidth : singleWidth);
  if (window->bottomBG) window->bottomBG->object.SetActive(hasOk || hasCancel);
}

void ConfirmPanel::AddEvent() {
  OnClick(window->okButton, &ConfirmPanel::OnClickOKBtn);
  OnClick(window->closeButton, &ConfirmPanel::OnClickCloseBtn);
  OnClick(window->cancelButton, &ConfirmPanel::OnClickCancelBtn);
}

void ConfirmPanel::CloseBy(int32_t code) {
  _clickObjCode = code;
  Close();
}

void ConfirmPanel::OnPanelAnimHideAfter() {
  Dialog::OnPanelAnimHideAfter();
  TellAnswer();
}

void ConfirmPanel::TellAnswer() {
  // Cleared as it is read, so that a later closing without a click doesn't repeat this code.
  int32_t code = std::exchange(_clickObjCode, Data::CLOSED_BY_NOTHING);
  auto answered = request;  // the answer may raise the next question
  if (!answered) return;
  // Both are taken out before either is called. The request stays stored and can show again when
  // the panel is opened by its id, but its callbacks are then spent.
  auto onOk = std::exchange(answered->OnOkAction, {});
  auto onClose = std::exchange(answered->OnCloseAction, {});
  // After OK the asker hears OnOkAction and then OnCloseAction with 2; after cancel, just
  // OnCloseAction with 8.
  if (code == Data::CLOSED_BY_OK) onOk(answered->data);
  onClose(code, answered->data);
}

}  // namespace

std::unique_ptr<Processor> MakeConfirm() {
  return std::make_unique<DialogProcessor<ConfirmPanel, ME_ConfirmPopup>>();
}

}  // namespace HotFix_Project
