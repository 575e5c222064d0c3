#include "Code/Framework/core/OpenRequests.h"

#include <algorithm>
#include <utility>

namespace HotFix_Project {

using Game::Net::Msg::BizMsg;

OpenRequests::Request& OpenRequests::Add(int32_t number, Request request) {
  return requests[number] = std::move(request);
}

std::optional<OpenRequests::Request> OpenRequests::TakeAnswered(int32_t replyId, int32_t number) {
  auto request = Find(replyId, number);
  if (request == requests.end()) return std::nullopt;
  isInOrder = isInOrder && request == OldestWaiting();
  return Take(request);
}

// A reply's id is the one after its request's. Among several of them its number tells, or else their order. Whoever has
// been given up may never get his answer, and a server that counts its answers gives his number to the next one.
OpenRequests::Requests::iterator OpenRequests::Find(int32_t replyId, int32_t number) {
  auto isMeant = [=](const auto& request) { return request.second.msgId + 1 == replyId; };
  auto named = requests.find(number);
  const bool isNamed = named != requests.end() && isMeant(*named);
  if (isNamed && areNumbersOurs && !named->second.isGivenUp) return named;
  auto oldest = std::ranges::find_if(
      requests, [&](const auto& request) { return isMeant(request) && !request.second.isGivenUp; });
  if (oldest == requests.end())
    oldest = isNamed && areNumbersOurs ? named : std::ranges::find_if(requests, isMeant);
  if (oldest != requests.end() && !isNamed) areNumbersOurs = false;
  return oldest;
}

OpenRequests::Requests::iterator OpenRequests::OldestWaiting() {
  return std::ranges::find_if(requests, [](const auto& request) { return !request.second.isGivenUp; });
}

// Where the number of a refusal tells nothing, the order does; and where there is none, it is known whose it is when
// all others of its time have their answers.
void OpenRequests::TakeRefusal(const BizMsg& refusal, int32_t number) {
  auto request = areNumbersOurs ? requests.find(number) : requests.end();
  areNumbersOurs = request != requests.end();
  if (!areNumbersOurs && isInOrder) request = OldestWaiting();
  if (request != requests.end()) return refused.push_back({Take(request), refusal});
  unclaimed.push_back(refusal);
  newestUnclaimed = requests.empty() ? 0 : requests.rbegin()->first;
}

std::optional<OpenRequests::Refusal> OpenRequests::NextRefused() {
  if (refused.empty() && !unclaimed.empty()) {
    auto isMeant = [this](const auto& request) {
      return request.first <= newestUnclaimed && !request.second.isGivenUp;
    };
    const auto waiting = std::ranges::count_if(requests, isMeant);
    if (waiting > std::ssize(unclaimed)) return std::nullopt;
    if (waiting == 0) unclaimed.clear();
    for (const BizMsg& refusal : std::exchange(unclaimed, {})) {
      auto request = std::ranges::find_if(requests, isMeant);
      if (request != requests.end()) refused.push_back({Take(request), refusal});
    }
  }
  if (refused.empty()) return std::nullopt;
  Refusal next = std::move(refused.front());
  refused.erase(refused.begin());
  return next;
}

std::optional<OpenRequests::Request> OpenRequests::GiveUp(int32_t number) {
  auto silent = requests.find(number);
  if (silent == requests.end() || silent->second.isGivenUp) return std::nullopt;
  if (!unclaimed.empty()) unclaimed.pop_back();  // most likely it was this one
  Request known = silent->second;
  if (!silent->second.isOrder) silent->second.hearers.clear();  // who ordered hears also a late answer
  silent->second.isGivenUp = true;
  silent->second.isOrder = false;  // the player hears of it now
  return known;
}

std::vector<OpenRequests::Request> OpenRequests::TakeAll() {
  OpenRequests ended = std::exchange(*this, {});
  std::vector<Request> all;
  for (auto& [number, request] : ended.requests) all.push_back(std::move(request));
  return all;
}

}  // namespace HotFix_Project
