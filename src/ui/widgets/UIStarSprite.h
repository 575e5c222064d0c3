// A picture cut out as a star, one point for each value: the chart of an officer's skills.
#pragma once

#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/kit/SpriteWidget.h"

namespace HotFix_Project {

class UIStarSprite : public Engine::SpriteWidget {
 public:
  // Fewer than three points, or fewer values than points, show nothing.
  int32_t PointsCount() const { return pointsCount; }
  void SetPointsCount(int32_t count) { Change(pointsCount, count); }
  // How far each point reaches, from 0 in the middle to 1 at the edge. They run clockwise from the top.
  const std::vector<float>& NormalizedValue() const { return normalizedValue; }
  void SetNormalizedValue(std::vector<float> shares) { Change(normalizedValue, shares); }

  void OnFill(std::vector<Engine::Vertex>& vertices) override;
  void Describe(Engine::Fields& fields) override;

 private:
  int32_t pointsCount = 0;
  std::vector<float> normalizedValue;
};

}  // namespace HotFix_Project
