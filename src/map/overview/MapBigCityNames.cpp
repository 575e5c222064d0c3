/*
 * Chooses which cities in view get a name and places a window under each. Cities are taken by
 * rank, and a name is dropped where it would touch one already chosen or cover a nearer castle.
 * Each window follows an anchor in the scene but is drawn in a panel of the interface. Windows
 * pass from one choice to the next, and those not needed wait to be used again.
 */
#include "map/overview/MapBigCityNames.h"

#include <algorithm>

#include "engine/kit/DrawPanel.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/draw/MapResController.h"
#include "map/overview/MapBigCity.h"
#include "map/overview/MapBigCityRender.h"
#include "map/overview/MapOverview.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr const char* path = "Res/Prefabs/UI/MapCore/Component/MapBigCityName.prefab";
constexpr int32_t ribbonEnd = 36;
// The whole interface is small where the window is upright.
constexpr float usualSize = 0.8f, uprightSize = 1.5f;
// What a name takes of the ground, seen from the highest.
constexpr Vector2 letters{39, 9};
// How far a hall reaches over, under and beside its middle, as seen on the ground.
constexpr float over = 2.45f, under = 1.2f, underWalls = 1.9f, aside = 1.2f;

// The own ones first, then the heads of alliances.
int32_t RankOf(const MapBigCity& city) { return city.IsSelf ? 0 : city.IsLeaderCity ? 1 : 2; }

}  // namespace

void MapBigCityNameWindow::UpdateShowInfo(const std::any& data) {
  // The data must hold exactly a const MapBigCity*, or the cast throws.
  const MapBigCity& city = *std::any_cast<const MapBigCity*>(data);
  name->SetText(city.Name);
  name->SetTone(city.IsSelf ? Tone::Usual : city.IsAllyFriend ? Tone::Friend : Tone::Text);
  ribbon->SetSpriteName(city.IsSelf ? "ribbon" : "ribbonTeal");
  // Measured after the text is set: a name 100 wide gets a ribbon of 172.
  ribbon->SetWidth(static_cast<int32_t>(name->PrintedSize().x) + 2 * ribbonEnd);
  const UIRoot* root = UIRoot::Of(*go);
  // Without a root the size is zero, which counts as not upright.
  const Vector2 window = root ? root->Size() : Vector2(0);
  plate->SetLocalScale(window.y > window.x ? uprightSize : usualSize);
}

MapBigCityNames::MapBigCityNames() {
  anchors = &Object::Create("CityNameAnchors", &MapResController::CityBigContainer());
  const Object* near = HUDRoot::Get().go;
  // Without the near map's interface there is no panel, and Show then does nothing.
  if (!near) return;
  // Where the near map has its bars, which rest meanwhile.
  auto& names = AddChild<DrawPanel>(*near->Parent(), "CityNames");
  if (const auto* bars = near->Get<DrawPanel>()) names.SetDepth(bars->Depth());
  panel = &names.object;
}

MapBigCityNames::~MapBigCityNames() {
  Destroy(panel);
  Destroy(anchors);
}

MapBigCityNames::Window MapBigCityNames::Make() const {
  auto window = std::make_unique<MapBigCityNameWindow>();
  window->InitShow(MapResController::GetMapGameObj(path));
  window->SetFollow(&Object::Create("CityName", anchors), panel);
  return window;
}

void MapBigCityNames::Show(const MapBigCityData::Cities& cities, Rect view) {
  if (!panel || !anchors) return;
  struct Named {
    int32_t index;
    const MapBigCity* city;
    Vector2 place;
  };
  // The castles are all that stand in the way, with or without a name; the chosen ones are those
  // that get a window.
  std::vector<Named> castles, chosen;
  const auto& vision = MapManager::Instance().cameraCtrl->CameraVision();
  // A name takes less ground the closer the view is: at half the widest distance it needs 19.5 by
  // 4.5.
  const Vector2 room = letters * (vision.visionDistanceXFov / vision.CameraLodLimitMax().distancXFov);
  const float foot = MapOverview::IsInSymbols() ? under : underWalls;
  // From the middle of a city down to the middle of its name. For size 1 and a name 9 high that is
  // 5.7 among symbols and 6.4 otherwise.
  auto below = [&](const MapBigCity& city) { return foot * MapBigCityRender::SizeOf(city) + room.y / 2; };
  for (const auto& [index, city] : cities)
    if (const Vector2 place(city->GetWorldPos()); !city->CityTemplatePath.empty() && view.Contains(place))
      castles.push_back({index, city.get(), place});
  // Names are given first come, first served, so the order decides who wins a crowded spot. Within
  // a rank the order of the map is kept.
  std::ranges::stable_sort(castles, {}, [](const Named& one) { return RankOf(*one.city); });
  for (const Named& one : castles) {
    if (one.city->Name.empty()) continue;
    auto touches = [&](const Named& other) {
      // Compares the places of the two cities: 38 apart across and 8 in depth is too close, 39
      // across is enough.
      const Vector2 way = glm::abs(other.place - one.place);
      return way.x < room.x && way.y < room.y;
    };
    // The next castle towards us would have the name on its roof.
    auto stands = [&](const Named& other) {
      // Only a castle nearer to the viewer counts, which also rules out the city itself, as its
      // distance is 0. For size 1, a name 9 high and walls, it is in the way up to 13.35 below.
      const Vector2 way = one.place - other.place;
      const float size = MapBigCityRender::SizeOf(*other.city);
      return std::abs(way.x) < room.x / 2 + aside * size && way.y > 0 &&
             way.y < below(*one.city) + room.y / 2 + over * size;
    };
    // An own city may cover a castle, but even its name must not touch another.
    if (std::ranges::none_of(chosen, touches) && (one.city->IsSelf || std::ranges::none_of(castles, stands)))
      chosen.push_back(one);
  }

  // Who had a name keeps it: nothing is written anew while the view moves.
  auto before = std::exchange(shown, {});
  // Taking an entry out leaves in the old map just the windows that lost their city.
  for (const Named& one : chosen)
    if (auto kept = before.extract(one.index)) shown.insert(std::move(kept));
  for (auto& [index, window] : before) {
    window->Anchor()->SetActive(false);
    waiting.Put(std::move(window));
  }
  for (const Named& one : chosen) {
    // For a newcomer this makes an empty entry, and a waiting window is tried before a new one is
    // made.
    Window window = std::move(shown[one.index]);
    if (!window) window = waiting.Take();
    if (!window) window = Make();
    window->SetData(one.city);
    window->Anchor()->SetPosition({one.place.x, 0, one.place.y - below(*one.city)});
    window->Anchor()->SetActive(true);
    shown[one.index] = std::move(window);
  }
}

}  // namespace HotFix_Project
