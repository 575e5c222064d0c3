/*
 * Builds the addresses of files that came with the program, and loads from an address into a
 * promise. Each load is a routine on LancherRoutine that looks at its request once a frame, so
 * that component must exist before the first Load, and its Dispose ends the loads still running.
 */
#include "boot/LancherUtils.h"

#include "boot/LancherRoutine.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Http.h"
#include "engine/scene/Loop.h"

namespace HotFix {

std::string LancherPathUtils::GetWebStreamingPath(std::string_view fileName) {
  if (fileName.empty()) throw std::logic_error("GetWebStreamingPath这个函数不允许有穿空参数的情况！");
  const Engine::Device& device = Engine::TheDevice();
  std::string path = device.streamingFolder + "/" + std::string(fileName);
  switch (device.platform) {
    case Engine::Platform::Android:  // there the folder may lie inside the package
      return Engine::Replace(path, "/jar:file:/", "jar:file:///");
    case Engine::Platform::Other:
      throw std::logic_error("平台未实现!");
    default:
      return "file://" + path;
  }
}

void LancherApplicationUtils::QuitApplication() { Engine::Loop().Quit(); }

namespace {

Engine::Routine Fetch(std::string url, double timeout, ProgressHolder progress,
                      Promise<LancherLoadData> promise) {
  Engine::HttpRequest request;
  request.address = url;
  auto answer = Engine::Send(std::move(request));
  double start = Engine::Time().now;
  while (!answer->done && Engine::Time().now - start <= timeout) {
    if (progress) progress->progress = answer->progress;
    co_await Engine::NextFrame();
  }
  // Set after a failure or a timeout too, so that a bar fed by this holder does not wait for it.
  if (progress) progress->progress = 1;
  // Asks for done before anything else: an answer that arrives in the very frame in which the time
  // runs out still counts.
  if (answer->done && answer->error.empty()) {
    promise.Resolve({url, answer->bytes});
    co_return;
  }
  std::string reason = answer->done ? answer->error : "加载超时";
  promise.Reject(std::make_exception_ptr(std::runtime_error("加载:" + url + "出错!" + reason)));
}

}  // namespace

Promise<LancherLoadData> LancherLoadUtils::Load(std::string url, double timeout, ProgressHolder progress) {
  Promise<LancherLoadData> promise;
  LancherRoutine::Instance().StartRoutine(Fetch(std::move(url), timeout, std::move(progress), promise));
  return promise;
}

Promise<std::vector<LancherLoadData>> LancherLoadUtils::LoadArray(
    const std::vector<std::string>& urls, double timeout, const std::vector<ProgressHolder>& holders) {
  std::vector<Promise<LancherLoadData>> loads;
  // Starts every load before any answer is waited for, so each has the whole timeout to itself.
  for (size_t i = 0; i < urls.size(); i++)
    loads.push_back(Load(urls[i], timeout, i < holders.size() ? holders[i] : nullptr));
  return Promise<LancherLoadData>::All(loads);
}

}  // namespace HotFix
