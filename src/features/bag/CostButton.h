// A button with its price, which is red while the player has too little. A tap asks him whether it is worth
// that, unless he has said not to be asked again:
//
//   buy.InitShow(window->buyBtn);
//   buy.OnConfirmAction = [this] { Buy(); };
//   buy.UpdateWindow(diamonds, price);
#pragma once

#include <functional>

#include "config/RewardKinds.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

struct CostButtonParts {
  Engine::Ref<UITextImageScaleComponent> innerButton;
  Engine::Ref<Engine::Label> currencyLabel;  // a template may lack this and the icon
  Engine::Ref<Engine::SpriteWidget> currencyIcon;
};
class CostButton : public WindowOf<CostButtonParts, BasePanelWindow> {
 public:
  GameCurrencyEnum CurrencyType = GameCurrencyEnum::CURRENCY_GIVE_GOLD;
  bool ForceShowCurrencyCount = false;  // also when it costs nothing
  std::string ConfirmTitleText;         // of the question; none: as its button says

  std::function<void()> OnConfirmAction;  // he pays
  std::function<void()> OnClickAction;    // takes the tap instead, without a question

  void InitShow(Engine::Object* object) override;
  void UpdateWindow(int64_t have, int64_t need);
  int64_t CurrencyHave() const { return have; }
  int64_t CurrencyCount() const { return need; }
  std::string CurrencyCountStr() const;

  std::string DescText() const;
  void SetDescText(std::string_view text) const;
  void SetInteractive(bool interactive) const { innerButton->SetInteractive(interactive); }

 private:
  void OnClickBtn() const;
  int64_t have = 0, need = 0;
};

struct BuyUtils {
  // What a tap on a price does: too few diamonds are told, and else the player is asked first.
  static void CostButtonDefaultBehaviour(const CostButton& button);
  static void TellShortage(GameCurrencyEnum currency);
  static void TellNoRecharge();
};

// Which currencies may be spent without a question. It holds until the client ends.
struct CostButtonIgnoreConfirmSetting {
  static bool GetIgnoreConfirmSetting(GameCurrencyEnum type);
  static void UpdateIgnoreConfirmSetting(GameCurrencyEnum type, bool ignore);
};

}  // namespace HotFix_Project
