/*
 * Fills the card of the next castle and the wounded from what NextSteps tells. Show hides each
 * part that has nothing to tell and leaves the castle to ShowCastle, which sets its bars through
 * Fill. No state is kept but that of the widgets, and the sound for a reached goal depends on it.
 */
#include "features/main/GoalCard.h"

#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"
#include "features/resources/ResourceUtils.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// To the last coin while the eye can compare them.
std::string TextOf(int64_t count) {
  constexpr int64_t shortest = 100'000;
  return count < shortest ? ToText(count) : ResourceUtils::GetResourceShowStr(count);
}

void Fill(ProgressBar& bar, Label& label, int64_t has, int64_t needed) {
  // Needs must not be negative. With 120 of 80 the label says 80/80 and the bar is full; with
  // nothing needed it says 0/0 and the bar is full, too, without a division by zero.
  has = std::clamp<int64_t>(has, 0, needed);
  bar.SetValue(needed > 0 ? static_cast<float>(has) / static_cast<float>(needed) : 1);
  label.SetText(TextOf(has) + "/" + TextOf(needed));
}

}  // namespace

void GoalCard::Show(const NextSteps* steps) const {
  if (!go) return;
  const std::optional<CastleGoal> goal = steps ? steps->TellCastle() : std::nullopt;
  castle->SetActive(goal.has_value());
  if (goal) ShowCastle(*goal);
  const Wounded hurt = steps ? steps->TellWounded() : Wounded();
  wounded->SetActive(hurt.count > 0);
  woundedCount->SetText(Format(LocalizationManager::GetContent("healSoldiers"), {hurt.count}));
  healingPrice->object.Parent()->SetActive(hurt.price > 0);
  healingPrice->SetText(ResourceUtils::GetResourceShowStr(hurt.price));
}

void GoalCard::ShowCastle(const CastleGoal& goal) const {
  look->SetSpriteName(goal.look);
  landIcon->SetSpriteName(goal.landIcon);
  level->SetText(ToText(goal.level));
  Fill(*landBar, *lands, goal.lands, goal.landsNeeded);
  Fill(*goldBar, *gold, goal.gold, goal.goldNeeded);
  recruits->SetActive(!goal.recruits.empty());
  SpriteWidget* const places[] = {recruit1, recruit2, recruit3};
  for (size_t i = 0; i < std::size(places); i++) {
    places[i]->object.SetActive(i < goal.recruits.size());
    if (i < goal.recruits.size()) places[i]->SetSpriteName(goal.recruits[i]);
  }
  // Has to stand before the two lines below: missing still shows the state of the last call, so
  // the sound comes when the goal turns from missing to reached and not at each refresh.
  if (goal.IsReached() && missing->IsActive()) GameSounds::Play(AudioConst::MISSION_COMPLETE);
  reached->SetActive(goal.IsReached());
  missing->SetActive(!goal.IsReached());
}

}  // namespace HotFix_Project
