/*
 * Shows texts in which places, addresses and tagged names can be tapped, and numbers that change
 * with each frame. OnStart ties the labels to their link handlers, and what is tapped goes through
 * Tell into one label; addresses are opened as well. Update rewrites the counter and the two rows
 * from the clock alone, so it keeps no state but needs the rows that OnStart made.
 */
#include "demo/TextsPage.h"

#include "demo/PlainWidgets.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/scene/Fields.h"
#include "ui/text/CoordinateLabelEventGenerator.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/UIStringBuilderNoWrapLabel.h"
#include "ui/text/UITextPosEventComponent.h"
#include "ui/text/UITextSuperLink.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Covers the cases the matching has to tell apart: places with a plain and with a full-width
// comma, addresses ended by a space or by a Chinese full stop, a tagged name, and one place that
// occurs twice.
constexpr const char* letterText =
    "My lord,\n"
    "our scouts have seen a camp at 512,348 and a tower at 1024,77. Whoever wants to know more reads "
    "https://example.com/news?day=3 (in the evening).\n\n"
    "领主大人，敌军正在700，31集结，详情请看https://example.com/战报。\n\n"
    "Their <tech>Attack</tech> is twice ours. 512,348 is the weaker place.";

}  // namespace

TextsPage::TextsPage() = default;
// Defined here, where the link classes are complete: the header only declares them, and a
// unique_ptr cannot delete an incomplete type.
TextsPage::~TextsPage() = default;

void TextsPage::OnStart() {
  using enum LinkMatchTypeEnum;
  auto open = [this](const std::string& address) {
    Tell(address);
    OpenAddress(address);
  };
  letterLinks = std::make_unique<UITextSuperLink>(letter);
  // The handlers keep a pointer to this page, which owns the links.
  letterLinks->AddLinkMatchAction(POS_MATCH,
                                  [this](const std::string& place) { Tell("the place " + place); });
  letterLinks->AddLinkMatchAction(URI_MATCH, open);
  letterLinks->AddLinkMatchAction(TECH_ATTRIBUTE_MATCH, [this](const std::string& name) { Tell(name); });
  letterLinks->UpdateShowText(letterText);

  newsLink = std::make_unique<UITextSingleSuperLink>(news);
  newsLink->AddLinkMatchAction(URI_MATCH, open);
  newsLink->UpdateShowText("A new season: https://example.com/two");

  auto tellPlace = [this](Vector2Int place) { Tell(Format("the place {0}, {1}", {place.x, place.y})); };
  meeting->OnClickAction.Add(tellPlace);
  camp->onCoordinateClick.Add(tellPlace);
  // The label's own text is read, formatted and put back, so this should run once only.
  camp->label->SetText(camp->FormatCoordinateInString(camp->label->Text()));

  troopsText = &Plain::MakeKeyValueText(*troops, "Troops");
  powerText = &Plain::MakeKeyValueText(*power, "Power");
  for (Object* row : {troops.Get(), power.Get()}) row->Get<Widget>()->SetWidth(220);
}

void TextsPage::Tell(const std::string& what) { tapped->SetText("You tapped " + what); }

void TextsPage::Update() {
  const double now = Time().now;
  // At 75.25 seconds this gives 01:15.25: whole minutes, the seconds left over, and hundredths cut
  // off, not rounded.
  counter->SetIntNumber(static_cast<int32_t>(now) / 60, 2).AppendChar(':');
  counter->AppendIntNumber(static_cast<int32_t>(now) % 60, 2).AppendChar('.');
  counter->AppendIntNumber(static_cast<int32_t>(now * 100) % 100, 2).ApplyTextChange();
  auto grown = static_cast<int64_t>(now);
  // After 10 seconds the rows stand at 1270 troops and a power of 51110.
  troopsText->UpdateShowText("Troops", ToText(1200 + 7 * grown));
  powerText->UpdateShowText("Power", FormatNumber(48'000 + 311 * grown, "0,0"));
}

void TextsPage::Describe(Fields& fields) {
  fields("letter", letter);
  fields("news", news);
  fields("tapped", tapped);
  fields("meeting", meeting);
  fields("camp", camp);
  fields("counter", counter);
  fields("troops", troops);
  fields("power", power);
}

}  // namespace HotFix_Project
