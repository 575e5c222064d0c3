/*
 * Keeps the lines of a chat room in a deque and lets a wrapping list show them through reused row
 * objects. The list counts downwards from 0: the line at index has the real index -(removeCount +
 * index), and its extra height is stored under removeCount + index. As removeCount grows by one
 * whenever the front line goes, the numbers of the remaining lines don't change. Refresh and Add
 * update lines, heights and range in that order; the list then calls OnInitializItem to fill rows.
 * Scroll events keep track of whether the reader is at the end.
 */
#include "features/chat/ChatContentGrid.h"

#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Timer.h"
#include "schema/messages/chat.h"

namespace HotFix_Project {

using namespace Engine;

// The parts of a row object, and the line that it shows now.
struct ChatContentGrid::ChatRow {
  ChatRow(ChatContentGrid& grid, Object& row);
  void Set(const ChatLine& line, bool isFromElsewhere);
  void SetLayout(const Places& places);

  ChatLine data;
  Ref<Widget> outer;
  Ref<Object> avatarBG, transSp, hasTrans;
  Ref<SpriteWidget> contentBG, avatar, elsewhere;
  Ref<Label> name, content, time;
};

ChatContentGrid::ChatRow::ChatRow(ChatContentGrid& grid, Object& row)
    : outer(row.Get<Widget>()),
      avatarBG(row.FindChild("AvatarBG")),
      transSp(row.FindChild("TranslateMark")),
      hasTrans(row.FindChild("HasTranslate")),
      contentBG(row.FindChild("Content/BG")->Get<SpriteWidget>()),
      avatar(row.FindChild("AvatarBG/Avatar")->Get<SpriteWidget>()),
      elsewhere(row.FindChild("AvatarBG/Elsewhere")->Get<SpriteWidget>()),
      name(row.FindChild("Name")->Get<Label>()),
      content(row.FindChild("Content")->Get<Label>()),
      time(row.FindChild("Time")->Get<Label>()) {
  // Text has to wrap at the same width as in contentSample, or the measured heights wouldn't fit
  // the rows.
  content->SetOverflowWidth(grid.contentSample->OverflowWidth());
  // The handlers are set once, but read data at the time of the tap, so a reused row answers for
  // the line it shows now. Places are looked up then too, since they shift when lines are inserted
  // or dropped.
  TouchEvents::Of(*avatarBG).Click.Set([this, &grid](Object&) { grid.OnClickChatContent(data->id); });
  TouchEvents::Of(contentBG->object).Click.Set([this, &grid](Object&) {
    grid.OnClickCopy(grid.IndexOf(data));
  });
  TouchEvents::Of(*transSp).Click.Set([this, &grid](Object&) { grid.ClickTrans(grid.IndexOf(data)); });
}

void ChatContentGrid::ChatRow::Set(const ChatLine& line, bool isFromElsewhere) {
  data = line;
  avatar->SetSpriteName(line->avatar);
  name->SetText(line->name);
  content->SetText(line->content);
  time->SetText(line->time);
  transSp->SetActive(!line->isTranslate);
  hasTrans->SetActive(line->isTranslate);
  elsewhere->object.SetActive(isFromElsewhere);
  elsewhere->SetSpriteName(line->room == ChatRoomType::ALLIANCE ? "alliance" : "map");
}

// Reads data, so Set has to come first. Own lines are laid out as the mirror image of others.
void ChatContentGrid::ChatRow::SetLayout(const Places& places) {
  const bool isMine = data->isMine;
  const Pivot pivot = isMine ? Pivot::TopRight : Pivot::TopLeft;
  const Alignment outwards = isMine ? Alignment::Right : Alignment::Left;
  for (const Ref<Label>& label : {name, content, time}) label->SetRawPivot(pivot);
  name->SetAlignment(outwards);
  time->SetAlignment(outwards);
  // The text itself reads from the left on both sides; only name and time are aligned outwards.
  content->SetAlignment(Alignment::Left);
  contentBG->SetSpriteName(isMine ? "lt_common_qipao_2" : "lt_common_qipao_1");

  // The time and the button stand beside what they are anchored to, towards the middle.
  auto stand = [isMine](UIRect& part, int32_t from, int32_t to) {
    // With 10 and 300, the time spans 10 to 300 right of its anchor's right edge for others, and
    // -300 to -10 from the left edge for own lines. Negating also swaps the two ends, so left
    // stays smaller than right.
    part.leftAnchor.relative = part.rightAnchor.relative = isMine ? 0 : 1;
    part.leftAnchor.absolute = isMine ? -to : from;
    part.rightAnchor.absolute = isMine ? -from : to;
    part.UpdateAnchors();
  };
  // The width is used below to place own lines, so the anchors are brought up to date first.
  outer->UpdateAnchors();
  auto put = [&](Object& part, float x) {
    Vector3 place = part.LocalPosition();
    part.SetLocalPosition({isMine ? static_cast<float>(outer->Width()) - x : x, place.y, place.z});
  };
  put(*avatarBG, places.x);
  put(name->object, places.y);
  put(content->object, places.z);
  stand(*time, 10, 300);
  for (const Ref<Object>& mark : {transSp, hasTrans}) stand(*mark->Get<UIRect>(), 38, 82);
}

void ChatContentGrid::OnCreate() {
  scrollView->onDragStarted.Add({this, &ChatContentGrid::OnStartMove});
  scrollView->Panel()->ClipMoved.Add({this, &ChatContentGrid::OnMoving});
  if (emptyHint) hintPlace = emptyHint->LocalPosition();
  wrapContent->onInitializeItem = [this](Object& item, int32_t, int32_t realIndex) {
    OnInitializItem(item, realIndex);
  };
}
void ChatContentGrid::OnDestroy() {
  // Without a scrollView there is nothing to detach from.
  if (!scrollView) return;
  scrollView->onDragStarted.Remove({this, &ChatContentGrid::OnStartMove});
  scrollView->Panel()->ClipMoved.Remove({this, &ChatContentGrid::OnMoving});
}

void ChatContentGrid::Refresh(const std::vector<ChatLine>& lines, bool scrollEnd) {
  contents.assign(lines.begin(), lines.end());
  // Heights are stored by removeCount + index, so restarting the count goes together with
  // forgetting the old heights.
  removeCount = 0;
  // One letter gives the height of a single line. This has to precede MeasureFrom, which stores
  // only what a text needs beyond it.
  contentSample->SetText("W");
  baseContentHeight = contentSample->Height();
  wrapContent->ForgetDeltaSizes();
  MeasureFrom(0);
  wrapContent->maxIndex = 0;
  // Three lines span 0 to -2. An empty list would give 1, hence the limit of 0; OnInitializItem
  // hides the row for it.
  wrapContent->minIndex = std::min(0, 1 - static_cast<int32_t>(contents.size()));
  if (emptyHint) emptyHint->SetActive(contents.empty());
  scrollEnd ? wrapContent->ReloadAndScrollEnd(true) : wrapContent->ReloadData();
  // Nothing else scrolls back from where the last ones ended.
  if (contents.empty()) scrollView->MoveRelative(Vector3(scrollView->Panel()->ClipOffset(), 0));
}

void ChatContentGrid::Add(const ChatLine& line, bool scrollEnd, bool wasMissed) {
  // Asked before the line goes in, because the new line itself moves the end away from the view.
  const bool follows = scrollEnd || IsScrollAtTheEnd();
  auto index = static_cast<int32_t>(contents.size());
  while (wasMissed && index > 0 && contents[index - 1]->timeStamp > line->timeStamp) index--;
  // A missed line goes behind those with the same or an earlier time: with 10, 20 and 30 present,
  // another 20 lands between 20 and 30.
  contents.insert(contents.begin() + index, line);
  if (emptyHint) emptyHint->SetActive(false);
  // Every line behind the new one has moved up by one number, so their heights are stored again
  // too.
  MeasureFrom(index);
  if (std::ssize(contents) > maxChatSave) Drop();
  // With 2 lines dropped and 5 left, the range is -2 to -6.
  wrapContent->maxIndex = -removeCount;
  wrapContent->minIndex = 1 - removeCount - static_cast<int32_t>(contents.size());
  // When the line went in further up, rows already on view may stand for other lines now and are
  // filled again.
  if (contents.back() != line) wrapContent->RefreshCurrentItem(false);
  scrollView->CalculateVirtualBound();
  if (wrapContent->object.ChildCount() >= std::ssize(contents)) wrapContent->ResetChildPositions();
  wrapContent->ResizeDragBackground();
  if (follows) wrapContent->ScrollEnd();
}

// One for each new line, but not from under a reader's eyes.
void ChatContentGrid::Drop() {
  const auto& shown = wrapContent->current;
  // The oldest line stays while the first current row shows it and the reader isn't at the end.
  // Each Add drops one line at most, so the list can remain longer than maxChatSave until the next
  // Refresh.
  if (!shown.empty() && -shown.front().realIndex <= removeCount && !IsScrollAtTheEnd()) return;
  // Takes back the extra height under the old number of the front line; only then does the count
  // go up.
  wrapContent->UpdateDeltaSize(removeCount++, 0);
  contents.pop_front();
}

// Hardly anything lies below the view, next to all that is out of it, or all of it fits.
bool ChatContentGrid::IsScrollAtTheEnd() {
  if (!scrollView->ShouldMove()) return true;
  const Bounds& content = scrollView->ContentBounds();
  const Vector4 view = scrollView->Panel()->ClearArea();
  const float above = content.Maximum().y - view.w, below = view.y - content.Minimum().y;
  // With 4000 units out of view, up to 80 below still count as the end. The floor of 1 allows for
  // rounding when little is hidden.
  return below < std::max(1.0f, 0.02f * (above + below));
}

void ChatContentGrid::OnMoving(DrawPanel& panel) {
  // However the view finds its place, that nothing has been said stands in its middle.
  if (emptyHint) emptyHint->SetLocalPosition(hintPlace + Vector3(panel.ClipOffset(), 0));
  // A view of new height has moved without the reader's doing. Until Update has noted that height,
  // wasAtTheEnd keeps its old value, which Update needs.
  if (panel.ViewSize().y != viewHeight) return;
  wasAtTheEnd = IsScrollAtTheEnd();
  // Only a drag that reaches the end is reported, and only once, as the flag is cleared before the
  // event.
  if (!drag || !wasAtTheEnd) return;
  drag = false;
  OnScrollAtTheEnd();
}

// Whoever was at the end stays there when the window is turned.
void ChatContentGrid::Update() {
  const float height = scrollView->Panel()->ViewSize().y;
  // The new height is noted in any case, so one change causes one scroll at most.
  if (std::exchange(viewHeight, height) != height && wasAtTheEnd)
    CallAfter(this, 0, [this] { ScrollToTheEnd(); });
}

void ChatContentGrid::OnInitializItem(Object& item, int32_t realIndex) {
  // Undoes the numbering: with 2 lines dropped, real index -5 is the line at 3. The list may ask
  // for places outside the deque, whose rows are hidden.
  const int32_t index = -realIndex - removeCount;
  const bool isShown = index >= 0 && index < std::ssize(contents);
  item.SetActive(isShown);
  if (!isShown) return;
  // A row object's parts are looked up and its handlers set only the first time it is used.
  std::shared_ptr<ChatRow>& row = rows[&item];
  if (!row) row = std::make_shared<ChatRow>(*this, item);
  const ChatLine& line = contents[index];
  row->Set(line, room != ChatRoomType::SYSTEM && line->room != room);
  row->SetLayout(line->isMine ? minePosXConfig : oppositePosXConfig);
  // Has to follow Set, as the label's height depends on its text. With a base of 150, a text 90
  // high and 30 for one line, the row is 210 high.
  row->outer->SetHeight(baseHeight + row->content->Height() - baseContentHeight);
}

void ChatContentGrid::MeasureFrom(int32_t index) {
  for (; index < std::ssize(contents); index++)
    wrapContent->UpdateDeltaSize(removeCount + index, CalRealDeltaHeight(contents[index]->content));
}

// What surely takes one line isn't measured.
int32_t ChatContentGrid::CalRealDeltaHeight(const std::string& text) {
  constexpr int32_t shortText = 27;
  // At font size 20 the width has to be at least 540 for this shortcut. The bytes are compared
  // first because UTF-16 never takes more units than UTF-8 takes bytes, so most short texts
  // needn't be counted.
  bool isShort = contentSample->OverflowWidth() >= shortText * contentSample->FontSize() &&
                 (text.size() <= shortText || Utf16Length(text) <= shortText);
  // A line break makes even a short text higher, so it is measured.
  if (isShort && text.find('\n') == std::string::npos) return 0;
  contentSample->SetText(text);
  return contentSample->Height() - baseContentHeight;
}

// Gives the size of the deque for a line that isn't there, such as one dropped while a row still
// holds it. Has and ClickTrans rely on that.
int32_t ChatContentGrid::IndexOf(const ChatLine& line) const {
  return static_cast<int32_t>(std::ranges::find(contents, line) - contents.begin());
}

void ChatContentGrid::ClickTrans(int32_t index) {
  if (index < 0 || index >= std::ssize(contents)) return;
  constexpr const char* mark = "=================================";
  ChatContent& line = *contents[index];
  line.isTranslate = true;
  line.content += Format("\n{0}{1}{0}", {mark, LocalizationManager::GetContent("翻译后")});
  // The longer text needs its new height stored before the rows are refreshed.
  wrapContent->UpdateDeltaSize(removeCount + index, CalRealDeltaHeight(line.content));
  wrapContent->RefreshCurrentItem(true);
}

void ChatContentGrid::Describe(Fields& fields) {
  fields("scrollView", scrollView);
  fields("wrapContent", wrapContent);
  fields("contentSample", contentSample);
  fields("emptyHint", emptyHint);
  fields("baseHeight", baseHeight);
  fields("oppositePosXConfig", oppositePosXConfig);
  fields("minePosXConfig", minePosXConfig);
}

}  // namespace HotFix_Project
