/*
 * Tests a single row without a list around it: a small host stands in for the list and writes down
 * the events it is sent. The row comes from the same factory that lists use, so its creation and
 * destruction are covered too.
 */
#include "ListScreen.h"

namespace HotFix_Project {

class RowTest : public ListScreen {
 protected:
  class Host : public IItemDataListInterface {
   public:
    std::string heard;
    std::function<void()> onEvent;
    void ResetItemPos(bool) override {}
    void OnItemEvent(IItemData&, int32_t eventType, const std::any& param) override {
      // A plus marks an event that carries a parameter: "1+ 1+ 2 " is a press and a release with
      // one, then a click without.
      heard += std::to_string(eventType) + (param.has_value() ? "+ " : " ");
      if (onEvent) onEvent();
    }
    const std::any& ItemContext() const override { return context; }
    std::any context;
  };

  std::shared_ptr<TextRow> MakeRow() {
    auto row = std::dynamic_pointer_cast<TextRow>(factory.CreateItem(&itemTemplate));
    // The row reaches from 0,0 to 200,-100 in the view, so a tap at 50,-50 hits it.
    AttachChild(panel.object, *row->go);
    return row;
  }

  Object& itemTemplate = MakeRowTemplate(200, 100);
  ItemDataFactory<TextRow> factory;
  Host host;
};

TEST_F(RowTest, TellsItsListWhatAPersonDoesWhileItCanBeSeen) {
  auto row = MakeRow();
  Tap({50, -50});
  EXPECT_EQ(std::exchange(row->heard, ""), "down up click ") << "a row without a list hears for itself";
  row->SetItemHost(&host);
  Tap({50, -50});
  EXPECT_EQ(host.heard, "1+ 1+ 2 ");
  Press({50, -50});
  Frame();
  Move({50, -100});
  EXPECT_EQ(host.heard, "1+ 1+ 2 1+ 5+ ");
  // Hidden while pressed, the row tells its host neither of the release nor of a click.
  row->go->SetActive(false);
  Input().Release();
  Frame();
  EXPECT_EQ(host.heard, "1+ 1+ 2 1+ 5+ ");
}

TEST_F(RowTest, MayBeDroppedByItsOwnClick) {
  auto row = MakeRow();
  Ref<Object> object = row->go;
  row->SetItemHost(&host);
  host.onEvent = [&] {
    // The row is destroyed while its own click is still being handled. The exchange empties the
    // variable first, so the test holds no reference to it any more.
    if (host.heard.ends_with("2 ")) factory.DestroyItem(std::exchange(row, nullptr));
  };
  Tap({50, -50});
  EXPECT_EQ(host.heard, "1+ 1+ 2 ");
  EXPECT_FALSE(object);
  factory.DestroyItem(nullptr);
}

TEST_F(RowTest, MeasuresItselfOnceUntilAskedToDoSoAgain) {
  auto row = MakeRow();
  row->go->SetLocalScale({0.5f, 2, 1});
  // 200 by 100, scaled by 0.5 and 2. The new height of 50 counts only after the reset: 50 * 2 =
  // 100.
  EXPECT_EQ(row->ItemSize(), Vector2(100, 200));
  row->go->Get<Widget>()->SetHeight(50);
  EXPECT_EQ(row->ItemSize(), Vector2(100, 200));
  row->ResetItemSize();
  EXPECT_EQ(row->ItemSize(), Vector2(100, 100));
  EXPECT_NEAR(panel.object.PointToLocal(row->ItemCenter()).x, 50, 0.01);
}

}  // namespace HotFix_Project
