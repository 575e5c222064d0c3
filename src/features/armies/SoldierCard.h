// A kind of soldiers as a card: who they are, and how many.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/SoldierGameData.h"
#include "ui/lists/RowOf.h"

namespace HotFix_Project {

struct SoldierCardParts {
  Engine::Ref<Engine::SpriteWidget> icon, iconSP;  // the head, and what they fight with
  Engine::Ref<Engine::Label> nameLbl, countLbl;
  Engine::Ref<Engine::Object> lockedObj, unlockedObj;  // the latter holds all that is told of those one has

  void ShowSoldiers(const SoldierViewModel& soldiers, int32_t count, bool isLocked) const;
};

// Those that can be trained, and how many the player has.
class SoldierCardItemDataWindow : public RowOf<SoldierCardParts, SoldierViewModel> {
  void Show(SoldierViewModel& soldiers) override;
};

class TreatmentCardItemDataWindow : public RowOf<SoldierCardParts, TreatmentCardViewModel> {
  void Show(TreatmentCardViewModel& wounded) override { ShowSoldiers(wounded, wounded.count, false); }
};

}  // namespace HotFix_Project
