// The chronicles that let a hero grow. A tap lets him read one, a held one is read on and on; of those that
// the player lacks he may buy some.
#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "engine/scene/Timer.h"
#include "features/bag/BagGameData.h"
#include "features/heroes/HeroGameData.h"
#include "features/heroes/HeroTabs.h"
#include "features/heroes/HeroThings.h"
#include "features/heroes/HeroUtils.h"
#include "features/heroes/PanelID.h"
#include "model/GameData.h"
#include "schema/messages/heroes.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaItem, Game::Meta::MetaSetting;

namespace {

struct Book {
  const MetaItem* meta = nullptr;
  int32_t count = 0;
};
struct BookParts {
  Ref<SpriteWidget> icon, iconBg;
  Ref<Label> name, experience, count;
  Ref<Object> more;  // says that there are some to buy
};
class BookRow : public RowOf<BookParts, Book> {
  void Show(Book& book) override {
    picture.Init(icon, UIAtlasConst::ITEM_QUERY_ATLAS);
    picture.SetSpriteName(book.meta->icon);
    iconBg->SetSpriteName(HeroUtils::GetEquipQuality(book.meta->color));
    name->SetText(LocalizationManager::GetContent(book.meta->name, book.meta->param1));
    experience->SetText(
        Format("{0}+{1}", {LocalizationManager::GetContent("uiHeroUpgradeTextExp"), book.meta->param1}));
    count->SetText(ToText(book.count));
    picture->SetDisabled(book.count < 1);
    more->SetActive(book.count < 1);
  }
  // A tap acts at once, so no row is marked as chosen.
  void ShowSelected(bool) override {}
  UIAtlasSpriteWrapper picture{nullptr};
};

struct BooksParts {
  RowsOf<BookRow> books;
};

// A tap reads one book; a hold starts a timer that reads on until the release, an empty count, a
// request that fails or Leave. held and timer are set and cleared together, while hasReadOn
// outlives the release, to mark the click that follows it.
class HeroBooks : public HeroTab {
 public:
  void Init(Object* page) override {
    window.InitShow(page);
    window.books->OnItemEventAction.Add([this](IItemData& row, int32_t event, const std::any& param) {
      Book* book = row.Data().As<Book>();
      if (!book) return;
      const bool* isHeld = std::any_cast<bool>(&param);
      if (event == ItemDataConst::ITEM_EVENT_PRESS && isHeld) OnHeld(*book, *isHeld);
      if (event == ItemDataConst::ITEM_EVENT_CLICK) OnTapped(*book);
    });
  }
  void Show() override {
    std::vector<Book> books;
    // Items without a row are left out, since BookRow reads meta unchecked.
    for (int32_t id : MetaSetting::Inst()->expList)
      if (const MetaItem* meta = MetaItem::Get(id))
        books.push_back({meta, GameData::Instance().BagData->GetItemCount(id)});
    window.books->SetDataList(MakeDataList(books));
    // The page may be shown again during a hold. Reading on then lasts only while some of the held
    // book are left; the rows are compared by address.
    bool isLeft =
        std::ranges::any_of(books, [this](const Book& book) { return book.meta == held && book.count > 0; });
    if (!isLeft) Leave();
  }
  void Leave() override {
    held = nullptr;
    timer.Cancel();
  }

 private:
  static bool Read(const MetaItem& book, int32_t count) {
    return NetManager::Instance().SendOrTell(Game::Protocols::CgHeroAddExp{
        .heroId = Heroes().selectHeroID, .itemMetaId = book.id, .count = count});
  }
  void OnTapped(const Book& book) {
    // Swallows one click and clears the mark, so that the next tap counts again.
    if (std::exchange(hasReadOn, false)) return;  // that was the end of holding it
    if (book.count > 0) {
      Read(*book.meta, 1);
    } else {
      // Set before the panel opens, so that the choice is there when it does.
      Heroes().expId = book.meta->id;
      PanelUtils::OpenPanel(PanelID::BuyExpPanel);
    }
  }
  void OnHeld(const Book& book, bool isHeld) {
    constexpr double untilReadingOn = 1;
    Leave();
    // Only a new press clears the mark. If the release did too, the click after a long hold would
    // read one book more, or open the panel for buying.
    if (isHeld) hasReadOn = false;
    if (!isHeld || book.count < 1) return;
    held = book.meta;
    const MetaSetting& setting = *MetaSetting::Inst();
    // The first reading comes after untilReadingOn, so a short press stays a tap. A pause of 0 in
    // the settings becomes 1.
    timer =
        CallEvery(this, untilReadingOn, std::max(setting.expRefresh, 1), forever, {this, &HeroBooks::ReadOn});
  }
  void ReadOn() {
    hasReadOn = true;
    // held is set whenever this runs, because Leave clears it and stops the timer together.
    if (!Read(*held, MetaSetting::Inst()->expRefreshNum)) Leave();
  }

  WindowOf<BooksParts, BasePanelWindow> window;
  const MetaItem* held = nullptr;
  bool hasReadOn = false;
  TimerHandle timer;
};

}  // namespace

std::unique_ptr<HeroTab> MakeHeroBooks() { return std::make_unique<HeroBooks>(); }

}  // namespace HotFix_Project
