// The posts of the hall at a glance: who holds each of them, how rested he is, and what he can do. A button
// leads to his work.
#include <algorithm>

#include "Code/Framework/resources/LoadTextureComponent.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "features/heroes/HeroUtils.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using namespace Game::Meta;

namespace {

struct BuildOfficaleListItemParts {
  Ref<SpriteWidget> slot, heroIcon, typeNameSpr;
  Ref<Label> NameLbl, lvLbl, powerVal;
  Ref<ProgressBar> powerProgress;
  Ref<Object> addSpr;  // instead of a hero
};

// A row draws on two sources: HeroMeta, the table's row, gives the picture and its background,
// while the player's own hero gives the level and decides whether the bar is seen. With a row but
// no such hero, the picture stands beside the text for a vacant post.
class BuildOfficaleListItemDataWindow : public RowOf<BuildOfficaleListItemParts, OfficialeViewModel> {
  void Show(OfficialeViewModel& post) override {
    auto hero = GameData::Instance().HeroData->GetHeroById(post.HeroID);
    NameLbl->SetText(OfficialViewUtils::GetTypeName(post.OfficialMeta->mainType));
    typeNameSpr->SetSpriteName(OfficialViewUtils::GetTypeSpr(post.OfficialMeta->mainType));
    heroIcon->object.SetActive(post.HeroMeta != nullptr);
    // The sign for adding and the hero's picture exclude each other, so both switches must test
    // the same pointer.
    addSpr->SetActive(!post.HeroMeta);
    slot->SetSpriteName(post.HeroMeta ? HeroUtils::GetHeroNewHeadBG(*post.HeroMeta) : "slotEmpty");
    if (post.HeroMeta) heroIcon->SetSpriteName(post.HeroMeta->icon);
    lvLbl->SetText(hero ? Format("Lv.{0}", {hero->Level})
                        : LocalizationManager::GetContent("officialVacant"));
    powerProgress->object.SetActive(hero != nullptr);
    // This is set even while the bar is hidden; StrengthPercentage copes with a maximum of 0.
    powerProgress->SetValue(post.StrengthPercentage());
    powerVal->SetText(Format("{0}/{1}", {post.SurplusStrength, post.MaxStrength}));
  }
};

// One line of the hero's values. The property points to a row of the tables and must not be null,
// since Show reads it unchecked.
struct HeroFigure {
  const MetaProperty* property;
  double value;
};
struct OfficialInfoRowParts {
  Ref<SpriteWidget> icon;
  Ref<Label> fxDes, fxVal;
};
class OfficialInfoDataWindow : public RowOf<OfficialInfoRowParts, HeroFigure> {
  void Show(HeroFigure& figure) override {
    icon->SetSpriteName(figure.property->icon);
    fxDes->SetText(figure.property->Desc());
    fxVal->SetText(FormatNumber(figure.value, "0"));
  }
  // A figure looks the same whether it is selected or not.
  void ShowSelected(bool) override {}
};

struct OfficialInfoParts {
  Ref<Label> title, officaleName, officaleLv, officaleType, officaleDes, nobodyLbl;
  Ref<TextureWidget> heroTexture;
  Ref<Object> heroObj;
  Ref<UITextImageComponent> appointmentBtn;
  RowsOf<OfficialInfoDataWindow> fxAddGrid;
  RowsOf<BuildOfficaleListItemDataWindow> posts;
};

// What ties the steps together is chosen: opening the panel sets it, a tap changes it, and
// ShowPosts looks for it again in a freshly built list. So a change of the state redraws
// everything without losing the player's choice.
class OfficialInfoPanel : public UIPanel<PanelID::OfficialInfoPanel, WindowOf<OfficialInfoParts>> {
  void InitLanguage() override {
    SetTexts({{window->title, "officialHall"},
              {window->nobodyLbl, "officialNobody"},
              {window->appointmentBtn->label, "officialBtnChange"}});
    // SetItemDesc loads through this without a check, so it has to exist before the first held
    // post is shown.
    picture = std::make_unique<LoadTextureComponent>(window->heroTexture);
  }
  void AddEvent() override {
    OnRow(window->posts, &OfficialInfoPanel::OnPostTapped);
    OnClick(window->appointmentBtn, &OfficialInfoPanel::OnAppointmentBtnClick);
    // Any change below the map of posts redraws the panel, an appointment as well as a change of
    // stamina.
    OnState({State::Player::officialModule, State::OfficialModule::officialMap, State::Any},
            &OfficialInfoPanel::ShowPosts);
  }
  void UpdatePanelData() override {
    const auto* opened = OpenData<OfficialPanelOpenData>();
    // Opened without data, the panel begins with the training post.
    chosen = opened ? opened->OfficialTypeID : CommonOfficial::OfficialFunctionType::Train;
    ShowPosts();
  }
  void OnLoggedInAgain() override { ShowPosts(); }

  void ShowPosts() {
    std::vector<OfficialeViewModel> posts = OfficialeViewModel::OfHall();
    window->posts.Show(posts);
    // The place is searched anew each time, by the post's kind and not by its index. A kind that
    // the hall leaves out, such as Build, isn't found; then the first post is shown, and
    // SetItemDesc makes it the chosen one.
    auto shown = std::ranges::find(posts, chosen, &OfficialeViewModel::OfficialType);
    if (shown == posts.end()) shown = posts.begin();
    // The list is empty here, so there is nothing to select or describe, and reading the first
    // entry would be out of bounds.
    if (shown == posts.end()) return HidePanel();
    window->posts->SetSelectIndex(static_cast<int32_t>(shown - posts.begin()));
    SetItemDesc(*shown);
  }
  void OnPostTapped(OfficialeViewModel& post, Object&) { SetItemDesc(post); }

  void SetItemDesc(const OfficialeViewModel& post) {
    // Set before the button is decided below, which asks for the kind through chosen, and before a
    // click on it passes chosen on.
    chosen = post.OfficialType();
    window->officaleType->SetText(OfficialViewUtils::GetTypeName(post.OfficialMeta->mainType));
    window->officaleDes->SetText(LocalizationManager::GetContent(post.OfficialMeta->desc));
    auto hero = GameData::Instance().HeroData->GetHeroById(post.HeroID);
    // Both are needed: the level and the figures come from the player's hero, the name and the
    // picture from the table's row. If either is missing, the post is shown as held by nobody.
    const bool isHeld = hero && post.HeroMeta;
    window->heroObj->SetActive(isHeld);
    window->fxAddGrid->object.SetActive(isHeld);
    window->nobodyLbl->object.SetActive(!isHeld);
    // Nothing is behind it at the others.
    using enum CommonOfficial::OfficialFunctionType;
    window->appointmentBtn->object.SetActive(isHeld && (chosen == Treatment || chosen == Collection));
    // Past this point hero and HeroMeta are read unchecked. The texts of the previous hero stay as
    // they were, which is why his parts are switched off first.
    if (!isHeld) return;
    window->officaleName->SetText(LocalizationManager::GetContent(post.HeroMeta->name));
    window->officaleLv->SetText(Format("Lv.{0}", {hero->Level}));
    picture->LoadTexture("Res/Shared/Materials/Head/Hero/" + post.HeroMeta->icon);
    std::vector<HeroFigure> figures;
    // The setting decides which figures appear and in what order. An entry whose property has no
    // row is left out, while a value of 0 is still shown.
    for (const auto& shown : MetaSetting::Inst()->heroValueShow)
      if (const MetaProperty* property = MetaProperty::Get(shown.a))
        figures.push_back({property, hero->GetHeroProp(property->id)});
    window->fxAddGrid.Show(figures);
  }

  void OnAppointmentBtnClick() {
    // The kind goes along, so that the other screen begins with the same post.
    OpenOtherPanel(PanelID::OfficialListPanel, OfficialPanelOpenData{chosen}, true);
  }

  CommonOfficial::OfficialFunctionType chosen{};
  std::unique_ptr<LoadTextureComponent> picture;
};

}  // namespace

std::unique_ptr<Processor> MakeOfficialInfoProcessor() {
  return std::make_unique<UIProcessor<OfficialInfoPanel>>();
}

}  // namespace HotFix_Project
