#pragma once

#include "base/SharedTables.h"
#include "support/PutsElements.h"
#include "support/ui/OpenEditor.h"
#include "ui/riff/page/QvRiffPanel.h"

namespace norx
{

/** The whole window on its riff page, with four bars that hold one of everything. */
struct RiffPage : testing::Test, OpenEditor, PutsElements<RiffPage>
{
    using Keys = juce::ModifierKeys;
    using Key = juce::KeyPress;

    RiffPage()
    {
        riffer.setNumberOfMeasures (4);
        riffer.requestRegeneration (RiffRegenerationFlag::everything);
        commands.markSaved();
        click ("Riffer");
        play();
    }

    ~RiffPage() override
    {
        closeEditor();
        settings = settingsBefore;
    }

    template <typename Type = juce::Component>
    Type& find (const char* key)
    {
        return driver.find<Type> (juce::translate (key));
    }
    bool shows (const char* key) { return ! driver.findAll (juce::translate (key)).empty(); }
    bool isOn (const char* key) { return find<juce::Button> (key).getToggleState(); }
    void click (const char* key) { driver.click (find<juce::Button> (key)); }
    void choose (const char* key, const char* item) { driver.select (find<juce::ComboBox> (key), TRANS (item)); }
    void type (const char* key, const char* text)
    {
        driver.click (find (key));
        enter (text);
    }
    void enter (const char* text)
    {
        driver.type (text);
        driver.pressKey (Key::returnKey);
    }
    void fileMenu (int item)
    {
        click ("File");
        user.choose (user.last().choices[item - 1]);
    }
    juce::String title() { return find<juce::Label> ("riffName").getText(); }
    RiffEditorContext& view() { return driver.find<RiffViewer>().getContext(); }

    void position (size_t index, const char* text)
    {
        driver.doubleClick (driver.centreOf (*driver.findAll<NotePositionEditor>().at (index)));
        enter (text);
    }

    void clickFret (int string, int fret)
    {
        driver.find<MoxFretBoard>().sendActionMessage (juce::String (string) + ":" + juce::String (fret));
        pumpMessages();
    }

    void select (NoteList notes, StrumBlockList blocks = {}, ControlPointPtr selectedPoint = {})
    {
        auto& selection = view().selection;
        selection.clear();
        selection.notes.addAll (notes);
        selection.strumBlocks.addAll (blocks);
        selection.pointsOfLane (ControllerLane::bend).add (selectedPoint);
        riff.topSlot = 0;
        selection.sendSynchronousChangeMessage();
    }

    NotePtr put (NotePtr other)
    {
        riff.addNote (other);
        return other;
    }

    static QvRiff& beginEmptyRiff (QvRiffer& riffer)
    {
        riffer.loadRiff (nullptr, riffFileExtension);
        return riffer.getRiff();
    }

    UserSettings& settings = parameters().settings;
    const UserSettings settingsBefore = settings;
    QvRiffer& riffer = processor->getInstrument().riffer;
    QvRiff& riff = beginEmptyRiff (riffer);
    RiffEditCommands& commands = riffer.getEditCommands();

    ToneNotePtr note = putNote (1, 7, 490, 950);
    NotePtr noise = put (riffer.makeFXNote (80, 0, 1440, 1560));
    NotePtr slideOut = put (riffer.makeLegatoNote (0, 80, 960, 1080));
    StrumBlockPtr strum = putStrum (StrumType::down, 1920, 2880);
    ControlPointPtr point = putPoint (ControllerLane::bend, 600, 20.0f);
};

}
