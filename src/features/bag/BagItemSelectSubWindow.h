// Says all of the chosen thing, in the gap below its row, and lets the player use or buy it.
#pragma once

#include "features/bag/BagUtils.h"
#include "features/bag/CostButton.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"
#include "ui/widgets/UIIntInputComponent.h"

namespace HotFix_Project {

class UIReuseGridListComponent;

struct BagItemSelectParts {
  Engine::Ref<Engine::Label> itemNameLabel, itemDescLabel;
  Engine::Ref<Engine::SpriteWidget> icon, quality;
  Engine::Ref<Engine::Object> arrow;  // points at its cell
  Engine::Ref<UIIntInputComponent> sliderInputComponent;
  Engine::Ref<UITextImageScaleComponent> useBtn;
  Engine::Ref<Engine::Object> buyBtn, buyAndUseBtn;  // CostButtons
};
class BagItemSelectSubWindow : public WindowOf<BagItemSelectParts, BasePanelWindow> {
 public:
  static constexpr int32_t rows = 3;  // of cells, which the gap is high

  CostButton buyCostBtn, buyAndUseCostBtn;

  void InitShow(Engine::Object* object) override;
  void UpdateShowInfo(const Game::Meta::MetaItem& item, BagPageTypeEnum page, int32_t ownCount);
  // Under the cell of this index.
  void PlaceIn(const UIReuseGridListComponent& grid, int32_t index) const;
  void HideView() const { go->SetActive(false); }
  void ShowPrices();  // for what the player has now
  int32_t Count() const { return sliderInputComponent->Value(); }

 private:
  const Game::Meta::MetaItem* meta = nullptr;
  UIAtlasSpriteWrapper picture{nullptr};
};

}  // namespace HotFix_Project
