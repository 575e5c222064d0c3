// Two or three numbers in one column of a configuration table.
#pragma once

namespace Game::Meta {

template <class T1, class T2>
struct Tuple {
  T1 a{};
  T2 b{};
};

template <class T1, class T2, class T3>
struct Tuple3 {
  T1 a{};
  T2 b{};
  T3 c{};
};

}  // namespace Game::Meta
