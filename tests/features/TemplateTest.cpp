#include "Code/Framework/core/GameFrame.h"
#include "tests/features/Screen.h"
#include "ui/lists/UIAbtractListComponent.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {
namespace {

// The parts themselves, and those of the rows that lists among them make.
int32_t ExpectParts(const Engine::Object& shown, std::span<const Engine::Binding> parts) {
  SCOPED_TRACE(shown.Path());
  EXPECT_EQ(Engine::CheckTemplate(shown, parts), std::vector<std::string>());
  int32_t drawnRows = 0;
  for (const Engine::Binding& part : parts) {
    if (part.rows.empty()) continue;
    Engine::Object* place = shown.Get<Engine::TemplateParts>()->GetSingleData(part.name);
    auto* list = place ? place->Get<UIAbtractListComponent>() : nullptr;
    if (list && list->itemTemplate) drawnRows += 1 + ExpectParts(*list->itemTemplate, part.rows);
  }
  return drawnRows;
}

// A part that a template calls otherwise, or puts on an object of another kind, would be missing on the
// screen without a word.
TEST_F(FeatureScreen, EveryDrawnTemplateHasWhatItsWindowWorksWith) {
  int32_t drawn = 0, drawnRows = 0;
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
        if (!shown) continue;  // nobody has drawn this one
        drawnRows += ExpectParts(*shown, panel->Parts());
        drawn++;
      }
    }
  }
  EXPECT_GT(drawn, 20);
  EXPECT_GT(drawnRows, 5);
}

}  // namespace
}  // namespace HotFix_Project
