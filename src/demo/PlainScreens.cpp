#include "demo/PlainScreens.h"

#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct Notice {
  Ref<Button> closeButton, okButton, cancelButton;
  Ref<Label> titleLabel, contentLabel, okLabel;
  static constexpr Binding bindings[] = {
      Bind<&Notice::closeButton>(Place::Close),
      Bind<&Notice::titleLabel>(Place::Title, "Notice"),
      Bind<&Notice::contentLabel>(
          Place::Body, "Shall your army leave the city? It will be home again in two hours and a half."),
      Bind<&Notice::okButton>(Place::Actions, "March"),
      Bind<&Notice::okLabel>(Place::Within, "okButton"),
      Bind<&Notice::cancelButton>(Place::Actions, "取消")};
};

struct Settings {
  Ref<Button> closeButton, languageButton, accountButton, helpButton, saveButton;
  Ref<Label> titleLabel, versionLabel, playerIdLabel;
  Ref<Toggle> musicToggle, soundToggle, batterySavingToggle, notificationsAboutAttacksToggle;
  Ref<Slider> musicSlider, soundSlider;
  Ref<InputField> nameInput, greetingInput;
  Ref<ProgressBar> downloadBar;
  std::vector<Ref<SpriteWidget>> flags;
  static constexpr Binding bindings[] = {
      Bind<&Settings::closeButton>(Place::Close),
      Bind<&Settings::titleLabel>(Place::Title, "Settings"),
      Bind<&Settings::musicToggle>(),
      Bind<&Settings::soundToggle>(),
      Bind<&Settings::batterySavingToggle>(),
      Bind<&Settings::notificationsAboutAttacksToggle>(),
      Bind<&Settings::musicSlider>(),
      Bind<&Settings::soundSlider>(),
      Bind<&Settings::nameInput>(Place::Body, "Your name"),
      Bind<&Settings::greetingInput>(Place::Body, "What your visitors read"),
      Bind<&Settings::flags>(Place::Body, "Flags of your army", 8),
      Bind<&Settings::downloadBar>(),
      Bind<&Settings::versionLabel>(),
      Bind<&Settings::playerIdLabel>(),
      Bind<&Settings::languageButton>(Place::Body, "Language 语言"),
      Bind<&Settings::accountButton>(Place::Body, "Account"),
      Bind<&Settings::saveButton>(Place::Actions, "Save"),
      Bind<&Settings::helpButton>(Place::Actions, "Help")};
};

struct Alliance {
  Ref<Button> closeButton, joinButton, donateButton, giftsButton, warsButton, leaveButton;
  Ref<Label> titleLabel, nameLabel, leaderLabel, powerLabel, membersLabel, territoryLabel, announcementLabel;
  Ref<SpriteWidget> flagSprite;
  Ref<ProgressBar> experienceBar;
  Ref<Grid> membersGrid;
  Ref<TextureWidget> mapTexture;
  std::vector<Ref<Label>> ranks;
  static constexpr Binding bindings[] = {Bind<&Alliance::closeButton>(Place::Close),
                                         Bind<&Alliance::titleLabel>(Place::Title, "Alliance 联盟"),
                                         Bind<&Alliance::flagSprite>(Place::Side),
                                         Bind<&Alliance::nameLabel>(Place::Side),
                                         Bind<&Alliance::leaderLabel>(Place::Side),
                                         Bind<&Alliance::experienceBar>(Place::Side),
                                         Bind<&Alliance::membersGrid>(Place::List, "Members"),
                                         Bind<&Alliance::announcementLabel>(),
                                         Bind<&Alliance::mapTexture>(),
                                         Bind<&Alliance::powerLabel>(),
                                         Bind<&Alliance::membersLabel>(),
                                         Bind<&Alliance::territoryLabel>(),
                                         Bind<&Alliance::ranks>(),
                                         Bind<&Alliance::joinButton>(Place::Actions, "Join"),
                                         Bind<&Alliance::donateButton>(Place::Actions, "Donate"),
                                         Bind<&Alliance::giftsButton>(Place::Actions, "Gifts 礼物"),
                                         Bind<&Alliance::warsButton>(Place::Actions, "Wars"),
                                         Bind<&Alliance::leaveButton>(Place::Actions, "Leave the alliance")};
};

// Nobody has said where anything goes.
struct Army {
  Ref<Grid> soldierGrid, heroSlotGrid;
  Ref<Button> closeBtn, chooseHeroBtn, fastChooseHeroBtn, fastChooseSoldierBtn, clearSoldierBtn, clearHeroBtn,
      setoutBtn;
  Ref<Label> lblTitle, armySizeLabel, exploitLabel, setoutTimeLabel, mPowerLabel;
  Ref<Object> noSoldierTips, powerDetail;
  Ref<SpriteWidget> badge, terrainSprite;
  Ref<Slider> soldierSlider;
  std::vector<Ref<SpriteWidget>> slots;
  std::vector<Ref<Label>> bonuses;
  static constexpr Binding bindings[] = {Bind<&Army::closeBtn>(),
                                         Bind<&Army::lblTitle>(Place::Usual, "Army 军队"),
                                         Bind<&Army::soldierGrid>(),
                                         Bind<&Army::chooseHeroBtn>(),
                                         Bind<&Army::fastChooseHeroBtn>(),
                                         Bind<&Army::fastChooseSoldierBtn>(),
                                         Bind<&Army::setoutBtn>(),
                                         Bind<&Army::clearSoldierBtn>(),
                                         Bind<&Army::heroSlotGrid>(),
                                         Bind<&Army::noSoldierTips>(),
                                         Bind<&Army::clearHeroBtn>(),
                                         Bind<&Army::armySizeLabel>(),
                                         Bind<&Army::exploitLabel>(),
                                         Bind<&Army::setoutTimeLabel>(),
                                         Bind<&Army::mPowerLabel>(),
                                         Bind<&Army::powerDetail>(),
                                         Bind<&Army::badge>(),
                                         Bind<&Army::terrainSprite>(),
                                         Bind<&Army::soldierSlider>(),
                                         Bind<&Army::slots>(Place::Usual, "", 12),
                                         Bind<&Army::bonuses>(Place::Usual, "", 6)};
};

struct Bag {
  Ref<Button> closeButton, useButton;
  Ref<Label> titleLabel;
  Ref<Grid> itemsGrid;
  static constexpr Binding bindings[] = {
      Bind<&Bag::closeButton>(Place::Close), Bind<&Bag::titleLabel>(Place::Title, "Bag"),
      Bind<&Bag::itemsGrid>(Place::List, "Items"), Bind<&Bag::useButton>(Place::Actions, "Use")};
};

struct Offer {
  Ref<SpriteWidget> icon;
  Ref<Label> nameLabel, amountLabel;
  Ref<Button> buyButton;
  static constexpr Binding bindings[] = {Bind<&Offer::icon>(Place::Side), Bind<&Offer::nameLabel>(),
                                         Bind<&Offer::amountLabel>(),
                                         Bind<&Offer::buyButton>(Place::Actions, "Buy")};
};

const PlainScreen screens[] = {{"notice", TemplateShape::Dialog, Notice::bindings},
                               {"settings", TemplateShape::Dialog, Settings::bindings},
                               {"alliance", TemplateShape::Screen, Alliance::bindings},
                               {"army", TemplateShape::Screen, Army::bindings},
                               {"bag", TemplateShape::Screen, Bag::bindings},
                               {"offer", TemplateShape::Row, Offer::bindings}};

}  // namespace

std::span<const PlainScreen> PlainScreens() { return screens; }

void ProvidePlainScreens() {
  for (const PlainScreen& screen : screens)
    Resources::Provide("template", "pages/plain/" + screen.name, [&screen]() -> Asset& {
      return MakeTemplate(screen.name, screen.shape, screen.bindings);
    });
}

}  // namespace HotFix_Project
