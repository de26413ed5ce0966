#include "core/strumming/ChordBank.h"

namespace norx
{

std::array<int, 6> ChordBank::getFrets (int slot) const
{
    std::array<int, 6> result;
    auto packed = frets[(size_t) slot].load (std::memory_order_relaxed);
    for (auto& fret : result)
    {
        fret = (int) (packed & 0xff) - 1;
        packed >>= 8;
    }
    return result;
}

void ChordBank::setFrets (int slot, const std::array<int, 6>& newFrets)
{
    std::uint64_t packed = 0;
    for (size_t string = newFrets.size(); string-- > 0;)
        packed = (packed << 8) | (std::uint64_t) (juce::jlimit (-1, 100, newFrets[string]) + 1);
    frets[(size_t) slot].store (packed, std::memory_order_relaxed);
}

ChordShape ChordBank::getChord (int slot) const
{
    // A fingering of the user's own takes the notes of its muted strings from the chord's first voicing.
    ChordShape chord (parameters.parameterInt (rootParameter (slot)), parameters.parameterInt (typeParameter (slot)));
    chord.frets = getFrets (slot);
    chord.setAll (chord.root, chord.type, parameters.parameterInt (positionParameter (slot)), -1);
    return chord;
}

std::array<ChordShape, ChordBank::numSlots> ChordBank::getChords() const
{
    std::array<ChordShape, numSlots> chords;
    for (int slot = 0; slot < numSlots; ++slot)
        chords[(size_t) slot] = getChord (slot);
    return chords;
}

void ChordBank::update (int slot) { setFrets (slot, getChord (slot).frets); }

void ChordBank::transpose (int semitones)
{
    const auto step = semitones > 0 ? 1 : -1;
    for (int slot = 0; slot < numSlots; ++slot)
    {
        const bool isOwnFingering = parameters.parameterInt (typeParameter (slot)) == ChordShape::userType
                                 || parameters.parameterInt (positionParameter (slot)) == ChordShape::customPosition;
        auto fingering = getFrets (slot);
        for (int i = 0; i != semitones; i += step)
            for (auto& fret : fingering)
                if (isOwnFingering && fret >= 0)
                    fret = step > 0 ? (fret == 24 ? 13 : fret + 1) : (fret == 0 ? 11 : fret - 1);

        auto& root = parameters[rootParameter (slot)];
        root.setValue ((float) juce::negativeAwareModulo (root.getInt() + semitones, 12));
        setFrets (slot, fingering);
        update (slot);
    }
}

}
