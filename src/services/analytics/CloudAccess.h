// The right to use a cloud's services, which the identity service lends to everyone who names the game's
// pool, for an hour or so. Requests wait until it is there.
#pragma once

#include <memory>
#include <string>

#include "engine/device/Http.h"

namespace QVW {

class CloudAccess : public std::enable_shared_from_this<CloudAccess> {
 public:
  CloudAccess(std::string poolId, std::string region)
      : poolId(std::move(poolId)), region(std::move(region)) {}

  using Answered = std::function<void(const Engine::HttpAnswer&)>;
  // Signs the request for a service in a region and sends it.
  void Send(Engine::HttpRequest request, std::string service, std::string serviceRegion, Answered then);

  // A request as the cloud's services take them: what is asked, and a JSON text.
  static Engine::HttpRequest Request(const std::string& server, const std::string& target, std::string json);

 private:
  struct Waiting {
    Engine::HttpRequest request;
    Answered then;
  };
  void AskForIdentity();
  void AskForCredentials();
  void Finish(const Engine::HttpAnswer& answer);
  void SendSigned(Waiting waiting);

  const std::string poolId, region;
  std::string identity, key, secret, session;
  int64_t end = 0;  // of the credentials, in milliseconds since 1970
  bool isAsking = false;
  std::vector<Waiting> waiting;
};

}  // namespace QVW
