/*
 * Follows the name in the preset bar: a starred name while there are changes, a plain one after
 * Ctrl+S, and the old name when a host brings back its song. The shortcut has to work even while
 * the mouse holds a key of the keyboard.
 */
#include "support/ui/OpenEditor.h"
#include "ui/presets/GlobalPresetComponent.h"

namespace norx
{

TEST (PresetBarInTheWindow, SavesOnControlSAndShowsTheNameOfAHostsSong)
{
    OpenEditor open;
    open.waitUntilReady();
    auto& bar = open.driver.find<GlobalPresetComponent>();
    auto& library = open.processor->getPresetLibraries().get (PresetKind::Global);
    const auto shows = [&bar] (const char* name) { return waitUntil ([&] { return bar.getShownName() == name; }); };

    // Taken before "Mine" is saved, so that setting it at the end leads back to "Default".
    juce::MemoryBlock song;
    open.processor->getStateInformation (song);

    auto record = library.getCurrent();
    record.file = library.getLibraryFolder().getChildFile ("Mine.norxstate");
    ASSERT_TRUE (library.save (record));
    open.parameters().setRiffModified (true);
    EXPECT_TRUE (shows ("Mine*"));
    open.driver.savePicture ("window-with-bar");

    open.editor->grabKeyboardFocus();
    open.driver.press ({ 500, 580 });       // a key of the keyboard sounds meanwhile
    open.driver.pressKey ('s', juce::ModifierKeys::ctrlModifier);
    open.driver.release();
    EXPECT_TRUE (shows ("Mine"));

    open.processor->setStateInformation (song.getData(), (int) song.getSize());
    EXPECT_TRUE (shows ("Default"));
    record.file.deleteFile();
}

}
