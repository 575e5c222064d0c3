/*
 * Connects the guide's screens with the running step. Server messages about drops and training are
 * passed to GuideManager as events, and a pointer event moves the finger. The talk screen reads
 * its lines and position from GuideGameData, the same data that the talk step fills, and reports
 * when the position has passed the last line. That report may start another talk before it
 * returns, which the screen has to allow for.
 */
#include "features/guide/GuideModule.h"

#include "Code/Framework/texts/Localization.h"
#include "config/StoryTables.h"
#include "engine/kit/Label.h"
#include "features/guide/GuideEntity.h"
#include "features/guide/GuideGameData.h"
#include "features/guide/GuideManager.h"
#include "features/guide/PanelID.h"
#include "features/heroes/HeroStage.h"
#include "model/GameData.h"
#include "schema/messages/map.h"
#include "schema/messages/soldiers.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Meta;
using namespace Game::Protocols;

namespace {

GuideGameData& Progress() { return *GameData::Instance().GuideData; }
void Tell(const std::any& event, GuideTriggerTypeEnum kind) {
  GuideManager::Instance().UpdateGuideInfo(event, kind);
}

// The button itself lies above it, as a copy: only the step that shows it knows when to close this.
struct GuideParts {};
class GuidePanel : public UIPanel<PanelID::GuidePanel, WindowOf<GuideParts>> {
  void OnClickReturnBtnOrMaskAction() override {}
};

class GuideProcessor : public UIProcessor<GuidePanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &GuideProcessor::OnPointerMoved}, {this, &GuideProcessor::OnDrop}, On<GcSoldierTrain>([] {
              Tell({}, GuideTriggerTypeEnum::GUIDE_TRAIN_COUNT);
            })};
  }
  // Without a finger the move is dropped.
  void OnPointerMoved(const ME_UpdateGuidePanelParam& event) {
    if (Object* finger = GuideEntity::GuideFinger())
      finger->SetPosition({event.pointerPosition.x, event.pointerPosition.y, 0});
  }
  // The order matters: the first call may end a step that waits for this tile and start the next
  // one. If that one counts collections, the second call gives it the same drop.
  void OnDrop(const GcMapDrop& drop) {
    Tell(Vector2Int(drop.x, drop.y), GuideTriggerTypeEnum::GUIDE_GET_RES);
    Tell({}, GuideTriggerTypeEnum::GUIDE_COLLECT_COUNT);
  }
};

struct GuideDiaLogParts {
  Ref<Label> chatLabel, nameLabel;
  Ref<Object> nextBtn;      // covers the screen: a tap anywhere goes on
  Ref<TextureWidget> mdoe;  // who speaks, unless it is the player
};

class GuideDiaLogPanel : public UIPanel<PanelID::GuideDiaLogPanel, WindowOf<GuideDiaLogParts>> {
 public:
  // The position goes back to 0, so that a talk opened later starts at its first line, and the
  // figure leaves the stage.
  void Close() override {
    UIPanel::Close();
    Progress().DiaIndex = 0;
    stage.Leave();
  }

 private:
  void AddEvent() override { OnClick(window->nextBtn, &GuideDiaLogPanel::ClickNextBtn); }
  // The back key reads on like a tap, so it can't close a talk halfway.
  bool OnBackKey() override {
    ClickNextBtn();
    return true;
  }
  // The position may run one past the last line here; UpdatePanelData takes that as the end.
  void ClickNextBtn() {
    Progress().DiaIndex++;
    UpdatePanelData();
  }

  void UpdatePanelData() override {
    // A reference, not a copy: the call below can swap the list, and the test after it must see
    // the new one.
    const auto& lines = Progress().DiaLogList;
    // With three lines the taps lead from 0 to 3, and 3 is the end. An empty list ends at once.
    if (Progress().DiaIndex >= std::ssize(lines)) {
      Tell({}, GuideTriggerTypeEnum::GUIDE_DIALOGUE);
      // A step that took the event has cleared the list. If the next step is a talk too, the list
      // is filled again and the position is 0, so the screen stays. Otherwise nothing is left to
      // say and it hides.
      const bool hasNextBegun = Progress().DiaIndex < std::ssize(lines);
      if (!hasNextBegun) HidePanel();  // also when no step waits for it
      return;
    }
    const MetaStoryDialogue& line = *lines[static_cast<size_t>(Progress().DiaIndex)];
    const bool isPlayer = line.storyRole == "player";
    const auto roles = MetaStoryDialogueRole::GetAll();
    // A role that the table doesn't know is no error: the line is shown without name or figure.
    const auto role = std::ranges::find(roles, line.storyRole, &MetaStoryDialogueRole::idX);
    const std::string name = isPlayer ? "playerName" : role != roles.end() ? role->talkName : "";
    window->nameLabel->SetText(name.empty() ? "" : LocalizationManager::GetContent(name));
    window->chatLabel->SetText(LocalizationManager::GetContent(line.dialogue));
    const bool hasFigure = !isPlayer && role != roles.end();
    window->mdoe->object.SetActive(hasFigure);
    // While the player speaks the other one waits behind the scene.
    if (hasFigure) stage.ShowModel(role->talkAsset, true);
  }

  HeroStage stage;
};

class GuideDiaLogProcessor : public UIProcessor<GuideDiaLogPanel> {
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override {
    // Its lines may have changed while it is open.
    if (event.operateType == OpenOrClose::OPEN && panel.IsOpen()) panel.Close();
    UIProcessor::OpenOrClosePanel(panel, event);
  }
};

}  // namespace

void GuideModule::OnInit() {
  // A function is handed over, not a value, so whoever asks gets the chapter and step of that
  // moment.
  UIComponentUtils::SetGuideProgress(
      [] { return Vector2Int(Progress().GuideChapterId, Progress().GuideIndexId); });
}

ProcessorList GuideModule::ListProcessors() { return New<GuideProcessor, GuideDiaLogProcessor>(); }

}  // namespace HotFix_Project
