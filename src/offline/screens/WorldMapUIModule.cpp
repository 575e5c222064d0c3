/*
 * Shows islands as buttons with tips, over the live view of SeaView or, when that can't rise, over
 * a picture. UpdatePanelData sets up each island and then lets the view rise. A tap on an island
 * opens its tip, and `curClickObj` remembers it so that the one before can be hidden. GoHome, from
 * the button or the back key, settles the map bars and closes the panel.
 */
#include "offline/screens/WorldMapUIModule.h"

#include "config/OfflineTables.h"
#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"
#include "offline/SCommonUtils.h"
#include "offline/screens/SeaView.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project::VQD {

using Engine::Animator, Engine::Label, Engine::Object, Engine::Ref;
using Game::Meta::MetaDemo_Key, Game::Meta::MetaIsland;

namespace {

constexpr const char* loopAnim[] = {"daoyu_loop01", "daoyu_loop02", "daoyu_loop03"};
constexpr double touchedTime = 0.5;  // of the clip "daoyu_dianji"

struct WorldMapUIParts {
  Ref<Object> inCityBtn;
  Ref<Object> sea, compass;
  Ref<Object> chart;                  // the sea as a picture, where no island lies below
  std::vector<Ref<Object>> tipsList;  // the islands, as the table has them
};

void ShowMapBars(bool isShown) {
  if (Object* bars = HUDRoot::Get().infoContainer) bars->SetActive(isShown);
}

void Write(const Object& below, const char* path, const std::string& textKey) {
  const Object* place = below.FindChild(path);
  if (auto* label = place ? place->Get<Label>() : nullptr) label->SetText(MetaDemo_Key::GetStrByKey(textKey));
}

class WorldMapUIPanel : public UIPanel<PanelID::WorldMapUIPanel, WindowOf<WorldMapUIParts>> {
  void AddEvent() override {
    OnClick(window->inCityBtn, &WorldMapUIPanel::GoHome);
    OnClick(window->sea, &WorldMapUIPanel::HideTip);
    OnClick(window->compass, &WorldMapUIPanel::AskCompass);
  }
  bool OnBackKey() override {
    GoHome();
    return true;
  }

  void UpdatePanelData() override {
    // Drawn once for each update and passed to all islands, so they idle with the same clip.
    const char* idle = loopAnim[Engine::Chance().Index(std::size(loopAnim))];
    // The place in the list gives the row's id: entry 0 is island 1. An empty entry is passed over
    // but still counts, so the islands after it keep their ids.
    for (size_t i = 0; i < window->tipsList.size(); i++)
      if (window->tipsList[i]) ShowIsland(*window->tipsList[i], static_cast<int32_t>(i) + 1, idle);
    const bool isSeen = view.Rise();
    ShowMapBars(false);
    if (window->chart) window->chart->SetActive(!isSeen);
  }

  void Close() override {
    // Landing belongs here and not in GoHome, so that the camera comes down by whatever way the
    // panel is closed. If the view never rose, this does nothing.
    view.Land();
    UIPanel::Close();
  }

  void ShowIsland(const Object& island, int32_t id, const char* idle) {
    Object *button = island.FindChild("BtnRoot/IsLandBtn"), *tip = island.FindChild("BtnRoot/SubRoot");
    // Nothing is set up unless both button and tip are there. The animator, the row and the visit
    // button may each be lacking without stopping the rest.
    if (!button || !tip) return;
    tip->SetActive(false);
    if (auto* animator = button->Get<Animator>()) animator->Play(idle);
    if (const MetaIsland* row = MetaIsland::Get(id)) {
      Write(island, "BtnRoot/Name", row->name);
      Write(*tip, "Tips/DesLabel", row->desc);
    }
    // The handler runs long after ShowIsland has returned, so it keeps the tip as a Ref and tests
    // it before use. `idle` can be kept as a bare pointer because it points to a string literal
    // from loopAnim.
    Engine::TouchEvents::Of(*button).Click.Set([this, tip = Ref(tip), idle](Object& touched) {
      if (auto* animator = touched.Get<Animator>()) {
        animator->Play("daoyu_dianji", 0);
        Engine::CallAfter(animator, touchedTime, [animator, idle] { animator->Play(idle); });
      }
      // Must come before `curClickObj` changes, as HideTip hides the tip named there; otherwise
      // the old one would stay open. A second tap on the same island hides its tip and shows it
      // again, so it remains open.
      HideTip();
      curClickObj = tip;
      if (tip) tip->SetActive(true);
    });
    if (Object* visit = tip->FindChild("Tips/Btn"))
      Engine::TouchEvents::Of(*visit).Click.Set([tip = Ref(tip)](Object&) {
        // The tip is hidden first, then the visit is turned down with a message.
        if (tip) tip->SetActive(false);
        SCommonUtils::Refuse("tips003");
      });
  }

  void HideTip() {
    if (curClickObj) curClickObj->SetActive(false);
  }
  void AskCompass() {
    HideTip();
    // Ends a punch that is still running, so that quick taps don't each start from a scale that is
    // already changed.
    Engine::KillTweens(window->compass, true);
    Engine::PunchScale(*window->compass, Engine::Vector3(0.2f), 0.5f, 2);
    NoticeUtils::ShowSimpleNotice(MetaDemo_Key::GetStrByKey("storyCompass1"));
  }

  void GoHome() {
    PlayClickReturnBtnSound();
    ShowMapBars(!PopupMenuManager::Instance().IsActive());  // a card that is still open has their room
    Close();
  }

  Ref<Object> curClickObj;  // the tip that shows
  SeaView view;
};

}  // namespace

ProcessorList WorldMapUIModule::ListProcessors() { return New<UIProcessor<WorldMapUIPanel>>(); }

}  // namespace HotFix_Project::VQD
