/*
 * Checks that Curve::Parse understands both names of easings and lists of keys, by asking the
 * curves for values at chosen times, and that it throws on malformed text.
 */
#include "engine/scene/Curve.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Curves, EasingsHaveTheirUsualShapes) {
  struct Case {
    const char* name;
    float quarter, half;
  };
  // Values follow the usual formulas: OutQuad at a quarter is 1 - 0.75 * 0.75 = 0.4375. The Back
  // and Elastic kinds may leave the range from 0 to 1, but the ends are met exactly.
  for (auto [name, quarter, half] : std::initializer_list<Case>{{"Linear", 0.25f, 0.5f},
                                                                {"InSine", 0.07612f, 0.29289f},
                                                                {"OutQuad", 0.4375f, 0.75f},
                                                                {"InOutCubic", 0.0625f, 0.5f},
                                                                {"OutQuart", 0.68359f, 0.9375f},
                                                                {"InQuint", 0.00098f, 0.03125f},
                                                                {"OutExpo", 0.82322f, 0.96875f},
                                                                {"InCirc", 0.03175f, 0.13397f},
                                                                {"OutBack", 0.81741f, 1.08770f},
                                                                {"InOutBack", -0.09968f, 0.5f},
                                                                {"InBack", -0.06414f, -0.08770f},
                                                                {"OutElastic", 0.91161f, 1.01563f},
                                                                {"InOutElastic", 0.01197f, 0.5f},
                                                                {"OutBounce", 0.47266f, 0.76563f}}) {
    Curve curve = Curve::Parse(name);
    EXPECT_NEAR(curve.At(0.25f), quarter, 1e-4) << name;
    EXPECT_NEAR(curve.At(0.5f), half, 1e-4) << name;
    EXPECT_EQ(curve.At(0), 0) << name;
    EXPECT_EQ(curve.At(1), 1) << name;
  }
}

TEST(Curves, RunThroughTheirKeys) {
  // A key is time, value, slope before and slope after. Halfway between the first two, the cubic
  // gives 1.25 / 2 + 0.4 * (6.31 - 0.54) / 8 = 0.9135. Outside the keys the nearest end's value
  // holds.
  Curve hop = Curve::Parse("0 0 2 6.31, 0.4 1.25 0.54 0.54, 1 1 0 0");
  EXPECT_EQ(hop.At(-1), 0);
  EXPECT_FLOAT_EQ(hop.At(0.4f), 1.25f);
  EXPECT_NEAR(hop.At(0.2f), 0.9135f, 1e-4);
  EXPECT_EQ(hop.At(2), 1);
  // Without slopes the keys are joined by straight lines, and times may go beyond 1.
  Curve roof = Curve::Parse("0 0, 1 4, 3 0");
  EXPECT_FLOAT_EQ(roof.At(0.25f), 1);
  EXPECT_FLOAT_EQ(roof.At(2), 2);
  for (const char* wrong : {"", "InQuads", "0 0, 1", "0 0 1", "1 0, 0 1", "0 a, 1 1", "0 0, 1 1 0 0"})
    EXPECT_THROW(Curve::Parse(wrong), std::runtime_error) << wrong;
}
