/*
 * Checks HTTP requests against a LocalServer running on threads of its own. Send returns a shared
 * answer at once; its result and its handler come later, on the main thread, either in a frame of
 * Loop or inside WaitFor. The fixture's Wait runs frames until an answer is done, while LetCome
 * makes sure that answers have arrived without any frame. ResetGlobals ends whatever is still
 * under way.
 */
#include "engine/device/Http.h"

#include <gtest/gtest.h>

#include <chrono>

#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/scene/Loop.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

// Every line in headers must bring its own line end, since the next one added here closes the
// head.
std::string Answer(std::string_view status, std::string_view body, std::string_view headers = "") {
  return "HTTP/1.1 " + std::string(status) + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" +
         std::string(headers) + "\r\n" + std::string(body);
}

class Web : public testing::Test {
 protected:
  // This runs before the members are destroyed, so requests end while the server and the folder
  // are still there.
  ~Web() override { ResetGlobals(); }

  std::string Serve(const std::string& request) {
    // Only the request line counts: the path must come before the first line end. A path that
    // isn't found gives npos, the largest value, and so never matches.
    auto asks = [&](const char* path) { return request.find(path) < request.find("\r\n"); };
    if (asks("/missing")) return Answer("404 Not Found", "gone");
    if (asks("/moved")) return Answer("302 Found", "", "Location: /hello\r\n");
    if (asks("/file")) return Answer("302 Found", "", "Location: file://" + secret + "\r\n");
    if (asks("/silent")) return "";
    if (asks("/large")) return Answer("200 OK", std::string(100'000, 'x'));
    // The head takes 17 + 20 + 2 = 39 bytes, so only 6 of the 10 promised bytes are sent.
    if (asks("/short")) return Answer("200 OK", "1234567890").substr(0, 45);
    if (asks("/echo")) return Answer("200 OK", request);
    return Answer("200 OK", "hello");
  }
  const HttpAnswer& Wait(std::shared_ptr<const HttpAnswer> answer) {
    EXPECT_TRUE(Loop().RunUntil([&] { return answer->done; }, 60));
    // Callers often pass the only pointer to an answer. Keeping it in last makes the returned
    // reference valid at least until the next Wait.
    return *(last = std::move(answer));
  }
  // So many answers have come by the end of this, though nobody has heard of them: what is asked after them comes last.
  void LetCome(int32_t answers) {
    while (server.answered < answers) std::this_thread::yield();
    // This request is answered too and counts: after LetCome(1) the next answer is the third,
    // hence LetCome(3) further on.
    WaitFor(*Send({.address = server / "hello"}));
  }

  TemporaryFolder folder;
  std::string secret = folder / "a secret 100%";
  // Serve reads secret on the server's threads. Members go in reverse order, so the server must
  // stand after secret to have joined those threads first.
  LocalServer server{[this](const std::string& request) { return Serve(request); }};
  std::shared_ptr<const HttpAnswer> last;
};

}  // namespace

TEST_F(Web, AnswersArriveInALaterFrame) {
  int called = 0;
  std::thread::id thread;
  auto answer = Send({.address = server / "hello"}, [&](const HttpAnswer& came) {
    called++;
    thread = std::this_thread::get_id();
    EXPECT_EQ(came.Text(), "hello");
  });
  LetCome(1);
  // The bytes are here, but without a frame nothing is handed over.
  EXPECT_FALSE(answer->done);
  Wait(answer);
  EXPECT_EQ(called, 1);
  EXPECT_EQ(thread, std::this_thread::get_id());
  // Also when the frame in which it is sent has time for the whole exchange.
  PostToMainThread([&] {
    answer = Send({.address = server / "hello"});
    LetCome(3);
  });
  Loop().RunFrame();
  EXPECT_FALSE(answer->done);
  Wait(answer);
}

TEST_F(Web, OneMayWaitForAnAnswer) {
  std::string heard;
  auto answer = Send({.address = server / "hello"}, [&](const HttpAnswer& came) { heard += came.Text(); });
  WaitFor(*answer);
  EXPECT_EQ(answer->Text(), "hello");
  // A second wait and a frame must not call the handler again.
  WaitFor(*answer);
  Loop().RunFrame();
  EXPECT_EQ(heard, "hello") << "once";

  // Also from where another one is heard that came in the same frame.
  std::shared_ptr<const HttpAnswer> second;
  bool isThere = false;
  // The handler takes second by reference, because that is still null here and is filled before
  // any frame or wait.
  auto first = Send({.address = server / "hello"}, [&](const HttpAnswer&) {
    WaitFor(*second);
    isThere = second->done;
  });
  second = Send({.address = server / "hello"});
  LetCome(3);
  Wait(first);
  EXPECT_TRUE(isThere);
}

TEST_F(Web, EveryEndTellsWhatHappened) {
  ReplaceFile(secret, "secret");
  struct Case {
    const char* path;
    int32_t status;
    const char *error, *text;
  };
  // An error from the server keeps its body, while a broken transfer gives no text at all. The
  // status stays that of the last head received: 200 for an answer that grows too large, 302 for a
  // redirect to a file, which is not followed.
  for (auto [path, status, error, text] :
       std::initializer_list<Case>{{"hello", 200, "", "hello"},
                                   {"moved", 200, "", "hello"},
                                   {"missing", 404, "404 Not Found", "gone"},
                                   {"large", 200, "The answer is too large", ""},
                                   {"short", 200, "Transferred a partial file", ""},
                                   {"silent", 0, "Timeout was reached", ""},
                                   {"file", 302, "Unsupported protocol", ""}}) {
    // The silent server never answers, so this case gets a short timeout. The string_view compares
    // characters, where two plain pointers would be compared by address.
    const double timeout = path == std::string_view("silent") ? 0.5 : 30;
    const HttpAnswer& answer =
        Wait(Send({.address = server / path, .timeout = timeout, .largestAnswer = 50'000}));
    EXPECT_EQ(answer.status, status) << path;
    EXPECT_EQ(answer.error, error) << path;
    EXPECT_EQ(answer.Text(), text) << path;
  }
  // The program itself may ask for a local file, unlike a redirect. The blank and the percent sign
  // in the name are taken literally.
  EXPECT_EQ(Wait(Send({.address = secret})).Text(), "secret");
  EXPECT_FALSE(Wait(Send({.address = "file://" + secret + "2"})).error.empty());
  EXPECT_FALSE(Wait(Send({.address = "ftp://127.0.0.1/"})).error.empty());
  EXPECT_FALSE(Wait(Send({.address = ""})).error.empty());
}

TEST_F(Web, SendsFormsAndHeaders) {
  HttpRequest form = HttpRequest::Form(server / "echo", {{"user", "a b&c=中"}, {"empty", ""}});
  form.headers = {{"X-Game", "7"}};
  std::string echo = Wait(Send(form)).Text();
  EXPECT_EQ(echo.substr(0, 11), "POST /echo ");
  EXPECT_NE(echo.find("Content-Type: application/x-www-form-urlencoded\r\n"), std::string::npos);
  EXPECT_NE(echo.find("X-Game: 7\r\n"), std::string::npos);
  // The body starts after the empty line, 4 bytes on. A space becomes %20 and not a plus, the
  // Chinese character its three UTF-8 bytes, and an empty field still appears.
  EXPECT_EQ(echo.substr(echo.find("\r\n\r\n") + 4), "user=a%20b%26c%3D%E4%B8%AD&empty=");
}

TEST_F(Web, NoProxyIsAskedForThisMachinesServers) {
  // Through this proxy the request would go to port 9 and not reach the server.
  setenv("http_proxy", "http://127.0.0.1:9", 1);
  const HttpAnswer& answer = Wait(Send({.address = server / "hello"}));
  unsetenv("http_proxy");
  EXPECT_EQ(answer.Text(), "hello") << answer.error;
}

TEST_F(Web, TheEndOfTheProgramWaitsForNoAnswer) {
  bool called = false;
  // The handler refers to a local variable, so ResetGlobals has to drop it uncalled.
  Send({.address = server / "silent"}, [&](const HttpAnswer&) { called = true; });
  // Names under .invalid are reserved and never resolve, which leaves a request busy with its name
  // lookup or failed.
  Send({.address = "http://no-such-host.invalid/"});
  Loop().RunFrame();
  auto before = std::chrono::steady_clock::now();
  ResetGlobals();
  EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(15)) << "half its patience";
  EXPECT_FALSE(called);
}
