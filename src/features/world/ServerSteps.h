// What a player of a game server's world can do next: grow his city hall, and have the wounded treated.
#pragma once

#include "map/flow/MapLeader.h"

namespace HotFix_Project {

class ServerSteps : public NextSteps {
 public:
  std::optional<CastleGoal> TellCastle() const override;
  void ShowWay() override;
  Wounded TellWounded() const override;
  void HealAll() override;
};

}  // namespace HotFix_Project
