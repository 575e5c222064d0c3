#include "demo/PanelPage.h"

#include "demo/SampleGame.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Timer.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using namespace Engine;

void PanelPage::OnStart() {
  SampleGame::Start();
  SampleGame::UpdateState(Resources::Load<TextAsset>("pages/panel/state")->Text());
  constexpr double loadingTime = 0.1;
  CallAfter(this, loadingTime, {this, &PanelPage::Open});
}

void PanelPage::OnMessage(std::string_view method, std::string_view text) {
  if (method == "Show") panelId = ParseInt32(text).value_or(0);
}

void PanelPage::Open() {
  PanelUtils::OpenPanel(PanelID::NoticePanel);
  if (!panelId) return LogError("The page needs a panel's id, as in panel/9; ui/panel/PanelConst.h has them");
  PanelUtils::OpenPanel(panelId);
}

}  // namespace HotFix_Project
