#include "ui/dialogs/WaitingPanel.h"

#include "Code/Framework/core/LateAnswer.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/draw/Camera.h"
#include "ui/dialogs/Dialog.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

namespace {

// However often it is raised, one request hides it.
class WaitingPanel : public Dialog<PanelID::WaitingPanel, BasePanelShowWindow, WaitingPanelOpenData> {
 public:
  void HidePanel();  // as soon as it may

 protected:
  void OnInit() override;
  void UpdatePanelData() override;
  PanelShowModes GetPanelPopupShowMode() override;

 private:
  SteadyTimer _showHandle;  // while it has to stay
  bool _canHide = false;    // it was asked to go
};

class WaitingProcessor : public DialogProcessor<WaitingPanel, ME_WaitingPopup> {
 protected:
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override;
};

void WaitingPanel::OnInit() {
  ::Frame::Debug::LogError("  init waiting panel  ");  // releases write nothing below errors
  request = std::make_shared<WaitingPanelOpenData>();
}

PanelShowModes WaitingPanel::GetPanelPopupShowMode() {
  PanelShowModes modes{{PanelPopupShowMode::ADD_BLACK_MASK, request->clickMask}};
  if (request->autoHideTime > 0) modes[PanelPopupShowMode::AUTO_HIDE] = request->autoHideTime;
  return modes;
}

void WaitingPanel::UpdatePanelData() {
  _canHide = false;
  _showHandle.Cancel();
  if (request->forceShowTime > 0)
    _showHandle.Call(request->forceShowTime, [this] {
      if (_canHide) Close();
    });
}

void WaitingPanel::HidePanel() {
  _canHide = true;
  if (!_showHandle.IsPending()) Close();
}

void WaitingProcessor::OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) {
  if (event.operateType == OpenOrClose::CLOSE) {
    static_cast<WaitingPanel&>(panel).HidePanel();
  } else {
    panel.Open();
  }
}

// A small wheel turns where the player has touched last, as long as any answer is late. He may go on meanwhile.
class LateAnswerProcessor : public Processor {
  ListeningTable ListenModuleEvents() override { return {{this, &LateAnswerProcessor::Follow}}; }

  void Follow(const ME_LateAnswer& news) {
    late += news.isAwaited ? 1 : -1;
    if (!wheel && late > 0) {
      wheel = ResourcesManager::LoadSceneObject("Res/Prefabs/UI/Common/Component/LateAnswer.prefab", true);
      if (wheel) UIManager::AddGuideChild(*wheel, false);
    }
    if (!wheel) return;
    wheel->SetActive(late > 0);
    const Engine::Camera* camera = UIManager::GetInst()->uiCamera;
    if (news.isAwaited && camera) wheel->SetPosition(camera->ScreenToWorld({news.touched, 0}));
  }

  int32_t late = 0;
  Engine::Ref<Engine::Object> wheel;
};

}  // namespace

ProcessorList WaitingModule::ListProcessors() { return New<WaitingProcessor, LateAnswerProcessor>(); }

}  // namespace HotFix_Project
