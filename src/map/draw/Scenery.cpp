/*
 * Builds meshes of standing pictures from lines of text and draws them. OnCreate hands the text to
 * Place, which picks a look for each line and passes the list to the second Place; that one sorts
 * the pieces into squares and makes two meshes for each square, one of bodies and one of shadows.
 * Draw goes through these squares and leaves out those that are not in sight. The meshes are kept
 * until OnDestroy.
 */
#include "map/draw/Scenery.h"

#include <map>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "map/draw/MapPiece.h"
#include "map/grid/Country.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr float highest = 3;  // of what stands on the ground

}  // namespace

std::vector<Scenery::Look> Scenery::LooksOf(const Atlas& atlas, const std::string& name) {
  std::vector<Look> looks;
  for (int32_t number = 1;; number++) {
    const std::string picture = number == 1 ? name : name + ToText(number);
    Sprite* sprite = atlas.Find(picture);
    // The numbers must run without a gap: with "hill" and "hill3" but no "hill2" the list ends
    // after one look.
    if (!sprite || sprite->texture != atlas.texture) return looks;  // a field has one
    looks.push_back({sprite, atlas.Find(picture + "_shadow")});
  }
}

const Scenery::Look& Scenery::LookAt(const std::vector<Look>& looks, Vector3 place) {
  // The place counts in steps of a tenth: (1.23, 0, 4.56) asks for the chance of 12 and 45, and of
  // three looks a chance of 0.5 gives index 1. The list must not be empty.
  const Vector3 tenth = glm::floor(place * 10.0f);
  const float chance = Country::Chance(static_cast<int32_t>(tenth.x), static_cast<int32_t>(tenth.z), 77);
  return looks[static_cast<size_t>(chance * static_cast<float>(looks.size()))];
}

void Scenery::OnCreate() {
  if (atlas && pieces) Place(pieces->Text());
}

void Scenery::Place(std::string_view lines) {
  std::vector<Standing> standing;
  std::map<std::string, std::vector<Look>> known;
  std::map<std::string, const Look*> lastLook;
  for (const std::string& line : Split(lines, "\n", true)) {
    std::vector<std::string> words = Split(line, " ");
    if (words.size() != 4) continue;
    auto number = [&](size_t i) { return static_cast<float>(ParseDouble(words[i]).value_or(0)); };
    Vector3 place(number(1), 0, number(2));
    auto looks = known.find(words[0]);
    if (looks == known.end()) {
      // An empty list is remembered too, so a missing picture is logged once in a call and not for
      // each of its lines.
      looks = known.emplace(words[0], LooksOf(*atlas, words[0])).first;
      if (looks->second.empty()) LogError("The scenery has no picture of " + words[0]);
    }
    if (looks->second.empty()) continue;
    const Look* look = &LookAt(looks->second, place);
    // The neighbour at the left has another one.
    const Look*& last = lastLook[words[0]];
    // Goes on to the next look, and from the last to the first; a piece with a single look keeps
    // it.
    if (look == last) look = look == &looks->second.back() ? &looks->second.front() : look + 1;
    last = look;
    standing.push_back({look->sprite, look->shadow, place, number(3)});
  }
  Place(standing);
}

void Scenery::Place(const std::vector<Standing>& all) {
  std::map<std::pair<int32_t, int32_t>, std::vector<Standing>> squares;  // from the far side on
  for (const Standing& piece : all) {
    Vector3 square = glm::floor(piece.place / fieldSize);
    // With squares of 12 a piece at x 30, z 17 gets the key {-1, 2}: the minus makes the map run
    // from high z to low. The middle below is then (30, 0, 18).
    squares[{-static_cast<int32_t>(square.z), static_cast<int32_t>(square.x)}].push_back(piece);
  }
  count += all.size();
  for (auto& [square, standing] : squares) {
    std::stable_sort(standing.begin(), standing.end(),
                     [](const Standing& a, const Standing& b) { return a.place.z > b.place.z; });
    Mesh &bodies = Mesh::Create("Scenery"), &shadows = Mesh::Create("SceneryShadows");
    for (Mesh* mesh : {&bodies, &shadows}) {
      mesh->vertices.reserve(4 * standing.size());
      mesh->triangles.reserve(6 * standing.size());
    }
    Vector3 middle(static_cast<float>(square.second) + 0.5f, 0, 0.5f - static_cast<float>(square.first));
    middle *= fieldSize;
    for (const Standing& piece : standing) {
      if (piece.shadow) MapPiece::AddTo(shadows, *piece.shadow, piece.place - middle, piece.size);
      MapPiece::AddTo(bodies, *piece.sprite, piece.place - middle, piece.size);
    }
    // Shadows lie on the ground, where they seem to from the map's camera.
    for (Vertex& corner : shadows.vertices)
      corner.position -= MapPiece::ahead * (corner.position.y / MapPiece::ahead.y);
    // The corners are relative to the middle, so Draw has to add it again.
    fields.push_back({&bodies, &shadows, middle});
  }
}

void Scenery::OnDestroy() {
  for (Field& field : fields) {
    DestroyAsset(field.bodies);
    DestroyAsset(field.shadows);
  }
  Renderer::OnDestroy();
}

Bounds Scenery::WorldBounds() const {
  Vector3 low(INFINITY), high(-INFINITY);
  for (const Field& field : fields) {
    low = glm::min(low, field.middle - fieldSize / 2);
    high = glm::max(high, field.middle + fieldSize / 2);
  }
  // Without fields the infinities would be left, and their sum is not a number.
  if (fields.empty()) low = high = Vector3(0);
  return Bounds{(low + high) / 2.0f, (high - low) / 2.0f}.Moved(object.ToWorld());
}

void Scenery::Draw(std::vector<DrawItem>& items) {
  if (!atlas) return;
  const bool hasShadows = MapPiece::AreShadowsSeen();
  for (const Field& field : fields) {
    Vector3 middle = object.PointToWorld(field.middle);
    // Three quarters of the side reach past the corners of the square: with 12 that is 9, while a
    // corner is about 8.5 away. The height comes on top.
    if (!MapPiece::MaySee(middle, fieldSize * 0.75f + highest)) continue;
    for (const Mesh* mesh : {field.shadows.Get(), field.bodies.Get()}) {
      if (!mesh || mesh->vertices.empty() || (mesh == field.shadows && !hasShadows)) continue;
      DrawItem& item = items.emplace_back(Item(mesh));
      item.texture = atlas->texture;
      item.toWorld = glm::translate(object.ToWorld(), field.middle);
      item.order += MapPiece::OrderAt(middle.z - fieldSize / 2);
      if (mesh != field.shadows) continue;
      item.material = nullptr;  // they hide nothing
      item.queue -= 10;
    }
  }
}

void Scenery::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("atlas", atlas);
  fields("pieces", pieces);
}

}  // namespace HotFix_Project
