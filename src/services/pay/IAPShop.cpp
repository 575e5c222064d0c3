/*
 * Keeps the packages that the gateway offers, grouped by category, and answers what a shop screen
 * asks about one of them. A list answer rebuilds all groups, a payment notice replaces or removes
 * one package, and a DeletePackage event removes one by its key. Each change is made before the
 * matching event is fired, so listeners that read ShopPackages see the new state. The table of
 * categories decides which groups are shown, their order, and what becomes of a package that is
 * sold out.
 */
#include "services/pay/IAPShop.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/login/GameTime.h"
#include "gateway/platform/Entrance.h"

namespace Logic {

using Common::EventMgr, Common::MessageMgr, Common::TEventType;
using Engine::Format, Engine::Log, Engine::ToText;

namespace {

using DealLimit = IAPPackageFactory::DealLimit;

struct Category {
  const char* name;
  bool isKnown;  // its packages can be shown
  DealLimit whenSoldOut;
  // The higher number comes first in the shop.
  int32_t priority;
};
// Names must match the gateway's Function text exactly. Packages of categories that are not known
// land in the unknown group whatever their priority, so the order shown is normal_pkg (50),
// scene_pkg (40), daily_special_offer (30), basic_CDs (20). Only daily_special_offer stays,
// greyed, when sold out.
constexpr Category categories[] = {{"first_purchase_event", false, DealLimit::Delete, 70},
                                   {"recommend_pkg", false, DealLimit::Delete, 60},
                                   {"normal_pkg", true, DealLimit::Delete, 50},
                                   {"scene_pkg", true, DealLimit::Delete, 40},
                                   {"daily_special_offer", true, DealLimit::Gray, 30},
                                   {"basic_CDs", true, DealLimit::Delete, 20},
                                   {"month_card", false, DealLimit::Delete, 10},
                                   {LIAPShopMgr::unknownCategory, false, DealLimit::Delete, 0}};
// Stands for names that are not in the table; it ranks just above unknownCategory.
constexpr Category anyOther{"", false, DealLimit::Delete, 1};

const Category& Find(const std::string& name) {
  auto found = std::ranges::find(categories, name, &Category::name);
  return found == std::end(categories) ? anyOther : *found;
}

// "#FF8000"; white for what is none.
Engine::Color ColorIn(const std::string& text) {
  Engine::Color color;
  try {
    // The reader throws on text it cannot take; the colour then keeps the value it was created
    // with.
    Engine::FieldKindOf<Engine::Color>().read({"colour", nullptr, &color, {}}, text, Engine::NoReferences());
  } catch (const std::runtime_error&) {
  }
  return color;
}

std::string InColor(const std::string& color, const std::string& text) {
  return Format("<color={0}>{1}</color>", {color, text});
}

}  // namespace

bool IAPPackageFactory::IsKnown(const std::string& category) { return Find(category).isKnown; }
DealLimit IAPPackageFactory::GetDealLimit(const std::string& category) { return Find(category).whenSoldOut; }
int32_t IAPPackageFactory::GetPriority(const std::string& category) { return Find(category).priority; }

// Goods may be null and counts as 0, but BaseData must be set: the manager never stores a package
// without it.
int32_t IAPPackageBase::GetCD() const { return BaseData->Goods ? BaseData->Goods->CDs : 0; }
int32_t IAPPackageBase::GetGoodsNum() const {
  return BaseData->Goods ? static_cast<int32_t>(BaseData->Goods->GoodsElem.size()) : 0;
}
int64_t IAPPackageBase::GetLeftTime() const {
  // Start and duration are in seconds, the server's clock in milliseconds. Start 1000, duration 60
  // and a clock of 1030000 leave 1060000 - 1030000 = 30000. It means something only when
  // IsTimerLimit holds.
  return (BaseData->TimeStart + BaseData->TimeDuration) * 1000 - GameTime::RrealtimeServerTime();
}

// The text "0" means no subscript; color is written in either case.
bool IAPPackageBase::HasSubscript(Engine::Color& color) const {
  color = ColorIn(BaseData->SubScript);
  return BaseData->SubScript != "0";
}

// Text that is no number is logged and counts as 0, which is None, so the result is false. Both
// outputs are written even then.
bool IAPPackageBase::HasTag(TagType& type, int32_t& value) const {
  auto number = Engine::ParseInt32(BaseData->Tag);
  if (!number) Log("invalid SubscriptType" + BaseData->Tag);
  type = static_cast<TagType>(number.value_or(0));
  value = BaseData->Goods ? BaseData->Goods->ExtraCDs : 0;
  return type != TagType::None;
}

std::string IAPPackageBase::Colored(const std::shared_ptr<cspb::IAPLocale>& text,
                                    const std::string& color) const {
  if (!text) return "";
  // The locale key is shown when the gateway sent no finished text.
  const std::string& shown = text->Content.empty() ? text->LocaleKey : text->Content;
  const std::string* value = BaseData->ColorParam.Find(color);
  return value ? InColor(*value, shown) : shown;
}
std::string IAPPackageBase::ColorOf(const std::string& name) const {
  const std::string* value = BaseData->ColorParam.Find(name);
  return value ? *value : "#ffffff";
}
std::string IAPPackageBase::GetCDDesc() const {
  const std::string *get = BaseData->ColorParam.Find("get"), *number = BaseData->ColorParam.Find("num");
  // Needs both colours; if one is missing the whole text stays plain, such as "GET 50".
  if (!get || !number) return "GET " + ToText(GetCD());
  return InColor(*get, "GET ") + InColor(*number, ToText(GetCD()));
}

// The handlers capture this and are registered under it as their owner.
LIAPShopMgr::LIAPShopMgr() : CDNPath(QVW::Entrance::GetEntranceInfo("cdn_url")) {
  EventMgr::RegisterEvent(
      TEventType::DeletePackage,
      [this](const Common::Arguments& args) { DeletePackage(Common::ArgumentAt<std::string>(args, 0)); },
      this);
  MessageMgr::RegisterMsg<cspb::GetIAPShopListAck>(this, [this](const auto& ack) {
    Log("IAPShopListAck");
    // Stored before the event goes out, so that screens redraw from the new groups.
    OnGetIAPShopList(*ack);
    EventMgr::FireEvent(TEventType::ShopPackageList, {IMessage(ack)});
  });
  MessageMgr::RegisterMsg<cspb::IAPPopupNtf>(this, [](const auto& ntf) {
    Log("IAPPopupNtf");
    EventMgr::FireEvent(TEventType::PacakgePopup, {IMessage(ntf)});
  });
  MessageMgr::RegisterMsg<cspb::IAPPayNtf>(this, [this](const auto& ntf) {
    Log("IAPPayNtf " + ntf->ProductKey);
    // The notice may come without a package; BuyPackageAsset is fired all the same, and after
    // RefreshPackage when there is one.
    if (ntf->info) RefreshPackage(ntf->info);
    EventMgr::FireEvent(TEventType::BuyPackageAsset, {IMessage(ntf)});
  });
}

LIAPShopMgr::~LIAPShopMgr() = default;

void LIAPShopMgr::DoGetIAPShopListReq() { MessageMgr::Send(cspb::GetIAPShopListReq{}); }

void LIAPShopMgr::OnGetIAPShopList(const cspb::GetIAPShopListAck& ack) {
  // A vector, not a map, because the groups are sorted by priority afterwards.
  std::vector<std::pair<std::string, Group>> groups;
  Group unknown;
  for (const auto& info : ack.ShopList) {
    if (!info) continue;
    if (!IAPPackageFactory::IsKnown(info->Function)) {
      unknown.push_back({info});
      continue;
    }
    auto group = std::ranges::find(groups, info->Function, &std::pair<std::string, Group>::first);
    // insert may move the storage, so the iterator it returns must replace the old one.
    if (group == groups.end()) group = groups.insert(group, {info->Function, {}});
    group->second.push_back({info});
  }
  std::ranges::stable_sort(groups, std::greater(),
                           [](const auto& group) { return IAPPackageFactory::GetPriority(group.first); });
  // Added after sorting, so it is last, and added even when empty. After any answer m_Packages
  // therefore has an entry, and NeedReqIAPShopList no longer asks for a list, even if the shop was
  // empty.
  groups.emplace_back(unknownCategory, std::move(unknown));
  m_Packages.Clear();
  for (auto& [category, packages] : groups) m_Packages.Add(category, std::move(packages));
}

// The gateway names the package in `ProductID` here.
void LIAPShopMgr::RefreshPackage(const std::shared_ptr<cspb::IAPShopCommon>& info) {
  for (auto& [category, packages] : m_Packages) {
    auto package = std::ranges::find(packages, info->ProductID,
                                     [](const auto& one) { return one.BaseData->ProductKey; });
    if (package == packages.end()) continue;
    package->BaseData = info;
    // Counted on the new data: with a limit of 3 and 3 bought, 0 are left and the package is sold
    // out.
    bool isSoldOut = package->GetCounterLeft() < 1;
    if (isSoldOut && IAPPackageFactory::GetDealLimit(info->Function) == DealLimit::Delete)
      packages.erase(package);
    // Returning here ends the loops right after the erase, which made the iterator invalid. The
    // event carries info, not the erased package. When nothing matches, no event is fired.
    return EventMgr::FireEvent(TEventType::RefreshPackage, {IMessage(info)});
  }
}

void LIAPShopMgr::DeletePackage(const std::string& productKey) {
  // An empty key would match a package that has no key of its own.
  if (productKey.empty()) return;
  for (auto& [category, packages] : m_Packages) {
    auto package =
        std::ranges::find(packages, productKey, [](const auto& one) { return one.BaseData->ProductKey; });
    if (package == packages.end()) continue;
    packages.erase(package);
    // Fired without the package, unlike in RefreshPackage, so listeners must cope with no
    // argument. The group stays, even if it is now empty.
    return EventMgr::FireEvent(TEventType::RefreshPackage);
  }
}

}  // namespace Logic
