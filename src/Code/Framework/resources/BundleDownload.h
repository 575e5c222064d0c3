// Brings a bundle's file: from the device, where an earlier download has left it, otherwise from the server.
// What comes from the server is kept on the device, and refused when it is not what the catalogue promises.
#pragma once

#include <future>
#include <memory>
#include <string>

#include "Code/Framework/core/Names.h"
#include "engine/base/Files.h"

namespace Engine {
struct HttpAnswer;
}

namespace Frame::Res {

class BundleDownload {
 public:
  // Without a hash anything is taken, and nothing kept.
  BundleDownload(const std::string& name, std::string hash, std::string address);
  // A file of the package, as it is.
  explicit BundleDownload(std::string file);

  // Takes the next step and says whether it was the last.
  bool IsDone() { return Step(false); }
  void Finish();  // returns when it is done
  float Progress() const;

  std::string error;  // empty when all went well
  Engine::Bytes bytes;

  static bool IsCached(const std::string& name, const std::string& hash);

 private:
  struct Result {
    std::string error;
    Engine::Bytes bytes;
  };
  static std::string CacheFile(const std::string& name, const std::string& hash);
  void ReadFile(const std::string& file);
  bool Step(bool wait);

  std::string hash, address, cacheFile;
  bool isLocal = false, done = false;
  std::shared_ptr<const Engine::HttpAnswer> answer;  // while the server sends
  std::future<Result> reading;                       // after that, or from the start
};

}  // namespace Frame::Res
