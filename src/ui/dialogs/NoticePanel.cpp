/*
 * Shows notices as windows that float or run across the screen, and looks for places where they
 * cover nothing that can be pressed. NoticeProcessor lets TheNoticeData decide whether a notice
 * may show, then NoticePanel takes a window from the pool, writes, places and animates it, in that
 * order, since the size decides the place and the animation starts from it. Floating windows stay
 * queued until their time is over or a newer one needs their room. The scrolling window is made
 * once and used again.
 */
#include "ui/dialogs/NoticePanel.h"

#include <algorithm>
#include <deque>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/scene/SceneObjectUtils.h"
#include "engine/draw/Camera.h"
#include "engine/input/Picker.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Style.h"
#include "engine/kit/UIRoot.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/NoticeWindows.h"
#include "ui/effects/ObjectPoolManager.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/WindowOf.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/ScreenFrame.h"
#include "ui/widgets/UITextImageComponent.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

namespace {

// Screens where somebody speaks at the foot.
constexpr int32_t speeches[] = {PanelID::GuideStoryPanel, PanelID::GuideDiaLogPanel};

class NoticePanel : public UIPanel<PanelID::NoticePanel, WindowOf<NoticeParts>> {
 public:
  void ShowNoticeWindow(const ME_ShowNotice& notice);
  void MakeRoomForCard();
  void MakeRoomForSpeech();

 protected:
  void UpdatePanelData() override;

 private:
  using Notice = std::shared_ptr<BaseNoticePopupWindow>;
  void ShowScroll(const ME_ShowNotice& notice);
  void AddNoticeToQueue(const ME_ShowNotice& notice);
  void Write(BaseNoticePopupWindow& shown, const ME_ShowNotice& notice);
  void Place(BaseNoticePopupWindow& shown, float height);
  float HeightFor(const BaseNoticePopupWindow& shown) const;
  Notice GetFreeNoticeWindow(NoticeTypeEnum type);
  Notice CreateNoticeWindow(NoticeTypeEnum type);
  void RecycleNoticeWindow(const Notice& notice);
  void OnHideNoticeWindow(BaseNoticePopupWindow& notice);

  std::deque<Notice> _noticeWindowQueue;  // floating, oldest first
  Notice _scrollingNoticeWindow;          // kept once it was made
};

class NoticeProcessor : public UIProcessor<NoticePanel> {
 public:
  void OnRegister() override;
  ListeningTable ListenModuleEvents() override {
    return {{this, &NoticeProcessor::OnShowNotice},
            {this, &NoticeProcessor::OnShowMapMenu},
            {this, &NoticeProcessor::OnOpenPanel}};
  }

 private:
  void OnShowNotice(const ME_ShowNotice& notice);
  void OnShowMapMenu(const ME_ShowMapMenu&) { Get<NoticePanel>().MakeRoomForCard(); }
  void OnOpenPanel(const ME_OpenCloseUI& panel) {
    if (panel.operateType == OpenOrClose::OPEN && std::ranges::count(speeches, panel.panelId))
      Get<NoticePanel>().MakeRoomForSpeech();
  }
};

constexpr int32_t topDepth = 999999;
constexpr size_t mostAtOnce = 2;
// Heights are the local y of a window's middle below its parent object.
constexpr float newNoticeHeight = 450, scrollingHeight = 400, distance = 50;
constexpr float speechHeight = 340;  // of what somebody says at the foot of the screen, up to his name

// The newest notice floats where it does in other windows.
void Enlarge(Engine::Object& place) {
  constexpr float widest = 1188, foot = -900;
  const float size = SizeToRead(Engine::Style::Current().sizes.text, widest);
  place.SetLocalScale(size);
  // Makes up for the scale, so that height 450 stays where it is. With a size of 1.2 the parent
  // goes to -900 - 90 = -990, and 450 in it lies at -990 + 540 = -450, the same as -900 + 450
  // without scaling.
  place.SetLocalPosition({0, foot + newNoticeHeight * (1 - size), 0});
}

// The way between the middles of two windows. Two single lines need 50; if one of them has grown
// by 60, its half is added and they need 80.
float WayBelow(const BaseNoticePopupWindow& newer, const BaseNoticePopupWindow& older) {
  return distance + static_cast<float>(newer.MoreHeight() + older.MoreHeight()) / 2;
}

float HeightOfSpeech() {
  const bool isSpoken = std::ranges::any_of(speeches, [](int32_t id) {
    // A panel that is open but not shown takes no room.
    const BaseUIPanel* speech = PanelManager::Instance().GetShowPanel(id);
    return speech && speech->IsShown();
  });
  return isSpoken ? speechHeight : 0;
}

// What can be pressed stays in sight, and the card of what was tapped on the map: also below the notice before, which
// moves down for this one. Where buttons stand on both sides of a window, a wide notice goes to its edge, or else
// to the top.
Engine::Vector2 WayToFreePlace(const Engine::Object& place, float height, Engine::Vector2 size,
                               bool mayGoAside) {
  // The result is a shift to add to the given height and the middle, not a position. It is zero if
  // the window can stay where it was meant to be.
  constexpr float step = 55, usual = 500, top = 900;
  const Engine::Camera* camera = UIUtil::UICamera();
  const Engine::Vector2 half = size / 2.0f;
  auto isPressed = [&](float x, float y) {
    const Engine::Vector3 point = place.PointToWorld({x, y, 0});
    const Engine::Object* object = Engine::PickAt(Engine::Vector2(camera->WorldToScreen(point))).object;
    return object && (object->Get<Engine::Button>() || object->Get<UITextImageComponent>() ||
                      object->Get<Engine::Slider>() || object->Get<Engine::InputField>());
  };
  auto isFree = [&](Engine::Vector2 middle) {
    // The box reaches 50 further down than the window, where the notice before will stand.
    const Engine::Vector3 low(middle - half - Engine::Vector2(0, distance), 0), high(middle + half, 0);
    if (PopupMenuManager::Instance().LiesBelow({place.PointToWorld(low), {}, place.PointToWorld(high), {}}))
      return false;
    // The last point is clamped to the far edge, so that the edges are tested as well. A box from
    // -60 to 60 is tested at -60, -5, 50 and 60.
    for (float x = low.x; x < high.x + step; x += step)
      for (float y = low.y; y < high.y + step; y += step)
        if (isPressed(std::min(x, high.x), std::min(y, high.y))) return false;
    return true;
  };
  const Engine::UIRoot& root = *UIUtil::Root();
  const float edge = place.PointToLocal(root.object.PointToWorld({root.Size().x / 2, 0, 0})).x;
  // As far to the side as leaves 16 to the screen's edge: with the edge at 800 and a half width of
  // 300 that is 484. A window too wide for this stays in the middle.
  const float aside = mayGoAside ? std::max(0.0f, edge - half.x - 16) : 0;
  // Shifts of 0 to 450 are tried in the middle, then on the left, then on the right; after that
  // 500 to 850 in the same order. A near place at the side thus wins over a far one in the middle.
  // Without a camera nothing is tried, because isPressed needs it.
  for (const auto& [low, high] : {std::pair(0.0f, usual), {usual, top}})
    for (const float x : {0.0f, -aside, aside})
      for (float more = low; camera && more < high; more += distance)
        if (isFree({x, height + more})) return {x, more};
  return Engine::Vector2(0);
}

// The lowest at which all of it is on the screen.
float LowestHeight(const BaseNoticePopupWindow& shown) {
  const Engine::UIRoot& root = *UIUtil::Root();
  const Engine::Vector3 foot = root.object.PointToWorld({0, -root.Size().y / 2, 0});
  // Half the window is added because heights mean its middle. The window must already hang on its
  // parent, in whose coordinates this is.
  return shown.go->Parent()->PointToLocal(foot).y + shown.Size().y / 2;
}

// A notice, and the one before that reaches `more` below it, lie below a window and not on its lower frame; or in the
// window, where no room is left below it and they cover nothing there.
float HeightOffFrame(const BaseNoticePopupWindow& shown, float height, float more) {
  constexpr float frame = 24, gap = 6;
  const Engine::Object& place = *shown.go->Parent();
  const float half = shown.Size().y / 2;
  std::optional<float> edge;  // of the last one, which is on top
  for (const auto* window : UIUtil::Root()->object.GetAllBelow<Engine::SpriteWidget>()) {
    if (window->SpriteName() != "window") continue;
    const Engine::Corners corners = window->WorldCorners();
    const Engine::Vector3 low = place.PointToLocal(corners[0]), high = place.PointToLocal(corners[2]);
    // Counts a window that spans the middle and whose lower edge the notices would touch. With
    // low.y at 400, a height of 450, a half of 40 and more of 60, they reach from 350 to 490, so
    // it does.
    if (low.x < 0 && high.x > 0 && height - half - more < low.y + frame && height + half > low.y)
      edge = low.y;
  }
  if (!edge) return height;
  // In the same example, below is 400 - 6 - 40 = 354, and inside is 400 + 24 + 6 + 40 + 60 = 530,
  // which leaves room above the frame for the notice before as well.
  const float below = *edge - gap - half, inside = *edge + frame + gap + half + more;
  const bool hasRoom = below - more > LowestHeight(shown) + HeightOfSpeech();
  // While a text scrolls, the place below the window isn't taken, as that text has its own height
  // near there.
  if (hasRoom && !TheNoticeData().ShowScroll) return below;
  // Any shift means that something is in the way inside. Then the given height stays, and Place
  // searches on from it.
  return WayToFreePlace(place, inside, shown.Size(), false) == Engine::Vector2(0) ? inside : height;
}

void NoticeProcessor::OnRegister() { NetManager::Instance().ShowErrorNotice = NoticeUtils::ShowErrorNotice; }

void NoticeProcessor::OnShowNotice(const ME_ShowNotice& notice) {
  NoticeGameData& data = TheNoticeData();
  bool isScrolling = notice.noticeType == NoticeTypeEnum::SCROLLING_NOTICE;
  // After a no there is nothing left to do here: the notice is queued already, or dropped. Alerts
  // pass the same question as floating notices, so they wait with them.
  if (isScrolling ? data.CanShowScroll(notice) : data.CanShowNotice(notice))
    Get<NoticePanel>().ShowNoticeWindow(notice);
}

void NoticePanel::UpdatePanelData() { window->UIRootPanel()->SetDepth(topDepth); }

void NoticePanel::ShowNoticeWindow(const ME_ShowNotice& notice) {
  if (notice.noticeType == NoticeTypeEnum::NONE_NOTICE) return;
  // Handled before the window is looked at, because an alert is shown by a panel of its own.
  if (notice.noticeType == NoticeTypeEnum::CONFIREM_NOTICE) {
    return ShowDialog<ME_AlertPopup>(
        {.title = notice.title, .content = notice.content, .showMask = AlertPanelOpenData::SHOW_INFO_OK});
  }
  if (!window) return;  // it is still loading
  // A jump on the map closes all windows, this one too.
  if (!isVisiable) Open();
  // Other windows of the same depth may have come since.
  window->go->SetAsLastSibling();
  if (notice.noticeType == NoticeTypeEnum::SCROLLING_NOTICE) {
    ShowScroll(notice);
  } else {
    AddNoticeToQueue(notice);
  }
}

// Has to come before Place, which measures by the parent and the size that are set here.
void NoticePanel::Write(BaseNoticePopupWindow& shown, const ME_ShowNotice& notice) {
  Engine::Object& place = notice.is3DUITopNotice ? *window->UI3dNoticeObj : *window->UI2dNoticeObj;
  Enlarge(place);
  Engine::AttachChild(place, *shown.go);
  // Set before ShowText, which gives a slight notice no minimum width.
  shown.isSlight = std::any_cast<SlightNotice>(&notice.data);
  shown.ShowText(notice.content);
}

void NoticePanel::Place(BaseNoticePopupWindow& shown, float height) {
  // A slight notice has a fixed place, so it neither searches for room nor takes part in the
  // moving of the others.
  if (shown.isSlight) {
    shown.go->SetPosition(window->besideEnergy->Position());
    return shown.go->SetActive(true);
  }
  const Engine::Vector2 way = WayToFreePlace(*shown.go->Parent(), height, shown.Size(), true);
  shown.go->SetLocalPosition({way.x, height + way.y, 0});
  shown.go->SetActive(true);
}

void NoticePanel::AddNoticeToQueue(const ME_ShowNotice& notice) {
  // The flag wins over the type: a simple notice marked as an error gets the error window.
  Notice shown = GetFreeNoticeWindow(notice.errorNotice ? NoticeTypeEnum::ERROR_NOTICE : notice.noticeType);
  if (!shown) return;
  Write(*shown, notice);
  Place(*shown, HeightFor(*shown));
  // Takes the present position as the end of the drop, so the window must have been placed.
  shown->SetShowContent(notice);
  LayerUtils::SetLayer(shown->go, LayerUtils::LAYER_UIKIT, false);
  for (const Notice& older : _noticeWindowQueue) {
    if (shown->isSlight || older->isSlight) continue;
    // With the same x the new one stands in the same column, and the older is lined up below it.
    // Otherwise the older goes down from its own place.
    const bool isAbove = shown->go->LocalPosition().x == older->go->LocalPosition().x;
    const float free = (isAbove ? shown : older)->Height() - WayBelow(*shown, *older);
    // Never below the screen's edge. If both are single lines meant for 450, the older gets 400
    // and moves down by 50. If the new one had to go up to 600, the older is due at 550, and the
    // distance of -100 lifts it.
    older->MoveDown(older->Height() - std::max(free, LowestHeight(*older)));
  }
  _noticeWindowQueue.push_back(std::move(shown));
}

// The one before has room below it, where several lines would reach over the screen's edge.
float NoticePanel::HeightFor(const BaseNoticePopupWindow& shown) const {
  constexpr float air = 8;
  float height = newNoticeHeight, more = 0;
  // GetFreeNoticeWindow has left at most one window here, so `more` belongs to that one.
  for (const Notice& older : _noticeWindowQueue) {
    if (older->isSlight) continue;
    const float way = WayBelow(shown, *older);
    // Lifts the new one until the older, at its lowest, still fits below it.
    height = std::max(height, LowestHeight(*older) + air + way);
    // How far the older reaches below the new one's lower edge. With a way of 50, an older window
    // 100 high and a new one 80 high, that is 50 + 10 = 60.
    more = way + (older->Size().y - shown.Size().y) / 2;
  }
  return HeightOffFrame(shown, height + HeightOfSpeech(), more);
}

// It has opened where they are. They move up together.
void NoticePanel::MakeRoomForCard() {
  // Searched from the back, where the newest is; slight ones are passed over.
  const auto newest = std::ranges::find(_noticeWindowQueue.rbegin(), _noticeWindowQueue.rend(), false,
                                        [](const Notice& notice) { return notice->isSlight; });
  if (newest == _noticeWindowQueue.rend()) return;
  const Engine::Object& place = *(*newest)->go;
  const float way = WayToFreePlace(*place.Parent(), place.LocalPosition().y, (*newest)->Size(), false).y;
  // A negative distance moves up. They share the way found for the newest, which keeps the
  // distances between them.
  for (const Notice& shown : _noticeWindowQueue)
    if (way > 0 && !shown->isSlight) shown->MoveDown(-way);
}

void NoticePanel::MakeRoomForSpeech() {
  // The limit is 340 + 400 = 740. A notice at 450 rises to 790, and one that was placed at 790
  // because of a speech isn't lifted twice.
  for (const Notice& shown : _noticeWindowQueue)
    if (!shown->isSlight && shown->go->LocalPosition().y < speechHeight + scrollingHeight)
      shown->MoveDown(-speechHeight);
}

void NoticePanel::ShowScroll(const ME_ShowNotice& notice) {
  if (!_scrollingNoticeWindow) _scrollingNoticeWindow = CreateNoticeWindow(notice.noticeType);
  if (!_scrollingNoticeWindow) return;
  // From now on CanShowScroll queues further texts, until the window's PlayEndAnim clears this.
  TheNoticeData().ShowScroll = true;
  Write(*_scrollingNoticeWindow, notice);
  Place(*_scrollingNoticeWindow, scrollingHeight + HeightOfSpeech());
  _scrollingNoticeWindow->SetShowContent(notice);
}

NoticePanel::Notice NoticePanel::GetFreeNoticeWindow(NoticeTypeEnum type) {
  if (_noticeWindowQueue.size() >= mostAtOnce) {
    Notice oldest = std::move(_noticeWindowQueue.front());
    _noticeWindowQueue.pop_front();
    // A window of the same type is taken over as it is, without the pool. SetShowContent stops
    // what still runs in it.
    if (oldest->kind.type == type) return oldest;
    // A timer or tween left running could hide the window after the pool has lent it out again.
    oldest->Reset();
    oldest->go->SetActive(false);
    RecycleNoticeWindow(oldest);
  }
  return CreateNoticeWindow(type);
}

NoticePanel::Notice NoticePanel::CreateNoticeWindow(NoticeTypeEnum type) {
  const NoticeKind* kind = NoticeKind::Find(type);
  Engine::Object* original = kind ? (window.get()->*kind->original).Get() : nullptr;
  if (!original) return nullptr;
  auto lent = ObjectPoolManager::Instance().Spawn(id, kind->name, original);
  Notice notice;
  // A recycled object brings its window along in obj, so its parts need not be looked up again.
  if (auto* kept = std::any_cast<Notice>(&lent->obj)) {
    notice = *kept;
  } else {
    notice = type == NoticeTypeEnum::SCROLLING_NOTICE ? std::make_shared<ScrollingNoticeWindow>(*kind)
                                                      : std::make_shared<BaseNoticePopupWindow>(*kind);
    notice->InitShow(lent->go);
  }
  // Set on each loan, since RecycleNoticeWindow takes it away.
  notice->HideWindowAction = {this, &NoticePanel::OnHideNoticeWindow};
  return notice;
}

void NoticePanel::RecycleNoticeWindow(const Notice& notice) {
  notice->HideWindowAction = nullptr;
  ObjectPoolManager::Instance().Recycle(id, notice->kind.name, notice->go, notice);
}

void NoticePanel::OnHideNoticeWindow(BaseNoticePopupWindow& notice) {
  auto shown = std::ranges::find(_noticeWindowQueue, &notice, &Notice::get);
  if (shown == _noticeWindowQueue.end()) return;  // the scrolling one stays ours
  // Moved out before the erase, so that the window keeps an owner while its own HideWindow is
  // still running.
  Notice held = std::move(*shown);
  _noticeWindowQueue.erase(shown);
  RecycleNoticeWindow(held);
}

}  // namespace

ProcessorList NoticeModule::ListProcessors() { return New<NoticeProcessor>(); }

}  // namespace HotFix_Project
