// Those who stand together on a server's map: an army's leader and two of his soldiers, or whoever holds a land.
// They look to where they are told, the first one ahead of the others.
//
//   Company company;
//   company.Show({HeroUtils::GetHeroAssetPath(hero), Company::PieceOf("infantry1")}, *armyObject);
//   company.Act(Company::State::move, march.dir);
#pragma once

#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/draw/ActorAnimController.h"

namespace HotFix_Project {

class Company {
 public:
  using State = ActorAnimController::State;

  Company() = default;
  Company(const Company&) = delete;
  Company& operator=(const Company&) = delete;
  ~Company() { Clear(); }

  static std::string PieceOf(const std::string& soldier);  // as the table of soldiers' looks names him

  // Below the object, in the place of those before. A template that there is not has nobody.
  void Show(const std::vector<std::string>& templates, Engine::Object& place);
  void Act(State newState, Engine::Vector3 newWay);
  void Clear();
  bool Empty() const { return figures.empty(); }
  // Takes the last one away, and tells where he stood.
  Engine::Vector3 Fall();

 private:
  struct Member {
    std::string path;
    Engine::Ref<Engine::Object> figure;
  };
  uint32_t TimesHidden() const;
  void Arrange();

  std::vector<Member> figures;
  State state = State::stand;
  Engine::Vector3 way{1, 0, -1};  // towards the player
  uint32_t timesHidden = 0;       // who comes back into the picture has forgotten what he did
};

}  // namespace HotFix_Project
