/*
 * Passes the recognizer's gestures on as module events. OnInit adds a handler to each report that
 * it names, and all these handlers look at one switch, which ME_SetInputInteractive turns on and
 * off.
 */
#include "map/flow/InputModule.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "engine/input/Gestures.h"

namespace HotFix_Project {

namespace {

using Engine::Gesture;
using Recognizer = Engine::GestureRecognizer;

}  // namespace

class InputProcessor : public Processor {
 public:
  void OnInit() override {
    Recognizer& gestures = Engine::Gestures();
    Tell<ME_InputSimpleTap>(gestures.SimpleTap);
    // A finger that moves is one and the same on the map, whether it began on something or not.
    Tell<ME_InputDragStart>(gestures.SwipeStart);
    Tell<ME_InputDrag>(gestures.Swipe);
    Tell<ME_InputDragEnd>(gestures.SwipeEnd);
    Tell<ME_InputDragStart>(gestures.DragStart);
    Tell<ME_InputDrag>(gestures.Drag);
    Tell<ME_InputDragEnd>(gestures.DragEnd);
    Tell<ME_InputPinchIn>(gestures.PinchIn);
    Tell<ME_InputPinchOut>(gestures.PinchOut);
    Tell<ME_InputPinchEnd>(gestures.PinchEnd);
    Tell<ME_InputCancel2Fingers>(gestures.Cancel2Fingers);
    Tell<ME_InputTouchStart>(gestures.TouchStart);
  }

  ListeningTable ListenModuleEvents() override { return {{this, &InputProcessor::OnSetInputInteractive}}; }

 private:
  template <class ME>
  void Tell(Engine::Event<Gesture&>& report) {
    report.Add([this](Gesture& gesture) {
      // The switch is read at each gesture, not when the handler is added. Turned off in the
      // middle of a drag, it holds back the end of that drag as well, so a listener may see a
      // start without an end.
      if (!_enableInput) return;
      ME event;
      // The event points to the recognizer's gesture and has no copy of it.
      event.gesture = &gesture;
      GameFrame::DispatchEvent(event);
    });
  }
  void OnSetInputInteractive(const ME_SetInputInteractive& event) { _enableInput = event.enable; }

  bool _enableInput = false;
};

ProcessorList InputModule::ListProcessors() { return New<InputProcessor>(); }

}  // namespace HotFix_Project
