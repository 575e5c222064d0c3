/*
 * Keeps a list of interceptors, the highest priority first, and on input asks them in turn until
 * one returns true. The list holds bare pointers, so an interceptor must be removed before it is
 * destroyed.
 */
#include "map/flow/InputManager.h"

#include <algorithm>

#include "Code/Framework/core/Entrance.h"

namespace HotFix_Project {

void InputManager::InitInput() {
  Frame::Entrance::inputManager->InitInput([] { Instance().CheckInputInterceptor(); });
}

void InputManager::AddBackKeyInterceptor(IInterceptor& interceptor) {
  auto& list = _inputInterceptorList;
  if (std::find(list.begin(), list.end(), &interceptor) != list.end()) return;
  auto lower = std::find_if(list.begin(), list.end(), [&](IInterceptor* listed) {
    return listed->Priority() < interceptor.Priority();
  });
  // Behind those of equal priority, so the earlier one is asked first.
  list.insert(lower, &interceptor);
}

void InputManager::RemoveBackKeyInterceptor(IInterceptor& interceptor) {
  std::erase(_inputInterceptorList, &interceptor);
}

void InputManager::CheckInputInterceptor() {
  while (!_inputInterceptorList.empty()) {
    IInterceptor* first = _inputInterceptorList.front();
    // Taken out before it runs, so it must be added again to be asked another time, whatever it
    // returns.
    _inputInterceptorList.erase(_inputInterceptorList.begin());
    if (first->OnExecute()) return;
  }
}

}  // namespace HotFix_Project
