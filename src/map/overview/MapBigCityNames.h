// Whose the castles on the zoomed-out map are: the player's own bear a red ribbon, others the names by which the near
// map has come to know them, as many as stand beside each other without touching.
#pragma once

#include <unordered_map>

#include "engine/base/Idle.h"
#include "engine/base/Ref.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "map/data/MapBigCityData.h"
#include "ui/panel/BasePanelFollowWindow.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

struct MapBigCityNameParts {
  Engine::Ref<Engine::Object> plate;
  Engine::Ref<Engine::SpriteWidget> ribbon;
  Engine::Ref<Engine::Label> name;
};

// Below one castle. Takes it, a const MapBigCity*.
class MapBigCityNameWindow : public WindowOf<MapBigCityNameParts, BasePanelFollowWindow> {
 protected:
  void UpdateShowInfo(const std::any& data) override;
};

class MapBigCityNames {
 public:
  MapBigCityNames();
  ~MapBigCityNames();

  // After the view has moved, and after cities have come.
  void Show(const MapBigCityData::Cities& cities, Engine::Rect view);

 private:
  using Window = std::unique_ptr<MapBigCityNameWindow>;
  Window Make() const;

  Engine::Ref<Engine::Object> panel, anchors;
  std::unordered_map<int32_t, Window> shown;  // by the castle's tile
  Engine::Idle<Window> waiting;
};

}  // namespace HotFix_Project
