/*
 * Runs the settings window on a real processor and instrument, but with recorded editor updates
 * and a scripted user for its dialogs. The fixture clicks at pixel places or finds controls by
 * their translated text; the tests then compare parameters, engine state, stored settings and
 * posted updates. A language change needs open() again, which builds a new window and a new driver
 * for it. The configuration file and the language are shared beyond a test, so the destructor puts
 * both back.
 */
#include "base/Language.h"
#include "base/files/MakerRegistry.h"
#include "support/InstalledInstrument.h"
#include "support/TestParameters.h"
#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"
#include "ui/editor/settings/AboutPage.h"
#include "ui/editor/settings/QvSettingsPanelV1.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvMultipleSlidersV1.h"

namespace norx
{

namespace
{

// The order is that of the tabs on screen, because show() turns the number into a place.
enum Tab { systemTab, midiTab, sampleTab, displayTab, aboutTab };

struct SettingsWindow : testing::Test, InstalledInstrument
{
    SettingsWindow() : InstalledInstrument (endlessGuitar())
    {
        parameters().setEditorOpen (true);
        open();
    }

    ~SettingsWindow() override
    {
        setLanguage (0);
        configFile.replaceWithText (configAtStart);
    }

    void open()
    {
        // The driver refers to the window, so it has to go before emplace() destroys the old one.
        driver.reset();
        // clang-format off
        window.emplace (SettingsContext {
            parameters(), { &parameters(), nullptr }, updates, instrument.engine,
            [this] { instrument.applyMidiSettings(); },
            [this] (const juce::File& folder) { return processor->setInstrumentDirectory (folder); } });
        // clang-format on
        driver.emplace (*window);
    }

    // Tabs are 47 pixels apart: midiTab is 1, so the click lands at x = 189.
    void show (int tab) { driver->click ({ 142 + 47 * tab, 34 }); }
    // Takes the box's corner in page coordinates. The page begins at (11, 60), and 7 more pixels
    // reach into the box, so (32, 29) is clicked at (50, 96).
    void clickBox (int pageX, int pageY) { driver->click ({ 11 + pageX + 7, 60 + pageY + 7 }); }
    juce::String readOut (const char* title) { return driver->find<QvSimpleLabel> (TRANS (title)).getText(); }

    // Works only while the page with the Browse button is showing, which is the case in a newly
    // opened window.
    void chooseFolder (const juce::File& folder)
    {
        driver->click (driver->find<juce::Button> (TRANS ("Browse")));
        user.chooseFile (folder);
    }

    // The processor comes from a base class, which is constructed before the members, so it can be
    // used here.
    Instrument& instrument = processor->getInstrument();
    const juce::File configFile = getConfigFile ("info", "NORX");
    // Must stay below configFile, from which it's initialised, and is read before the
    // constructor's body opens the window.
    const juce::String configAtStart = configFile.loadFileAsString();
    TestUpdates updates;
    ScriptedUser user;
    // The order of declaration matters: members are destroyed from the last to the first, so the
    // driver goes before the window, and the window before the updates it was given.
    std::optional<QvSettingsPanelV1> window;
    std::optional<PageDriver> driver;
};

}

TEST_F (SettingsWindow, ShowsOnePageAtATimeInEveryLanguageAndHidesToClose)
{
    for (int language = 0; language < 3; ++language)
    {
        setLanguage (language);
        open();
        // The memory figure arrives some time after opening, so the pictures wait for it.
        ASSERT_TRUE (waitUntil ([this] { return readOut ("__curMem").endsWith ("MB"); }));

        for (int tab = systemTab; tab <= aboutTab; ++tab)
        {
            show (tab);
            EXPECT_EQ (driver->findAll<SettingsPage>().size(), 1u);
            driver->savePicture ("settings-" + juce::String (language) + "-" + juce::String (tab), 1.5f);
        }
    }

    EXPECT_TRUE (driver->pressKey (juce::KeyPress::escapeKey));
    EXPECT_FALSE (window->isVisible());

    // Escape has hidden the first window, so closing by mouse needs a new one.
    open();
    driver->click ({ 591, 35 });
    EXPECT_FALSE (window->isVisible());
}

TEST_F (SettingsWindow, AKeyAfterAClickWorksNoBox)
{
    show (displayTab);
    const auto& box = *driver->findAll<QvSimpleStateButton>().front();
    driver->click (driver->centreOf (box));
    const auto isOn = box.getToggleState();
    // A JUCE button that has the keyboard focus takes Return for a click. The box must not, or a
    // key pressed after using it would switch it back.
    driver->pressKey (juce::KeyPress::returnKey);
    EXPECT_EQ (box.getToggleState(), isOn);
}

// Places are in page coordinates, and a dragged value of 0 stands for a click. The first row
// presses at (211, 120) and moves 29 pixels to the right, which has to give exactly 442.
TEST_F (SettingsWindow, BoxesAndBarsMoveTheParametersBesideTheirCaptions)
{
    // clang-format off
    const struct { Tab tab; int x, y, dragged, parameter; float value; } cases[] =
    {
        { systemTab, 200, 60, 29,   "Master Tune"_param,       442 },
        { systemTab, 400, 90, -290, "Max Voices"_param,        32 },
        { systemTab, 120, 180, 290, "Bend Range"_param,        12 },
        { systemTab, 32, 209, 0,    "Poly Bender Tog"_param,   1 },
        { systemTab, 458, 270, 0,   "S-Auto Mod Toggle"_param, 0 },
        { midiTab,   400, 270, -58, "Vel Sensitivity"_param,   85 },
        { midiTab,   32, 299, 0,    "Auto Off Velocity"_param, 0 },
        { midiTab,   180, 357, 0,   "M-Acc Mode"_param,        0 },
        { sampleTab, 156, 59, 0,    "Cycle Mode Switch"_param, 1 },
        { sampleTab, 32, 89, 0,     "Cycle Plus Tog"_param,    1 }
    };
    // clang-format on

    for (const auto& c : cases)
    {
        show (c.tab);

        if (const juce::Point from (11 + c.x, 60 + c.y); c.dragged != 0)
            driver->drag (from, from.translated (c.dragged, 0));
        else
            clickBox (c.x, c.y);

        EXPECT_EQ (parameters()[c.parameter].getValue(), c.value) << parameters()[c.parameter].name;
    }

    // The last cases leave the sample page open, where the click at x = 156 has moved the choice
    // from the first button to the second.
    const auto modes = driver->find<SettingsPage>().getChildren();
    EXPECT_FALSE (dynamic_cast<QvRadioButton&> (*modes[0]).getToggleState());
    EXPECT_TRUE (dynamic_cast<QvRadioButton&> (*modes[1]).getToggleState());
    // A set drops repetitions, so this says that no other kind of update was posted in the whole
    // run, not how often this one was.
    EXPECT_EQ (updates.posted, std::set { EditorUpdate::RiffRulerRefresh });
}

TEST_F (SettingsWindow, PolyphonyIsLockedWhileVoicesSound)
{
    auto& bar = driver->find<QvSliderH> (TRANS ("__maxVoices"));

    render (512, noteOn (52));
    // The window notices sounding voices only after a while, so the lock and its release are both
    // waited for.
    ASSERT_TRUE (waitUntil ([&] { return ! bar.isEnabled(); }));
    EXPECT_EQ (readOut ("__curVoices").getIntValue(), instrument.engine.getActiveVoiceCount());
    EXPECT_GT (readOut ("__curMem").getFloatValue(), 0.0f);

    instrument.engine.resetVoices();
    render (8192);
    EXPECT_TRUE (waitUntil ([&] { return bar.isEnabled(); }));
}

TEST_F (SettingsWindow, TheLibraryFolderChangesOrTheRefusalIsShown)
{
    const juce::File present (readOut ("__libPath"));
    const auto other = present.getSiblingFile ("Elsewhere").getChildFile ("Library");

    // Choosing the folder that is already in use is refused with a message of its own.
    chooseFolder (present);
    EXPECT_EQ (user.last().message, TRANS ("SetPathError3"));
    user.dismiss();

    {
        // While another processor exists the folder can't be changed, and the path shown must stay
        // as it was. The scope ends that processor before the next attempt.
        const Norx3AudioProcessor secondInstance (nullptr);
        chooseFolder (other);
        EXPECT_TRUE (user.last().message.startsWith (TRANS ("SetPathError1")));
        EXPECT_EQ (readOut ("__libPath"), present.getFullPathName());
        user.dismiss();
    }

    // Now the change is accepted without a message, although loading from there doesn't succeed:
    // the path and the status are separate matters.
    chooseFolder (other);
    instrument.libraries.waitUntilLoaded();
    EXPECT_EQ (user.getNumOpen(), 0);
    EXPECT_EQ (readOut ("__libPath"), other.getFullPathName());
    EXPECT_NE (instrument.libraries.getStatusText(), "Success");

#if ! JUCE_WINDOWS
    EXPECT_FALSE (MakerRegistry::getFile().exists());
    // The failed load has left no such file. One with an old entry is made here, to see it brought
    // up to date by the successful load below.
    juce::PropertiesFile installersNotes (MakerRegistry::getFile(), {});
    installersNotes.setValue ("SamplePath", "old");
    installersNotes.save();
#endif

    chooseFolder (present);
    instrument.libraries.waitUntilLoaded();
    EXPECT_EQ (instrument.libraries.getStatusText(), "Success");

#if ! JUCE_WINDOWS
    // This object still holds the values it wrote itself, so it has to read the file again. The
    // entry names the parent of the library folder.
    installersNotes.reload();
    EXPECT_EQ (installersNotes.getValue ("SamplePath"), present.getParentDirectory().getFullPathName());
#endif

    // Replacing the window while its folder chooser is open must take the chooser away too.
    driver->click (driver->find<juce::Button> (TRANS ("Browse")));
    open();
    EXPECT_EQ (user.getNumOpen(), 0);
}

TEST_F (SettingsWindow, MidiSettingsActAtOnceAndAreKept)
{
    show (midiTab);
    clickBox (32, 29);
    clickBox (124, 59);
    driver->select (*driver->findAll<juce::ComboBox>()[5], "12");
    driver->click (driver->find<juce::Button> (TRANS ("MIDIInvert")));

    render (512, noteOn (40));          // only string 6 has this note
    ASSERT_FALSE (midiOut.isEmpty());
    // JUCE counts MIDI channels from 1, while the stored array counts from 0, so channel 12
    // appears there as 11.
    EXPECT_EQ ((*midiOut.begin()).getMessage().getChannel(), 12);

    clickBox (32, 89);
    EXPECT_TRUE (parameters().performance.midiGuitarMode);

    const auto stored = UserSettings::load();
    EXPECT_TRUE (stored.midiOut && stored.midiGuitarMode && stored.perStringChannels);
    EXPECT_EQ (stored.midiGuitarChannels, (std::array { 11, 1, 2, 3, 4, 5 }));

    clickBox (275, 59);
    EXPECT_FALSE (UserSettings::load().perStringChannels);

    auto& layers = driver->find<QvMultipleSlidersV1>();
    const auto first = instrument.engine.getVelocityLayerThresholds()[0].load();
    // The handles run from 127 at the left to 0 at the right, over the width less the 15 pixels of
    // a handle; 7 more reach its middle. A threshold of 127 is thus at the very left, and dragging
    // left raises the value, here by about 10 for 32 pixels.
    const juce::Point handle (11 + layers.getX() + (layers.getWidth() - 15) * (127 - first) / 127 + 7, 60 + 240);
    // The MIDI settings so far belong to the user and leave the sound unmodified, whereas the
    // velocity layers are part of the sound.
    EXPECT_FALSE (parameters().isModified());
    driver->drag (handle, handle.translated (-32, 0));
    EXPECT_NEAR (instrument.engine.getVelocityLayerThresholds()[0], first + 10, 1);
    EXPECT_TRUE (parameters().isModified()) << "the next sound brings its own";
}

TEST_F (SettingsWindow, DisplaySettingsAreAnnouncedAndKeptInAnyLanguage)
{
    // A copy, because the always-on-top box is checked for having changed, whatever its state was
    // at the start.
    const auto before = parameters().settings;
    setLanguage (2);
    open();
    show (displayTab);

    for (const auto y : { 29, 59, 89, 119 })
        clickBox (32, y);

    const auto lists = driver->findAll<juce::ComboBox>();
    driver->select (*lists[1], TRANS ("Dark Keys"));
    driver->select (*lists[2], "150");
    // Chosen last, because the texts looked up above are in the language that this replaces.
    driver->select (*lists[0], TRANS ("Chinese"));
    window->editorUpdated (EditorUpdate::LanguageChanged);

    // The same must hold for the settings in memory and for those read back from storage.
    for (const auto& now : { parameters().settings, UserSettings::load() })
    {
        EXPECT_NE (now.alwaysOnTop, before.alwaysOnTop);
        EXPECT_TRUE (now.animationDisabled && now.tooltipsDisabled);
        EXPECT_EQ (std::pair (now.keyboardSkin, now.scalingIndex), std::pair (2, 4));
    }

    EXPECT_EQ (getConfigValue ("info", "NORX", "GLEnabled"), "false");
    EXPECT_EQ (getLanguage(), 1);
    // The lists are searched for again, and the choice must now read in the new language.
    EXPECT_EQ (driver->findAll<juce::ComboBox>()[1]->getText(), TRANS ("Dark Keys"));
    // Exactly these three are posted; the scale, the animation, the tooltips and GLEnabled are
    // changed without an update.
    EXPECT_EQ (updates.posted, (std::set { EditorUpdate::AlwaysOnTopChanged, EditorUpdate::KeyboardSkinChanged,
                                           EditorUpdate::LanguageChanged }));
}

TEST_F (SettingsWindow, EachLinkOpensAnAddressOfItsOwn)
{
    show (aboutTab);

    std::set<juce::String> opened;
    auto& page = driver->find<AboutPage>();
    // Collects the addresses instead of opening them. Parameters are included, so two that differ
    // only there count as different, while a repeated one would make the set too small.
    page.openAddress = [&] (const juce::URL& url) { opened.insert (url.toString (true)); };

    for (auto* button : page.getChildren())
        driver->click (*button);

    EXPECT_EQ (opened.size(), 6u);
}

}
