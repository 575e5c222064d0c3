/*
 * Fills three sections with buttons, pictures and inputs that answer a touch, and lets a soldier
 * walk across a fourth. OnStart first points the sections at the flows inside them, then builds
 * each one, and the handlers write their results into the labels "pressed" and "names". Update
 * moves a single value, way, from 0 to 1 again and again; the soldier's place, his hops, his
 * hiding and the time left all follow from it.
 */
#include "demo/WidgetsPage.h"

#include "Code/Framework/texts/Localization.h"
#include "demo/LocalResources.h"
#include "demo/PlainWidgets.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/Containers.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Style.h"
#include "engine/kit/Touching.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Fields.h"
#include "ui/text/UIStringBuilderNoWrapLabel.h"
#include "ui/widgets/EventListeners.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIInputLimit.h"
#include "ui/widgets/UIIntInputComponent.h"
#include "ui/widgets/UIStarSprite.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr float marchSeconds = 20;
constexpr const char* itemAtlases[] = {"Item1Atlas", "Skill01Atlas"};

// The new object takes its parent's layer, so that it is drawn and touched along with it.
Object& Part(Object& parent, std::string name) {
  Object& part = Object::Create(std::move(name), &parent);
  part.layer = parent.layer;
  return part;
}

UIStarSprite& AddStar(Object& object, Color color) {
  auto& star = object.Add<UIStarSprite>();
  star.SetAtlas(Style::Current().atlas);
  star.SetSpriteName("white");
  star.SetColor(color);
  star.SetSize(140, 140);
  star.SetPointsCount(5);
  return star;
}

void OnClick(const Component& part, Callback<> action) {
  // Adds to the event rather than replacing it, so a button may have several actions: the seal
  // below both reports its press and changes the order.
  TouchEvents::Of(part.object).Click.Add([action](Object&) { action(); });
}

}  // namespace

WidgetsPage::WidgetsPage() = default;
WidgetsPage::~WidgetsPage() = default;

void WidgetsPage::OnStart() {
  UseLocalResources();
  LocalizationManager::Init();
  // From here on each reference means the object with the Flow, so that whatever is added below it
  // gets laid out. Each section needs a Flow, and this must come before the parts are made.
  for (Ref<Object>* section : {&buttons, &items, &inputs}) *section = &(*section)->GetBelow<Flow>()->object;
  MakeButtons();
  MakeItems();
  MakeInputs();
}

void WidgetsPage::MakeButtons() {
  auto add = [&](const char* caption, bool isSecondary = false) -> UITextImageScaleComponent& {
    auto& button = Plain::MakeButton(Part(*buttons, caption), caption, isSecondary);
    // Only the pointer to the caption is kept, so it has to outlive the button, as string literals
    // do.
    OnClick(button, [this, caption] { pressed->SetText(Format("You pressed “{0}”", {caption})); });
    return button;
  };
  add("Attack").HaveClickEffect = true;
  add("Camp", true).highlightType = UITextImageScaleComponent::HighlightTypeEnum::WhiteMask;
  auto& sealed = add("Sealed order");
  sealed.SetInteractive(false);
  auto& seal = add("Break the seal", true);
  // Capturing sealed by reference outlives this function, since it refers to the component and not
  // to a local. The caption is set after the switch and names what the next tap will do.
  OnClick(seal, [&sealed, caption = Ref<Label>(seal.label)] {
    sealed.SetInteractive(!sealed.Interactive());
    caption->SetText(sealed.Interactive() ? "Seal it again" : "Break the seal");
  });

  // These come in one after the other, from below.
  auto& reveal = object.Add<UIButtonAnimationComponent>();
  for (const char* icon : {"army", "bag", "mail", "alliance", "chat"}) {
    // The slot holds the place in the flow, while the button inside it is still hidden or on its
    // way up.
    Object& slot = Part(*buttons, icon);
    slot.Add<Widget>().SetSize(84, 84);
    auto& button = Plain::MakeRoundButton(Part(slot, "Button"), icon);
    button.HaveClickEffect = true;
    OnClick(button, [this, icon] { pressed->SetText(Format("You pressed “{0}”", {icon})); });
    auto& motion = button.object.Add<PositionTweener>();
    motion.from = {0, -60, 0};
    motion.duration = 0.25f;
    motion.method = Tweener::Method::EaseOut;
    // The motion and its button both stay off until the reveal plays them, or all would come in at
    // once.
    motion.SetEnabled(false);
    button.object.SetActive(false);
    reveal.sprites.emplace_back(&button.object);
  }
  reveal.Play();
}

// Pictures by their names alone, and a chart that changes when it is tapped.
void WidgetsPage::MakeItems() {
  if (const auto* index = Resources::Load<TextAsset>("Res/Atlas/Index"))
    UIAtlasSpriteInfoManager::Instance().InitAtlasInfo(index->Text());

  UIStarSprite& chart = AddStar(Part(*items, "Chart"), Color::FromBytes(205, 176, 130));
  // One value for each point, all at 1, gives the full star as a background for the skills drawn
  // over it.
  chart.SetNormalizedValue(std::vector<float>(chart.PointsCount(), 1));
  MakeTouchable(chart);
  UIStarSprite& skills = AddStar(Part(chart.object, "Skills"), Style::Current().parchment.Of(Tone::Link));
  skills.SetDepth(1);
  auto draw = [&skills] {
    std::vector<float> values(skills.PointsCount());
    // The lower bound of 0.45 keeps each point well away from the middle, so the star stays
    // readable.
    for (float& value : values) value = Chance().Between(0.45f, 1.0f);
    skills.SetNormalizedValue(std::move(values));
  };
  draw();
  OnClick(chart, draw);

  for (const char* name : {"blade1", "helmet1", "volley"}) {
    Object& slot = Part(*items, name);
    auto& frame = slot.Add<SpriteWidget>();
    frame.SetAtlas(Style::Current().atlas);
    frame.SetSpriteName("slot");
    frame.SetType(PictureWidget::Type::Sliced);
    frame.SetSize(108, 108);
    auto& picture = Part(slot, "Icon").Add<SpriteWidget>();
    picture.SetSize(84, 84);
    picture.SetDepth(1);
    // The wrapper gets the atlases in which to look for the name and is kept in icons. The index
    // loaded at the top has to be there first.
    icons.push_back(std::make_unique<UIAtlasSpriteWrapper>(&picture, itemAtlases));
    icons.back()->SetSpriteName(name);
  }
}

void WidgetsPage::MakeInputs() {
  // The kind of limit must be registered before the input below asks for it by its type.
  UIInputLimitTypeManager::RegisterInputLimitType(std::make_shared<UIInputPlayerNameLimitComponent>());
  auto& name = Plain::MakeLimitedInput(Part(*inputs, "Name"), "Oswin, 张三丰…");
  name.object.Get<Widget>()->SetWidth(340);
  name.ChangeInputLimit(UIInputLimitTypeEnum::INPUT_TYPE_PLAYER_NAME);
  name.InputReset();
  name.OnInputValidDoneAction = [this](const std::string& text, bool isValid, const std::string&) {
    names->SetText(isValid ? "Welcome, " + text + "!" : "What is your name?");
  };

  auto& soldiers = Plain::MakeNumberPicker(Part(*inputs, "Soldiers"));
  // The range is set before the number, so that 120 meets the limits of 1 and 500.
  soldiers.SetMinNum(1);
  soldiers.SetMaxNum(500);
  soldiers.UpdateVaule(120);
}

void WidgetsPage::Update() {
  // Adds the share of the walk that this frame took: a tenth of a second is 0.005 of the 20
  // seconds.
  way += Time().delta / marchSeconds;
  if (way > 1) way = 0;
  // The walk ends 200 short of the edge on either side: a march 1000 wide gives -300 to 300.
  float half = static_cast<float>(march->Width()) / 2 - 200;
  // The absolute value turns each half wave into a hop up to 8 high, about 38 in a walk, or nearly
  // two a second.
  float hop = std::abs(std::sin(way * 120)) * 8;
  soldier->SetLocalPosition({Mix(-half, half, way), -60 + hop, 0});
  // In the village nobody sees him.
  soldier->SetActive(way < 0.6f || way > 0.78f);
  // Rounded up, so the display starts at 00:20 and stays at 00:01 through the last second; at a
  // way of 0.25 it reads 00:15.
  auto left = static_cast<int32_t>(std::ceil((1 - way) * marchSeconds));
  arrival->SetString("there in ").AppendIntNumber(left / 60, 2).AppendChar(':').AppendIntNumber(left % 60, 2);
  arrival->ApplyTextChange();
}

void WidgetsPage::Describe(Fields& fields) {
  fields("buttons", buttons);
  fields("items", items);
  fields("inputs", inputs);
  fields("pressed", pressed);
  fields("names", names);
  fields("march", march);
  fields("soldier", soldier);
  fields("bubble", bubble);
  fields("arrival", arrival);
}

}  // namespace HotFix_Project
