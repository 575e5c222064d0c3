#include "engine/device/Device.h"

#include "engine/base/Global.h"

namespace Engine {

namespace {
constinit Global<Device> theDevice;
}

Device& TheDevice() { return *theDevice; }

}  // namespace Engine
