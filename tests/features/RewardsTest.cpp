// What rewards show in rows, tell when they are tapped, and how they fly to where the player keeps them.
#include "Code/Framework/scene/GameInstance.h"
#include "config/ItemTables.h"
#include "features/bag/BagGameData.h"
#include "features/rewards/RewardRows.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/TipsBubble.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {
namespace {

using enum RewardTypeEnum;
// The numbers belong to different tables: guards goes with REWARD_SOLDIER, osric with REWARD_HERO,
// and the others are items.
constexpr int32_t diamonds = 1012, amulet = 5011, chest = 6003, hourglass = 2011, guards = 101, osric = 1001;

class Rewards : public FeatureScreen {};

TEST_F(Rewards, FillTheRowsOfAnyScreen) {
  auto owned = std::make_shared<ItemViewModel>(MetaItem::Get(amulet), 1);
  // In the expectations "-" stands for a part that is switched off, and "as before" for one whose
  // text was left alone, because every part starts with that text.
  struct Row {
    RewardPtr reward;
    const char *name, *quality, *count, *innerCount;
  };
  // For gold the whole sum is in the name and its short form, 1.2K, in the inner count. Three
  // items of 50 diamonds each give ×3 outside and 50 inside; the two are not multiplied.
  const Row rows[] = {
      {RewardUtils::GetReward(10, 1200, REWARD_RESOURCE), "1200 Gold", "general_common_iteam_2", "-", "1.2K"},
      {RewardUtils::GetReward(guards, 30, REWARD_SOLDIER), "Militiaman", "-", "×30", "-"},
      {RewardUtils::GetReward(diamonds, 3, REWARD_ITEM), "50 diamonds", "general_common_iteam_4", "×3", "50"},
      {RewardUtils::GetReward(osric, 1, REWARD_HERO), "Osric Oakhand", "build_hero_icon_2", "-", "-"},
      {std::make_shared<ExpRewardInfo>(40), "40 Experience", "common_jin1", "-", "-"},
      {RewardUtils::GetReward(0, 7, REWARD_FAKE), "as before", "as before", "7", "-"},
      {std::make_shared<RealItemRewardInfo>(owned), "as before", "as before", "as before", "as before"},
      {nullptr, "as before", "as before", "as before", "as before"},
  };
  for (const Row& row : rows) {
    SCOPED_TRACE(row.name);
    // Each part gets an object of its own, since parts are hidden by switching off their object
    // and would otherwise hide one another.
    auto make = [] { return &Engine::Object::Create("Part"); };
    auto &name = make()->Add<Engine::Label>(), &count = make()->Add<Engine::Label>(),
         &inner = make()->Add<Engine::Label>();
    auto& quality = make()->Add<Engine::SpriteWidget>();
    for (Engine::Label* label : {&name, &count, &inner}) label->SetText("as before");
    quality.SetSpriteName("as before");
    // The last row passes a null reward, which must leave all four parts untouched.
    RewardUtils::UpdateRewardShowInfo(
        row.reward.get(), {.name = &name, .quality = &quality, .count = &count, .innerCount = &inner});
    auto shown = [](const auto& part, const std::string& text) {
      return part.object.IsActive() ? text : "-";
    };
    EXPECT_EQ(shown(name, name.Text()), row.name);
    EXPECT_EQ(shown(quality, quality.SpriteName()), row.quality);
    EXPECT_EQ(shown(count, count.Text()), row.count);
    EXPECT_EQ(shown(inner, inner.Text()), row.innerCount);
  }
}

TEST_F(Rewards, AreNamedWhereTheirListSaysSo) {
  auto& list = Engine::Object::Create("List").Add<UIGridListComponent>();
  auto& drawn = *Engine::Resources::Load<Engine::Template>("Res/Templates/UI/Alliance/RewardCell");
  auto row = std::dynamic_pointer_cast<RewardItemData>(
      ItemDataFactory<RewardItemData>().CreateItem(&drawn.Instantiate()));
  // The row has to know its list before it gets data, because the list's context decides whether
  // the name is shown.
  row->SetItemHost(&list);
  for (bool isNamed : {false, true}) {
    list.SetItemContext(ItemRewardShowContext{isNamed});
    // The data is set again after each change of context. The name's text is filled in both cases;
    // only its object is switched on or off.
    row->SetData(RewardUtils::GetReward(diamonds, 3, REWARD_ITEM));
    EXPECT_EQ(row->name->object.IsActive(), isNamed);
    EXPECT_EQ(row->name->Text(), "50 diamonds");
    EXPECT_EQ(row->count->Text(), "×3");
  }
  // Soldiers have no frame.
  row->SetData(RewardUtils::GetReward(guards, 30, REWARD_SOLDIER));
  EXPECT_FALSE(row->bg->object.IsActive());
  EXPECT_TRUE(row->count->object.IsActiveInScene());
  EXPECT_EQ(row->icon->object.Get<Engine::SpriteWidget>()->SpriteName(), "infantry1");
}

TEST_F(Rewards, ExplainThemselvesWhenTheyAreTapped) {
  Engine::Object& row = Engine::Object::Create("Row");
  // One item of each kind, with the panel that has to open for it.
  constexpr std::pair<int32_t, int32_t> kinds[] = {{amulet, PanelID::TipsEquipPanel},
                                                   {chest, PanelID::TipsTreasureBoxPanel},
                                                   {hourglass, PanelID::TipsItemPanel}};
  for (auto [item, screen] : kinds) {
    // No bubble is needed here, as these items explain themselves in a panel. Currencies and
    // soldiers below use the bubble instead.
    RewardUtils::ShowRewardTipsInfo(ItemRewardInfo(item, 1), nullptr, row);
    EXPECT_TRUE(Until([&] { return IsOpen(screen); })) << item;
    PanelUtils::ClosePanel(screen);
    // Waiting until the panel is gone keeps one round from being mistaken for the next.
    EXPECT_TRUE(Until([&] { return !IsOpen(screen); })) << item;
  }
  TipsBubble bubble;
  // A currency that is none has nothing to tell, so the bubble must stay closed. This comes first,
  // while the bubble has not been opened by anything else.
  RewardUtils::ShowRewardTipsInfo(ResourceRewardInfo(GameCurrencyEnum::CURRENCY_NONE, 1), &bubble, row);
  EXPECT_FALSE(bubble.ActiveSelf());
  RewardUtils::ShowRewardTipsInfo(ResourceRewardInfo(GameCurrencyEnum::CURRENCY_DOLLAR, 1), &bubble, row);
  EXPECT_TRUE(bubble.ActiveSelf());
  EXPECT_EQ(bubble.window.label->Text(), "Gold\nYour lands bring it, and a levy in the hall collects it.");
  RewardUtils::ShowRewardTipsInfo(SoldierRewardInfo(guards, 1), &bubble, row);
  EXPECT_EQ(bubble.window.label->Text(), "Militiaman\nThey hold the line, whatever comes.");
}

TEST_F(Rewards, TellWhatABookTeaches) {
  constexpr int32_t fieldMedic = 4104;
  Open(PanelID::TipsItemPanel, MetaItem::Get(fieldMedic));
  EXPECT_EQ(Text("Widget/Window/Facts/Text"),
            "Teaches a hero, on the page of skills:\nYour soldiers have 10% more health.");
}

TEST_F(Rewards, FlyToWhereThePlayerKeepsThem) {
  UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {"10": 100}}}})");
  Open(PanelID::MainUIPanel);
  // Finds what is in the air by its caption, or null when nothing is. Labels that are switched off
  // don't count, since an object may stay in the pool after its flight.
  auto flying = [](const std::string& caption) -> Engine::Object* {
    for (Engine::Label* label : GameInstance::UIPoolTran().GetAllBelow<Engine::Label>())
      if (label->object.IsActiveInScene() && label->Text() == caption) return &label->object;
    return nullptr;
  };
  RewardUtils::PlayRewardAnimEffect(
      {RewardUtils::GetReward(hourglass, 3, REWARD_ITEM), RewardUtils::GetReward(10, 250, REWARD_RESOURCE)});
  ASSERT_TRUE(Until([&] { return flying("+ 3"); }));
  Engine::Vector3 bag = Part("Foot/BottomRight/Bag").Position();
  // Begins far above any real distance, so that the first frame of the flight replaces it.
  float nearest = 1e9f;
  // Until asks once a frame, so the condition also measures on the way: when the item has landed
  // there is no position left to read. It holds as soon as the item is gone, and the shortest
  // distance to the bag tells where it went.
  EXPECT_TRUE(Until([&] {
    Engine::Object* item = flying("+ 3");
    if (item) nearest = std::min(nearest, glm::distance(item->Position(), bag));
    return !item;
  })) << "it stays in the air";
  EXPECT_LT(nearest, 100) << "it goes elsewhere";
}

}  // namespace
}  // namespace HotFix_Project
