// Tabs of which one is chosen, where some may be locked or hidden, and small helpers that follow a toggle.
#pragma once

#include "engine/base/Event.h"
#include "engine/input/Picker.h"
#include "engine/scene/Object.h"

namespace Engine {
class Grid;
class Label;
class SpriteWidget;
class Toggle;
}  // namespace Engine

namespace HotFix_Project {

class UIToggleGroup : public Engine::Component {
 public:
  // One option. It stands on the object that shows it.
  class UI2Model : public Engine::Component {
   public:
    bool isDisable = false;                                 // hidden
    bool isLock = false;                                    // can't be chosen
    Engine::Ref<Engine::SpriteWidget> sprite;               // none: the one on this object
    std::string advancedChoosed, advancedUnchoosed;         // sprites of its own, instead of the group's
    Engine::Ref<Engine::BoxCollider> interEntity;           // what is touched; none: the one on this object
    std::vector<Engine::Ref<Engine::Object>> showEntities;  // shown only while it is chosen
    Engine::Ref<Engine::Label> title;                       // found by itself
    Engine::Ref<Engine::Object> lockObj;                    // shown while it is locked; a child named "Lock"

    void Describe(Engine::Fields& fields) override;
  };

  std::vector<Engine::Ref<UI2Model>> options;  // none: all below, in the order of the hierarchy
  int32_t startAt = 0;
  std::string choosedSpriteName, unchoosedSpriteName;
  bool changeTitleColor = false;
  bool pixelPerfect = false;
  Engine::Color chooseColor, unchooseColor, lockColor{0.5f, 0.5f, 0.5f};  // of titles
  Engine::Color spriteLock{0, 0, 0}, spriteUnlock{0.5f, 0.5f, 0.5f};
  Engine::Color chooseSpriteColor{0, 0, 0}, unchooseSpriteColor{0.5f, 0.5f, 0.5f};
  Engine::Vector3 chooseScale{1}, unchooseScale{1};

  // The option's object, its index, and whether it is locked: then it was clicked, but not chosen.
  Engine::Event<Engine::Object&, int32_t, bool> onSelect, onUnselect;
  bool IsActive = false;  // clicks count

  int32_t Current() const { return current; }
  void SetOption(int32_t index, bool notify);  // negative: startAt
  void SetTitle(int32_t index, std::string_view title);
  void SetOptionDisabled(int32_t index, bool isDisabled);
  void SetOptionLock(int32_t index, bool isLock);

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;

 private:
  UI2Model* Option(int32_t index) const;
  void Prepare(int32_t index);
  void Click(int32_t index);
  void Show(int32_t index, bool chosen, bool notify);

  int32_t current = 0;
};

// Colours a toggle's label by its state.
class TabComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Toggle> toggle;
  Engine::Ref<Engine::Label> label;
  Engine::Ref<Engine::SpriteWidget> bgSprite;  // for the screen
  Engine::Color selectedColor = Engine::Color::FromBytes(69, 69, 69), unselectedColor;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void OnChange(Engine::Toggle& toggle);
};

class CheckBox : public Engine::Component {
 public:
  Engine::Ref<Engine::SpriteWidget> fg;  // the check mark

  bool Selected() const { return selected; }
  void SetSelected(bool value);

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;

 private:
  bool selected = true;
};

// Shows an object while the toggle beside this is on, or off.
class ToggleVisibilityAssistant : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> target;
  bool invert = false;

  void OnStateChange(Engine::Toggle& toggle);
  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace HotFix_Project
