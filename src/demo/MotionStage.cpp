/*
 * Plays the flights, floating texts, talk bubbles and counting numbers of a page, each from a
 * table entry that finds the MotionStage in the world and calls one of its methods. Flights and
 * texts are described by settings and handed to AnimEffectManager, while changes of a number, bar
 * or icon in place go to SimpleAnimManager. The stage itself keeps what must last between touches:
 * the counter, two bubbles, the coin total and the panel opened inside it.
 */
#include "demo/MotionStage.h"

#include "Code/Framework/scene/GameInstance.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "ui/effects/AddResourceAnim.h"
#include "ui/effects/AnimEffectManager.h"
#include "ui/effects/SimpleAnimManager.h"
#include "ui/effects/TalkBubble.h"
#include "ui/effects/UITargetPosMonitor.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// The table's functions capture nothing, so the stage is looked up at each touch. One must be in
// the world, as the result is dereferenced unchecked.
MotionStage& Stage() { return *TheWorld().FindComponent<MotionStage>(); }
constexpr DialogEntry entries[] = {
    {"Coins", [] { Stage().Coins(); }},
    {"Diamonds", [] { Stage().Diamonds(); }},
    {"Items", [] { Stage().Items(); }},
    {"Spoils", [] { Stage().Spoils(); }},
    {"Floating texts", [] { Stage().Texts(); }},
    {"Text over an army", [] { Stage().TextOverArmy(); }},
    {"Talk", [] { Stage().Talk(); }},
    {"Answer", [] { Stage().Answer(); }},
    {"Numbers", [] { Stage().Numbers(); }},
    {"Inside a panel", [] { Stage().InsideAPanel(); }},
};

Object* Find(const char* path) { return Object::FindInScene(path); }

}  // namespace

DialogEntries MotionStage::Entries() { return entries; }

MotionStage::MotionStage() = default;
// Defined here because the unique_ptr members can only be destroyed where AddResourceAnim and
// TalkBubble are complete types.
MotionStage::~MotionStage() = default;

// The panel inside is left out, since it is made and destroyed at run time.
void MotionStage::Describe(Fields& fields) {
  fields("coinIcon", coinIcon);
  fields("coinNumber", coinNumber);
  fields("bagIcon", bagIcon);
  fields("countedNumber", countedNumber);
  fields("bar", bar);
}

// Runs from OnQuit as well, so it must bear a second call; clearing an empty pointer does nothing.
void MotionStage::OnDestroy() {
  talk = nullptr;
  answer = nullptr;
}

namespace {

// Below the root of the interface, as flights take it.
Vector3 PlaceOf(const Object& object) { return GameInstance::UIPoolTran().PointToLocal(object.Position()); }

}  // namespace

// One config supplies the flying objects and also goes to the monitor at the target, so both deal
// with the same ten coins.
void MotionStage::Coins() {
  auto config = std::make_shared<ResourceTemplateConfig>(10);
  config->Init(ResourceTemplateConfig::CURRENCY_DOLLAR, true, false);
  AnimEffectManager::Instance().PlayFlyToPosAnimEffect(
      {.objList = config->ObjList(),
       .targetPos = PlaceOf(*coinIcon),
       .time = 1,
       .monitor =
           std::make_shared<UITargetPosMonitor>(std::vector<TemplateConfigPtr>{config}, coinIcon,
                                                AnimEffectConst::ANIM_EFFECT_RESOURCE_ADD_EFFECT_PATH)},
      {.radius = 80,
       .height = 40,
       .randomHeight = 100,
       .spawnSpeed = 35,
       .rootTran = &GameInstance::UIPoolTran(),
       .useLocal = true,
       .delay = 0.2f});
  // The counter is tied to the label on first use and kept. The total moves on at once, without
  // waiting for the animation: the first touch counts from 1200 to 1400, and a second one, even
  // during the first, from 1400 to 1600.
  if (!counter) counter = std::make_unique<AddResourceAnim>(*coinNumber);
  counter->ShowAnim(coins, coins + 200);
  coins += 200;
}

// Unlike Coins, this starts 200 below the middle, names no effect for the arrival and leaves the
// number alone.
void MotionStage::Diamonds() {
  auto config = std::make_shared<ResourceTemplateConfig>(30);
  config->Init(ResourceTemplateConfig::CURRENCY_GIVE_GOLD, true, false);
  AnimEffectManager::Instance().PlayFlyToPosAnimEffect(
      {.objList = config->ObjList(),
       .startPos = {0, -200, 0},
       .targetPos = PlaceOf(*coinIcon),
       .time = 1,
       .monitor = std::make_shared<UITargetPosMonitor>(std::vector<TemplateConfigPtr>{config}, coinIcon)},
      {.radius = 160,
       .height = 80,
       .randomHeight = 200,
       .spawnSpeed = 35,
       .rootTran = &GameInstance::UIPoolTran(),
       .useLocal = true});
}

namespace {

// Common part of Items and Spoils. Each config is kept beside its object, so the monitor receives
// the configs in the order in which their objects fly.
BaseAnimEffectInfo ThreeItems(Object& target) {
  BaseAnimEffectInfo info{.targetPos = PlaceOf(target), .time = 1.5f};
  std::vector<TemplateConfigPtr> configs;
  for (const char* icon : {"sword", "chest", "potion"}) {
    auto config = std::make_shared<IconBottomTextTemplateConfig>();
    config->Init(icon, "x3", 128, 128);
    info.objList.push_back(config->Obj());
    configs.push_back(config);
  }
  info.monitor = std::make_shared<UITargetPosMonitor>(configs, &target);
  return info;
}

}  // namespace

void MotionStage::Items() {
  AnimEffectManager::Instance().PlayFlyToUIAnimEffect(
      ThreeItems(*bagIcon), {.cellWidth = 250, .height = 200, .spawnSpeed = 10, .angle = 0.3f});
}

void MotionStage::Spoils() {
  // They fly off from over the castle.
  BaseAnimEffectInfo info = ThreeItems(*bagIcon);
  // The flight is reckoned from the castle, so the castle's place on the interface is taken off
  // the target. With the bag at x 300 and the castle at x 100, the target becomes 200.
  info.targetPos -= UIUtil::GetUIRootPositionOfSceneObject(*Find("Castle/Top"));
  AnimEffectManager::Instance().Play(std::move(info),
                                     FlyToUIFollowTargetAnimEffect{.cellWidth = 250,
                                                                   .height = 160,
                                                                   .spawnSpeed = 10,
                                                                   .targetTran = Find("Castle/Top"),
                                                                   .rootTran = &GameInstance::UIPoolTran()});
}

void MotionStage::Texts() {
  struct Line {
    const char* text;
    Color color;
    bool isUp;
  };
  // The three texts stand side by side at x -300, 0 and 300.
  float x = -300;
  for (const Line& line :
       {Line{"+100", {0.65f, 0.87f, 0.38f}, true}, Line{"-35", {0.86f, 0.38f, 0.28f}, false},
        Line{"+1 level", {1, 0.88f, 0.54f}, true}}) {
    AnimEffectManager::Instance().PlayUpAndFadeOutAnimEffect(
        {.startPos = {x, 0, 0}, .time = 2},
        {.str = line.text, .color = line.color, .fontSize = 65, .boldFont = true, .isUp = line.isUp},
        {.jumpPower = 150, .fixedDelay = 0.1f});
    x += 300;
  }
}

// No start position is given; the place comes from the followed object instead.
void MotionStage::TextOverArmy() {
  AnimEffectManager::Instance().PlayUpAndFadeOutAnimEffect(
      {.time = 2}, {.str = "+100", .color = {0.65f, 0.87f, 0.38f}, .fontSize = 65, .boldFont = true},
      {.jumpPower = 150, .targetTran = Find("Army/Top"), .rootTran = &GameInstance::UIPoolTran()});
}

// Each speaker has a bubble of its own, made at the first words and reused, so new words replace
// the old ones and the two speakers don't disturb each other.
void MotionStage::Say(std::unique_ptr<TalkBubble>& bubble, const char* who, bool isRight, const char* head,
                      const std::string& text) {
  if (!bubble) bubble = std::make_unique<TalkBubble>(20000);
  using Arrow = TalkBubble::TalkBubbleArrowPosTypeEnum;
  bubble->ShowType = isRight ? Arrow::RIGHT : Arrow::LEFT;
  bubble->AliveTime = 4;
  bubble->UpdateAnchor(Find(who));
  bubble->UpdateShowInfo(head, text);
}

void MotionStage::Talk() {
  Say(talk, "Army/Top", true, "Soldier", "The gate is open, my lord. Shall we march before the sun is up?");
}
void MotionStage::Answer() { Say(answer, "Castle/Top", false, "Queen", "Wait for the horsemen."); }

void MotionStage::Numbers() {
  SimpleAnimManager& anims = SimpleAnimManager::Instance();
  // The running number takes the place of {0}, so the label ends at "125000 / 150000".
  anims.PlayLabelSimpleAnim(*countedNumber, 0, 125000, 0, "{0} / 150000");
  bar->SetValue(0);
  // The same share as the number beside it, about 0.83. The float literal matters: 125 / 150 in
  // whole numbers would be 0.
  anims.PlayProgressSimpleAnim(*bar, 125.0f / 150);
  anims.PlayScaleSimpleAnim(*bagIcon, {0.01f, 0.01f, 1}, {1, 1, 1}, 0.4f, 0.1f, nullptr, Ease::OutBack);
  // 0 and 360 degrees are the same orientation, so it takes the Beyond360 mode to make a full turn
  // of it.
  anims.PlayRotationSimpleAnim(*coinIcon, {0, 0, 0}, {0, 0, 360}, 0.8f, 0, Turn::Beyond360, Ease::InOutQuad);
}

// Opens the panel at one touch and closes it at the next. The field is emptied before the panel is
// destroyed, so the touch after that opens a new one.
void MotionStage::InsideAPanel() {
  if (inside) return Destroy(std::exchange(inside, nullptr));
  const auto* screen = Resources::Load<Template>("pages/dialogs/inside");
  if (!screen) return;
  inside = &screen->Instantiate(&object);
  // The new panel takes over the layer of this page, together with everything below it.
  inside->SetLayerBelow(object.layer);
}

}  // namespace HotFix_Project
