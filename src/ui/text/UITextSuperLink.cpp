/*
 * Turns a text into a marked-up one whose links can be tapped. UpdateShowText sends it through
 * UpdateShowInfo, which finds the links of the added kinds, wraps them in markup and notes where
 * each one lies in the result. A press or tap becomes a point in the label's own space, LinksAt
 * compares it with the areas the label gives for those places, and the answer feeds the highlight
 * or the actions. The noted places therefore hold only while the label shows the text that was set
 * through here.
 */
#include "ui/text/UITextSuperLink.h"

#include <span>

#include "engine/base/Pattern.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/Touching.h"

namespace HotFix_Project {

using Engine::Label, Engine::Object, Engine::Pattern, Engine::TouchEvents, Engine::Vector2, Engine::Vector3;

namespace {

constexpr Engine::Color selectColor{1, 0.8745098f, 0.5529412f, 0.5f};
constexpr float fingerMargin = 12;  // units beside a link that still count, less than to the next line

struct LinkKind {
  LinkMatchTypeEnum type;
  Pattern pattern;  // shows as its last group
  const char *before, *after;
};

// Numbers reach to 1499 and are no part of longer ones. An address ends before Chinese letters and before the
// sentence's own marks.
std::span<const LinkKind> LinkKinds() {
  using enum LinkMatchTypeEnum;
  constexpr const char *on = "[u][0033FF]", *off = "[-][/u] ";
  static const LinkKind kinds[] = {
      {POS_MATCH,
       Pattern(R"((?<![0-9])((?:1[0-4][0-9]{2}|[0-9]{1,3})[,，](?:1[0-4][0-9]{2}|[0-9]{1,3}))(?![0-9]))"), on,
       off},
      {URI_MATCH, Pattern(R"((?i)(?<!\[url=)(https?://[a-z0-9\-._~:/?#@!$&()*+,;=%]*[a-z0-9/_=&%#+\-]))"), on,
       off},
      {TECH_ATTRIBUTE_MATCH, Pattern(R"(<tech\b[^>]*>(\s*.*?)</tech>)"), "", ""},
  };
  return kinds;
}

struct Found {
  const LinkKind* kind;
  Pattern::Match match;
};

// In the order of the text. Of two that overlap the first one counts.
std::vector<Found> FindLinks(std::string_view text, const std::vector<LinkMatchTypeEnum>& wanted) {
  std::vector<Found> all;
  for (const LinkKind& kind : LinkKinds())
    if (std::ranges::find(wanted, kind.type) != wanted.end())
      for (Pattern::Match& match : kind.pattern.FindAll(text)) all.push_back({&kind, std::move(match)});
  // Matches arrive kind by kind, so they are sorted by start before overlaps go. An address that
  // contains 12,34 starts before that pair: with both kinds wanted, the address stays and the pair
  // is dropped.
  std::ranges::stable_sort(all, {}, [](const Found& found) { return found.match.start; });
  size_t end = 0;
  std::erase_if(all, [&](const Found& found) {
    if (found.match.start < end) return true;
    end = found.match.End();
    return false;
  });
  return all;
}

}  // namespace

UITextSuperLink::UITextSuperLink(Label* text) : label(text) {
  if (!label) return;
  label->SetSupportEncoding(true);
  const auto* collider = label->object.Get<Engine::BoxCollider>();
  if (!collider || !collider->IsEnabled()) {  // off: an earlier link's
    // Stays off until UpdateShowText finds a use for touches. A collider that was already on is
    // left as it is, here and in Dispose.
    ownCollider = &Engine::MakeTouchable(*label);
    ownCollider->SetEnabled(false);
  }
  TouchEvents& events = TouchEvents::Of(label->object);
  events.Click.Add({this, &UITextSuperLink::OnClickText});
  events.Press.Add({this, &UITextSuperLink::OnPressText});
}

void UITextSuperLink::Dispose() {
  // Empties the map that a running OnClickText may still hold, so that the links left in its loop
  // find no action.
  actions->clear();
  if (!label) return;
  ShowSelected(nullptr);
  if (ownCollider) ownCollider->SetEnabled(false);
  if (TouchEvents* events = label->object.Get<TouchEvents>()) {
    events->Click.Remove({this, &UITextSuperLink::OnClickText});
    events->Press.Remove({this, &UITextSuperLink::OnPressText});
  }
}

Label* UITextSuperLink::Text() const { return label; }

void UITextSuperLink::AddLinkMatch(LinkMatchTypeEnum kind) {
  bool isKnown = std::ranges::find(LinkKinds(), kind, &LinkKind::type) != LinkKinds().end();
  if (!isKnown || std::ranges::find(kinds, kind) != kinds.end()) return;
  kinds.push_back(kind);
  // A text without links equals its own marked-up form, and UpdateShowInfo would hand it back
  // before looking for the new kind. The copy below keeps the argument apart from originText,
  // which UpdateShowText overwrites.
  lastShowText.clear();
  if (!originText.empty()) UpdateShowText(std::string(originText));
}

void UITextSuperLink::AddLinkMatchAction(LinkMatchTypeEnum kind, LinkAction action) {
  AddLinkMatch(kind);
  (*actions)[kind].Add(std::move(action));
}
void UITextSuperLink::RemoveLinkMatchAction(LinkMatchTypeEnum kind, const LinkAction& action) {
  (*actions)[kind].Remove(action);
}

void UITextSuperLink::UpdateShowText(std::string_view text) {
  ShowSelected(nullptr);
  originText = text;
  std::string marked = UpdateShowInfo(text);
  if (label) label->SetText(marked);
  if (ownCollider) ownCollider->SetEnabled(!links.empty() || OnClickAction);
}

std::string UITextSuperLink::UpdateShowInfo(std::string_view text) {
  // Text that is already marked up passes through, or its links would be wrapped a second time;
  // the noted links still fit it.
  if (!text.empty() && text == lastShowText) return lastShowText;
  links.clear();
  std::string shown;
  size_t from = 0;
  for (const auto& [kind, match] : FindLinks(text, kinds)) {
    shown += std::string(text.substr(from, match.start - from)) + kind->before;
    // Taken after the opening markup: "Go 12,34" as a POS_MATCH gives 3 + 11 = 14 for the start
    // and 19 for the end. The link keeps match[0], so a tech link is told with its tags although
    // only match[1] shows.
    const auto start = static_cast<int32_t>(shown.size());
    shown += match[1];
    links.push_back({kind->type, std::string(match[0]), start, static_cast<int32_t>(shown.size())});
    shown += kind->after;
    from = match.End();
  }
  shown += text.substr(from);
  lastShowText = shown;
  return shown;
}

// Touches

Vector2 UITextSuperLink::TouchedPoint() const {
  const Object& object = label->object;
  Engine::Ray ray = Engine::CurrentTouch().CurrentRay();
  // A touch is only a ray; the point is where it meets the label's plane, brought into local space
  // for LinksAt.
  Engine::Plane plane = Engine::Plane::Through(object.Rotation() * Vector3(0, 0, -1), object.Position());
  return Vector2(object.PointToLocal(ray.At(plane.Hit(ray))));
}

std::vector<TextLink> UITextSuperLink::LinksAt(Vector2 point) const {
  std::vector<TextLink> touched;
  // Shrinks with each nearer area, so the nearest link wins, and of equally near ones the earlier.
  // A touch 8 units beside a link counts, one 12 units away does not.
  float least = fingerMargin;
  for (const TextLink& link : links) {
    std::vector<Engine::Vertex> areas;  // one on each line
    label->PrintOverlay(link.start, link.end, nullptr, &areas, {}, {});
    for (size_t i = 0; i + 3 < areas.size(); i += 4) {
      // The first and third of four vertices are opposite corners. Clamping between them gives the
      // nearest spot of the area, which is the point itself when it lies inside.
      Vector2 nearest = glm::clamp(point, Vector2(areas[i].position), Vector2(areas[i + 2].position));
      float way = glm::distance(point, nearest);
      if (way >= least) continue;
      least = way;
      touched = {link};
    }
  }
  return touched;
}

void UITextSuperLink::OnClickText(Object& object) {
  if (!label) return;
  const auto held = actions;  // one of them may end this, and with it the others
  bool isTaken = false;
  for (const TextLink& link : LinksAt(TouchedPoint())) {
    const auto action = (*held)[link.kind];
    // Noted before the call: if the action ends this object, isTaken is already true and the
    // member OnClickAction is not read afterwards.
    isTaken |= !action.Empty();
    action(link.text);
  }
  if (!isTaken) OnClickAction(object);
}

void UITextSuperLink::OnPressText(Object&, bool pressed) {
  if (!label) return;
  std::vector<TextLink> touched = pressed ? LinksAt(TouchedPoint()) : std::vector<TextLink>();
  ShowSelected(touched.empty() ? nullptr : &touched.back());
}

void UITextSuperLink::ShowSelected(const TextLink* link) {
  if (!highlight) {
    if (!link) return;
    highlight = &Engine::AddChild<Engine::TextureWidget>(label->object, "Input Highlight");
    highlight->object.layer = label->object.layer;
    highlight->SetTexture(&Engine::Texture::White());
    highlight->SetDepth(label->Depth() - 1);  // behind the letters, before what stands behind them
  }
  highlight->object.SetActive(link);
  if (!link) return;
  // Captures copies, as link may point into OnPressText's local list, which is gone once that
  // returns, while the fill stays set.
  highlight->onCustomFill = [text = label, start = link->start, end = link->end](
                                Engine::Widget&, std::vector<Engine::Vertex>& vertices) {
    if (text) text->PrintOverlay(start, end, nullptr, &vertices, {}, selectColor);
  };
  highlight->MarkAsChanged();
}

}  // namespace HotFix_Project
