// Stands in for the payment plugin: a shop that sells to everyone and takes no money. It writes down what it
// is asked, line by line, and answers while it is updated.
#include <unistd.h>

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace {

using Text = const char*;

// Answers the payment plugin's C functions from a few globals. A call is written down by Note, and
// if it owes an answer, it puts a closure into the queue and returns; CS_QV_Pay_Update runs the
// queue later. Handlers therefore need to be set before the update that answers, not before the
// request. Tests read the record with StandIn_Calls and choose what comes back with StandIn_Answer
// and StandIn_Tell.
std::string calls;  // "CS_QV_Pay_SetUserID|1001" and a line feed, for each
std::vector<std::function<void()>> answers;
// The first owns the text that StandIn_Calls has returned, so that pointer holds until the next
// call of it. An empty nextAnswer means that the purchase goes well.
std::string said, nextAnswer;
void (*onResult)(Text requestId, Text result);
void (*onInitialized)(int error, Text providersJson);
void (*onList)(int error, Text provider, Text productListJson);
void (*onBought)(Text productInfoJson);

constexpr Text products = R"({"buy_list":[
  {"channel":"gplay","product_id":"chest_small","cp_product":"chest_small","name":"A chest","price":"0.99",
   "currency":"USD","quantity":"1","category":"1","times_limit":"0"},
  {"channel":"gplay","product_id":"chest_large","cp_product":"chest_large","name":"A large chest","price":"4.99",
   "currency":"USD","quantity":"1","category":"1","times_limit":"0"}]})";

// A std::string must not be made from a null pointer, so null gets a spelling of its own in the
// record.
std::string ToText(Text text) { return text ? text : "(none)"; }
std::string ToText(int number) { return std::to_string(number); }

// Joins the name and the arguments with bars: a provider "gplay" and the number 1 become
// "CS_QV_Pay_SetPayTestEnabled|gplay|1". The ToText overloads decide which argument types are
// possible.
template <class... Arguments>
void Note(Text function, Arguments... arguments) {
  calls += function;
  ((calls += "|" + ToText(arguments)), ...);
  calls += "\n";
}

// Keeps the pointer and not a copy of the text, so callers must pass something that lives on, as
// the literals here do. The answer is dropped if no handler is set by the time of the update.
int Authorize(Text request) {
  answers.push_back([request] {
    if (onResult) onResult(request, R"({"access_token":"stand-in"})");
  });
  return 1;
}

}  // namespace

extern "C" {

// Since it was last asked.
Text StandIn_Calls() {
  said = std::exchange(calls, "");
  return said.c_str();
}
// The next purchase's answer, in place of a good one; "-" for none.
void StandIn_Answer(Text answer) { nextAnswer = answer; }
// An answer that nobody asked for just now.
void StandIn_Tell(Text answer) {
  // Copied, because the caller's buffer may be gone when the update comes.
  answers.push_back([text = std::string(answer)] { onBought(text.c_str()); });
}

void CS_QV_Auth_SetResultHandler(decltype(onResult) handler) { onResult = handler; }
int CS_QV_Auth_Authorize(Text clientId, Text user, Text, Text deviceId) {
  Note("CS_QV_Auth_Authorize", clientId, user, deviceId);
  return Authorize("AUTHORIZE");
}
// Only noted: no answer is queued here, unlike with the other ways to authorize.
int CS_QV_Auth_ExternAuthorize(Text user, Text, Text accountId, Text) {
  Note("CS_QV_Auth_ExternAuthorize", user, accountId);
  return 1;
}
int CS_QV_Auth_VerifyThirdParty(Text clientId, Text user, Text, Text deviceId) {
  Note("CS_QV_Auth_VerifyThirdParty", clientId, user, deviceId);
  return Authorize("VERIFY");
}
int CS_QV_Auth_AuthorizeAnonymous(Text clientId, Text, Text, Text, Text deviceId, Text user, Text) {
  Note("CS_QV_Auth_AuthorizeAnonymous", clientId, deviceId, user);
  return Authorize("ANONYMOUS");
}
int CS_QV_Auth_PictureCode() {
  Note("CS_QV_Auth_PictureCode");
  return Authorize("PICTURE");
}

void CS_QV_Pay_SetInitializedHandler(decltype(onInitialized) handler) { onInitialized = handler; }
void CS_QV_Pay_SetGotBuyItemListHandler(decltype(onList) handler) { onList = handler; }
void CS_QV_Pay_SetItemBoughtHandler(decltype(onBought) handler) { onBought = handler; }
void CS_QV_Pay_SetUserID(Text userId) { Note("CS_QV_Pay_SetUserID", userId); }
void CS_QV_Pay_InitializeIabService(Text providers) {
  Note("CS_QV_Pay_InitializeIabService", providers);
  answers.push_back([] { onInitialized(0, "{}"); });
}
void CS_QV_Pay_SetPayCountry(Text provider, Text country) {
  Note("CS_QV_Pay_SetPayCountry", provider, country);
}
void CS_QV_Pay_SetPayTestEnabled(Text provider, int on) { Note("CS_QV_Pay_SetPayTestEnabled", provider, on); }
void CS_QV_Pay_SetCustomizePayUrl(Text provider, Text url) {
  Note("CS_QV_Pay_SetCustomizePayUrl", provider, url);
}
void CS_QV_Pay_GetBuyItemList() {
  Note("CS_QV_Pay_GetBuyItemList");
  answers.push_back([] { onList(0, "gplay", products); });
}
void CS_QV_Pay_BuyItemEx(Text provider, Text, Text, Text productId, int quantity, Text productIdInGame,
                         Text userData) {
  Note("CS_QV_Pay_BuyItemEx", provider, productId, quantity, productIdInGame, userData);
  static int orders = 0;
  // Taken out as it is read, so a prepared answer serves one purchase and the next one goes well
  // again.
  std::string answer = std::exchange(nextAnswer, "");
  if (answer.empty()) {
    // The first purchase in process 4321 gets "order-4321-1", the second "order-4321-2". The
    // process number keeps the orders of runs beside each other apart.
    answer = R"({"product_id":")" + std::string(productId) + R"(","order_id":"order-)" +
             std::to_string(getpid()) + "-" + std::to_string(++orders) + R"("})";
  }
  // With "-" nothing is queued, neither success nor failure, and the buyer goes on waiting.
  if (answer != "-") StandIn_Tell(answer.c_str());
}
int CS_QV_Pay_RemovePayPage(Text provider) {
  Note("CS_QV_Pay_RemovePayPage", provider);
  return 1;
}
void CS_QV_Pay_RestoreTransactions(Text provider) { Note("CS_QV_Pay_RestoreTransactions", provider); }
void CS_QV_Pay_Update() {
  // The queue is emptied before its answers run. A handler may make a new request at once; its
  // answer then goes into the fresh queue for the next update, and the vector in the loop doesn't
  // change underneath it.
  auto due = std::move(answers);
  answers.clear();
  for (const auto& answer : due) answer();
}

int CS_QV_Services_Init(Text env, Text dataCenter, Text eveUrl, Text services, Text scopes, Text clientId,
                        Text deviceId) {
  Note("CS_QV_Services_Init", env, dataCenter, eveUrl, services, scopes, clientId, deviceId);
  return 1;
}
void CS_QV_Services_SetGameServerId(Text id) { Note("CS_QV_Services_SetGameServerId", id); }
}
