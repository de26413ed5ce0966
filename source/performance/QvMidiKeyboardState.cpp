/*
 * Carries notes between the audio thread and the on-screen keyboard and works out a colour for
 * each key. The audio thread only sets and clears bits; showPlayedNotes() later brings the
 * framework's keyboard state into line with them on the message thread. The object listens to
 * itself, so the notes of the mouse come back through the handlers and go on to onScreenKey. Key
 * colours are computed when the mode or the zone changes and kept in atomics, so that reading one
 * is a mere lookup.
 */
#include "performance/QvMidiKeyboardState.h"

#include "base/ArticulationTables.h"
#include "base/engine/KeySwitches.h"
#include "performance/control/GuitarTables.h"

#include <algorithm>

namespace norx
{

namespace
{
// The values run from 0 to 4, so noType, which is 5, can't be mistaken for a colour.
enum Colour { blue, white, yellow, green, red };     // in the order of the keyboard's pictures

// Both ends belong to the zone. keyTypeFor() takes the first zone that holds the note.
struct Zone
{
    Colour colour;
    int first, last;
};

// clang-format off
constexpr Zone switchZones[]           // the same in every mode
{
    { blue,   KeySwitch::pinchHarmonic,   KeySwitch::palmMute },
    { yellow, KeySwitch::slideInOut,      KeySwitch::hammerPull },
    { blue,   KeySwitch::slideGuitar,     KeySwitch::slideGuitar },
    { green,  KeySwitch::scratch,         KeySwitch::upstrokeNoise2 },
    { blue,   KeySwitch::strumMode,       KeySwitch::autoLegato },
    { green,  KeySwitch::raking,          KeySwitch::slide2 },
    { blue,   KeySwitch::openStringFirst, KeySwitch::openStringFirst },
    { blue,   KeySwitch::capoLogic,       KeySwitch::capoLogic }
};
// clang-format on

int colourInStrumMode (int note)
{
    const auto isOneOf = [note] (const auto& keys) { return std::ranges::count (keys, note) > 0; };

    if (StrumKey::choosesChord (note) || note == StrumKey::strumTime || note == StrumKey::chordMode)
        return yellow;
    if (isOneOf (StrumKey::patterns))
        return red;
    return isOneOf (StrumKey::strings) || isOneOf (StrumKey::strokes) ? (int) white : QvMidiKeyboardState::noType;
}
}

QvMidiKeyboardState::QvMidiKeyboardState()
{
    // The array starts with zeros, which would show every key as blue.
    refreshKeyTypes();
    addListener (this);
}

QvMidiKeyboardState::~QvMidiKeyboardState() { removeListener (this); }

//==============================================================================
void QvMidiKeyboardState::noteWasPlayed (int note, bool isOn) noexcept
{
    // Note 70, for instance, is bit 6 of the second word. Relaxed order is enough, since no other
    // data depends on these bits.
    const auto bit = std::uint64_t { 1 } << (note % 64);
    auto& notes = playedNotes[(size_t) (note / 64) % 2];
    if (isOn)
        notes.fetch_or (bit, std::memory_order_relaxed);
    else
        notes.fetch_and (~bit, std::memory_order_relaxed);
}

void QvMidiKeyboardState::showPlayedNotes()
{
    // noteOn() and noteOff() call the handlers below before they return. The flag keeps them from
    // reporting the host's notes as if the mouse had played them.
    const juce::ScopedValueSetter<bool> showing (isShowing, true);
    for (int note = 0; note < 128; ++note)
    {
        const bool isPlayed = (playedNotes[(size_t) note / 64] >> (note % 64) & 1) != 0;
        // Only differences are passed on, so a held note isn't struck again at each call. A
        // channel of its own keeps this loop from releasing a key that the mouse holds.
        if (isPlayed && ! isNoteOn (2, note))
            noteOn (2, note, 1.0f);             // the mouse plays on channel 1
        else if (! isPlayed && isNoteOn (2, note))
            noteOff (2, note, 0.0f);
    }
}

void QvMidiKeyboardState::handleNoteOn (juce::MidiKeyboardState*, int, int note, float velocity)
{
    // A very soft press would round to 0, which means a release, so the velocity is at least 1.
    if (! isShowing && onScreenKey)
        onScreenKey (note, juce::jlimit (1, 127, juce::roundToInt (velocity * 127.0f)));
}

void QvMidiKeyboardState::handleNoteOff (juce::MidiKeyboardState*, int, int note, float)
{
    if (! isShowing && onScreenKey)
        onScreenKey (note, 0);
}

//==============================================================================
void QvMidiKeyboardState::setDisplayMode (int mode)
{
    if (displayMode.exchange (mode) != mode)
        refreshKeyTypes();
}

void QvMidiKeyboardState::setZoneWidth (int width)
{
    // The width matters in capoSet mode alone; in other modes it is kept for the next refresh.
    zoneWidth = width;
    if (displayMode == capoSet)
        refreshKeyTypes();
}

void QvMidiKeyboardState::refreshKeyTypes()
{
    // Each key is stored by itself, so a reader on another thread may briefly see old and new
    // colours side by side.
    for (int note = lowNote; note <= highNote; ++note)
        keyTypes[(size_t) (note - lowNote)] = keyTypeFor (note);
}

int QvMidiKeyboardState::keyTypeAt (int note) const noexcept
{
    return note >= lowNote && note <= highNote ? keyTypes[(size_t) (note - lowNote)].load() : noType;
}

// The order of the tests decides: in capoSet mode the variable zone covers the key switches, and
// the switches come before whatever the mode gives to the other keys.
int QvMidiKeyboardState::keyTypeFor (int note) const noexcept
{
    const int mode = displayMode;
    if (mode == capoSet && isInVariableZone (note))
        return yellow;

    for (const auto& zone : switchZones)
        if (zone.first <= note && note <= zone.last)
            return zone.colour;

    if (mode == strumming)
        return colourInStrumMode (note);
    if (KeySwitch::choosesString (note) || note == KeySwitch::capoForce)
        return red;

    const bool isPlayed = mode == harmonics ? lowestHarmonic <= note && note <= highestHarmonic
                                            : lowestNote <= note && note <= highestNote;
    return isPlayed ? (int) white : noType;
}

bool QvMidiKeyboardState::isInVariableZone (int note) const noexcept
{
    // Both ends count, so a width of 10 covers 11 keys.
    return note >= KeySwitch::firstCapoPosition && note <= KeySwitch::firstCapoPosition + zoneWidth;
}

const char* QvMidiKeyboardState::keyCaption (int note) const noexcept
{
    return getKeySwitchCaption (note, displayMode == strumming);
}

}
