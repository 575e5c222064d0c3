// The window that tells of an event or a defender on the map: who it is, how strong, and what beating him
// brings. A reward that is tapped explains itself in a bubble, for three seconds.
#pragma once

#include "engine/kit/Containers.h"
#include "engine/kit/Label.h"
#include "engine/scene/Timer.h"
#include "map/panels/InfoRows.h"
#include "ui/panel/BasePanelShowWindow.h"
#include "ui/text/KeyValueTexts.h"

namespace HotFix_Project {

class NoteEventInfoWindow : public PanelWindow<NoteEventInfoWindow> {
 public:
  Engine::Ref<Engine::Label> titleLabel, descLabel, totalPowerTitle, totalPower, landOutputDescLabel,
      landOutputLabel;
  RowsOf<EventNpcPowerItemWindow> powerGrid;
  RowsOf<EventMonsterRewardItemWindow> rewardGrid;
  Engine::Ref<Engine::Object> rewardContainer;
  Engine::Ref<UIKevValueSpriteTextComponent> tipsPanel;
  Engine::Ref<Engine::SpriteWidget> picture;
  Engine::Ref<Engine::Table> tipsTable;
  Engine::Ref<Engine::Widget> tipsBg;
  static constexpr auto bindings =
      Engine::Bind<&NoteEventInfoWindow::titleLabel, &NoteEventInfoWindow::descLabel,
                   &NoteEventInfoWindow::totalPowerTitle, &NoteEventInfoWindow::totalPower,
                   &NoteEventInfoWindow::landOutputDescLabel, &NoteEventInfoWindow::landOutputLabel,
                   &NoteEventInfoWindow::powerGrid, &NoteEventInfoWindow::rewardGrid,
                   &NoteEventInfoWindow::rewardContainer, &NoteEventInfoWindow::tipsPanel,
                   &NoteEventInfoWindow::picture, &NoteEventInfoWindow::tipsTable,
                   &NoteEventInfoWindow::tipsBg>();

  void InitShow(Engine::Object* object) override;
  void Dispose() override;

  void ShowTipsInfo(Engine::Vector3 position, const std::string& name, const std::string& desc);
  void HideTipsInfo();

 private:
  Engine::TimerHandle _tipsHandle;
};

}  // namespace HotFix_Project
