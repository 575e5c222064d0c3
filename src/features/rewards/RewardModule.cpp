/*
 * Queues the soldiers that rewards bring and shows one request at a time on a panel. The processor
 * takes requests from the event itself or from an open call that carries it, and hands both to
 * Add, which filters, sorts and appends them to the queue. The front request stays queued while
 * the panel shows it. Only when the panel has hidden is it removed, the next opening scheduled and
 * the request's action called.
 */
#include "features/rewards/RewardModule.h"

#include <deque>

#include "Code/Framework/resources/LoadTextureComponent.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "config/HeroTables.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Tween.h"
#include "features/armies/SoldierGameData.h"
#include "features/rewards/PanelID.h"
#include "features/rewards/RewardUtils.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/effects/PanelEffects.h"
#include "ui/effects/RewardAnimEvents.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct RewardSoldierItemParts {
  Ref<SpriteWidget> soldierIcon, soldierType;
  Ref<Label> nameLabel, countLabel, levelLabel;
};

// One soldier of the list. The cast to SoldierRewardInfo is unchecked and relies on Add having
// dropped the other kinds.
class RewardSoldierItemData : public RowOf<RewardSoldierItemParts, BaseRewardInfo> {
 protected:
  void Show(BaseRewardInfo& reward) override {
    // Without a row the level and both sprites are cleared, so that a reused row does not keep
    // those of another soldier.
    const MetaSoldier* soldier = MetaSoldier::Get(static_cast<SoldierRewardInfo&>(reward).MetaId);
    countLabel->SetText(reward.CountStr());
    nameLabel->SetText(reward.Name());
    levelLabel->SetText(soldier ? CommonUtil::GetRomanNumber(soldier->level) : "");
    soldierIcon->SetSpriteName(soldier ? soldier->icon : "");
    soldierType->SetSpriteName(
        soldier ? SoldierUtils::GetSoldierTypeIcon(static_cast<SoldierCategory>(soldier->type)) : "");
  }
};

struct RewardSoldierAnimParts {
  Ref<TextureWidget> mainSoldierTex;
  Ref<Label> descLabel, rewardTitleLabel, subTitleLabel;
  RowsOf<RewardSoldierItemData> soldierGrid;
  Ref<Object> soldiersContainer, moveContainer;
};

// The front of the queue is the request on show, and each queued list holds at least one soldier.
// UpdatePanelData reads the first reward without a check, so both rules must hold for whatever
// enters the queue.
class RewardSoldierAnimPanel
    : public UIPanel<PanelID::RewardSoldierAnimPanel, WindowOf<RewardSoldierAnimParts>> {
 public:
  // Only soldiers, the best first; without any there is nothing to show.
  void Add(ME_GetSoldierAnimEffect event) {
    event.rewardList = RewardUtils::GetRewardListFromType(event.rewardList, {RewardTypeEnum::REWARD_SOLDIER});
    if (event.rewardList.empty()) return;
    // Higher levels come first after this, which is why UpdatePanelData can take the front reward
    // for the big picture.
    RewardUtils::Sort(event.rewardList);
    waiting.push_back(std::move(event));
    // While the panel is up the request only waits; OnPanelAnimHideAfter brings it on later.
    if (!isVisiable) Open();
  }

 private:
  static constexpr const char* EFFECT_PATH = "Res/Templates/Effects/UI/RewardSoldierEffect.template";
  static constexpr Vector3 bannerStart{0, 51, 0}, listStart{320, -1140, 0};

  bool IsCanOpen() override { return !waiting.empty(); }
  void InitLanguage() override {
    SetTexts({{window->rewardTitleLabel, "uiRewardSoldierTitle"},
              {window->subTitleLabel, "uiRewardSoldierTextTip001"},
              {window->descLabel, "uiRewardSoldierTextTip002"}});
    // UpdatePanelData loads through this component, so InitLanguage has to run before it.
    picture = std::make_unique<LoadTextureComponent>(window->mainSoldierTex);
  }
  void UpdatePanelData() override {
    if (waiting.empty()) return;
    const RewardList& soldiers = waiting.front().rewardList;
    const MetaSoldier* best = MetaSoldier::Get(static_cast<SoldierRewardInfo&>(*soldiers.front()).MetaId);
    if (best) picture->LoadTexture(best->PreviewAssetPath());
    window->soldierGrid.Show(soldiers);
    PlayAnimEffect();
  }
  void OnLoggedInAgain() override {}
  void OnPanelAnimShowAfter() override { GameSounds::Play(AudioConst::TRAIN_SOLDIER_FINISH); }

  // Ends the entrance if the panel is closed before it has played out.
  void OnPanelAnimHideBefore() override { sequence.Kill(); }
  void OnPanelAnimHideAfter() override {
    UIPanel::OnPanelAnimHideAfter();
    if (waiting.empty()) return;
    effect = nullptr;
    picture->UnloadShowTexture();
    window->soldierGrid->SetDataList(nullptr);
    // Taken off the queue before its action runs, so that soldiers requested by the action line up
    // behind those already waiting.
    ME_GetSoldierAnimEffect shown = std::move(waiting.front());
    waiting.pop_front();
    // Scheduled and not opened directly, because this still runs inside the hiding of the same
    // panel.
    if (!waiting.empty()) CallAfter(this, 0, {this, &RewardSoldierAnimPanel::ShowNext});
    if (shown.animDoneAction) shown.animDoneAction(shown.parameter);
  }

  // The best soldier grows in the middle and makes room for the list, which rises from below.
  void PlayAnimEffect() {
    // The panel is reused for each request, so the old sequence must stop and everything return to
    // its start before the new one plays.
    sequence.Kill();
    Object &banner = *window->moveContainer, &list = *window->soldiersContainer;
    banner.SetLocalScale(0.01f);
    banner.SetLocalPosition(bannerStart);
    list.SetLocalPosition(listStart);
    window->descLabel->SetAlpha(0);
    effect = std::make_unique<UIPanelEffectLoadComponent>(window->UIRootPanel(), 0);
    effect->LoadTemplate(EFFECT_PATH, &banner, {.updatePos = true, .updateRot = true, .updateScale = true});

    Sequence play(&banner);
    // The banner grows until 0.5 s, rests until 0.75 s and slides left until 1.05 s. The list is
    // inserted at 0.7 s, so it starts just before the slide, and its 0.7 s rise ends the whole at
    // 1.4 s.
    play.Append(ScaleTo(banner, 1, 0.5f))
        .AppendPause(0.25f)
        .Append(MoveLocal(banner, Axis::X, -425, 0.3f))
        .Insert(0.7f, MoveLocal(list, Axis::Y, -40, 0.7f))
        .OnComplete({this, &RewardSoldierAnimPanel::OnAnimEffectDone});
    sequence = play;
  }
  // Fades in the description, which PlayAnimEffect made transparent, once banner and list are in
  // place.
  void OnAnimEffectDone() {
    Label* text = window->descLabel;
    TweenFloat(
        text, [text] { return text->Alpha(); }, [text](float alpha) { text->SetAlpha(alpha); }, 1, 0.3f);
  }

  void ShowNext() { Open(); }

  std::deque<ME_GetSoldierAnimEffect> waiting;  // the first one shows
  Tween sequence;
  std::unique_ptr<LoadTextureComponent> picture;
  std::unique_ptr<UIPanelEffectLoadComponent> effect;
};

class RewardSoldierAnimProcessor : public UIProcessor<RewardSoldierAnimPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &RewardSoldierAnimProcessor::OnShowRewardSoldierAnimEffect}};
  }
  void OnShowRewardSoldierAnimEffect(const ME_GetSoldierAnimEffect& event) {
    Get<RewardSoldierAnimPanel>().Add(event);
  }
  // Opening needs the soldiers as the event's data. With data of another type, or none, the cast
  // yields null and nothing opens.
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override {
    if (event.operateType == OpenOrClose::CLOSE) return panel.Close();
    if (auto* soldiers = std::any_cast<ME_GetSoldierAnimEffect>(&event.data))
      OnShowRewardSoldierAnimEffect(*soldiers);
  }
};

}  // namespace

ProcessorList RewardModule::ListProcessors() { return New<RewardSoldierAnimProcessor>(); }

}  // namespace HotFix_Project
