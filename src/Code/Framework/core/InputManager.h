// Who wants to answer the phone's back key, asked when it is released. When nobody does it ends typing, or
// else the game goes back by itself.
#pragma once

#include <functional>
#include <vector>

#include "Code/Framework/core/Singleton.h"

namespace HotFix_Project {

// Waits for one press of the back key. Whoever has been asked is off the list, whatever it answered.
class IInterceptor {
 public:
  virtual ~IInterceptor() = default;
  virtual int32_t Priority() const = 0;  // the highest is asked first
  virtual bool OnExecute() = 0;          // true: the key is answered, and nobody else is asked
};

class InputManager : public Singleton<InputManager> {
 public:
  void InitInput(std::function<void()> goBack);
  void AddBackKeyInterceptor(IInterceptor& interceptor);
  void RemoveBackKeyInterceptor(IInterceptor& interceptor);
  void Clear() { _inputInterceptorList.clear(); }
  bool CheckInputInterceptor();  // whether somebody answered

 private:
  std::vector<IInterceptor*> _inputInterceptorList;
};

}  // namespace HotFix_Project
