// Throws its object from point to point, each time in a high arc, tumbling as it goes: coins that burst out
// of a chest, stones.
//
//   auto& flight = coin.Add<ParabolaSimulation>();
//   flight.target = {ground};
//   flight.TargetOnArriveHandler = [] { ... };
//   flight.StartMove();
#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace HotFix_Project {

class ParabolaSimulation : public Engine::Component {
 public:
  float gravity = 9.81f;    // the lower, the longer a flight takes
  float detonateDelay = 0;  // seconds of rest after each landing
  std::vector<Engine::Vector3> target;
  bool enableRotSimulation = true, yRotUnchanged = true, zRotUnchanged = true;
  Engine::Callback<> TargetOnArriveHandler;  // after the last rest

  void StartMove();  // to the first point
  void Throw(Engine::Vector3 desiredPosition);
  void ResetData();  // ends the flight where it is
  Engine::Vector3 SamplePosition(float t) const { return a * t * t + b * t + c; }  // from 0 to 1
  std::vector<Engine::Vector3> GetTrajectory(int32_t segmentsCount) const;

  float FlightDuration() const { return flightDuration; }
  bool HasLanded() const { return thrown && flightTime >= flightDuration; }

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  Engine::Vector3 a{0}, b{0}, c{0}, deltaAngles{0};
  float flightDuration = 0, flightTime = 0;
  bool thrown = false;
  size_t idx = 0;
};

}  // namespace HotFix_Project
