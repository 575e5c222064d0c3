// The buttons of popup menus: a picture with a caption, and the one that attacks, with who would march, what
// he has to expect and may win.
#pragma once

#include <optional>

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/popupmenu/PopupMenuAsset.h"
#include "ui/popupmenu/PopupMenuItemWindow.h"
#include "ui/widgets/Animators.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

// Name, picture and priority come from the table of PopupMenuAsset.
class ButtonPopupMenuItemData : public BaseMapPopupMenuItemData {
 public:
  std::string name, iconName;
  int32_t iconSize = 0;            // of the picture's longer side; 0: its own size
  float rotateSpeed = 0;           // of what turns behind the picture
  bool needHintAnimation = false;  // beats while it is shown
  bool disableEffect = false;      // grey

  explicit ButtonPopupMenuItemData(const std::string& id, bool active = true);
  int32_t ItemType() const override { return 21; }
  const BasePopupMenuItemFactory& ItemFactory() const override;
};

class FightButtonPopupMenuItemData : public ButtonPopupMenuItemData {
 public:
  int64_t power;                           // of the defenders; negative: unknown
  std::string topRightIcon;                // beside it
  std::optional<Engine::Vector2Int> tile;  // of the target

  FightButtonPopupMenuItemData(const std::string& id, int64_t power, std::string topRightIcon)
      : ButtonPopupMenuItemData(id), power(power), topRightIcon(std::move(topRightIcon)) {}
  int32_t ItemType() const override { return 29; }
  const BasePopupMenuItemFactory& ItemFactory() const override;
};

struct ButtonPopupMenuItemParts {
  Engine::Ref<Engine::SpriteWidget> icon, bg;
  Engine::Ref<Engine::Label> label;
  Engine::Ref<Rotate> bgRotate;
  Engine::Ref<Engine::Widget> iconContainer;
};

class ButtonPopupMenuItemWindow : public WindowOf<ButtonPopupMenuItemParts, BasePopupMenuItemWindow> {
 public:
  static constexpr const char* ASSET_PATH =
      "Res/Prefabs/UI/MapCore/PopupMenuItem/ButtonPopupMenuItemWindow.prefab";

  int32_t ItemType() const override { return 21; }
  Engine::BoxCollider* BoxCollider() const override;
  void SetInteractive(bool interactive) override;
  virtual void UpdateShowStyle(const BtnItemPattern& style);

  void InitShow(Engine::Object* object) override;
  void OnShowItem() override;
  void OnHideItem() override;
  void Dispose() override;

 protected:
  void ShowData() override;

  std::optional<UIAtlasSpriteWrapper> _spriteWrapper;  // of the icon

 private:
  void ResetShowItemEffect();

  Engine::Color _normalTextColor, _normalEffectColor;
  Engine::Tween _sequence;
};

struct FightButtonPopupMenuItemParts {
  Engine::Ref<Engine::Label> powerLabel, nameLvLabel, rewardNum, rewardTitle;
  Engine::Ref<Engine::SpriteWidget> powerIcon, head;
  Engine::Ref<Engine::Object> difficulty_1, difficulty_2, difficulty_3, guideFinger, goldIcon;
  Engine::Ref<Engine::Object> plate, card, army;  // the army's children are the heads of its soldiers
  Engine::Ref<Engine::Label> targetPower, story;
};

class FightButtonPopupMenuItemWindow
    : public WindowOf<FightButtonPopupMenuItemParts, ButtonPopupMenuItemWindow> {
 public:
  static constexpr const char* ASSET_PATH =
      "Res/Prefabs/UI/MapCore/PopupMenuItem/FightButtonPopupMenuItemWindow.prefab";

  // What the game on the map knows of a land that could be attacked, or visited. The source is set when the map
  // starts; none is told of other lands.
  struct Target {
    std::string name;
    int64_t power = 0, reward = 0;  // power: below 0 while nobody knows it
    int32_t difficulty = -1;        // of a fight: 0 easy, 1 normal, 2 hard, -1 none
    bool showsFinger = false;       // the tutorial points at the button
    std::string head;               // a sprite of who defends it
    std::vector<std::string> army;  // sprites of who would march
    std::string order;              // the button says it where nobody is attacked
    std::string story;              // and the card what is known of the place
  };
  using TargetSource = std::function<std::optional<Target>(Engine::Vector2Int tile)>;
  static void SetTargetSource(TargetSource source);

  int32_t ItemType() const override { return 29; }
  void UpdateShowStyle(const BtnItemPattern& style) override;
  void InitShow(Engine::Object* object) override;
  void Dispose() override;

 protected:
  void ShowData() override;

 private:
  void ShowTarget(const FightButtonPopupMenuItemData& data);
  void ShowArmy();

  std::optional<Target> target;
  std::optional<UIAtlasSpriteWrapper> _powerIconWrapper;
};

}  // namespace HotFix_Project
