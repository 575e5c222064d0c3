// A window that stays over an object of the map: the bars and cards over lands, armies and cities. It redraws
// itself from whatever data it is given.
#pragma once

#include <any>

#include "ui/panel/BasePanelShowWindow.h"

namespace HotFix_Project {

class BasePanelFollowWindow : public BasePanelShowWindow {
 public:
  Engine::Object* Anchor() const { return _anchor; }
  // With a parent the window lies below it.
  virtual void SetFollow(Engine::Object* anchor, Engine::Object* parent);

  const std::any& Data() const { return _showData; }
  void SetData(std::any data) {
    _showData = std::move(data);
    UpdateShowInfo(_showData);
  }

 protected:
  virtual void UpdateShowInfo(const std::any&) {}

 private:
  Engine::Ref<Engine::Object> _anchor;
  std::any _showData;
};

}  // namespace HotFix_Project
