// Every figure that there is, one after the other, from head to foot.
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "engine/kit/InputField.h"
#include "engine/kit/SpriteWidget.h"
#include "features/heroes/HeroModules.h"
#include "features/heroes/HeroStage.h"
#include "features/heroes/PanelID.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaHeroModel;

namespace {

struct HeroTestShowParts {
  Ref<Label> heroId;
  Ref<Object> sprite, leftBtn, rightBtn, jumpBtn;  // sprite: where he is touched
  Ref<InputField> input;
};

// The place in the table is the panel's only state. Opening, stepping and jumping go through Show,
// which checks the place before it changes anything.
class HeroTestShowPanel : public UIPanel<PanelID::HeroTestShowPanel, WindowOf<HeroTestShowParts>> {
  void AddEvent() override {
    OnClick(window->leftBtn, [this] { Step(-1, "已经是第一个模型了"); });
    OnClick(window->rightBtn, [this] { Step(1, "已经是最后一个模型了"); });
    OnClick(window->jumpBtn, [this] {
      // The number is a place, not an id: 1 leads to the second row. Text that is no number
      // becomes 0 and is ignored, and a place beyond the end changes nothing.
      int32_t wanted = ParseInt32(window->input->Value()).value_or(0);
      if (wanted > 0) Show(wanted);
    });
    OnClick(window->sprite, [this] { stage.Greet(); });
  }
  void UpdatePanelData() override {
    window->input->SetValue("", false);
    Show(0);
  }
  void OnPanelAnimHideBefore() override { stage.Leave(); }

  void Step(int32_t step, const char* noMore) {
    // With 5 models and place 4, a step of 1 asks for 5: Show refuses, place stays 4 and the
    // notice appears.
    if (!Show(place + step)) NoticeUtils::Refuse(noMore);
  }
  // By its place in the table, from 0. False: there is none.
  bool Show(int32_t wanted) {
    const auto& models = MetaHeroModel::GetAll();
    // An empty table fails here even for 0, so models[place] below has a row. The size is signed,
    // so a step to -1 compares as it should.
    if (wanted < 0 || wanted >= std::ssize(models)) return false;
    place = wanted;
    window->heroId->SetText(ToText(models[place].id));
    // Without a second argument he is shown from head to foot.
    stage.ShowModel(models[place].id);
    return true;
  }

  int32_t place = 0;
  HeroStage stage;
};

}  // namespace

ProcessorList HeroTestShowModule::ListProcessors() { return New<UIProcessor<HeroTestShowPanel>>(); }

}  // namespace HotFix_Project
