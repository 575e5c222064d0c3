#include "offline/screens/CityHallLevelUpModule.h"

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "offline/SCommonUtils.h"
#include "offline/SMapManager.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/STrainController.h"
#include "offline/save/SGameConfig.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project::VQD {

using Engine::Label, Engine::Object, Engine::Ref, Engine::SpriteWidget;
using Game::Meta::MetaDemo_Building, Game::Meta::MetaDemo_Soldier;

namespace {

constexpr double shownAtLeast = 2.5;  // seconds, for what moves on it

struct CityHallLevelUpWindow : PanelWindow<CityHallLevelUpWindow> {
  Ref<SpriteWidget> iconLeft, iconRight;
  Ref<Object> bgBtn, cityHall2, cityHall3;
  Ref<Label> level, leftLevel, rightLevel;
  static constexpr auto bindings =
      Engine::Bind<&CityHallLevelUpWindow::iconLeft, &CityHallLevelUpWindow::iconRight,
                   &CityHallLevelUpWindow::bgBtn, &CityHallLevelUpWindow::level,
                   &CityHallLevelUpWindow::leftLevel, &CityHallLevelUpWindow::rightLevel,
                   &CityHallLevelUpWindow::cityHall2, &CityHallLevelUpWindow::cityHall3>();
};

void ShowSoldier(int32_t id, SpriteWidget& icon, Label& level) {
  const MetaDemo_Soldier* soldier = MetaDemo_Soldier::Get(id);
  if (!soldier) return;
  icon.SetSpriteName(soldier->Asset());
  level.SetText(Engine::Format("Lv.{0}", {soldier->level}));
}

class CityHallLevelUpPanel : public UIPanel<PanelID::CityHallLevelUpPanel, CityHallLevelUpWindow> {
  PanelShowModes GetPanelPopupShowMode() override { return {}; }
  void AddEvent() override { OnClick(window->bgBtn, &CityHallLevelUpPanel::OnTap); }
  bool OnBackKey() override {
    OnTap();
    return true;
  }

  bool UpdatePanelData() override {
    const auto* row = OpenData<MetaDemo_Building>();
    if (!row) return false;
    openedAt = Engine::Time().now;
    window->level->SetText(Engine::Format("Lv.{0}", {row->level}));
    STrainController& training = *SMapManager::Instance().trainCtrl;
    int32_t before = training.GetTrainMetaByLevel(row->train - 1);
    int32_t now = training.GetTrainMetaByLevel(row->train);
    Debug::LogWarning("preLevelSoldierMetaId ={0},curLevelSoldierMetaId={1},meta.level={2}", before, now,
                      row->level);
    ShowSoldier(before, *window->iconLeft, *window->leftLevel);
    ShowSoldier(now, *window->iconRight, *window->rightLevel);
    window->cityHall2->SetActive(row->level == 2);
    window->cityHall3->SetActive(row->level != 2);
    SCommonUtils::PlaySound(SAudioConst::CastleLevelUp);
    return true;
  }

  void OnTap() {
    if (Engine::Time().now - openedAt >= shownAtLeast) Close();
  }
  void Close() override {
    if (const auto& cityHall = SMapManager::Instance().mainBuildingCtrl) cityHall->CloseLevelUpPanel();
    UIPanel::Close();
  }

  double openedAt = 0;
};

}  // namespace

ProcessorList CityHallLevelUpModule::ListProcessors() { return New<UIProcessor<CityHallLevelUpPanel>>(); }

}  // namespace HotFix_Project::VQD
