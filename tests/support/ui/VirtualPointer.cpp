/*
 * Puts one variable in the place of the system's pointer, for this process alone. On Windows two
 * entries in the table of imported functions are replaced, elsewhere those in JUCE's table of X11
 * functions. The first placeVirtualPointer() does this, and each call stores the position.
 */
#ifndef _WIN32
#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#endif
#include <juce_gui_basics/juce_gui_basics.h>

#include "support/ui/VirtualPointer.h"

#if JUCE_WINDOWS
#include <windows.h>
extern "C" void* __imp_GetCursorPos;     // the program's table of imported functions
extern "C" void* __imp_SetCursorPos;
#endif

namespace norx
{

static juce::Point<int> pointer;

#if JUCE_WINDOWS
static BOOL WINAPI getPointer (POINT* result)
{
    *result = { pointer.x, pointer.y };
    return TRUE;
}
static BOOL WINAPI setPointer (int x, int y)
{
    pointer = { x, y };
    return TRUE;
}

static void replaceImport (void*& entry, void* function)
{
    DWORD protection = 0;
    // The table may be mapped read-only, and writing to it would then crash.
    VirtualProtect (&entry, sizeof (entry), PAGE_EXECUTE_READWRITE, &protection);
    entry = function;
}

static void answerForTheSystem()
{
    replaceImport (__imp_GetCursorPos, reinterpret_cast<void*> (getPointer));
    replaceImport (__imp_SetCursorPos, reinterpret_cast<void*> (setPointer));
}
#else
static void answerForTheSystem()
{
    juce::XWindowSystem::getInstance();     // fills the table, or empties it when there is no display
    auto& x11 = *juce::X11Symbols::getInstance();

    // Fills in only the position on the root window and the buttons, none of which is down.
    x11.xQueryPointer = [] (::Display*, ::Window, ::Window*, ::Window*, int* x, int* y, int*, int*,
                            unsigned int* buttons) {
        *x = pointer.x;
        *y = pointer.y;
        *buttons = 0;
        return 1;
    };
    x11.xWarpPointer = [] (auto...) {};
    x11.xDefineCursor = [] (auto...) { return 1; };
}
#endif

void placeVirtualPointer (juce::Point<int> position)
{
    // A static's initialiser runs once, so later calls only move the pointer.
    [[maybe_unused]] static const bool once = (answerForTheSystem(), true);
    pointer = position;
}

}
