// A screen that celebrates something: what moves on it begins anew each time that it comes, also when it has waited in
// the pool, and a tap anywhere ends it, or the back key, though not before it could be seen.
//
//   class CastlePanel : public Feast<UIPanelOf<PanelID::CastlePanel, WindowOf<CastleParts>, MetaBuilding>> {
//     void AddEvent() override { EndByTap(window->shade); }
//     void Show(const MetaBuilding& castle) override { Begin(2.5); ... }
//   };
#pragma once

#include "engine/base/Clock.h"
#include "engine/kit/Tweener.h"
#include "ui/panel/BaseUIPanel.h"

namespace HotFix_Project {

template <class Panel>
class Feast : public Panel {
 protected:
  void EndByTap(const Engine::Ref<Engine::Object>& background) {
    this->OnClick(background, [this] { End(); });
  }
  void Begin(double shownAtLeast) {  // in seconds
    endsAt = Engine::Time().now + shownAtLeast;
    for (Engine::Tweener* tweener : this->PanelObject()->template GetAllBelow<Engine::Tweener>(true)) {
      tweener->ResetToBeginning();
      tweener->SetEnabled(true);
    }
  }
  virtual void OnEnded() { this->Close(); }

 private:
  bool OnBackKey() override {
    End();
    return true;
  }
  void End() {
    if (Engine::Time().now >= endsAt) OnEnded();
  }

  double endsAt = 0;
};

}  // namespace HotFix_Project
