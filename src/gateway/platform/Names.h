// Knows where the platform's services are, by name, and sends requests to them. Where nobody has told it yet,
// it goes by the environment's own domain. It asks anew every half hour and keeps the last answer in a file.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace QV {

struct Names {
  enum class Env : int32_t { gold, beta, dev };

  static void Init(const std::string& GameID, const std::string& GameVersion, Env env,
                   const std::string& clientID, const std::string& user, const std::string& savePath);

  using Fields = std::vector<std::pair<std::string, std::string>>;
  // The answer's text, or none after a failed request.
  using Answer = std::function<void(const std::string* content)>;
  using PFGeneralRequestCallBack =
      std::function<void(bool success, const std::string& message, const std::string* content)>;

  // Asks the name service once more, for these services or the usual ones, and tells how it went.
  static void GetNames(Env env, const std::string& ClientID, const std::string& User,
                       PFGeneralRequestCallBack CallBack = nullptr, std::string services = "");

  // False, and no request, when nobody knows the service.
  static bool PfRequest(const std::string& serverName, const std::string& path, const std::string& query,
                        Answer answer);
  // Sends the named attributes.
  static bool PfRequestPost(const std::string& serverName, const std::string& path,
                            const std::vector<std::string>& forms, Answer answer);
  // Hears of an unknown service through the callback, too.
  static bool PFGeneralPostRequest(const std::string& serverName, const std::string& path,
                                   const Fields& fields, PFGeneralRequestCallBack callBack);

  // Values that forms send by name.
  static void SetAttribute(const std::string& key, const std::string& value);
  static std::string GetAttribute(const std::string& key);  // empty when there is none
};

}  // namespace QV
