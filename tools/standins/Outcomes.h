// What takes its time in a world and has to happen, also after a new start. Each kind has a name, and what it must know
// is written down with it:
//
//   world.outcomes.kinds["sale"] = [&](const Engine::Json& id) { Sell(id.AsText()); };
//   world.outcomes.Await(20, "sale", id);
#pragma once

#include <functional>
#include <map>

#include "engine/base/Json.h"

namespace StandIns {

class World;

class Outcomes {
 public:
  using After =
      std::function<void(double seconds, std::function<void()> action)>;  // unless the world has ended

  Outcomes(World& world, After after) : world(world), after(std::move(after)) {}

  std::map<std::string, std::function<void(const Engine::Json& details)>> kinds;
  // For whoever asks. The number calls it off.
  int64_t Await(double seconds, const std::string& name, Engine::Json details = {});
  void CallOff(int64_t number) { coming.erase(number); }
  bool IsComing(const std::string& name) const;  // for whoever asks

  Engine::Json Now() const;
  void Read(const Engine::Json& then);
  void GoOn();  // with what was read

 private:
  struct Outcome {
    int64_t due = 0, player = 0;  // milliseconds since 1970; his id
    std::string name;
    Engine::Json details;
  };
  void Plan(int64_t number, double seconds);

  World& world;
  const After after;
  std::map<int64_t, Outcome> coming;
  int64_t lastNumber = 0;
};

}  // namespace StandIns
