// The officials' hall: whoever serves the city stands there at his post. The player chooses one, and beside
// him opens the screen of that post's work. What there is to be seen in each state is a row of the table of
// views.
#include <algorithm>
#include <utility>

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "engine/kit/DrawPanel.h"
#include "engine/scene/Timer.h"
#include "features/guide/GuideManager.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/OfficialItemDataWindow.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "features/resources/PropertyGameData.h"
#include "model/GameData.h"
#include "model/StateValue.h"
#include "schema/messages/city.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/EventListeners.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using namespace Game::Meta;
using FunctionType = CommonOfficial::OfficialFunctionType;
using CameraView = OfficaleRoomUtils::OfficialCamMoveEnum;

namespace {

OfficialGameData& Officials() { return *GameData::Instance().OfficialData; }

// Bits, so that a row of the table can combine the parts it shows. ShowView tests them one by one.
enum Parts : uint32_t { Hand = 1, Recruiting = 2, Posts = 4, Official = 8 };
// Not a real panel: ShowView replaces it with the panel that belongs to the current post.
constexpr int32_t ofPost = -1;  // the screen of the chosen post's work

struct RoomView {
  OpenState state;
  CameraView camera;
  int32_t subPanel;
  uint32_t parts;  // exactly these are to be seen
  // Where the return button leads. None and OpenAppointment are handled before this is read.
  OpenState back;
};
// Rows are found by their state, so their order is free except for the first: it is the panel's
// initial view and the fallback of ViewOf. Rows with no parts leave the hall to their sub-panel,
// and OnLoggedInAgain does not rebuild them.
constexpr RoomView views[] = {
    {OpenState::None, CameraView::DEFAULT, PanelID::PanelNone, Hand | Recruiting, OpenState::None},
    // The hand leads to a post that nobody holds yet.
    {OpenState::LeftToggles, CameraView::DEFAULT, PanelID::PanelNone, Recruiting, OpenState::None},
    {OpenState::LeftTogglesOpen, CameraView::LEFT, ofPost, Posts | Official, OpenState::None},
    {OpenState::OpenAppointment, CameraView::APPOINT_LEFT, PanelID::OfficialAppointmentSubPanel, 0,
     OpenState::LeftTogglesOpen},
    {OpenState::RecruitPanel, CameraView::RIGHT, PanelID::RecruitSubPanel, 0, OpenState::None},
    {OpenState::RecruitSubPanel, CameraView::RIGHT, PanelID::RecruitSubPanel, 0, OpenState::RecruitPanel},
};
const RoomView& ViewOf(OpenState state) {
  auto view = std::ranges::find(views, state, &RoomView::state);
  return view == std::end(views) ? views[0] : *view;
}

struct OfficialListParts {
  Ref<UIButtonAnimationComponent> buttonAnim;
  Ref<Object> handObj, recruitBtn, leftToggles, currHeroInfoObj, changeHeroButton, interactiveObj, talkObject,
      talkRecruitBtn, techBtn, infoBtn;
  Ref<Label> recruitBtnLbl, currHeroName, currHeroLvLbl, talkLbl, talkRecruitBtnLbl, techToggleLbl;
  RowsOf<OfficialItemDataWindow> officaleItems;
  std::vector<Ref<UITextImageComponent>> interActiveBtns;
};

class OfficaleListPanel : public UIPanel<PanelID::OfficialListPanel, WindowOf<OfficialListParts>> {
 public:
  // Wraps the base method with isClosing, which OnPanelAnimHideAfter reads.
  void Close() override;
  void GoTo(const OfficialPanelOpenData& place);
  // Lets the processor ignore a request for the place that is already shown, instead of closing
  // and reopening its screen.
  bool IsAt(const OfficialPanelOpenData& place) const {
    return place.OfficialTypeID == post && place.state == view->state;
  }

 private:
  void InitLanguage() override;
  void AddEvent() override;
  void UpdatePanelData() override;
  void OnLoggedInAgain() override;
  void OnClickReturnBtnOrMaskAction() override;
  void OnPanelAnimHideBefore() override;
  void OnPanelAnimHideAfter() override;

  void ShowPosts();
  void ShowView(OpenState state);
  void RememberView() const;
  void ShowOfficial();
  void MarkPost();
  void ShowStores() { window->officaleItems->Refresh(-1); }
  void OnHandTapped();
  void OnPostTapped(OfficialeViewModel& tapped, Object&);
  void OnAppointed(const GcOfficialAppoint&, const CgOfficialAppoint* request);
  void OnRecruitTapped();
  // Only changes the current row, and with it where the return button leads: from RecruitSubPanel
  // to RecruitPanel, and from there to None. ShowView would close the recruiting screen and open
  // it again.
  void OnRecruitsShown(const ME_UpdateOfficialPanelOpenState& event) { view = &ViewOf(event.state); }
  void OnPersonTapped();
  void ShowTalk(bool isShown);
  void OnSecond();

  // Points into the constant table and is never null.
  const RoomView* view = &views[0];
  // The panel that is really open beside the hall, with ofPost already resolved. It is set to
  // PanelNone when that panel is closed early, so that it is not closed twice.
  int32_t subPanel = PanelID::PanelNone;
  // The post that the next view, the hand and the info button refer to. Set it before calling
  // ShowView, which reads it.
  FunctionType post = FunctionType::Train;
  bool offersTalk = true;  // the next tap on somebody does; the one after that ends it
  bool isClosing = false;
};

bool CanAnybodyServe() { return Officials().GetOfficialAppointedHerosCount() > 0; }
void TellGuide() { GuideManager::Instance().UpdateGuideInfo({}, GuideTriggerTypeEnum::GUIDE_CLICK_UI); }

void OfficaleListPanel::InitLanguage() {
  SetTexts({{window->recruitBtnLbl, "officialName002"},
            {window->talkRecruitBtnLbl, "officialName002"},
            {window->talkLbl, "officialTextBuy"},
            {window->techToggleLbl, "techTitle"}});
}

void OfficaleListPanel::AddEvent() {
  // Has to come first: the places that are made clickable below are found inside the loaded room.
  OfficaleRoomUtils::LoadOfficaleRoom();
  OnClick(window->handObj, &OfficaleListPanel::OnHandTapped);
  OnClick(window->recruitBtn, &OfficaleListPanel::OnRecruitTapped);
  OnClick(window->talkRecruitBtn, &OfficaleListPanel::OnRecruitTapped);
  OnClick(window->changeHeroButton, [this] { ShowView(OpenState::OpenAppointment); });
  OnClick(window->techBtn, [] { PanelUtils::OpenPanel(PanelID::TechPanel); });
  OnClick(window->infoBtn,
          [this] { PanelUtils::OpenPanel(PanelID::OfficialInfoPanel, OfficialPanelOpenData{post}); });
  OnRow(window->officaleItems, &OfficaleListPanel::OnPostTapped);
  Every(1, &OfficaleListPanel::OnSecond);

  // In the hall itself
  for (const char* place : {"Secretary", "3", "4", "5"})
    OnClick(Ref(OfficaleRoomUtils::PlaceOf(place)), &OfficaleListPanel::OnPersonTapped);
  if (const auto* secretary = MetaHeroModel::Get(OfficaleRoomUtils::SercretaryModelID)) {
    // Each pair is the text key of a button and the animation it plays. The shorter of the two
    // lists sets the number of buttons, so a window with just one button gets only the first
    // gesture.
    const std::pair<std::string, std::string> gestures[] = {{secretary->action1Name, secretary->action1},
                                                            {secretary->action2Name, secretary->action2}};
    for (size_t i = 0; i < std::min(std::size(gestures), window->interActiveBtns.size()); i++) {
      window->interActiveBtns[i]->label->SetText(LocalizationManager::GetContent(gestures[i].first));
      // The action is copied into the handler, because the array is gone when this block ends.
      OnClick(window->interActiveBtns[i],
              [action = gestures[i].second] { OfficaleRoomUtils::PlaySecretaryInteractiveAnim(action); });
    }
  }

  OnMessage(&OfficaleListPanel::OnAppointed);
  OnMessage(&OfficaleListPanel::OnRecruitsShown);
  // A change of any entry in the map of officials refreshes the rows.
  OnState({State::Player::officialModule, State::OfficialModule::officialMap, State::Any},
          &OfficaleListPanel::ShowStores);
}

void OfficaleListPanel::UpdatePanelData() {
  PanelUtils::ClosePanel(PanelID::MainUIPanel);
  ShowPosts();
  // The list has just been sorted, so this chooses its first post. It is only a default: a place
  // given on opening can replace it in GoTo.
  if (const auto& posts = *window->officaleItems->DataList(); !posts.empty())
    post = posts[0].As<OfficialeViewModel>()->OfficialType();
  window->talkObject->SetActive(false);
  window->buttonAnim->Play();
  // The answer is received by the processor below, not by this panel.
  NetManager::Instance().Send(CgLevyAppraise{});
  TellGuide();
  if (const auto* opened = OpenData<OfficialPanelOpenData>()) return GoTo(*opened);
  ShowView(OpenState::None);
}

// Work that has the hall for itself shows anew by itself.
void OfficaleListPanel::OnLoggedInAgain() {
  ShowPosts();
  NetManager::Instance().Send(CgLevyAppraise{});
  // Read before GoTo, because ShowView hides the talk buttons; they are brought back afterwards.
  const bool isTalking = window->interactiveObj->IsActive();
  // The same post and state are shown again. If the post has lost its holder meanwhile, GoTo falls
  // back to the whole hall.
  if (view->parts) GoTo({post, view->state});
  if (isTalking) ShowTalk(true);
}

// Where nobody works one comes to the hall as a whole.
void OfficaleListPanel::GoTo(const OfficialPanelOpenData& place) {
  // A post without a row in the table leaves the current one as it is, since ShowOfficial
  // dereferences that row.
  if (MetaOfficial::Get(static_cast<int32_t>(place.OfficialTypeID))) post = place.OfficialTypeID;
  // Asked to open Treatment while it is vacant, the hall shows None but keeps Treatment as its
  // post, so the hand then offers to fill just that one.
  const bool isVacant =
      place.state == OpenState::LeftTogglesOpen && !Officials().SpecificOfficialHasHero(place.OfficialTypeID);
  ShowView(isVacant ? OpenState::None : place.state);
}

// What is to be seen

void OfficaleListPanel::ShowPosts() {
  std::vector<OfficialeViewModel> posts = OfficialeViewModel::OfHall();
  // Stable, so that posts the comparer holds equal keep the order OfHall gave them.
  std::ranges::stable_sort(posts, OfficialViewModelComparer());
  window->officaleItems.Show(posts);
}

// Every change of what is seen goes through here: the old sub-panel closes, the parts and the
// camera follow the row, the new sub-panel opens, and the history is updated. Callers who want the
// talk window or the talk buttons visible must show them after this call, because it may hide
// them.
void OfficaleListPanel::ShowView(OpenState state) {
  const RoomView& next = ViewOf(state);
  // Before subPanel is overwritten, or the old screen would stay open with nobody left to close
  // it. It is also closed when the same one opens again, so that it starts with the current post.
  if (subPanel) PanelUtils::ClosePanel(subPanel);
  view = &next;
  subPanel = next.subPanel == ofPost
                 ? OfficialViewUtils::TurnOfficialeFunctionTypeToPanelID(static_cast<int32_t>(post))
                 : next.subPanel;
  // The hand needs both the row's bit and somebody who can serve; & binds tighter than && here.
  window->handObj->SetActive(next.parts & Hand && CanAnybodyServe());
  window->recruitBtn->SetActive(next.parts & Recruiting);
  window->techBtn->SetActive(next.parts & Recruiting);
  window->leftToggles->SetActive(next.parts & Posts);
  window->currHeroInfoObj->SetActive(next.parts & Official);
  window->changeHeroButton->SetActive(next.parts & Official);
  window->interactiveObj->SetActive(false);
  // Views with the Recruiting bit leave the talk window as it was, so OnHandTapped hides it itself
  // before it tries to appoint.
  if (!(next.parts & Recruiting)) window->talkObject->SetActive(false);
  OfficaleRoomUtils::SwitchCamAnimState(next.camera);
  if (next.parts & Official) {
    ShowOfficial();
  } else if (next.parts & Recruiting) {
    // The figures are brought up to date first, so that newly made ones are also covered by the
    // switch in the next line. Views with neither bit leave the figures alone.
    OfficaleRoomUtils::ShowOfficials();
    OfficaleRoomUtils::SetOfficaleModelState(false);
  }
  if (subPanel) PanelUtils::OpenPanel(subPanel, OfficialPanelOpenData{post});
  // Last, when view and post both have their new values.
  RememberView();
}

// Who leaves a window above the hall finds it as it was.
void OfficaleListPanel::RememberView() const {
  PanelManager& manager = PanelManager::Instance();
  // Only this panel's own entry may be renewed. If another window is the newest in the history, a
  // new entry for the hall would be put above it.
  if (const ME_OpenCloseUI* newest = manager.NewestInHistory(); newest && newest->panelId == id)
    manager.OpenPanelHistoryHandle({{}, OpenOrClose::OPEN, id, OfficialPanelOpenData{post, view->state}});
}

// A tap marks a post before it is known whether it will open.
void OfficaleListPanel::MarkPost() {
  // Puts the mark back on the current post, whatever row was tapped.
  const ItemDataList& posts = window->officaleItems->DataList();
  for (size_t i = 0; i < posts->size(); i++)
    if ((*posts)[i].As<OfficialeViewModel>()->OfficialType() == post)
      window->officaleItems->SetSelectIndex(static_cast<int32_t>(i));
}

void OfficaleListPanel::ShowOfficial() {
  // The row is dereferenced unchecked, so post must be one that MetaOfficial knows.
  const OfficialeViewModel official(*MetaOfficial::Get(static_cast<int32_t>(post)));
  MarkPost();
  OfficaleRoomUtils::LoadOfficial3DModel(official.HeroID);
  auto hero = GameData::Instance().HeroData->GetHeroById(official.HeroID);
  window->currHeroName->SetText(official.HeroMeta ? LocalizationManager::GetContent(official.HeroMeta->name)
                                                  : "");
  // Level 0 stands for a hero the player's data does not contain.
  window->currHeroLvLbl->SetText(Format("Lv. {0}", {hero ? hero->Level : 0}));
}

// What the player does

// A vacant post opens when somebody has been appointed.
void OfficaleListPanel::OnHandTapped() {
  if (Officials().SpecificOfficialHasHero(post)) return ShowView(OpenState::LeftTogglesOpen);
  window->talkObject->SetActive(false);
  // Handed to Appoint, and called directly when Appoint returns false. The talk window is then
  // shown last, after the view has changed.
  auto takeHandAway = [this] { ShowView(OpenState::LeftToggles); };
  if (OfficialViewUtils::Appoint(post, takeHandAway)) return;
  takeHandAway();
  window->talkObject->SetActive(true);
}
void OfficaleListPanel::OnPostTapped(OfficialeViewModel& tapped, Object&) {
  // A held post opens at once. For a vacant one post stays unchanged until OnAppointed takes it
  // from the request, so a broken-off choice does not move the hall to an empty post.
  if (Officials().SpecificOfficialHasHero(tapped.OfficialType())) {
    post = tapped.OfficialType();
    return ShowView(OpenState::LeftTogglesOpen);
  }
  MarkPost();
  auto endOtherWork = [this] {
    // The variable is cleared together with the closing, so a later ShowView does not close the
    // same panel again.
    if (subPanel) PanelUtils::ClosePanel(std::exchange(subPanel, PanelID::PanelNone));
    window->changeHeroButton->SetActive(false);
  };
  if (OfficialViewUtils::Appoint(tapped.OfficialType(), endOtherWork)) return;
  // Nobody could be appointed: back to the whole hall, and then the talk window, which this view
  // does not hide.
  ShowView(OpenState::None);
  window->talkObject->SetActive(true);
}

void OfficaleListPanel::OnAppointed(const GcOfficialAppoint&, const CgOfficialAppoint* request) {
  // Without the request the post is not known, and the current one stays.
  if (request) post = static_cast<FunctionType>(request->officialId);
  // Read before ShowView replaces the view. The notice is told only if the appointment was made on
  // its own screen.
  const bool isChosen = view->state == OpenState::OpenAppointment;
  ShowView(OpenState::LeftTogglesOpen);
  if (isChosen)  // told when the post stands there, and beside its buttons
    CallAfter(this, 0, [] { NoticeUtils::Tell("officialToastAlready"); });
}

void OfficaleListPanel::OnRecruitTapped() {
  offersTalk = !offersTalk;
  ShowView(OpenState::RecruitPanel);
}

void OfficaleListPanel::OnPersonTapped() {
  // The figures can be touched in other views too, but they answer only while the whole hall is
  // shown.
  if (view->state != OpenState::None) return;
  // Taps alternate: the first shows the buttons and clears offersTalk, the second hides them and
  // sets it again.
  ShowTalk(offersTalk);
  window->talkObject->SetActive(false);
  offersTalk = !offersTalk;
  TellGuide();
}
void OfficaleListPanel::ShowTalk(bool isShown) {
  // The buttons and the hand are never shown together.
  window->interactiveObj->SetActive(isShown);
  window->handObj->SetActive(!isShown && CanAnybodyServe());
}

void OfficaleListPanel::OnClickReturnBtnOrMaskAction() {
  if (view->state == OpenState::None) return HidePanel();
  // Does not use the row's back state but looks again whether the post is held: if so its work
  // opens, otherwise an appointment is tried.
  if (view->state == OpenState::OpenAppointment) return OnHandTapped();
  if (view->state == OpenState::RecruitSubPanel) offersTalk = !offersTalk;
  ShowView(view->back);
}

// What grows by itself

// A post's vigour comes back when the server is asked after the time that a point takes, until it answers.
void OfficaleListPanel::OnSecond() {
  ShowStores();
  const auto official = Officials().GetOfficerInfoByOfficialType(FunctionType::Train);
  // Nothing is asked while the post is vacant or its vigour is full.
  if (!official || official->stamina.value_or(0) >= official->staminaLimit.value_or(0)) return;
  constexpr int32_t faster = 11005;  // a property of the player
  // The property shortens the wait as a share: 300 seconds with a value of 0.5 become 300 / 1.5 =
  // 200. The 1 also keeps a value of 0 from dividing by zero.
  const double seconds = MetaSetting::Inst()->staminaGenerateSpeed /
                         (GameData::Instance().PropertyData->GetSpecificPlayerData(faster) + 1);
  // Server times are in milliseconds, the setting in seconds.
  const int64_t waited = (TheGameConfig().ServerTime() - official->lastRecoverTime.value_or(0)) / 1000;
  if (seconds < static_cast<double>(waited))
    NetManager::Instance().Send(CgRecoverStamina{.officialId = static_cast<int32_t>(FunctionType::Train)});
}

// The hall is left

void OfficaleListPanel::OnPanelAnimHideBefore() {
  offersTalk = false;
  // The screen beside the hall would otherwise stay open after the hall is gone.
  if (subPanel) PanelUtils::ClosePanel(std::exchange(subPanel, PanelID::PanelNone));
  OfficaleRoomUtils::HideOfficaleSceneModel();
  if (PanelManager::Instance().GetShowPanel(PanelID::MainUIPanel))
    PanelUtils::OpenPanel(PanelID::MainUIPanel);
}

// The map waits for the event, also when something else has taken the window away.
void OfficaleListPanel::OnPanelAnimHideAfter() {
  // If the window was hidden without Close, HidePanel is called to finish the leaving properly.
  // While Close is running the flag holds this back, or the two would call each other.
  if (!isClosing) HidePanel();
}
void OfficaleListPanel::Close() {
  isClosing = true;
  UIPanel::Close();
  isClosing = false;
}

// What the levy has gathered is known to all, whether the hall is open or not.
class OfficaleListProcessor : public UIProcessor<OfficaleListPanel> {
  // These listeners belong to the processor and not to the panel, so the store is also filled for
  // LevyPanel and HallTalk.
  ListeningTable ListenModuleEvents() override {
    return {{this, &OfficaleListProcessor::OnReciveLevyAppraise},
            On<GcLevy>(this, &OfficaleListProcessor::OnLevy)};
  }
  // A screen before the hall leads on to another post.
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override {
    // The pointer form gives null when the event carries other data or none, where the reference
    // form would throw.
    const auto* place = std::any_cast<OfficialPanelOpenData>(&event.data);
    // Only an order to open a certain place in a hall already on screen is handled here;
    // everything else takes the usual way.
    if (event.operateType != OpenOrClose::OPEN || !place || !panel.IsShown())
      return UIProcessor::OpenOrClosePanel(panel, event);
    auto& hall = static_cast<OfficaleListPanel&>(panel);
    if (!hall.IsAt(*place)) hall.GoTo(*place);
  }
  void OnReciveLevyAppraise(const GcLevyAppraise* told) {
    // A missing message is treated as an empty one.
    const GcLevyAppraise levy = told ? *told : GcLevyAppraise();
    Officials().UpdateCollectionRes(levy.currentMoney, SaturateToInt64(levy.perSecOutput));
  }
  void OnLevy() {
    // After a levy the rest is read from the player's state, while the rate stays as last told,
    // since only the amount has changed.
    int64_t left = StateValue(&MPlayerData::cityModule, &MCityModuleData::totalMoney);
    Officials().UpdateCollectionRes(left, Officials().OutputPreSecond());
  }
};

// The hall is loaded behind the clouds that open the map

class OfficaleRoomProcessor : public Processor {
  ListeningTable ListenModuleEvents() override { return {{this, &OfficaleRoomProcessor::OnClouds}}; }
  void OnClouds(const ME_MapStartCloudEffect& clouds) {
    // Other states of the clouds are ignored, so the loading begins when they start to play.
    if (clouds.state == StartCloudEffectStateEnum::Play) OfficaleRoomUtils::PreLoadOfficaleRoom();
  }
};

}  // namespace

ProcessorList OfficaleListModule::ListProcessors() {
  // Turned into a pointer to the base, so that it has the same type as what the Make functions
  // return.
  return New(std::unique_ptr<Processor>(std::make_unique<OfficaleListProcessor>()),
             MakeAppointmentProcessor(), MakeSoldierPostsProcessor(), MakeLevyProcessor(),
             MakeRecruitProcessor(), MakeArmyListProcessor(), MakeOfficialInfoProcessor(),
             MakeTechProcessor());
}
ProcessorList OfficaleRoomModule::ListProcessors() { return New<OfficaleRoomProcessor>(); }

}  // namespace HotFix_Project
