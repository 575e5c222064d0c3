// What the people of the hall say when they are spoken to: first how things stand, one after the other, and then
// whatever goes through their heads.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "features/officials/OfficialGameData.h"

namespace HotFix_Project {

class HallTalk {
 public:
  // Of whoever holds a post that has a screen in the hall. The scribe holds none.
  std::string NextOf(CommonOfficial::OfficialFunctionType post);
  std::string Greeting();
  void BeginAnew() { said.clear(); }  // whoever comes back hears how things stand by now

 private:
  std::map<CommonOfficial::OfficialFunctionType, std::set<std::string_view>> said;  // by their keys
  size_t greetings = 0;
};

}  // namespace HotFix_Project
