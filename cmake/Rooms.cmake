set (NORX_WARNINGS -Wall -Wextra -Wshadow -Wconversion -Wno-sign-conversion -Wno-float-conversion -Wno-unused-parameter
    -Wno-dangling-pointer)      # the framework's listener lists keep a local variable's address, and forget it in time

# norx_precompile (NAME [OPTIONS option...] [USES library...] HEADERS header...)
# Reading the framework's headers takes several times as long as compiling one of our files, so they are read once.
# The compiler takes the result only with the options that it was made with: hence one set for each kind of code.
function (norx_precompile name)
    cmake_parse_arguments (PARSE_ARGV 1 arg "" "" "OPTIONS;USES;HEADERS")
    file (CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/Nothing.cpp CONTENT "")
    add_library (precompiled_${name} OBJECT EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/Nothing.cpp)
    target_compile_options (precompiled_${name} PRIVATE ${arg_OPTIONS})
    target_link_libraries (precompiled_${name} PRIVATE juce_shared ${arg_USES})
    target_precompile_headers (precompiled_${name} PRIVATE ${arg_HEADERS})
endfunction()

function (norx_use_precompiled target name)
    get_target_property (options precompiled_${name} COMPILE_OPTIONS)
    target_compile_options (${target} PRIVATE ${options})
    target_precompile_headers (${target} REUSE_FROM precompiled_${name})
endfunction()

set (NORX_FRAMEWORK_HEADERS <juce_audio_utils/juce_audio_utils.h> <juce_dsp/juce_dsp.h> <optional> <span> <variant>)
# Every file still pays for the templates that the headers use: the engine takes only what nearly all of it needs.
norx_precompile (engine HEADERS <juce_audio_basics/juce_audio_basics.h> <juce_events/juce_events.h>)
# The window's time is spent in the framework: a lighter optimisation of our share builds much sooner.
norx_precompile (window OPTIONS $<$<CONFIG:Release>:-O1> HEADERS ${NORX_FRAMEWORK_HEADERS})

# norx_group (TARGET): its files are compiled a dozen at a time, which reads the headers once for all of them. File by
# file, as -DNORX_GROUPS=OFF has it, a missing include shows.
option (NORX_GROUPS "compile files in groups, which is several times faster" ON)
function (norx_group target)
    set_target_properties (${target} PROPERTIES UNITY_BUILD ${NORX_GROUPS} UNITY_BUILD_BATCH_SIZE 12)
    if (NORX_GROUPS)
        # The compiler takes the group's files for headers, and one file's constants are in sight of the next.
        target_compile_options (${target} PRIVATE -Wno-subobject-linkage -Wno-shadow -Wshadow=local)
    endif()
endfunction()

# norx_room (FOLDER [USES folder...] [NEVER header...])
# One static library from source/FOLDER: norx_amp, norx_ui_kit. Its files may include the rooms that it uses and what
# these use, apart from the headers after NEVER; the build refuses anything else.
function (norx_room folder)
    cmake_parse_arguments (PARSE_ARGV 1 arg "" "" "USES;NEVER")
    string (REPLACE / _ name norx_${folder})
    file (GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/source/${folder}/*.cpp
                                               ${CMAKE_SOURCE_DIR}/source/${folder}/*.h)

    set (libraries "")
    set (sees ${folder})
    foreach (room ${arg_USES})
        string (REPLACE / _ library norx_${room})
        get_target_property (below ${library} NORX_SEES)
        list (APPEND libraries ${library})
        list (APPEND sees ${below})
    endforeach()
    list (REMOVE_DUPLICATES sees)

    set (checked ${CMAKE_BINARY_DIR}/${name}.checked)
    add_custom_command (OUTPUT ${checked}
        COMMAND ${CMAKE_COMMAND} -DFOLDER=${CMAKE_SOURCE_DIR}/source/${folder} "-DSEES=${sees}" "-DNEVER=${arg_NEVER}"
                -P ${CMAKE_SOURCE_DIR}/cmake/CheckIncludes.cmake
        COMMAND ${CMAKE_COMMAND} -E touch ${checked}
        DEPENDS ${files} ${CMAKE_SOURCE_DIR}/cmake/CheckIncludes.cmake
        COMMENT "Checking what ${folder} includes" VERBATIM)
    add_custom_target (${name}_includes DEPENDS ${checked})     # as part of the library it would wait for those below

    add_library (${name} STATIC ${files})
    add_dependencies (${name} ${name}_includes)
    set_target_properties (${name} PROPERTIES NORX_SEES "${sees}")
    norx_group (${name})
    target_compile_options (${name} PRIVATE ${NORX_WARNINGS})
    target_include_directories (${name} PUBLIC ${CMAKE_SOURCE_DIR}/source)
    target_link_libraries (${name} PUBLIC juce_shared ${libraries})
    if (folder MATCHES "^ui/")
        norx_use_precompiled (${name} window)
    elseif (NOT folder MATCHES "^(dsp|amp)$")       # these hardly know the framework
        norx_use_precompiled (${name} engine)
    endif()
    set (NORX_ROOMS ${NORX_ROOMS} ${folder} PARENT_SCOPE)
endfunction()

# norx_program (NAME SOURCES file... USES library...): a console program of ours.
function (norx_program name)
    cmake_parse_arguments (PARSE_ARGV 1 arg "" "" "SOURCES;USES")
    add_executable (${name} ${arg_SOURCES})
    target_compile_options (${name} PRIVATE ${NORX_WARNINGS})
    target_link_libraries (${name} PRIVATE ${arg_USES})
endfunction()

# norx_benchmark (NAME SOURCES file... USES library...): built on demand; may use the tests' fixtures.
function (norx_benchmark name)
    norx_program (${name} ${ARGN})
    set_target_properties (${name} PROPERTIES EXCLUDE_FROM_ALL ON)
    target_include_directories (${name} PRIVATE ${CMAKE_SOURCE_DIR}/benchmarks ${CMAKE_SOURCE_DIR}/tests)
endfunction()
