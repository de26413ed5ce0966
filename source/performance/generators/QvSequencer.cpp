#include "performance/generators/QvSequencer.h"

#include "base/files/ReplaceFile.h"
#include "performance/generators/HumanRandom.h"
#include "performance/generators/StrumGrid.h"

#include <algorithm>

namespace norx
{

QvSequencer::QvSequencer (EngineAccess& e, EditorUpdates& u, std::function<double()> tempo)
    : engine (e), updates (u), tempoSource (std::move (tempo))
{
}

//==== the grid
void QvSequencer::setStepLength (int index)
{
    quantize = juce::jlimit (0, 6, index);
    gridChanged = true;
}

void QvSequencer::setTimeSignature (int index)
{
    timeSignature = juce::jlimit (0, (int) strumSignatures.size() - 1, index);
    gridChanged = true;
}

int QvSequencer::getStepsPerPattern() const { return strumSignatures[timeSignature.load()].stepsPerPattern; }

int QvSequencer::getStepTicks() const { return strumSignatures[timeSignature.load()].baseTicks << quantize; }

void QvSequencer::setChordNotes (std::span<const int> notes)
{
    std::uint64_t bits = 0;
    for (const int note : notes)
        if (juce::isPositiveAndBelow (note, 64))
            bits |= std::uint64_t { 1 } << note;
    chordNotes = bits;
}

void QvSequencer::commitPattern (int slot)
{
    if (patternSource != nullptr && juce::isPositiveAndBelow (slot, numSlots))
        patterns[slot].publish (std::make_unique<std::vector<StrumStep>> (patternSource[slot].steps));
}

//==== playing
void QvSequencer::start (double newPeriod, double newMultiplier, const double* newStep, double newStart,
                         bool fireAtStart, bool deleteWhenDone)
{
    gridChanged = false;
    QvClock::start (newPeriod, newMultiplier, newStep, newStart, fireAtStart, deleteWhenDone);
    position -= 10.0 * *newStep;         // a chord key of the same moment comes first
}

bool QvSequencer::tick()
{
    if (active && gridChanged.load (std::memory_order_relaxed) && gridChanged.exchange (false))
    {
        // The pattern begins anew, one step from now.
        multiplier = getStepMultiplier();
        start_ = position = 0.0;
        fireCount = 1.0;
    }
    return QvClock::tick();
}

bool QvSequencer::onTick()
{
    const int stepsPerPattern = getStepsPerPattern();
    const int place = (int) fireCount % stepsPerPattern;
    fireCount += 1.0;
    offset = (double) randomDeviation (swingTicks) / getStepTicks();

    // Keys remember how long they last: they end in time, whatever has become of their pattern.
    pressedKeys.removeIf ([this] (PressedKey& key) {
        if (--key.stepsLeft > 0)
            return false;
        sendKey (0x80, key.note, key.velocity);
        return true;
    });

    auto& pattern = patterns[selected.load()];
    pattern.update();
    if (const auto* steps = pattern.get())
        for (const auto& s : *steps)
            if (s.begin == place && ! pressedKeys.full())
            {
                const int last = std::clamp (s.end, place, stepsPerPattern - 1);
                pressedKeys.push ({ s.note, s.velocity, last - place + 1 });
                sendKey (0x90, s.note, s.velocity);
            }

    shownStep = place;
    updates.postEditorUpdate (EditorUpdate::SequencerStep);
    return false;
}

void QvSequencer::stop()
{
    QvClock::stop();

    // The keys first: a stroke that is still on its way would sound on after the release of all notes.
    for (const auto& key : pressedKeys)
        sendKey (0x80, key.note, key.velocity);
    pressedKeys.clear();

    engine.sendToAllVoices (VoiceCommandType::ReleaseAll);

    shownStep = -1;
    updates.postEditorUpdate (EditorUpdate::SequencerStep);
}

void QvSequencer::sendKey (int status, int note, int velocity)
{
    auto event = QvMidiEvent::generate (status, note, velocity);
    event.samplePosition = -1;
    event.generated = false;             // like a key that was played
    engine.handleMidiEvent (event);
}

//==== export
juce::MidiMessageSequence QvSequencer::makeMidiSequence() const
{
    // The grid of 6/8 counts eighths, that of triplets three to the beat.
    const auto& pattern = patternSource[selected];
    const int signature = pattern.timeSignature;
    const double factor = signature == 3 ? 0.5 : signature == 4 || signature == 5 ? 0.75 : 1.0;
    const double tempo = tempoSource();
    juce::MidiMessageSequence sequence;
    const double beatMicroseconds = 60.0e6 / (tempo > 0.0 ? tempo : 120.0) / factor;
    sequence.addEvent (juce::MidiMessage::tempoMetaEvent ((int) beatMicroseconds));

    const auto addNote = [&sequence] (int note, int velocity, double begin, double end) {
        const int value = std::min (velocity, 127);
        sequence.addEvent (juce::MidiMessage (0x90, note, value, begin));
        sequence.addEvent (juce::MidiMessage (0x80, note, value, std::max (begin + 1.0, end)));
    };

    for (int note = 0; note < 64; ++note)
        if ((chordNotes >> note & 1) != 0)
            addNote (note, 80, 0, 60);

    const int stepTicks = getStepTicks(), stepsPerPattern = getStepsPerPattern();
    int shift = 0, nextShift = randomDeviation (swingTicks);
    for (int place = 0; place < stepsPerPattern; ++place)
    {
        bool isPlayed = false;
        for (const auto& s : pattern.steps)
            if (s.begin == place)
            {
                isPlayed = true;
                addNote (s.note, s.velocity, place == 0 ? 1 : std::max (1, shift + stepTicks * place),
                         std::min (s.end + 1, stepsPerPattern) * stepTicks + nextShift - 1);
            }
        if (isPlayed)
        {
            shift = nextShift;
            nextShift = randomDeviation (swingTicks);
        }
    }
    return sequence;
}

juce::String QvSequencer::exportToFile (int)
{
    if (patternSource == nullptr)
        return {};

    const auto sequence = makeMidiSequence();
    if (sequence.getNumEvents() == 1)            // the tempo alone
        return {};

    juce::MidiFile midi;
    midi.setTicksPerQuarterNote (480);
    midi.addTrack (sequence);

    // The name may come from a shared file.
    const auto name = juce::File::createLegalFileName (patternSource[selected].name);
    const auto file = exportFolder.makeRoomFor ((name.isEmpty() ? "Strum Pattern" : name) + ".mid");
    if (! replaceFile (file, [&] (auto& out) { return midi.writeTo (out, 1); }))
        return {};

    exportFolder.deleteAtEnd (file);
    return file.getFullPathName();
}

}
