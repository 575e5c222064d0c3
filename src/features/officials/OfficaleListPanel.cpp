// The officials' hall: whoever serves the city stands there at his post. The player chooses one, and beside
// him opens the screen of that post's work. What there is to be seen in each state is a row of the table of
// views.
#include <algorithm>
#include <map>

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/DrawPanel.h"
#include "features/armies/ArmyGameData.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/OfficialItemDataWindow.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "features/resources/PropertyGameData.h"
#include "model/GameData.h"
#include "model/StateValue.h"
#include "schema/messages.h"
#include "ui/dialogs/ConfirmPanel.h"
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

enum Parts : uint32_t { Hand = 1, Recruiting = 2, Posts = 4, Official = 8 };
constexpr int32_t ofPost = -1;  // the screen of the chosen post's work

struct RoomView {
  OpenState state;
  CameraView camera;
  int32_t subPanel;
  uint32_t parts;  // exactly these are to be seen
  OpenState back;
};
constexpr RoomView views[] = {
    {OpenState::None, CameraView::DEFAULT, PanelID::PanelNone, Hand | Recruiting, OpenState::None},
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
  Ref<Object> besideTalk;  // a tap there puts away what the secretary says
  Ref<Label> recruitBtnLbl, currHeroName, currHeroLvLbl, currHeroStaminaLbl, talkLbl, talkRecruitBtnLbl,
      techToggleLbl;
  RowsOf<OfficialItemDataWindow> officaleItems;
  std::vector<Ref<UITextImageComponent>> interActiveBtns;
};

class OfficaleListPanel : public UIPanel<PanelID::OfficialListPanel, WindowOf<OfficialListParts>> {
 public:
  void Close() override;
  void GoTo(const OfficialPanelOpenData& place);
  bool IsAt(const OfficialPanelOpenData& place) const {
    return place.OfficialTypeID == post && place.state == view->state;
  }

 private:
  void InitLanguage() override;
  void AddEvent() override;
  void UpdatePanelData() override;
  void OnClickReturnBtnOrMaskAction() override;
  void OnPanelAnimHideBefore() override;
  void OnPanelAnimHideAfter() override;

  void ShowView(OpenState state);
  void Say(const std::string& words);
  void ShowTalk(bool isOffered);
  void OnTalkChosen(size_t choice);
  void RememberView() const;
  void ShowOfficial();
  void MarkPost();
  void ShowStores();
  void ChoosePost(FunctionType chosen);
  void OnPostTapped(OfficialeViewModel& tapped, Object&) { ChoosePost(tapped.OfficialType()); }
  void OnAppointed(const GcOfficialAppoint&, const CgOfficialAppoint* request);
  void OnSecretaryTapped();
  void OnRecruitsShown(const ME_UpdateOfficialPanelOpenState& event) { view = &ViewOf(event.state); }

  void OnSecond();
  void AskForStamina(FunctionType official);
  void OnRecovered(const GcRecoverStamina& answer);

  const RoomView* view = &views[0];
  int32_t subPanel = PanelID::PanelNone;
  FunctionType post = FunctionType::Train;
  struct Asked {
    int64_t next = 0, patience = 10'000;  // milliseconds
  };
  std::map<FunctionType, Asked> askedFor;  // stamina that the server has not told yet
  bool isClosing = false;
};

bool HasHero() { return GameData::Instance().HeroData->GetSelfHeroCount() > 0; }

std::string NameOf(const HeroViewModel& hero) {
  return hero.Meta() ? LocalizationManager::GetContent(hero.Meta()->name) : "";
}

const MetaHeroModel* Secretary() { return MetaHeroModel::Get(OfficaleRoomUtils::SercretaryModelID); }

void OfficaleListPanel::InitLanguage() {
  SetTexts({{window->recruitBtnLbl, "officialName002"},
            {window->talkRecruitBtnLbl, "officialName002"},
            {window->techToggleLbl, "techTitle"}});
  if (const MetaHeroModel* secretary = Secretary(); secretary && window->interActiveBtns.size() == 2)
    SetTexts({{window->interActiveBtns[0]->label, secretary->action1Name.c_str()},
              {window->interActiveBtns[1]->label, secretary->action2Name.c_str()}});
}

void OfficaleListPanel::AddEvent() {
  OfficaleRoomUtils::LoadOfficaleRoom();
  OnClick(window->handObj, [this] { ChoosePost(post); });
  OnClick(window->recruitBtn, [this] { ShowView(OpenState::RecruitPanel); });
  OnClick(window->talkRecruitBtn, [this] { ShowView(OpenState::RecruitPanel); });
  OnClick(window->besideTalk, [this] { ShowView(OpenState::None); });
  OnClick(window->changeHeroButton, [this] { ShowView(OpenState::OpenAppointment); });
  OnClick(window->techBtn, [] { PanelUtils::OpenPanel(PanelID::TechPanel); });
  OnClick(window->infoBtn,
          [this] { PanelUtils::OpenPanel(PanelID::OfficialInfoPanel, OfficialPanelOpenData{post}); });
  OnRow(window->officaleItems, &OfficaleListPanel::OnPostTapped);
  Every(1, &OfficaleListPanel::OnSecond);
  for (size_t i = 0; i < window->interActiveBtns.size(); i++)
    OnClick(window->interActiveBtns[i], [this, i] { OnTalkChosen(i); });
  // In the hall itself
  auto onPlace = [this](std::string_view place, std::function<void()> action) {
    OnClick(Ref(OfficaleRoomUtils::PlaceOf(place)), [=, this] {
      if (view->state == OpenState::None) action();
    });
  };
  onPlace("Secretary", [this] { OnSecretaryTapped(); });
  for (FunctionType official : {FunctionType::Train, FunctionType::Treatment, FunctionType::Collection})
    onPlace(ToText(static_cast<int32_t>(official)), [=, this] { ChoosePost(official); });

  OnMessage(&OfficaleListPanel::OnAppointed);
  OnMessage(&OfficaleListPanel::OnRecruitsShown);
  OnMessage(&OfficaleListPanel::OnRecovered);
  OnState({State::Player::officialModule, State::OfficialModule::officialMap, State::Any},
          &OfficaleListPanel::ShowStores);
}

void OfficaleListPanel::UpdatePanelData() {
  PanelUtils::ClosePanel(PanelID::MainUIPanel);
  std::vector<OfficialeViewModel> posts;
  for (const MetaOfficial& row : MetaOfficial::GetAll())
    if (!OfficialViewUtils::IsSkipedFunction(row.mainType)) posts.emplace_back(row);
  std::ranges::stable_sort(posts, OfficialViewModelComparer());
  if (!posts.empty()) post = posts[0].OfficialType();
  window->officaleItems.Show(posts);
  window->interactiveObj->SetActive(false);
  window->buttonAnim->Play();
  askedFor.clear();
  NetManager::Instance().Send(CgLevyAppraise{});
  if (HasHero() && Officials().GetOfficialAppointedHerosCount() == 0)
    NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("officialAllAway"));
  if (const auto* opened = OpenData<OfficialPanelOpenData>()) return GoTo(*opened);
  ShowView(OpenState::None);
}

// Who names no post that there is comes to the hall as a whole.
void OfficaleListPanel::GoTo(const OfficialPanelOpenData& place) {
  const bool namesPost = MetaOfficial::Get(static_cast<int32_t>(place.OfficialTypeID)) != nullptr;
  if (place.state == OpenState::LeftTogglesOpen)
    return namesPost ? ChoosePost(place.OfficialTypeID) : ShowView(OpenState::None);
  if (namesPost) post = place.OfficialTypeID;
  ShowView(place.state);
}

// What is to be seen

void OfficaleListPanel::ShowView(OpenState state) {
  const RoomView& next = ViewOf(state);
  if (subPanel) PanelUtils::ClosePanel(subPanel);
  view = &next;
  subPanel = next.subPanel == ofPost
                 ? OfficialViewUtils::TurnOfficialeFunctionTypeToPanelID(static_cast<int32_t>(post))
                 : next.subPanel;
  bool canAnybodyServe = Officials().GetOfficialAppointedHerosCount() > 0;
  window->handObj->SetActive(next.parts & Hand && canAnybodyServe);
  window->talkObject->SetActive(next.parts & Hand && !HasHero());
  window->besideTalk->SetActive(false);
  window->recruitBtn->SetActive(next.parts & Recruiting && HasHero());
  window->techBtn->SetActive(next.parts & Recruiting && HasHero());
  window->leftToggles->SetActive(next.parts & Posts);
  window->currHeroInfoObj->SetActive(next.parts & Official);
  window->changeHeroButton->SetActive(next.parts & Official);
  window->interactiveObj->SetActive(false);
  window->talkLbl->SetText(LocalizationManager::GetContent("officialTextBuy"));
  OfficaleRoomUtils::SwitchCamAnimState(next.camera);
  if (next.parts & Official)
    ShowOfficial();
  else if (next.parts & Hand)
    OfficaleRoomUtils::SetOfficaleModelState(false);
  if (subPanel) PanelUtils::OpenPanel(subPanel, OfficialPanelOpenData{post});
  RememberView();
}

// Who leaves a window above the hall finds it as it was.
void OfficaleListPanel::RememberView() const {
  PanelManager& manager = PanelManager::Instance();
  if (const ME_OpenCloseUI* newest = manager.NewestInHistory(); newest && newest->panelId == id)
    manager.OpenPanelHistoryHandle({{}, OpenOrClose::OPEN, id, OfficialPanelOpenData{post, view->state}});
}

// Before the ways on, which come back when he has been heard.
void OfficaleListPanel::Say(const std::string& words) {
  window->talkLbl->SetText(words);
  window->talkObject->SetActive(true);
  window->besideTalk->SetActive(HasHero());
  for (Object* way : {window->handObj.Get(), window->recruitBtn.Get(), window->techBtn.Get()})
    way->SetActive(false);
}

// A tap marks a post before it is known whether it will open.
void OfficaleListPanel::MarkPost() {
  const ItemDataList& posts = window->officaleItems->DataList();
  for (size_t i = 0; i < posts->size(); i++)
    if ((*posts)[i].As<OfficialeViewModel>()->OfficialType() == post)
      window->officaleItems->SetSelectIndex(static_cast<int32_t>(i));
}

void OfficaleListPanel::ShowOfficial() {
  const OfficialeViewModel official(*MetaOfficial::Get(static_cast<int32_t>(post)));
  MarkPost();
  OfficaleRoomUtils::LoadOfficial3DModel(official.HeroID);
  auto hero = GameData::Instance().HeroData->GetHeroById(official.HeroID);
  window->currHeroName->SetText(official.HeroMeta ? LocalizationManager::GetContent(official.HeroMeta->name)
                                                  : "");
  window->currHeroLvLbl->SetText(Format("Lv.{0}", {hero ? hero->Level : 0}));
  ShowStores();
}

// What all posts work with, and the strength of the chosen official.
void OfficaleListPanel::ShowStores() {
  window->officaleItems->Refresh(-1);
  const OfficialeViewModel official(*MetaOfficial::Get(static_cast<int32_t>(post)));
  window->currHeroStaminaLbl->SetText(Format("{0}/{1}", {official.SurplusStrength, official.MaxStrength}));
}

// A vacant post is for the best hero who has none. Whether he shall have it is asked first: he could lead an army
// instead, and the player may only have wanted to look.
void OfficaleListPanel::ChoosePost(FunctionType chosen) {
  if (Officials().SpecificOfficialHasHero(chosen)) {
    post = chosen;
    return ShowView(OpenState::LeftTogglesOpen);
  }
  MarkPost();
  const auto kind = static_cast<int32_t>(chosen);
  const std::string work = OfficialViewUtils::GetTypeName(kind);
  auto free = Officials().GetAllUnAppointedHeros();
  if (!free.empty()) {
    auto appoint = [request = CgOfficialAppoint{.officialId = kind, .heroId = free[0]->Id}] {
      NetManager::Instance().SendOnce(request);
    };
    const bool isLast = free.size() == 1 && !GameData::Instance().ArmyData->GetFirstArmyVM();
    const char* question = isLast ? "officialLastFree" : "officialAppointFree";
    return ShowDialog<ME_ConfirmPopup>(
        {.title = LocalizationManager::GetContent("officialVacantPost", work),
         .content = LocalizationManager::GetContent(
             question, NameOf(*free[0]), LocalizationManager::GetContent(MetaOfficial::Get(kind)->desc)),
         .okBtn = "officialBtnAppoint",
         .OnOkAction = [appoint](const std::any&) { appoint(); }});
  }
  // Whoever serves at another post may come.
  if (Officials().GetOfficialAppointedHerosCount() > 0) {
    post = chosen;
    return ShowView(OpenState::OpenAppointment);
  }
  ShowView(OpenState::None);
  Say(LocalizationManager::GetContent(HasHero() ? "officialNobodyFree" : "officialNobodyYet", work));
}

void OfficaleListPanel::OnAppointed(const GcOfficialAppoint&, const CgOfficialAppoint* request) {
  OfficaleRoomUtils::ShowOfficials();
  if (request) post = static_cast<FunctionType>(request->officialId);
  if (view->state == OpenState::OpenAppointment)
    NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("officialToastAlready"));
  ShowView(OpenState::LeftTogglesOpen);
}

// The secretary

void OfficaleListPanel::OnSecretaryTapped() {
  if (const MetaHeroModel* secretary = Secretary())
    OfficaleRoomUtils::PlaySecretaryInteractiveAnim(secretary->action1);
  ShowTalk(!window->interactiveObj->IsActive());
}
void OfficaleListPanel::ShowTalk(bool isOffered) {
  window->interactiveObj->SetActive(isOffered);
  const bool canAnybodyServe = Officials().GetOfficialAppointedHerosCount() > 0;
  window->handObj->SetActive(!isOffered && canAnybodyServe);
  window->talkObject->SetActive(!isOffered && !HasHero());
}
void OfficaleListPanel::OnTalkChosen(size_t choice) {
  if (const MetaHeroModel* secretary = Secretary())
    OfficaleRoomUtils::PlaySecretaryInteractiveAnim(choice == 0 ? secretary->action1 : secretary->action2);
}

// What grows by itself

void OfficaleListPanel::OnSecond() {
  ShowStores();
  for (FunctionType official : {FunctionType::Train, FunctionType::Treatment}) AskForStamina(official);
}

// The server recovers it, when it is asked after the time that a point takes. It may find that too early, or
// never hear of it: then it is asked again, more and more seldom, as the player reads each refusal.
void OfficaleListPanel::AskForStamina(FunctionType type) {
  auto official = Officials().GetOfficerInfoByOfficialType(type);
  if (!official || official->stamina.value_or(0) >= official->staminaLimit.value_or(0)) return;
  int64_t waited = (TheGameConfig().ServerTime() - official->lastRecoverTime.value_or(0)) / 1000;
  if (OfficialGameData::SecondsForVigour() >= static_cast<double>(waited)) return;
  const int64_t now = TheGameConfig().ServerTime();
  Asked& asked = askedFor[type];
  if (now < asked.next ||
      !NetManager::Instance().Send(CgRecoverStamina{.officialId = static_cast<int32_t>(type)}))
    return;
  asked.next = now + asked.patience;
  asked.patience *= 2;
}
void OfficaleListPanel::OnRecovered(const GcRecoverStamina& answer) {
  askedFor.erase(static_cast<FunctionType>(answer.officialId));
}

// The ways out

void OfficaleListPanel::OnClickReturnBtnOrMaskAction() {
  if (window->besideTalk->IsActive()) return ShowView(OpenState::None);
  if (window->interactiveObj->IsActive()) return ShowTalk(false);
  const bool isVacant =
      view->back == OpenState::LeftTogglesOpen && !Officials().SpecificOfficialHasHero(post);
  if (view->state != OpenState::None) return ShowView(isVacant ? OpenState::None : view->back);
  HidePanel();
}

void OfficaleListPanel::OnPanelAnimHideBefore() {
  if (subPanel) PanelUtils::ClosePanel(std::exchange(subPanel, PanelID::PanelNone));
  OfficaleRoomUtils::HideOfficaleSceneModel();
  if (PanelManager::Instance().GetShowPanel(PanelID::MainUIPanel))
    PanelUtils::OpenPanel(PanelID::MainUIPanel);
}

// The map waits for the event, also when something else has taken the window away.
void OfficaleListPanel::OnPanelAnimHideAfter() {
  if (!isClosing) HidePanel();
}
void OfficaleListPanel::Close() {
  isClosing = true;
  UIPanel::Close();
  isClosing = false;
}

// What the levy has gathered is known to all, whether the hall is open or not.
class OfficaleListProcessor : public UIProcessor<OfficaleListPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &OfficaleListProcessor::OnReciveLevyAppraise},
            On<GcLevy>(this, &OfficaleListProcessor::OnLevy)};
  }
  // A screen before the hall leads on to another post.
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override {
    const auto* place = std::any_cast<OfficialPanelOpenData>(&event.data);
    if (event.operateType != OpenOrClose::OPEN || !place || !panel.IsOpen() || !panel.isVisiable)
      return UIProcessor::OpenOrClosePanel(panel, event);
    auto& hall = static_cast<OfficaleListPanel&>(panel);
    if (!hall.IsAt(*place)) hall.GoTo(*place);
  }
  void OnReciveLevyAppraise(const GcLevyAppraise& levy) {
    Officials().UpdateCollectionRes(levy.currentMoney, SaturateToInt64(levy.perSecOutput));
  }
  void OnLevy() {
    int64_t left = StateValue(&MPlayerData::cityModule, &MCityModuleData::totalMoney);
    Officials().UpdateCollectionRes(left, Officials().OutputPreSecond());
  }
};

// The hall is loaded behind the clouds that open the map

class OfficaleRoomProcessor : public Processor {
  ListeningTable ListenModuleEvents() override { return {{this, &OfficaleRoomProcessor::OnClouds}}; }
  void OnClouds(const ME_MapStartCloudEffect& clouds) {
    if (clouds.state == StartCloudEffectStateEnum::Play) OfficaleRoomUtils::PreLoadOfficaleRoom();
  }
};

}  // namespace

ProcessorList OfficaleListModule::ListProcessors() {
  return New(std::unique_ptr<Processor>(std::make_unique<OfficaleListProcessor>()),
             MakeAppointmentProcessor(), MakeSoldierPostsProcessor(), MakeLevyProcessor(),
             MakeRecruitProcessor(), MakeArmyListProcessor(), MakeOfficialInfoProcessor(),
             MakeTechProcessor());
}
ProcessorList OfficaleRoomModule::ListProcessors() { return New<OfficaleRoomProcessor>(); }

}  // namespace HotFix_Project
