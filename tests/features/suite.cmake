# The same with a game server of the other manner.
add_test(NAME features/wilful COMMAND test_features)
set_tests_properties(features/wilful PROPERTIES ENVIRONMENT MANNER=wilful)
