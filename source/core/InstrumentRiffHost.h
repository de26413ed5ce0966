/*
 * Lets the riffer ask for tuning, timing and render state, and send commands and events, without
 * knowing the instrument itself.
 */
#pragma once

#include "riff/player/RiffHost.h"

namespace norx
{

struct Instrument;
class QvPluginExtAPI;

/** The instrument as its riffer sees it. */
class InstrumentRiffHost : public RiffHost
{
public:
    /* Only keeps the references: the instrument passes itself in while it is still being built, so
       nothing may be read from it here. Both objects have to outlive this one. */
    InstrumentRiffHost (Instrument& i, QvPluginExtAPI& p) : instrument (i), processor (p) {}

    std::array<int, 6> getOpenStringPitches() const override;
    int getHandPosition() const override;
    int midiChannelForString (int string) const override;
    std::array<int, 3> getVelocityLayers() const override;
    Timing getHostTiming() const override;
    double getHostSampleRate() const override;
    bool isNonRealtime() const override;

    void postVoiceCommand (const QvVoiceCommand& command) override;
    void postMidiEvent (const QvMidiEvent& event) override;
    void postEditorUpdate (EditorUpdate update) override;
    void riffWasChanged() override;

    std::unique_ptr<OfflineRender> beginOfflineRender() override;

private:
    Instrument& instrument;
    QvPluginExtAPI& processor;
};

}
