#pragma once

#include "gateway/login/LoginMgr.h"

struct PlayerUtil {
  static int64_t GetPlayerId() { return Logic::LoginMgr::I().loginData.playerid; }
};
