// The requests that have no answer yet, and whose each answer is. A reply tells by its kind which requests it may be
// for, a refusal doesn't even tell that. The number that either carries is its request's with one server; another one
// counts its answers, and may send them in another order.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "net/BizMsg.h"

namespace HotFix_Project {

class OpenRequests {
 public:
  struct Request {
    int32_t msgId;
    IMessage message;
    std::vector<Game::Net::Answered> hearers = {};  // none: the client asked by itself
    bool isOrder = false;                           // of the player's, which a lost link may have lost
    bool isGivenUp = false;                         // it counts as refused, but its answer may still come
  };
  struct Refusal {
    Request request;
    Game::Net::Msg::BizMsg message;
  };

  Request& Add(int32_t number, Request request);
  // None: nobody has asked for this reply.
  std::optional<Request> TakeAnswered(int32_t replyId, int32_t number);
  void TakeRefusal(const Game::Net::Msg::BizMsg& refusal, int32_t number);
  // One of those whose request is known by now. After each answer there may be more of them.
  std::optional<Refusal> NextRefused();
  // What is known of it, with its hearers; none when it has ended before.
  std::optional<Request> GiveUp(int32_t number);
  // A new link brings no answers to what was asked over the old one, and leads to another server.
  std::vector<Request> TakeAll();

 private:
  using Requests = std::map<int32_t, Request>;  // by their numbers, the oldest first

  Requests::iterator Find(int32_t replyId, int32_t number);
  Requests::iterator OldestWaiting();
  Request Take(Requests::iterator request) { return std::move(requests.extract(request).mapped()); }

  Requests requests;
  bool areNumbersOurs = true;  // the answers of this connection carry the numbers of their requests
  bool isInOrder = true;       // and came in the order of these
  std::vector<Refusal> refused;
  std::vector<Game::Net::Msg::BizMsg> unclaimed;  // refusals of some request up to the one below
  int32_t newestUnclaimed = 0;
};

}  // namespace HotFix_Project
