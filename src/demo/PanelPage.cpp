#include "demo/PanelPage.h"

#include "demo/SampleGame.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/Bindings.h"
#include "engine/scene/Timer.h"
#include "map/flow/InputManager.h"
#include "net/ServerConfig.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using namespace Engine;

void PanelPage::OnStart() {
  SampleGame::Start();
  InputManager::Instance().InitInput();  // for the back key
  SampleGame::LogIn(TheServerConfig().SERVER_IP, TheServerConfig().SERVER_PORT);
}

void PanelPage::OnMessage(std::string_view method, std::string_view text) {
  if (method != "Show") return;
  size_t slash = std::min(text.find('/'), text.size());
  panelId = ParseInt32(text.substr(0, slash)).value_or(0);
  text.remove_prefix(std::min(slash + 1, text.size()));
  slash = std::min(text.find('/'), text.size());
  thing = text.substr(0, slash);
  part = text.substr(std::min(slash + 1, text.size()));
}

void PanelPage::Update() {
  if (isOpen || !SampleGame::IsInWorld()) return;
  isOpen = true;
  Open();
}

void PanelPage::Open() {
  TheNoticeData().ShowNotice = true;
  PanelUtils::OpenPanel(PanelID::NoticePanel);
  if (!panelId) return LogError("The page needs a panel's id, as in panel/9; ui/panel/PanelConst.h has them");
  std::any data = SampleGame::Thing(thing);
  if (!thing.empty() && !data.has_value()) LogError("The world has no \"" + thing + "\"");
  PanelUtils::OpenPanel(panelId, std::move(data));
  constexpr double arriving = 1;
  if (!part.empty()) CallAfter(this, arriving, {this, &PanelPage::TapPart});
}

void PanelPage::TapPart() {
  for (const TemplateParts* parts : UIManager::GetInst()->object.GetAllBelow<TemplateParts>())
    if (Object* found = parts->GetSingleData(part); found && found->IsActiveInScene())
      return TouchEvents::Of(*found).Click(*found);
  LogError("No screen has a part \"" + part + "\"");
}

}  // namespace HotFix_Project
