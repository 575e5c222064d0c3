// A kind of soldiers as a card: who they are, and how many.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/SoldierGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/text/KeyValueTexts.h"

namespace HotFix_Project {

struct SoldierCardParts {
  Engine::Ref<Engine::SpriteWidget> icon, iconSP;  // the head, and what they fight with
  Engine::Ref<Engine::Label> nameLbl, countLbl;
  Engine::Ref<Engine::Object> lockedObj, unlockedObj;  // the latter holds all that is told of those one has
  Engine::Ref<Engine::Object> selectBG;                // where one of many is chosen

  void ShowSoldiers(const SoldierViewModel& soldiers, int32_t count, bool isLocked) const;
};

// Those that can be trained, and how many the player has.
class SoldierCardItemDataWindow : public RowOf<SoldierCardParts, SoldierViewModel> {
  void Show(SoldierViewModel& soldiers) override;
};

class TreatmentCardItemDataWindow : public RowOf<SoldierCardParts, TreatmentCardViewModel> {
  void Show(TreatmentCardViewModel& wounded) override { ShowSoldiers(wounded, wounded.count, false); }
};

// What one of them can do: attack, health, defence, load and speed, a row for each.
void ShowSoldierFigures(const Game::Meta::MetaSoldier& kind,
                        const std::vector<Engine::Ref<UIKevValueSpriteTextComponent>>& rows);

// All kinds of one level, as a row of cards. A list of such rows hears of touches on the cards.
struct SoldierTraningVerticalViewModel {
  static constexpr int32_t MaxLevelPerSoldier = 10;
  int32_t Level = 0;

  static std::vector<SoldierTraningVerticalViewModel> All();
};
struct SoldierLevelParts {
  Engine::Ref<Engine::Label> soldierLvLbl, noneLbl;
  RowsOf<SoldierCardItemDataWindow> dataGrid;
};
class SoldierTrainingVerticalScrollItemDataWindow
    : public RowOf<SoldierLevelParts, SoldierTraningVerticalViewModel> {
  void Show(SoldierTraningVerticalViewModel& shown) override;
  void ShowSelected(bool) override {}
};

}  // namespace HotFix_Project
