// All soldiers, level by level, and how strong they are together. It asks for an official who trains more.
#include "config/ResourceUtils.h"
#include "features/armies/SoldierCard.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr auto training = CommonOfficial::OfficialFunctionType::Train;

struct ArmyListParts {
  Ref<Label> title, powerLabel, powerValue, noOfficaleTips;
  Ref<Object> noOfficaleState;
  Ref<UITextImageComponent> addOfficaleBtn;
  RowsOf<SoldierTrainingVerticalScrollItemDataWindow> resultContentTableList;
};

class ArmyListPanel : public UIPanel<PanelID::ArmyListPanel, WindowOf<ArmyListParts>> {
  void InitLanguage() override {
    SetTexts({{window->title, "public858"},
              {window->powerLabel, "training012"},
              {window->noOfficaleTips, "trainToastOfficial"},
              {window->addOfficaleBtn->label, "officialBtnAppoint"}});
  }
  void AddEvent() override {
    OnClick(window->addOfficaleBtn, [this] {
      OpenOtherPanel(PanelID::OfficialListPanel, OfficialPanelOpenData{training, OpenState::OpenAppointment},
                     true);
    });
  }
  void UpdatePanelData() override {
    const GameData& data = GameData::Instance();
    window->noOfficaleState->SetActive(!data.OfficialData->SpecificOfficialHasHero(training));
    window->powerValue->SetText(ResourceUtils::GetResourceShowStr(data.SoldierData->GetSoldierPower()));
    window->resultContentTableList.Show(SoldierTraningVerticalViewModel::All());
  }
};

}  // namespace

std::unique_ptr<Processor> MakeArmyListProcessor() { return std::make_unique<UIProcessor<ArmyListPanel>>(); }

}  // namespace HotFix_Project
