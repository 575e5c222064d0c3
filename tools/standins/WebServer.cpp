/*
 * Serves HTTPS on this machine with a certificate that it makes for itself at the start. One
 * thread runs all connections as coroutines: Accept() starts a Serve() for each, which reads a
 * request, asks the handler and sends the answer, with the delays and cuts that the answer wants.
 * The handler runs on that thread, so it needs its own lock for what it shares, and while it works
 * the other connections wait. WebRequest gives access to fields and headers of what was read.
 */
#include "tools/standins/WebServer.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#pragma GCC diagnostic ignored "-Wtsan"
#include <asio.hpp>
#include <asio/ssl.hpp>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Http.h"
#include "net/crypto/OpenSsl.h"

namespace StandIns {

using asio::ip::tcp;
using Net::FreeWith;
using Net::Require;

namespace {

// 8 MiB, or 8388608 bytes.
constexpr size_t largestRequest = 8 << 20;

using Key = std::unique_ptr<EVP_PKEY, FreeWith<EVP_PKEY_free>>;
using X509Ref = std::unique_ptr<X509, FreeWith<X509_free>>;
using BioRef = std::unique_ptr<BIO, FreeWith<BIO_free_all>>;

struct Identity {
  std::string certificate, key;
};

std::string TextOf(const BioRef& bio) {
  char* data = nullptr;
  // The pointer leads into the BIO's own memory and the text has no end mark, so it is copied with
  // its size.
  long size = BIO_get_mem_data(bio.get(), &data);
  return {data, static_cast<size_t>(size)};
}

void AddExtension(X509* certificate, int kind, const std::string& value) {
  std::unique_ptr<X509_EXTENSION, FreeWith<X509_EXTENSION_free>> extension(
      X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str()));
  // The certificate takes a copy, so the extension is still freed here; -1 puts it behind the
  // others.
  Require(extension && X509_add_ext(certificate, extension.get(), -1), "A certificate");
}

// Signed by itself, for a day.
Identity MakeIdentity(const std::vector<std::string>& names) {
  Key key(EVP_EC_gen("P-256"));
  X509Ref certificate(X509_new());
  Require(key && certificate, "A key");
  // Versions count from zero: 2 means version 3, the one that has extensions.
  X509_set_version(certificate.get(), 2);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), static_cast<long>(time(nullptr)));
  // Valid from an hour ago, so that a clock that is a little behind doesn't refuse it.
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 24 * 3600);
  X509_set_pubkey(certificate.get(), key.get());
  X509_NAME* name = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("Stand-in"), -1, -1,
                             0);
  X509_set_issuer_name(certificate.get(), name);
  // Clients check the host against this list. With the name "chat.localhost" it ends in
  // ",DNS:chat.localhost".
  std::string all = "DNS:localhost,IP:127.0.0.1";
  for (const std::string& other : names) all += ",DNS:" + other;
  AddExtension(certificate.get(), NID_subject_alt_name, all);
  // Marked as an authority, so that a client can take this same certificate as the root it trusts.
  AddExtension(certificate.get(), NID_basic_constraints, "critical,CA:TRUE");
  // Signed last, because the signature covers all that was set above.
  Require(X509_sign(certificate.get(), key.get(), EVP_sha256()) > 0, "A certificate");

  BioRef certificateText(BIO_new(BIO_s_mem())), keyText(BIO_new(BIO_s_mem()));
  PEM_write_bio_X509(certificateText.get(), certificate.get());
  PEM_write_bio_PrivateKey(keyText.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
  return {TextOf(certificateText), TextOf(keyText)};
}

WebRequest Parse(const std::string& head) {
  WebRequest request;
  std::vector<std::string> lines = Engine::Split(head, "\n");
  std::vector<std::string> first = Engine::Split(lines[0], " ");
  if (first.size() < 3) throw std::runtime_error("This is no web request");
  request.method = first[0];
  // Without a question mark the position is the size, so the path is the whole and the query is
  // empty. In "/config?x=1" it is 7, which gives "/config" and "x=1".
  size_t question = std::min(first[1].find('?'), first[1].size());
  request.path = first[1].substr(0, question);
  request.query = first[1].substr(std::min(question + 1, first[1].size()));
  for (size_t i = 1; i < lines.size(); i++) {
    // The first colon parts name and value, so "Host: localhost:8443" keeps its port.
    size_t colon = lines[i].find(':');
    if (colon == std::string::npos) continue;
    // Names are kept in small letters, and Header() has to be asked in small letters too. When a
    // header comes twice, the later one holds.
    request.headers[Engine::ToLowerAscii(lines[i].substr(0, colon))] =
        Engine::Trim(lines[i].substr(colon + 1));
  }
  request.host = request.Header("host");
  return request;
}

}  // namespace

// Looks through the query first and then the body, read as a form, and the first match counts. A
// field that is missing and one that is empty both give "".
std::string WebRequest::Field(const std::string& name) const {
  for (const std::string& part : Engine::Split(query + "&" + body, "&")) {
    size_t equals = std::min(part.find('='), part.size());
    if (Engine::UnescapeFromAddress(part.substr(0, equals)) != name) continue;
    std::string value = part.substr(std::min(equals + 1, part.size()));
    // The plus signs become spaces before the rest is unescaped; the other way round, a plus that
    // was sent as %2B would be lost. "a%2Bb+c" gives "a+b c".
    return Engine::UnescapeFromAddress(Engine::Replace(value, "+", " "));
  }
  return "";
}

std::string WebRequest::Header(const std::string& name) const {
  auto found = headers.find(name);
  return found == headers.end() ? "" : found->second;
}

// The members' order matters: the listener needs the context, and the thread comes last, since it
// uses all the others.
struct WebServer::Inside {
  Inside(const std::vector<std::string>& names, Handler handler, int32_t port)
      : identity(MakeIdentity(names)),
        handler(std::move(handler)),
        listener(context, tcp::endpoint(asio::ip::address_v4::loopback(), static_cast<uint16_t>(port))) {
    secure.use_certificate_chain(asio::buffer(identity.certificate));
    secure.use_private_key(asio::buffer(identity.key), asio::ssl::context::pem);
    // This just queues the coroutine; it begins when the thread runs the context, after the
    // certificate and key are loaded.
    asio::co_spawn(context, Accept(), asio::detached);
    thread = std::thread([this] { context.run(); });
  }
  ~Inside() {
    // Doesn't wait for answers under way, so one that hangs for a day doesn't hold up the end. A
    // handler that is running does finish before join() returns, so it must not wait for the
    // thread that ends the server.
    context.stop();
    thread.join();
  }

  asio::awaitable<void> Accept() {
    while (true) {
      tcp::socket socket = co_await listener.async_accept(asio::use_awaitable);
      // Not awaited, so a slow connection doesn't keep the next one from being accepted.
      asio::co_spawn(context, Serve(std::move(socket)), asio::detached);
    }
  }

  // One request for each connection. A client that leaves, or does not trust the certificate, ends it.
  asio::awaitable<void> Serve(tcp::socket socket) {
    asio::ssl::stream<tcp::socket> stream(std::move(socket), secure);
    try {
      co_await stream.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
      std::string received;
      auto buffer = asio::dynamic_buffer(received, largestRequest);
      // The count goes up to and including the empty line, but more may have been read: the start
      // of the body is then already in received.
      size_t head = co_await asio::async_read_until(stream, buffer, "\r\n\r\n", asio::use_awaitable);
      WebRequest request = Parse(received.substr(0, head));
      size_t length = static_cast<size_t>(Engine::ParseInt64(request.Header("content-length")).value_or(0));
      // Tested before it is added to head, so the sum can't overflow. A negative length has become
      // a huge one by the cast and is refused here as well.
      if (length > largestRequest) throw std::runtime_error("The request is too long");
      if (received.size() < head + length) {
        // With a head of 200 bytes, a length of 50 and 220 received, 30 more are read.
        auto rest = asio::transfer_exactly(head + length - received.size());
        co_await asio::async_read(stream, buffer, rest, asio::use_awaitable);
      }
      request.body = received.substr(head, length);
      // If the handler throws, the client gets no answer: the exception is logged below and the
      // connection closes.
      WebAnswer answer = handler(request);
      asio::steady_timer timer(context);
      timer.expires_after(answer.hangs ? std::chrono::hours(24)
                                       : std::chrono::milliseconds(int64_t(answer.delay * 1000)));
      // Waits without blocking the thread, so other requests are served during the delay.
      co_await timer.async_wait(asio::use_awaitable);
      std::string whole =
          Engine::Format("HTTP/1.1 {0} {1}\r\nContent-Length: {2}\r\nConnection: close\r\n\r\n",
                         {answer.status, answer.status < 400 ? "OK" : "Failed", answer.body.size()}) +
          answer.body;
      // Half of head and body together, while Content-Length still tells the full size, so the
      // client can notice that something is missing.
      if (answer.isCut) whole.resize(whole.size() / 2);
      // Slow answers go byte by byte, others in one piece. The waiting time is cut to whole
      // milliseconds, so below 0.001 seconds per byte there is no pause.
      const size_t step = answer.secondsPerByte > 0 ? 1 : whole.size();
      for (size_t sent = 0; sent < whole.size(); sent += step) {
        timer.expires_after(std::chrono::milliseconds(int64_t(answer.secondsPerByte * 1000)));
        co_await timer.async_wait(asio::use_awaitable);
        auto bytes = asio::buffer(whole.data() + sent, step);
        co_await asio::async_write(stream, bytes, asio::use_awaitable);
      }
      // Leaves without the closing message of TLS, as a broken connection would.
      if (answer.isCut) co_return;
      co_await stream.async_shutdown(asio::use_awaitable);
    } catch (const std::system_error&) {
    } catch (...) {
      // Errors of the connection are passed over in silence above, since clients may leave at any
      // time. What arrives here is something else, such as a request that Parse() refused.
      Engine::LogCaughtException("A web request");
    }
  }

  Identity identity;
  Handler handler;
  asio::io_context context;
  asio::ssl::context secure{asio::ssl::context::tls_server};
  tcp::acceptor listener;
  std::thread thread;
};

WebServer::WebServer(const std::vector<std::string>& names, Handler handler, int32_t port)
    : inside(std::make_unique<Inside>(names, std::move(handler), port)) {}
// Stands here because Inside has to be complete where it is deleted.
WebServer::~WebServer() = default;
// Asks the listener, as the port that was wished for may have been 0.
int32_t WebServer::Port() const { return inside->listener.local_endpoint().port(); }
const std::string& WebServer::Certificate() const { return inside->identity.certificate; }

}  // namespace StandIns
