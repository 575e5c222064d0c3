/*
 * Sends signed requests to cloud services with borrowed credentials. Send passes a request on at
 * once while the credentials last; otherwise it queues it and starts one round of questions: first
 * for an identity, if none is known, then for credentials. Finish ends the round by sending the
 * queue or by giving the failed answer to those who wait.
 */
#include "services/analytics/CloudAccess.h"

#include "Code/Framework/core/Settings.h"
#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

namespace QVW {

using Engine::HttpAnswer;
using Engine::Json;

namespace {

// A request that comes when the queue is this long is dropped, and its callback is not called.
constexpr size_t mostWaiting = 1000;
constexpr int64_t leftAtLeast = 60'000;  // milliseconds that credentials still hold when they are used

// A failed answer and unreadable JSON both give an empty value, so the callers need no error path
// of their own: they test the identity or key they get from it.
Json JsonIn(const HttpAnswer& answer) {
  try {
    return answer.error.empty() ? Json::Parse(answer.Text()) : Json();
  } catch (const std::runtime_error&) {
    return nullptr;
  }
}

}  // namespace

Engine::HttpRequest CloudAccess::Request(const std::string& server, const std::string& target,
                                         std::string json) {
  return {.method = "POST",
          .address = server + "/",
          .headers = {{"Content-Type", "application/x-amz-json-1.1"}, {"X-Amz-Target", target}},
          .body = std::move(json)};
}

void CloudAccess::Send(Engine::HttpRequest request, std::string service, std::string serviceRegion,
                       Answered then) {
  request.signer = {.region = std::move(serviceRegion), .service = std::move(service)};
  // If the credentials end at 10:00:00, a request at 9:58:30 goes out at once, while one at
  // 9:59:30 waits for new ones. The initial end of 0 makes the first request wait.
  if (Engine::Time().UtcMilliseconds() + leftAtLeast < end)
    return SendSigned({std::move(request), std::move(then)});
  if (waiting.size() < mostWaiting) waiting.push_back({std::move(request), std::move(then)});
  // One round serves all who wait; later callers only join the queue.
  if (std::exchange(isAsking, true)) return;
  // The identity is kept, so a renewal needs only the second question.
  identity.empty() ? AskForIdentity() : AskForCredentials();
}

void CloudAccess::AskForIdentity() {
  Json question = Json::Object({{"IdentityPoolId", poolId}});
  Engine::Send(
      Request(HotFix::TheSettings().identityServer, "AWSCognitoIdentityService.GetId", question.Write()),
      [self = shared_from_this()](const HttpAnswer& answer) {
        self->identity = JsonIn(answer)["IdentityId"].AsText();
        self->identity.empty() ? self->Finish(answer) : self->AskForCredentials();
      });
}

void CloudAccess::AskForCredentials() {
  Json question = Json::Object({{"IdentityId", identity}});
  Engine::Send(Request(HotFix::TheSettings().identityServer,
                       "AWSCognitoIdentityService.GetCredentialsForIdentity", question.Write()),
               [self = shared_from_this()](const HttpAnswer& answer) {
                 Json credentials = JsonIn(answer)["Credentials"];
                 self->key = credentials["AccessKeyId"].AsText();
                 self->secret = credentials["SecretKey"].AsText();
                 self->session = credentials["SessionToken"].AsText();
                 // Expiration comes in seconds: 1,700,000,000 becomes 1,700,000,000,000. Without a
                 // key the end is 0, so the next Send asks again.
                 self->end = self->key.empty()
                                 ? 0
                                 : Engine::SaturateToInt64(credentials["Expiration"].AsDouble() * 1000);
                 self->Finish(answer);
               });
}

// Without credentials, everyone who waits hears why.
void CloudAccess::Finish(const HttpAnswer& answer) {
  // The flag is cleared and the queue taken out before any callback runs, since a callback may
  // call Send, which then starts a new round with a fresh queue.
  isAsking = false;
  for (Waiting& one : std::exchange(waiting, {})) {
    if (!key.empty())
      SendSigned(std::move(one));
    else if (one.then)
      one.then(answer);
  }
}

void CloudAccess::SendSigned(Waiting one) {
  // Credentials are put in only now, so a request that waited gets the new ones. Send must have
  // set the signer before.
  one.request.signer->key = key;
  one.request.signer->secret = secret;
  one.request.headers.emplace_back("X-Amz-Security-Token", session);
  Engine::Send(std::move(one.request), std::move(one.then));
}

}  // namespace QVW
