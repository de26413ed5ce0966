#pragma once

#include "performance/generators/QvFileExporter.h"
#include "riff/edit/RiffEditCommands.h"
#include "riff/player/RiffExport.h"
#include "riff/player/RiffPreviews.h"

namespace norx
{

/** The centre of the riff side, one for each instance: it owns the riff and its history, plays it, and loads, saves and
    exports it. The neck, the grid and the makers of elements come with RiffContext; position and metronome with
    RiffPlayer. A run is started and stopped by the parameter "R-Play Toggle".

    Message thread, except where a line says otherwise. */
class QvRiffer : public RiffEditContext, public RiffPlayer, public QvFileExporter, private juce::AsyncUpdater
{
public:
    ~QvRiffer() override;

    QvRiff& getRiff() { return riff; }
    const QvRiff& getRiff() const { return riff; }
    RiffEditCommands& getEditCommands() { return commands; }
    RiffPreviews& getPreviews() { return previews; }

    //==== files and songs
    /** Another riff, or with null a new one; play stops and the history is forgotten. Name, folder and file type are
        the element's "Name", "Path" and "Ext". With a "Saved" of 0 no file holds the riff; without one that is so if
        there is anything in it.

        Any thread but the audio thread: the riff is played, exported and saved with the song at once, and getRiff()
        shows it as soon as the message thread has time. */
    void loadRiff (const juce::XmlElement* element, const juce::String& extension);

    /** A riff that another thread has loaded shows in getRiff() now. */
    void finishLoading() { handleUpdateNowIfNeeded(); }

    /** False, and nothing changes, when the file holds no riff. */
    bool loadRiffFile (const juce::File& file);

    /** False: the old file is as it was, and the riff isn't marked saved. */
    [[nodiscard]] bool saveRiffFile (const juce::File& file);

    /** A file holds the riff as it is. Any thread but the audio thread. */
    bool isRiffSaved() const;

    /** After a load: the riff plays at its tempo, or at the host's if it follows that; bend and strum are at rest.
        Any thread but the audio thread, as are the next two. */
    void syncRiffPlayerSettings();

    /** The element that loadRiff() takes, for the host's song. */
    std::unique_ptr<juce::XmlElement> createStateXml() const;

    enum ExportKind { midiFile, soundFile };
    juce::String exportToFile (int kind) override;
    /** Any thread but the audio thread: see RiffExport. */
    bool exportSound (const juce::File& file, const std::function<bool()>& shouldStop)
    {
        return exports.writeSound (file, shouldStop);
    }
    void setExportMode (int mode) { exportMode = mode; } // a RiffExport::Mode

    //==== the riff's own settings, past the history: the setters that the edit commands take
    /** While the riff follows the host, these two are only stored. Values that make no sense are ignored. */
    void setTempo (float bpm);
    void setTimeSignature (int numerator, int denominator);

    void setQuantize (int gridIndex);
    void setNumberOfMeasures (int bars);
    void setLoopRange (TickRange range);
    void setLoopEnabled (bool enabled);

    //==== what the riff page keeps here, so that it outlives the window
    bool snapToGrid = true;
    int defaultStrumVelocity = 80;
    std::array<int, 3> generatorSettings { 4, 7, 0 };

    //==== as played; any thread
    float getTempo() const override { return getPlayedTempo(); }
    TimeSignature getTimeSignature() const override { return getPlayedTimeSignature(); }
    GridValue getGridValue() const override { return grid; }
    std::array<int, numRiffStrings> getOpenStringPitches() const override { return host.getOpenStringPitches(); }
    juce::String getTimeSignatureText() const { return getTimeSignature().toText(); }

    int clampTickToLength (double tick) const;

    //==== RiffEditContext
    void requestRegeneration (RiffRegenerationFlag what, int controllerLane = 0) override;
    bool isSnapToGridOn() const override { return snapToGrid; }
    int getDefaultVelocity() const override;
    MidiImportSettings getMidiImportSettings() const override;
    void riffWasEdited() override { host.riffWasChanged(); }
    void riffWasReplaced() override;

protected:
    QvRiffer (EngineAccess& engineToUse, ParameterAccess& parametersToUse, RiffHost& hostToUse);

private:
    void withPlayedRiff (const std::function<void (const QvRiff&)>& use) const override;
    void changesWereTakenUp() override { triggerAsyncUpdate(); }
    void handleAsyncUpdate() override;

    void changeSettings (const std::function<void()>& change);
    void takeSettings (const QvRiff& source);
    void takeOwnSettings();
    bool adoptLoadedRiff();
    void keepInside();

    std::atomic<GridValue> grid { GridValue() };
    std::atomic<int> exportMode { RiffExport::stringKeys };

    QvRiff riff { *this };
    RiffEditCommands commands { *this, riff };
    RiffPreviews previews;
    RiffExport exports { *this, host };

    juce::CriticalSection loadLock; // taken before the riff's own
    std::unique_ptr<QvRiff> loaded; // stands in for the riff until the message thread adopts it
    std::atomic<bool> hasLoaded { false };
};

}
