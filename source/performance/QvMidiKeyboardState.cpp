#include "performance/QvMidiKeyboardState.h"

#include "base/ArticulationTables.h"

#include <span>

namespace norx
{

namespace
{
    struct Zone { int type, first, last; };     // first match wins

    constexpr Zone normalZones[]
    {
        { 0, 23, 26 }, { 0, 30, 30 }, { 0, 97, 99 }, { 0, 104, 104 }, { 0, 107, 107 },
        { 2, 27, 29 },
        { 4, 31, 37 },
        { 3, 89, 96 }, { 3, 100, 103 },
        { 1, 38, 86 }
    };

    constexpr Zone strummingZones[]
    {
        { 0, 23, 26 }, { 0, 30, 30 }, { 0, 97, 99 }, { 0, 104, 104 }, { 0, 107, 107 },
        { 1, 62, 62 }, { 1, 64, 65 }, { 1, 67, 67 }, { 1, 69, 69 }, { 1, 71, 72 }, { 1, 74, 74 },
        { 1, 76, 79 }, { 1, 81, 81 }, { 1, 83, 83 },
        { 2, 27, 29 }, { 2, 36, 59 }, { 2, 85, 86 },
        { 4, 60, 61 }, { 4, 63, 63 }, { 4, 66, 66 }, { 4, 68, 68 }, { 4, 70, 70 }, { 4, 73, 73 }, { 4, 75, 75 },
        { 3, 89, 96 }, { 3, 100, 103 }
    };

    constexpr Zone harmonicZones[] { { 1, 40, 83 } };
    constexpr int variableZoneStart = 40, variableZoneType = 2;

    int typeIn (std::span<const Zone> zones, int note)
    {
        for (const auto& zone : zones)
            if (note >= zone.first && note <= zone.last)
                return zone.type;
        return QvMidiKeyboardState::noType;
    }
}

QvMidiKeyboardState::QvMidiKeyboardState()
{
    refreshKeyTypes();
    addListener (this);
}

QvMidiKeyboardState::~QvMidiKeyboardState()
{
    removeListener (this);
}

//==============================================================================
void QvMidiKeyboardState::noteWasPlayed (int note, bool isOn) noexcept
{
    const auto bit = std::uint64_t { 1 } << (note % 64);
    auto& notes = playedNotes[(size_t) (note / 64) % 2];
    if (isOn)
        notes.fetch_or (bit, std::memory_order_relaxed);
    else
        notes.fetch_and (~bit, std::memory_order_relaxed);
}

void QvMidiKeyboardState::showPlayedNotes()
{
    const juce::ScopedValueSetter<bool> showing (isShowing, true);
    for (int note = 0; note < 128; ++note)
    {
        const bool isPlayed = (playedNotes[(size_t) note / 64] >> (note % 64) & 1) != 0;
        if (isPlayed && ! isNoteOn (2, note))
            noteOn (2, note, 1.0f);             // the mouse plays on channel 1
        else if (! isPlayed && isNoteOn (2, note))
            noteOff (2, note, 0.0f);
    }
}

void QvMidiKeyboardState::handleNoteOn (juce::MidiKeyboardState*, int, int note, float velocity)
{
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
    zoneWidth = width;
    if (displayMode == capoSet)
        refreshKeyTypes();
}

void QvMidiKeyboardState::refreshKeyTypes()
{
    for (int note = lowNote; note <= highNote; ++note)
        keyTypes[(size_t) (note - lowNote)] = keyTypeFor (note);
}

int QvMidiKeyboardState::keyTypeAt (int note) const noexcept
{
    return note >= lowNote && note <= highNote ? keyTypes[(size_t) (note - lowNote)].load() : noType;
}

int QvMidiKeyboardState::keyTypeFor (int note) const noexcept
{
    switch (displayMode)
    {
        case normal:      return typeIn (normalZones, note);
        case strumming:   return typeIn (strummingZones, note);
        case capoSet:     return isInVariableZone (note) ? variableZoneType : typeIn (normalZones, note);

        case harmonics:
        {
            if (const auto type = typeIn (harmonicZones, note); type != noType)
                return type;
            const auto type = typeIn (normalZones, note);
            return type == 1 ? noType : type;      // the playing range is the harmonics' alone
        }

        default:          return noType;
    }
}

bool QvMidiKeyboardState::isInVariableZone (int note) const noexcept
{
    return note >= variableZoneStart && note <= variableZoneStart + zoneWidth;
}

const char* QvMidiKeyboardState::keyCaption (int note) const noexcept
{
    return getKeySwitchCaption (note, displayMode == strumming);
}

}
