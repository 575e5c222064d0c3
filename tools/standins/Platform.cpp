/*
 * Answers for a number of web services from one local server, and keeps the requests that it got.
 * Handle() notes a request, then gives the answer that was set for its path, or else the one from
 * OwnAnswer(), which hands cloud requests on to TakeCloudRequest(). There a record is kept if its
 * session and signature hold. The handler runs on the server's thread while others set answers and
 * read lists, so one lock guards all of these.
 */
#include "tools/standins/Platform.h"

#include <openssl/hmac.h>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "net/crypto/Base64.h"

namespace StandIns {

using Engine::Json;

namespace {

constexpr const char* domain = "localhost";
constexpr const char* services[] = {"name", "auth2", "chat", "translate", "gateway", "message"};
constexpr const char* keyId = "STANDINKEY";
constexpr const char* secret = "stand-in/secret+key";
constexpr const char* sessionToken = "stand-in session";

// These names go into the server's certificate, such as "chat.localhost", so that a client can
// check the host it was sent to by "/batchlocate".
std::vector<std::string> ServiceHosts() {
  std::vector<std::string> hosts;
  for (const char* service : services) hosts.push_back(std::string(service) + "." + domain);
  return hosts;
}

// The digest is 32 raw bytes, the size of SHA-256; Hexadecimal() makes text of it where the
// signature needs text.
std::string Hash(std::string_view text) {
  std::string digest(32, '\0');
  EVP_Digest(text.data(), text.size(), reinterpret_cast<uint8_t*>(digest.data()), nullptr, EVP_sha256(),
             nullptr);
  return digest;
}
// Also raw, because one result is the key of the next step in IsSignedRightly().
std::string Hmac(const std::string& key, std::string_view text) {
  std::string digest(32, '\0');
  HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const uint8_t*>(text.data()),
       text.size(), reinterpret_cast<uint8_t*>(digest.data()), nullptr);
  return digest;
}
std::string Hexadecimal(const std::string& bytes) {
  std::string text;
  // The upper four bits come first: the byte 0x4f gives "4", then "f".
  for (uint8_t byte : bytes)
    for (int shift : {4, 0}) text += "0123456789abcdef"[byte >> shift & 15];
  return text;
}

// What follows "name=" in the header of a signed request.
std::string Part(const std::string& header, const std::string& name) {
  // For "Credential=a/b, SignedHeaders=host;date" and the name "SignedHeaders" this gives
  // "host;date".
  size_t begin = header.find(name + "=");
  if (begin == header.npos) return "";
  begin += name.size() + 1;
  // The last part has no comma or space after it. Then find_first_of gives npos, and the count is
  // still large enough to reach the end of the header.
  return header.substr(begin, header.find_first_of(", ", begin) - begin);
}

// Signs the request anew, from what arrived, by the cloud's published rules (version 4).
bool IsSignedRightly(const WebRequest& request) {
  std::string header = request.Header("authorization");
  std::vector<std::string> scope =
      Engine::Split(Part(header, "Credential"), "/");  // key, day, region, service, end
  // The scope must have all five parts before they are used by index below.
  if (scope.size() != 5 || scope[0] != keyId) return false;
  std::string names = Part(header, "SignedHeaders");
  std::string canonical = request.method + "\n" + request.path + "\n" + request.query + "\n";
  // The headers go in by the order in which the client lists them. One that is listed but didn't
  // arrive counts as empty, so the signatures differ unless the client signed it as empty.
  for (const std::string& name : Engine::Split(names, ";"))
    canonical += name + ":" + request.Header(name) + "\n";
  canonical += "\n" + names + "\n" + Hexadecimal(Hash(request.body));
  std::string place = scope[1] + "/" + scope[2] + "/" + scope[3] + "/" + scope[4];
  std::string toSign = "AWS4-HMAC-SHA256\n" + request.Header("x-amz-date") + "\n" + place + "\n" +
                       Hexadecimal(Hash(canonical));
  std::string key = std::string("AWS4") + secret;
  // Starts at 1, since scope[0] is the key's name and not part of the chain: day, region, service
  // and end are each signed with the result before.
  for (size_t i = 1; i < scope.size(); i++) key = Hmac(key, scope[i]);
  // The comparison is of text, so a signature in upper case doesn't match.
  return Hexadecimal(Hmac(key, toSign)) == Part(header, "Signature");
}

}  // namespace

// The server has to run before the certificate's file gets its name, because with port 0 the port
// is known only then. The order of the members in the class sees to this; it also ends the
// server's thread before the lists and the lock that the handler uses are gone.
Platform::Platform(const std::filesystem::path& folder, std::string gateway, int32_t port)
    : gateway(std::move(gateway)),
      server(
          ServiceHosts(), [this](const WebRequest& request) { return Handle(request); }, port),
      certificate(folder / Engine::Format("platform-{0}.pem", {Port()})) {
  std::string at = ":" + Engine::ToText(Port());
  settings = Engine::Format(
      "authorities: {0}\nconfigHost: 127.0.0.1{1}\nstreamServer: https://localhost{1}\n"
      "identityServer: https://localhost{1}\n",
      {certificate.string(), at});
  for (const char* list :
       {"entranceHosts: 127.0.0.1", "payConfigHosts: 127.0.0.1", "serviceDomains: localhost"})
    settings += list + at + "\n";
  // The client reads its authorities from this file, so without it no connection could be made. If
  // this throws, the destructor doesn't run, but the server still ends as a member.
  if (!Engine::ReplaceFile(certificate, server.Certificate()))
    throw std::runtime_error("nothing can be written to " + folder.string());
}

Platform::~Platform() {
  // A file that is already gone is no trouble here, and a destructor must not throw.
  std::error_code ignored;
  std::filesystem::remove(certificate, ignored);
}

void Platform::Answer(const std::string& path, std::optional<WebAnswer> answer) {
  std::lock_guard guard(lock);
  // Erased first, because emplace() leaves an existing answer as it is.
  answers.erase(path);
  if (answer) answers.emplace(path, std::move(*answer));
}

std::vector<WebRequest> Platform::Requests() const {
  std::lock_guard guard(lock);
  return requests;
}
std::vector<WebRequest> Platform::Requests(const std::string& path) const {
  // Requests() takes the lock and gives a copy, which is then sifted without holding it. Taking
  // the lock here as well would block, as the mutex is not recursive.
  std::vector<WebRequest> some = Requests();
  std::erase_if(some, [&](const WebRequest& request) { return request.path != path; });
  return some;
}
std::vector<Platform::Record> Platform::Records() const {
  std::lock_guard guard(lock);
  return records;
}

// Holds the lock until the answer is made, so OwnAnswer() and TakeCloudRequest() may touch the
// lists but must not call the public methods that lock.
WebAnswer Platform::Handle(const WebRequest& request) {
  std::lock_guard guard(lock);
  // Noted before an answer is chosen, so requests that get a fault or a 404 are in the list too.
  requests.push_back(request);
  auto found = answers.find(request.path);
  return found == answers.end() ? OwnAnswer(request) : found->second;
}

WebAnswer Platform::OwnAnswer(const WebRequest& request) {
  std::string address = "127.0.0.1:" + Engine::ToText(server.Port());
  auto endpoint = [&](const std::string& host) {
    return Json::Object({{"schema", "https"}, {"host", host}, {"https_port", server.Port()}, {"path", ""}});
  };
  Json answer = Json::Object();
  // Paths are compared as they arrived, without the query. Those with two slashes below match just
  // in that form.
  if (request.path == "/entrance" || request.path == "/client/config") {
    answer.Set("gate_addr", gateway);
    answer.Set("client_ip", "127.0.0.1");
    answer.Set("cdn_url", "https://" + address + "/cdn");
  } else if (request.path == "/config") {
    Json servers = Json::Object({{"name", "https://" + address}});
    answer.Set("names", Json::Object({{"env", "gold"}, {"servers", servers}}));
  } else if (request.path == "/locate") {
    answer = endpoint("127.0.0.1");
  } else if (request.path == "/batchlocate") {
    Json servers = Json::Object();
    for (const std::string& service : Engine::Split(request.Field("services"), ","))
      servers.Set(service, endpoint(service.find('.') == service.npos ? service + "." + domain : domain));
    answer.Set("servers", servers);
  } else if (request.path == "//authorize" || request.path == "//authorize_anonymous") {
    answer = Json::Object({{"access_token", "token of " + request.Field("user")},
                           {"account_id_str", "1001"},
                           {"account_id", "1001"},
                           {"account_name", request.Field("user")},
                           {"expire_at", 2000000000}});
  } else if (request.path == "//characters") {
    answer.Set("characters", Json::Array());
  } else if (request.path == "//account_link") {
    answer.Set("success", true);
  } else if (request.path == "/device/register/aws") {
    answer.Set("status", true);
  } else if (request.path == "/" || request.path == "/2014-06-05/events") {
    return TakeCloudRequest(request);
  } else {
    return {.status = 404};
  }
  return {.body = answer.Write()};
}

// The first two targets need no signature, since it is from them that a client gets the key to
// sign with. After these, a wrong session or signature gives 403, and a signed request other than
// PutRecord gives 202 and is not kept as a record.
WebAnswer Platform::TakeCloudRequest(const WebRequest& request) {
  std::string target = request.Header("x-amz-target");
  if (target == "AWSCognitoIdentityService.GetId")
    return {.body = Json::Object({{"IdentityId", "us-west-2:stand-in"}}).Write()};
  if (target == "AWSCognitoIdentityService.GetCredentialsForIdentity") {
    Json credentials = Json::Object({{"AccessKeyId", keyId},
                                     {"SecretKey", secret},
                                     {"SessionToken", sessionToken},
                                     {"Expiration", int64_t(time(nullptr)) + 3600}});
    return {.body = Json::Object({{"Credentials", credentials}}).Write()};
  }
  if (request.Header("x-amz-security-token") != sessionToken || !IsSignedRightly(request))
    return {.status = 403};
  if (target != "Kinesis_20131202.PutRecord") return {.status = 202};
  Json json = Json::Parse(request.body);
  Net::Bytes data = Net::FromBase64(json["Data"].AsText());
  records.push_back({json["StreamName"].AsText(), json["PartitionKey"].AsText(), {data.begin(), data.end()}});
  // Counted after the record was added, so the first one has the number "1".
  Json place =
      Json::Object({{"SequenceNumber", Engine::ToText(records.size())}, {"ShardId", "shardId-000000000000"}});
  return {.body = place.Write()};
}

}  // namespace StandIns
