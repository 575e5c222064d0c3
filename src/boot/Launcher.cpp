/*
 * Brings up the launcher and takes it down again. OnCreate builds the context, the routine
 * component and the state machine, and enters the first state; from then on the states lead each
 * other, with Update passing each frame to the machine. Start sets the screen and the channel, and
 * a pause is handed on to the save data. Dispose is also given to the context as a callback, so
 * that others can end the launcher.
 */
#include "boot/Launcher.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/scene/LevelSetting.h"
#include "boot/LancherPanels.h"
#include "boot/LancherRoutine.h"
#include "boot/LancherStates.h"
#include "boot/ScreenSetting.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/scene/Loop.h"
#include "offline/save/SimulationDataCenter.h"

namespace HotFix {

using HotFix_Project::DeviceLevelSetting;
using HotFix_Project::VQD::SimulationDataCenter;

namespace {
void Save() {
  SimulationDataCenter::Instance().SaveSer().Save();
  SimulationDataCenter::Instance().SaveSer().Finish();
}
}  // namespace

Main::Main() = default;
// Members go in reverse order of declaration, so the machine is destroyed before the context it
// was made with.
Main::~Main() = default;

void Main::OnCreate() {
  Engine::KeepAcrossScenes(object);
  // A mask with one bit for each orientation; only LandscapeLeft is set.
  Engine::TheDevice().allowedOrientations = 1 << static_cast<int32_t>(Engine::Orientation::LandscapeLeft);
  // A free function that holds no Main, since Dispose may have destroyed this component before the
  // program quits.
  Engine::Loop().Quitting.Add(&Save);
  InitStateMachine();
}

void Main::InitStateMachine() {
  context = std::make_unique<LancherContext>();
  context->gameObject = &object;
  // Must come before the first state: loading calls LancherRoutine::Instance, which throws while
  // there is none.
  object.Add<LancherRoutine>();
  stateMachine = std::make_unique<LancherMachine>(*context);
  stateMachine->changeType = ::Frame::Lib::StateChangeType::Immediately;
  context->Init(*stateMachine);
  context->callDispose = [this] { Dispose(); };
  AddLancherStates(*stateMachine);
  stateMachine->ChangeState<ShowLogoState>();
}

void Main::OnStart() {
  OnAwakeScreen();
  ::Frame::Entrance::platformManager->CurrPlatform = ::Frame::PlatformConst::PLATFORM_ANDROID;
  ::Frame::Entrance::platformManager->CurrChannel = TheSettings().channel;
}

void Main::OnAwakeScreen() {
  Engine::Device& device = Engine::TheDevice();
  DeviceLevelSetting::DeviceLevel level = DeviceLevelSetting::CURR_DEVICE_LEVEL();
  Engine::Log(std::string("_gameQuality_____________") + DeviceLevelSetting::ToText(level));
  device.resolution = ScreenSetting::ScreenInch({device.screenWidth, device.screenHeight},
                                                level == DeviceLevelSetting::DeviceLevel::Low);
  Engine::Log(Engine::Format("SetScreenResolution w={0},h={1}", {device.resolution.x, device.resolution.y}));
}

void Main::Update() { stateMachine->Update(); }

void Main::OnPause(bool pause) { SimulationDataCenter::Instance().ApplicationPause(pause); }

void Main::Dispose() {
  // Routines stop first, because they may still hold the machine's pointer. The machine follows
  // while its context is still there.
  LancherRoutine::Instance().Dispose();
  stateMachine->Destroy();
  context->Dispose();
  LancherUIManager::Instance().Dispose();
  Engine::Destroy(this);
}

}  // namespace HotFix
