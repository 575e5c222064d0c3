/*
 * Plays clips parsed from a short XML text on a small tree of objects and checks what the tracks,
 * events and triggers do to them over time. The fixture builds a soldier with a Lamp and a child
 * "Body", hands the animator its clips and then switches the object off and on, which starts the
 * first clip. The tests move time in steps and read the fields that the tracks have written.
 * Further tests cover the simpler Animation component and the messages for faulty clips.
 */
#include "engine/animation/Animator.h"

#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "tests/engine/scene/Timing.h"

using namespace Engine;

namespace {

// A component that records what animation does to it: the fields it was given, how often it was
// told of changes, and the messages that events sent.
class Lamp : public Component {
 public:
  Color color;
  std::string picture;
  int changes = 0;
  std::string heard;
  std::function<void()> onEvent;

  // Tracks find their fields by these names, so "Lamp.color" in a clip needs "color" here.
  void Describe(Fields& fields) override {
    fields("color", color);
    fields("picture", picture);
  }
  void OnFieldsAnimated() override { changes++; }
  void OnMessage(std::string_view function, std::string_view text) override {
    heard += std::string(function) + ":" + std::string(text) + " ";
    if (onEvent) onEvent();
  }
};

// "stand" gives no length: two pictures of 0.2 seconds make it 0.4 long. "cheer" lasts 0.8, longer
// than the keys of its tracks, before it goes on to "stand".
constexpr std::string_view text = R"(
<animations>
  <clip name="stand" loops="true">
    <track field="Lamp.picture" every="0.2">stand1; stand2</track>
    <event time="0.3" call="Step" text="left"/>
  </clip>
  <clip name="cheer" length="0.8" next="stand">
    <track field="Lamp.color">0: #000000; 0.4: #FFFFFF00</track>
    <track object="Body" field="position" ease="InQuad">0: 0 0 0; 0.4: 0 8 0</track>
    <track object="Body" field="active">0: true; 0.6: false</track>
  </clip>
  <clip name="fall"/>
  <trigger name="won" plays="cheer"/>
</animations>)";

class Animators : public Timing {
 protected:
  Animators() {
    RegisterComponent<Lamp>("Lamp");
    lamp = &object.Add<Lamp>();
    body = &Object::Create("Body", &object);
    animator = &object.Add<Animator>();
    animator->animations = &AnimationSet::Parse(text);
    // As after being filled by a template.
    object.SetActive(false);
    object.SetActive(true);
  }

  Object& object = Object::Create("Soldier");
  // A Ref turns false once its target is destroyed, which SurviveWhatTheirEventsDo relies on.
  Ref<Lamp> lamp;
  Ref<Object> body;
  Ref<Animator> animator;
};

}  // namespace

TEST_F(Animators, PlayTheirFirstClipAndRaiseItsEvents) {
  Step();
  EXPECT_EQ(lamp->picture, "stand1");
  Pass(0.1);
  EXPECT_EQ(lamp->picture, "stand2");
  EXPECT_EQ(lamp->changes, 2);
  EXPECT_EQ(lamp->heard, "");
  Pass(0.1);
  EXPECT_EQ(lamp->heard, "Step:left ");
  // A long frame misses no event, and a late one comes into all who play the clip.
  animator->animations->Find("stand")->events.push_back({0, "Loop", ""});
  // The clip is at 0.3 of its 0.4 seconds. The first step reaches 0.6 and passes the new event at
  // 0.4, the start of the second round; the next reaches 0.9 and passes "Step" at 0.7 and "Loop"
  // at 0.8. In rounds that is 0.9 / 0.4 = 2.25.
  Step(0.3);
  Step(0.3);
  EXPECT_EQ(lamp->heard, "Step:left Loop: Step:left Loop: ");
  EXPECT_NEAR(animator->NormalizedTime(), 2.25f, 1e-3);
}

TEST_F(Animators, MoveSmoothlyWhatIsANumberAndGoOnToTheNextClip) {
  animator->SetTrigger("won");
  EXPECT_EQ(animator->Current()->name, "cheer");
  // Halfway to the keys at 0.4, colour and alpha are at 0.5, while InQuad squares the share: 0.5 *
  // 0.5 * 8 = 2.
  Pass(0.2);
  EXPECT_FLOAT_EQ(lamp->color.r, 0.5f);
  EXPECT_FLOAT_EQ(lamp->color.a, 0.5f);
  EXPECT_FLOAT_EQ(body->LocalPosition().y, 2);
  Pass(0.4);
  EXPECT_FALSE(body->IsActive());
  // At 0.9 seconds "cheer" is over since 0.8, so "stand" shows its first picture.
  Pass(0.3);
  EXPECT_EQ(animator->Current()->name, "stand");
  EXPECT_EQ(lamp->picture, "stand1");
}

TEST_F(Animators, KnowTheirStates) {
  int32_t cheer = AnimationHash("cheer");
  EXPECT_TRUE(animator->HasClip(cheer));
  EXPECT_FALSE(animator->HasClip("run"));
  EXPECT_FALSE(animator->Play("run"));
  animator->SetTrigger("run");
  EXPECT_EQ(animator->Current()->name, "stand");
  animator->Play(cheer, 0.5f);
  Step();
  EXPECT_FLOAT_EQ(lamp->color.r, 1);
  // Playing what plays already changes nothing.
  animator->Play("cheer");
  // Starting again would have put the time back to zero.
  EXPECT_GT(animator->NormalizedTime(), 0.5f);
}

TEST_F(Animators, WaitWhileTheyAreDisabledAndBeginAgainWithTheirObject) {
  animator->Play("cheer");
  Pass(0.2);
  animator->SetEnabled(false);
  Pass(0.5);
  // The half second spent disabled does not count: the colour stays at 0.2 of 0.4, and 0.1 more
  // makes it 0.75.
  EXPECT_FLOAT_EQ(lamp->color.r, 0.5f);
  animator->SetEnabled(true);
  Pass(0.1);
  EXPECT_FLOAT_EQ(lamp->color.r, 0.75f);
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_EQ(animator->Current()->name, "stand");
}

TEST_F(Animators, SurviveWhatTheirEventsDo) {
  // The event comes at 0.3, in the middle of the animator's own update, and destroys the object
  // that the animator belongs to.
  lamp->onEvent = [this] { DestroyNow(&object); };
  Pass(0.5);
  EXPECT_FALSE(animator);
}

TEST_F(Animators, SimpleOnesPlayOneClip) {
  Object& button = Object::Create("Button");
  Object::Create("Body", &button);
  button.Add<Lamp>();
  Animation& animation = button.Add<Animation>();
  // The clips are shared with the soldier's animator, yet they move the button's own "Body",
  // because tracks look for their objects below the component that plays them.
  animation.animations = animator->animations;
  animation.defaultClip = "cheer";
  animation.playsAutomatically = false;
  Step();
  EXPECT_FALSE(animation.IsPlaying());
  EXPECT_TRUE(animation.Play());
  Pass(0.4);
  EXPECT_EQ(button.Child(0)->LocalPosition().y, 8);
  animation.Stop();
  EXPECT_FALSE(animation.IsPlaying());
}

TEST_F(Animators, ClipsTellWhatIsWrongWithThem) {
  struct Case {
    const char *text, *mistake;
  };
  // Lines are counted from 1. A key needs both a time and a value, times must not go backwards,
  // and an unknown element is named.
  for (auto [text, mistake] : std::initializer_list<Case>{
           {"<animations>\n<clip name='a'>", "line 2"},
           {"<animations>\n\n<clip/></animations>", "line 3: A clip needs a name"},
           {"<animations><clip name='a'><track field='scale'>1 1</track></clip></animations>", "time: value"},
           {"<animations><clip name='a'><track field='scale'>1: 1; 0: 2</track></clip></animations>",
            "order"},
           {"<animations><clip name='a'><sound/></clip></animations>", "<sound>"}}) {
    try {
      AnimationSet::Parse(text);
      ADD_FAILURE() << text;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find(mistake), std::string::npos) << error.what();
    }
  }
}
