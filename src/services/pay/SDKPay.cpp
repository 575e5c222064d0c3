/*
 * Carries the game's calls to the native plugin and the plugin's answers back to C++ handlers. A
 * question stores its handler in the shared state, gives the plugin a plain callback and then
 * calls the function; the callback takes the handler out and passes the texts on. Nearly all calls
 * go through Call, which lets them through only when the module is registered and the client runs
 * on a device. Bootstrap must therefore run before anything else here.
 */
#include "services/pay/SDKPay.h"

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <utility>

#include "engine/assets/Resources.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/NativeLibrary.h"

namespace QVW {

using Engine::Log;
using Engine::LogError;

namespace {

struct Plugin : Engine::NativeLibrary {
  Plugin() : NativeLibrary("qvpay") {}
};

struct State {
  Plugin plugin;
  SDKPay::InitializedHandler sInitializedHandler;
  SDKPay::GotBuyItemListHandler sGotBuyItemListHandler;
  // The handler of a purchase is used up by one answer, while unclaimed stays until another
  // listener replaces it.
  SDKPay::ItemBoughtHandler sItemBoughtHandler, unclaimed;
  SDKPay::ResultHandler sResultHandler;
};
// With constinit the holder is set up without code that runs at start, so static initializers of
// other files cannot find it unset.
constinit Engine::Global<State> state;

class SDKPayModule : public SDKBase {
 public:
  // The name must be the one CheckInst asks for; with another, every call would be refused as not
  // supported.
  SDKPayModule() : SDKBase(8, "SDKPay") {}
  void SDKUpdate() override {
    if (IsDeviceRun()) state->plugin.Call("CS_QV_Pay_Update");
  }
};

// A null becomes an empty text. The result is a string of its own, so handlers do not depend on
// the plugin's memory.
std::string TextOf(const char* text) { return text ? Engine::ToValidUtf8(text) : ""; }

// What the plugin calls. The handler may ask again, so it leaves its place first.
void InitializedHandlerCB(int32_t error, const char* providersJson) {
  // If the handler calls Init again, that stores a new handler here; emptying the place only after
  // the call would throw the new one away.
  auto handler = std::exchange(state->sInitializedHandler, nullptr);
  Log(std::string("InitializedHandlerCB sInitializedHandler == null ? ") + (handler ? "No" : "Yes"));
  if (handler) handler(error, TextOf(providersJson));
}
void GotBuyItemListHandlerCB(int32_t error, const char* provider, const char* productListJson) {
  auto handler = std::exchange(state->sGotBuyItemListHandler, nullptr);
  Log(std::string("GotBuyItemListHandlerCB sGotBuyItemListHandler == null ? ") + (handler ? "No" : "Yes"));
  if (handler) handler(error, TextOf(provider), TextOf(productListJson));
}
void ItemBoughtHandlerCB(const char* productInfoJson) {
  auto handler = std::exchange(state->sItemBoughtHandler, nullptr);
  Log(std::string("ItemBoughtHandlerCB sItemBoughtHandler == null ? ") + (handler ? "No" : "Yes"));
  // With nobody waiting, the listener is copied and not taken out, so it hears the next one too.
  // If one purchase is answered twice, the first answer goes to the buyer and the second to the
  // listener.
  if (!handler) handler = state->unclaimed;
  if (handler) handler(TextOf(productInfoJson));
}
// All the questions of authority share this one place, so a second one asked before the first is
// answered takes over its answer.
void ResultHandlerCB(const char* requestId, const char* result) {
  if (auto handler = std::exchange(state->sResultHandler, nullptr))
    handler(TextOf(requestId), TextOf(result));
}

bool IsThere() {
  if (!SDKPay::CheckInst()) LogError("SDKPay Not Support!");
  return SDKPay::CheckInst();
}

// The plugin's functions take C strings. The pointer is good only while the text lives, which here
// is until the call returns; numbers pass through the other overload unchanged.
const char* Plain(const std::string& text) { return text.c_str(); }
template <class Value>
Value Plain(Value value) {
  return value;
}

// Where a shop can be reached, calls the plugin's function. A truth is a number there.
template <class Result = void, class... Arguments>
Result Call(const char* function, const Arguments&... arguments) {
  // Without the plugin the result is the type's zero, so a number comes back as 0. IsThere is
  // asked first, so a missing module is logged even where there is no device.
  if (!IsThere() || !IsDeviceRun()) return Result();
  return state->plugin.Call<Result>(function, Plain(arguments)...);
}

template <class... Arguments>
void AskAuthority(SDKPay::ResultHandler handler, const char* function, const Arguments&... arguments) {
  // Here the handler is dropped without an answer, unlike in Init, GetBuyItemList and BuyItem,
  // which answer at once off the device.
  if (!IsThere() || !IsDeviceRun()) return;
  // The handler must be in its place before the question is asked, or a quick answer would find
  // nobody.
  state->sResultHandler = std::move(handler);
  state->plugin.Call("CS_QV_Auth_SetResultHandler", &ResultHandlerCB);
  Call<int32_t>(function, arguments...);
}

void CopyRes() {
  std::string target = Engine::TheDevice().dataFolder + "/cacert.pem";
  std::error_code ignored;
  // A file already there is left as it is. The error code keeps exists from throwing; if the check
  // itself fails, the copy is tried.
  if (std::filesystem::exists(target, ignored)) return Engine::LogWarning("cacert.pem aready Exists..");
  auto* certificates = Engine::Resources::Exists("Res/Config/cacert.pem")
                           ? Engine::Resources::Load<Engine::TextAsset>("Res/Config/cacert.pem")
                           : nullptr;
  if (!certificates) return LogError("CopyRes cacert.pem not find!!!!!!!!");
  if (Engine::ReplaceFile(target, certificates->bytes))
    Log("CopyRes cacert.pem Success!!!!!!!!");
  else
    LogError(std::string("CopyRes write cacert.pem faild!!!!!!!!! e: ") + std::strerror(errno));
}

}  // namespace

void SDKPay::Bootstrap() {
  // Registering comes first, since CheckInst, and with it every call to the shop, depends on it.
  SDKMgr::RegisterSDK(std::make_shared<SDKPayModule>());
  CopyRes();
}

void SDKPay::ServicesInit(Text env, Text dataCenter, Text eveURL, Text serviceList, Text scopes,
                          Text clientId, Text deviceId) {
  Call<int32_t>("CS_QV_Services_Init", env, dataCenter, eveURL, serviceList, scopes, clientId, deviceId);
}
void SDKPay::SetGameServerId(Text gameServerId) { Call("CS_QV_Services_SetGameServerId", gameServerId); }

void SDKPay::ExternalAuthorize(Text user, Text password, Text accountId, Text accessToken) {
  Call<int32_t>("CS_QV_Auth_ExternAuthorize", user, password, accountId, accessToken);
}
void SDKPay::Authorize(Text clientId, Text user, Text password, Text deviceId, ResultHandler handler) {
  AskAuthority(std::move(handler), "CS_QV_Auth_Authorize", clientId, user, password, deviceId);
}
void SDKPay::VerifyThirdParty(Text clientId, Text user, Text password, Text deviceId, ResultHandler handler) {
  AskAuthority(std::move(handler), "CS_QV_Auth_VerifyThirdParty", clientId, user, password, deviceId);
}
void SDKPay::PictureCode(ResultHandler handler) {
  AskAuthority(std::move(handler), "CS_QV_Auth_PictureCode");
}
void SDKPay::AuthorizeAnonymous(Text clientId, Text clientKey, Text serial, Text pictureCode, Text deviceId,
                                Text user, Text password, ResultHandler handler) {
  AskAuthority(std::move(handler), "CS_QV_Auth_AuthorizeAnonymous", clientId, clientKey, serial, pictureCode,
               deviceId, user, password);
}

void SDKPay::Init(const std::vector<SDKPayProviders>& providers, InitializedHandler handler) {
  if (!IsThere()) return;
  if (providers.empty()) return LogError("SDKPay providers list not be empty!!!!");
  if (!handler) return LogError("SDKPay initHandler == null !!!");
  std::vector<std::string> names;
  // All names are checked before the first setting reaches the plugin, so one empty name leaves
  // nothing half set.
  for (const SDKPayProviders& one : providers) {
    if (one.Provider.empty()) return LogError("SDKPay init some Provider is IsNullOrEmpty!!!");
    names.push_back(one.Provider);
  }
  // The answer comes before Init returns, so the caller must be ready for it when it calls.
  if (!IsDeviceRun()) return handler(-1, "");
  // The settings belong to single providers and go in before the service is started with all their
  // names, joined as in "a,b".
  for (const SDKPayProviders& one : providers) {
    if (one.DebugMode) Call("CS_QV_Pay_SetPayTestEnabled", one.Provider, 1);
    if (!one.Country.empty()) Call("CS_QV_Pay_SetPayCountry", one.Provider, one.Country);
    if (!one.PayUrl.empty()) Call("CS_QV_Pay_SetCustomizePayUrl", one.Provider, one.PayUrl);
  }
  state->sInitializedHandler = std::move(handler);
  state->plugin.Call("CS_QV_Pay_SetInitializedHandler", &InitializedHandlerCB);
  Call("CS_QV_Pay_InitializeIabService", Engine::Join(names, ","));
}

void SDKPay::SetUserID(Text userId) { Call("CS_QV_Pay_SetUserID", userId); }

void SDKPay::GetBuyItemList(GotBuyItemListHandler handler) {
  if (!IsThere()) return;
  if (!handler) return LogError("SDKPay GetBuyItemList handler == null !!!");
  if (!IsDeviceRun()) return handler(-1, "", "");
  state->sGotBuyItemListHandler = std::move(handler);
  state->plugin.Call("CS_QV_Pay_SetGotBuyItemListHandler", &GotBuyItemListHandlerCB);
  Call("CS_QV_Pay_GetBuyItemList");
}

void SDKPay::BuyItem(Text provider, Text userIp, Text payToken, Text productId, int32_t quantity,
                     Text productIdInGame, Text userData, ItemBoughtHandler handler) {
  if (!IsThere()) return;
  if (!handler) return LogError("SDKPay BuyItem handler == null !!!");
  // Off the device the buyer gets an empty text, still within this call; the handler must be able
  // to read that as no purchase.
  if (!IsDeviceRun()) return handler("");
  state->sItemBoughtHandler = std::move(handler);
  state->plugin.Call("CS_QV_Pay_SetItemBoughtHandler", &ItemBoughtHandlerCB);
  Call("CS_QV_Pay_BuyItemEx", provider, userIp, payToken, productId, quantity, productIdInGame, userData);
}

void SDKPay::ListenToUnclaimedItems(ItemBoughtHandler listener) {
  // The listener is stored before the callback is set, because kept purchases may arrive as soon
  // as the plugin has it. Setting the callback here lets them come before anything is bought in
  // this run.
  state->unclaimed = std::move(listener);
  Call("CS_QV_Pay_SetItemBoughtHandler", &ItemBoughtHandlerCB);
}

// False also when the plugin could not be reached, as Call then gives 0.
bool SDKPay::RemovePayPage(Text provider) { return Call<int32_t>("CS_QV_Pay_RemovePayPage", provider) != 0; }
void SDKPay::RestoreTransactions(Text provider) { Call("CS_QV_Pay_RestoreTransactions", provider); }

}  // namespace QVW
