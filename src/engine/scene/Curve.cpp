/*
 * Turns a share of time into a share of the way, by a named easing or by cubic pieces between
 * keys, and reads both from text. Eased and Curve::Parse share the tables families and ways, whose
 * order has to match the enumeration Ease. Parse returns either an easing or a list of keys with
 * their slopes filled in, and Curve::At picks between the two by whether there are keys. The field
 * kind at the end lets components take a Curve as a field.
 */
#include "engine/scene/Curve.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "engine/base/Text.h"

namespace Engine {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

// Each easing by its slow start; the others are this one turned round. In-out easings of Back and Elastic
// swing a little wider.
struct Family {
  const char* name;
  // Runs from 0 to 1 as t does; both is true when the function serves as one half of an in-out
  // easing.
  float (*in)(float t, bool both);
};

// Four parabolas that meet at their edges. At t = 1 / 2.75 the first gives 7.5625 / 7.5625 = 1,
// and the second 0.25 + 0.75 = 1. This one ends with the bounces, so the table turns it round to
// get the slow start.
float BounceBack(float t) {
  constexpr float strength = 7.5625f, width = 2.75f;
  if (t < 1 / width) return strength * t * t;
  if (t < 2 / width) return strength * (t - 1.5f / width) * (t - 1.5f / width) + 0.75f;
  if (t < 2.5f / width) return strength * (t - 2.25f / width) * (t - 2.25f / width) + 0.9375f;
  return strength * (t - 2.625f / width) * (t - 2.625f / width) + 0.984375f;
}

// One row for every three values of Ease after Linear, in the same order. A row moved here without
// its values there changes what saved names and enumerators mean.
constexpr Family families[] = {
    {"Sine", [](float t, bool) { return 1 - std::cos(t * pi / 2); }},
    {"Quad", [](float t, bool) { return t * t; }},
    {"Cubic", [](float t, bool) { return t * t * t; }},
    {"Quart", [](float t, bool) { return t * t * t * t; }},
    {"Quint", [](float t, bool) { return t * t * t * t * t; }},
    {"Expo", [](float t, bool) { return std::exp2(10 * (t - 1)); }},
    {"Circ", [](float t, bool) { return 1 - std::sqrt(1 - t * t); }},
    {"Back",
     [](float t, bool both) {
       float overshoot = 1.70158f * (both ? 1.525f : 1);
       return t * t * ((overshoot + 1) * t - overshoot);
     }},
    {"Elastic",
     [](float t, bool both) {
       float period = both ? 0.45f : 0.3f;
       return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
     }},
    {"Bounce", [](float t, bool) { return 1 - BounceBack(1 - t); }},
};

constexpr const char* ways[] = {"In", "Out", "InOut"};

}  // namespace

float Eased(Ease ease, float t) {
  // The ends are answered here because not every formula meets them: Expo would give 2^-10 at 0,
  // not 0.
  if (ease == Ease::Linear || t <= 0 || t >= 1) return Clamp01(t);
  // Linear is taken off, then three values share a family. OutQuad is 5, so index 4 is row 1 and
  // way 1; at t = 0.25 it gives 1 - 0.75 * 0.75 = 0.4375.
  int32_t index = static_cast<int32_t>(ease) - 1;
  const Family& family = families[index / 3];
  switch (index % 3) {
    case 0:
      return family.in(t, false);
    case 1:
      return 1 - family.in(1 - t, false);
    default:
      // Each half runs the slow start at double speed and half height, the second one mirrored.
      // InOutQuad gives 0.125 at 0.25 and 0.875 at 0.75.
      return t < 0.5f ? family.in(2 * t, true) / 2 : 1 - family.in(2 - 2 * t, true) / 2;
  }
}

float Curve::At(float time) const {
  if (keys.empty()) return Eased(ease, time);
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // The two checks above leave a time strictly between the first and last key, so there is a key
  // after it and one before it.
  auto after = std::upper_bound(keys.begin(), keys.end(), time,
                                [](float time, const CurveKey& key) { return time < key.time; });
  const CurveKey &to = *after, &from = *(after - 1);
  float length = to.time - from.time;
  float t = (time - from.time) / length;
  float squared = t * t, cubed = squared * t;
  // A cubic through both values with the given slopes at its ends. Slopes are per unit of time
  // while t runs from 0 to 1, hence the factor length.
  return (2 * cubed - 3 * squared + 1) * from.value + (cubed - 2 * squared + t) * length * from.slopeOut +
         (3 * squared - 2 * cubed) * to.value + (cubed - squared) * length * to.slopeIn;
}

Curve Curve::Parse(std::string_view text) {
  text = Trim(text);
  if (text == "Linear") return Ease::Linear;
  for (size_t family = 0; family < std::size(families); family++)
    for (size_t way = 0; way < std::size(ways); way++)
      if (text == std::string(ways[way]) + families[family].name)
        return static_cast<Ease>(1 + 3 * family + way);

  Curve curve;
  size_t numbersPerKey = 0;
  for (const std::string& part : Split(text, ",")) {
    std::vector<float> numbers;
    // What is no number becomes NaN, which isKey refuses below together with a wrong count.
    for (const std::string& number : Split(part, " ", true))
      numbers.push_back(static_cast<float>(ParseDouble(number).value_or(NAN)));
    // The first key settles whether all have two numbers or four; the forms cannot be mixed.
    if (curve.keys.empty()) numbersPerKey = numbers.size();
    bool isKey =
        numbers.size() == numbersPerKey && (numbersPerKey == 2 || numbersPerKey == 4) &&
        std::none_of(numbers.begin(), numbers.end(), [](float number) { return std::isnan(number); });
    // Times must rise strictly, as At divides by the distance between neighbours and searches by
    // order.
    if (!isKey || (!curve.keys.empty() && numbers[0] <= curve.keys.back().time))
      throw std::runtime_error(
          "\"" + std::string(text) +
          "\" is no easing such as OutQuad, nor keys \"time value, ...\" or \"time value "
          "slope-in slope-out, ...\" in the order of their times");
    // A key of two numbers gets slopes of zero here, which the loop at the end replaces.
    numbers.resize(4);
    curve.keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
  }
  if (numbersPerKey == 4) return curve;
  for (size_t i = 1; i < curve.keys.size(); i++) {
    CurveKey &from = curve.keys[i - 1], &to = curve.keys[i];
    // With both slopes equal to the rise over the time, the cubic in At becomes a straight line.
    // Keys 0 0 and 2 1 give slopes of 0.5.
    from.slopeOut = to.slopeIn = (to.value - from.value) / (to.time - from.time);
  }
  return curve;
}

template <>
const FieldKind& FieldKindOf<Curve>() {
  // A curve refers to no objects or assets, so copying ignores the mapping and there is nothing to
  // visit.
  static constexpr FieldKind kind{[](const Field& field, std::string_view text, const FieldSource&) {
                                    *static_cast<Curve*>(field.value) = Curve::Parse(text);
                                  },
                                  [](const Field& to, const Field& from, const FieldMapping&) {
                                    *static_cast<Curve*>(to.value) = *static_cast<const Curve*>(from.value);
                                  },
                                  [](const Field&, void (*)(Asset*, void*), void*) {}};
  return kind;
}

}  // namespace Engine
