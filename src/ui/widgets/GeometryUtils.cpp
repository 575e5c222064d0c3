/*
 * Measures distances and angles between points, and cuts a line down to a rectangle. The cut keeps
 * the visible part as two shares of the way, tE to tL, starting at 0 and 1; ClipSurplus narrows
 * them edge by edge, and UpdateShowLineInfo turns them back into end points.
 */
#include "ui/widgets/GeometryUtils.h"

#include <algorithm>

namespace HotFix_Project {

using Engine::Vector3;

float Vector3Utils::XOZDistance(Vector3 p1, Vector3 p2) {
  return glm::distance(Vector3(p1.x, 0, p1.z), Vector3(p2.x, 0, p2.z));
}

bool Vector3Utils::IsInRaduisRange(Vector3 p1, Vector3 p2, float radius) {
  Vector3 way = p1 - p2;
  // Squares are compared, which saves the root; height counts here, and a distance of exactly the
  // radius is inside.
  return glm::dot(way, way) <= radius * radius;
}

float Vector3Utils::Angle(Vector3 a, Vector3 b) {
  // Rounding can push the product slightly past 1, where acos would give NaN.
  float share = std::clamp(glm::dot(Engine::Normalized(a), Engine::Normalized(b)), -1.0f, 1.0f);
  return glm::degrees(std::acos(share));
}

void RectLine::CheckRectPos() {
  if (minX > maxX) std::swap(minX, maxX);
  if (minY > maxY) std::swap(minY, maxY);
}

bool RectLine::ClipSurplus(float num, float denom, float& tE, float& tL) {
  if (IsZero(denom)) return num < 0;
  // A positive denom means the line enters over this edge, a negative one that it leaves. From x
  // -5 to 15 with sides 0 and 10, the left edge gives 5 / 20 = 0.25 for tE and the right one -15 /
  // -20 = 0.75 for tL.
  float t = num / denom;
  if (denom > 0) {
    if (t > tL) return false;
    tE = std::max(tE, t);
  } else {
    if (t < tE) return false;
    tL = std::min(tL, t);
  }
  return true;
}

bool RectLine::UpdateShowLineInfo(float& x0, float& y0, float& x1, float& y1) const {
  float dx = x1 - x0, dy = y1 - y0, tE = 0, tL = 1;
  if (IsZero(dx) && IsZero(dy) && IsRectContainPoint(x0, y0)) return true;
  if (!ClipSurplus(minX - x0, dx, tE, tL) || !ClipSurplus(x0 - maxX, -dx, tE, tL) ||
      !ClipSurplus(minY - y0, dy, tE, tL) || !ClipSurplus(y0 - maxY, -dy, tE, tL)) {
    return false;
  }
  float startX = x0, startY = y0;
  if (tL < 1) {
    x1 = startX + dx * tL;
    y1 = startY + dy * tL;
  }
  if (tE > 0) {
    x0 = startX + dx * tE;
    y0 = startY + dy * tE;
  }
  return true;
}

}  // namespace HotFix_Project
