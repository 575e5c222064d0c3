// A web server of a test's own on this machine. The handler gets a whole request, head and body, and gives
// all bytes of the answer; an empty one leaves the client waiting.
#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <mutex>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

// One thread accepts connections and each connection gets a thread of its own, so the handler may
// run several times at once. A connection carries a single request and is then shut.
class LocalServer {
 public:
  using Handler = std::function<std::string(const std::string& request)>;

  explicit LocalServer(Handler handler) : handler(std::move(handler)) {
    listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    // The port in address is still 0, which lets the system choose a free one; getsockname then
    // writes the chosen port back into address.
    if (bind(listener, plain, size) != 0 || listen(listener, 16) != 0 ||
        getsockname(listener, plain, &size) != 0)
      throw std::runtime_error("No local server");
    port = ntohs(address.sin_port);
    // The thread uses listener at once, so it starts last.
    acceptor = std::thread([this] { Accept(); });
  }
  ~LocalServer() {
    // Shutting the listener makes the blocked accept fail, which ends the acceptor. Only after its
    // join may clients and threads be read here.
    shutdown(listener, SHUT_RDWR);
    acceptor.join();
    // This wakes threads still blocked in recv. The descriptors are closed after the joins, or the
    // system could give their numbers to something else while a thread uses them.
    for (int client : clients) shutdown(client, SHUT_RDWR);
    for (std::thread& thread : threads) thread.join();
    for (int client : clients) close(client);
    close(listener);
  }
  std::atomic<int32_t> answered = 0;  // whole answers that have left

  std::string operator/(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port) + "/" + path;
  }

 private:
  void Accept() {
    for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;) {
      clients.push_back(client);
      threads.emplace_back([this, client] { Serve(client); });
    }
  }

  void Serve(int client) {
    std::string request;
    char buffer[4096];
    // whole is the largest value until the head is complete, so the loop reads on; then it becomes
    // the full length of the request.
    for (size_t whole = std::string::npos; request.size() < whole;) {
      ssize_t got = recv(client, buffer, sizeof buffer, 0);
      if (got <= 0) return;
      request.append(buffer, static_cast<size_t>(got));
      size_t head = request.find("\r\n\r\n");
      if (head == std::string::npos) continue;
      size_t length = request.find("Content-Length: ");
      // The length counts only if it stands in the head. Without one, find gives npos, which is
      // not below head, and the body is taken as empty. 16 is the length of the searched text.
      whole = head + 4 + (length < head ? std::stoul(request.substr(length + 16)) : 0);
    }
    std::string answer = handler(request);
    // The connection stays open until the destructor shuts it, so the client sees silence and not
    // an end.
    if (answer.empty()) return;
    for (size_t sent = 0; sent < answer.size();) {
      // MSG_NOSIGNAL turns a client that has hung up into an error; otherwise SIGPIPE would end
      // the test program. send may take only a part, hence the loop.
      ssize_t count = send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
      if (count <= 0) return;
      sent += static_cast<size_t>(count);
    }
    shutdown(client, SHUT_RDWR);
    answered++;
  }

  Handler handler;
  int listener = -1, port = 0;
  std::thread acceptor;
  std::vector<int> clients;  // the acceptor's, until it has ended
  std::vector<std::thread> threads;
};
