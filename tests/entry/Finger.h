// The finger of a person before the screen. It touches things where they are to be seen, and the test fails
// when something else lies over them: the touch goes the same way as a person's.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/Background.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Picker.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/grid/MapUtils.h"
#include "tests/CalmFinger.h"
#include "tools/standins/GameServer.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

struct Finger {
  static constexpr double frame = 1.0 / 60;
  inline static StandIns::GameServer* gameServer = nullptr;
  inline static CalmFinger calm;

  // However busy the machine is: between two frames all that was asked for is read, and a test's server does
  // its part.
  static bool Run(const std::function<bool()>& condition, double seconds = 60, double frameLength = frame) {
    auto letOthersWork = [&] {
      Engine::AwaitBackground();
      if (gameServer) gameServer->CatchUp();
      return condition();
    };
    return Engine::Loop().RunUntil(letOthersWork, seconds, frameLength);
  }
  static void Pass(double seconds) {
    Run([] { return false; }, seconds);
  }
  // Nothing is watched, so long frames will do.
  static void Wait(double seconds) {
    Run([] { return false; }, seconds, 4 * frame);
  }
  static void Touch(const std::vector<Engine::Vector2>& way) {
    if (way.size() == 1 && calm.MovesLittle(way[0])) Pass(0.36);
    Engine::Input().Press(way.front());
    Pass(frame);
    for (size_t i = 1; i < way.size(); i++) {
      Engine::Input().Move(way[i]);
      Pass(frame);
    }
    Engine::Input().Release();
    Pass(2 * frame);
  }

  // Pixels from the left bottom corner.
  static Engine::Vector2 PlaceOf(Engine::Vector3 onMap) {
    return Engine::Vector2(MapManager::Instance().cameraCtrl->CurCamera()->WorldToScreen(onMap));
  }
  static Engine::Vector2 PlaceOf(Engine::Vector2Int tile) {
    return PlaceOf(MapUtils::GridPosToWorldPos(tile.x, tile.y, true));
  }
  static Engine::Vector2 PlaceOf(const Engine::Object& button) {
    const auto* area = button.Get<Engine::BoxCollider>();
    const Engine::Vector3 middle =
        area ? Engine::TransformPoint(button.ToWorld(), area->center) : button.Position();
    return Engine::Vector2(UIUtil::UICamera()->WorldToScreen(middle));
  }
  static Engine::Vector2 ScreenSize() {
    return {Engine::TheDevice().screenWidth, Engine::TheDevice().screenHeight};
  }
  static bool IsOnScreen(Engine::Vector2 place) {
    return Engine::Rect(0, 0, ScreenSize().x, ScreenSize().y).Contains(place);
  }

  // False, and a failed test, when a person could not do it.
  static bool Tap(const Engine::Object& button) {
    const Engine::Vector2 place = PlaceOf(button);
    const Engine::Object* touched = Engine::PickAt(place).object;
    if (!IsOnScreen(place) || touched != &button) {
      ADD_FAILURE() << button.Path() << TextOf(place) << " can't be touched: "
                    << (!IsOnScreen(place) ? "it is beside the screen"
                        : touched          ? touched->Path() + " lies over it"
                                           : "it has no area for it");
      return false;
    }
    Touch({place});
    return true;
  }

  static std::string TextOf(Engine::Vector2 place) {
    return Engine::Format(" at ({0}, {1})", {static_cast<int32_t>(place.x), static_cast<int32_t>(place.y)});
  }
};

}  // namespace HotFix_Project
