/*
 * Builds a hero's figure out of his row and hands it back at the end. The constructor borrows the
 * body, dresses and arms it if the row has a face, puts it under the parent and starts the idle
 * motion. The setters and actions then work on instance, and do nothing if the body could not be
 * loaded. The row is kept by reference, so it has to outlive the figure.
 */
#include "features/heroes/HeroAvaterComponent.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "config/CityTables.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "features/heroes/HeroUtils.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaHeroModel;
using Game::Meta::MetaModel;

namespace {

constexpr int32_t modelLayer = 12;  // what the hero screens' camera sees

// A model without a row has no asset, and that piece is then left out.
std::string AssetOf(int32_t model) {
  const MetaModel* row = MetaModel::Get(model);
  return row ? row->str : "";
}

// "0,-1.25,6"; what is no number counts as 0.
Vector3 PositionIn(const std::string& text) {
  // Axes without a part stay 0 and parts after the third are dropped: "1,2" gives (1, 2, 0).
  Vector3 position{0};
  int axis = 0;
  for (const std::string& part : Split(text, ","))
    if (axis < 3) position[axis++] = static_cast<float>(ParseDouble(part).value_or(0));
  return position;
}

}  // namespace

void HeroAvaterComponent::Loan::Load(const std::string& asset) {
  if (asset.empty()) return;
  path = Format(PATH, {asset});
  object = ResourcesManager::LoadSceneObject(path, true);
}
void HeroAvaterComponent::Loan::Return() {
  // Unload needs the path of the loan as well, so Load keeps it; clearing object makes a second
  // Return do nothing.
  if (object) ResourcesManager::Unload(path, object, true);
  object = nullptr;
}

HeroAvaterComponent::HeroAvaterComponent(const MetaHeroModel& meta, Object& parent) : meta(meta) {
  body.Load(meta.asset);
  instance = body.object;
  if (!instance) {
    Debug::LogError("LoadHeroModel error res is null by path ={0},asset={1}", PATH, meta.asset);
    return;
  }
  if (meta.face) Dress();
  instance->SetParent(&parent, false);
  instance->ResetPose();
  // After Dress, so that the weapons below the body get the layer too.
  SetLayer(modelLayer);
  SetActive(true);
  PlayIdleAnimator();
}

HeroAvaterComponent::~HeroAvaterComponent() {
  combineSkinned.Dispose();
  // The weapons hang below the body, so they go back before it.
  for (Loan* loan : {&weaponRight, &weaponLeft, &body}) loan->Return();
}

// Clothes, face and hair come with bones of their own, and become one body on those of this one.
void HeroAvaterComponent::Dress() {
  std::vector<Object*> parts;
  std::vector<SkinnedMeshRenderer*> meshes;
  for (int32_t model : {meta.coat, meta.face, meta.pants, meta.hair}) {
    std::string asset = AssetOf(model);
    Object* part = asset.empty() ? nullptr : ResourcesManager::LoadSceneObject(Format(PATH, {asset}), true);
    if (!part) continue;
    parts.push_back(part);
    meshes.push_back(part->GetBelow<SkinnedMeshRenderer>(true));
  }
  combineSkinned.CombineObject(*instance, meshes);
  // The parts were needed only for the combining, so they are destroyed after it. The weapons stay
  // objects of their own and are loans.
  for (Object* part : parts) DestroyNow(part);
  Arm(weaponRight, meta.weapon1, "Dummy_Hand_R");
  Arm(weaponLeft, meta.weapon2, "Dummy_Hand_L");
}

void HeroAvaterComponent::Arm(Loan& weapon, int32_t model, const char* hand) {
  weapon.Load(AssetOf(model));
  if (!weapon.object) return;
  Object* place = instance->FindBelow(hand);
  // A body without such a hand carries the weapon at its root.
  weapon.object->SetParent(place ? place : &*instance, false);
  weapon.object->ResetPose();
}

SkinnedMeshRenderer* HeroAvaterComponent::Mesh() const {
  // A face marks a body made of parts, by the same test as in the constructor.
  return instance && meta.face ? instance->GetBelow<SkinnedMeshRenderer>(true) : nullptr;
}

// How he is seen

void HeroAvaterComponent::SetHeroModelHalf() {
  SetLayer(modelLayer);
  SetPos(PositionIn(meta.cameraInfo));
  SetRot(static_cast<float>(ParseDouble(meta.cameraInfoRotation).value_or(0)));
}

void HeroAvaterComponent::SetHeroModelAll() {
  SetLayer(modelLayer);
  SetPos({-0.11f, -0.9f, 8.76f});
  SetRot(180);
}

void HeroAvaterComponent::StandInHall() {
  // The turn is applied even if the position below is not made of three parts; he then stays where
  // he was and the row is reported.
  SetRot(static_cast<float>(ParseInt32(meta.cameraOfficialRotation).value_or(0)));
  if (Split(meta.cameraOfficialPosition, ",").size() == 3)
    return SetPos(PositionIn(meta.cameraOfficialPosition));
  Debug::LogError("{0},modelMeta.cameraOfficialPosition={1}", meta.id, meta.cameraOfficialPosition);
}

void HeroAvaterComponent::SetPos(Vector3 position) {
  if (instance) instance->SetLocalPosition(position);
}
void HeroAvaterComponent::SetRot(float degrees) {
  if (instance) instance->SetLocalAngles({0, degrees, 0});
}
void HeroAvaterComponent::SetActive(bool active) {
  if (instance) instance->SetActive(active);
}
void HeroAvaterComponent::SetLayer(int32_t layer) {
  if (instance) instance->SetLayerBelow(layer);
}
void HeroAvaterComponent::ActiveFalseWeapon() {
  for (const Loan* weapon : {&weaponRight, &weaponLeft})
    if (weapon->object) weapon->object->SetActive(false);
}

// What he does

void HeroAvaterComponent::PlayTouchAnimator() { PlayAction(HeroUtils::GetTouchAnimator(meta.weapontapy)); }
void HeroAvaterComponent::PlayIdleAnimator() { PlayAction(HeroUtils::GetIdleAnimator(meta.weapontapy)); }
void HeroAvaterComponent::PlayAction(std::string_view trigger) {
  auto* animator = instance ? instance->GetBelow<Animator>(true) : nullptr;
  if (animator) animator->SetTrigger(trigger);
}

}  // namespace HotFix_Project
