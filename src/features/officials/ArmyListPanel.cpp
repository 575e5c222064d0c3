// All soldiers, level by level, and how strong they are together. It asks for an official who trains more.
#include "config/CityTables.h"
#include "config/ResourceUtils.h"
#include "features/armies/SoldierCard.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::GcOfficialAppoint;

namespace {

constexpr auto training = CommonOfficial::OfficialFunctionType::Train;

struct ArmyListParts {
  Ref<Label> title, powerLabel, powerValue, noOfficaleTips;
  Ref<Object> haveOfficaleState;
  std::vector<Ref<Object>> noOfficaleState;
  Ref<UITextImageComponent> addOfficaleBtn, officaleInfoBtn;
  RowsOf<SoldierTrainingVerticalScrollItemDataWindow> resultContentTableList;
};

class ArmyListPanel : public UIPanel<PanelID::ArmyListPanel, WindowOf<ArmyListParts>> {
  void InitLanguage() override {
    SetTexts({{window->title, "public858"},
              {window->powerLabel, "training012"},
              {window->noOfficaleTips, "trainToastOfficial"},
              {window->addOfficaleBtn->label, "officialBtnAppoint"},
              {window->officaleInfoBtn->label, "officialInfo"}});
  }
  void AddEvent() override {
    OnClick(window->addOfficaleBtn, [] {
      if (!OfficialViewUtils::Appoint(training)) NoticeUtils::Tell("officialTextBuy");
    });
    OnClick(window->officaleInfoBtn, [] { NoticeUtils::Tell("显示英雄信息"); });
    OnMessage<GcOfficialAppoint>(&ArmyListPanel::ShowOfficial);
  }
  void UpdatePanelData() override {
    ShowOfficial();
    window->powerValue->SetText(
        ResourceUtils::GetResourceShowStr(GameData::Instance().SoldierData->GetSoldierPower()));
    window->resultContentTableList.Show(SoldierTraningVerticalViewModel::All());
  }
  void ShowOfficial() {
    const OfficialeViewModel official(*Game::Meta::MetaOfficial::Get(static_cast<int32_t>(training)));
    OfficialViewUtils::CheckOfficerInfoState(&official, window->haveOfficaleState, window->noOfficaleState);
  }
};

}  // namespace

std::unique_ptr<Processor> MakeArmyListProcessor() { return std::make_unique<UIProcessor<ArmyListPanel>>(); }

}  // namespace HotFix_Project
