# juce_vst2_sdk: the VST2 interface, for the plug-in's wrapper and for the host tool. The headers are those of Debian's
# fst-dev, under the name that the framework includes them by, and with three changes. Twice the framework would write
# beyond its memory or the host's: they leave the length of a list of speakers open, while its hosting code counts on
# eight, and let a channel's short label fill its place, while the wrapper still adds a zero. And they don't know the
# number by which a host asks for bypass, which the wrapper tells every host that it can do.
find_file (NORX_FST_HEADER fst.h PATHS /usr/include/pluginterfaces/fst NO_CMAKE_FIND_ROOT_PATH REQUIRED)

function (norx_provide_vst2 sdk)
    get_filename_component (installed ${NORX_FST_HEADER} DIRECTORY)
    set (headers ${sdk}/pluginterfaces/vst2.x)
    file (COPY ${installed}/aeffect.h ${installed}/aeffectx.h DESTINATION ${headers})

    file (READ ${NORX_FST_HEADER} text)
    string (REPLACE "speakers[];" "speakers[8];" text "${text}")
    string (REPLACE "MaxShortLabelLen, 8" "MaxShortLabelLen, 7" text "${text}")
    string (REPLACE "FST_EFFECT_OPCODE_UNKNOWN(SetBypass)" "FST_EFFECT_OPCODE(SetBypass, 44)" text "${text}")
    file (CONFIGURE OUTPUT ${headers}/fst.h CONTENT "@text@" @ONLY)

    juce_set_vst2_sdk_path (${sdk})
    # The headers warn of every constant whose value they don't know.
    target_compile_definitions (juce_vst2_sdk INTERFACE FST_DONT_DEPRECATE_UNKNOWN)
    target_compile_options (juce_vst2_sdk INTERFACE -Wno-cpp)
endfunction()

norx_provide_vst2 (${CMAKE_BINARY_DIR}/vst2)
