// The window that tells of an event or a defender on the map: who it is, how strong, and what beating him
// brings. A reward that is tapped explains itself in a bubble, for three seconds.
#pragma once

#include "engine/kit/Containers.h"
#include "engine/kit/Label.h"
#include "engine/scene/Timer.h"
#include "features/world/InfoRows.h"
#include "ui/panel/BasePanelShowWindow.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"

namespace HotFix_Project {

struct NoteEventInfoParts {
  Engine::Ref<Engine::Label> titleLabel, descLabel, totalPowerTitle, totalPower, landOutputDescLabel,
      landOutputLabel;
  RowsOf<EventNpcPowerItemWindow> powerGrid;
  RowsOf<EventMonsterRewardItemWindow> rewardGrid;
  Engine::Ref<Engine::Object> rewardContainer;
  Engine::Ref<UIKevValueSpriteTextComponent> tipsPanel;
  Engine::Ref<Engine::SpriteWidget> picture;
  Engine::Ref<Engine::Table> tipsTable;
  Engine::Ref<Engine::Widget> tipsBg;
};

class NoteEventInfoWindow : public WindowOf<NoteEventInfoParts> {
 public:
  void InitShow(Engine::Object* object) override;
  void Dispose() override;

  void ShowTipsInfo(Engine::Vector3 position, const std::string& name, const std::string& desc);
  void HideTipsInfo();

 private:
  Engine::TimerHandle _tipsHandle;
};

}  // namespace HotFix_Project
