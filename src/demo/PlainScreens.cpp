/*
 * Describes some screens by their parts alone and offers a template for each as a resource. Every
 * struct lists the typed parts of one screen, PartsOf turns it into bindings, and the table joins
 * these with a name and a shape. ProvidePlainScreens registers a maker for each row of the table,
 * which hands that row to MakeTemplate.
 */
#include "demo/PlainScreens.h"

#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/PartsOf.h"
#include "engine/kit/SpriteWidget.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// This struct and those below are never filled here. They serve only as the argument of PartsOf,
// so adding or removing a field changes the bindings from which the template is made.
struct Notice {
  Ref<Button> closeButton, okButton, cancelButton;
  Ref<Label> titleLabel, contentLabel, okLabel;
};

struct Settings {
  Ref<Button> closeButton, languageButton, accountButton, helpButton, saveButton;
  Ref<Label> titleLabel, versionLabel, playerIdLabel;
  Ref<Toggle> musicToggle, soundToggle, batterySavingToggle, notificationsAboutAttacksToggle;
  Ref<Slider> musicSlider, soundSlider;
  Ref<InputField> nameInput, greetingInput;
  Ref<ProgressBar> downloadBar;
  std::vector<Ref<SpriteWidget>> flags;
};

struct Alliance {
  Ref<Button> closeButton, joinButton, donateButton, giftsButton, warsButton, leaveButton;
  Ref<Label> titleLabel, nameLabel, leaderLabel, powerLabel, membersLabel, territoryLabel, announcementLabel;
  Ref<SpriteWidget> flagSprite;
  Ref<ProgressBar> experienceBar;
  Ref<Grid> membersGrid;
  Ref<TextureWidget> mapTexture;
  std::vector<Ref<Label>> ranks;
};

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
};

struct Bag {
  Ref<Button> closeButton, useButton;
  Ref<Label> titleLabel;
  Ref<Grid> itemsGrid;
};

// The only one here with the shape of a row, not of a whole screen or dialog.
struct Offer {
  Ref<SpriteWidget> icon;
  Ref<Label> nameLabel, amountLabel;
  Ref<Button> buyButton;
};

// A new screen needs its struct and a row here; the name also becomes the end of its resource
// path, as "bag" does in pages/plain/bag, so it must be unique.
const PlainScreen screens[] = {{"notice", TemplateShape::Dialog, PartsOf<Notice>},
                               {"settings", TemplateShape::Dialog, PartsOf<Settings>},
                               {"alliance", TemplateShape::Screen, PartsOf<Alliance>},
                               {"army", TemplateShape::Screen, PartsOf<Army>},
                               {"bag", TemplateShape::Screen, PartsOf<Bag>},
                               {"offer", TemplateShape::Row, PartsOf<Offer>}};

}  // namespace

std::span<const PlainScreen> PlainScreens() { return screens; }

void ProvidePlainScreens() {
  for (const PlainScreen& screen : screens)
    Resources::Provide("template", "pages/plain/" + screen.name, [&screen]() -> Asset& {
      // The lambda holds a reference to the row of the table. That stays valid however late it is
      // called, since the table lives as long as the program.
      return MakeTemplate(screen.name, screen.shape, screen.bindings);
    });
}

}  // namespace HotFix_Project
