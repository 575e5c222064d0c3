/*
 * Gives the windows of notices their size, their movement and their end. ShowText settles text and
 * frame, the panel then places the window, and SetShowContent drops it in and starts its time.
 * PlayEndAnim lets it sink and fade, and HideWindow hands it back through HideWindowAction. A
 * window can be moved in between, which is why Height tells where it is going to rest. The
 * scrolling window has no timer: the run of its text ends it, and the next waiting text takes its
 * place.
 */
#include "ui/dialogs/NoticeWindows.h"

#include <algorithm>
#include <cmath>

#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "engine/kit/Markup.h"
#include "engine/kit/Tweener.h"
#include "ui/dialogs/ItemLook.h"

namespace HotFix_Project {

using Engine::Axis, Engine::Label, Engine::Vector3;

namespace {

// The numbers are the least and the greatest width of the text. Zeros, as for errors, let the text
// take the width it needs.
constexpr NoticeKind kinds[] = {
    {NoticeTypeEnum::SIMPLE_NOTICE, "SIMPLE_NOTICE", &NoticeParts::SimpleNotice, 600, 940},
    {NoticeTypeEnum::ICON_NOTICE, "ICON_NOTICE", &NoticeParts::IconNotice, 380, 700},
    {NoticeTypeEnum::ITEM_NOTICE, "ITEM_NOTICE", &NoticeParts::ItemNotice, 600, 940},
    {NoticeTypeEnum::TRAIN_NOTICE, "TRAIN_NOTICE", &NoticeParts::SoldierNotice, 380, 700},
    {NoticeTypeEnum::BUILDING_NOTICE, "BUILDING_NOTICE", &NoticeParts::BuildingNotice, 380, 700},
    {NoticeTypeEnum::ARMY_NOTICE, "ARMY_NOTICE", &NoticeParts::ArmyNotice, 380, 700},
    {NoticeTypeEnum::ERROR_NOTICE, "ERROR_NOTICE", &NoticeParts::ErrorNotice, 0, 0},
    {NoticeTypeEnum::SCROLLING_NOTICE, "SCROLLING_NOTICE", &NoticeParts::ScrollingNotice, 380, 700},
};

constexpr float showDuration = 3;      // seconds
constexpr float animationTime = 0.3f;  // of coming and going
constexpr float dropHeight = 30;
constexpr int32_t mostLines = 3;
constexpr float moveSpeed = 120;  // units a second, of making room
constexpr float longestMove = 0.5f;

Engine::Tween Drop(Engine::Object& object, Vector3 to) {
  return Engine::MoveLocal(object, to, animationTime).SetEase(Engine::Ease::InBack).SetSnapping();
}

void Fade(Engine::Object& object, float from, float to) {
  auto& tween = Engine::AlphaTweener::Begin(object, animationTime, to);
  tween.from = from;
  // Set at once, so that the window doesn't start out with the alpha it had before.
  tween.SetValue(from);
}

}  // namespace

const NoticeKind* NoticeKind::Find(NoticeTypeEnum type) {
  auto found = std::ranges::find(kinds, type, &NoticeKind::type);
  return found == std::end(kinds) ? nullptr : found;
}

void BaseNoticePopupWindow::InitShow(Engine::Object* object) {
  BasePanelWindow::InitShow(object);
  if (!uiObject) return;
  auto part = [&](auto& member, const char* name) {
    Engine::Object* found = uiObject->GetSingleData(name);
    using Part = std::remove_pointer_t<decltype(member.Get())>;
    member = found ? found->Get<Part>() : nullptr;
  };
  part(contentLabel, "contentLabel");
  part(bg, "bg");
  part(icon, "icon");
  part(quality, "quality");
  if (!bg) return;
  // The template's measures, from which each text starts. ShowText changes bg, and without them a
  // reused window would keep growing.
  frameHeight = bg->Height();
  frameTop = bg->topAnchor.absolute;
  frameBottom = bg->bottomAnchor.absolute;
  picture.Init(icon, {});
}

void BaseNoticePopupWindow::Dispose() {
  Reset();
  picture.Dispose();
  BasePanelWindow::Dispose();
}

void BaseNoticePopupWindow::SetShowContent(const ME_ShowNotice& notice) {
  // A window that is taken over may still have its old timer and tweens.
  Reset();
  // The time includes the dropping in.
  _handle.Call(showDuration, [this] { PlayEndAnim(); });
  _originalPos = go->LocalPosition();
  go->SetLocalPosition(_originalPos + Vector3(0, dropHeight, 0));
  _startTweener = Drop(*go, _originalPos);
  Fade(*go, 0, 1);
  ShowPicture(notice.data);
}

void BaseNoticePopupWindow::ShowText(const std::string& text) {
  constexpr int32_t air = 16;  // above and below several lines; a single one has enough
  // Measured first as a single free line, which gives the whole width and the height of one line.
  contentLabel->SetMaxLineCount(1);
  contentLabel->SetOverflowMethod(Label::Overflow::ResizeFreely);
  contentLabel->SetText(Engine::TameMarkup(text));
  const int32_t whole = contentLabel->Width(), lineHeight = contentLabel->Height();
  if (!kind.maximumWidth) {  // the frame hangs on the text
    contentLabel->SetMaxLineCount(0);
    const int32_t more = contentLabel->Height() - lineHeight;
    moreHeight = more > 0 ? more + air : 0;
    if (!bg) return;
    bg->topAnchor.absolute = frameTop + (more > 0 ? air / 2 : 0);
    bg->bottomAnchor.absolute = frameBottom - (more > 0 ? air / 2 : 0);
    return bg->UpdateAnchors();  // by its size it finds its place
  }
  const int32_t width = std::clamp(whole, isSlight ? 0 : kind.minimumWidth, kind.maximumWidth);
  // A long text takes more lines before its letters become smaller. Words leave some room at the end of each.
  const bool isBand = kind.type == NoticeTypeEnum::SCROLLING_NOTICE;
  // A width of 1500 in at most 940 gives 1650 / 940 + 1 = 2 lines. A width of 900 fits and stays
  // one line, though the sum gives 2. A width of 3000 would need 4, gets 3, and its letters
  // shrink.
  const int32_t lines =
      isBand ? 1 : std::clamp(whole * 11 / 10 / width + 1, 1, whole > width ? mostLines : 1);
  contentLabel->SetMaxLineCount(lines);
  contentLabel->SetOverflowMethod(Label::Overflow::ShrinkContent);
  contentLabel->SetSize(width, lines * lineHeight);
  // Two lines of 30 add 30 + 16 = 46 to the frame.
  moreHeight = lines > 1 ? (lines - 1) * lineHeight + air : 0;
  constexpr int32_t margins = 60;
  if (!bg || isBand) return;
  bg->SetSize(width + margins, frameHeight + moreHeight);
}

// Data of another type leave the picture as it was.
void BaseNoticePopupWindow::ShowPicture(const std::any& data) {
  using namespace Game::Meta;
  auto show = [&](const std::string& name, int32_t rank) {
    if (icon) picture.SetSpriteName(name);
    if (quality) quality->SetSpriteName(ItemLook::Frame(rank));
  };
  if (kind.type == NoticeTypeEnum::ICON_NOTICE) {
    auto* name = std::any_cast<std::string>(&data);
    show(name ? *name : "", 0);
  } else if (auto* building = std::any_cast<const MetaBuilding*>(&data)) {
    show((*building)->icon, (*building)->quality);
  } else if (auto* hero = std::any_cast<const MetaHero*>(&data)) {
    show((*hero)->icon, (*hero)->quality);
  } else if (auto* soldier = std::any_cast<const MetaSoldier*>(&data)) {
    show((*soldier)->icon, 0);
  }
}

void BaseNoticePopupWindow::PlayEndAnim() {
  _endTweener.Kill();
  _endTweener = Drop(*go, go->LocalPosition() - Vector3(0, dropHeight, 0))
                    .OnComplete({this, &BaseNoticePopupWindow::HideWindow});
  Fade(*go, 1, 0);
}

void BaseNoticePopupWindow::HideWindow() {
  // The owner comes first, as it finds the window in its queue and recycles it.
  if (HideWindowAction) HideWindowAction(*this);
  Reset();
  if (go) go->SetActive(false);
}

float BaseNoticePopupWindow::Height() const {
  // The end of a move counts before the end of the drop, so that moves which follow each other
  // quickly add up.
  if (_moveTweener.IsActive()) return _moveEndPosY;
  return _startTweener.IsActive() ? _originalPos.y : go->LocalPosition().y;
}

void BaseNoticePopupWindow::MoveDown(float distance) {
  // One that is leaving stays on its way, as its end tween is what hides it.
  if (!go || _endTweener.IsActive()) return;
  // Both are read before the tweens are killed, because Height asks which of them is active. For a
  // window at 470 that drops to 450, a distance of 50 leads to 400; the way of 70 would take 0.58
  // seconds and is cut to 0.5.
  const float from = go->LocalPosition().y, base = Height();
  _startTweener.Kill();
  _moveTweener.Kill();
  _moveEndPosY = base - distance;
  const float time = std::min(std::abs(from - _moveEndPosY) / moveSpeed, longestMove);
  _moveTweener = Engine::MoveLocal(*go, Axis::Y, _moveEndPosY, time);
}

// Leaves the run of a scrolling text alone, which SetShowContent stops itself.
void BaseNoticePopupWindow::Reset() {
  for (Engine::Tween* tween : {&_startTweener, &_endTweener, &_moveTweener}) tween->Kill();
  if (auto* fade = go ? go->Get<Engine::AlphaTweener>() : nullptr) fade->SetEnabled(false);
  _handle.Cancel();
}

// Scrolling

void ScrollingNoticeWindow::InitShow(Engine::Object* object) {
  BaseNoticePopupWindow::InitShow(object);
  if (!uiObject) return;
  startPoint = uiObject->GetSingleData("startPoint");
  endPoint = uiObject->GetSingleData("endPoint");
  Engine::Object* label = uiObject->GetSingleData("messageLabel");
  // Replaces what the base has found, so that ShowText writes into the label that runs.
  contentLabel = label ? label->Get<Label>() : nullptr;
}

void ScrollingNoticeWindow::SetShowContent(const ME_ShowNotice& notice) {
  contentLabel->object.SetActive(true);
  float width = static_cast<float>(contentLabel->Width());
  // Starts and ends one text width outside the two points. With points at 500 and -500 and a width
  // of 380, it runs from 880 to -880.
  contentLabel->object.SetLocalPosition(startPoint->LocalPosition() + Vector3(width, 0, 0));
  _scrollHandle.Kill();
  _scrollHandle = Engine::MoveLocal(contentLabel->object, Axis::X, endPoint->LocalPosition().x - width,
                                    static_cast<float>(notice.scrollTime))
                      .SetEase(Engine::Ease::Linear)
                      .OnComplete({this, &ScrollingNoticeWindow::PlayEndAnim});
}

void ScrollingNoticeWindow::PlayEndAnim() {
  NoticeGameData& data = TheNoticeData();
  // Cleared before the next one is raised, or CanShowScroll would send it back to the queue.
  data.ShowScroll = false;
  if (data.HasScroll()) {
    data.ShowBlockScroll();  // it takes this window over
  } else {
    HideWindow();
  }
}

}  // namespace HotFix_Project
