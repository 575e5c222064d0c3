// A hero in person: his body, dressed and armed, under a parent. The figure lives as long as this.
//
//   auto figure = GameData::Instance().HeroData->GetHeroModelByID(heroId, GameInstance::RenderCameraTran());
//   if (figure) figure->SetHeroModelHalf();
#pragma once

#include <string>
#include <string_view>

#include "Code/Framework/scene/CombineSkinnedComponent.h"
#include "config/HeroTables.h"
#include "engine/base/Math.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

class HeroAvaterComponent {
 public:
  static constexpr const char* PATH = "Res/Prefabs/Character/Hero/{0}.prefab";

  // He stands at the parent and waits.
  HeroAvaterComponent(const Game::Meta::MetaHeroModel& meta, Engine::Object& parent);
  ~HeroAvaterComponent();
  HeroAvaterComponent(const HeroAvaterComponent&) = delete;

  Engine::Object* Instance() const { return instance; }  // none: the content has no such body
  Engine::SkinnedMeshRenderer* Mesh() const;             // none of a body that is not made of parts

  // As the camera of the hero screens is to see him: from the chest up, or from head to foot.
  void SetHeroModelHalf();
  void SetHeroModelAll();
  void StandInHall();                     // where his row wants him, from his place there
  void SetPos(Engine::Vector3 position);  // below the parent
  void SetRot(float degrees);             // about the upright
  void SetActive(bool active);
  void SetLayer(int32_t layer);
  void ActiveFalseWeapon();

  void PlayTouchAnimator();
  void PlayIdleAnimator();
  void PlayActionIdle() { PlayAction("actionIdle"); }
  void PlayAction(std::string_view trigger);

 private:
  // What came from the pool, and goes back there.
  struct Loan {
    std::string path;
    Engine::Ref<Engine::Object> object;
    void Load(const std::string& asset);
    void Return();
  };
  void Dress();
  void Arm(Loan& weapon, int32_t model, const char* hand);

  const Game::Meta::MetaHeroModel& meta;
  Loan body, weaponRight, weaponLeft;
  Engine::Ref<Engine::Object> instance;
  ::Frame::CombineSkinnedComponent combineSkinned;
};

}  // namespace HotFix_Project
