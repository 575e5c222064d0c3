// A hand that points at a part of the interface, from a side on which it covers no words, no figures and no other part
// that can be touched. Its object stands in the middle of that part; its first child is the hand, whose fingertip is
// above, and the child "Frame" lies around the part.
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

class PointingHand : public Engine::Component {
 public:
  Engine::Vector2 reach{60};  // from that middle to the part's edges
  bool hasFrame = false;

  // Goes there, and frames it with its caption, which may hang over its edge.
  void PointAt(const Engine::Object& part);

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override { wait = 0; }
  void Update() override;

 private:
  void StandAt(float angle);
  void Frame();

  float wait = 0;     // until it looks around again
  float angle = 999;  // at which it stands; none yet
};

}  // namespace HotFix_Project
