# The process's memory is the program's own: a sanitizer's would come before that of a library.
target_sources(test_engine_base PRIVATE $<FILTER:$<TARGET_OBJECTS:engine>,INCLUDE,BlocksAhead>)
