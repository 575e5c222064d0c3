// What lies on each land of the server's map: the lines of Res/WorldMap/World.lands, by what the terrain says
// of the land and by where it is.
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/draw/Texture.h"
#include "map/draw/Scenery.h"

namespace HotFix_Project {

class MapSceneGameData;

enum class Ground : uint8_t { Sea, Grass, Wood, Field, Rock, Road };

class Countryside {
 public:
  struct Piece {
    std::vector<Scenery::Look> looks;
    int32_t count;
    bool isLarge;  // stands behind the middle, alone
  };
  struct Line {
    uint32_t who;  // a bit for each level, and for the words after them
    int32_t highFrom, highTo, wetFrom, wetTo;
    float share;
    Ground ground;
    std::vector<Piece> pieces;
  };

  Countryside(std::string_view lines, const Engine::Atlas& atlas);
  const Line& At(const MapSceneGameData& scene, int32_t x, int32_t z) const;
  void AddPieces(const MapSceneGameData& scene, int32_t x, int32_t z,
                 std::vector<Scenery::Standing>& standing) const;
  // What stands for a wood or for mountains on the map of the whole world.
  void AddSymbol(const MapSceneGameData& scene, int32_t x, int32_t z,
                 std::vector<Scenery::Standing>& standing) const;

 private:
  std::vector<Line> lines;
  // Those that a land may take, by who it is, high and wet.
  std::array<std::vector<const Line*>, 16 * 100> fitting;
};

}  // namespace HotFix_Project
