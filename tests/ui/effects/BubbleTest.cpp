/*
 * Takes one talk bubble through showing, placing and hiding, passes the time by hand and reads
 * back scale, position and visibility. The fixture adds a word to the story at each hide, and
 * since Told() empties the story, a later check hears of new hides alone. The tests reuse the same
 * bubble for several texts, so they also show that nothing of an earlier text is left over.
 */
#include "engine/input/Input.h"
#include "tests/ui/effects/EffectScreen.h"
#include "ui/effects/TalkBubble.h"

namespace HotFix_Project {

class BubbleTest : public EffectScreen {
 protected:
  BubbleTest() {
    bubble.OnHideAction.Add([&](TalkBubble&) { story += "hidden "; });
  }
  Object& Content() { return *bubble.Obj()->FindChild("Content"); }
  Object& Text() { return *Content().FindChild("Label"); }

  TalkBubble bubble{20000};
};

TEST_F(BubbleTest, TextPopsUpStaysAndShrinksAway) {
  EXPECT_FALSE(bubble.ActiveSelf());
  bubble.AliveTime = 2;
  bubble.Pos = layer.object.PointToWorld({100, 50, 0});
  bubble.UpdateShowInfo("Soldier", "To arms!");
  EXPECT_TRUE(bubble.ActiveSelf());
  Pass(0.1);
  EXPECT_EQ(Text().LocalScale(), Vector3(1));
  // Counted from the start, the text is beyond its size at 0.28 seconds and back at 0.48. At 2.18
  // the two seconds of AliveTime are over and it shrinks; by 2.48 it is hidden.
  Pass(0.18);
  EXPECT_GT(Text().LocalScale().x, 1.1f);
  Pass(0.2);
  EXPECT_EQ(Text().LocalScale(), Vector3(1));
  Pass(1.7);
  EXPECT_LT(Text().LocalScale().x, 1);
  Pass(0.3);
  EXPECT_FALSE(bubble.ActiveSelf());
  EXPECT_EQ(Told(), "hidden ");
}

TEST_F(BubbleTest, StandsOnTheSideOfItsTail) {
  using Arrow = TalkBubble::TalkBubbleArrowPosTypeEnum;
  bubble.Pos = layer.object.PointToWorld({100, 50, 0});
  for (const char* text : {"Halt!", "Who goes there, friend or foe?"}) {
    for (Arrow side : {Arrow::RIGHT, Arrow::LEFT}) {
      bubble.ShowType = side;
      bubble.UpdateShowInfo("", text);
      Pass(1);
      float width = static_cast<float>(Text().Get<Label>()->Width());
      // On the right the text ends at 11, on the left it begins at 9: a width of 100 gives -89 or
      // 9.
      EXPECT_EQ(Content().LocalPosition(), Vector3(side == Arrow::RIGHT ? 11 - width : 9, 30, 0));
      // Whatever it said before, its text fills the bubble.
      Vector3 corner = Content().PointToLocal(Text().Get<Label>()->WorldCorners()[0]);
      EXPECT_NEAR(corner.x, 0, 0.01f);
      EXPECT_LT(glm::distance(bubble.Obj()->Position(), bubble.Pos), 1e-4f);
    }
  }
  bubble.UpdateMaxWidth(150);
  bubble.UpdateShowInfo("", "Who goes there, friend or foe?");
  EXPECT_LE(Text().Get<Label>()->Width(), 150);
}

TEST_F(BubbleTest, StaysUntilItIsTouched) {
  bubble.UpdateShowInfo("Queen", "I can wait.");
  // No AliveTime is set here, so time alone must not hide the bubble.
  Pass(100);
  EXPECT_TRUE(bubble.ActiveSelf());
  Tap({60, 45});
  EXPECT_FALSE(bubble.ActiveSelf());
  EXPECT_EQ(Told(), "hidden ");

  Object& speaker = Object::Create("Speaker");
  bubble.UpdateAnchor(&speaker);
  bubble.UpdateShowInfo("", "I go");
  Pass(1);
  // Losing its anchor hides the bubble just as a touch does, and is told the same way.
  Destroy(&speaker);
  Pass(0.1);
  EXPECT_EQ(Told(), "hidden ");

  bubble.Dispose();
  // After Dispose a new text must neither show nor report a hide.
  bubble.UpdateShowInfo("Queen", "Too late");
  EXPECT_EQ(Told(), "");
}

}  // namespace HotFix_Project
