// Where the client keeps what opens its player's account.
#pragma once

#include <string>

namespace Engine {

// Makes the folder, and lets nobody but its owner look at what lies in it. What ReplaceFile writes there later is as
// private as the folder.
void KeepPrivate(const std::string& folder);

}  // namespace Engine
