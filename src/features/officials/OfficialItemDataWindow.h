// A post in the hall's column: its name, and how much there is of what it works with: an official's stamina,
// wounded soldiers, or the levy. Refreshing it tells the present amounts.
#pragma once

#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/officials/OfficialGameData.h"
#include "ui/lists/RowOf.h"

namespace HotFix_Project {

struct OfficialItemParts {
  Engine::Ref<Engine::Label> tabLbl, staminaLbl;
  Engine::Ref<Engine::SpriteWidget> selectSP;
  Engine::Ref<Engine::ProgressBar> slider;
  Engine::Ref<Engine::Object> fullObj, highLightBG;
};

class OfficialItemDataWindow : public RowOf<OfficialItemParts, OfficialeViewModel> {
  void Show(OfficialeViewModel& post) override;
  void ShowSelected(bool selected) override;  // only the chosen one tells its amounts
};

}  // namespace HotFix_Project
