// What a player of the early game can do next: grow his city hall, and heal who was beaten.
#pragma once

#include "map/flow/MapLeader.h"

namespace HotFix_Project::VQD {

class IslandSteps : public NextSteps {
 public:
  std::optional<CastleGoal> TellCastle() const override;
  void ShowWay() override;
  Wounded TellWounded() const override;
  void HealAll() override;

 private:
  void RaiseCastle() const;
};

}  // namespace HotFix_Project::VQD
