/*
 * Carries out web and file requests with libcurl on a thread of its own and gives the answers back
 * on the main thread. Send wraps a request in a Transfer and puts it into both running, which the
 * main thread keeps, and incoming, which the lock guards. The web thread takes it from there,
 * drives it through one multi handle and sets finished, after which it leaves the results alone.
 * Step, once a frame, or WaitFor then moves them into the shared HttpAnswer and calls the
 * callback. Send and WaitFor belong on the main thread, since running has no lock.
 */
#include "engine/device/Http.h"

#include <curl/curl.h>

#include <atomic>
#include <charconv>
#include <cstdlib>
#include <mutex>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constexpr long deadAfter = 30;      // seconds without an answer, or with less than this
constexpr long slowestSpeed = 100;  // bytes a second

// One request under way. The web's thread fills it; once it is finished, it is the main thread's.
struct Transfer {
  HttpRequest request;
  std::string authorities;
  std::atomic<float> progress = 0;
  std::atomic<bool> finished = false;
  int32_t status = 0;
  std::string statusLine, error;
  std::vector<uint8_t> bytes;

  // The main thread's own.
  std::shared_ptr<HttpAnswer> answer = std::make_shared<HttpAnswer>();
  std::function<void(const HttpAnswer&)> then;
  int64_t frame = 0;

  // The web thread's own.
  CURL* handle = nullptr;
  curl_slist* headers = nullptr;

  void Begin();
  void Finish(CURLcode result);
};

// Called by curl for each piece of the body. A result other than the number of bytes given stops
// the transfer; Finish then finds the error set here and keeps it instead of curl's own wording.
// An answer of exactly largestAnswer bytes still passes.
size_t TakeBytes(const char* data, size_t one, size_t count, void* context) {
  auto& transfer = *static_cast<Transfer*>(context);
  if (transfer.bytes.size() + count > transfer.request.largestAnswer) {
    transfer.error = "The answer is too large";
    return CURL_WRITEFUNC_ERROR;
  }
  transfer.bytes.insert(transfer.bytes.end(), data, data + one * count);
  return one * count;
}

// The last "HTTP/1.1 404 Not Found": redirects have one each.
size_t TakeHeader(const char* data, size_t one, size_t count, void* context) {
  std::string_view line(data, one * count);
  if (line.starts_with("HTTP/"))
    static_cast<Transfer*>(context)->statusLine = Trim(line.substr(std::min(line.find(' '), line.size())));
  return one * count;
}

int TakeProgress(void* context, curl_off_t whole, curl_off_t now, curl_off_t, curl_off_t) {
  float share = whole > 0 ? static_cast<float>(now) / static_cast<float>(whole) : 0;
  static_cast<Transfer*>(context)->progress = std::min(share, 0.99f);
  return 0;
}

// A plain path is a file, and letters that mean something else in addresses are taken as they are meant.
std::string WholeAddress(const std::string& address) {
  std::string whole = address.starts_with('/') ? "file://" + Replace(address, "%", "%25") : address;
  if (whole.starts_with("file:")) whole = Replace(Replace(whole, "#", "%23"), "?", "%3F");
  return Replace(whole, " ", "%20");
}

// Another machine's proxy can't reach the servers on this one.
std::string HostsWithoutProxy() {
  // The option replaces what curl would read from the environment itself, so that is read here and
  // extended. A lone "*" switches proxies off for all hosts and has to stay alone.
  const char* named = std::getenv("no_proxy");
  if (!named) named = std::getenv("NO_PROXY");
  const std::string hosts = named ? named : "";
  return hosts == "*" ? hosts : hosts + ",localhost,127.0.0.1,::1";
}

// Runs on the web thread. curl copies the strings it is given, so temporaries will do, except for
// the body and the header list, which have to live until Finish.
void Transfer::Begin() {
  handle = curl_easy_init();
  auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
  std::string address = WholeAddress(request.address);
  bool isSafe = ToLowerAscii(address.substr(0, 6)) == "https:";
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_URL, address.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https,file");
  set(CURLOPT_REDIR_PROTOCOLS_STR, isSafe ? "https" : "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 10L);
  set(CURLOPT_NOPROXY, HostsWithoutProxy().c_str());
  if (!authorities.empty()) set(CURLOPT_CAINFO, authorities.c_str());
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // a name that is being looked up holds up nothing
  set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout * 1000));
  set(CURLOPT_CONNECTTIMEOUT, deadAfter);
  set(CURLOPT_LOW_SPEED_LIMIT, slowestSpeed);
  set(CURLOPT_LOW_SPEED_TIME, deadAfter);
  set(CURLOPT_WRITEFUNCTION, TakeBytes);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, TakeHeader);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_XFERINFOFUNCTION, TakeProgress);
  set(CURLOPT_XFERINFODATA, this);
  set(CURLOPT_NOPROGRESS, 0L);
  // The size is set beside the pointer, since a body may contain zero bytes. These options make a
  // POST; PUT, DELETE and the like are the same under another name. The body of a GET is not sent.
  if (request.method == "HEAD") {
    set(CURLOPT_NOBODY, 1L);
  } else if (request.method != "GET") {
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    set(CURLOPT_POSTFIELDS, request.body.data());
    if (request.method != "POST") set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  }
  if (const auto& signer = request.signer) {
    set(CURLOPT_AWS_SIGV4, ("aws:amz:" + signer->region + ":" + signer->service).c_str());
    set(CURLOPT_USERNAME, signer->key.c_str());
    set(CURLOPT_PASSWORD, signer->secret.c_str());
  }
  for (const auto& [name, value] : request.headers)
    headers = curl_slist_append(headers, (name + ": " + value).c_str());
  set(CURLOPT_HTTPHEADER, headers);
}

void Transfer::Finish(CURLcode result) {
  long code = 0;
  curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
  status = static_cast<int32_t>(code);
  if (result == CURLE_OK) {
    if (status == 0) status = 200;  // a file
    if (status >= 400) error = statusLine;
  } else {
    if (error.empty()) error = curl_easy_strerror(result);
    bytes.clear();  // half an answer is none
  }
  curl_easy_cleanup(handle);
  curl_slist_free_all(headers);
  // Comes after the results are in place, because from here on the main thread may move them out.
  finished = true;
  finished.notify_all();
}

class Web {
 public:
  Web() : everyFrame(Loop().Add(Stage::PostedResults, {this, &Web::Step})) {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = curl_multi_init();
    thread = std::thread([this] { Run(); });
  }
  ~Web() {
    // The flag is set before the wakeup, so that the thread sees it when it wakes. Only after the
    // join is nobody left who uses the multi handle.
    ending = true;
    curl_multi_wakeup(multi);
    thread.join();
    curl_multi_cleanup(multi);
    curl_global_cleanup();
    Loop().Remove(Stage::PostedResults, everyFrame);
  }

  void Begin(std::shared_ptr<Transfer> transfer) {
    transfer->frame = Time().frame;
    running.push_back(transfer);
    {
      std::lock_guard guard(lock);
      incoming.push_back(std::move(transfer));
    }
    // Otherwise the thread could sleep in its poll for up to a second before it looks at incoming.
    curl_multi_wakeup(multi);
  }

  void WaitFor(const HttpAnswer& answer) {
    auto found = std::find_if(running.begin(), running.end(),
                              [&](const auto& transfer) { return transfer->answer.get() == &answer; });
    if (found == running.end()) return;
    std::shared_ptr<Transfer> transfer = std::move(*found);
    // Taken out first, so that neither Step nor a nested call hands it over again. The frame is
    // not compared here: the callback may run in the very frame of the call to Send.
    running.erase(found);
    transfer->finished.wait(false);
    HandOver(*transfer);
  }

 private:
  // Hands over what is finished, on the main thread.
  void Step() {
    // Collected before any is handed over: a callback may call Send or WaitFor, which change
    // running and would upset a loop over it. The erase below tells whether one is still waiting.
    std::vector<std::shared_ptr<Transfer>> finished;
    for (const std::shared_ptr<Transfer>& transfer : running) {
      transfer->answer->progress = transfer->progress;
      if (transfer->finished && transfer->frame != Time().frame) finished.push_back(transfer);
    }
    // Whoever hears of one may wait for the next: that one is handed over then.
    for (const std::shared_ptr<Transfer>& transfer : finished)
      if (std::erase(running, transfer)) HandOver(*transfer);
  }

  static void HandOver(Transfer& transfer) {
    HttpAnswer& answer = *transfer.answer;
    answer = {true, 1, transfer.status, std::move(transfer.error), std::move(transfer.bytes)};
    // What it holds is the main thread's, and the web's thread may be the last to have the transfer.
    auto then = std::exchange(transfer.then, nullptr);
    if (then) Guarded("A web answer", [&] { then(answer); });
  }

  void Run() {
    std::vector<std::shared_ptr<Transfer>> known;
    // Each round begins what is new, lets curl work, ends what is done and sleeps until a socket
    // or a wakeup stirs, or a second has passed. After the last round the transfers still known
    // end as aborted, which takes their handles out of multi before it is cleaned up.
    while (!ending) {
      std::vector<std::shared_ptr<Transfer>> fresh;
      {
        std::lock_guard guard(lock);
        fresh.swap(incoming);
      }
      for (std::shared_ptr<Transfer>& transfer : fresh) {
        transfer->Begin();
        curl_multi_add_handle(multi, transfer->handle);
        known.push_back(std::move(transfer));
      }
      int active = 0, left = 0;
      curl_multi_perform(multi, &active);
      while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
        // The message is gone once its handle leaves multi, so End gets the handle and the result
        // by value.
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result, known);
      }
      curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    while (!known.empty()) End(known.back()->handle, CURLE_ABORTED_BY_CALLBACK, known);
  }

  void End(CURL* handle, CURLcode result, std::vector<std::shared_ptr<Transfer>>& known) {
    // A handle must leave multi before Finish cleans it up.
    curl_multi_remove_handle(multi, handle);
    auto found = std::find_if(known.begin(), known.end(),
                              [&](const auto& transfer) { return transfer->handle == handle; });
    std::shared_ptr<Transfer> transfer = std::move(*found);
    known.erase(found);
    transfer->Finish(result);
  }

  Token everyFrame;
  CURLM* multi;
  std::atomic<bool> ending = false;
  std::mutex lock;
  std::vector<std::shared_ptr<Transfer>> incoming;
  std::vector<std::shared_ptr<Transfer>> running;  // the main thread's
  std::thread thread;
};

constinit Global<Web> theWeb;

}  // namespace

HttpRequest HttpRequest::Form(std::string address,
                              const std::vector<std::pair<std::string, std::string>>& fields) {
  HttpRequest request;
  request.method = "POST";
  request.address = std::move(address);
  // Names and values are escaped one by one: a with "1 2" and b with "&" make "a=1%202&b=%26".
  for (const auto& [name, value] : fields) {
    if (!request.body.empty()) request.body += '&';
    request.body += EscapeForAddress(name) + "=" + EscapeForAddress(value);
  }
  return request;
}

std::shared_ptr<const HttpAnswer> Send(HttpRequest request, std::function<void(const HttpAnswer&)> then) {
  auto transfer = std::make_shared<Transfer>();
  transfer->request = std::move(request);
  // Copied now, on the main thread, so the web thread never touches the device.
  transfer->authorities = TheDevice().authorities;
  transfer->then = std::move(then);
  theWeb->Begin(transfer);
  return transfer->answer;
}

void WaitFor(const HttpAnswer& answer) {
  if (!answer.done) theWeb->WaitFor(answer);
}

std::string EscapeForAddress(std::string_view text) {
  constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
  constexpr char digits[] = "0123456789ABCDEF";
  std::string escaped;
  // Byte by byte: "ä" in UTF-8 is C3 A4 and becomes "%C3%A4". A slash is escaped too, so this is
  // for parts of an address, not for a whole one.
  for (unsigned char c : text) {
    if (plain.find(static_cast<char>(c)) != plain.npos) {
      escaped += static_cast<char>(c);
    } else {
      escaped += {'%', digits[c >> 4], digits[c & 15]};
    }
  }
  return escaped;
}

std::string UnescapeFromAddress(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); i++) {
    uint8_t byte = 0;
    // Both characters must be hexadecimal digits, which shows in how far from_chars got: "%41" is
    // A, while "%4g" and a final "%4" stay as they are. A plus sign stays a plus.
    bool isEscape = text[i] == '%' && i + 2 < text.size() &&
                    std::from_chars(&text[i + 1], &text[i + 1] + 2, byte, 16).ptr == &text[i + 1] + 2;
    plain += isEscape ? static_cast<char>(byte) : text[i];
    if (isEscape) i += 2;
  }
  return plain;
}

}  // namespace Engine
