/*
 * Fetches a file in steps that move on only when IsDone or Finish is called. A local file is read
 * by a background job; an answer from the server is awaited first, then checked and stored by such
 * a job. Either way the job's result ends in error and bytes.
 */
#include "Code/Framework/resources/BundleDownload.h"

#include <filesystem>

#include "engine/assets/Bundle.h"
#include "engine/base/Background.h"
#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Http.h"

namespace Frame::Res {

namespace {

constexpr const char* wrongContents = "the file is not what the catalogue promises";

// Keeps this version of a bundle and no other: "ui.00ff..." is the bundle "ui" with its hash.
void Store(const std::filesystem::path& file, const Engine::Bytes& bytes) {
  // Older versions go only after the new file is written, so a failed write costs nothing.
  if (!Engine::ReplaceFile(file.string(), bytes)) return;
  std::error_code ignored;
  for (const auto& other : std::filesystem::directory_iterator(file.parent_path(), ignored))
    if (other.path().stem() == file.stem() && other.path() != file)
      std::filesystem::remove(other.path(), ignored);
}

}  // namespace

std::string BundleDownload::CacheFile(const std::string& name, const std::string& hash) {
  // A name that leads out of the folder gives an empty path, which IsCached then finds missing.
  return Engine::FileInside(Engine::TheDevice().dataFolder + "/bundles", name + "." + hash).value_or("");
}

// Tells only that the file exists; its contents are checked when it is read.
bool BundleDownload::IsCached(const std::string& name, const std::string& hash) {
  std::error_code ignored;
  return !hash.empty() && std::filesystem::exists(CacheFile(name, hash), ignored);
}

BundleDownload::BundleDownload(std::string file) { ReadFile(file); }

BundleDownload::BundleDownload(const std::string& name, std::string hash, std::string address)
    : hash(std::move(hash)), address(std::move(address)) {
  // The parameter has been moved from, so only this->hash still holds the value.
  if (!this->hash.empty()) cacheFile = CacheFile(name, this->hash);
  if (IsCached(name, this->hash)) {
    ReadFile(cacheFile);
  } else {
    answer = Engine::Send({.address = this->address, .timeout = 0});
  }
}

void BundleDownload::ReadFile(const std::string& file) {
  isLocal = true;
  reading = Engine::InBackground([file, hash = hash]() -> Result {
    std::optional<Engine::Bytes> bytes = Engine::ReadFile(file);
    if (!bytes) return {"there is no file " + file, {}};
    if (!hash.empty() && Engine::Bundle::HashOf(*bytes) != hash) return {wrongContents, {}};
    return {"", std::move(*bytes)};
  });
}

bool BundleDownload::Step(bool wait) {
  if (done) return true;
  if (answer) {
    if (wait) Engine::WaitFor(*answer);
    if (!answer->done) return false;
    // Moving the answer out empties the member, so later steps go straight to the job. The job
    // works on copies and never touches this object.
    reading = Engine::InBackground([arrived = std::move(answer), hash = hash, file = cacheFile]() -> Result {
      if (!arrived->error.empty()) return {arrived->error, {}};
      if (hash.empty()) return {"", arrived->bytes};
      if (Engine::Bundle::HashOf(arrived->bytes) != hash) return {wrongContents, {}};
      Store(file, arrived->bytes);
      return {"", arrived->bytes};
    });
  }
  // With a manual clock the step waits for the job, so the outcome does not hang on the speed of a
  // thread.
  bool mayWait = wait || Engine::Time().IsManual();
  if (!mayWait && reading.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
  Result result = reading.get();
  // Happens once at most, as isLocal is cleared; a package file has no address and simply fails.
  if (!result.error.empty() && isLocal && !address.empty()) {
    // The copy on the device is spoilt: the server has a good one.
    isLocal = false;
    answer = Engine::Send({.address = address, .timeout = 0});
    return false;
  }
  error = std::move(result.error);
  bytes = std::move(result.bytes);
  return done = true;
}

// One waiting step may not be enough: after a spoilt copy it returns false with a new request
// under way.
void BundleDownload::Finish() {
  while (!Step(true)) continue;
}

float BundleDownload::Progress() const { return done ? 1 : answer ? answer->progress : 0; }

}  // namespace Frame::Res
