// Opens and closes the panels of a feature. Anybody who wants to see a screen raises ME_OpenCloseUI with its
// id, or calls PanelUtils::OpenPanel; the processors of that id hear it.
//
//   class MailProcessor : public UIProcessor<MailPanel, MailCategaryPanel> {};
#pragma once

#include <any>
#include <memory>
#include <tuple>
#include <vector>

#include "Code/Framework/core/Module.h"
#include "ui/panel/BaseUIPanel.h"

namespace HotFix_Project {

struct ME_OpenCloseUI : ModuleEvent {
  OpenOrClose operateType = OpenOrClose::OPEN;
  int32_t panelId = 0;
  std::any data;  // for the panel
};

class BaseUIProcessor : public Processor {
 public:
  ~BaseUIProcessor() override;

  virtual std::vector<int32_t> RegisterPanel() { return {}; }  // the ids that it wants to hear of
  virtual void PanelOpenOrClose(const ME_OpenCloseUI&) {}
  virtual void InitDiffEvents() {}                           // listens to the player's state
  virtual std::vector<BaseUIPanel*> Panels() { return {}; }  // all of them, made if need be
  // Whether any processor answers for this screen.
  static bool HasPanel(int32_t panelId);

 protected:
  void Initialize() override;
};

// Makes each of its panels when it is first needed.
template <class... All>
class UIProcessor : public BaseUIProcessor {
 public:
  template <class Panel>
  Panel& Get() {
    auto& panel = std::get<std::unique_ptr<Panel>>(panels);
    if (!panel) panel = BaseUIPanel::New<Panel>(*this);
    return *panel;
  }

  std::vector<int32_t> RegisterPanel() override { return {All::id...}; }
  std::vector<BaseUIPanel*> Panels() override { return {&Get<All>()...}; }
  void PanelOpenOrClose(const ME_OpenCloseUI& event) override {
    ((event.panelId == All::id ? OpenOrClosePanel(Get<All>(), event) : void()), ...);
  }

 protected:
  virtual void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) {
    if (event.operateType == OpenOrClose::CLOSE) return panel.Close();
    panel.openData = event.data;
    panel.Open();
  }

 private:
  std::tuple<std::unique_ptr<All>...> panels;
};

}  // namespace HotFix_Project
