# What we change in the framework's own files, and what for. A changed file is written to the build tree, beside a copy of
# its module's main file, which is compiled instead of the installed one and finds all others where they are installed.

# norx_change (MODULE FILE OLD NEW [OLD NEW]...): only files that the module's main file includes by itself
function (norx_change module file)
    get_target_property (installed ${module} INTERFACE_JUCE_MODULE_PATH)
    set (folder ${CMAKE_BINARY_DIR}/framework/${module})
    file (READ ${installed}/${module}/${file} text)

    math (EXPR last "${ARGC} - 2")
    foreach (old RANGE 2 ${last} 2)
        math (EXPR new "${old} + 1")
        string (FIND "${text}" "${ARGV${old}}" place)
        if (place EQUAL -1)
            message (FATAL_ERROR "The framework's ${module}/${file} is another than we change. It has no longer:\n${ARGV${old}}")
        endif()
        string (REPLACE "${ARGV${old}}" "${ARGV${new}}" text "${text}")
    endforeach()

    file (CONFIGURE OUTPUT ${folder}/${file} CONTENT "@text@" @ONLY)
    configure_file (${installed}/${module}/${module}.cpp ${folder}/${module}.cpp COPYONLY)
    get_target_property (sources ${module} INTERFACE_SOURCES)
    string (REPLACE ${installed}/${module}/${module}.cpp ${folder}/${module}.cpp sources "${sources}")
    set_property (TARGET ${module} PROPERTY INTERFACE_SOURCES ${sources})
    set_source_files_properties (${folder}/${module}.cpp PROPERTIES INCLUDE_DIRECTORIES ${installed}/${module})
    # Neither ninja nor ccache would notice that a file now lies before the installed one.
    string (MAKE_C_IDENTIFIER ${file} name)
    set_property (SOURCE ${folder}/${module}.cpp APPEND PROPERTY COMPILE_DEFINITIONS CHANGED_${name})
endfunction()

if (MINGW)
    # Wine has no WaitForVBlank, and without it a window is painted once and never again; and without a display it has no
    # graphics cards, which the framework doesn't expect. Real Windows never comes to the added parts.
    norx_change (juce_gui_basics native/juce_win32_Windowing.cpp
        [[if (output->WaitForVBlank() == S_OK)]]
        [[if (output->WaitForVBlank() == S_OK || (Thread::sleep (16), true))]]
        [[while (factory->EnumAdapters]]
        [[while (factory != nullptr && factory->EnumAdapters]])
    return()
endif()

# The framework asks other programs for the display's scale. It closes both the file that it reads from and the descriptor
# that the file was made of; were they the same, the second time would hit whatever another thread has opened meanwhile.
norx_change (juce_core native/juce_posix_SharedCode.h
    [[fdopen (pipeHandle, "r")]]
    [[fdopen (fcntl (pipeHandle, F_DUPFD_CLOEXEC, 0), "r")]])

# Letters are the same in every language that a host sets. In Turkish "I" would be no capital "i", and IN.MID no MIDI file.
norx_change (juce_core text/juce_CharacterFunctions.cpp
    [[juce_wchar CharacterFunctions::toUpperCase (]]
    [[static locale_t getLetters() noexcept
{
    static const auto all = newlocale (LC_CTYPE_MASK, "C.UTF-8", nullptr);
    static const auto letters = all != nullptr ? all : newlocale (LC_CTYPE_MASK, "C", nullptr);
    return letters;
}

juce_wchar CharacterFunctions::toUpperCase (]]
    "towupper ((wint_t) character)" "towupper_l ((wint_t) character, getLetters())"
    "towlower ((wint_t) character)" "towlower_l ((wint_t) character, getLetters())"
    "iswalnum ((wint_t) character)" "iswalnum_l ((wint_t) character, getLetters())")

# So are numbers: where a host sets the language of C++, too, 0.5 would be stored as "0,5" and read again as 0.
norx_change (juce_core text/juce_String.cpp
    "std::ostream o (this);" "std::ostream o (this); o.imbue (std::locale::classic());")

# Windows that lie in a host's. The framework remembers the place of the host's window once for all of ours, as if
# they lay upon each other, and believes that the one which was opened last covers the rest: what the mouse does in one
# would reach another. So each remembers its own, and trusts the X server, which knows what covers what and sends each
# event to the right one.
norx_change (juce_gui_basics native/juce_linux_Windowing.cpp
    [[    Rectangle<int> bounds;
]]
    [[    Rectangle<int> bounds;
    Point<int> physicalParentPosition;
]]
    [[auto physicalParentPosition = XWindowSystem::getInstance()->getPhysicalParentScreenPosition();
        ]]
    ""
    [[auto physicalBounds = XWindowSystem::getInstance()->getWindowBounds (windowH, parentWindow);
]]
    [[auto physicalBounds = XWindowSystem::getInstance()->getWindowBounds (windowH, parentWindow);
        physicalParentPosition = XWindowSystem::getInstance()->getPhysicalParentScreenPosition();
]]
    [[for (int i = Desktop::getInstance().getNumComponents(); --i >= 0;)]]
    [[for (int i = parentWindow == 0 ? Desktop::getInstance().getNumComponents() : 0; --i >= 0;)]]
    [[if (auto* peer = static_cast<LinuxComponentPeer*> (otherPeer))]]
    [[if (auto* peer = static_cast<LinuxComponentPeer*> (otherPeer); peer != nullptr && peer->parentWindow == 0)]])

# After Alt+Tab, window managers keep the release of Alt for themselves. The framework learns from every click which keys are
# held, but not from another key: Ctrl+A would be Ctrl+Alt+A.
#
# GNOME raises a host's window after it has passed on the click that was to do so. The framework takes any news of a window
# around ours for a move, and would close the list that the click has just opened.
norx_change (juce_gui_basics native/x11/juce_linux_XWindowSystem.cpp
    [[handleKeyPressEvent (LinuxComponentPeer* peer, XKeyEvent& keyEvent) const
{
    auto oldMods = ModifierKeys::currentModifiers;
]]
    [[handleKeyPressEvent (LinuxComponentPeer* peer, XKeyEvent& keyEvent) const
{
    auto oldMods = ModifierKeys::currentModifiers;
    updateKeyModifiers ((int) keyEvent.state);
]]
    [[    if (configure.window != peerHandle && isParentWindowOf (configure.window, peerHandle))
        dismissBlockingModals (peer);
]]
    [[    if (configure.window != peerHandle && isParentWindowOf (configure.window, peerHandle))
    {
        const auto oldPlace = peer->getScreenPosition (true);
        peer->updateWindowBounds();

        if (peer->getScreenPosition (true) != oldPlace)
            dismissBlockingModals (peer);
    }
]])

# Files that are dragged to another program. When the pointer leaves a window that takes them for one that doesn't, the
# framework says so to the first, but neither greets it again when the pointer comes back, nor stops waiting for its
# answer: nothing could be dropped there any more. And where the pointer has gone while an answer was on its way, nobody
# was told: a busy program would refuse what had come to the right place since.
norx_change (juce_gui_basics native/x11/juce_linux_X11_DragAndDrop.cpp
    [[                canDrop = true;
            }
]]
    [[                canDrop = true;
            }

            if (hasMovedMeanwhile)
                handleExternalDragMotionNotify();
]]
    [[        if (canDrop)
        {
            sendExternalDragAndDropDrop();]]
    [[        hasMovedMeanwhile = false;

        if (canDrop)
        {
            sendExternalDragAndDropDrop();]]
    [[            canDrop = false;
            silentRect = {};

            if (newTargetWindow == None)]]
    [[            targetWindow = None;
            expectingStatus = canDrop = false;
            silentRect = {};

            if (newTargetWindow == None)]]
    [[        if (! expectingStatus)
            sendExternalDragAndDropPosition();]]
    [[        hasMovedMeanwhile = expectingStatus;

        if (! expectingStatus)
            sendExternalDragAndDropPosition();]]
    [[    bool sendExternalDragAndDropMessage (XClientMessageEvent& msg)
    {
]]
    [[    bool sendExternalDragAndDropMessage (XClientMessageEvent& msg)
    {
        if (targetWindow == None)
            return false;

]]
    "expectingStatus = false, canDrop = false, finish" "expectingStatus = false, hasMovedMeanwhile = false, canDrop = false, finish")

# A sound server that has ended. The thread that plays would wait for it without end, and the device would be closed beneath
# it: it then reads freed memory, and in half of all cases the program crashes. It waits only until it is told to end.
norx_change (juce_audio_devices native/juce_linux_ALSA.cpp
    [[JUCE_ALSA_FAILED (snd_pcm_wait (outputDevice->handle, 2000));]]
    [[while (! threadShouldExit() && snd_pcm_wait (outputDevice->handle, 100) == 0) {}]])
