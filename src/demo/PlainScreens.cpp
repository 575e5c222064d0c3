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
      Bind<&Notice::closeButton>("closeButton", 0, Place::Close),
      Bind<&Notice::titleLabel>("titleLabel", 1, Place::Title, "Notice"),
      Bind<&Notice::contentLabel>(
          "contentLabel", 2, Place::Body,
          "Shall your army leave the city? It will be home again in two hours and a half."),
      Bind<&Notice::okButton>("okButton", 3, Place::Actions, "March"),
      Bind<&Notice::okLabel>("okLabel", 4, Place::Within, "okButton"),
      Bind<&Notice::cancelButton>("cancelButton", 5, Place::Actions, "取消")};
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
      Bind<&Settings::closeButton>("closeButton", 0, Place::Close),
      Bind<&Settings::titleLabel>("titleLabel", 1, Place::Title, "Settings"),
      Bind<&Settings::musicToggle>("musicToggle", 2),
      Bind<&Settings::soundToggle>("soundToggle", 3),
      Bind<&Settings::batterySavingToggle>("batterySavingToggle", 4),
      Bind<&Settings::notificationsAboutAttacksToggle>("notificationsAboutAttacksToggle", 5),
      Bind<&Settings::musicSlider>("musicSlider", 6),
      Bind<&Settings::soundSlider>("soundSlider", 7),
      Bind<&Settings::nameInput>("nameInput", 8, Place::Body, "Your name"),
      Bind<&Settings::greetingInput>("greetingInput", 9, Place::Body, "What your visitors read"),
      Bind<&Settings::flags>("flags", 0, Place::Body, "Flags of your army", 8),
      Bind<&Settings::downloadBar>("downloadBar", 10),
      Bind<&Settings::versionLabel>("versionLabel", 11),
      Bind<&Settings::playerIdLabel>("playerIdLabel", 12),
      Bind<&Settings::languageButton>("languageButton", 13, Place::Body, "Language 语言"),
      Bind<&Settings::accountButton>("accountButton", 14, Place::Body, "Account"),
      Bind<&Settings::saveButton>("saveButton", 15, Place::Actions, "Save"),
      Bind<&Settings::helpButton>("helpButton", 16, Place::Actions, "Help")};
};

struct Alliance {
  Ref<Button> closeButton, joinButton, donateButton, giftsButton, warsButton, leaveButton;
  Ref<Label> titleLabel, nameLabel, leaderLabel, powerLabel, membersLabel, territoryLabel, announcementLabel;
  Ref<SpriteWidget> flagSprite;
  Ref<ProgressBar> experienceBar;
  Ref<Grid> membersGrid;
  Ref<TextureWidget> mapTexture;
  std::vector<Ref<Label>> ranks;
  static constexpr Binding bindings[] = {
      Bind<&Alliance::closeButton>("closeButton", 0, Place::Close),
      Bind<&Alliance::titleLabel>("titleLabel", 1, Place::Title, "Alliance 联盟"),
      Bind<&Alliance::flagSprite>("flagSprite", 2, Place::Side),
      Bind<&Alliance::nameLabel>("nameLabel", 3, Place::Side),
      Bind<&Alliance::leaderLabel>("leaderLabel", 4, Place::Side),
      Bind<&Alliance::experienceBar>("experienceBar", 5, Place::Side),
      Bind<&Alliance::membersGrid>("membersGrid", 6, Place::List, "Members"),
      Bind<&Alliance::announcementLabel>("announcementLabel", 7),
      Bind<&Alliance::mapTexture>("mapTexture", 8),
      Bind<&Alliance::powerLabel>("powerLabel", 9),
      Bind<&Alliance::membersLabel>("membersLabel", 10),
      Bind<&Alliance::territoryLabel>("territoryLabel", 11),
      Bind<&Alliance::ranks>("ranks", 0),
      Bind<&Alliance::joinButton>("joinButton", 12, Place::Actions, "Join"),
      Bind<&Alliance::donateButton>("donateButton", 13, Place::Actions, "Donate"),
      Bind<&Alliance::giftsButton>("giftsButton", 14, Place::Actions, "Gifts 礼物"),
      Bind<&Alliance::warsButton>("warsButton", 15, Place::Actions, "Wars"),
      Bind<&Alliance::leaveButton>("leaveButton", 16, Place::Actions, "Leave the alliance")};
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
  static constexpr Binding bindings[] = {Bind<&Army::closeBtn>("closeBtn"),
                                         Bind<&Army::lblTitle>("lblTitle", -1, Place::Usual, "Army 军队"),
                                         Bind<&Army::soldierGrid>("soldierGrid"),
                                         Bind<&Army::chooseHeroBtn>("chooseHeroBtn"),
                                         Bind<&Army::fastChooseHeroBtn>("fastChooseHeroBtn"),
                                         Bind<&Army::fastChooseSoldierBtn>("fastChooseSoldierBtn"),
                                         Bind<&Army::setoutBtn>("setoutBtn"),
                                         Bind<&Army::clearSoldierBtn>("clearSoldierBtn"),
                                         Bind<&Army::heroSlotGrid>("heroSlotGrid"),
                                         Bind<&Army::noSoldierTips>("noSoldierTips"),
                                         Bind<&Army::clearHeroBtn>("clearHeroBtn"),
                                         Bind<&Army::armySizeLabel>("armySizeLabel"),
                                         Bind<&Army::exploitLabel>("exploitLabel"),
                                         Bind<&Army::setoutTimeLabel>("setoutTimeLabel"),
                                         Bind<&Army::mPowerLabel>("mPowerLabel"),
                                         Bind<&Army::powerDetail>("powerDetail"),
                                         Bind<&Army::badge>("badge"),
                                         Bind<&Army::terrainSprite>("terrainSprite"),
                                         Bind<&Army::soldierSlider>("soldierSlider"),
                                         Bind<&Army::slots>("slots", -1, Place::Usual, "", 12),
                                         Bind<&Army::bonuses>("bonuses", -1, Place::Usual, "", 6)};
};

struct Bag {
  Ref<Button> closeButton, useButton;
  Ref<Label> titleLabel;
  Ref<Grid> itemsGrid;
  static constexpr Binding bindings[] = {Bind<&Bag::closeButton>("closeButton", 0, Place::Close),
                                         Bind<&Bag::titleLabel>("titleLabel", 1, Place::Title, "Bag"),
                                         Bind<&Bag::itemsGrid>("itemsGrid", 2, Place::List, "Items"),
                                         Bind<&Bag::useButton>("useButton", 3, Place::Actions, "Use")};
};

struct Offer {
  Ref<SpriteWidget> icon;
  Ref<Label> nameLabel, amountLabel;
  Ref<Button> buyButton;
  static constexpr Binding bindings[] = {Bind<&Offer::icon>("icon", 0, Place::Side),
                                         Bind<&Offer::nameLabel>("nameLabel", 1),
                                         Bind<&Offer::amountLabel>("amountLabel", 2),
                                         Bind<&Offer::buyButton>("buyButton", 3, Place::Actions, "Buy")};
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
