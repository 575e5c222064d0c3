/*
 * Sets what a back key press does, step by step: interceptors, then the selected input field, then
 * `goBack`. The list stays sorted by falling priority, so asking means taking from its front.
 */
#include "Code/Framework/core/InputManager.h"

#include <algorithm>

#include "Code/Framework/core/Entrance.h"
#include "engine/kit/InputField.h"

namespace HotFix_Project {

void InputManager::InitInput(std::function<void()> goBack) {
  Frame::Entrance::inputManager->InitInput([goBack = std::move(goBack)] {
    if (Instance().CheckInputInterceptor()) return;
    if (Engine::InputField* field = Engine::InputField::Selection()) return field->SetSelected(false);
    goBack();
  });
}

void InputManager::AddBackKeyInterceptor(IInterceptor& interceptor) {
  auto& list = _inputInterceptorList;
  if (std::find(list.begin(), list.end(), &interceptor) != list.end()) return;
  // Goes before the first lower one, so equals are asked in the order they came: a new 3 joins 5,
  // 3, 1 behind the old 3.
  auto lower = std::find_if(list.begin(), list.end(), [&](IInterceptor* listed) {
    return listed->Priority() < interceptor.Priority();
  });
  list.insert(lower, &interceptor);
}

void InputManager::RemoveBackKeyInterceptor(IInterceptor& interceptor) {
  std::erase(_inputInterceptorList, &interceptor);
}

bool InputManager::CheckInputInterceptor() {
  while (!_inputInterceptorList.empty()) {
    IInterceptor* first = _inputInterceptorList.front();
    // Taken off before it is asked, so OnExecute may change the list or add itself again.
    _inputInterceptorList.erase(_inputInterceptorList.begin());
    if (first->OnExecute()) return true;
  }
  return false;
}

}  // namespace HotFix_Project
