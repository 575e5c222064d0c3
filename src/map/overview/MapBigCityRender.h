// Draws the cities of the zoomed-out map: areas in the colours of alliances, and models. Thousands may be
// laid out; those in view are one mesh of areas and one of models, which are made when the view moves.
#pragma once

#include "engine/draw/Renderer.h"
#include "map/data/MapBigCityData.h"

namespace HotFix_Project {

class MapBigCityRender : public Engine::Renderer {
 public:
  const MapBigCityData::Cities* cities = nullptr;  // that are laid out

  // The ground on whose cities something may be seen.
  static Engine::Rect View();
  // Of a hall: 1 is that of the near map.
  static float SizeOf(const MapBigCity& city);
  void Changed() { isBuilt = false; }  // a city has come, or looks different
  int32_t ShownCount() const { return shownCount; }

  Engine::Bounds WorldBounds() const override { return {}; }
  void Draw(std::vector<Engine::DrawItem>& items) override;
  void OnDestroy() override;

 private:
  // What a template shows, found in one instance of it.
  struct Piece {
    Engine::Ref<Engine::Sprite> sprite;
    Engine::Vector3 place;
    float size;
    bool lies;
  };
  struct Look {
    std::string path;
    std::vector<Piece> pieces;
    Engine::Ref<Engine::Material> area;
  };
  const Look& LookOf(const std::string& path);
  static std::string HallOf(const MapBigCity& city);
  void Build();

  std::vector<Look> looks;
  Engine::Ref<Engine::Mesh> areas, models;
  Engine::Ref<Engine::Material> areaMaterial;
  Engine::Ref<Engine::Texture> modelTexture;
  Engine::Rect view;  // for which they were made
  bool isBuilt = false;
  int32_t shownCount = 0;
};

}  // namespace HotFix_Project
