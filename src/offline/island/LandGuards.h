// Who holds the lands that the player could attack next: one of their defenders stands there, with their
// strength on a plate, whose colour says how a fight would end. They are only to be seen. When somebody attacks,
// the real defender takes their place, and looks the same; once he has won, his strength is there again.
#pragma once

#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Random.h"
#include "engine/base/Ref.h"

namespace Engine {
class Object;
}

namespace HotFix_Project::VQD {

class NpcLand;

class LandGuards {
 public:
  ~LandGuards() { End(); }
  void Begin();  // looks again every second
  void End();
  void Leave(int32_t landIndex);
  Engine::Object* FindOn(int32_t landIndex) const;

  // Each stands a little elsewhere, and the stronger ones of a kind are larger.
  static Engine::Vector3 PlaceOn(const NpcLand& land);
  static void Pose(const NpcLand& land, Engine::Object& model);

 private:
  void Look();
  void Stand(NpcLand& land);
  static void PlaceModel(const NpcLand& land, Engine::Object& model);
  void ShowHowFightsWouldEnd();
  // They stand still, which costs nothing, but for a few that hop or shake their heads in each second.
  void Rest();
  void Stir();
  static bool IsSeenOn(NpcLand& land);

  struct Guard {
    Engine::Ref<Engine::Object> model, strength;
    const char* plate = nullptr;  // the sprite that it has
    bool rests = false;
    std::string path;
  };
  static void LetMove(const Guard& guard, bool isMoving);

  Engine::OrderedMap<int32_t, Guard> guards;  // by the land's index
  Engine::Random chance;                      // its own: fights are drawn from the game's
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
