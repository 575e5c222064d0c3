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
      Engine::Bind<&NoteEventInfoWindow::titleLabel>("titleLabel", 0),
      Engine::Bind<&NoteEventInfoWindow::landIcon>("landIcon", 1),
      Engine::Bind<&NoteEventInfoWindow::ownerLabel>("ownerLabel", 2),
      Engine::Bind<&NoteEventInfoWindow::powerGrid>("powerGrid", 3),
      Engine::Bind<&NoteEventInfoWindow::detailBtn>("detailBtn", 4),
      Engine::Bind<&NoteEventInfoWindow::totalPowerTitle>("totalPowerTitle", 5),
      Engine::Bind<&NoteEventInfoWindow::totalPower>("totalPower", 6),
      Engine::Bind<&NoteEventInfoWindow::rewardContainer>("rewardContainer", 7),
      Engine::Bind<&NoteEventInfoWindow::rewardTips>("rewardTips", 8),
      Engine::Bind<&NoteEventInfoWindow::rewardGrid>("rewardGrid", 9),
      Engine::Bind<&NoteEventInfoWindow::ownerName>("ownerName", 10),
      Engine::Bind<&NoteEventInfoWindow::landOutputDescLabel>("landOutputDescLabel", 11),
      Engine::Bind<&NoteEventInfoWindow::landOutputLabel>("landOutputLabel", 12),
      Engine::Bind<&NoteEventInfoWindow::landLevelIcon>("landLevelIcon", 13),
      Engine::Bind<&NoteEventInfoWindow::descLabel>("descLabel", 14),
      Engine::Bind<&NoteEventInfoWindow::parentTable>("parentTable", 15),
      Engine::Bind<&NoteEventInfoWindow::tipsPanel>("tipsPanel", 16, Engine::Place::Hidden),
      Engine::Bind<&NoteEventInfoWindow::tipsTable>("tipsTable", 17, Engine::Place::Hidden),
      Engine::Bind<&NoteEventInfoWindow::tipsBg>("tipsBg", 18, Engine::Place::Hidden)};

  void InitShow(Engine::Object* object) override;
  void Dispose() override;

  void ShowTipsInfo(Engine::Vector3 position, const std::string& name, const std::string& desc);
  void HideTipsInfo();

 private:
  Engine::TimerHandle _tipsHandle;
};

}  // namespace HotFix_Project
