#include "Code/Framework/core/GameFrame.h"
#include "demo/PanelPage.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/World.h"
#include "features/heroes/PanelID.h"
#include "features/officials/PanelID.h"
#include "features/world/PanelID.h"
#include "tests/features/Screen.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {
namespace {

// Every screen that somebody has drawn.
void VisitDrawnScreens(const std::function<void(BaseUIPanel& panel, const Engine::Object& drawing)>& visit) {
  for (Module* module : GameFrame::Instance().AllModules()) {
    for (Processor* processor : module->GetAllRegisterProcessor()) {
      auto* screens = dynamic_cast<BaseUIProcessor*>(processor);
      if (!screens) continue;
      for (BaseUIPanel* panel : screens->Panels()) {
        const UIPanelData& data = panel->PanelData();
        bool isInside = data.parentPanelID != 0;
        std::string path = (isInside ? UIPanelData::GetCacheModelData(data.parentPanelID) : data).AssetPath();
        auto* whole = Engine::Resources::Load<Engine::Template>(path.substr(0, path.rfind('.')));
        ASSERT_TRUE(whole) << path;
        const Engine::Object* shown =
            isInside ? whole->original->FindChild(data.panelPath) : whole->original.Get();
        if (shown) visit(*panel, *shown);
      }
    }
  }
}

// A part that a template calls otherwise, or puts on an object of another kind, would be missing on the
// screen without a word.
TEST_F(FeatureScreen, EveryDrawnTemplateHasWhatItsWindowWorksWith) {
  int32_t drawn = 0, drawnRows = 0;
  VisitDrawnScreens([&](BaseUIPanel& panel, const Engine::Object& shown) {
    PanelPage::VisitDrawings(shown, panel.Parts(), [&](const Engine::Object& drawing, auto parts) {
      EXPECT_EQ(Engine::CheckTemplate(drawing, parts), std::vector<std::string>()) << drawing.Path();
      (&drawing == &shown ? drawn : drawnRows)++;
    });
  });
  EXPECT_GT(drawn, 20);
  EXPECT_GT(drawnRows, 5);
}

// Its way out stands at its right edge.
TEST_F(FeatureScreen, FitsTheNarrowestScreen) {
  const int32_t narrowest = Engine::TheWorld().FindComponents<Engine::UIRoot>().at(0)->minimumWidth;
  int32_t windows = 0;
  VisitDrawnScreens([&](BaseUIPanel&, const Engine::Object& shown) {
    const Engine::Object* window = shown.FindChild("Widget/Window");
    const auto* frame = window ? window->Get<Engine::Widget>() : nullptr;
    if (!frame) return;
    windows++;
    EXPECT_LE(frame->Width(), narrowest) << window->Path();
  });
  EXPECT_GT(windows, 20);
}

// While a button is held it shines, and that lies one above its picture.
TEST_F(FeatureScreen, NothingOnAButtonIsHiddenWhileItIsHeld) {
  int32_t buttons = 0;
  VisitDrawnScreens([&](BaseUIPanel&, const Engine::Object& shown) {
    for (const auto* button : shown.GetAllBelow<UITextImageScaleComponent>(true)) {
      if (!button->image) continue;
      buttons++;
      for (const auto* widget : button->image->object.GetAllBelow<Engine::Widget>(true)) {
        const bool isDrawn = typeid(*widget) != typeid(Engine::Widget);
        EXPECT_TRUE(!isDrawn || widget == button->image || widget->Depth() > button->image->Depth())
            << widget->object.Path();
      }
    }
  });
  EXPECT_GT(buttons, 50);
}

// On a busy machine its first picture stays for a while: rows that lie on each other, or a window that is too high.
TEST_F(FeatureScreen, StandsAsItIsLaidOutFromItsFirstPictureOn) {
  EnterWorld();
  struct Row {
    int32_t panel;
    const char* thing;
  };
  // With cells, with rows of rows, and as high as what they hold.
  const Row rows[] = {{PanelID::MapCityInfoPanel, "home"},
                      {PanelID::HeroDetailPanel, "hero"},
                      {PanelID::ArmyListPanel, ""},
                      {PanelID::MapNodeInfoPanel, "wagon"}};
  for (const Row& row : rows) {
    const auto look = [&] {
      std::map<std::string, std::vector<Engine::Vector4>> places;
      const Engine::Object& shown = *PanelManager::Instance().GetShowPanel(row.panel)->PanelObject();
      for (const auto* widget : shown.FindChild("Widget/Window")->GetAllBelow<Engine::Widget>())
        places[widget->object.Path()].emplace_back(Engine::Vector2(widget->object.LocalPosition()),
                                                   widget->Width(), widget->Height());
      return places;
    };
    decltype(look()) first;
    const auto token = Engine::Loop().Add(Engine::Stage::Drawing, [&] {
      if (first.empty() && IsOpen(row.panel)) first = look();
    });
    Open(row.panel, SampleGame::Thing(row.thing));
    Engine::Loop().Remove(Engine::Stage::Drawing, token);
    for (const auto& [path, places] : look()) EXPECT_EQ(first[path], places) << path;
    PanelUtils::ClosePanel(row.panel);
    Frame(30);
  }
}

// Servers, tables and the tutorial name a screen by its number alone, also one that is about a certain thing.
TEST_F(FeatureScreen, OpensByItsNumberAlone) {
  EnterWorld();
  int32_t opened = 0;
  for (Module* module : GameFrame::Instance().AllModules()) {
    for (Processor* processor : module->GetAllRegisterProcessor()) {
      auto* screens = dynamic_cast<BaseUIProcessor*>(processor);
      for (int32_t id : screens ? screens->RegisterPanel() : std::vector<int32_t>()) {
        std::cout << id << " " << std::flush;  // a crash tells no more
        PanelUtils::OpenPanel(id);
        Frame(20);
        opened += IsOpen(id);
        PanelUtils::ClosePanel(id);
        Frame(5);
      }
    }
  }
  EXPECT_GT(opened, 50);
}

}  // namespace
}  // namespace HotFix_Project
