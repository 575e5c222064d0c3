/*
 * Brings one screen of the sample game up and tries it out. OnMessage only stores the request;
 * Update carries it out frame by frame once SampleGame says that the player is in the world. Open
 * runs once, Check runs until the screen has appeared or been given up, and Touch then takes the
 * queued parts one by one. Mistakes go to the log and don't stop the page.
 */
#include "demo/PanelPage.h"

#include <ranges>

#include "Code/Framework/core/InputManager.h"
#include "demo/SampleGame.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Widget.h"
#include "net/ServerConfig.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIAbtractListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using namespace Engine;

void PanelPage::OnStart() {
  SampleGame::Start();
  InputManager::Instance().InitInput([] { PanelManager::Instance().AnswerBackKey(); });
  SampleGame::LogIn(TheServerConfig().SERVER_IP, TheServerConfig().SERVER_PORT);
}

// "28/hero/levelUpBtn+Tabs/Members" gives panelId 28, thing "hero" and the touches "levelUpBtn",
// "Tabs/Members". The piece before the first plus is dropped from the touches, and what follows
// the thing is put in at their front.
void PanelPage::OnMessage(std::string_view method, std::string_view text) {
  if (method != "Show") return;
  touches = Split(text, "+");
  text = text.substr(0, text.find('+'));
  touches.erase(touches.begin());
  size_t slash = std::min(text.find('/'), text.size());
  panelId = ParseInt32(text.substr(0, slash)).value_or(0);
  // Without a slash, slash equals the size, so slash + 1 would lie past the end, which
  // remove_prefix doesn't allow.
  text.remove_prefix(std::min(slash + 1, text.size()));
  slash = std::min(text.find('/'), text.size());
  thing = text.substr(0, slash);
  if (slash < text.size()) touches.emplace(touches.begin(), text.substr(slash + 1));
}

void PanelPage::Update() {
  if (!SampleGame::IsInWorld()) return;
  if (!std::exchange(isOpen, true)) return Open();
  if (!isChecked) Check();
  constexpr int32_t untilItHasCome = 25;
  // The pause counts only while touches are left, so the first comes on the 25th update after the
  // one that opened the screen.
  if (touches.empty() || ++pause < untilItHasCome) return;
  pause = 0;
  Touch(touches.front());
  touches.erase(touches.begin());
}

// Goes down into the row templates of lists, however deep they are nested. A part without rows, or
// whose object or list is missing from the drawing, ends that branch.
void PanelPage::VisitDrawings(const Object& screen, std::span<const Binding> parts, const Visit& visit) {
  visit(screen, parts);
  auto* places = screen.Get<TemplateParts>();
  for (const Binding& part : parts) {
    if (part.rows.empty() || !places) continue;
    Object* place = places->GetSingleData(part.name);
    auto* list = place ? place->Get<UIAbtractListComponent>() : nullptr;
    if (list && list->itemTemplate) VisitDrawings(*list->itemTemplate, part.rows, visit);
  }
}

void PanelPage::Check() {
  constexpr int32_t longEnough = 50;  // frames
  const BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(panelId);
  const Object* screen = panel ? panel->PanelObject() : nullptr;
  // A screen that is there ends the wait at once; without one, the 51st try gives up and reports
  // it.
  isChecked = screen || ++waited > longEnough;
  if (!isChecked) return;
  if (!screen)
    return LogError(
        "Screen " + ToText(panelId) +
        " doesn't open. It may need a thing of the world, as in panel/28/hero; or a row in the table of "
        "screens, and a module that makes its processor.");
  VisitDrawings(*screen, panel->Parts(), [](const Object& drawn, auto parts) {
    for (const std::string& mistake : CheckTemplate(drawn, parts)) LogError(drawn.Path() + ": " + mistake);
  });
}

// The newest screen that has such a part is meant: by the name that its window knows, or by the object's.
void PanelPage::Touch(const std::string& part) const {
  // "Elite/Head" looks for a widget named Elite and clicks its child Head; without a slash the
  // widget itself is clicked.
  const size_t slash = std::min(part.find('/'), part.size());
  const std::string name = part.substr(0, slash), below = part.substr(std::min(slash + 1, part.size()));
  auto touch = [](Object* found) {
    if (!found || !found->IsActiveInScene()) return false;
    TouchEvents::Of(*found).Click(*found);
    return true;
  };
  // Popups are searched before ordinary screens, and the last child of each layer first. An
  // inactive match doesn't count, so the search goes on behind it.
  for (const auto& layer : {UIManager::GetInst()->popLayer, UIManager::GetInst()->uiLayer})
    for (Object* screen : std::views::reverse(layer->object.Children())) {
      if (auto* parts = screen->Get<TemplateParts>(); parts && touch(parts->GetSingleData(part))) return;
      for (Widget* widget : screen->GetAllBelow<Widget>())
        if (Replace(widget->object.name, "(Clone)", "") == name &&
            touch(below.empty() ? &widget->object : widget->object.FindChild(below)))
          return;
    }
  LogError("No screen has a part \"" + part + "\"");
}

void PanelPage::Open() {
  TheNoticeData().ShowNotice = true;
  PanelUtils::OpenPanel(PanelID::NoticePanel);
  if (!panelId)
    return LogError("The page needs a panel's id, as in panel/9; the headers PanelID.h have them");
  // An unknown thing is only logged: the screen is still opened, with empty data.
  std::any data = SampleGame::Thing(thing);
  if (!thing.empty() && !data.has_value()) LogError("The world has no \"" + thing + "\"");
  PanelUtils::OpenPanel(panelId, std::move(data));
}

}  // namespace HotFix_Project
