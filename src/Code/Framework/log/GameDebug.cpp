#include "Code/Framework/log/GameDebug.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/log/DebugManager.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/kit/Label.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

namespace {

struct Overlay {
  Engine::Ref<Engine::Label> label;
  std::string resolution, quality;
};
constinit Engine::Global<Overlay> overlay;

}  // namespace

void GameDebug::Init(Engine::Object* fpsLayer, bool showDebugInfo, const std::string& deviceLevel) {
  if (!fpsLayer) return;
  overlay->label = fpsLayer->GetBelow<Engine::Label>(true);
  fpsLayer->SetActive(showDebugInfo);
  const Engine::Device& device = Engine::TheDevice();
  overlay->resolution = Engine::Format("W:{0}, H:{1}", {device.screenWidth, device.screenHeight});
  overlay->quality = "Quality：" + deviceLevel;
}

void GameDebug::Update() {
  if (!overlay->label) return;
  overlay->label->SetText(Frame::Entrance::debugManager->ShowFPS() + "\n" + overlay->resolution + "\n" +
                          overlay->quality);
}

}  // namespace HotFix_Project
