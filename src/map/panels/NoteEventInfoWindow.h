// The window that tells of an event or a defender on the map: who it is, how strong, and what beating him
// brings. A reward that is tapped explains itself in a bubble, for three seconds.
#pragma once

#include "engine/kit/Containers.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Timer.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/BasePanelShowWindow.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

class NoteEventInfoWindow : public PanelWindow<NoteEventInfoWindow> {
 public:
  Engine::Ref<Engine::Label> titleLabel, ownerLabel, totalPowerTitle, totalPower, rewardTips, ownerName,
      landOutputDescLabel, landOutputLabel, descLabel;
  Engine::Ref<Engine::TextureWidget> landIcon;
  Engine::Ref<Engine::SpriteWidget> landLevelIcon;
  Engine::Ref<UIGridListComponent> powerGrid, rewardGrid;
  Engine::Ref<UITextImageScaleComponent> detailBtn;
  Engine::Ref<Engine::Object> rewardContainer;
  Engine::Ref<UIKevValueSpriteTextComponent> tipsPanel;
  Engine::Ref<Engine::Table> parentTable, tipsTable;
  Engine::Ref<Engine::Widget> tipsBg;

  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&NoteEventInfoWindow::titleLabel>(),
      Engine::Bind<&NoteEventInfoWindow::landIcon>(),
      Engine::Bind<&NoteEventInfoWindow::ownerLabel>(),
      Engine::Bind<&NoteEventInfoWindow::powerGrid>(),
      Engine::Bind<&NoteEventInfoWindow::detailBtn>(),
      Engine::Bind<&NoteEventInfoWindow::totalPowerTitle>(),
      Engine::Bind<&NoteEventInfoWindow::totalPower>(),
      Engine::Bind<&NoteEventInfoWindow::rewardContainer>(),
      Engine::Bind<&NoteEventInfoWindow::rewardTips>(),
      Engine::Bind<&NoteEventInfoWindow::rewardGrid>(),
      Engine::Bind<&NoteEventInfoWindow::ownerName>(),
      Engine::Bind<&NoteEventInfoWindow::landOutputDescLabel>(),
      Engine::Bind<&NoteEventInfoWindow::landOutputLabel>(),
      Engine::Bind<&NoteEventInfoWindow::landLevelIcon>(),
      Engine::Bind<&NoteEventInfoWindow::descLabel>(),
      Engine::Bind<&NoteEventInfoWindow::parentTable>(),
      Engine::Bind<&NoteEventInfoWindow::tipsPanel>(Engine::Place::Hidden),
      Engine::Bind<&NoteEventInfoWindow::tipsTable>(Engine::Place::Hidden),
      Engine::Bind<&NoteEventInfoWindow::tipsBg>(Engine::Place::Hidden)};

  void InitShow(Engine::Object* object) override;
  void Dispose() override;

  void ShowTipsInfo(Engine::Vector3 position, const std::string& name, const std::string& desc);
  void HideTipsInfo();

 private:
  Engine::TimerHandle _tipsHandle;
};

}  // namespace HotFix_Project
