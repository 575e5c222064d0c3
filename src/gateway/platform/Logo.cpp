#include "gateway/platform/Logo.h"

#include "Code/Framework/core/Settings.h"
#include "engine/base/Global.h"

namespace QVW {

namespace {
constinit Engine::Global<EnvironmentType> envType;
}

EnvironmentType Logo::EnvType() { return *envType; }

void Logo::OnCreate() { *envType = HotFix::TheSettings().environment; }

}  // namespace QVW
