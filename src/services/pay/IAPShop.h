// What can be bought for money, as the gateway offers it: packages in groups, the most important group first.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "gateway/link/Ins.h"
#include "schema/cspb.h"

namespace Logic {

// A package, and what a shop's screen asks about it.
class IAPPackageBase {
 public:
  enum class TagType : int32_t { None, Square, Circle, SquareExtra };

  std::shared_ptr<cspb::IAPShopCommon> BaseData;

  int32_t GetCD() const;  // premium currency inside
  int32_t GetGoodsNum() const;
  int32_t GetItemsNum() const { return GetGoodsNum() + GetCD() > 0 ? 1 : 0; }

  bool IsTimerLimit() const { return BaseData->TimeStart != 0; }
  int64_t GetLeftTime() const;  // milliseconds; negative when it is over
  bool IsCounterLimit() const { return BaseData->UpperLimit != 0; }
  int32_t GetCounterLeft() const { return BaseData->UpperLimit - BaseData->Bought; }

  bool HasSubscript(Engine::Color& color) const;
  bool HasTag(TagType& type, int32_t& value) const;

  // Ready to show, with their colours
  std::string GetTitle() const { return Colored(BaseData->PkgTitle, "title"); }
  std::string GetDesc() const { return Colored(BaseData->PkgDesc, "desc"); }
  std::string GetPrice() const { return Colored(BaseData->Price, "price"); }
  std::string GetCDDesc() const;
  std::string GetItemColor() const { return ColorOf("get"); }
  std::string GetTimeColor() const { return ColorOf("color"); }
  std::string GetCountColor() const { return ColorOf("limit"); }

 private:
  std::string Colored(const std::shared_ptr<cspb::IAPLocale>& text, const std::string& color) const;
  std::string ColorOf(const std::string& name) const;  // white when it has none
};

// How packages of a category are treated.
struct IAPPackageFactory {
  enum class DealLimit : int32_t { Gray, Delete };  // when sold out
  static bool IsKnown(const std::string& category);
  static DealLimit GetDealLimit(const std::string& category);
  static int32_t GetPriority(const std::string& category);
};

class LIAPShopMgr : public THelper::Ins<LIAPShopMgr> {
 public:
  using Group = std::vector<IAPPackageBase>;
  static constexpr const char* unknownCategory = "unknown_pkg";

  const std::string CDNPath;  // where the packages' pictures are

  LIAPShopMgr();  // begins to hear the gateway
  ~LIAPShopMgr() override;

  bool NeedReqIAPShopList() const { return m_Packages.Empty(); }
  void DoGetIAPShopListReq();

  const Engine::OrderedMap<std::string, Group>& ShopPackages() const { return m_Packages; }

 private:
  void OnGetIAPShopList(const cspb::GetIAPShopListAck& ack);
  void RefreshPackage(const std::shared_ptr<cspb::IAPShopCommon>& info);
  void DeletePackage(const std::string& productKey);

  Engine::OrderedMap<std::string, Group> m_Packages;
};

}  // namespace Logic
