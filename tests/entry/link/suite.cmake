# The same with a game server of the other manner.
add_test(NAME entry/link/wilful COMMAND test_entry_link)
set_tests_properties(entry/link/wilful PROPERTIES ENVIRONMENT MANNER=wilful)
