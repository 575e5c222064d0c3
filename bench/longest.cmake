# Somebody plays there as in the tests.
find_package(GTest REQUIRED)
target_link_libraries(bench_longest_code GTest::gtest)
add_dependencies(bench_longest content)
