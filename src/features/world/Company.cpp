/*
 * Keeps a small group of map figures in formation. Show fetches them from the map's pool, Act
 * turns and animates them, and Fall and Clear give them back. Arrange does the placing for both
 * Show and Act, from the stored state and direction.
 */
#include "features/world/Company.h"

#include "engine/scene/Object.h"
#include "map/draw/ActorUtils.h"
#include "map/draw/MapResController.h"

namespace HotFix_Project {

using Engine::Vector3;

std::string Company::PieceOf(const std::string& soldier) {
  return "Res/Prefabs/WorldMap/Soldiers/" + soldier + ".prefab";
}

void Company::Show(const std::vector<std::string>& templates, Engine::Object& place) {
  // The same templates in the same order keep their figures.
  if (std::ranges::equal(figures, templates, {}, &Member::path)) return;
  Clear();
  for (const std::string& path : templates) {
    Engine::Object* figure = MapResController::GetMapGameObj(path);
    if (!figure) continue;
    figure->SetParent(&place, false);
    figure->SetActive(true);
    figures.push_back({path, figure});
  }
  Arrange();
}

void Company::Act(State newState, Vector3 newWay) {
  newWay.y = 0;
  // Without a direction the last one stays, so Arrange has no zero vector to normalize.
  if (newWay == Vector3(0)) newWay = way;
  // A changed count means the figure was hidden since and must be told its state again, though
  // nothing else changed.
  if (state == newState && way == newWay && timesHidden == TimesHidden()) return;
  state = newState;
  way = newWay;
  Arrange();
}

uint32_t Company::TimesHidden() const {
  return !figures.empty() && figures[0].figure ? figures[0].figure->TimesDeactivated() : 0;
}

// Who leads is ahead, and the others follow side by side.
void Company::Arrange() {
  timesHidden = TimesHidden();
  // Facing (1, 0, 0), the leader stands at (0.3, 0, 0), the second at (-0.32, 0, -0.42) and the
  // third at (-0.32, 0, 0.42).
  constexpr float ahead = 0.3f, behind = -0.32f, aside = 0.42f, size = 0.85f, smaller = 0.72f;
  const Vector3 forward = Engine::Normalized(way), right(forward.z, 0, -forward.x);
  for (size_t i = 0; i < figures.size(); i++) {
    Engine::Object* figure = figures[i].figure;
    if (!figure) continue;
    const bool leads = i == 0;
    figure->SetLocalPosition(leads ? forward * ahead
                                   : forward * behind + right * (i % 2 == 1 ? aside : -aside));
    figure->SetLocalScale(Vector3(leads ? size : smaller));
    const Vector3 from = figure->Position();
    VQD::ActorUtils::SetDirState(figure->GetBelow<ActorAnimController>(true), nullptr, from, from + forward,
                                 state, Vector3(0));
  }
}

// Must not be called on an empty company. The place is read before the figure returns to the pool.
Vector3 Company::Fall() {
  const Member last = figures.back();
  figures.pop_back();
  if (!last.figure) return Vector3(0);
  const Vector3 place = last.figure->Position();
  MapResController::RecycleMapGameObj(last.figure, last.path);
  return place;
}

void Company::Clear() {
  while (!figures.empty()) Fall();
}

}  // namespace HotFix_Project
