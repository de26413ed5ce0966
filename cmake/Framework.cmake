# The framework's modules, compiled once into one library that plug-in, tests and tools share.
# Link juce_shared, never a juce:: module: that would compile the module again.
find_package (PkgConfig REQUIRED)
find_package (Threads REQUIRED)

# It is built from a copy that has our changes: the patches in cmake/framework, one for each purpose, which its first lines
# tell. The copy also holds the headers of the VST2 interface, those of Debian's fst-dev, under the name by which the
# framework includes them.
set (framework ${CMAKE_BINARY_DIR}/framework)
file (GLOB patches CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/cmake/framework/*.patch)
set_property (DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${patches})

# Debian 12's package, or the copy of it that tools/build.sh fetches elsewhere.
file (GLOB installed /usr/lib/*/cmake/JUCE-7.0.5 ${CMAKE_SOURCE_DIR}/build/framework-7.0.5/usr/lib/*/cmake/JUCE-7.0.5)
if (NOT installed)
    message (FATAL_ERROR "The framework isn't here: ./test fetches it")
endif()
list (GET installed 0 installed)
file (READ ${installed}/JUCEConfig.cmake config)
string (REPLACE "\${CMAKE_CURRENT_LIST_DIR}" ${installed} config "${config}")
string (REGEX MATCH "[^\"]+/juce/modules" modules "${config}")
string (REPLACE ${modules} ${framework} config "${config}")
find_path (NORX_FST_HEADERS fst.h PATHS /usr/include/pluginterfaces/fst NO_CMAKE_FIND_ROOT_PATH REQUIRED)
find_program (NORX_PATCH patch NO_CMAKE_FIND_ROOT_PATH REQUIRED)

file (REMOVE_RECURSE ${framework}.new)
file (COPY ${modules}/ DESTINATION ${framework}.new)
file (COPY ${NORX_FST_HEADERS}/ DESTINATION ${framework}.new/pluginterfaces/vst2.x)
file (WRITE ${framework}.new/JUCEConfig.cmake "${config}")

foreach (patch ${patches})
    file (STRINGS ${patch} names REGEX "^\\+\\+\\+ ")
    string (REPLACE "+++ " "" names "${names}")
    execute_process (COMMAND sed -i "s/\r$//" ${names} WORKING_DIRECTORY ${framework}.new)
    execute_process (COMMAND ${NORX_PATCH} -p0 -F0 -i ${patch} WORKING_DIRECTORY ${framework}.new
                     RESULT_VARIABLE refused OUTPUT_VARIABLE reason)
    if (refused)
        message (FATAL_ERROR "The framework is another than ${patch} changes:\n${reason}")
    endif()
endforeach()

# What is as it was keeps its time, and isn't compiled again.
file (GLOB_RECURSE names RELATIVE ${framework}.new ${framework}.new/*)
foreach (name ${names})
    get_filename_component (folder ${framework}/${name} DIRECTORY)
    file (MAKE_DIRECTORY ${folder})
    file (COPY_FILE ${framework}.new/${name} ${framework}/${name} ONLY_IF_DIFFERENT)
endforeach()
file (REMOVE_RECURSE ${framework}.new)

include (${framework}/JUCEConfig.cmake)
juce_set_vst2_sdk_path (${framework})
# These headers warn of every constant whose value they don't know.
target_compile_definitions (juce_vst2_sdk INTERFACE FST_DONT_DEPRECATE_UNKNOWN)
target_compile_options (juce_vst2_sdk INTERFACE -Wno-cpp)

if (MINGW)
    set_source_files_properties (${framework}/juce_graphics/juce_graphics.cpp
        PROPERTIES COMPILE_OPTIONS -Wno-cpp)        # it says that it draws text without DirectWrite

    # Boost's headers without the rest of /usr/include.
    file (MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/boost)
    file (CREATE_LINK /usr/include/boost ${CMAKE_BINARY_DIR}/boost/boost SYMBOLIC)
    include_directories (SYSTEM ${CMAKE_BINARY_DIR}/boost)

    # For Windows the compiler counts on the registers that its own copy of an inline function leaves alone, although
    # the linker may keep another file's copy.
    add_compile_options (-fno-ipa-ra)

    add_link_options (-static -s)        # no DLL of the compiler beside the plug-in
endif()
pkg_check_modules (codecs REQUIRED IMPORTED_TARGET libpng libjpeg zlib)

add_library (juce_shared STATIC)
target_link_libraries (juce_shared
    PRIVATE juce::juce_audio_processors juce::juce_audio_formats juce::juce_audio_utils
            juce::juce_dsp juce::juce_gui_extra juce::juce_opengl
    PUBLIC PkgConfig::codecs Threads::Threads)
if (MINGW)
    target_link_libraries (juce_shared PUBLIC synchronization)      # WaitOnAddress
endif()
target_compile_definitions (juce_shared
    PUBLIC JUCE_WEB_BROWSER=0 JUCE_USE_CURL=0 JUCE_USE_FLAC=0 JUCE_USE_OGGVORBIS=0 JUCE_JACK=0
           JUCE_VST3_CAN_REPLACE_VST2=0 JUCE_PLUGINHOST_VST3=1 JUCE_MODAL_LOOPS_PERMITTED=1
           JUCE_DISPLAY_SPLASH_SCREEN=0 JUCE_REPORT_APP_USAGE=0
           $<$<BOOL:${NORX_CHECKS}>:JUCE_LOG_ASSERTIONS=1 JUCE_CHECK_MEMORY_LEAKS=1>
    INTERFACE $<TARGET_PROPERTY:juce_shared,COMPILE_DEFINITIONS>)
target_include_directories (juce_shared SYSTEM INTERFACE $<TARGET_PROPERTY:juce_shared,INCLUDE_DIRECTORIES>)

# The framework's GIF reader, which makes some mouse cursors, copies two bytes from before an array and never uses them.
if (CMAKE_CXX_FLAGS MATCHES "sanitize=.*undefined")
    set_source_files_properties (${framework}/juce_graphics/juce_graphics.cpp
        PROPERTIES COMPILE_OPTIONS -fno-sanitize=bounds,object-size)
endif()

# FFTW, for the convolutions. A copy of our own that nobody else sees: its planner takes one thread at a time, and
# workstations use the system's copy themselves.
find_library (NORX_FFTW_LIBRARY libfftw3f.a REQUIRED)
find_path (NORX_FFTW_HEADERS fftw3.h REQUIRED)
add_library (fftw STATIC IMPORTED)
set_target_properties (fftw PROPERTIES IMPORTED_LOCATION ${NORX_FFTW_LIBRARY})
target_include_directories (fftw INTERFACE ${NORX_FFTW_HEADERS})
