/*
 * Leads one speech bubble through its whole life on a clock moved by hand: hidden, shown with text
 * that swells past its full size and settles, then shrinking until it hides and reports so into
 * the story.
 */
#include "engine/input/Input.h"
#include "tests/effects/EffectScreen.h"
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
  Pass(0.18);
  EXPECT_GT(Text().LocalScale().x, 1.1f);
  Pass(0.2);
  EXPECT_EQ(Text().LocalScale(), Vector3(1));
  // That makes 2.18 seconds, just past AliveTime, so the text is shrinking; 0.3 later it is gone.
  Pass(1.7);
  EXPECT_LT(Text().LocalScale().x, 1);
  Pass(0.3);
  EXPECT_FALSE(bubble.ActiveSelf());
  EXPECT_EQ(Told(), "hidden ");
}

}  // namespace HotFix_Project
