/*
 * Holds one ServerConfig and hands it out by reference, so that callers read and change the same
 * object.
 */
#include "net/ServerConfig.h"

#include "engine/base/Global.h"

namespace HotFix_Project {

namespace {
constinit Engine::Global<ServerConfig> theServerConfig;
}

ServerConfig& TheServerConfig() { return *theServerConfig; }

}  // namespace HotFix_Project
