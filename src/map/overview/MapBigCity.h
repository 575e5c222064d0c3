// A city on the zoomed-out map: a small model, and its area in the colour of its alliance. MapBigCityRender
// shows it.
#pragma once

#include <string>

#include "engine/base/Math.h"
#include "map/draw/GenerateBlockTool.h"

namespace Game::Protocols {
struct MPlayerCityData;
}

namespace HotFix_Project {

class MapCityData;

enum class PlanColorType : int32_t { None, Mine, Friend, Other };

class MapBigCity {
 public:
  static constexpr int32_t blockTiles = 10;  // the width of a city's area

  int32_t PosX, PosY;     // its middle tile
  std::string AlianceID;  // empty for none
  std::string Name;       // as the near map has come to know it, or empty
  int32_t Level = 0;      // likewise
  bool IsSelf = false, IsAllyFriend = false;
  bool IsMainCity, IsLeaderCity;
  PlanColorType PlanType = PlanColorType::None;
  Engine::Color PlanColor;         // of its area
  LandDirectionColor PlanBorders;  // none towards areas of the same side
  std::string CityTemplatePath, PlanTemplatePath;

  MapBigCity(int32_t posX, int32_t posY, std::string allianceId, bool isMainCity, bool isLeaderCity);

  bool GetIsMyCity() const;
  bool GetIsAllyFriend() const;      // another one of the player's alliance
  MapCityData* GetCityData() const;  // what the near map knows of it, or none
  void InitCityMsg();                // whose it is, and how it looks by that
  bool IsSameSide(const MapBigCity& other) const {
    return PlanType == other.PlanType && AlianceID == other.AlianceID;
  }

  Engine::Vector2Int GetWorldPos() const;

 private:
  const Game::Protocols::MPlayerCityData* GetOwnData() const;
  void SetCityAppearance();
};

}  // namespace HotFix_Project
