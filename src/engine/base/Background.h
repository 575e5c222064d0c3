// Work for other threads: reading and decoding, never anything that touches the scene. Started work is
// finished before the program ends.
//
//   std::future<Image> picture = InBackground([bytes] { return Image::Decode(bytes); });
#pragma once

#include <functional>
#include <future>
#include <memory>

namespace Engine {

void RunInBackground(std::function<void()> work);
// Returns when all of it is done.
void AwaitBackground();

template <class Work>
auto InBackground(Work work) {
  using Result = std::invoke_result_t<Work>;
  auto task = std::make_shared<std::packaged_task<Result()>>(std::move(work));
  std::future<Result> result = task->get_future();
  RunInBackground([task] { (*task)(); });
  return result;
}

}  // namespace Engine
