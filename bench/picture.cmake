# Somebody plays there as in the tests.
find_package(GTest REQUIRED)
target_link_libraries(bench_picture_code GTest::gtest)
add_dependencies(bench_picture content)
