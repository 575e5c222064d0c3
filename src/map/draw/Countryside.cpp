/*
 * Turns a text of rules into what lies on each land. The constructor parses the rows into lines
 * and files pointers to them in a table by who, high and wet; At classifies a land, looks into
 * that table and picks one line. AddPieces and AddSymbol call At and turn its pieces into standing
 * sprites. Every draw goes through Chance with the land's place and a seed, and each use has its
 * own seeds, so that one choice does not follow from another.
 */
#include "map/draw/Countryside.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "map/data/MapBigCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/Country.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

using namespace Engine;
using Country::Chance;

namespace {

// After the levels, which are 1 to 10.
constexpr std::array<std::string_view, 6> words{"water", "peak", "thicket", "city", "road", "site"};
// The values go on after the ten levels, which count from 0 here, and must keep the order of the
// words above. "peak" is word 1, so it parses as 12 and sets bit 11, which is Peak.
enum Who : int32_t { Water = 10, Peak, Thicket, City, Road, Site };
// A position in this list is cast to Ground, so both must keep the same order.
constexpr std::array<std::string_view, 6> grounds{"sea", "grass", "wood", "field", "rock", "road"};

// "3-7" gives 3 and 7, and "4" gives 4 twice. An unreadable start counts as 0, an unreadable end
// as the start.
Vector2Int RangeOf(const std::string& text) {
  size_t dash = text.find('-');
  int32_t from = ParseInt32(text.substr(0, dash)).value_or(0);
  return {from, dash == text.npos ? from : ParseInt32(text.substr(dash + 1)).value_or(from)};
}

// The first match wins: beyond the map is water, then the terrain's own cities and obstacles
// count, then sites, roads and at last the level. Levels 1 to 10 become 0 to 9.
int32_t WhoIs(const MapSceneGameData& scene, int32_t x, int32_t z) {
  int32_t index = MapUtils::GetIndexFromGrid(x, z);
  if (index < 0) return Water;
  int32_t kind = scene.GetMapTileResType(index);
  if (kind == MapConfig::MAP_TILE_RES_TYPE_NPC_CITY) return City;
  if (kind != MapConfig::MAP_TILE_RES_TYPE_LAND)
    return Water + std::clamp(scene.GetMapTileResId(index) - 1, 0, 2);
  if (Country::IsSite(x, z)) {
    Vector2Int middle =
        Vector2Int(Country::BlockOf(x), Country::BlockOf(z)) * Country::block + Country::middle;
    // A city in the middle claims the whole site, the roads on it too, so this comes before the
    // question for a road.
    if (scene.GetCityData(middle.x, middle.y) ||
        GameData::Instance().MapBigData->GetBigCityByPos(middle.x, middle.y))
      return City;
    if (!Country::IsRoad(x, z)) return Site;
  }
  if (Country::IsRoad(x, z)) return Road;
  return std::clamp(scene.GetMapTileLevel(index) - 1, 0, 9);
}

bool IsInTheWay(Vector2 place) { return std::abs(place.x) < 0.5f && place.y > -0.75f && place.y < 0.35f; }

}  // namespace

Countryside::Countryside(std::string_view text, const Atlas& atlas) {
  for (const std::string& row : Split(text, "\n", true)) {
    std::vector<std::string> cells = Split(row, " \r", true);
    // The cells are who, high, wet, share in percent, ground, and then any number of pieces.
    // Shorter rows and those that begin with # are skipped.
    if (cells.size() < 5 || row.starts_with('#')) continue;
    Line& line = lines.emplace_back();
    auto word = std::find(words.begin(), words.end(), cells[0]);
    Vector2Int levels = word == words.end() ? RangeOf(cells[0]) : Vector2Int(11 + (word - words.begin()));
    for (int32_t who = levels.x; who <= levels.y; who++) line.who |= 1u << (who - 1);
    Vector2Int high = RangeOf(cells[1]), wet = RangeOf(cells[2]);
    line.highFrom = high.x, line.highTo = high.y, line.wetFrom = wet.x, line.wetTo = wet.y;
    line.share = static_cast<float>(ParseInt32(cells[3]).value_or(100)) / 100;
    auto ground = std::find(grounds.begin(), grounds.end(), cells[4]);
    line.ground = ground == grounds.end() ? Ground::Grass : static_cast<Ground>(ground - grounds.begin());
    for (size_t i = 5; i < cells.size(); i++) {
      size_t star = cells[i].find('*');
      // "^oak*3" means three large pieces with the looks of "oak"; without a star the count is 1.
      std::string name = Replace(Replace(cells[i].substr(0, star), "^", ""), "!", "");
      std::vector<Scenery::Look> looks = Scenery::LooksOf(atlas, name);
      if (looks.empty()) {
        LogError("The map has no picture of " + name);
        continue;
      }
      int32_t count = star == std::string::npos ? 1 : ParseInt32(cells[i].substr(star + 1)).value_or(1);
      line.pieces.push_back({std::move(looks), count, cells[i].starts_with('^')});
    }
  }
  // The table points into lines, so it is filled only when no more are added, as growth would move
  // them. Each entry keeps the order of the text. Who 3, high 4 and wet 5 stand at 345.
  for (int32_t who = 0; who < 16; who++)
    for (int32_t high = 0; high < 10; high++)
      for (int32_t wet = 0; wet < 10; wet++)
        for (const Line& line : lines)
          if (line.who & 1u << who && line.highFrom <= high && high <= line.highTo && line.wetFrom <= wet &&
              wet <= line.wetTo)
            fitting[static_cast<size_t>(who * 100 + high * 10 + wet)].push_back(&line);
}

const Countryside::Line& Countryside::At(const MapSceneGameData& scene, int32_t x, int32_t z) const {
  static const Line lawn{0, 0, 9, 0, 9, 1, Ground::Grass, {}};
  int32_t who = WhoIs(scene, x, z);
  // Only levels depend on high and wet. For the words a line must include 0 in both ranges, or it
  // is never found.
  int32_t country = who < Water ? Country::High(x, z) * 10 + Country::Wet(x, z) : 0;
  uint32_t seed = 50;
  // A line with a full share ends the search. Others draw one after the other, so 50 percent after
  // 30 applies to half of the remaining 70.
  for (const Line* line : fitting[static_cast<size_t>(who * 100 + country)])
    if (line->share >= 1 || Chance(x, z, seed++) < line->share) return *line;
  return lawn;
}

// As on the island: the middle of a land stays free for who stands on it, and so does the ground before him.
void Countryside::AddPieces(const MapSceneGameData& scene, int32_t x, int32_t z,
                            std::vector<Scenery::Standing>& standing) const {
  const Line& line = At(scene, x, z);
  const Vector3 middle = MapUtils::GridPosToWorldPos(x, z, true);
  // Pieces keep their distance only from those of the same land, which begin here; the list may
  // already hold other lands.
  const size_t first = standing.size();
  uint32_t seed = 100;
  for (const Piece& piece : line.pieces) {
    for (int32_t i = 0; i < piece.count; i++) {
      Vector2 place(0);
      bool isFree = false;
      // After twelve failed attempts the last place is taken even if it is close to another piece.
      for (int32_t attempt = 0; attempt < 12 && !isFree; attempt++) {
        place = (Vector2(Chance(x, z, seed), Chance(x, z, seed + 1)) - 0.5f) * 1.9f;
        seed += 2;
        // Large pieces are squeezed into a strip behind the middle, about 0.41 to 0.69 up, which
        // IsInTheWay does not cover.
        if (piece.isLarge) place = {place.x * 0.5f, 0.55f + place.y * 0.15f};
        isFree = piece.isLarge || !IsInTheWay(place);
        for (size_t other = first; other < standing.size() && isFree; other++) {
          Vector3 away = standing[other].place - middle;
          isFree = glm::distance(place, Vector2(away.x, away.z)) > 0.42f;
        }
      }
      // Crowding is tolerated, but the middle is not: a small piece that still stands there is
      // left out.
      if (!piece.isLarge && IsInTheWay(place)) continue;
      const Vector3 ground = middle + Vector3(place.x, 0, place.y);
      const Scenery::Look& look = Scenery::LookAt(piece.looks, ground);
      standing.push_back({look.sprite, look.shadow, ground, 0.85f + 0.3f * Chance(x, z, seed + 7)});
    }
  }
}

void Countryside::AddSymbol(const MapSceneGameData& scene, int32_t x, int32_t z,
                            std::vector<Scenery::Standing>& standing) const {
  // Each part becomes -1, 0 or 1, so the symbol stands for, and on, this land or one of the eight
  // around it.
  Vector2Int away(static_cast<int32_t>(Chance(x, z, 200) * 3) - 1,
                  static_cast<int32_t>(Chance(x, z, 201) * 3) - 1);
  x += away.x;
  z += away.y;
  const Line& line = At(scene, x, z);
  if ((line.ground != Ground::Wood && line.ground != Ground::Rock) || line.pieces.empty()) return;
  // The first look exists, because the constructor drops pieces without any.
  const Scenery::Look& look = line.pieces[0].looks[0];
  standing.push_back({look.sprite, look.shadow, MapUtils::GridPosToWorldPos(x, z, true),
                      (line.ground == Ground::Wood ? 6.0f : 4.0f) + Chance(x, z, 202)});
}

}  // namespace HotFix_Project
