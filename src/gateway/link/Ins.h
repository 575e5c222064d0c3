// Managers of the gateway side, of which there is one each: class LoginMgr : public THelper::Ins<LoginMgr>.
// They are made on first use and reached as LoginMgr::I().
#pragma once

#include "Code/Framework/core/Singleton.h"

namespace THelper {

template <class T>
class Ins : public ::Frame::Utils::Singl<T> {
 public:
  static T& I() { return ::Frame::Utils::Singl<T>::Instance(); }
};

}  // namespace THelper
