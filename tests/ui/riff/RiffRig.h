#pragma once

#include "riff/player/PyrRiffer.h"
#include "support/PutsElements.h"
#include "support/RecordingEngine.h"
#include "support/TestParameters.h"
#include "support/ui/ScriptedUser.h"
#include "ui/riff/common/RiffEditorContext.h"

#include <gtest/gtest.h>

namespace norx
{

inline constexpr int modulation = ControllerLane::modulation;

/** The instrument as the riffer sees it: in standard tuning, and silent. */
struct QuietRiffHost : RiffHost
{
    struct Silence : OfflineRender
    {
        void render (juce::AudioBuffer<float>& audio, const juce::MidiBuffer&) override { audio.clear(); }
    };

    std::array<int, 6> getOpenStringPitches() const override { return { 40, 45, 50, 55, 59, 64 }; }
    int getHandPosition() const override { return 0; }
    int midiChannelForString (int string) const override { return 6 - string; }
    std::array<int, 3> getVelocityLayers() const override { return { 31, 63, 95 }; }
    Timing getHostTiming() const override { return {}; }
    double getHostSampleRate() const override { return 44100.0; }
    bool isNonRealtime() const override { return false; }
    void postVoiceCommand (const QvVoiceCommand& command) override { voiceCommands.push_back (command.type); }
    void postMidiEvent (const QvMidiEvent&) override {}
    void postEditorUpdate (EditorUpdate) override {}
    void riffWasChanged() override {}
    std::unique_ptr<OfflineRender> beginOfflineRender() override { return std::make_unique<Silence>(); }

    std::vector<VoiceCommandType> voiceCommands;
};

/** All that lies below the riff editor: a real riffer with an empty riff of four bars, the default settings, a user
    who answers menus, and an ear for what the editor sounds. */
struct RiffRig : PutsElements<RiffRig>
{
    RiffRig() { riffer.setNumberOfMeasures (4); }

    std::vector<std::string> getHistory() const
    {
        std::vector<std::string> names;

        for (int index = 0; index < commands.getHistoryPosition(); ++index)
            names.push_back (commands.getTransactionName (index).toStdString());

        return names;
    }

    RecordingEngine engine;
    TestParameters parameters;
    UserSettings settings;
    QuietRiffHost instrument;
    PyrRiffer riffer { engine, parameters, instrument };
    QvRiff& riff = riffer.getRiff();
    RiffEditCommands& commands = riffer.getEditCommands();

    ScriptedUser user;
    std::vector<QvMidiEvent> sounded;
    const RiffEditorServices services { riffer, parameters, settings, [this] (auto& e) { sounded.push_back (e); } };
};

}
