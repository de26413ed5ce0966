# GoogleTest, for the tests of rooms and tools.
if (MINGW)
    set (INSTALL_GTEST OFF)
    add_subdirectory (/usr/src/googletest ${CMAKE_BINARY_DIR}/googletest EXCLUDE_FROM_ALL)
else()
    find_package (GTest REQUIRED)
endif()
include (GoogleTest)

# A test runs once: it is worth less optimisation than what it tests. -fPIC: programs and libraries share the header.
norx_precompile (tests OPTIONS $<$<CONFIG:Release>:-O1> -fPIC USES GTest::gtest HEADERS ${NORX_FRAMEWORK_HEADERS} <gtest/gtest.h>)

# norx_tests (FOLDER SOURCES file... USES library...): the program FOLDER_tests, whose tests are called FOLDER/...
# In the window's rooms and the host's, the suites whose name ends in OnScreen run together, on a display of their own.
function (norx_tests folder)
    string (REPLACE / _ name ${folder}_tests)
    norx_program (${name} ${ARGN} USES norx_test_support)
    norx_use_precompiled (${name} tests)
    norx_group (${name})
    set (properties FAIL_REGULAR_EXPRESSION "JUCE Assertion failure|Leaked objects detected" TIMEOUT 300)
    set (filter "")

    if (folder MATCHES "^(ui/|host$)")
        set (filter TEST_FILTER -*OnScreen.*)
        if (MINGW)      # all tests share wine's display: others' windows would cover these and take the focus
            add_test (NAME ${folder}/OnScreen COMMAND ${name} --gtest_filter=*OnScreen.*)
            set_tests_properties (${folder}/OnScreen PROPERTIES RUN_SERIAL ON)
        else()
            add_test (NAME ${folder}/OnScreen
                COMMAND ${CMAKE_SOURCE_DIR}/tools/host/with-display.sh $<TARGET_FILE:${name}>
                        --gtest_filter=*OnScreen.*)
        endif()
        set_tests_properties (${folder}/OnScreen PROPERTIES ${properties})
    endif()

    gtest_discover_tests (${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 TEST_PREFIX ${folder}/ ${filter}
        PROPERTIES ${properties})
endfunction()
