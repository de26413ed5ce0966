# What we change in the framework's own files, and what for. A changed file is written to the build tree, beside a copy of
# its module's main file, which is compiled instead of the installed one and finds all others where they are installed.

# norx_change (MODULE FILE OLD NEW [OLD NEW]...): only files that the module's main file includes by itself. "<OLD>" in a
# new text stands for the old one.
function (norx_change module file)
    get_target_property (installed ${module} INTERFACE_JUCE_MODULE_PATH)
    set (folder ${CMAKE_BINARY_DIR}/framework/${module})
    set (changed_files ${changed_files} ${folder}/${file} ${folder}/${module}.cpp PARENT_SCOPE)
    file (READ ${installed}/${module}/${file} text)

    math (EXPR last "${ARGC} - 2")
    foreach (old RANGE 2 ${last} 2)
        math (EXPR new "${old} + 1")
        string (FIND "${text}" "${ARGV${old}}" place)
        if (place EQUAL -1)
            message (FATAL_ERROR "The framework's ${module}/${file} is another than we change. It has no longer:\n${ARGV${old}}")
        endif()
        string (REPLACE "<OLD>" "${ARGV${old}}" changed "${ARGV${new}}")
        string (REPLACE "${ARGV${old}}" "${changed}" text "${text}")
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
        "output->WaitForVBlank() == S_OK" "<OLD> || (Thread::sleep (16), true)"
        "factory->EnumAdapters" "factory != nullptr && <OLD>")
    return()
endif()

# The framework asks other programs for the display's scale. It closes both the file that it reads from and the descriptor
# that the file was made of; were they the same, the second time would hit whatever another thread has opened meanwhile.
norx_change (juce_core native/juce_posix_SharedCode.h
    [[fdopen (pipeHandle, "r")]]
    [[fdopen (fcntl (pipeHandle, F_DUPFD_CLOEXEC, 0), "r")]])

# Letters are the same in every language that a host sets. In Turkish "I" would be no capital "i", and IN.MID no MIDI file.
norx_change (juce_core text/juce_CharacterFunctions.cpp
    "juce_wchar CharacterFunctions::toUpperCase (" [[static locale_t getLetters() noexcept
{
    static const auto all = newlocale (LC_CTYPE_MASK, "C.UTF-8", nullptr);
    static const auto letters = all != nullptr ? all : newlocale (LC_CTYPE_MASK, "C", nullptr);
    return letters;
}

<OLD>]]
    "towupper ((wint_t) character)" "towupper_l ((wint_t) character, getLetters())"
    "towlower ((wint_t) character)" "towlower_l ((wint_t) character, getLetters())"
    "iswalnum ((wint_t) character)" "iswalnum_l ((wint_t) character, getLetters())")

# So are numbers: where a host sets the language of C++, too, 0.5 would be stored as "0,5" and read again as 0.
norx_change (juce_core text/juce_String.cpp
    "std::ostream o (this);" "<OLD> o.imbue (std::locale::classic());")

# Windows that lie in a host's. The framework remembers the place of the host's window once for all of ours, as if
# they lay upon each other, and believes that the one which was opened last covers the rest: what the mouse does in one
# would reach another. So each remembers its own, and trusts the X server, which knows what covers what and sends each
# event to the right one.
norx_change (juce_gui_basics native/juce_linux_Windowing.cpp
    "    Rectangle<int> bounds;" "<OLD>
    Point<int> physicalParentPosition;"
    [[auto physicalParentPosition = XWindowSystem::getInstance()->getPhysicalParentScreenPosition();
        ]]
    ""
    "auto physicalBounds = XWindowSystem::getInstance()->getWindowBounds (windowH, parentWindow);" "<OLD>
        physicalParentPosition = XWindowSystem::getInstance()->getPhysicalParentScreenPosition();"
    "int i = Desktop::getInstance().getNumComponents();"
    "int i = parentWindow == 0 ? Desktop::getInstance().getNumComponents() : 0;"
    "auto* peer = static_cast<LinuxComponentPeer*> (otherPeer)" "<OLD>; peer != nullptr && peer->parentWindow == 0"
    # A list or menu takes no keys, but a press on it would give it the X server's focus, and when it goes, xfwm4 keeps that
    # for itself: the dialog that had the keys would be mute until the next click.
    "if (XWindowSystem::getInstance()->grabFocus (windowH))"
    "if ((styleFlags & windowIgnoresKeyPresses) == 0 && XWindowSystem::getInstance()->grabFocus (windowH))")

# To mark a selected text, the framework compares each word's place with that of every other, although none lie upon each
# other: a book pasted by mistake would freeze the host for minutes.
norx_change (juce_gui_basics widgets/juce_TextEditor.cpp
    "boundingBox.add (i.getTextBounds" "boundingBox.addWithoutMerging (i.getTextBounds")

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
    "<OLD>    updateKeyModifiers ((int) keyEvent.state);
"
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
]]
    # A host that speaks XEMBED greets the window that it holds. The framework takes this for news of another size, and forgets
    # the scale: for a moment the window would be too large. It has its parent and its size already.
    "peer->setParentWindow ((::Window) clientMsg.data.l[3]);
            peer->updateWindowBounds();
            peer->getComponent().setBounds (peer->getBounds());" ""
    # A window manager frames a new window in the corner of the screen, moves both to their place and shows them. Told of the
    # corner, the framework would paint for the first time, ask for the place that it believes in, and get it. So it asks for
    # the place once the window is shown.
    "    switch (event.xany.type)
    {
        case KeyPressEventType:" "    if (event.type == ConfigureNotify || event.type == ReparentNotify)
    {
        XWindowAttributes attributes {};

        if (X11Symbols::getInstance()->xGetWindowAttributes (display, event.xany.window, &attributes) != 0
             && attributes.map_state == IsUnmapped)
            return;
    }

<OLD>"
    "peer->handleBroughtToFront();
            break;" "peer->handleBroughtToFront();
            handleGravityNotify (peer);
            break;"
    # A window that closes or is hidden while a button is held in it never hears of the release: the next click would do
    # nothing.
    "updateKeyModifiers ((int) movedEvent.state);" "<OLD>

    if ((movedEvent.state & (Button1Mask | Button2Mask | Button3Mask)) == 0)
        ModifierKeys::currentModifiers = ModifierKeys::currentModifiers.withoutMouseButtons();
")

# A drop whose files never come has to be finished, too. Otherwise the next ones are taken while they are only dragged
# across, and Ardour crashes five minutes later.
norx_change (juce_gui_basics native/x11/juce_linux_X11_DragAndDrop.cpp
    # GNOME greets each window in the newest version, also one that has named an older. Nothing that is read here differs.
    " || dndCurrentVersion > XWindowSystemUtilities::Atoms::DndVersion" ""
    "auto dndCurrentVersion" "if (std::exchange (finishAfterDropDataReceived, false))
            sendDragAndDropFinish();        // what was dropped last won't come any more

        <OLD>"
    "if (dragInfo.isEmpty())
        {" "if (dragInfo.isEmpty() && dragAndDropCurrentMimeType != None)
        {"
    "
            if (finishAfterDropDataReceived)
                handleDragAndDropDataReceived();
        }" "        }

        if (finishAfterDropDataReceived)
            handleDragAndDropDataReceived();")

# A drag may end before it has said what it carries: the framework would tell a target for files that text has left it,
# and crash.
norx_change (juce_gui_basics windows/juce_ComponentPeer.cpp
    [[if (DragHelpers::isFileDrag (info))
                    dynamic_cast<FileDragAndDropTarget*> (lastTarget)->fileDragExit (info.files);
                else
                    dynamic_cast<TextDragAndDropTarget*> (lastTarget)->textDragExit (info.text);]]
    [[if (auto* files = dynamic_cast<FileDragAndDropTarget*> (lastTarget))
                    files->fileDragExit (info.files);

                if (auto* text = dynamic_cast<TextDragAndDropTarget*> (lastTarget))
                    text->textDragExit (info.text);]]
    # A drop that nobody wanted must not be remembered: the next one on the same part of the window would be ignored, too.
    "if (WeakReference<Component> targetComp = dragAndDropTargetComponent)" "lastDragAndDropCompUnderMouse = nullptr;

    <OLD>")

# A sound server that has ended. The thread that plays would wait for it without end, and the device would be closed beneath
# it: it then reads freed memory, and in half of all cases the program crashes. It waits only until it is told to end.
norx_change (juce_audio_devices native/juce_linux_ALSA.cpp
    [[JUCE_ALSA_FAILED (snd_pcm_wait (outputDevice->handle, 2000));]]
    [[while (! threadShouldExit() && snd_pcm_wait (outputDevice->handle, 100) == 0) {}]])
