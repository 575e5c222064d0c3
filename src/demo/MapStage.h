// The player's island with lands, soldiers, clouds and effects as in the middle of a game. What it shows is
// told by name: "first", "far", "night", "battle", "landing" or "effects".
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/Random.h"
#include "engine/scene/Object.h"
#include "map/draw/MapArmyBattleEffect.h"

namespace HotFix_Project {

class MapStage : public Engine::Component {
 public:
  void OnStart() override;
  void Update() override;
  void OnMessage(std::string_view function, std::string_view text) override;

 private:
  // A soldier who goes to and fro between two places.
  struct Marcher {
    Engine::Ref<Engine::Object> body;
    Engine::Vector3 from{0}, to{0};
    float time = 0, duration = 1;
    bool isBack = false;
  };
  void ShowLands(int32_t count);
  void ShowClouds(bool all);
  void ShowSoldiers(int32_t standing, int32_t marching, int32_t fights);
  Engine::Object* PlaceSoldier(const char* kind, Engine::Vector3 place, std::string_view act,
                               Engine::Vector3 towards);
  Engine::Vector3 RoomNear(Engine::Vector3 place, float room);
  void ShowEffects();
  void AddEffect(const std::string& name, Engine::Vector3 place, float seconds);
  void Look(Engine::Vector3 at, float distance, float fieldOfView);

  std::string view = "first";
  std::vector<Engine::Vector2Int> lands;  // the player's, from the city on
  std::vector<Marcher> marchers;
  std::vector<Engine::Vector3> taken;  // by who stands or fights
  struct Shown {
    std::unique_ptr<MapArmyBattleEffect> effect;
    Engine::Vector3 place{0};
  };
  std::vector<Shown> effects;
  double nextEffects = 0;
  Engine::Random chance;
};

}  // namespace HotFix_Project
