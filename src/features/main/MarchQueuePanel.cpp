// The player's marches along the left edge of the main screen: who leads them and how long they still take. A
// tap brings the map there. It hides while an army stays at home.
#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierGameData.h"
#include "features/heroes/HeroGameData.h"
#include "features/main/MainScreens.h"
#include "features/main/PanelID.h"
#include "map/camera/CameraUtils.h"
#include "map/data/MapSelfGameData.h"
#include "model/GameData.h"
#include "schema/records.h"
#include "ui/lists/PropertyLabels.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using namespace Engine;
using ArmyConfig::ArmyWorkState;
using Game::Protocols::MArmyData;

namespace {

// An army without a state counts as 0.
ArmyWorkState StateOf(const MArmyData& army) { return static_cast<ArmyWorkState>(army.state.value_or(0)); }

struct MarchRowParts {
  Ref<ProgressComponent> progressCpt;
  Ref<SpriteWidget> eventTips, heroTex, armyBg;
  Ref<Label> timeText;
};

// One row of the queue. Show fills it from an army and starts the countdown, and ShowRemainTime
// then keeps itself going through the timer until the arrival time has passed.
class MainUIMillitaryQueueItemWindow : public RowOf<MarchRowParts, ArmyViewModel> {
  void Show(ArmyViewModel& shown) override;
  void ShowRemainTime();
  void Dispose() override {
    // The pending call holds a bare pointer to this row, so it has to go before the row's parts
    // do.
    _nextSecond.Cancel();
    RowOf::Dispose();
  }

  // In milliseconds on the server's clock, since it is compared with ServerTime().
  int64_t _arrivesAt = 0;
  SteadyTimer _nextSecond;
};

void MainUIMillitaryQueueItemWindow::Show(ArmyViewModel& shown) {
  const MArmyData& army = *shown.ArmyData;
  eventTips->object.SetActive(!army.eventId.value_or("").empty());
  constexpr int32_t besieging = 4;
  int32_t state = army.state.value_or(0);
  // The label is for armies on their way out or besieging; in other states it is hidden, though
  // the countdown still writes its text.
  progressCpt->progressLabel->object.SetActive(state == static_cast<int32_t>(ArmyWorkState::SETOUT) ||
                                               state == besieging);
  _arrivesAt = shown.arrivesAt;
  // Comes before the hero is looked up, because a missing hero ends Show early and the time must
  // be right even then.
  ShowRemainTime();

  const MetaHero* hero = MetaHero::Get(army.heroMetaId.value_or(0));
  heroTex->SetSpriteName(hero ? hero->icon : "");
  if (!hero) return Debug::LogError("HeroMeta is null,the heroId is {0}", army.heroMetaId.value_or(0));
  armyBg->SetSpriteName(Format("armyleft{0}", {hero->quality}));
  if (!army.soldiers) return;
  // The first soldier type with a known record replaces the hero's portrait with that type's icon.
  // If none is known, the portrait set above stays.
  for (const auto& [id, count] : army.soldiers->datas) {
    const MetaSoldier* soldier = MetaSoldier::Get(id);
    if (!soldier) continue;
    heroTex->SetSpriteName(SoldierUtils::GetSoldierTypeIconNew(static_cast<SoldierCategory>(soldier->type)));
    break;
  }
}

void MainUIMillitaryQueueItemWindow::ShowRemainTime() {
  const int64_t left = std::max<int64_t>(_arrivesAt - TheGameConfig().ServerTime(), 0);  // milliseconds
  // Rounds up, so 2500 ms left reads as 3 seconds, and 0 appears no sooner than the arrival
  // itself.
  const auto seconds = static_cast<int32_t>((left + 999) / 1000);
  timeText->SetText(TimeUtils::GetTimeFormatString(seconds, "{0}:{1}:{2}", 3));
  if (left == 0) return _nextSecond.Cancel();
  // Waits just until the shown number changes. With 2500 ms left that is 500 ms, after which 2000
  // are left and 2 is shown. With exactly 2000 left, the -1 and +1 give a full 1000 ms instead of
  // a wait of zero.
  _nextSecond.Call(static_cast<float>((left - 1) % 1000 + 1) / 1000, [this] { ShowRemainTime(); });
}

struct MarchQueueParts {
  RowsOf<MainUIMillitaryQueueItemWindow> militaryGrid;
  Ref<SpriteWidget> bg, moreArrow;
  Ref<Widget> widget;
  Ref<ScrollView> scrollview;
};

// Changes of armies lead to OnUpdateArmyProgress, which hands the list to the grid. When the grid
// reports its rows done, RepositionQueue fits the frame around them.
class MainUI_QueuePanel : public UISubPanel<PanelID::MainUI_QueuePanel, WindowOf<MarchQueueParts>> {
  void AddEvent() override;
  void UpdatePanelData() override { OnUpdateArmyProgress(); }
  void OnUpdateArmyProgress();
  void RepositionQueue();
  void OnMarchTapped(ArmyViewModel& tapped, Object& row);
};

void MainUI_QueuePanel::AddEvent() {
  OnRow(window->militaryGrid, &MainUI_QueuePanel::OnMarchTapped);
  // The height is measured from the grid's bounds, so it has to wait for this event rather than
  // follow SetDataList directly.
  OnEvent(window->militaryGrid, &UIGridListComponent::OnValidateDataDoneAction,
          &MainUI_QueuePanel::RepositionQueue);
  OnMessage<ME_ArmyStateUpdate_Event>(&MainUI_QueuePanel::OnUpdateArmyProgress);
  OnState({State::Player::armyModule, State::ArmyModule::armyMap, State::Any},
          &MainUI_QueuePanel::OnUpdateArmyProgress);
}

void MainUI_QueuePanel::OnUpdateArmyProgress() {
  const std::vector<ArmyViewModelPtr>& armies = GameData::Instance().ArmyData->GetArmyVMList();
  // One army in state NONE is enough to hide the panel. For an empty list any_of is false, so the
  // panel is then active without rows.
  bool isAnyHome = std::ranges::any_of(
      armies, [](const auto& army) { return StateOf(*army->ArmyData) == ArmyWorkState::NONE; });
  panelObject->SetActive(!isAnyHome);
  window->militaryGrid->SetDataList(MakeDataList(armies));
}

void MainUI_QueuePanel::RepositionQueue() {
  constexpr int32_t minHeight = 320, maxHeight = 593;
  constexpr size_t rowsInView = 4;
  const ItemDataList& shown = window->militaryGrid->DataList();
  // The grid's list may be null, which counts as no rows.
  size_t count = shown ? shown->size() : 0;
  // Extents reach from the centre to the edge, so the full height is twice that.
  float height = WidgetBounds(window->militaryGrid->object).extents.y * 2;
  // A grid 250 high still gets 320, one of 450 keeps its height, and one of 700 is cut to 593.
  window->widget->SetHeight(std::clamp(static_cast<int32_t>(std::nearbyint(height)), minHeight, maxHeight));
  window->bg->object.SetActive(count > 1);
  // The arrow shows from the fifth row on, while the background needs two.
  window->moreArrow->object.SetActive(count > rowsInView);
}

void MainUI_QueuePanel::OnMarchTapped(ArmyViewModel& tapped, Object&) {
  const MArmyData& army = *tapped.ArmyData;
  std::string id = army.id.value_or("");
  // Armies that are setting out or returning don't react to a tap.
  if (StateOf(army) == ArmyWorkState::SETOUT || StateOf(army) == ArmyWorkState::RETURN) return;
  // An event goes before the other places: the camera jumps to the event's coordinates and its
  // panel opens for this army.
  if (!army.eventId.value_or("").empty()) {
    CameraUtils::JumpToPos({army.eventX.value_or(0), army.eventY.value_or(0)}, false);
    return OpenOtherPanel(PanelID::EventSpecialPanel, GameData::Instance().ArmyData->GetSelfArmyVM(id));
  }
  // Of an army that camped before the player came, the map has no march.
  if (auto land = GameData::Instance().MapSelfData->GetMapArmyInLand(id))
    return CameraUtils::JumpToPos({land->x.value_or(0), land->y.value_or(0)}, false);
  // The last resort is the destination of the army's march on the map. Without that there is
  // nowhere to go, so the camera stays and the id is logged.
  ArmyDetailVOPtr march = GameData::Instance().ArmyData->GetMapArmyInfo(id);
  if (!march || !march->armyData) return Debug::LogError("not find army data by id={0}", id);
  CameraUtils::JumpToPos({march->armyData->destX.value_or(0), march->armyData->destY.value_or(0)}, false);
}

}  // namespace

std::unique_ptr<Processor> MakeMarchQueueProcessor() {
  return std::make_unique<UIProcessor<MainUI_QueuePanel>>();
}

}  // namespace HotFix_Project
