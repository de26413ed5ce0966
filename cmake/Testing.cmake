# GoogleTest, for the tests of rooms and tools.
if (MINGW)
    set (INSTALL_GTEST OFF)
    add_subdirectory (/usr/src/googletest ${CMAKE_BINARY_DIR}/googletest EXCLUDE_FROM_ALL)
else()
    find_package (GTest REQUIRED)
endif()
include (GoogleTest)
