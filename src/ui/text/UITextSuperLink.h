// Makes links of what a text names, such as places on the map, and tells what is tapped.
//
//   link = std::make_unique<UITextSuperLink>(bodyLabel);
//   link->AddLinkMatchAction(LinkMatchTypeEnum::URI_MATCH, [](const std::string& url) { OpenAddress(url); });
//   link->UpdateShowText(mail.body);
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"
#include "engine/kit/SpriteWidget.h"

namespace Engine {
class BoxCollider;
class Label;
}  // namespace Engine

namespace HotFix_Project {

enum class LinkMatchTypeEnum : int32_t {
  NONE_MATCH,
  POS_MATCH,            // "123,456": a place on the map
  URI_MATCH,            // "https://example.com"
  TECH_ATTRIBUTE_MATCH  // "<tech>Attack</tech>", which shows without its tags
};

// Where a link shows in the marked-up text, in bytes, and how it was written.
struct TextLink {
  LinkMatchTypeEnum kind;
  std::string text;
  int32_t start, end;
};

class UITextSuperLink {
 public:
  using LinkAction = Engine::Callback<const std::string&>;  // told the link as it was written

  explicit UITextSuperLink(Engine::Label* text);
  virtual ~UITextSuperLink() { Dispose(); }
  UITextSuperLink(const UITextSuperLink&) = delete;

  // Only links of the kinds that were added show as such. An action adds its kind, which stays without it.
  void AddLinkMatch(LinkMatchTypeEnum kind);
  void AddLinkMatchAction(LinkMatchTypeEnum kind, LinkAction action);
  void RemoveLinkMatchAction(LinkMatchTypeEnum kind, const LinkAction& action);

  void UpdateShowText(std::string_view text);
  // With every link marked up. What it gave last it gives again unchanged.
  std::string UpdateShowInfo(std::string_view text);
  const std::vector<TextLink>& Links() const { return links; }

  Engine::Callback<Engine::Object&> OnClickAction;  // a tap that no link took; to be set before the text

  Engine::Label* Text() const;
  void Dispose();

 protected:
  // The links that a touch at a point of the label is meant for: the nearest one, if it is near enough.
  virtual std::vector<TextLink> LinksAt(Engine::Vector2 point) const;

 private:
  Engine::Vector2 TouchedPoint() const;
  void OnClickText(Engine::Object& object);
  void OnPressText(Engine::Object&, bool pressed);
  void ShowSelected(const TextLink* link);

  Engine::Ref<Engine::Label> label;
  Engine::Ref<Engine::BoxCollider> ownCollider;  // off for a text that has no use for touches
  Engine::Ref<Engine::TextureWidget> highlight;
  std::vector<LinkMatchTypeEnum> kinds;
  using Actions = std::map<LinkMatchTypeEnum, Engine::Event<const std::string&>>;
  std::shared_ptr<Actions> actions = std::make_shared<Actions>();
  std::string originText, lastShowText;
  std::vector<TextLink> links;
};

// For a text with one link: a tap anywhere on it counts for all that are there.
class UITextSingleSuperLink : public UITextSuperLink {
 public:
  using UITextSuperLink::UITextSuperLink;

 protected:
  std::vector<TextLink> LinksAt(Engine::Vector2) const override { return Links(); }
};

}  // namespace HotFix_Project
