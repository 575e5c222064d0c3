// Asks the player to confirm something, and tells whoever asked how the dialog was closed once it is gone:
//
//   ShowDialog<ME_ConfirmPopup>({.title = title, .okBtn = "public001", .OnOkAction = {this, &Land::GiveUp}});
#pragma once

#include <any>

#include "engine/kit/Containers.h"
#include "ui/dialogs/Dialog.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

struct ConfirmPanelOpenData {
  // Which buttons there are; the return button is the cross in the corner.
  enum : int32_t {
    SHOW_INFO_NONE = 0,
    SHOW_INFO_OK = 2,
    SHOW_INFO_CLOSE = 4,
    SHOW_INFO_RETURN = 8,
    SHOW_INFO_DEFAULT = SHOW_INFO_OK | SHOW_INFO_RETURN,
    SHOW_INFO_ALL = 14
  };
  // How the dialog was closed. A tap beside it counts as the cross.
  enum : int32_t { CLOSED_BY_NOTHING = 0, CLOSED_BY_OK = 2, CLOSED_BY_RETURN = 4, CLOSED_BY_CANCEL = 8 };

  std::string title, content;   // as they are given
  std::string okBtn, cacelBtn;  // keys of texts
  int32_t showInfo = SHOW_INFO_DEFAULT;
  std::any data;  // for the two that are called

  // Each is called once, OnOkAction first and for OK alone.
  Engine::Callback<const std::any&> OnOkAction;
  Engine::Callback<int32_t, const std::any&> OnCloseAction;
};

struct ME_ConfirmPopup : ModuleEvent {
  std::shared_ptr<ConfirmPanelOpenData> openData;
};

class ConfirmWindow : public PanelWindow<ConfirmWindow> {
 public:
  Engine::Ref<Engine::Object> closeButton;
  Engine::Ref<UITextImageScaleComponent> okButton, cancelButton;  // a template may do without cancel
  Engine::Ref<Engine::Label> titleLabel, contentLabel;
  Engine::Ref<Engine::Envelope> bgEnvlop;  // keeps the window around its text
  Engine::Ref<Engine::Widget> buttonContainer;
  Engine::Ref<Engine::Widget> bottomBG;  // below the buttons

  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&ConfirmWindow::closeButton>("closeButton", 0, Engine::Place::Close),
      Engine::Bind<&ConfirmWindow::okButton>("okButton", 1, Engine::Place::Actions),
      Engine::Bind<&ConfirmWindow::cancelButton>("cancelButton", 2, Engine::Place::Actions),
      Engine::Bind<&ConfirmWindow::titleLabel>("titleLabel", 3, Engine::Place::Title),
      Engine::Bind<&ConfirmWindow::contentLabel>("contentLabel", 4),
      Engine::Bind<&ConfirmWindow::bgEnvlop>("bgEnvlop", 5, Engine::Place::Hidden),
      Engine::Bind<&ConfirmWindow::buttonContainer>("buttonContainer", 6, Engine::Place::Hidden),
      Engine::Bind<&ConfirmWindow::bottomBG>("bottomBG", 7, Engine::Place::Hidden),
  };
};

class ConfirmPanel : public Dialog<PanelID::ConfirmPanel, ConfirmWindow, ConfirmPanelOpenData> {
 public:
  static constexpr int32_t MAX_DEPTH = 999999;
  void Close() override;

 protected:
  void OnInit() override;
  bool UpdatePanelData() override;
  void AddEvent() override;
  void OnPanelAnimHideAfter() override;
  void OnClickReturnBtnOrMaskAction() override { CloseBy(ConfirmPanelOpenData::CLOSED_BY_RETURN); }

 private:
  void ShowButtons(int32_t showInfo);
  void CloseBy(int32_t code);
  void TellAnswer();
  void OnClickOKBtn() { CloseBy(ConfirmPanelOpenData::CLOSED_BY_OK); }
  void OnClickCloseBtn() { CloseBy(ConfirmPanelOpenData::CLOSED_BY_RETURN); }
  void OnClickCancelBtn() { CloseBy(ConfirmPanelOpenData::CLOSED_BY_CANCEL); }

  int32_t _clickObjCode = 0;
};

class ConfirmModule : public Module {
  ProcessorList ListProcessors() override { return New<DialogProcessor<ConfirmPanel, ME_ConfirmPopup>>(); }
};

}  // namespace HotFix_Project
