/*
 * Builds the row of controls from a table of specs and turns clicks into queued messages for the
 * player, file loads or conversions. What the player reports comes back through editorUpdated: a
 * new position only moves the viewer, a new tab refreshes the whole page, each refresh ending in
 * updateEnablement. The document is told of a file only after the player has loaded it.
 * Conversions read the player's current place and pass the result to the riff or strum page.
 */
#include "ui/performance/tab/QvTabPanelV1.h"

#include "base/SharedTables.h"
#include "base/Utilities.h"
#include "base/engine/ParameterIndex.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "ui/kit/Questions.h"
#include "ui/kit/buttons/ClickButtons.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/performance/tab/TrackSelector.h"

namespace norx
{

namespace
{
using namespace BinaryData;

constexpr int rowY = 274, numPatterns = 8;
// All controls share one row and height; the default width makes a square button. at (195, 60)
// gives { 195, 274, 60, 26 }.
constexpr Bounds at (int x, int width = 26) { return { x, rowY, width, 26 }; }

namespace Row
{
constexpr ControlSpec exportMidi { TabButtonDrag_png, at (20), "TabExport" },
    swing { noPicture, at (195, 60), "TabSwing", "T-Swing"_param, 1.0, "Tab Swing" },
    humanisation { noPicture, at (292, 60), "TabVelHum", "T-Vel Hum"_param, 1.0, "Tab Vel Hum" },
    track { IconSelection_png, at (362, 120), "TabSelectTrack", "T-Track Index"_param },
    load { TabButtonLoad_png, at (512), "TabLoad" }, reload { TabButtonRefresh_png, at (548), "TabReload" },
    firstBar { TabButtonFirst_png, at (584), "Tab1stBar" },
    previousMarker { RiffButtonPre_png, at (620), "TabPrevMarker" },
    play { RiffButtonPlay_png, at (656), "TabPlayToggle", "T-Play Toggle"_param },
    nextMarker { RiffButtonNext_png, at (692), "TabNextMarker" }, lastBar { TabButtonLast_png, at (728), "TabLastBar" },
    loop { TabButtonLoop_png, at (764), "TabLoop", "T-Loop Toggle"_param },
    followHost { TabButtonHost_png, at (800), "TabSyncHostPlayback", "T-Playback Toggle"_param },
    sync { RiffButtonTempo_png, at (836), "TabSync", "T-Sync Toggle"_param },
    toRiff { TabButtonRiffer_png, at (872), "TabConvert2Riff" },
    toStrum { TabButtonStrum_png, at (908), "TabConvert2Strum" },
    velocity { noPicture, at (991, 60), "TabVelProp", "T-Vel Prop"_param, 1.0, "Tab Vel Proportion" },
    strumTime {
        noPicture, at (1088, 60), "TabStrumTimeProp", "T-Strum T Prop"_param, 1.0, "Tab Strum Time Proportion"
    },
    strumTimeFixed { TabButtonLock_png, at (1158), "TabStrumTimeFixed", "T-Fixed by Strum"_param };
}

// clang-format off
constexpr struct { Picture picture; int x; } icons[] =
{
    { RiffIconTimeHum_png, 168 }, { RiffIconVelHum_png, 265 }, { RiffIconVel_png, 964 },
    { TabIconStrumTime_png, 1061 }
};
// clang-format on

/** The bar's own time signature where the strum grid has it, else 4/4. */
int findPatternSignature (const QvTabMeasure& measure)
{
    // Only the first four names of the table are candidates, so the index returned is valid for
    // the whole table too. A 3/4 bar looks for "3/4"; if that is not among the four, the index of
    // 4/4 is returned.
    constexpr int numStraightSignatures = 4;
    const juce::StringArray names (timeSignatures, numStraightSignatures);

    const auto& signature = measure.header.timeSignature;
    const auto own = juce::String (signature.numerator) + "/" + juce::String (signature.denominator.value);
    return names.indexOf (names.contains (own) ? own : "4/4");
}
}

QvTabPanelV1::QvTabPanelV1 (const TabContext& tabContext)
    : context (tabContext), background (getCachedImage (TabBG01_png)), viewer (context.player),
      controls (*this, context.controls)
{
    // The images keep the order of the icons table, as paint pairs the two by index.
    for (const auto& icon : icons)
        iconImages.push_back (getCachedImage (icon.picture));

    viewer.setTopLeftPosition (42, 34);
    viewer.onBeatClicked = [this] (TabPosition beat) { post (ControlMessage::Type::TabSeek, beat); };
    viewer.onFileDropped = [this] (const juce::File& file) { loadTab (file); };
    addAndMakeVisible (viewer);

    // Has to come before refreshTabInfo, which uses the track selector and the buttons whose
    // pointers are set here.
    addControls();
    refreshTabInfo();
    setLookAndFeel (&getLookAndFeelV1());
    // Pictures are drawn at half their pixel size, so a background 2000 pixels wide makes a page
    // 1000 wide.
    setSize (background.getWidth() / 2, background.getHeight() / 2);
}

void QvTabPanelV1::addControls()
{
    using enum ControlMessage::Type;

    // Returns the slider so that a caller can keep it where its enablement changes later.
    const auto addSlider = [this] (const ControlSpec& row, const char* suffix) {
        auto& slider = controls.add<QvTextSlider> (row);
        slider.setTextValueSuffix (suffix);
        slider.setTextColour (juce::Colours::white);
        return &slider;
    };
    const auto addButton = [this] (const ControlSpec& row, std::function<void()> action) {
        auto& button = controls.add<FXClickButton> (row);
        button.setOverlayAboveImage();
        button.onClick = std::move (action);
        return &button;
    };
    // Each switch recomputes the enablement, since play, followHost and strumTimeFixed decide what
    // else can be used.
    const auto addSwitch = [this] (const ControlSpec& row) {
        auto& button = controls.add<FXStateButton> (row);
        button.onParameterChange = [this] { updateEnablement(); };
        return &button;
    };

    controls.add<QvExportClickButton> (Row::exportMidi, context.player);
    addSlider (Row::swing, "ticks");
    addSlider (Row::humanisation, "");

    trackSelector = &controls.add<TrackSelector> (Row::track);
    // Another track of the same song leaves title, author and tempo as they are, so the header is
    // not refreshed.
    trackSelector->onParameterChange = [this] { refreshTrack(); };

    load = addButton (Row::load, [this] { chooseTab(); });
    reload = addButton (Row::reload, [this] { reloadTab(); });
    addButton (Row::firstBar, [this] { post (TabToStart); });
    addButton (Row::previousMarker, [this] { post (TabPreviousMarker); });

    // Through the same queue as the seeks, so that a start never overtakes the click before it.
    auto* playSwitch = addSwitch (Row::play);
    // A click is posted as a message in place of the usual parameter write; above 0.5 counts as
    // on.
    playSwitch->writeInstead = [this] (float on) { post (on > 0.5f ? TabPlayOn : TabPlayOff); };
    play = playSwitch;

    addButton (Row::nextMarker, [this] { post (TabNextMarker); });
    addButton (Row::lastBar, [this] { post (TabToEnd); });
    addSwitch (Row::loop);
    followHost = addSwitch (Row::followHost);
    sync = addSwitch (Row::sync);
    toRiff = addButton (Row::toRiff, [this] { convertToRiff(); });

    auto& slots = controls.add<QvPopUpClickButtonV1> (Row::toStrum, QvPopUpClickButtonV1::numberedItems (numPatterns));
    // The items count from 1 and the slots from 0: choosing item 3 fills slot 2. Zero means that
    // nothing was chosen.
    slots.setPopupCallback ([this] (int chosen) {
        if (chosen > 0)
            convertToStrumPattern (chosen - 1);
    });
    toStrum = &slots;

    addSlider (Row::velocity, "%");
    strumTime = addSlider (Row::strumTime, "%");
    strumTimeFixed = addSwitch (Row::strumTimeFixed);
}

void QvTabPanelV1::paint (juce::Graphics& g)
{
    drawImageAtHalfSize (g, 0, 0, background);

    // The spec table and these icons share rowY, so moving the row moves both.
    for (size_t i = 0; i < iconImages.size(); ++i)
        drawImageAtHalfSize (g, icons[i].x, rowY, iconImages[i]);
}

//==== showing the player
void QvTabPanelV1::editorUpdated (EditorUpdate update)
{
    // Positions change all the time while playing, so they skip the header, the track list and the
    // enablement.
    if (update == EditorUpdate::TabPositionChanged)
        viewer.followPlayPosition();
    else if (update == EditorUpdate::TabChanged)
        refreshTabInfo();
}

void QvTabPanelV1::refreshTabInfo()
{
    // The name comes from the document and not from the player: the header can then name a file
    // for which there is no song.
    viewer.refreshHeader (context.document.getTabFileName());
    refreshTrack();
}

void QvTabPanelV1::refreshTrack()
{
    viewer.refreshTrack();
    // Without a song the old list stays, but updateEnablement makes the selector unusable.
    if (const auto song = context.player.getPlace().song)
        trackSelector->fillTrackList (*song);
    updateEnablement();
}

void QvTabPanelV1::updateEnablement()
{
    // Without a song the switch may be on and can't be reached: it must not lock the way to one.
    const auto hasSong = context.player.hasSong(), isPlaying = hasSong && play->getToggleState();

    // Loading stays possible without a song; it is blocked only while one is playing.
    load->setEnabled (! isPlaying);
    reload->setEnabled (! isPlaying);
    trackSelector->setEnabled (hasSong && ! isPlaying);
    toStrum->setEnabled (hasSong && ! isPlaying);
    play->setEnabled (hasSong);
    toRiff->setEnabled (hasSong);
    // These two depend on other switches alone, not on the song: following the host turns sync
    // off, and a fixed strum time turns its slider off.
    sync->setEnabled (! followHost->getToggleState());
    strumTime->setEnabled (! strumTimeFixed->getToggleState());
}

//==== files
void QvTabPanelV1::chooseTab()
{
    // An empty or relative preference falls back to the app's tab folder, because juce::File
    // expects an absolute path.
    const auto stored = getPreference ("TabPath");
    const auto folder = juce::File::isAbsolutePath (stored) ? juce::File (stored) : getAppInfo().getTabFolder();

    Questions::chooseFileToOpen (*this, { "Load Tab", folder, "*.gp3;*.gp4;*.gp5;*.gpx;*.gp" },
                                 [this] (const juce::File& file) {
                                     // The folder is remembered only after a successful load, so a
                                     // file that fails does not change where the next dialog
                                     // opens.
                                     if (loadTab (file))
                                         setPreference ("TabPath", file.getParentDirectory().getFullPathName());
                                     else
                                         Questions::warn (*this, TRANS ("Failed2OpenTab"));
                                 });
}

bool QvTabPanelV1::loadTab (const juce::File& file)
{
    // The player tries first. If it fails, the document keeps the file it had and the page is not
    // refreshed.
    if (! context.player.loadTabFile (file))
        return false;

    context.document.setTabFile (file);
    refreshTabInfo();
    return true;
}

void QvTabPanelV1::reloadTab()
{
    if (context.document.getTabFileName().isEmpty())
        return;

    // Success refreshes the page and leaves; only a failure gets to the message below.
    if (context.player.reloadKeepingPosition (context.document.getTabFile()))
        return refreshTabInfo();

    Questions::ask (*this,
                    juce::MessageBoxOptions()
                        .withIconType (juce::MessageBoxIconType::WarningIcon)
                        .withTitle ("Open Tab Failed")
                        .withMessage ("Please convert tab to an alternative format and try again.")
                        .withButton (TRANS ("OK")),
                    {});
}

//==== playing and converting
void QvTabPanelV1::post (ControlMessage::Type type, TabPosition beat)
{
    // Nothing is queued without a song. Messages that need no beat carry { -1, -1 }, the default
    // in the header; only TabSeek passes a real position.
    if (context.player.hasSong())
        context.controller.postControlMessage ({ type, {}, beat.measure, beat.beat });
}

void QvTabPanelV1::convertToRiff()
{
    const auto place = context.player.getPlace();
    const auto events = context.player.createMidiFile();
    // Either can be missing: no song or track to name, or no MIDI made from it. Then the riff page
    // stays untouched.
    if (! place || ! events.has_value())
        return;

    // The file only gives the riff its name. Put together as text: to getChildFile, a tilde names a home folder.
    const auto title = decodeUtf8 (withoutMarker (place.song->title).toRawUTF8());
    // A song titled Blues becomes Blues.mid in the tab folder; an empty title is replaced by the
    // product code.
    const auto folder = juce::File::addTrailingSeparator (getAppInfo().getTabFolder().getFullPathName());
    context.riffPage.openAsRiff (*events, folder + (title.isEmpty() ? getAppInfo().getProductCode() : title) + ".mid",
                                 TabTuning (place.getTrack()).pegs);
}

void QvTabPanelV1::convertToStrumPattern (int slot)
{
    const auto place = context.player.getPlace();
    if (! place)
        return;

    // This is a copy: the slot itself stays as it is until the user has agreed.
    auto pattern = context.strum.getPattern (slot);
    // Has to be asked before the steps are overwritten, as it concerns the work now in the slot
    // and not the converted bar.
    const auto losesWork = pattern.hasUnsavedSteps();
    context.player.measureToStrumSteps (pattern);
    pattern.clean = false;

    // The steps are sixteenths: on the grid that the slot had before, they could be another rhythm.
    pattern.quantize = toStringArray (noteValues).indexOf ("1/16");
    pattern.timeSignature = findPatternSignature (place.getMeasure());

    // The pattern is captured by value, since the answer can come after this method has returned.
    // It holds the bar as it was when the user chose the slot, even if the player has moved on.
    const auto convert = [this, slot, pattern] (bool agreed) {
        if (! agreed)
            return;

        // The slot is filled first, then selected, then shown, so the strum page opens on the
        // converted bar.
        context.strum.setPattern (slot, pattern);
        context.parameters.setParameterFromControl (Param::patternIndex, (float) slot, nullptr);
        context.pages.showPage (EditorState::Page::strum);
    };

    // With nothing to lose there is no question, and the same lambda runs at once.
    if (losesWork)
        Questions::askOkCancel (*this, TRANS ("PatternUnsavedWarning"), convert);
    else
        convert (true);
}

}
