// Screens that are drawn, but wait for what they are to show: giving to the alliance, and its wars. Nothing leads
// to them.
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/PanelID.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Registers two panels that show their frames without any data. The one for giving can be closed
// but not confirmed, and the one for wars fills its grid with an empty list. Neither sends or
// listens to a message.
struct AllianceDonateParts {
  Ref<Label> titleTextLabel, InputLabel, cancelTextLabel;
  Ref<Object> addBtn, subBtn, canelBtn, sliderThumb, sliderObj;
  Ref<UITextImageComponent> okBtn;
  Ref<Slider> slider;
};
class AllianceDonatePanel : public UIPanel<PanelID::AllianceDonatePanel, WindowOf<AllianceDonateParts>> {
  void AddEvent() override { OnClick(window->canelBtn, &AllianceDonatePanel::HidePanel); }
  void UpdatePanelData() override {
    // The slider is hidden and the button for yes is switched off, which leaves cancel as the one
    // button with a handler.
    window->sliderObj->SetActive(false);
    window->okBtn->SetInteractive(false);
  }
};

// Has no fields; it gives the row and the list below a record type to be built on.
struct AllianceWar {};
struct AllianceWarRowParts {
  Ref<SpriteWidget> ourHeadBGImg, ourHeadImg, enemyHeadBGImg, enemyHeadImg, img;
  Ref<Label> ourPlayerLabel, ourCoordinateLabel, ourBattleLabel, enemyPlayerLabel, enemyCoordinateLabel,
      enemyBattleLabel, attackLabel, timeLabel;
  Ref<Slider> bar;
};
class AllianceWarItemWindow : public RowOf<AllianceWarRowParts, AllianceWar> {
  void Show(AllianceWar&) override {}
};
struct AllianceWarParts {
  RowsOf<AllianceWarItemWindow> grid;
  Ref<Label> ButtomLabel;
};
class AllianceWarPanel : public UIPanel<PanelID::AllianceWarPanel, WindowOf<AllianceWarParts>> {
  // The full type is spelled out because an empty pair of braces wouldn't tell which record the
  // list holds.
  void UpdatePanelData() override { window->grid.Show(std::vector<std::shared_ptr<AllianceWar>>()); }
};

}  // namespace

// One processor serves both panels.
std::unique_ptr<Processor> MakeAlliancePlannedPanels() {
  return std::make_unique<UIProcessor<AllianceDonatePanel, AllianceWarPanel>>();
}

}  // namespace HotFix_Project
