// What the steward says to the player: what would help when he gets no further, while a finger shows where; what the next
// castle costs as soon as there is land enough for it, and that there is more to see than the picture shows;
// before a fight that those who live nearest would lose, how his best soldiers come to march, and what would help after
// one that is lost; what there is to tell of a new castle, of the land below a cloud and of what lay in a chest; and when
// there has been nothing new for a while, what goes on at the castle.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"
#include "map/flow/PlayerGuide.h"
#include "offline/guide/DragHand.h"

namespace Engine {
class Object;
}

namespace HotFix_Project::VQD {

class NpcLand;
class PlayerSoldier;

class Advice : public IMapController, public PlayerGuide {
 public:
  void Begin();  // from now on it watches how he gets on
  void Dispose() override;
  void LowerFinger();  // he has touched the map
  // Two soldiers of different kinds have changed places there: he may have expected more.
  void TellOfKinds(const NpcLand& land) { TellOnce("kinds", land); }

  void OnLandTapped(int32_t index) override;
  void OnLandTaken(int32_t index) override;
  void OnBadLuck(int32_t index) override;
  void OnFightLost(int32_t index) override;
  void OnSoldierCured(int32_t index) override;
  void OnAttackOrdered(int32_t) override { ShowHowToDrag(nullptr); }
  void OnSoldierDropped() override;
  void OnCastleGrown(int32_t level) override { TellOf("castleStory", level); }
  void OnCloudLifted(int32_t id) override { TellOf("cloudStory", id); }
  void OnChestOpened(int32_t index) override;

 private:
  void OnSecond();
  void TellOfCastle();
  void TellOfView();
  void TellOfWounds();
  void TellNews();
  void TellOnce(std::string_view what, const NpcLand& land);  // in all his life
  // Points at the place, for as long as it holds; what it is about else is not covered.
  void Tell(const char* text, const NpcLand* place, std::optional<Engine::Vector3> about = {},
            std::function<bool()> holds = {});
  // The text castleStory3 for ("castleStory", 3), once in a run. There is not one for each number.
  bool TellOf(std::string_view what, int32_t number, std::optional<Engine::Vector3> place = {});
  void BringIntoView(const NpcLand& land);
  void PointAt(const NpcLand* land);  // or at none
  void TakeBackWhatIsWrong();
  void TellWhoMarches(const char* text, const NpcLand& land, bool hasCard);
  // A stronger one to where he would march against it; none: no more.
  void ShowHowToDrag(const NpcLand* land);

  Engine::Ref<Engine::Object> finger;
  Engine::Ref<NpcLand> pointedAt;
  std::function<bool()> isPointRight;
  double pointedSince = 0;
  DragHand hand;
  Engine::Ref<PlayerSoldier> dragged;
  Engine::Ref<NpcLand> draggedFor;
  double draggedSince = 0;
  int64_t progress = 0;  // what he had last
  int32_t seconds = 0;   // since he has got on, or was told something
  int32_t patience = 0;
  int32_t still = 0;          // seconds since he has got on
  int32_t uneventful = 0;     // seconds since there was something to tell
  int32_t unlucky = 0;        // how often he was
  std::string lastTip;        // since he has got on
  double toldWhoMarches = 0;  // when
  double pauseOfFront = 30;   // until she tells it again; longer each time
  double toldOfDefeat = -1e9;
  int32_t toldOfCastle = 0;  // its level
  int32_t unseen = 0;  // seconds for which the easiest land has been beside the picture; -1: that is told
  std::set<std::string> told;
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
