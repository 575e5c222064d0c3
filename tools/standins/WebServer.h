// A web server to develop and test against: https on this machine's loopback address, on a thread of its own.
// Its certificate is its own too; a client that is to trust it gets the file.
//
//   WebServer server({}, [](const WebRequest& request) { return WebAnswer{.body = "{}"}; });
//   TheDevice().authorities = ...                     // a file with server.Certificate()
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace StandIns {

struct WebRequest {
  std::string method, host, path;  // the host with its port
  std::string query, body;
  std::map<std::string, std::string> headers;  // names in lower case

  // Of the query or of a form; empty when it is not there.
  std::string Field(const std::string& name) const;
  std::string Header(const std::string& name) const;  // likewise
};

struct WebAnswer {
  int32_t status = 200;
  std::string body;
  bool hangs = false;  // it never comes
  double delay = 0;    // seconds that it waits
  bool isCut = false;  // half of it comes, then nothing
  double secondsPerByte = 0;
};

class WebServer {
 public:
  using Handler = std::function<WebAnswer(const WebRequest&)>;  // called on the server's thread

  // The certificate is good for "localhost", 127.0.0.1 and these names.
  explicit WebServer(const std::vector<std::string>& names, Handler handler, int32_t port = 0);
  ~WebServer();
  int32_t Port() const;
  const std::string& Certificate() const;

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

}  // namespace StandIns
