/*
 * Holds the older animated widgets: coins that fly across the interface, and a background that
 * hides the map behind it. A call to Play adds a flight to the started CoinsAnimation, and Update
 * then releases its coins one by one and moves them until none are left. The background switches
 * the map and its gestures off when enabled and gives them back when disabled. The Describe
 * methods pair names with the members they stand for.
 */
#include "ui/legacy/AnimatedWidgets.h"

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Random.h"
#include "engine/draw/Camera.h"
#include "engine/input/Gestures.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Fields.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIUtils.h"

namespace Legacy {

using Engine::Camera, Engine::Vector3, HotFix_Project::UIUtil;

// Coins

namespace {

constinit Engine::Global<Engine::Ref<CoinsAnimation>> instance;

// The point that another camera sees at the same place of the screen.
Vector3 Through(const Camera& from, const Camera& to, Vector3 point) {
  return to.ViewportToWorld(from.WorldToViewport(point));
}

}  // namespace

CoinsAnimation* CoinsAnimation::Instance() { return *instance; }
// The last one started takes the place of the one before.
void CoinsAnimation::OnStart() { *instance = this; }

float CoinsAnimation::Play(int32_t type, Vector3 source, Vector3 target, int32_t count) {
  // A result of 0 means that no coins will fly, so a caller has nothing to wait for.
  return Instance() ? Instance()->BeginAnimation(type, source, target, count) : 0;
}

float CoinsAnimation::BeginAnimation(int32_t type, Vector3 source, Vector3 target, int32_t count) {
  const bool isKnown = type >= 0 && static_cast<size_t>(type) < mCoinTemplate.size();
  Engine::Object* coin = isKnown ? mCoinTemplate[static_cast<size_t>(type)].Get() : nullptr;
  if (!coin || mMoveSpeed <= 0 || !IsLive()) return 0;
  // The time of one coin at a curve value of 1, without the waits between coins. A distance of 500
  // at a speed of 250 gives 2 seconds, and the flight then covers 0.5 of its way per second. The
  // lower bound keeps that division valid when source and target are the same.
  const float seconds = std::max(glm::distance(source, target) / mMoveSpeed, 0.001f);
  // Even a count of 0 sends one coin, and 500 send 20.
  Flight flight{coin, source, target, {}, std::clamp(count, 1, 20), 1 / seconds};
  const Camera *scene = UIUtil::MainCamera(), *screen = UIUtil::UICamera();
  // Remembers the source as a point of the map, so that Step can find it on the interface again
  // after the map has moved. Without both cameras the source stays where it was given.
  if (scene && screen) flight.anchor = Through(*screen, *scene, source);
  flights.push_back(std::move(flight));
  return seconds;
}

void CoinsAnimation::Update() {
  for (Flight& flight : flights) Step(flight);
  // A flight may have no coins between two releases, so it ends only when none are to come either.
  std::erase_if(flights, [](const Flight& flight) { return flight.toCome == 0 && flight.coins.empty(); });
}

void CoinsAnimation::Step(Flight& flight) {
  const float delta = Engine::Time().delta;
  // At most one coin leaves per update, however long the frame was.
  if (flight.toCome > 0 && flight.wait <= 0) {
    Spawn(flight);
  } else {
    flight.wait -= delta;
  }
  const Camera *scene = UIUtil::MainCamera(), *screen = UIUtil::UICamera();
  if (flight.anchor && scene && screen) flight.source = Through(*scene, *screen, *flight.anchor);
  for (Coin& coin : flight.coins) {
    // Something else may have destroyed the coin; it is dropped from the list below.
    if (!coin.object) continue;
    // Worked out anew from both ends each time, so coins already under way shift along with a
    // moving source.
    coin.object->SetPosition(glm::mix(flight.source, flight.target, coin.way));
    coin.object->SetLocalRotation(coin.object->LocalRotation() * Engine::FromEuler(coin.spin * delta));
    // The floor of 0.1 gets a coin going even where the curve is 0: at a flight speed of 0.5 it
    // still gains 0.05 per second.
    coin.way += std::max(mMoveSpeedCurve.At(coin.way), 0.1f) * flight.speed * delta;
    if (coin.way >= 1) Engine::Destroy(std::exchange(coin.object, nullptr));
  }
  std::erase_if(flight.coins, [](const Coin& coin) { return !coin.object; });
}

void CoinsAnimation::Spawn(Flight& flight) {
  // Counted down before the template is checked, so a flight whose template is gone still comes to
  // its end.
  flight.toCome--;
  flight.wait = mRate;
  if (!flight.coin) return;
  auto angles = [] {
    Engine::Random& chance = Engine::Chance();
    return Vector3(chance.Between(0.0f, 360.0f), chance.Between(0.0f, 360.0f), chance.Between(0.0f, 360.0f));
  };
  Engine::Object& coin = Engine::Object::Clone(*flight.coin, &object);
  coin.SetActive(true);
  coin.SetPosition(flight.source);
  coin.SetLocalRotation(Engine::FromEuler(angles()));
  // A second set of random angles serves as the turn per second: with mRotateSpeed at 2, up to 720
  // on each axis.
  flight.coins.push_back({&coin, angles() * mRotateSpeed});
}

void CoinsAnimation::OnDisable() {
  // Coins still to come are dropped with the flights, so nothing resumes when the widget is
  // enabled again.
  for (const Flight& flight : std::exchange(flights, {}))
    for (const Coin& coin : flight.coins) Engine::Destroy(coin.object);
}

void CoinsAnimation::Describe(Engine::Fields& fields) {
  fields("mCoinTemplate", mCoinTemplate);
  fields("mRate", mRate);
  fields("mMoveSpeed", mMoveSpeed);
  fields("mMoveSpeedCurve", mMoveSpeedCurve);
  fields("mRotateSpeed", mRotateSpeed);
}

// The background

void CommonBgComponent::StartShowBackground() {
  ShowMap(!CoversScreen());
  ShowBackground();
}

void CommonBgComponent::OnEnable() {
  UICommonBgComponent::OnEnable();
  auto* manager = HotFix_Project::UIManager::GetInst();
  const Camera* scene = manager ? manager->MainCamera() : nullptr;
  // Set only if this background is the one that hides the map. If the camera is already off,
  // because another screen hid the map, this one leaves it alone and won't bring it back too
  // early.
  hidesMap = CoversScreen() && uiTex->MainTexture() && scene && scene->IsEnabled();
  if (!hidesMap) return;
  ShowMap(false);
  Engine::Gestures().SetEnabled(false);
}

void CommonBgComponent::OnDisable() {
  // Clears the mark as it reads it, so the map and the gestures are given back once for each time
  // they were taken.
  if (std::exchange(hidesMap, false)) {
    ShowMap(true);
    Engine::Gestures().SetEnabled(true);
  }
  UICommonBgComponent::OnDisable();
}

// Some names differ from their members, such as "uiTex" for texture and "syncZView" for
// targetTran, so renaming a member must leave the quoted name as it is.
void CommonBgComponent::Describe(Engine::Fields& fields) {
  fields("titleArea", titleArea);
  fields("title", title);
  fields("uiTex", texture);
  fields("clickArea", clickAreaObj);
  fields("particle", effect);
  fields("returnBtn", returnBtn);
  fields("syncZView", targetTran);
}

void UVAnimation::Describe(Engine::Fields& fields) {
  fields("x1speed", xSpeed);
  fields("y1speed", ySpeed);
  fields("tilingX", tilingX);
  fields("tilingY", tilingY);
}

}  // namespace Legacy
