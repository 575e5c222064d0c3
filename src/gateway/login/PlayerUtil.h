// Who plays, as the records of clicks name him.
#pragma once

#include "gateway/login/LoginMgr.h"

struct PlayerUtil {
  static constexpr int64_t nobody = 666;  // before any login
  static int64_t GetPlayerId() {
    const int64_t player = Logic::LoginMgr::I().loginData.playerid;
    return player ? player : nobody;
  }
};
