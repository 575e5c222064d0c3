// Who leads the army. The chosen one stands there in person; with him a new army is formed, or the one that
// there is gets another leader.
#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "features/armies/ArmyHall.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/ArmyScreens.h"
#include "features/armies/PanelID.h"
#include "features/heroes/HeroCells.h"
#include "features/officials/OfficialGameData.h"
#include "model/GameData.h"
#include "schema/messages/armies.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaHero;

namespace {

// Whoever serves in the city can't march. To lead an army is an office, too.
bool ServesElsewhere(const HeroViewModel& hero) {
  constexpr int32_t expedition = 99;
  const auto* post = Game::Meta::MetaOfficial::Get(HeroGameData::OfficeOf(hero.Id));
  return post && post->mainType != expedition;
}

struct ChooseArmyHeroParts {
  RowsOf<HeroIconItemWindow> heroGrid;
  Ref<Object> hasHeroContainer;
  Ref<UIKeyValueTextComponent> namelv;
  Ref<Label> herotalk;
  Ref<UITextImageScaleComponent> creatArmyBtn;
  Ref<StarRow> stars;
};

class ChooseArmyHeroPanel : public UIPanel<PanelID::ChooseArmyHeroPanel, WindowOf<ChooseArmyHeroParts>> {
  void InitLanguage() override {
    SetTexts({{window->herotalk, "officialTextnew"}, {window->creatArmyBtn->label, "uiChooseLeaderBtn"}});
  }
  void AddEvent() override {
    OnRow(window->heroGrid, &ChooseArmyHeroPanel::OnHeroTapped);
    OnClick(window->creatArmyBtn, [this] {
      if (Order()) GoOn();
    });
  }

  // Those who hold no office come first.
  void UpdatePanelData() override {
    const auto* param = OpenData<ArmyParamVO>();
    office = param ? ParseInt32(param->officaleId).value_or(0) : 0;
    ArmyHall::Enter(ArmyHall::View::APPOINT_LEFT);
    rows.clear();
    for (const HeroViewModelPtr& hero : GameData::Instance().HeroData->GetHeroList()) {
      auto row = std::make_shared<ChooseArmyHeroViewModel>(
          ChooseArmyHeroViewModel{.heroVO = hero, .notShowArmy = true});
      bool hasOffice = HeroGameData::OfficeOf(hero->Id) != 0;
      rows.insert(hasOffice ? rows.end() : rows.begin(), row);
    }
    picked = nullptr;
    window->heroGrid.Show(rows);
    Begin();
  }
  void OnLoggedInAgain() override {
    const std::string id = picked ? picked->Id : "";
    UpdatePanelData();
    for (const auto& row : rows)
      if (row->heroVO->Id == id && !ServesElsewhere(*row->heroVO))
        return OnHeroTapped(*row, window->heroGrid->object);
  }
  // Nobody is picked yet. It begins with whoever leads the army; where there is none, the recruiter asks who
  // shall, and the first one is told of unless all of them serve.
  void Begin() {
    HeroViewModelPtr standing, told;
    if (const ArmyViewModelPtr army = Armies().GetFirstArmyVM()) {
      standing = told = GameData::Instance().HeroData->GetHeroById(army->ArmyData->heroId.value_or(""));
    } else {
      const OfficialGameData& posts = *GameData::Instance().OfficialData;
      const auto recruiter =
          posts.GetOfficerInfoByOfficialType(CommonOfficial::OfficialFunctionType::Recruit);
      if (recruiter) standing = GameData::Instance().HeroData->GetHeroById(recruiter->heroId.value_or(""));
      if (!posts.GetAllUnAppointedHeros().empty()) told = rows[0]->heroVO;
    }
    ArmyHall::ShowLeader(standing);
    Tell(told);
  }
  void OnPanelAnimHideAfter() override {
    UIPanel::OnPanelAnimHideAfter();
    ArmyHall::Leave(id);
  }

  void OnHeroTapped(ChooseArmyHeroViewModel& row, Object&) {
    if (ServesElsewhere(*row.heroVO)) {
      Debug::Log("英雄已任命其他官职.");
      return NoticeUtils::Tell("troopToastOther");
    }
    for (const auto& one : rows) one->select = one.get() == &row;
    picked = row.heroVO;
    ArmyHall::ShowLeader(picked);
    Tell(picked);
    window->heroGrid->Refresh(-1);
  }

  void Tell(const HeroViewModelPtr& hero) {
    window->hasHeroContainer->SetActive(hero != nullptr);
    if (!hero) return;
    const MetaHero* meta = hero->Meta();
    if (!meta) Debug::Log("not find meta hero by id ={0}", hero->MetaID);
    window->namelv->UpdateShowText(meta ? LocalizationManager::GetContent(meta->name) : "",
                                   Format("Lv.{0}", {hero->Level}));
    window->stars->Show(hero->Star, HeroGameData::MostStars(*hero));
  }

  // Ways out

  // Whoever is picked leads from now on. False when that can't be sent.
  bool Order() {
    if (!picked) return true;
    ArmyManager::Instance().ArymSelectHeroVo = nullptr;
    const ArmyViewModelPtr army = Armies().GetFirstArmyVM();
    const IMessage order =
        army ? IMessage(CgArmyEdit{.armyId = army->ArmyData->id.value_or(""),
                                   .heroId = picked->Id,
                                   .soldier = ArmyGameData::GetSoldiersUnder(*picked, *army)})
             : IMessage(CgArmyCreate{.officialId = office, .heroId = picked->Id});
    if (!NetManager::Instance().SendOrTell(order)) return false;
    ArmyManager::Instance().ArymSelectHeroVo = picked;
    return true;
  }
  // To where his soldiers are chosen; or, while there is no army, to where one is to be found.
  void GoOn() {
    const bool hasArmy = picked || Armies().GetFirstArmyVM();
    OpenOtherPanel(hasArmy ? PanelID::ArmyCreatePanel : PanelID::ArmyChoosePanel, {}, true);
  }
  // The way back is the same, also without a link.
  void OnClickReturnBtnOrMaskAction() override {
    Order();
    GoOn();
  }

  int32_t office = 0;  // under which the army is formed
  std::vector<std::shared_ptr<ChooseArmyHeroViewModel>> rows;
  HeroViewModelPtr picked;
};

}  // namespace

ProcessorList ChooseArmyHeroModule::ListProcessors() { return New<UIProcessor<ChooseArmyHeroPanel>>(); }

}  // namespace HotFix_Project
