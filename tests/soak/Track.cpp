/*
 * Runs an audio processor as a host would: the track's own thread rolls dice for each block's
 * length, events, transport and automation, renders it and checks the result. run moves the
 * transport before it renders, since this object is the processor's play head, and listen then
 * judges the same buffer. Starting prepares the processor before the thread runs, and stopping
 * ends the thread before resources are released. Editors come and go apart from that thread.
 */
#include "Track.h"

#include "support/AudioThreadGuard.h"

namespace norx
{

namespace
{

/** Lets a window be painted only every few seconds, and then whole. Under a sanitizer, painting leaves no time for
    anything else. */
class SeldomPainted final : public juce::CachedComponentImage
{
public:
    explicit SeldomPainted (juce::Component& windowToPaint) : window (windowToPaint) {}

    // Asks the peer directly, not the component, whose repaint would come back here. Requests
    // before due are dropped, not put off; the next one after it paints everything. As due begins
    // at 0, the first request that finds a peer goes through.
    bool invalidateAll() override
    {
        const auto now = juce::Time::getMillisecondCounterHiRes();
        if (auto* peer = window.getPeer(); peer != nullptr && now >= due)
        {
            due = now + 4000.0;
            peer->repaint (peer->getBounds().withZeroOrigin());
        }
        // False tells the component that the repaint has been dealt with here.
        return false;
    }

    bool invalidate (const juce::Rectangle<int>&) override { return invalidateAll(); }
    void paint (juce::Graphics& g) override { window.paintEntireComponent (g, false); }
    void releaseResources() override {}

private:
    juce::Component& window;
    double due = 0.0;
};

}

Track::Track (std::uint32_t seed, Tally& sharedTally) : juce::Thread ("Track"), dice (seed), tally (sharedTally)
{
    processor.setPlayHead (this);
    start();
}

Track::~Track()
{
    showEditor (false);
    // The thread must have ended before the members it uses are destroyed.
    stop();
}

void Track::start()
{
    // Listed twice, 44.1 and 48 kHz each get a quarter of the rolls. The block size is a power of
    // two from 32 << 0 = 32 to 32 << 6 = 2048.
    static constexpr double rates[] { 44100.0, 44100.0, 48000.0, 48000.0, 32000.0, 88200.0, 96000.0, 192000.0 };
    const auto rate = rates[dice.roll ((int) std::size (rates))];
    const auto blockSize = 32 << dice.roll (7);
    processor.setNonRealtime (dice.oneIn (6));
    start (rate, blockSize);
}

// Call it with the thread stopped: run reads the block size once, when it begins, and makes its
// buffer to fit.
void Track::start (double rate, int blockSize)
{
    processor.setRateAndBufferSizeDetails (rate, blockSize);
    processor.prepareToPlay (rate, blockSize);
    startThread (Priority::high);
}

void Track::stop()
{
    // -1 waits for as long as the block in progress takes, so nothing renders when the resources
    // go.
    stopThread (-1);
    processor.releaseResources();
}

void Track::showEditor (bool shown)
{
    // The processor must forget the old editor first, or createEditorIfNeeded would hand out the
    // deleted one. Showing an editor that is already open therefore makes a new window.
    processor.editorBeingDeleted (editor.get());
    editor.reset();

    if (shown)
    {
        editor.reset (processor.createEditorIfNeeded());
        editor->addToDesktop (0);
        editor->setVisible (true);
        tally.count (Tally::windows);

        // The tally is shared, so every eighth window counted in it keeps its normal painting,
        // whichever track opens it. The component owns the image.
        if (tally[Tally::windows] % 8 != 0)
            editor->setCachedComponentImage (new SeldomPainted (*editor));
    }
}

void Track::run()
{
    const auto blockSize = processor.getBlockSize();
    juce::AudioBuffer<float> buffer (2, blockSize);
    juce::MidiBuffer midi;
    midi.ensureSize (1 << 16);
    auto due = juce::Time::getMillisecondCounterHiRes();

    while (! threadShouldExit())
    {
        // A quarter of the blocks get a length from 0 to blockSize, so empty ones occur too. The
        // audio below borrows the start of buffer.
        const auto numSamples = dice.oneIn (4) ? dice.roll (blockSize + 1) : blockSize;
        juce::AudioBuffer<float> audio (buffer.getArrayOfWritePointers(), 2, numSamples);
        audio.clear();
        midi.clear();
        for (int i = dice.roll (3); numSamples > 0 && --i >= 0;)
            midi.addEvent (makeMessage(), dice.roll (numSamples));

        moveTransport (numSamples);
        if (dice.oneIn (isBypassed ? 20 : 2000))
            isBypassed = ! isBypassed;
        const auto began = juce::Time::getMillisecondCounterHiRes();
        render (audio, midi);
        listen (audio);

        // A sound card's pace; a track that can't keep it still leaves others the callback lock and the processor.
        const auto now = juce::Time::getMillisecondCounterHiRes();
        // After a stall it doesn't catch up, or the instance would read further ahead from then on.
        due = std::max (due, began) + 1000.0 * numSamples / processor.getSampleRate();
        // Leaves others at least three times as long as the rendering took: after 4 ms of it, the
        // next block is due no sooner than 12.5 ms from now.
        due = std::max (due, now + 0.5 + 3.0 * (now - began));
        if (due - now >= 1.0 || dice.oneIn (4))
            wait (std::max (1, (int) (due - now)));
    }
}

void Track::moveTransport (int numSamples)
{
    if (dice.oneIn (1000))
        position.setIsPlaying (! position.getIsPlaying());
    if (dice.oneIn (500))
    {
        position.setBpm (30 + dice.roll (270));
        position.setTimeSignature (TimeSignature { 1 + dice.roll (12), 2 << dice.roll (4) });
    }

    const auto next = position.getTimeInSamples().orFallback (0) + (position.getIsPlaying() ? numSamples : 0);
    // One block in 1000 jumps to somewhere in the first million samples, whether the transport
    // runs or not.
    const auto sample = dice.oneIn (1000) ? dice.roll (1000000) : next;
    position.setTimeInSamples (sample);
    // Quarter notes from zero at the present tempo: sample 96000 at 48 kHz and 90 bpm gives 2 s *
    // 1.5 = 3. A new tempo thus moves this position as well.
    position.setPpqPosition ((double) sample / processor.getSampleRate() * position.getBpm().orFallback (120.0) / 60.0);
}

juce::MidiMessage Track::makeMessage()
{
    const auto key = dice.oneIn (3) ? dice.roll (128) : 40 + dice.roll (47); // mostly notes, not key switches
    // Three rolls in eight are note-ons and three are note-offs, whose key needn't be one that
    // sounds. Velocity starts at 1, since a note-on with 0 means a note-off.
    switch (dice.roll (8))
    {
        case 0: return juce::MidiMessage::controllerEvent (1, dice.roll (128), dice.roll (128));
        case 1: return juce::MidiMessage::pitchWheel (1, dice.roll (16384));
        case 2:
        case 3:
        case 4: return juce::MidiMessage::noteOff (1, key);
        default: return juce::MidiMessage::noteOn (1, key, (juce::uint8) (1 + dice.roll (127)));
    }
}

/** As the framework's wrappers do it: automation first and outside the lock. */
void Track::render (juce::AudioBuffer<float>& audio, juce::MidiBuffer& midi)
{
    const auto& parameters = processor.getParameters();
    if (dice.oneIn (8))
        parameters[dice.roll (parameters.size())]->setValue (dice.position());

    // Held through the whole block, so that a suspension can't begin between the check and the
    // processing.
    const juce::ScopedLock sl (processor.getCallbackLock());
    if (processor.isSuspended())
        return;

    // Made after the callback lock is taken, so that this lock isn't counted.
    const AudioThreadGuard guard;
    if (isBypassed)
        processor.processBlockBypassed (audio, midi);
    else
        processor.processBlock (audio, midi);

    if (guard.getCount() > 0 && ! processor.isNonRealtime())
        tally.complain (guard.describe());
}

void Track::listen (const juce::AudioBuffer<float>& audio)
{
    constexpr auto loudest = 1.0e6f; // the effects' gains, all turned up, add 60 dB and more
    bool sounds = false, isSound = true;
    for (int channel = 0; channel < 2; ++channel)
        for (const auto sample : std::span (audio.getReadPointer (channel), (size_t) audio.getNumSamples()))
        {
            // A NaN fails both comparisons: it doesn't count as sound, and it turns isSound false
            // for the rest of the block. An empty block is silent and raises no complaint.
            sounds = sounds || std::abs (sample) > 1.0e-5f;
            isSound = isSound && std::abs (sample) < loudest;
        }

    const auto& instrument = processor.getInstrument();
    tally.count (Tally::blocks);
    tally.count (Tally::soundingBlocks, sounds);
    tally.count (Tally::transportBlocks, position.getIsPlaying());
    tally.count (Tally::riffBlocks, instrument.parameters.parameterOn (Param::riffPlay));
    tally.count (Tally::tabBlocks, instrument.tabPlayer.isPlaying());
    if (! isSound)
        tally.complain ("A block holds values that aren't numbers, or something has blown up: "
                        + std::to_string (audio.getMagnitude (0, audio.getNumSamples())) + describeSettings());
}

std::string Track::describeSettings()
{
    // Lists only what differs from its default, each entry led by a semicolon so that it can
    // follow the complaint's text.
    const auto& parameters = processor.getInstrument().parameters;
    juce::String text;
    for (int index = 0; index < numParameters; ++index)
        if (const auto& parameter = parameters[index]; parameter.getValue() != parameter.defaultValue)
            text << "; " << parameter.name << " " << parameter.getValue();
    return text.toStdString();
}

}
