# Where the programs in assets/ put what they draw and compute. They run on the building machine: a build for Windows
# takes the files from a native one, which NORX_NATIVE_BUILD names. Any other build may do so too, and is done sooner.
set (NORX_MADE_ASSETS ${CMAKE_BINARY_DIR}/assets)
if (NORX_NATIVE_BUILD)
    set (NORX_MADE_ASSETS ${NORX_NATIVE_BUILD}/assets)
endif()

# norx_embed (TARGET FUNCTION FILES file...)
# Makes a static library TARGET that carries the files, and declares in <embedded/FUNCTION.h>
#     std::span<const norx::EmbeddedFile> norx::embedded::FUNCTION();
# in the order given. A file may be the output of a custom command. The assembler reads the bytes, so that
# megabytes cost the compiler nothing.
function (norx_embed target function)
    cmake_parse_arguments (PARSE_ARGV 2 arg "" "" "FILES")
    set (folder ${CMAKE_CURRENT_BINARY_DIR}/${target}_embedded)
    set (assembly "")
    set (externs "")
    set (rows "")
    set (index 0)
    foreach (file ${arg_FILES})
        get_filename_component (file ${file} ABSOLUTE)
        get_filename_component (name ${file} NAME)
        set (symbol norx_${function}_${index})
        string (APPEND assembly "    \".balign 16\\n.globl ${symbol}\\n${symbol}:\\n.incbin \\\"${file}\\\"\\n"
                                ".globl ${symbol}_end\\n${symbol}_end:\\n.byte 0\\n\"\n")
        string (APPEND externs "extern \"C\" __attribute__ ((visibility (\"hidden\"))) "
                               "const unsigned char ${symbol}[], ${symbol}_end[];\n")
        string (APPEND rows "        { \"${name}\", ${symbol}, "
                            "static_cast<std::size_t> (${symbol}_end - ${symbol}) },\n")
        math (EXPR index "${index} + 1")
    endforeach()

    if (WIN32)
        set (section ".section .rdata,\\\"dr\\\"")
    else()
        set (section ".section .rodata")
    endif()

    file (CONFIGURE OUTPUT ${folder}/embedded/${function}.h @ONLY CONTENT
"#pragma once
#include \"base/EmbeddedFile.h\"
#include <span>
namespace norx::embedded { std::span<const EmbeddedFile> @function@(); }
")
    file (CONFIGURE OUTPUT ${folder}/${function}.cpp @ONLY CONTENT
"#include \"embedded/@function@.h\"
asm (\"@section@\\n\"
@assembly@    \".text\\n\");
@externs@
namespace norx::embedded
{
std::span<const EmbeddedFile> @function@()
{
    static const EmbeddedFile files[] = {
@rows@    };
    return files;
}
}
")
    set_source_files_properties (${folder}/${function}.cpp PROPERTIES OBJECT_DEPENDS "${arg_FILES}")
    add_library (${target} STATIC ${folder}/${function}.cpp)
    # A compiler cache may not see what the assembler reads, and would then serve yesterday's files.
    set_target_properties (${target} PROPERTIES CXX_COMPILER_LAUNCHER "")
    target_include_directories (${target} PUBLIC ${folder} ${CMAKE_SOURCE_DIR}/source)
endfunction()
