/*
 * Checks where a pointing hand and its frame settle around a part of the screen. One test moves a
 * price and a button into the ways the hand could take and reads the start of its tween. The other
 * hangs captions on a button and measures the frame around it. Both build their widgets on the
 * test screen and let time pass before they measure.
 */
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Tweener.h"
#include "tests/Screen.h"
#include "ui/widgets/PointingHand.h"

namespace HotFix_Project {

using namespace Engine;

TEST_F(TestScreen, AHandThatPointsCoversNeitherWordsNorTheScreensEdge) {
  auto& pointing = Add<PointingHand>("Pointing");
  auto& hand = Add<Widget>("Hand", Vector2(0), pointing.object);
  // The test never writes `from` itself; it only reads it after the pass.
  auto& tapping = hand.object.Add<PositionTweener>();
  auto& price = Add<Label>("Price");
  price.SetSize(300, 40);
  price.SetAlignment(Alignment::Left);
  price.SetText("80");
  struct Case {
    const char* name;
    Vector2 place, price;
    bool isRight, isAbove;
    // Far off in a corner, out of the hand's way unless a case moves it.
    Vector2 neighbour{900, 500};
  };
  auto& neighbour = Add<Widget>("Neighbour");
  neighbour.SetSize(120, 120);
  neighbour.object.Add<BoxCollider>().size = Vector3(120, 120, 1);
  // In the second case the label's box spans x from -240 to 60, but its left-aligned digits stand
  // near -240, so the room to the right counts as free. In the third the box begins at 50, and the
  // digits with it.
  for (const Case& test : {Case{"nothing lies there", {0, 0}, {900, 500}, true, false},
                           Case{"empty room of a price", {0, 0}, {-90, -70}, true, false},
                           Case{"a price on the right", {0, 0}, {200, -70}, false, false},
                           Case{"a button on the right", {0, 0}, {900, 500}, false, false, {150, 0}},
                           Case{"the lower edge", {0, -500}, {900, 500}, true, true},
                           Case{"the right lower corner", {900, -500}, {0, 500}, false, true}}) {
    SCOPED_TRACE(test.name);
    pointing.object.SetLocalPosition({test.place, 0});
    price.object.SetLocalPosition({test.price, 0});
    neighbour.object.SetLocalPosition({test.neighbour, 0});
    Pass(0.4);
    EXPECT_EQ(tapping.from.x > 0, test.isRight) << tapping.from.x;
    EXPECT_EQ(tapping.from.y > 0, test.isAbove) << tapping.from.y;
    const Vector3 finger = hand.object.LocalRotation() * Vector3(0, 1, 0);
    // Both vectors have length 1, so 0.9 allows about 26 degrees between the finger and the way to
    // the part.
    EXPECT_GT(glm::dot(glm::normalize(-tapping.from), finger), 0.9f) << "it points at the part";
  }
}

TEST_F(TestScreen, AFrameCutsNoCaption) {
  auto& pointing = Add<PointingHand>("Pointing");
  auto& frame = Add<Widget>("Frame", Vector2(0), pointing.object);
  auto& button = Add<Widget>("Button", Vector2(100, 50));
  button.SetSize(100, 100);
  auto write = [&](const char* words, Vector2 place) {
    auto& label = Add<Label>(words, place, button.object);
    label.SetSize(160, 40);
    label.SetAlignment(Alignment::Center);
    label.SetText(words);
  };
  // It spans y from -75 to -35 and crosses the button's lower edge at -50, so the frame has to
  // reach below -75.
  write("Attack", {0, -55});
  // It spans x from -380 to -220, clear of the button. A frame around both would be over 400 wide,
  // which the last check rules out.
  write("Power", {-300, 0});  // its card says more
  Frame();
  pointing.PointAt(button.object);
  Pass(0.4);
  const float middle = frame.object.Position().y - button.object.Position().y;
  const auto half = static_cast<float>(frame.Height()) / 2;
  EXPECT_LT(middle - half, -55 - 20) << "below the letters";
  EXPECT_GT(middle + half, 50);
  EXPECT_LT(frame.Width(), 200);
}

}  // namespace HotFix_Project
