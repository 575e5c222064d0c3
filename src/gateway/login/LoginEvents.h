// What the login tells the game's modules.
#pragma once

#include "Code/Framework/core/ModuleEvent.h"
#include "gateway/link/EventMgr.h"

namespace HotFix_Project::VQD {

// An answer has come: [success, cspb::ErrCode, the answer as IMessage].
struct ME_AuthLogin : ModuleEvent {
  Common::Arguments args;
};
struct ME_CharacterLogin : ModuleEvent {
  Common::Arguments args;
};

// The login stands still. LoginMgr::trouble says why.
struct ME_LoginTrouble : ModuleEvent {};

}  // namespace HotFix_Project::VQD
