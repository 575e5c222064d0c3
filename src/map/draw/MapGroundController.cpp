/*
 * Keeps the ground and what stands on it drawn around the camera. UpdateController turns the view
 * into a range of lands, which ShowGround covers with quads at once and ShowLayer fills with
 * slices over several frames. Paint writes the lands into two textures whose parts are used over
 * and over, and painted remembers which patch each part holds. Refresh only marks parts as stale
 * and drops slices; the next update makes them again where they are in view.
 */
#include "map/draw/MapGroundController.h"

#include <algorithm>

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Shader.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/Countryside.h"
#include "map/draw/GroundPatch.h"
#include "map/draw/Scenery.h"
#include "map/grid/Country.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Engine::Image;
using Engine::Object;
using Engine::Texture;
using Engine::Vector2Int;
using Engine::Vector3;

namespace {

constexpr int32_t textureLands = 512;  // one texel to each; then the textures begin again
constexpr int32_t patchLands = GroundPatch::lands, cellLands = GroundPatch::cellLands,
                  cells = GroundPatch::cells;
// painted has 1024 entries, one for each patch of the textures, so patches times patches must not
// exceed that: 32 a side at 16 lands each.
constexpr int32_t patches = textureLands / patchLands;
constexpr int32_t beyond = 150;    // lands of sea around the map
constexpr double longest = 0.002;  // seconds of a frame

// Divides downwards, also below zero, where plain division would go towards it: with a step of 10,
// -1 and -10 give -1, and -11 gives -2. Otherwise the lands on both sides of 0 would share one
// slice.
int32_t Rounded(int32_t value, int32_t step) { return (value >= 0 ? value : value - step + 1) / step; }

}  // namespace

MapGroundController::MapGroundController() {
  Object& container = Object::Create("TerrainContainer");
  _terrainContainer = &container;
  scenery.root = &Object::Create("Scenery", &container);
  symbols.root = &Object::Create("Symbols", &container);
  const auto* atlas = Engine::Resources::Load<Engine::Atlas>("Res/Atlas/Pieces");
  // Without the atlas, country and the meshes stay empty, and UpdateController returns before it
  // would use them.
  if (!atlas) return;
  country = std::make_unique<Countryside>(ResourcesManager::LoadText("Res/WorldMap/World.txt"), *atlas);
  auto create = [](const char* name, Image image) {
    Texture& texture = Texture::Create(name, std::move(image));
    texture.repeats = true;
    texture.mipmaps = false;
    return &texture;
  };
  shapes = create("MapShapes", Image(textureLands, textureLands, {0, 0, 0, 1}));
  grounds = create("MapGrounds", Image(textureLands, textureLands, {0, 0, 0, 1}));
  bend = create("MapBend", GroundPatch::Bend());
  auto show = [&](const char* name, const char* path) -> Engine::Mesh* {
    const Engine::Material* look = ResourcesManager::LoadMaterial(path);
    if (!look) return nullptr;
    auto& renderer = Object::Create(name, &container).Add<Engine::MeshRenderer>();
    renderer.castsShadow = renderer.receivesShadow = false;
    renderer.SetSharedMaterial(const_cast<Engine::Material*>(look));
    renderer.OwnMaterial().SetKeyword("GROWING", true);
    auto& textures = renderer.OwnMaterial().values.textures;
    textures.Set("mainTexture", shapes);
    textures.Set("_Grounds", grounds);
    textures.Set("_Bend", bend);
    renderer.mesh = &Engine::Mesh::Create(name);
    return renderer.mesh;
  };
  inland = show("Inland", "Res/Materials/MapGroundInland.mat");
  shore = show("Shore", "Res/Materials/MapGround.mat");
  sea = show("Sea", "Res/Materials/MapGroundSea.mat");
}

MapGroundController::~MapGroundController() { MapGroundController::Dispose(); }

void MapGroundController::Dispose() {
  Engine::Destroy(_terrainContainer);
  // The slices hang below the container and go with it, so only their entries are left to drop.
  // Textures and meshes are not its children and need their own end.
  scenery.slices.clear();
  symbols.slices.clear();
  for (Engine::Ref<Texture>* texture : {&shapes, &grounds, &bend}) Engine::DestroyAsset(*texture);
  for (Engine::Ref<Engine::Mesh>* mesh : {&inland, &shore, &sea}) Engine::DestroyAsset(*mesh);
  _terrainContainer = nullptr;
}

void MapGroundController::UpdateController() {
  const MapCameraController* camera = MapManager::Instance().cameraCtrl;
  if (!camera || !_terrainContainer || !inland || !shore || !sea) return;
  const auto& vision = camera->CameraVision();
  // The far corners are the widest. What stands before the near edge reaches into the picture.
  Vector2Int low =
      MapUtils::WorldPosToGridPos(vision.visionTopLeftPos.x - 2, vision.visionBottomLeftPos.z - 4);
  Vector2Int high =
      MapUtils::WorldPosToGridPos(vision.visionUpperRightPos.x + 2, vision.visionTopLeftPos.z + 2);
  low = glm::max(low, Vector2Int(-beyond));
  // Low is bounded first, as high is measured from it. The span stays two patches short of the
  // texture, so at most patches - 1 of them are in view on each axis. With more than patches, two
  // would want the same place and paint over each other.
  high = glm::min(high, glm::min(Vector2Int(*MapConfig::MAP_ROWS, *MapConfig::MAP_COLS) + beyond,
                                 low + textureLands - 2 * patchLands));
  // Borders stay readable between woods and fields.
  const float share = vision.ShareOfHighest(),
              wide = share > 0 ? Engine::Mix(0.7f, 2.6f, share)
                               : std::clamp(vision.visionDistanceXFov / 900, 1.0f, 2.6f);
  // Both values follow the camera's height: at a share of 0.5, _Paper is 0.55 and _Wide is 1.65.
  // At a share of 0 the width comes from the distance instead, 2 for 1800.
  Engine::Shader::Find("Res/Shaders/MapChart").values.floats.Set("_Paper", Engine::Mix(0.1f, 1, share));
  Engine::Shader::Find("Res/Shaders/LandBorder").values.floats.Set("_Wide", wide);
  // The ground has to be there at once, the scenery comes as time allows.
  ShowGround(low, high);
  ShowLayer(isNear ? scenery : symbols, low, high);
}

void MapGroundController::ShowGround(Vector2Int low, Vector2Int high) {
  auto inPatches = [](Vector2Int land) {
    return Vector2Int(Rounded(land.x, patchLands), Rounded(land.y, patchLands));
  };
  low = inPatches(low);
  high = inPatches(high);
  if (low == shownLow && high == shownHigh) return;
  shownLow = low;
  shownHigh = high;
  const std::array meshes{inland.Get(), shore.Get(), sea.Get()};
  for (Engine::Mesh* mesh : meshes) {
    mesh->vertices.clear();
    mesh->triangles.clear();
  }
  for (int32_t x = low.x; x <= high.x; x++)
    for (int32_t z = low.y; z <= high.y; z++) {
      const Patch& patch = Paint({x, z});
      // Water with land is shore, water alone is sea, and no water is inland. Cells are numbered
      // column by column, so one to the right adds cells and one up adds 1.
      auto meshAt = [&](int32_t cell) {
        const bool isWet = patch.wet >> cell & 1, isDry = patch.dry >> cell & 1;
        return meshes[isWet ? isDry ? 1 : 2 : 0];
      };
      for (int32_t row = 0; row < cells; row++) {
        for (int32_t cell = 0; cell < cells; cell++) {
          // The end of a strip is one past its last cell: columns 0 to 2 of one kind and column 3
          // of another give quads from 0 to 3 and from 3 to 4.
          const int32_t start = cell;
          Engine::Mesh* mesh = meshAt(start * cells + row);
          while (cell + 1 < cells && meshAt((cell + 1) * cells + row) == mesh) cell++;  // one strip
          // The shader has no use for the place on the texture. It tells the picture what was painted anew.
          auto corner = [&](int32_t right, int32_t up) {
            return Engine::Vertex{MapUtils::GridPosToWorldPos(x * patchLands + right * cellLands,
                                                              z * patchLands + up * cellLands),
                                  {patch.number, 0}};
          };
          mesh->AddQuad(corner(start, row), corner(start, row + 1), corner(cell + 1, row + 1),
                        corner(cell + 1, row));
        }
      }
    }
  for (Engine::Mesh* mesh : meshes) mesh->Changed();
}

void MapGroundController::ShowLayer(Layer& layer, Vector2Int low, Vector2Int high) {
  const double start = Engine::MachineSeconds();
  auto inSlices = [&](Vector2Int land) {
    return Vector2Int(Rounded(land.x, layer.sliceLands), Rounded(land.y, layer.sliceLands));
  };
  low = inSlices(low);
  high = inSlices(high);
  // One slice more on each side is kept, so that a camera going to and fro does not make the
  // border anew each time.
  std::erase_if(layer.slices, [&](auto& slice) {
    auto [x, z] = slice.first;
    if (x >= low.x - 1 && x <= high.x + 1 && z >= low.y - 1 && z <= high.y + 1) return false;
    Engine::Destroy(slice.second);
    return true;
  });
  std::vector<Vector2Int> missing;
  for (int32_t x = low.x; x <= high.x; x++)
    for (int32_t z = low.y; z <= high.y; z++)
      if (!layer.slices.contains({x, z})) missing.emplace_back(x, z);
  // Nearest first.
  const Vector2Int middle = (low + high) / 2;
  auto distance = [&](Vector2Int place) {
    return std::max(std::abs(place.x - middle.x), std::abs(place.y - middle.y));
  };
  std::sort(missing.begin(), missing.end(), [&](auto a, auto b) { return distance(a) < distance(b); });
  for (Vector2Int place : missing) {
    // An empty place is entered too, as null, or it would count as missing in every frame. The
    // time is looked at after the work, so a call with something missing makes at least one slice,
    // however slow it is.
    layer.slices[{place.x, place.y}] = ShowSlice(layer, place);
    if (Engine::MachineSeconds() - start > longest) break;
  }
}

MapGroundController::Patch& MapGroundController::Paint(Vector2Int patch) {
  // The remainder is taken twice, as that of a negative number is negative: of 32 patches, -1 goes
  // to 31.
  const Vector2Int onTexture((patch.x % patches + patches) % patches,
                             (patch.y % patches + patches) % patches);
  Patch& shown = painted[static_cast<size_t>(onTexture.x * patches + onTexture.y)];
  // A place of -1000 is never asked for, as the view ends 150 lands outside the map; it marks a
  // part as not painted.
  if (shown.place == patch) return shown;
  const GroundPatch ground(*country, patch);
  shown = {patch, ground.WetCells(), ground.DryCells(), ++paintings};
  // The rows of the image run down while z runs up: with 16 lands to a patch, y = 0 has its top at
  // 496 and y = 31 at 0.
  const int32_t left = onTexture.x * patchLands, top = textureLands - (onTexture.y + 1) * patchLands;
  shapes->SetPixels(left, top, ground.Shapes());
  grounds->SetPixels(left, top, ground.Grounds());
  return shown;
}

Object* MapGroundController::ShowSlice(Layer& layer, Vector2Int place) {
  std::vector<Scenery::Standing> standing;
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  const Vector2Int first = place * layer.sliceLands;
  if (&layer == &scenery) {
    for (int32_t x = 0; x < layer.sliceLands; x++)
      for (int32_t z = 0; z < layer.sliceLands; z++)
        country->AddPieces(scene, first.x + x, first.y + z, standing);
  } else {
    // Where blocks meet: their middles are for cities.
    for (int32_t x = 0; x < layer.sliceLands; x += Country::block / 2)
      for (int32_t z = 0; z < layer.sliceLands; z += Country::block / 2)
        if (x % Country::block || z % Country::block)
          country->AddSymbol(scene, first.x + x + 4, first.y + z + 4, standing);
  }
  if (standing.empty()) return nullptr;
  Object& slice = Object::Create("Slice", layer.root);
  auto& pieces = slice.Add<Scenery>();
  pieces.atlas = Engine::Resources::Load<Engine::Atlas>("Res/Atlas/Pieces");
  pieces.fieldSize = static_cast<float>(layer.sliceLands * MapConfig::tileSize);
  pieces.SetSharedMaterial(ResourcesManager::LoadMaterial("Res/Materials/Piece.mat"));
  if (&layer == &symbols) pieces.sortingOrder = -100000;  // below the cities
  pieces.Place(standing);
  return &slice;
}

void MapGroundController::Refresh(Vector2Int city) {
  for (Patch& patch : painted) {
    // Reaches 4 lands past the edge of a patch: with 16 lands, patch 0 has its middle at 8, so a
    // city at 20 still has it painted anew, and one at 21 does not.
    Vector2Int away = glm::abs(patch.place * patchLands + patchLands / 2 - city);
    if (std::max(away.x, away.y) <= patchLands / 2 + 4) patch.place = Vector2Int(-1000);
  }
  shownHigh = shownLow - 1;  // so that it is drawn anew
  // The diagonal neighbours find each slice that the lands next to the city lie in: at 10, 10
  // these are four slices, at 5, 5 the same one four times, which is no longer found after the
  // first.
  for (int32_t x : {city.x - 1, city.x + 1})
    for (int32_t z : {city.y - 1, city.y + 1}) {
      auto slice = scenery.slices.find({Rounded(x, scenery.sliceLands), Rounded(z, scenery.sliceLands)});
      if (slice == scenery.slices.end()) continue;
      Engine::Destroy(slice->second);
      scenery.slices.erase(slice);
    }
}

void MapGroundController::SetGroundVisible(bool visible) {
  if (_terrainContainer) _terrainContainer->SetActive(visible);
}

void MapGroundController::SetSceneryVisible(bool visible) {
  isNear = visible;
  if (scenery.root) scenery.root->SetActive(visible);
  if (symbols.root) symbols.root->SetActive(!visible);
}

void MapGroundController::SwitchGroundState() {
  if (_terrainContainer) _terrainContainer->SetActive(!_terrainContainer->IsActive());
}

}  // namespace HotFix_Project
