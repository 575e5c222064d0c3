// The chronicles that let a hero grow. A tap lets him read one, a held one is read on and on; of those that
// the player lacks he may buy some.
#include <algorithm>
#include <map>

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
#include "schema/messages.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaItem, Game::Meta::MetaSetting;

namespace {

HeroGameData& Heroes() { return *GameData::Instance().HeroData; }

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
    count->object.SetActive(book.count > 0);
    more->SetActive(book.count < 1);
  }
  void ShowSelected(bool) override {}
  UIAtlasSpriteWrapper picture{nullptr};
};

struct BooksParts {
  RowsOf<BookRow> books;
  Ref<Label> enough;  // until he has learnt all that he can for now
};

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
    for (int32_t id : MetaSetting::Inst()->expList)
      if (const MetaItem* meta = MetaItem::Get(id))
        books.push_back({meta, GameData::Instance().BagData->GetItemCount(id)});
    window.books->SetDataList(MakeDataList(books));
    if (const HeroViewModelPtr hero = Heroes().SelectHero())
      window.enough->SetText(LocalizationManager::GetContent("uiHeroBooksEnough",
                                                             HeroGameData::ExperienceToHighestLevel(*hero),
                                                             HeroGameData::HighestLevel(*hero)));
    bool isLeft =
        std::ranges::any_of(books, [this](const Book& book) { return book.meta == held && book.count > 0; });
    if (!isLeft) Leave();
  }
  void Leave() override {
    held = nullptr;
    timer.Cancel();
  }

 private:
  // On a slow link no more than there are, and never more than he can learn from; false without a link.
  bool Read(const MetaItem& book, int32_t count) {
    const HeroViewModelPtr hero = Heroes().SelectHero();
    const int32_t enough = hero ? HeroUtils::GetBooksToHighestLevel(*hero, book) : 0;
    const int32_t left =
        std::min(GameData::Instance().BagData->GetItemCount(book.id), enough) - (*onTheirWay)[book.id];
    if (left < 1) return true;
    count = std::min(count, left);
    (*onTheirWay)[book.id] += count;
    const bool isSent = NetManager::Instance().SendOrTell(
        Game::Protocols::CgHeroAddExp{.heroId = Heroes().selectHeroID, .itemMetaId = book.id, .count = count},
        [sent = onTheirWay, id = book.id, count](const auto&) { (*sent)[id] -= count; });
    if (!isSent) (*onTheirWay)[book.id] -= count;
    return isSent;
  }
  void OnTapped(const Book& book) {
    if (std::exchange(hasReadOn, false)) return;  // that was the end of holding it
    if (book.count > 0) {
      if (!AskBeforeWaste(*book.meta)) Read(*book.meta, 1);
    } else {
      Heroes().expId = book.meta->id;
      PanelUtils::OpenPanel(PanelID::BuyExpPanel);
    }
  }
  // True when he would learn from less than half of it: the player says whether that is worth a book.
  bool AskBeforeWaste(const MetaItem& book) {
    const HeroViewModelPtr hero = Heroes().SelectHero();
    const int64_t missing = hero ? HeroGameData::ExperienceToHighestLevel(*hero) : 0;
    const int64_t experience = ParseInt64(book.param1).value_or(0);
    if (missing < 1 || 2 * missing >= experience) return false;
    ShowDialog<ME_ConfirmPopup>(
        {.title = LocalizationManager::GetContent("uiHeroLevelUp"),
         .content = LocalizationManager::GetContent("uiHeroBookWaste", missing, experience - missing),
         .okBtn = "uiHeroReadAnyway",
         .OnOkAction = [self = Ref<HeroBooks>(this), &book](const std::any&) {
           if (self) self->Read(book, 1);
         }});
    return true;
  }
  void OnHeld(const Book& book, bool isHeld) {
    constexpr double untilReadingOn = 1;
    Leave();
    if (isHeld) hasReadOn = false;
    if (!isHeld || book.count < 1) return;
    held = book.meta;
    const MetaSetting& setting = *MetaSetting::Inst();
    timer =
        CallEvery(this, untilReadingOn, std::max(setting.expRefresh, 1), forever, {this, &HeroBooks::ReadOn});
  }
  void ReadOn() {
    if (!held) return;
    hasReadOn = true;
    if (AskBeforeWaste(*held) || !Read(*held, MetaSetting::Inst()->expRefreshNum)) Leave();
  }

  WindowOf<BooksParts, BasePanelWindow> window;
  const MetaItem* held = nullptr;
  bool hasReadOn = false;
  // Books that the server was told of, by their kind.
  std::shared_ptr<std::map<int32_t, int32_t>> onTheirWay = std::make_shared<std::map<int32_t, int32_t>>();
  TimerHandle timer;
};

}  // namespace

std::unique_ptr<HeroTab> MakeHeroBooks() { return std::make_unique<HeroBooks>(); }

}  // namespace HotFix_Project
