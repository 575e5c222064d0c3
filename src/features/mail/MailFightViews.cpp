// Reports: a battle with both sides' soldiers and rounds, and scouts at the player's walls.
#include "Code/Framework/resources/LoadTextureComponent.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/ArmySoldierItemData.h"
#include "features/heroes/HeroCells.h"
#include "features/mail/BattleReport.h"
#include "features/mail/MailScreens.h"
#include "features/mail/MailViews.h"
#include "features/rewards/RewardRows.h"
#include "map/camera/CameraUtils.h"
#include "schema/client.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// A place on the map. A tap goes there, away from all screens.
void LinkToPlace(UITextImageScaleComponent& button, Vector2Int place) {
  // The place is copied into the tap's action, because the tap comes long after this call has
  // returned.
  button.label->SetText(UIUtil::GetUILabelCoordinateString(place.x, place.y));
  OnTap(button, [place] { CameraUtils::JumpToPos(place, true); });
}

// Written as a whole number. A plain cast of a float beyond the range of int64_t would be
// undefined, hence the saturating one.
std::string PowerText(float power) { return ToText(SaturateToInt64(power)); }

// A window over an object that is already part of a screen. It is set up in the constructor, so a
// derived class can use its parts in its own constructor.
template <class Parts>
class PartWindow : public WindowOf<Parts, BasePanelWindow> {
 public:
  explicit PartWindow(Object* place) { this->InitShow(place); }
};

struct BattleSideParts {
  Ref<SpriteWidget> head;
  Ref<Label> nameLabel, aliasLabel, versusLabel;
  Ref<UITextImageScaleComponent> placeBtn;  // where they came from
  RowsOf<UIHeroItemData> heroGrid;
};
// One of the two who met. Wait comes first, while just the letter is known, and Show follows once
// the report is there. Wait resets what Show fills in, and it alone sets versusLabel, because who
// won is known from the letter.
class BattleSideWindow : public PartWindow<BattleSideParts> {
 public:
  using PartWindow::PartWindow;

  void Wait(bool hasWon) {
    head->SetSpriteName("hero");
    nameLabel->SetText("…");
    aliasLabel->SetText("");
    placeBtn->object.SetActive(false);
    versusLabel->SetText(LocalizationManager::GetContent(hasWon ? "emailBattle015" : "emailBattle016"));
    // An empty list takes away the hero of the report before.
    heroGrid.Show(std::vector<HeroViewModelPtr>());
  }
  void Show(const BattleSide& side) {
    // A side without a picture of its own gets the same one as in Wait.
    head->SetSpriteName(side.head.empty() ? "hero" : side.head);
    nameLabel->SetText(side.name);
    // The alias ABC becomes [ABC]; without an alliance there are no empty brackets.
    aliasLabel->SetText(side.allianceAlias.empty() ? "" : "[" + side.allianceAlias + "]");
    placeBtn->object.SetActive(true);
    LinkToPlace(*placeBtn, side.place);
    // The grid takes a list, so a single hero becomes a list of one and a missing hero an empty
    // list.
    heroGrid.Show(side.hero ? std::vector{side.hero} : std::vector<HeroViewModelPtr>());
  }
};

// Soldiers of one kind. The list knows whose they are: wolves look like wolves.
class BattleSoldierRow : public ArmySoldierItemData {
  void Show(SoldierViewModel& soldiers) override {
    // The base class fills the whole row first. For a wild side, the name and the picture are then
    // replaced.
    ArmySoldierItemData::Show(soldiers);
    // ShowSide puts the side into the list's context. The pointer form of any_cast gives null when
    // something else is in there, and the row then keeps its usual look.
    const auto* side = ItemHost() ? std::any_cast<BattleSide>(&ItemHost()->ItemContext()) : nullptr;
    if (!side || !side->isWild) return;
    armyName->SetText(side->name);
    armyTexture->SetSpriteName(side->head);
  }
};

// Those who fought, were left, fell or were wounded, of both sides.
struct BattleSoldiersParts {
  Ref<Label> titleLabel, myLabel, youLabel;
  RowsOf<BattleSoldierRow> myGrid, youGrid;
};
// Four of these make up a report. They differ in the title and in fate, a pointer to the member of
// BattleSide whose soldiers are shown, so one class does for all four.
class BattleSoldiersWindow : public PartWindow<BattleSoldiersParts> {
 public:
  using Fate = BattleSoldiers BattleSide::*;
  BattleSoldiersWindow(Object* place, const char* title, Fate fate) : PartWindow(place), fate(fate) {
    SetTexts({{titleLabel, title}});
  }
  void Show(const BattleReport& report) {
    const bool isAnybody = (report.mine.*fate).count > 0 || (report.enemy.*fate).count > 0;
    // The part for the wounded disappears when neither side has any; the other three stay even
    // when empty. With 0 wounded on the player's side and 3 on the enemy's, it is shown.
    go->SetActive(isAnybody || fate != &BattleSide::wounded);
    ShowSide(report.mine, *myLabel, myGrid);
    ShowSide(report.enemy, *youLabel, youGrid);
  }

 private:
  // How strong they were and are, and how many are lost.
  std::string Sum(const BattleSide& side) const {
    // The first two fates are summed up as power, the other two as a number of soldiers: 120 who
    // fell give -120.
    if (fate == &BattleSide::fought) return PowerText(side.power);
    if (fate == &BattleSide::left) return PowerText(side.left.power);
    return "-" + ToText((side.*fate).count);
  }
  void ShowSide(const BattleSide& side, Label& sum, const RowsOf<BattleSoldierRow>& grid) const {
    sum.SetText(Sum(side));
    // The context has to be set before the rows are shown, because BattleSoldierRow::Show reads
    // it.
    grid->SetItemContext(side);
    grid.Show((side.*fate).rows);
  }

  Fate fate;
};

struct BattleRoundParts {
  Ref<Label> round, myValue, youValue;
  Ref<ProgressBar> Progress;
};
class MailFightBattleRoundItemData : public RowOf<BattleRoundParts, BattleRound> {
  void Show(BattleRound& shown) override {
    round->SetText(LocalizationManager::GetContent("public354", shown.round));
    myValue->SetText(ToText(shown.myPower));
    youValue->SetText(ToText(shown.enemyPower));
    // The bar shows the player's share of the two powers written beside it.
    Progress->SetValue(shown.MyShare());
  }
};

struct MailFightDetailParts {
  Ref<Label> titleLabel, timeLabel, battleCoorLbl, hintLabel;
  Ref<UITextImageScaleComponent> placeBtn, literalDetailBtn;
  Ref<TextureWidget> scene;
  Ref<SpriteWidget> ribbon;
  Ref<Object> where, mySide, youSide, details;  // the details: all below the two who met
  Ref<Object> rewardInfo;
  Ref<Label> rewardTitle, fightAllTitleLabel, fightAllMyLabel, fightAllYouLabel, roundTitleLabel;
  RowsOf<RewardItemData> rewardGrid;
  Ref<Object> engage, after, gone, wound, rounds;
  RowsOf<MailFightBattleRoundItemData> roundGrid;
};

// Filled in two steps. UpdatePanelData shows what the letter itself knows and puts the rest into a
// waiting state; UpdateMail then gets the report, or null if there is none.
class MailFightDetailPanel : public MailBaseDetailPanel, private PartWindow<MailFightDetailParts> {
 public:
  // The base class PartWindow is built before the members, so mySide, youSide, scene and the four
  // places for soldiers are already bound when the members are made from them.
  explicit MailFightDetailPanel(Object& place)
      : PartWindow(&place),
        me(mySide),
        enemy(youSide),
        soldiers{{engage, "emailBattle017", &BattleSide::fought},
                 {after, "emailBattle018", &BattleSide::left},
                 {gone, "emailBattle076", &BattleSide::gone},
                 {wound, "emailBattle077", &BattleSide::wounded}} {
    SetTexts({{battleCoorLbl, "public355"},
              {rewardTitle, "public2010"},
              {literalDetailBtn->label, "emailBattle021"},
              {fightAllTitleLabel, "public858"},
              {roundTitleLabel, "emailBattle065"}});
    OnTap(*literalDetailBtn, [] { NoticeUtils::Tell("public078"); });
  }

  // Nothing of the last report stays.
  void UpdatePanelData(const MailPtr& mail) override {
    titleLabel->SetText(mail->previewTitle);
    // The letter already knows who won, so the picture and the ribbon needn't wait for the report.
    picture.LoadTexture(mail->BattleSucess ? "Res/Shared/Materials/Mail/youjian_xbj001.asset"
                                           : "Res/Shared/Materials/Mail/youjian_xbj002.asset");
    ribbon->SetSpriteName(mail->BattleSucess ? "ribbonTeal" : "ribbon");
    timeLabel->SetText(mail->MailTime());
    me.Wait(mail->BattleSucess);
    // The enemy gets the opposite result: exactly one of the two is shown as the winner.
    enemy.Wait(!mail->BattleSucess);
    where->SetActive(false);
    details->SetActive(false);
    // UpdateMail hid the hint for the report before, so it is switched on again.
    hintLabel->object.SetActive(true);
    hintLabel->SetText("…");
  }

  void UpdateMail(const BattleReport* report) override {
    // Without a report the waiting state stays as it is, and just the hint changes from dots to a
    // message.
    if (!report) return hintLabel->SetText(LocalizationManager::GetContent("mailNoReport"));
    hintLabel->object.SetActive(false);
    // Replaces the letter's own time with that of the report.
    timeLabel->SetText(MailUtils::GetMailTime(report->createTime));
    where->SetActive(true);
    LinkToPlace(*placeBtn, report->place);
    me.Show(report->mine);
    enemy.Show(report->enemy);
    details->SetActive(true);
    fightAllMyLabel->SetText(ChangeText(report->mine));
    fightAllYouLabel->SetText(ChangeText(report->enemy));
    for (BattleSoldiersWindow& part : soldiers) part.Show(*report);
    // Rounds and rewards are hidden with their headings when the report has none.
    rounds->SetActive(!report->rounds.empty());
    roundGrid.Show(report->rounds);
    rewardInfo->SetActive(!report->rewards.empty());
    rewardGrid.Show(report->rewards);
  }

 private:
  // How strong they were, and what of it is gone.
  static std::string ChangeText(const BattleSide& side) {
    // Positive when power was lost. From 900 to 650 it is 250, written as 900 and -250; from 900
    // to 1000 it is -100, written as 900 and +100. The sign stands in the format, so fabs drops
    // the number's own.
    const float lost = side.power - side.left.power;
    return Format(lost >= 0 ? "{0} [A8322A]-{1}[-]" : "{0} [4E7A2E]+{1}[-]",
                  {PowerText(side.power), PowerText(std::fabs(lost))});
  }

  LoadTextureComponent picture{scene};
  BattleSideWindow me, enemy;
  BattleSoldiersWindow soldiers[4];
};

struct MailFightDetailDetectedParts {
  Ref<Label> titleLabel, timeLabel, tipLabel, positonLabel, xyLabel;  // of the city, and of the scouts
  Ref<UITextImageScaleComponent> placeBtn;
};
// All that it shows is in the letter, so UpdatePanelData does the whole work and UpdateMail isn't
// overridden.
class MailFightDetailByInvestigationPanel : public MailBaseDetailPanel,
                                            private PartWindow<MailFightDetailDetectedParts> {
 public:
  explicit MailFightDetailByInvestigationPanel(Object& place) : PartWindow(&place) {}

  void UpdatePanelData(const MailPtr& mail) override {
    // Null when the letter's body was empty. The letter owns it, so the bare pointer is good for
    // this call.
    const Client::ReconJsonContent* recon = mail->ReconInfo.get();
    titleLabel->SetText(mail->previewTitle);
    timeLabel->SetText(recon ? MailUtils::GetMailTime(recon->time) : mail->MailTime());
    // Set both ways, since the letter shown before may have had what this one lacks. Without
    // recon, just the title and the letter's time remain.
    for (Object* part : {&tipLabel->object, &positonLabel->object, &xyLabel->object, &placeBtn->object})
      part->SetActive(recon);
    if (!recon) return;
    // With x = 12 and y = 34 this gives the key's text followed by X12 Y34.
    auto place = [](const char* key, int32_t x, int32_t y) {
      return Format("{0} X{1} Y{2}", {LocalizationManager::GetContent(key), x, y});
    };
    // The sentence itself is passed where other calls pass a key, and its {0} takes the name.
    tipLabel->SetText(LocalizationManager::GetContent("领主大人，{0}侦察了您的城堡", recon->whosName));
    positonLabel->SetText(place("public752", recon->x, recon->y));
    xyLabel->SetText(place("public356", recon->wx, recon->wy));
    // Leads to the place that positonLabel names, not to the one in xyLabel.
    LinkToPlace(*placeBtn, {recon->x, recon->y});
  }
};

struct MailFightDetailFailureParts {
  Ref<Label> titleLabel, timeLabel, label, tip;
};
// Needs no report either: the place comes from the letter, and the tip is the same for every
// letter, so it is set once.
class MailFightDetailFightFailurePanel : public MailBaseDetailPanel,
                                         private PartWindow<MailFightDetailFailureParts> {
 public:
  explicit MailFightDetailFightFailurePanel(Object& place) : PartWindow(&place) {
    SetTexts({{tip, "public750"}});
  }

  void UpdatePanelData(const MailPtr& mail) override {
    titleLabel->SetText(mail->previewTitle);
    timeLabel->SetText(mail->MailTime());
    label->SetText(LocalizationManager::GetContent("public362", mail->PosX, mail->PosZ));
  }
};

}  // namespace

// The panels are hidden in the unnamed namespace. Callers get them as MailBaseDetailPanel through
// these three functions.
std::unique_ptr<MailBaseDetailPanel> MakeMailFightDetailPanel(Object& place) {
  return std::make_unique<MailFightDetailPanel>(place);
}
std::unique_ptr<MailBaseDetailPanel> MakeMailFightDetailByInvestigationPanel(Object& place) {
  return std::make_unique<MailFightDetailByInvestigationPanel>(place);
}
std::unique_ptr<MailBaseDetailPanel> MakeMailFightDetailFightFailurePanel(Object& place) {
  return std::make_unique<MailFightDetailFightFailurePanel>(place);
}

}  // namespace HotFix_Project
