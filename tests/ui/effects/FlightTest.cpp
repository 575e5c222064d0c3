/*
 * Plays the flying, popping and floating effects and checks when they report, where their pieces
 * are and what is left afterwards. A test fills a BaseAnimEffectInfo with objects, adds its
 * listeners and moves it into AnimEffectManager, which gives back a handle; then frames pass and
 * the listeners write into the story. Objects in flight hang on carriers below UIPoolTran, so the
 * number of its children shows whether a play has cleaned up.
 */
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"
#include "tests/ui/effects/EffectScreen.h"
#include "ui/effects/AnimEffectManager.h"
#include "ui/effects/ObjectPoolManager.h"
#include "ui/effects/UITargetPosMonitor.h"

namespace HotFix_Project {

class FlightTest : public EffectScreen {
 protected:
  // So many pooled sprites, ready to fly.
  BaseAnimEffectInfo Pieces(int32_t count, float time) {
    // Gives a target and a time that suit most flights; tests with a moving target set a
    // targetPosFunc in the effect as well.
    BaseAnimEffectInfo info{.targetPos = {400, 300, 0}, .time = time};
    for (Object* piece : ObjectPoolManager::Instance().SpawnObjList(&sprite.object, count))
      info.objList.emplace_back(piece);
    return info;
  }
  // Has to come before the info is moved into a play, or be given the play's own AnimInfo()
  // afterwards; listeners added to a moved info would hear nothing.
  void Listen(BaseAnimEffectInfo& info) {
    info.OnStartAnimAction.Add([this](Object*) { story += "start "; });
    info.OnStageAnimDoneAction.Add([this](Object*) { story += "home "; });
    info.OnAllAnimDoneAction.Add([this](const BaseAnimEffectInfo::ObjectList&) { story += "all "; });
  }
  // What still hangs in the interface.
  int32_t Flying() const { return GameInstance::UIPoolTran().ChildCount(); }

  SpriteWidget& sprite = AddHere<SpriteWidget>("Piece");
  AnimEffectManager& effects = AnimEffectManager::Instance();
};

TEST_F(FlightTest, ManyPiecesArriveOneAfterTheOtherAndGiveBackAllTheyTook) {
  size_t objects = 0;
  for (int play = 0; play < 3; play++) {
    BaseAnimEffectInfo info = Pieces(40, 1);
    Listen(info);
    effects.Play(std::move(info), FlyToPosAnimEffect{.radius = 80,
                                                     .spawnSpeed = 50,
                                                     .rootTran = &GameInstance::UIPoolTran(),
                                                     .useLocal = true,
                                                     .delay = 0.1f});
    // The moments checked are 0.3, 1.02 and 1.06 seconds. By the sum below the first piece is home
    // at 0.54 + 0.5 = 1.04, between the last two.
    Pass(0.3);
    EXPECT_EQ(Flying(), 40) << "a carrier was taken away in flight";
    // The first burst is over after 0.6 seconds, nine tenths of which the flight waits; it takes half a
    // second.
    Pass(0.72);
    EXPECT_EQ(Told(), "");
    Pass(0.04);
    // More than one piece may have come home by now, so just the first word is compared.
    EXPECT_EQ(Told().substr(0, 5), "home ");
    Pass(1);
    EXPECT_TRUE(Told().ends_with("home all "));
    EXPECT_EQ(Flying(), 0);
    size_t now = TheWorld().FindComponents<SpriteWidget>(true).size();
    // The first play may still have to make its pieces. From the second on the number must stand
    // still, or the pool makes new ones instead of handing out the old.
    if (play > 0) {
      EXPECT_EQ(now, objects) << "pieces are not used again";
    }
    objects = now;
  }
}

TEST_F(FlightTest, PlayEndsOnceHoweverItEnds) {
  struct Case {
    const char* what;
    std::function<void(BaseAnimEffectHandle& play)> end;
  };
  for (const Case& c : {Case{"stopped", [](auto& play) { play.StopAnim(); }},
                        Case{"all stopped", [](auto&) { BaseAnimEffectHandle::StopAllAnim(); }},
                        Case{"its objects are gone",
                             [](auto& play) {
                               // The play is not told that its pieces go; it has to notice by
                               // itself and still report its end.
                               for (const Ref<Object>& piece : play.AnimInfo().objList) Destroy(piece);
                             }},
                        Case{"the scene is switched", [](auto&) {
                               // With the timers cancelled and the carriers' parent gone, nothing
                               // that would normally finish the play is left.
                               CancelAllTimers();
                               Destroy(&GameInstance::UIPoolTran());
                             }}}) {
    SCOPED_TRACE(c.what);
    BaseAnimEffectInfo info = Pieces(3, 5);
    Listen(info);
    auto play = effects.Play(std::move(info), FlyToPosAnimEffect{.rootTran = &GameInstance::UIPoolTran()});
    Pass(0.5);
    EXPECT_TRUE(play->Active());
    c.end(*play);
    Pass(0.1);
    EXPECT_FALSE(play->Active());
    // Stopping a play that is over must not report a second time.
    play->StopAnim();
    // Longer than the five seconds of the flight, so anything left running would still show up in
    // the story.
    Pass(6);
    // Pieces that were cut short count as home too: three times "home", then "all" once, whichever
    // way the play ended.
    EXPECT_EQ(Told(), "home home home all ");
    EXPECT_EQ(Flying(), 0);
  }
}

TEST_F(FlightTest, MonitorHearsFirstAndGivesBackWhatWasLoaded) {
  auto config = std::make_shared<ResourceTemplateConfig>(3);
  config->Init(ResourceTemplateConfig::CURRENCY_DOLLAR, true, false);
  BaseAnimEffectInfo info{
      .objList = config->ObjList(), .time = 0.5f, .monitor = std::make_shared<BaseAnimEffectMonitor>(config)};
  ASSERT_EQ(info.objList.size(), 3u);
  info.OnAllAnimDoneAction.Add([&](const BaseAnimEffectInfo::ObjectList& list) {
    EXPECT_EQ(list.size(), 3u);
    // The config has already let go of its object when this listener runs, so the monitor was told
    // first. The list handed over still has its three entries.
    EXPECT_EQ(config->Obj(), nullptr);
    story += "all ";
  });
  effects.Play(std::move(info), ShowEffectAnimEffect{&GameInstance::UIPoolTran()});
  Pass(1);
  EXPECT_EQ(Told(), "all ");
}

TEST_F(FlightTest, PieceFollowsAMovingTarget) {
  Vector3 target(100, 0, 0);
  BaseAnimEffectInfo info = Pieces(1, 1);
  // Taken before the info is moved away, as its list can't be relied on afterwards.
  Ref<Object> piece = info.objList[0];
  Vector3 last(0);
  info.OnStageAnimDoneAction.Add([&](Object*) { story += "home "; });
  effects.Play(std::move(info), FlyToPosAnimEffect{.targetPosFunc = [&] { return target; },
                                                   .rootTran = &GameInstance::UIPoolTran(),
                                                   .useLocal = true});
  // Ends at the arrival; the 60 frames are a limit for a piece that doesn't arrive.
  for (int frame = 0; frame < 60 && story.empty(); frame++) {
    // Read before the frame, because on arrival the piece leaves its carrier and the parent would
    // no longer tell where it flew.
    last = piece->Parent()->LocalPosition();
    target.y += 5;
    Frame();
  }
  EXPECT_EQ(Told(), "home ");
  // The target climbs 5 in a frame, 150 in 30 frames. A piece bound for the old place would miss
  // by about that much, while 30 leaves room for the last frame's step.
  EXPECT_LT(glm::distance(last, target), 30) << "it flew to where the target was";
}

TEST_F(FlightTest, RowStandsOverTheStart) {
  struct Case {
    int32_t count;
    float angle;
    std::vector<Vector2> places;
  };
  // Places are 250 apart around the start: four of them begin at -1.5 * 250 = -375. The angle
  // turns just the offset of 200 and leaves the row level: at 0.3 it becomes -200 * sin 0.3 =
  // -59.1 across and 200 * cos 0.3 = 191.1 up, so the first of three stands at -250 - 59.1 =
  // -309.1.
  for (const Case& c : {Case{3, 0.3f, {{-309.1f, 191.1f}, {-59.1f, 191.1f}, {190.9f, 191.1f}}},
                        Case{4, 0, {{-375, 200}, {-125, 200}, {125, 200}, {375, 200}}}}) {
    for (int32_t i = 0; i < c.count; i++) {
      Vector3 place = FlyToUIAnimEffect::UpdateTargetPos(i, c.count, Vector3(0), 250, 200, c.angle);
      EXPECT_NEAR(place.x, c.places[i].x, 0.1f);
      EXPECT_NEAR(place.y, c.places[i].y, 0.1f);
    }
  }
}

TEST_F(FlightTest, TextFloatsOnWhenWhatItFollowsIsGone) {
  Object& sceneCamera = Object::Create("Camera");
  sceneCamera.tag = "MainCamera";
  sceneCamera.SetPosition({0, 0, -10});
  sceneCamera.Add<Camera>().cullingMask = 1;
  Object& army = Object::Create("Army");

  auto play = effects.PlayUpAndFadeOutAnimEffect(
      {.time = 1}, {.str = "+100"},
      {.jumpPower = 150, .fixedDelay = 0.2f, .targetTran = &army, .rootTran = &GameInstance::UIPoolTran()});
  // The text is made by the play, so the listeners are added to the play's own info. That is early
  // enough, as the start waits for the fixedDelay of 0.2 seconds.
  Listen(play->AnimInfo());
  Ref<Object> text = play->AnimInfo().objList[0];
  Pass(0.1);
  EXPECT_EQ(text->Get<Label>()->Alpha(), 0);
  EXPECT_EQ(Told(), "");
  // 0.26 seconds in, the delay is over: the text has become visible and the start is told.
  Pass(0.16);
  EXPECT_GT(text->Get<Label>()->Alpha(), 0.8f);
  EXPECT_EQ(Told(), "start ");
  Vector3 before = text->Parent()->Position();
  Destroy(&army);
  Pass(0.5);
  // Without the army the text keeps its last place and plays on; it neither jumps nor ends early.
  EXPECT_EQ(text->Parent()->Position(), before);
  EXPECT_TRUE(text->IsActiveInScene());
  // 1.26 seconds in all, just past the delay of 0.2 and the time of 1.
  Pass(0.5);
  EXPECT_EQ(Told(), "home all ");
  EXPECT_EQ(Flying(), 0);
}

TEST_F(FlightTest, PopStaysItsTimeAndLeavesTheObjectToItsOwner) {
  Object& tip = AddHere<SpriteWidget>("Tip").object;
  auto play = effects.PlayPunchAndShrinkAnimEffect({.objList = {&tip}, .time = 1.7f},
                                                   {.startScale = 0.2f, .punchScale = 0.5f, .stayTime = 1});
  // Takes times counted from the start and passes the difference to the last one, so the calls
  // have to go forward in time.
  auto scaleAt = [&, now = 0.0](double time) mutable {
    Pass(time - std::exchange(now, time));
    return tip.LocalScale().x;
  };
  EXPECT_EQ(scaleAt(0.08), 1);
  // The punch adds to the full size, so its peak is near 1 + 0.5.
  EXPECT_GT(scaleAt(0.28), 1.4f);
  EXPECT_EQ(scaleAt(0.5), 1);
  EXPECT_EQ(scaleAt(1.08), 1);
  EXPECT_LT(scaleAt(1.3), 0.7f);
  EXPECT_TRUE(play->Active());
  // The shrinking ends at startScale, and with it the play, before the 1.7 seconds given as its
  // time.
  EXPECT_FLOAT_EQ(scaleAt(1.5), 0.2f);
  EXPECT_FALSE(play->Active());
  // The tip was not taken from the pool, so it is left alive, without a carrier, directly below
  // the pool's object.
  EXPECT_EQ(tip.Parent(), &GameInstance::UIPoolTran());
}

TEST_F(FlightTest, PlayThatFailsHoldsUpNoOther) {
  Ref<Object> ship = &AddHere<SpriteWidget>("Ship").object;
  // The function holds a Ref to the ship, which is destroyed halfway through the two seconds; from
  // then on it can't give a target.
  effects.Play(Pieces(1, 2), FlyToPosAnimEffect{.targetPosFunc = [ship] { return ship->LocalPosition(); },
                                                .rootTran = &GameInstance::UIPoolTran(),
                                                .useLocal = true});
  Pass(1);
  Destroy(ship);
  BaseAnimEffectInfo other = Pieces(1, 0.2f);
  Listen(other);
  // Played after the failing one, so it would stand still if that failure ended the round for all
  // plays.
  effects.Play(std::move(other), FlyToUIAnimEffect{});
  LogCapture log;
  Pass(0.3);
  EXPECT_EQ(Told(), "home all ");
  EXPECT_TRUE(log.Contains("An effect"));
  Pass(1);
  // 2.3 seconds after its start the failed play has given back its carrier as well.
  EXPECT_EQ(Flying(), 0);
}

TEST_F(FlightTest, TargetDipsAtEachArrivalAndFlashesAtTheLast) {
  Object& icon = AddHere<SpriteWidget>("Icon").object;
  BaseAnimEffectInfo info = Pieces(3, 0.2f);
  info.monitor = std::make_shared<UITargetPosMonitor>(std::vector<TemplateConfigPtr>{}, &icon,
                                                      AnimEffectConst::ANIM_EFFECT_RESOURCE_ADD_EFFECT_PATH);
  // The flash is loaded when the monitor is made, before any piece flies.
  ASSERT_EQ(icon.ChildCount(), 1);
  int32_t dips = 0;
  // A low spawnSpeed keeps the arrivals apart, so that the icon is back at full size before the
  // next dip.
  effects.PlayFlyToUIAnimEffect(std::move(info), {.spawnSpeed = 4});
  for (int frame = 0; frame < 60; frame++) {
    float before = icon.LocalScale().x;
    Frame();
    // Counts the frames in which the scale leaves 1; a dip that began within another would be
    // missed.
    if (before == 1 && icon.LocalScale().x < 1) dips++;
  }
  EXPECT_EQ(dips, 3);
  EXPECT_EQ(icon.LocalScale().x, 1);
  EXPECT_EQ(icon.ChildCount(), 1) << "nobody holds the monitor, and yet the flash plays to its end";
  Pass(1.5);
  EXPECT_EQ(icon.ChildCount(), 0);
}

}  // namespace HotFix_Project
