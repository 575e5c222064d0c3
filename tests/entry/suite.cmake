# In the game server's worlds, while that server has the other manner.
add_test(NAME entry/wilful COMMAND test_entry --gtest_filter=Worlds/*)
set_tests_properties(entry/wilful PROPERTIES ENVIRONMENT MANNER=wilful)
