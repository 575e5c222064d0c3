// The arrow at the edge of the screen that points to the player's city while that is out of view. A tap leads
// back there.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/MathUtil.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "features/main/MainScreens.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/UIManager.h"
#include "ui/panel/WindowOf.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/ScreenFrame.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct MainUI_BackCityArrowParts {
  Ref<Object> baseAnchor, arrowAnchor, innerContainer;
  Ref<BoxCollider> boxCollider;
  Ref<Label> distanceLabel;
};

class MainUI_BackCityPanel
    : public UIPanel<PanelID::MainUI_BackCityPanel, WindowOf<MainUI_BackCityArrowParts>> {
  void AddEvent() override {
    OnClick(window->boxCollider, &MainUI_BackCityPanel::OnClickBackCityBtn);
    OnMessage(&MainUI_BackCityPanel::OnShowAreaChange);
    OnMessage<ME_ShowMapMenu>(&MainUI_BackCityPanel::MakeRoomForMenu);
    OnMessage<ME_CloseMapMenu>(&MainUI_BackCityPanel::ComeBack);
    Every(0.5, &MainUI_BackCityPanel::UpdateArrowDirection);  // a map that comes nearer stays at its place
  }
  void UpdatePanelData() override;
  void OnShowAreaChange(const ME_VisionGridPosChange& view) {
    center = {view.gridX, view.gridZ};
    UpdateArrowDirection();
  }
  // The arrow would come to lie over the buttons of a menu that is open already.
  void MakeRoomForMenu() {
    isMenuOpen = true;
    Show(false);
  }
  void ComeBack() {
    isMenuOpen = false;
    UpdateArrowDirection();
  }
  void Show(bool isShown) {
    window->innerContainer->SetActive(isShown);
    window->boxCollider->SetEnabled(isShown);
  }
  void OnClickBackCityBtn() { GameFrame::DispatchEvent(ME_MoveCamToGrid{.pos = City()}); }

  static Vector2Int City() {
    const MapSceneGameData& map = *GameData::Instance().MapSceneData;
    return {map.curPlayerX, map.curPlayerZ};
  }
  void UpdateArrowDirection();
  bool PointToCity(const Camera& camera, const Camera& uiCamera);
  Vector2 FrameSize() const {
    const Widget& frame = *window->UIRootWidget();
    return Vector2(frame.Width(), frame.Height());
  }
  Vector2 BesideCards(Vector2 place) const;

  Vector3 mainCityPosition{0};
  Vector2Int center{0};  // of the view
  bool isMenuOpen = false;
  int32_t lastDistance = -1;
};

void MainUI_BackCityPanel::UpdatePanelData() {
  Vector2Int city = City();
  mainCityPosition = MapUtils::GridPosToWorldPos(city.x, city.y, true);
  if (const MapCameraController* camera = MapManager::Instance().cameraCtrl)
    center = MapUtils::WorldPosToGridPos(camera->GetVisionCenterPos());  // scouts have moved it meanwhile
  isMenuOpen = false;
  Show(false);
  UpdateArrowDirection();
}

void MainUI_BackCityPanel::UpdateArrowDirection() {
  UIManager* interface = UIManager::GetInst();
  const Camera *camera = interface->MainCamera(), *uiCamera = interface->uiCamera;
  if (!camera || !uiCamera || !camera->IsLive() || isMenuOpen) return;
  bool isAway = PointToCity(*camera, *uiCamera);
  if (isAway) {
    Vector3 middle = MapUtils::GridPosToWorldPos(center.x, center.y, true);
    const int32_t distance = Engine::SaturateToInt32(MathUtil::DistanceXZ(middle, mainCityPosition));
    if (std::exchange(lastDistance, distance) != distance)
      window->distanceLabel->SetText(LocalizationManager::GetContent("{0} KM", distance));
  }
  Show(isAway);
}

// The player's card and that of the next castle have the left upper corner: the arrow stands below or beside
// them.
Vector2 MainUI_BackCityPanel::BesideCards(Vector2 place) const {
  const Vector2 frame = FrameSize();
  // From the screen's corner, with room for the arrow.
  const float right = 520, bottom = 530 + (frame.y > frame.x ? ScreenFrame::row : 0);
  const Vector2 corner = frame * Vector2(-0.5f, 0.5f) + Vector2(right, -bottom);
  if (place.x >= corner.x || place.y <= corner.y) return place;
  return corner.x - place.x < place.y - corner.y ? Vector2(corner.x, place.y) : Vector2(place.x, corner.y);
}

// Puts the arrow where the way from the middle of the screen leaves a rectangle inside it. False while the
// city is in view.
bool MainUI_BackCityPanel::PointToCity(const Camera& camera, const Camera& uiCamera) {
  bool isBehind = false;
  Vector3 place = CameraUtil::GetScreenPosEx(camera, uiCamera, mainCityPosition, isBehind);
  const Vector2 seen(camera.WorldToViewport(mainCityPosition));
  if (!isBehind && seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1) return false;
  const Vector2 free(500, 445), offset(0, 40);
  Vector2 size = FrameSize() - free;
  float angle = std::atan2(place.y, place.x);
  Vector2 edge = MathUtil::FindPointOnRectangle(size / 2.0f, size, angle);
  if (isBehind) edge = -edge;
  window->arrowAnchor->SetLocalRotation(AngleAxis(glm::degrees(angle) + (isBehind ? 180 : 0), {0, 0, 1}));
  window->baseAnchor->SetLocalPosition({BesideCards(edge + offset), 0});
  return true;
}

// It comes and goes with the main screen.
class BackCityProcessor : public UIProcessor<MainUI_BackCityPanel> {
  std::vector<int32_t> RegisterPanel() override {
    return {PanelID::MainUI_BackCityPanel, PanelID::MainUIPanel};
  }
  void PanelOpenOrClose(const ME_OpenCloseUI& event) override {
    OpenOrClosePanel(Get<MainUI_BackCityPanel>(), event);
  }
};

}  // namespace

std::unique_ptr<Processor> MakeBackCityProcessor() { return std::make_unique<BackCityProcessor>(); }

}  // namespace HotFix_Project
