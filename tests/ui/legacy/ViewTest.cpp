// The older views, rows and components by their names.
#include "engine/base/Log.h"
#include "engine/kit/Touching.h"
#include "tests/ui/panel/PanelScreen.h"
#include "ui/legacy/AnimatedWidgets.h"
#include "ui/legacy/Lists.h"
#include "ui/legacy/PopupAnimations.h"
#include "ui/legacy/SpritePacks.h"

namespace Legacy {
using namespace HotFix_Project;
using namespace Engine;

class Views : public PanelScreen {
 protected:
  // Looks the field up in the table that Describe builds and lets its kind parse the text. The
  // ASSERT returns from Fill only, so after an unknown name the calling test goes on.
  static void Fill(Component& component, std::string_view name, std::string_view text) {
    Fields fields;
    component.Describe(fields);
    const Field* field = fields.Find(name);
    ASSERT_TRUE(field) << name;
    field->kind->read(*field, text, NoReferences());
  }
  // The default parent is looked up anew at each call. A parent must not be null, because its
  // layer is copied to the new object.
  static Object& Make(const char* name, Object* parent = &UIManager::GetInst()->popLayer->object) {
    Object& object = Object::Create(name, parent);
    object.layer = parent->layer;
    return object;
  }
};

TEST_F(Views, ReadWhatATemplateTunes) {
  auto& original = Make("View").Add<AdvancedScriptViewSkin>();
  // Of two entries with one name the first wins, so rows stays 3, and the spaces around names and
  // values are dropped.
  Fill(original, "singleIntPropList", "rows=3; rows=4; columns = -2");
  Fill(original, "singleFloatPropList", "speed=0.5");
  Fill(original, "singleBoolPropList", "open=true");
  Fill(original, "singleStringPropList", "title=To arms!");
  Fill(original, "singleColorPropList", "ink=#FF0000");
  // An entry without "=" throws. The list is filled again afterwards, so the checks below don't
  // depend on what the failed read left behind.
  EXPECT_THROW(Fill(original, "singleIntPropList", "rows"), std::runtime_error);
  Fill(original, "singleIntPropList", "rows=3; rows=4; columns = -2");
  // The values are read from a clone, which shows that the lists survive copying.
  const auto& skin = *Object::Clone(original.object).Get<AdvancedScriptViewSkin>();
  EXPECT_EQ(skin.GetSingleIntProperty("rows"), 3);
  EXPECT_EQ(skin.GetSingleIntProperty("columns"), -2);
  EXPECT_EQ(skin.GetSingleFloatProperty("speed"), 0.5f);
  EXPECT_TRUE(skin.GetSingleBoolProperty("open"));
  EXPECT_EQ(skin.GetSingleStringProperty("title"), "To arms!");
  EXPECT_EQ(skin.GetSingleColorProperty("ink"), Color(1, 0, 0));
  // What it lacks
  EXPECT_EQ(skin.GetSingleIntProperty("Rows"), -1);
  // A missing float is NaN, which equals nothing, not even itself, so it takes isnan to check it.
  EXPECT_TRUE(std::isnan(skin.GetSingleFloatProperty("")));
  EXPECT_FALSE(skin.GetSingleBoolProperty("rows"));
  EXPECT_EQ(skin.GetSingleColorProperty("paper"), Color(0, 0, 0));
}

struct Counter : BaseScriptView {
  using BaseScriptView::BaseScriptView;
  int32_t count = 0;
  // Waits before it adds, so nothing is counted until the routine is first resumed. The coroutine
  // keeps the reference, so the counted variable must outlive it.
  static Routine Count(int32_t& count, int32_t by) {
    for (;; count += by) co_await NextFrame();
  }
  // Other names go to the base, which throws for one it doesn't know, as for "count" below. The
  // value must hold exactly an int32_t, or any_cast throws.
  Routine MakeRoutine(const std::string& name, std::any value) override {
    if (name != "Count") return BaseScriptView::MakeRoutine(name, value);
    return Count(count, std::any_cast<int32_t>(value));
  }
};

TEST_F(Views, RunRoutinesWhileTheirTemplateIsOn) {
  Object& object = Make("View");
  object.Add<ScriptViewSkin>();
  Counter view(&object);
  view.StartRoutine("Count", 1);
  view.StartRoutine("Count", 10);
  EXPECT_THROW(view.StartRoutine("count"), std::invalid_argument);
  Frame(3);
  int32_t before = view.count;
  // Both routines run under one name and add 1 + 10 = 11 a frame. A minimum of 22 leaves open
  // whether the first of the three frames counts already, and a multiple of 11 shows that neither
  // ran ahead.
  EXPECT_GE(before, 22);
  EXPECT_EQ(before % 11, 0);
  // One call stops both routines of that name.
  view.StopRoutine("Count");
  Frame(3);
  EXPECT_EQ(view.count, before);
  view.StartRoutine("Count", 1);
  // Switching the object off ends the routine; switching it on again doesn't resume it, so the
  // count stays.
  object.SetActive(false);
  object.SetActive(true);
  Frame(3);
  EXPECT_EQ(view.count, before);
  Counter bare(&Make("Bare"));
  EXPECT_ANY_THROW(bare.enabled());
}

struct Listener : IItemDataListInterface {
  std::string told;
  void ResetItemPos(bool) override {}
  void OnItemEvent(IItemData&, int32_t type, const std::any& param) override {
    told += ToNamed(type, param).name + " ";
  }
  const std::any& ItemContext() const override {
    static const std::any none;
    return none;
  }
};

TEST_F(Views, RowsTellTheirListByNames) {
  struct Row : BaseScriptItemRendererView {
    int32_t clicks = 0;
    void DoClick() override { clicks++; }
  };
  Object& object = Make("Row");
  Widget& widget = object.Add<Widget>();
  widget.SetSize(200, 100);
  MakeTouchable(widget);
  object.Add<ScriptViewSkin>();
  Row row;
  Listener list;
  row.InitShow(&object);
  row.SetItemHost(&list);
  Tap({0, 0});
  // A tap tells of a press twice, for finger down and up, and then of the click. The exchange
  // empties the record for the next check.
  EXPECT_EQ(std::exchange(list.told, ""), "Press Press Click ");
  row.SetEnabled(false);  // only clicks go by that
  Tap({0, 0});
  EXPECT_EQ(std::exchange(list.told, ""), "Press Press ");
  // DoClick ran for the second tap too: disabling keeps the click from the list, not from the row
  // itself.
  EXPECT_EQ(row.clicks, 2);
  // Raise sends whatever name it gets, even while the row is disabled. The empty name adds just
  // its separator, hence the two spaces at the end.
  row.Raise("Click");
  row.Raise("Buy");
  row.Raise("");
  EXPECT_EQ(list.told, "Click Buy  ");
}

TEST_F(Views, ReadyRowsShowTheirData) {
  Object &icon = Make("Icon"), &line = Make("Line");
  icon.Add<SpriteWidget>();
  icon.Add<ScriptViewSkin>().singleDataList = {{"icon", &icon}};
  IconItemRenderer picture;
  picture.Replace(&icon);
  for (const char* name : {"sword", "", "bow"}) {
    picture.SetData(Datum::Of(std::string(name)));
    EXPECT_EQ(icon.IsActive(), *name != 0) << name;
    EXPECT_EQ(icon.Get<SpriteWidget>()->SpriteName(), name);
  }
  // A datum of another type throws, while an empty one hides the icon, which "bow" had left on.
  EXPECT_THROW(picture.SetData(Datum::Of(3)), std::invalid_argument);
  picture.SetData({});
  EXPECT_FALSE(icon.IsActive());

  Label& name = Make("Name", &line).Add<Label>();
  Label& value = Make("Value", &line).Add<Label>();
  line.Add<ScriptViewSkin>().singleDataList = {{"name", &name.object}, {"value", &value.object}};
  PropertyItemRenderer property;
  property.InitShow(&line);
  property.SetData(Datum::Of<PropertyData>({"Sight", "17"}));
  EXPECT_EQ(name.Text() + value.Text(), "Sight17");
  // Unlike the icon, this row takes a datum of the wrong type as none: both labels are emptied and
  // no data is kept.
  property.SetData(Datum::Of(3));
  EXPECT_EQ(name.Text() + value.Text(), "");
  EXPECT_FALSE(property.Data());
}

struct Named : BaseScriptItemRendererView {
  using BaseScriptItemRendererView::BaseScriptItemRendererView;
  Object* part = nullptr;
  // Part is looked up through uiObject, so the base has to run first. A base constructor can't
  // reach this override, so a row made straight from an object has no part until Replace is called
  // on it.
  void Replace(Object* object) override {
    BaseScriptItemRendererView::Replace(object);
    part = uiObject ? uiObject->GetSingleData("part") : nullptr;
  }
};

TEST_F(Views, RowsFindTheirPartsHoweverTheyAreMade) {
  Object& object = Make("Row");
  Named row(&object);
  object.Add<ScriptViewSkin>().singleDataList = {{"part", &object}};
  row.Replace(&object);  // its table has come since
  EXPECT_TRUE(row.part);
  // The factory's row has its part at once, so Replace must have run on the finished row.
  const ItemDataPtr made = ScriptViewItemRendererFactory<Named>().CreateItem(&object);
  EXPECT_TRUE(dynamic_cast<Named&>(*made).part);
  EXPECT_THROW(GenericItemRendererFactory<IconItemRenderer>().CreateItem(nullptr), std::invalid_argument);
}

TEST_F(Views, ComeAndGoInFourWays) {
  struct Case {
    ExpandPopupAnimation::AnimType type;
    float opensAt, opensFrom, closesAt, closesTo;  // scales, and places for an offset of 10
  };
  using Kind = ExpandPopupAnimation;
  // The places are scale times offset, 0.85 * 10 = 8.5 and 2.5 * 10 = 25, except that closing at
  // 0.1 ends at the plain offset, 10.
  const Case cases[] = {{Kind::ExpandInShrinkOut, 0.85f, 8.5f, 0.1f, 10},
                        {Kind::ExpandInExpandOut, 0.85f, 8.5f, 2.5f, 25},
                        {Kind::ShrinkInShrinkOut, 2.5f, 25, 0.1f, 10},
                        {Kind::ShrinkInExpandOut, 2.5f, 25, 2.5f, 25}};
  for (const Case& test : cases) {
    // Each case gets a new window, since closing leaves the last one scaled and moved.
    Object& window = Make("Window");
    ExpandPopupAnimation animation;
    animation.animType = test.type;
    animation.offset = {10, 0, 0};
    animation.PlayAnim(&window, 0.3f, false, {});
    EXPECT_FLOAT_EQ(window.LocalScale().x, test.opensAt) << test.type;
    EXPECT_FLOAT_EQ(window.LocalPosition().x, test.opensFrom) << test.type;
    // 0.4 outlasts the 0.3 of the animation, so the end state is what gets checked.
    Pass(0.4);
    EXPECT_FLOAT_EQ(window.LocalScale().x, 1) << test.type;
    animation.PlayAnim(&window, 0.3f, true, {});
    Pass(0.4);
    EXPECT_FLOAT_EQ(window.LocalScale().x, test.closesAt) << test.type;
    EXPECT_FLOAT_EQ(window.LocalPosition().x, test.closesTo) << test.type;
  }
}

TEST_F(Views, FlyWhatTheyAreToldTo) {
  Object &window = Make("Window"), &other = Make("Other");
  FlyingPopupAnimation animation({100, 0, 0}, {0, 50, 0});
  // The parameter gives the object that flies in place of the window, which stays at 0.
  animation.animParameter = Ref<Object>(&other);
  animation.PlayAnim(&window, 0.3f, false, {});
  EXPECT_EQ(other.LocalPosition().x, 100);
  EXPECT_EQ(window.LocalPosition().x, 0);
  Pass(0.4);
  EXPECT_EQ(other.LocalPosition().y, 50);
  LogCapture log;
  // An int is no object to fly: the animation logs that and moves the window itself.
  animation.animParameter = 3;
  animation.PlayAnim(&window, 0.3f, false, {});
  EXPECT_EQ(window.LocalPosition().x, 100);
  EXPECT_TRUE(log.Contains("Animation Target is not Transform Because of target is int"));
}

TEST_F(Views, SpritesHaveOneNameEach) {
  Object& object = Make("Pack");
  auto& pack = object.Add<AdvancedEngineSpritePack>();
  auto add = [&](const char* path, Vector3 place) {
    auto& info = Make(path, &object).Add<SingleSpriteInfo>();
    info.path = path;
    info.pos = place;
  };
  add("Buildings/city1", {9, 9, 9});
  add("Buildings/City", {9, 8, 7});
  // matrix[3] is the translation. This path gets a fixed place instead of the 9, 9, 9 in its info,
  // while the other path keeps its own.
  EXPECT_EQ(Vector3(pack.GetSprite("Buildings/city1")->matrix[3]), Vector3(-0.13f, 0.47f, 0));
  EXPECT_EQ(Vector3(pack.GetSprite("Buildings/City")->matrix[3]), Vector3(9, 8, 7));
  EXPECT_FALSE(pack.HasSprite(""));
  add("Buildings/City", {});
  EXPECT_THROW(pack.InitMap(), std::invalid_argument);
}

TEST_F(Views, CoinsFlyOneByOneAndLeaveNothingBehind) {
  Object& object = Make("Coins");
  EXPECT_EQ(CoinsAnimation::Play(0, {}, {}, 1), 0);
  auto& coins = object.Add<CoinsAnimation>();
  Object& coin = Make("Coin");
  coins.mCoinTemplate = {&coin};
  Frame();
  struct Case {
    int32_t asked, come;
  };
  // The number of coins is held between 1 and 20: asking for 0 gives 1, asking for 50 gives 20.
  for (Case test : {Case{0, 1}, {3, 3}, {50, 20}}) {
    EXPECT_FLOAT_EQ(CoinsAnimation::Play(0, {0, 0, 0}, {4, 0, 0}, test.asked), 2);
    std::set<int64_t> seen;
    // Five frames go by even without a child, as the first coin may not be there yet; then the
    // loop ends once all have gone. The limit of 500 turns a coin that never leaves into a failed
    // check instead of an endless loop.
    for (int32_t frame = 0; frame < 500 && (frame < 5 || !object.Children().empty()); frame++) {
      Frame();
      for (const Object* child : object.Children()) seen.insert(child->InstanceId());
    }
    EXPECT_EQ(seen.size(), static_cast<size_t>(test.come));
    EXPECT_TRUE(object.Children().empty());
  }
  EXPECT_EQ(CoinsAnimation::Play(1, {}, {4, 0, 0}, 1), 0);  // no such coin
  EXPECT_GT(CoinsAnimation::Play(0, {}, {}, 1), 0);
  CoinsAnimation::Play(0, {}, {4, 0, 0}, 5);
  Frame(20);
  // Coins still under way when the object is switched off must be removed too.
  object.SetActive(false);
  Frame(2);
  EXPECT_TRUE(object.Children().empty());
}

// Whatever a template names is there, can be copied, and ends without a trace.
TEST_F(Views, EveryNameMakesAComponent) {
  for (const char* name : {"AdvancedEngineSpritePack",
                           "AdvancedScriptViewSkin",
                           "BaseListComponent",
                           "ButtonAnimation",
                           "CircleListComponent",
                           "CoinsAnimation",
                           "CommonBgComponent",
                           "EngineSpriteGroup",
                           "EngineSpritePack",
                           "GridLayoutContent",
                           "GridListComponent",
                           "IntSliderInputComponent",
                           "LabelSpriteComponent",
                           "MaskContext",
                           "ParticleShaderAdjustColor",
                           "PercentGridListComponent",
                           "ReuseGridListComponent",
                           "ScaledLabelSpriteComponent",
                           "ScriptViewSkin",
                           "TableLayoutContent",
                           "TableListComponent",
                           "TalkReuseTableListComponent",
                           "UVAnimation",
                           "ValidationInputComponent",
                           "ValidationMonsterInputComponent",
                           "WrapContentListComponent"}) {
    const ComponentType* type = FindComponentType(name);
    ASSERT_TRUE(type) << name;
    Object& original = Make(name);
    original.Add(*type);
    // The original is destroyed before the copy has run a frame, so a copy that leans on the
    // original's parts would show it in the frames that follow.
    Ref<Object> copy = &Object::Clone(original, original.Parent());
    Destroy(&original);
    Frame(2);
    EXPECT_EQ(copy->Components().size() > 0, true) << name;
    Destroy(copy);
    Frame(2);
  }
}

}  // namespace Legacy
