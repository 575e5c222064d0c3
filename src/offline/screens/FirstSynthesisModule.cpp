/*
 * Presents the soldier that a merge has made, with power, name, level and cost, and afterwards may
 * start a guide story. UpdatePanelData takes the soldier from the data the panel was opened with
 * and starts the feast. A tap on the background ends it; OnEnded then closes the panel and leaves
 * the story to a timer.
 */
#include "offline/screens/FirstSynthesisModule.h"

#include "config/OfflineTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Timer.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/guide/GuideStory.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/save/SGameConfig.h"
#include "offline/screens/PanelID.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/FeastPanel.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project::VQD {

using Engine::Label, Engine::Object, Engine::Ref, Engine::SpriteWidget;
using Game::Meta::MetaDemo_Setting, Game::Meta::MetaDemo_Soldier;

namespace {

constexpr double shownAtLeast = 2;  // seconds, for what moves on it
constexpr double storyAfter = 0.5;

struct FirstSynthesisParts {
  Ref<SpriteWidget> iconRight;
  Ref<Object> bgBtn;
  Ref<Label> level, costGold, power, soldierName;
};

// Once in each run of the program.
void TellHowToGoOn() {
  if (!SGameConfig::showFirstSynthesisStory) return;
  // Cleared before the story begins, so a later call finds it false and returns at once.
  SGameConfig::showFirstSynthesisStory = false;
  GuideStoryUtils::ShowGuideStory({.story = MetaDemo_Setting::Inst()->mergeFirstGuide});
}

class FirstSynthesisPanel
    : public Feast<UIPanel<PanelID::FirstSynthesisPanel, WindowOf<FirstSynthesisParts>>> {
  void AddEvent() override { EndByTap(window->bgBtn); }

  void UpdatePanelData() override {
    const auto* opened = OpenData<Ref<PlayerSoldier>>();
    const PlayerSoldier* soldier = opened ? opened->Get() : nullptr;
    // When the panel was opened with nothing, or with an empty Ref, the labels stay as they are
    // and the feast doesn't begin.
    if (!soldier) return;
    Begin(shownAtLeast);
    const MetaDemo_Soldier& row = *soldier->soldierInfo->meta;
    window->level->SetText("");
    window->iconRight->SetSpriteName(soldier->soldierInfo->asset);
    window->power->SetText(ResourceUtils::GetResourceShowStr(soldier->CurPower()));
    // The codes in brackets colour the level and not the name: a row named Archer at level 4 gives
    // "Archer [74EB2D]Lv.4[-]".
    window->soldierName->SetText(Engine::Format("{0} [74EB2D]Lv.{1}[-]", {row.Name(), row.level}));
    window->costGold->SetText("-" + ResourceUtils::GetResourceShowStr(row.cost));
    SCommonUtils::PlaySound(SAudioConst::SoldierMergeFirst);
  }

  void OnEnded() override {
    Close();
    // The story comes half a second after the panel has closed. That works because TellHowToGoOn
    // is a free function and uses nothing of the panel.
    Engine::CallAfter(nullptr, storyAfter, &TellHowToGoOn);
  }
};

}  // namespace

ProcessorList FirstSynthesisModule::ListProcessors() { return New<UIProcessor<FirstSynthesisPanel>>(); }

}  // namespace HotFix_Project::VQD
