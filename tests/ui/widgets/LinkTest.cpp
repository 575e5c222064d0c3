/*
 * Checks texts that can be tapped: links marked by kind, a single link for a whole text, and
 * labels that name a place on the map. Text goes through the marking step, which adds colour and
 * underline and remembers the range of each link, and a tap is then led to the action for that
 * kind. Actions append to one string, which TapLine hands back and empties. Lines are addressed by
 * their distance from the top, so font size and spacing matter to the tests.
 */
#include "engine/device/Device.h"
#include "tests/Screen.h"
#include "ui/text/CoordinateLabelEventGenerator.h"
#include "ui/text/UITextPosEventComponent.h"
#include "ui/text/UITextSuperLink.h"

namespace HotFix_Project {

using namespace Engine;
using enum LinkMatchTypeEnum;

// A mail's text, one line every 40 units from the middle of the screen down.
class LinkTest : public TestScreen {
 protected:
  LinkTest() {
    label.SetOverflowMethod(Label::Overflow::ResizeFreely);
    label.SetFontSize(32);
    label.SetRawPivot(Pivot::TopLeft);
    link.OnClickAction = [this](Object&) { told += "beside "; };
  }
  void Listen(LinkMatchTypeEnum kind) {
    link.AddLinkMatchAction(kind, [this](const std::string& text) { told += text + " "; });
  }
  // Taps the middle of a line: the first at -20, the third at -20 - 80 = -100. The frame
  // beforehand lets a changed text settle.
  std::string TapLine(int32_t line, float x = 20) {
    Frame();
    Tap({x, -20 - 40 * line});
    return std::exchange(told, "");
  }

  Label& label = Add<Label>("Text");
  // The link is built from the label's address, so the label has to be declared before it.
  UITextSuperLink link{&label};
  std::string told;
};

TEST_F(LinkTest, LinksAreMarkedOnceEach) {
  struct Case {
    const char *text, *shown;
  };
  // Each mark is followed by a space. Coordinates reach at most 1499 here, a full-width comma
  // works too, and a pair inside an address isn't marked a second time. Addresses end before
  // closing punctuation, and other schemes stay plain. Tech tags are removed and their text
  // trimmed, but an unclosed one stays.
  const Case cases[] = {
      {"", ""},
      {"at 123,456", "at [u][0033FF]123,456[-][/u] "},
      {"坐标12，7。", "坐标[u][0033FF]12，7[-][/u] 。"},
      {"1,2 and 1,2", "[u][0033FF]1,2[-][/u]  and [u][0033FF]1,2[-][/u] "},
      {"1499,0 1500,0 12345,678", "[u][0033FF]1499,0[-][/u]  1500,0 12345,678"},
      {"请看https://a.b/c?d=1,2。谢谢", "请看[u][0033FF]https://a.b/c?d=1,2[-][/u] 。谢谢"},
      {"(HTTP://a.b/).", "([u][0033FF]HTTP://a.b/[-][/u] )."},
      {"ftp://a.b file:///etc javascript://a", "ftp://a.b file:///etc javascript://a"},
      {"[url=http://a.b]🏰[/url]", "[url=http://a.b]🏰[/url]"},
      {"<tech id=3>攻击</tech>,<tech> Speed</tech>", "攻击, Speed"},
      {"<tech>half [u] 3,", "<tech>half [u] 3,"},
      {"[FF0000]3,4[-] [b", "[FF0000][u][0033FF]3,4[-][/u] [-] [b"},
  };
  for (LinkMatchTypeEnum kind : {POS_MATCH, URI_MATCH, TECH_ATTRIBUTE_MATCH}) link.AddLinkMatch(kind);
  for (const Case& test : cases) {
    std::string shown = link.UpdateShowInfo(test.text);
    EXPECT_EQ(shown, test.shown);
    EXPECT_EQ(link.UpdateShowInfo(shown), shown) << "it is marked twice";
    // The stored range has to point at the link within the marked text, so what it cuts out must
    // be part of the link's own text.
    for (const TextLink& one : link.Links())
      EXPECT_NE(one.text.find(shown.substr(one.start, one.end - one.start)), std::string::npos);
  }
}

TEST_F(LinkTest, TapsReachTheirLink) {
  link.UpdateShowText("1,2 3,4 5,6 7,8\nno link\nhttps://a.b/c");
  EXPECT_EQ(TapLine(0), "beside ") << "no kind of link was asked for";
  // The text is already set, so adding a kind has to mark it again without another UpdateShowText.
  Listen(POS_MATCH);
  Listen(URI_MATCH);
  EXPECT_EQ(TapLine(0), "1,2 ");
  // Every mark inserts tags and a space, so a range not corrected for them would be off by more
  // with each link. The last link on the line would show it.
  EXPECT_EQ(TapLine(0, static_cast<float>(label.Width()) - 20), "7,8 ") << "later links have drifted";
  EXPECT_EQ(TapLine(1), "beside ");
  EXPECT_EQ(TapLine(2), "https://a.b/c ");

  // What is pressed shines, until it is let go.
  Press({20, -20});
  const Object* shine = label.object.FindChild("Input Highlight");
  ASSERT_TRUE(shine && shine->IsActive());
  std::vector<Vertex> area;
  const auto& widget = *shine->Get<TextureWidget>();
  // Runs the fill callback by hand to see the shape: one rectangle that ends before x 60, so it
  // covers the first link and not the line.
  widget.onCustomFill(*shine->Get<TextureWidget>(), area);
  ASSERT_EQ(area.size(), 4u);
  EXPECT_LT(area[2].position.x, 60);
  Release();
  EXPECT_FALSE(shine->IsActive());
  Press({20, -20});
  link.UpdateShowText("no link");
  EXPECT_FALSE(shine->IsActive()) << "it belongs to the text before";
  Release();
  link.UpdateShowText("1,2");
  // The release may have left a report, which mustn't mix with the last check.
  told.clear();

  link.Dispose();
  // After Dispose not even the action for taps beside a link is called.
  EXPECT_EQ(TapLine(0), "");
}

TEST_F(LinkTest, TextsWithoutLinksLeaveTouchesToWhatIsBehindThem) {
  Widget& row = Add<Widget>("Row");
  row.SetSize(800, 800);
  MakeTouchable(row);
  TouchEvents::Of(row.object).Click.Add([this](Object&) { told += "row "; });
  // The label lies above the row and would take the touch first. Without links or an action of its
  // own it must let it through.
  label.SetDepth(1);
  link.OnClickAction = nullptr;
  link.UpdateShowText("no link");
  EXPECT_EQ(TapLine(0), "row ");
  Listen(POS_MATCH);
  link.UpdateShowText("1,2");
  Pass(0.5);  // the next tap is meant for what is there then
  EXPECT_EQ(TapLine(0), "1,2 ");
}

TEST_F(LinkTest, LinksWithoutAnActionCountAsText) {
  UITextSuperLink::LinkAction action = [this](const std::string&) { told += "jump "; };
  link.AddLinkMatchAction(POS_MATCH, action);
  // The same action is also registered for NONE_MATCH, yet after its removal from POS_MATCH the
  // tap counts as beside the link, although the link is still listed.
  link.AddLinkMatchAction(NONE_MATCH, action);
  link.UpdateShowText("1,2");
  EXPECT_EQ(TapLine(0), "jump ");
  link.RemoveLinkMatchAction(POS_MATCH, action);
  EXPECT_EQ(TapLine(0), "beside ");
  EXPECT_EQ(link.Links().size(), 1u);
}

TEST_F(LinkTest, SingleLinkTakesEveryTap) {
  UITextSingleSuperLink whole(&label);
  whole.AddLinkMatchAction(URI_MATCH, [](const std::string& url) { OpenAddress(url); });
  TheDevice().browser = [this](const std::string& url) { told += url; };
  whole.UpdateShowText("Read this\nand that\nat http://a.b/news.");
  // Two links share the label: the fixture's has no kinds and answers "beside", the single one
  // opens its address from a line that doesn't contain it. The full stop isn't part of the
  // address.
  EXPECT_EQ(TapLine(0), "beside http://a.b/news");
}

TEST_F(LinkTest, AnActionMayEndTheLink) {
  // The fixture's own link would answer the same tap, so it is silenced first.
  link.Dispose();
  auto whole = std::make_unique<UITextSingleSuperLink>(&label);
  whole->AddLinkMatchAction(POS_MATCH, [&](const std::string& text) {
    told += text + " ";
    // This destroys the link, and with it the action that is running. Nothing captured may be used
    // after this line, and the link mustn't touch itself once the action returns.
    whole = nullptr;
  });
  whole->UpdateShowText("1,2 3,4");
  EXPECT_EQ(TapLine(0), "1,2 ") << "whoever listened is gone";
}

TEST_F(LinkTest, LabelTellsThePlaceThatItNames) {
  Label& report = Add<Label>("Report", {0, 200});
  auto& place = report.object.Add<UITextPosEventComponent>();
  place.text = &report;
  place.OnClickAction.Add([&](Vector2Int at) { told += std::to_string(at.x) + "/" + std::to_string(at.y); });
  report.SetText("Lost at 700,31!");
  Frame();
  // The component rewrites the label's text after a frame, so the coordinates appear in its own
  // format.
  EXPECT_EQ(report.Text(), "Lost at [u]X:700   Y:31[/u]!");
  Tap({0, 200});
  EXPECT_EQ(told, "700/31");
}

TEST_F(LinkTest, ALabelMayNameAnotherPlaceEachTime) {
  Label& news = Add<Label>("News", {0, 200});
  auto& place = news.object.Add<CoordinateLabelEventGenerator>();
  place.label = &news;
  place.onCoordinateClick.Add(
      [&](Vector2Int at) { told += std::to_string(at.x) + "/" + std::to_string(at.y) + " "; });
  Frame();
  // Two of the four texts name a place. The number with eleven digits doesn't fit an int32 and
  // counts as none, and small letters work like capitals. Here the label's text stays as it was
  // written.
  for (const char* text : {"Seen at 12, 34", "Nothing was seen", "X: 99999999999 Y: 1", "x: 7 y: 9"}) {
    news.SetText(text);
    Frame();
    Tap({0, 200});
    EXPECT_EQ(news.Text(), text);
  }
  EXPECT_EQ(told, "12/34 7/9 ");
}

TEST_F(LinkTest, OwnerMayBeAPartOfTheScene) {
  struct Window : Component {
    std::unique_ptr<UITextSuperLink> link;
  };
  auto& window = Add<Window>("Window");
  window.link = std::make_unique<UITextSuperLink>(&Add<Label>("Body"));
  window.link->AddLinkMatch(POS_MATCH);
  window.link->UpdateShowText("1,2");
  Frame();
  // Removes the touch handling while the window still owns its link, so the link is destroyed
  // later with nothing left to sign off from.
  ResetGlobals();  // what answers touches is gone before the scene
}

TEST(Places, AreReadFromTexts) {
  struct Case {
    const char* text;
    std::optional<Vector2Int> place;
    const char* shown;
  };
  // The first pair that fits an int32 is the place, and its repeats are rewritten with it. "13,45"
  // contains "3,4" but is a different pair and stays. A plain pair is preferred to an X and Y form
  // that stands before it.
  const Case cases[] = {
      {"X: 12 Y: 7", Vector2Int(12, 7), "[u]X:12   Y:7[/u]"},
      {"go to x12y7 now", Vector2Int(12, 7), "go to [u]X:12   Y:7[/u] now"},
      {"3 , 4 and 13,45 and 3 , 4", Vector2Int(3, 4), "[u]X:3   Y:4[/u] and 13,45 and [u]X:3   Y:4[/u]"},
      {"99999999999,1 or 5,6", Vector2Int(5, 6), "99999999999,1 or [u]X:5   Y:6[/u]"},
      {"X:1 Y:2, near 5,6", Vector2Int(5, 6), "X:1 Y:2, near [u]X:5   Y:6[/u]"},
      {"no place", {}, "no place"},
      {"", {}, ""},
  };
  for (const Case& test : cases) {
    auto found = UITextPosEventComponent::GetShowInfo(test.text);
    EXPECT_EQ(found ? std::optional(found->coordinates) : std::nullopt, test.place) << test.text;
    EXPECT_EQ(UITextPosEventComponent::FromatShowInfo(test.text), test.shown);
  }
}

}  // namespace HotFix_Project
