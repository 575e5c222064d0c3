// What floats over things on the map and follows them: how strong a land, a soldier or an army is, and the
// buttons over a gold mine and a cloud. Whoever has such a thing takes a bar from MapResController, puts its
// anchor there, and gives it data whenever they change:
//
//   bar->SetData(BarPower{.current = curPower, .full = fullPower});
//
// Data of another kind are ignored.
#pragma once

#include <functional>
#include <optional>

#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Tweener.h"
#include "ui/panel/BasePanelFollowWindow.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

// A label that the template lacks is passed over.
void SetText(Engine::Label* label, const std::string& text);

struct BarPower {
  int64_t current = 0, full = 0;
  float Share() const { return full > 0 ? static_cast<float>(current) / static_cast<float>(full) : 0; }
};

struct MapLandBarParts {
  Engine::Ref<Engine::ProgressBar> spProgress;
  Engine::Ref<Engine::FillTweener> fgTween;  // what was lost fades after it
};

// Over a land that somebody defends. Takes a BarPower.
class MapLandBarWindow : public WindowOf<MapLandBarParts, BasePanelFollowWindow> {
 protected:
  void UpdateShowInfo(const std::any& data) override;
};

struct MapSoldierBarParts {
  Engine::Ref<Engine::Object> headRoot;
  Engine::Ref<Engine::ProgressBar> spProgress;
  Engine::Ref<Engine::SpriteWidget> fg1;
  Engine::Ref<Engine::FillTweener> fg1Tween;
};

// Over a soldier. Takes a BarPower.
class MapSoldierBarWindow : public WindowOf<MapSoldierBarParts, BasePanelFollowWindow> {
 public:
  // Set it before the data of a soldier who is being healed: the bar fills up while that takes.
  bool isTreatment = false;

  void SetHPState(bool state);  // the head beside the bar

 protected:
  void UpdateShowInfo(const std::any& data) override;
};

struct MapResBarParts {
  Engine::Ref<Engine::Object> collectBtn, myLand;
  Engine::Ref<Engine::SpriteWidget> progress;
};

// Over a gold mine, a village or a cave with gold to fetch. Takes what fetches it, a std::function<void()>.
class MapResBarWindow : public WindowOf<MapResBarParts, BasePanelFollowWindow> {
 public:
  void InitShow(Engine::Object* object) override;
  void Dispose() override;
  void OnCollect();  // at most once in a second
  bool ShowState() const { return go && go->IsActive(); }
  void SetState(bool state);
  void RefreshProgress(float progress);  // it is there while there is something to fetch

 protected:
  void UpdateShowInfo(const std::any& data) override;

 private:
  void OnClick(Engine::Object&) { OnCollect(); }
  std::function<void()> collect;
  double nextTap = 0;  // taps before this time do not count
};

struct MapFogUnlockParts {
  Engine::Ref<Engine::Object> unlockBtn;
  Engine::Ref<Engine::Label> costLabel;
};

// Over a cloud that may be bought away. Takes the price, an int64_t. The owner hears taps on the button.
class MapFogUnlockWindow : public WindowOf<MapFogUnlockParts, BasePanelFollowWindow> {
 protected:
  void UpdateShowInfo(const std::any& data) override;
};

struct MapArmyInfoParts {
  Engine::Ref<Engine::SpriteWidget> head;
  Engine::Ref<Engine::Label> curPower, startPower;
  Engine::Ref<Engine::ProgressBar> spProgress;
};

// Over one of the player's armies that marches.
class MapArmyInfoWindow : public WindowOf<MapArmyInfoParts, BasePanelFollowWindow> {
 public:
  // How strong it is, how strong it set out, and a sprite of what its soldiers are, or none.
  struct Army {
    BarPower power;
    std::string head;
  };

  void UpdateCurPower(int64_t power);

 protected:
  void UpdateShowInfo(const std::any& data) override;
};

}  // namespace HotFix_Project
