// The platform's web services to develop and test against: entrance, configuration, name servers, accounts,
// push registration, and the cloud that collects clicks, which checks who signed. All of it is one server,
// which keeps what it was asked.
//
//   Platform platform(folder, "127.0.0.1:20002");
//   TheSettings().Take(platform.Settings());
//   platform.Answer("/entrance", {.status = 500});      // a fault, until Answer("/entrance")
#pragma once

#include <filesystem>
#include <mutex>
#include <optional>

#include "tools/standins/WebServer.h"

namespace StandIns {

class Platform {
 public:
  // The folder holds the certificate until the end, under a name of its own for each server.
  Platform(const std::filesystem::path& folder, std::string gateway, int32_t port = 0);
  ~Platform();
  int32_t Port() const { return server.Port(); }
  const std::string& Settings() const { return settings; }  // lines by which a client finds all this

  // In place of what it says by itself at this path; none gives that back.
  void Answer(const std::string& path, std::optional<WebAnswer> answer = std::nullopt);

  std::vector<WebRequest> Requests() const;
  std::vector<WebRequest> Requests(const std::string& path) const;

  // A record that came with a signature that holds.
  struct Record {
    std::string stream, key, data;
  };
  std::vector<Record> Records() const;

 private:
  WebAnswer Handle(const WebRequest& request);
  WebAnswer OwnAnswer(const WebRequest& request);
  WebAnswer TakeCloudRequest(const WebRequest& request);

  const std::string gateway;
  std::string settings;
  mutable std::mutex lock;
  std::map<std::string, WebAnswer> answers;
  std::vector<WebRequest> requests;
  std::vector<Record> records;
  WebServer server;
  const std::filesystem::path certificate;
};

}  // namespace StandIns
