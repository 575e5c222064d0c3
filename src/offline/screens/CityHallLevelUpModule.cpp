/*
 * Fills a panel from one building row: the soldier trained before, the one trained now, and the
 * look of the city, with a sound. Show starts the feast, looks up both soldiers and writes them
 * left and right through ShowSoldier. A tap on the background ends the feast, and Close tells the
 * main building's controller before the panel itself goes.
 */
#include "offline/screens/CityHallLevelUpModule.h"

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "offline/SCommonUtils.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/SMapManager.h"
#include "offline/island/STrainController.h"
#include "offline/save/SGameConfig.h"
#include "offline/screens/PanelID.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/FeastPanel.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project::VQD {

using Engine::Label, Engine::Object, Engine::Ref, Engine::SpriteWidget;
using Game::Meta::MetaDemo_Building, Game::Meta::MetaDemo_Soldier;

namespace {

constexpr double shownAtLeast = 2.5;  // seconds, for what moves on it

struct CityHallLevelUpParts {
  Ref<SpriteWidget> iconLeft, iconRight;
  Ref<Object> bgBtn, cityHall2, cityHall3;
  Ref<Label> level, leftLevel, rightLevel;
};

void ShowSoldier(const MetaDemo_Soldier* soldier, SpriteWidget& icon, Label& level) {
  // Without a row the icon and the label keep what they had, as on the left side when the table
  // has nothing one level lower.
  if (!soldier) return;
  icon.SetSpriteName(soldier->Asset());
  level.SetText(Engine::Format("Lv.{0}", {soldier->level}));
}

class CityHallLevelUpPanel
    : public Feast<
          UIPanelOf<PanelID::CityHallLevelUpPanel, WindowOf<CityHallLevelUpParts>, MetaDemo_Building>> {
  void AddEvent() override { EndByTap(window->bgBtn); }

  void Show(const MetaDemo_Building& city) override {
    Begin(shownAtLeast);
    window->level->SetText(Engine::Format("Lv.{0}", {city.level}));
    STrainController& training = *SMapManager::Instance().trainCtrl;
    // Of one kind, or they would look as if the other kind were lost.
    const MetaDemo_Soldier* now = MetaDemo_Soldier::Get(training.GetTrainMetaByLevel(city.train));
    // With city.train at 3 this asks for level 2 of the type that `now` has. Without `now` there
    // is no type to ask for, so both sides stay unfilled.
    const MetaDemo_Soldier* before =
        now ? MetaDemo_Soldier::GetMetaListByLevel(city.train - 1, now->type) : nullptr;
    Debug::LogWarning("preLevelSoldierMetaId ={0},curLevelSoldierMetaId={1},meta.level={2}",
                      before ? before->id : 0, now ? now->id : 0, city.level);
    ShowSoldier(before, *window->iconLeft, *window->leftLevel);
    ShowSoldier(now, *window->iconRight, *window->rightLevel);
    // Exactly one of the two objects shows: level 2 has one of its own, and other levels, 3 or 7
    // for instance, share cityHall3, which gets its sprite by level.
    window->cityHall2->SetActive(city.level == 2);
    window->cityHall3->SetActive(city.level != 2);
    window->cityHall3->Get<SpriteWidget>()->SetSpriteName(MapMainBuildingController::LookOf(city.level));
    SCommonUtils::PlaySound(SAudioConst::CastleLevelUp);
  }

  void Close() override {
    // The controller can be null here, and the panel closes all the same.
    if (const auto& cityHall = SMapManager::Instance().mainBuildingCtrl) cityHall->CloseLevelUpPanel();
    Feast::Close();
  }
};

}  // namespace

ProcessorList CityHallLevelUpModule::ListProcessors() { return New<UIProcessor<CityHallLevelUpPanel>>(); }

}  // namespace HotFix_Project::VQD
