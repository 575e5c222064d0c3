/*
 * Works out the way on which a soldier's figure is drawn, and the spot where it ends up fighting.
 * The constructor keeps the straight line if that misses the city's square wall, else the shortest
 * free way over one or two posts just outside it. At then turns a share of the whole length into a
 * place and the straight piece around it. BesideEnemy picks an end that is open, free and near,
 * and works without a Footpath.
 */
#include "offline/actors/Footpath.h"

#include <algorithm>
#include <cmath>

namespace HotFix_Project::VQD {

using Engine::Vector3;

namespace {

constexpr float room = 0.4f;  // beside a wall

// Whether a straight way touches the square of that half side around 0 0 0.
bool Crosses(Vector3 from, Vector3 to, float halfSide) {
  // The way is cut down to the share of it inside the square, along x and then z. From -5 0 0 to 5
  // 0 0 with a half side of 2.9, x leaves 0.21 to 0.79 and z changes nothing, so it crosses.
  float first = 0, last = 1;
  for (int axis : {0, 2}) {
    const float start = from[axis], way = to[axis] - from[axis];
    if (std::abs(way) < 1e-5f) {
      if (std::abs(start) >= halfSide) return false;
      continue;
    }
    const float one = (-halfSide - start) / way, other = (halfSide - start) / way;
    first = std::max(first, std::min(one, other));
    last = std::min(last, std::max(one, other));
  }
  // Strictly less, so a way that merely grazes a corner is free.
  return first < last;
}

float LengthOf(const std::vector<Vector3>& corners) {
  float length = 0;
  for (size_t i = 1; i < corners.size(); i++) length += glm::distance(corners[i - 1], corners[i]);
  return length;
}

}  // namespace

Footpath::Footpath(Vector3 from, Vector3 to, Vector3 city) : corners{from, to} {
  if (!Crosses(from - city, to - city, wall)) return;
  constexpr Vector3 posts[] = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};  // around the wall
  float shortest = INFINITY;
  for (int32_t first = 0; first < 4; first++) {
    // 0 takes one post alone; 1 and 3 add its neighbour on either side, so both directions are
    // tried. 2 is left out, since between opposite posts the way would lead through the city.
    for (int32_t further : {0, 1, 3}) {
      std::vector<Vector3> around{from, city + posts[first] * (wall + room)};
      if (further) around.push_back(city + posts[(first + further) % 4] * (wall + room));
      around.push_back(to);
      bool isFree = true;
      for (size_t i = 1; i < around.size(); i++)
        isFree = isFree && !Crosses(around[i - 1] - city, around[i] - city, wall);
      const float length = LengthOf(around);
      // If no way is free, as when an end lies inside the wall, the straight one stays.
      if (!isFree || length >= shortest) continue;
      shortest = length;
      corners = std::move(around);
    }
  }
}

Footpath::Step Footpath::At(float share) const {
  if (corners.size() < 2) return {End(), End(), End()};
  float left = LengthOf(corners) * std::clamp(share, 0.0f, 1.0f);
  for (size_t i = 1; i < corners.size(); i++) {
    const float length = glm::distance(corners[i - 1], corners[i]);
    // The last piece takes whatever is left, so rounding cannot carry the walk past the end.
    if (left <= length || i + 1 == corners.size())
      return {
          length > 0 ? Engine::Mix(corners[i - 1], corners[i], std::min(left / length, 1.0f)) : corners[i],
          corners[i - 1], corners[i]};
    left -= length;
  }
  return {};
}

Vector3 Footpath::BesideEnemy(Vector3 enemy, Vector3 from, Vector3 city, const std::vector<Vector3>& taken) {
  constexpr float elbowRoom = 0.8f;
  struct Choice {
    Vector3 place;
    float reluctance;  // in steps that he would rather take: from behind or before somebody one sees nothing
  };
  constexpr Choice choices[] = {{{-1.25f, 0, -0.05f}, 0},   {{1.25f, 0, -0.05f}, 0},
                                {{-0.95f, 0, -0.9f}, 0.3f}, {{0.95f, 0, -0.9f}, 0.3f},
                                {{-0.95f, 0, 0.85f}, 1},    {{0.95f, 0, 0.85f}, 1},
                                {{0, 0, -1.45f}, 3},        {{0, 0, 1.3f}, 3}};
  const Choice* best = nullptr;
  float lowest = INFINITY;
  for (const Choice& choice : choices) {
    const Vector3 place = enemy + choice.place;
    const Vector3 fromCity = glm::abs(place - city);
    // The larger of both distances measures a square: 3 from the middle is too close, 3.3 is the
    // limit.
    if (std::max(fromCity.x, fromCity.z) < wall + room) continue;
    const bool isFree = std::none_of(taken.begin(), taken.end(),
                                     [&](Vector3 other) { return glm::distance(other, place) < elbowRoom; });
    // A place 4 away without reluctance costs 4 and beats one 2 away with a reluctance of 3, which
    // costs 5.
    const float cost = glm::distance(from, place) + choice.reluctance;
    if (!isFree || cost >= lowest) continue;
    lowest = cost;
    best = &choice;
  }
  // With no place left he stays where he came from.
  return best ? enemy + best->place : from;
}

}  // namespace HotFix_Project::VQD
