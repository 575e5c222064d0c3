// The dialog over a game that has no link to its game server: it connects, a few times if need be, until the
// player is logged in, or says that it has given up and offers to try again. Who hasn't played yet is led back
// to the login then. Where a game server leads the game it comes by itself when the link is lost.
#pragma once

#include <functional>
#include <string>

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

// With this it is opened. Opened with a reason, it has given up already.
struct ReconnectPanelOpenData {
  std::function<void(bool)> doneAction;  // told that it has succeeded, or given up for now
  std::string failedTitle, failedDesc, lastDisconnectReason;
};

// The way to the game server, with everything that may go wrong on it. Who is told why his last link ended decides
// when it begins.
void ConnectGameServer(const std::string& lastDisconnectReason = "");

class ReconnectModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
