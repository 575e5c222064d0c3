// Who the player is to others, as screens show it. All of it is read from the player's state at the moment of
// asking, so nothing has to be refreshed after a change.
#pragma once

#include <cstdint>
#include <string>

namespace HotFix_Project {

class LordInfoGameData {
 public:
  // What CgChangePlayerInfo asks to change.
  enum class ChangeType : int32_t { Name = 1, Avator = 2, Country = 3 };

  std::string Name() const;
  std::string Country() const;  // its flag's sprite, too; "CN" while none is chosen
  std::string Head() const;     // the portrait's sprite; "head_img_1" while none is chosen
  int32_t Level() const;
  int64_t CreatTime() const;       // of the account
  std::string AllianceId() const;  // empty: in none
};

}  // namespace HotFix_Project
