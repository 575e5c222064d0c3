// Small things that move: coins that fly, and older names of what the newer widgets do.
#pragma once

#include "engine/scene/Curve.h"
#include "ui/panel/UICommonBgComponent.h"
#include "ui/widgets/Animators.h"

namespace Legacy {

// Lets copies of a coin fly from one place of the interface to another, one after the other.
class CoinsAnimation : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::Object>> mCoinTemplate;  // by the coin's type
  float mRate = 0.25f;                                     // seconds between two coins
  float mMoveSpeed = 2;                                    // units of the world in a second
  Engine::Curve mMoveSpeedCurve{{{0, 1}, {1, 1}}};         // its share, along the way
  float mRotateSpeed = 3;

  static CoinsAnimation* Instance();  // the one that started last, if it is still there
  // Seconds until the first coin arrives; 0 when nothing flies.
  static float Play(int32_t type, Engine::Vector3 source, Engine::Vector3 target, int32_t count);
  float BeginAnimation(int32_t type, Engine::Vector3 source, Engine::Vector3 target, int32_t count);

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void Update() override;
  void OnDisable() override;

 private:
  struct Coin {
    Engine::Ref<Engine::Object> object;
    Engine::Vector3 spin;  // degrees a second
    float way = 0;         // 0 to 1
  };
  struct Flight {
    Engine::Ref<Engine::Object> coin;
    Engine::Vector3 source, target;
    std::optional<Engine::Vector3> anchor;  // the place in the scene below the source, which it stays above
    int32_t toCome;
    float speed, wait = 0;
    std::vector<Coin> coins{};
  };
  void Step(Flight& flight);
  void Spawn(Flight& flight);
  std::vector<Flight> flights;
};

// A picture over the whole screen. While it shows, the map is neither drawn nor touched.
class CommonBgComponent : public HotFix_Project::UICommonBgComponent {
 public:
  Engine::Ref<Engine::TextureWidget>& uiTex = texture;
  Engine::Ref<Engine::Object>& syncZView = targetTran;  // it stays just behind that

  void StartShowBackground();
  void EndShowBackground() { HideBackground(); }

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool hidesMap = false;
};

class UVAnimation : public HotFix_Project::UVAnimComponent {
 public:
  void Describe(Engine::Fields& fields) override;
};

}  // namespace Legacy
