// The officials' hall, which lies behind the screens of posts and of armies: painted walls around an eye that
// only turns, everyone who serves there at his post, and nearer than they the one whom the player has chosen.
// There is one hall. It lies far below the map, whose camera rests and whose light waits while it is shown.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Ref.h"

namespace Engine {
class Camera;
class Object;
}  // namespace Engine

namespace HotFix_Project {

struct OfficaleRoomUtils {
  static constexpr int32_t SercretaryModelID = 2312;  // a row of MetaHeroModel

  // The chosen one left of a screen, the gate, the chosen one right of a screen, and everyone.
  enum class OfficialCamMoveEnum : int32_t { LEFT, RIGHT, APPOINT_LEFT, DEFAULT };

  // Once the hall is loaded, showing it takes no time. Where no screen leads there, its pictures stay on
  // disk.
  static void PreLoadOfficaleRoom();
  static void LoadOfficaleRoom();        // shows it
  static void HideOfficaleSceneModel();  // and gives back the map

  static Engine::Camera* OfficialCamera();  // none before it was shown
  static void SwitchCamAnimState(OfficialCamMoveEnum view);
  static void SwitchCamAnimStateByArmy(bool forward);  // at once: to the chosen one, or to everyone
  static void SetRecruitSceneState(bool state);        // near the gate, or back

  // The chosen one; nobody for a hero that the player doesn't have.
  static void LoadOfficial3DModel(const std::string& heroId);
  static void SetOfficaleModelState(bool state);
  static void ShowOfficials();  // those who hold the posts now
  static void PlaySecretaryInteractiveAnim(std::string_view trigger);

  // Where somebody stands: "Secretary" or a post's number, which can be touched, and "Gate". None before it was shown.
  static Engine::Object* PlaceOf(std::string_view name);
};

}  // namespace HotFix_Project
