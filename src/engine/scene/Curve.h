// How a value goes from one end to the other: one of the usual easings, or a curve through keys.
//
//   Curve ease = Ease::OutBack;      Curve hop({{0, 0, 2, 6.31}, {0.4, 1.25, 0.54, 0.54}, {1, 1, 0, 0}});
//
// Templates and clips write it as text: "OutBack", or keys "time value" with straight lines between them,
// or keys "time value slope-in slope-out": "0 0 2 6.31, 0.4 1.25 0.54 0.54, 1 1 0 0".
#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Fields.h"

namespace Engine {

// In starts slowly, Out ends slowly; Back and Elastic go past the ends.
enum class Ease : int32_t {
  // clang-format off
  Linear,
  InSine, OutSine, InOutSine,
  InQuad, OutQuad, InOutQuad,
  InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart,
  InQuint, OutQuint, InOutQuint,
  InExpo, OutExpo, InOutExpo,
  InCirc, OutCirc, InOutCirc,
  InBack, OutBack, InOutBack,
  InElastic, OutElastic, InOutElastic,
  InBounce, OutBounce, InOutBounce
  // clang-format on
};

// The share of the way, for the share of the time.
float Eased(Ease ease, float share);

struct CurveKey {
  float time = 0, value = 0;
  float slopeIn = 0, slopeOut = 0;
};

class Curve {
 public:
  Curve(Ease ease = Ease::Linear) : ease(ease) {}
  explicit Curve(std::vector<CurveKey> keys) : keys(std::move(keys)) {}
  // Throws std::runtime_error when the text is none.
  static Curve Parse(std::string_view text);

  // Before the first key and after the last one their values hold.
  float At(float time) const;

  Ease ease = Ease::Linear;    // from 0 to 1 in the time 0 to 1, while there are no keys
  std::vector<CurveKey> keys;  // in the order of their times
};

template <>
const FieldKind& FieldKindOf<Curve>();

}  // namespace Engine
