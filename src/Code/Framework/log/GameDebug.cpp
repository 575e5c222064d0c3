/*
 * Fills the overlay's label with the frame rate, the screen's size and the quality class. Init
 * finds or makes the label and stores the two texts that stay the same; Update joins them with
 * fresh figures from the entrance's debug manager, which must exist by then.
 */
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

// Shared by Init and Update. An empty label means that there is nothing to write to.
struct Overlay {
  Engine::Ref<Engine::Label> label;
  std::string resolution, quality;
};
constinit Engine::Global<Overlay> overlay;

// In the left lower corner.
Engine::Label& AddLabel(Engine::Object& layer) {
  Engine::Object& object = Engine::Object::Create("Text");
  Engine::AttachChild(layer, object);
  auto& label = object.Add<Engine::Label>();
  // Held at its lower left corner, the label grows upwards and to the right as its text gets
  // longer.
  label.SetRawPivot(Engine::Pivot::BottomLeft);
  label.SetFontSize(20);
  label.SetAlignment(Engine::Alignment::Left);
  label.SetOverflowMethod(Engine::Label::Overflow::ResizeFreely);
  label.leftAnchor = {&layer, 0, 8};
  label.bottomAnchor = {&layer, 0, 4};
  return label;
}

}  // namespace

void GameDebug::Init(Engine::Object* fpsLayer, bool showDebugInfo, const std::string& deviceLevel) {
  if (!fpsLayer) return;
  overlay->label = fpsLayer->GetBelow<Engine::Label>(true);
  // A label that the layer already has is preferred; a new one is made only if the overlay is
  // wanted.
  if (!overlay->label && showDebugInfo) overlay->label = &AddLabel(*fpsLayer);
  fpsLayer->SetActive(showDebugInfo);
  const Engine::Device& device = Engine::TheDevice();
  // Read once, so a later change of the screen's size shows only after another Init.
  overlay->resolution = Engine::Format("W:{0}, H:{1}", {device.screenWidth, device.screenHeight});
  overlay->quality = "Quality：" + deviceLevel;
}

void GameDebug::Update() {
  if (!overlay->label) return;
  overlay->label->SetText(Frame::Entrance::debugManager->ShowFPS() + "\n" + overlay->resolution + "\n" +
                          overlay->quality);
}

}  // namespace HotFix_Project
