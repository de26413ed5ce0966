# Cross-builds for 64-bit Windows with Debian's mingw-w64.
# NORX_WIN_ROOT holds the libraries (cmake/windows-libraries.sh).
list (APPEND CMAKE_TRY_COMPILE_PLATFORM_VARIABLES NORX_WIN_ROOT)
set (CMAKE_SYSTEM_NAME Windows)
set (CMAKE_SYSTEM_PROCESSOR x86_64)
set (CMAKE_C_COMPILER x86_64-w64-mingw32-gcc-posix)
set (CMAKE_CXX_COMPILER x86_64-w64-mingw32-g++-posix)
set (CMAKE_RC_COMPILER x86_64-w64-mingw32-windres)
set (CMAKE_FIND_ROOT_PATH /usr/x86_64-w64-mingw32 ${NORX_WIN_ROOT})
set (CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
set (CMAKE_FIND_ROOT_PATH_MODE_LIBRARY ONLY)
set (CMAKE_FIND_ROOT_PATH_MODE_INCLUDE ONLY)
set (CMAKE_FIND_ROOT_PATH_MODE_PACKAGE ONLY)
set (ENV{PKG_CONFIG_LIBDIR} ${NORX_WIN_ROOT}/lib/pkgconfig:/usr/x86_64-w64-mingw32/lib/pkgconfig)
set (CMAKE_CROSSCOMPILING_EMULATOR ${CMAKE_CURRENT_LIST_DIR}/wine.sh)      # ctest runs the tests with it
