// Tells something that has to be answered: a title, a text, and an OK and a cancel button, either of which
// may be missing.
#pragma once

#include <functional>

#include "engine/kit/Containers.h"
#include "engine/kit/TextPrinter.h"
#include "ui/dialogs/Dialog.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

// Texts show as they are given.
struct AlertPanelOpenData {
  // Which buttons there are. Without any, a tap beside the window closes it.
  enum : int32_t { SHOW_INFO_NONE = 0, SHOW_INFO_OK = 2, SHOW_INFO_CLOSE = 4, SHOW_INFO_ALL = 6 };

  std::string title, content;
  std::string okBtn, cancelBtn;         // no text for OK: the usual one
  std::function<void()> onOk, onClose;  // called before the window goes
  int32_t showMask = SHOW_INFO_ALL;
  Engine::Alignment contentAlignment = Engine::Alignment::Center;
};

struct ME_AlertPopup : ModuleEvent {
  std::shared_ptr<AlertPanelOpenData> openData;
};

class AlertWindow : public PanelWindow<AlertWindow> {
 public:
  Engine::Ref<Engine::SpriteWidget> closeButton;
  Engine::Ref<UITextImageScaleComponent> okButton;
  Engine::Ref<Engine::Label> titleLabel, contentLabel, cancelLabel, okLabel;
  Engine::Ref<Engine::Table> table;  // keeps the buttons in the middle

  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&AlertWindow::closeButton>("closeButton", 0, Engine::Place::Actions),
      Engine::Bind<&AlertWindow::okButton>("okButton", 1, Engine::Place::Actions),
      Engine::Bind<&AlertWindow::titleLabel>("titleLabel", 2, Engine::Place::Title),
      Engine::Bind<&AlertWindow::contentLabel>("contentLabel", 3),
      Engine::Bind<&AlertWindow::table>("table", 4, Engine::Place::Hidden),
      Engine::Bind<&AlertWindow::cancelLabel>("cancelLabel", 5, Engine::Place::Within, "closeButton"),
      Engine::Bind<&AlertWindow::okLabel>("okLabel", 6, Engine::Place::Within, "okButton"),
  };
};

class AlertPanel : public Dialog<PanelID::AlertPanel, AlertWindow, AlertPanelOpenData> {
 protected:
  bool UpdatePanelData() override;
  void AddEvent() override;
  void OnClickReturnBtnOrMaskAction() override;

 private:
  void OnClickOKBtn() { Answer(&AlertPanelOpenData::onOk); }
  void OnClickCloseBtn() { Answer(&AlertPanelOpenData::onClose); }
  void Answer(std::function<void()> AlertPanelOpenData::*action);
};

class AlertModule : public Module {
  ProcessorList ListProcessors() override { return New<DialogProcessor<AlertPanel, ME_AlertPopup>>(); }
};

}  // namespace HotFix_Project
