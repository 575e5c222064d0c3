/*
 * Opens the tips panels for items and reads back what their rows and labels show. The fixture
 * loads the tables and registers the tips module. Its helpers look up a panel's window by its path
 * in the scene, wait for the rows of a treasure box and read labels. The panels get a pointer to
 * the item, so tests that need other contents change a local copy and keep it alive while the
 * panel is open. The bubble test opens no panel: it drives a bubble directly and checks where its
 * arrow ends up.
 */
#include "PanelScreen.h"
#include "config/ItemTables.h"
#include "config/MetaManager.h"
#include "engine/device/Device.h"
#include "features/rewards/TipsPanels.h"
#include "tests/Content.h"
#include "ui/dialogs/TipsBubble.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {

using Game::Meta::MetaItem, Game::Meta::MetaReward;

class Tips : public PanelScreen {
 protected:
  Tips() {
    TheDevice().streamingFolder = CONTENT + "/streaming";
    MetaManager::Init("Config");
    AddModules<TipsModule>();
  }
  static Object* Window(const char* name) {
    return Object::FindInScene(std::string("UIRoot/PopLayer/") + name + "(Clone)/Widget/Window");
  }
  static std::vector<Object*> RowsOfBox(const MetaItem& box) {
    PanelUtils::OpenPanel(PanelID::TipsTreasureBoxPanel, &box);
    while (!Window("TreasureBoxDetailPanel")) Frame();  // the list is full from the first moment
    std::vector<Object*> rows;
    for (Object* row : Window("TreasureBoxDetailPanel")->FindChild("Facts/List/View/Rows")->Children())
      if (row->IsActive()) rows.push_back(row);
    return rows;
  }
  static std::string TextOf(const Object* part) { return part ? part->GetBelow<Label>()->Text() : "nothing"; }
};

TEST_F(Tips, ATreasureBoxLeadsToWhatIsInIt) {
  const MetaItem* box = MetaItem::Get(6003);
  const std::vector<Object*> rows = RowsOfBox(*box);
  // Those of its reward, then the items that it names itself.
  size_t expected = MetaReward::Get(303)->item.size() + box->param2.size();
  ASSERT_EQ(rows.size(), expected);
  EXPECT_EQ(TextOf(rows[0]->FindChild("Name")), "20000 Currency10") << "there are no texts in this test";
  // The slot shortens the sum that the name gives in full, 20000 to 20K.
  EXPECT_EQ(rows[0]->FindChild("Slot/Amount")->Get<Label>()->Text(), "20K");
  EXPECT_FALSE(rows[0]->FindChild("Count")->IsActive()) << "it is one sum";

  // The third is an amulet.
  Pass(0.7);
  Tap(*rows[3]);
  Pass(0.7);
  EXPECT_TRUE(Window("EquipTipsPanel"));
  EXPECT_TRUE(Window("TreasureBoxDetailPanel")) << "it stays below";
}

// In the order of the tables, which may name what this client doesn't know.
TEST_F(Tips, ATreasureBoxMayHoldAnything) {
  constexpr int32_t unknown = 999999;
  // A copy, so that the row in the shared table stays as it is for other tests.
  MetaItem box = *MetaItem::Get(6003);
  box.param1 = "603|1,502|1";
  // The unknown id leaves no row behind: after the hero, the expected text goes straight on to the
  // two of item 1001.
  box.param2 = {{unknown, 1}, {1001, 2}};
  std::string seen;
  for (const Object* row : RowsOfBox(box)) {
    const Object* count = row->FindChild("Count");
    // A hidden count adds nothing, which is why the sums and the hero stand there without an "x".
    seen += TextOf(row->FindChild("Name")) + (count->IsActive() ? " " + TextOf(count) : "") + ", ";
  }
  EXPECT_EQ(seen,
            "soldierNameInfantry1 x50, 1000 Currency10, 500 Currency1, itemNameExp2 x5, heroNameIsolde, "
            "itemNameGold1 x2, ");
}

TEST_F(Tips, EquipmentShowsWhatItHasRoomFor) {
  MetaItem sword = *MetaItem::Get(5021);
  // The first entry goes to the main row, the others fill the property rows in turn. 0.5 is shown
  // as 50%, 15 and 6 as they are, and a row without an entry is hidden.
  sword.param2 = {{20001, 15}, {10060, 0.5f}, {20000, 6}};
  PanelUtils::OpenPanel(PanelID::TipsEquipPanel, TipsEquipViewModel{&sword, false});
  Pass(0.7);
  const Object& tip = *Window("EquipTipsPanel");
  EXPECT_EQ(TextOf(tip.FindChild("Facts/Main/Row/Value2")), "15");
  EXPECT_EQ(TextOf(tip.FindChild("Facts/Property1/Value")), "50%");
  EXPECT_EQ(TextOf(tip.FindChild("Facts/Property2/Value")), "6");
  EXPECT_FALSE(tip.FindChild("Facts/Property3")->IsActive());
  // The panel has a pointer to the sword, so it is closed before the sword changes and then opened
  // afresh.
  PanelUtils::ClosePanel(PanelID::TipsEquipPanel);
  Pass(0.7);
  sword.param2.resize(1);
  PanelUtils::OpenPanel(PanelID::TipsEquipPanel, TipsEquipViewModel{&sword, false});
  Pass(0.7);
  const Object& plain = *Window("EquipTipsPanel");
  EXPECT_FALSE(plain.FindChild("Facts/Property1")->IsActive());
  EXPECT_TRUE(plain.FindChild("Facts/More")->IsActive());
}

TEST_F(Tips, ABubbleKeepsItsTextOnTheScreen) {
  using enum TipsBubble::TipsBubbleArrowPosTypeEnum;
  struct Case {
    Vector2 place;  // from the middle of the screen
    TipsBubble::TipsBubbleArrowPosTypeEnum wanted, shown;
  };
  const Object& root = UIManager::GetInst()->uiRoot->object;
  // The arrow changes sides when the bubble would leave the screen. At x = 900 a bubble to the
  // right of its arrow has only 60 units left before the edge at 960, so TOP_LEFT becomes
  // TOP_RIGHT. In the corner only left and right are swapped.
  for (const Case& one : {Case{{0, 0}, TOP_LEFT, TOP_LEFT}, Case{{900, 0}, TOP_LEFT, TOP_RIGHT},
                          Case{{0, -500}, TOP_RIGHT, BOTTOM_RIGHT}, Case{{0, 500}, BOTTOM_LEFT, TOP_LEFT},
                          Case{{900, -500}, TOP_LEFT, TOP_RIGHT}}) {
    TipsBubble bubble;
    bubble.UpdateShowInfo(std::string(30, 'W'), root.PointToWorld(Vector3(one.place, 0)), one.wanted);
    EXPECT_EQ(bubble.showType, one.shown) << one.place.x << " " << one.place.y;
  }
  TipsBubble bubble;
  // The first call is there to measure the text. The second puts the arrow 10 units further from
  // the left edge than the text is wide, so the text alone would fit.
  bubble.UpdateShowInfo("There is room for this text, but not for its frame.");
  const float edge = -960 + static_cast<float>(bubble.window.label->Width()) + 10;
  bubble.UpdateShowInfo(bubble.content, root.PointToWorld({edge, 0, 0}), TOP_RIGHT);
  EXPECT_EQ(bubble.showType, TOP_LEFT);

  bubble.UpdateShowInfo(std::string(200, 'W'), {});
  EXPECT_EQ(bubble.window.label->Width(), 750);
  // Without a set time the bubble waits for a tap. With aliveTime at 1 it goes by itself.
  Pass(5);
  EXPECT_TRUE(bubble.ActiveSelf());
  Tap({500, 500});
  EXPECT_FALSE(bubble.ActiveSelf());
  bubble.aliveTime = 1;
  bubble.UpdateShowInfo("Again");
  EXPECT_LT(bubble.window.label->Width(), 200);
  EXPECT_TRUE(bubble.ActiveSelf());
  Pass(2);
  EXPECT_FALSE(bubble.ActiveSelf());
}

}  // namespace HotFix_Project
