#pragma once

#include <juce_core/juce_core.h>

#include <array>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

/** A Guitar Pro song, whichever file it came from: plain records that one reader fills and nobody changes afterwards.

    Texts that are shown (titles, names, markers, beat texts) begin with one character that isn't: see withoutMarker.
    In a song that was read, every track has one measure for each header, every measure at least one played beat, and
    every note lies on a string of its track. */
namespace norx
{

inline constexpr int tabTicksPerQuarter = 960, tabTicksPerWhole = 4 * tabTicksPerQuarter;
inline constexpr int tabFirstTick = 960;
inline constexpr int tabBendLength = 1200;       // bend positions run up to this, however long the note is

struct QvTabDuration
{
    int value = 1;                               // 1 whole, 2 half, 4 quarter ...
    bool dotted = false, doubleDotted = false;
    int tuplet = 1;                              // as the file names it
    int tupletEnters = 1, tupletTimes = 1;       // so many notes in the time of so many
};

//==== notes
struct QvTabBendPoint
{
    int position = 0;
    int value = 0;                               // quarter tones
    bool vibrato = false;
};

struct QvTabBend
{
    int type = 0;
    int value = 0;                               // 100 is a whole tone
    std::vector<QvTabBendPoint> points;
};
using QvTabTremoloBar = QvTabBend;

enum class TabSlide { shift, legato, outDownwards, outUpwards, inFromBelow, inFromAbove, none };
enum class TabHarmonic { natural, artificial, tapped, pinch, semi };

struct QvTabHarmonic
{
    TabHarmonic type = TabHarmonic::natural;
    int data = 0;                                // its fret or interval

    bool operator== (const QvTabHarmonic&) const = default;
};

struct QvTabGrace
{
    bool dead = false;
    int duration = 1;                            // 1 a sixty-fourth, 2 a thirty-second, 3 a sixteenth
    int dynamic = 100;
    int fret = 0;
    int transition = 0;                          // 0 none, 1 slide, 2 bend, 3 hammer
};

struct QvTabTrill
{
    int fret = 0;
    QvTabDuration duration;
};
struct QvTabTremoloPicking
{
    QvTabDuration duration;
};

struct QvTabNoteEffect
{
    bool slidesIntoNext() const noexcept
    {
        return hasSlide && (slideType == TabSlide::shift || slideType == TabSlide::legato);
    }

    QvTabBend bend;
    QvTabHarmonic harmonic;
    QvTabGrace grace;
    QvTabTrill trill;
    QvTabTremoloPicking tremoloPicking;
    TabSlide slideType = TabSlide::none;
    int leftFinger = 0, rightFinger = 0;
    bool hasBend = false, hasHarmonic = false, hasGrace = false, hasTrill = false, hasTremoloPicking = false;
    bool hasFingering = false, hasSlide = false;
    bool vibrato = false, deadNote = false, hammer = false, ghostNote = false, accentuated = false;
    bool heavyAccentuated = false, palmMute = false, staccato = false, letRing = false;
};

struct QvTabNote
{
    int duration = 0, tuplet = 0;                // of its own, in old files
    int fret = -1;                               // without the capo
    int velocity = 100;
    int string = 1;                              // 1 is the highest
    bool tied = false;                           // continues an earlier note
    bool tieContinues = false;                   // a later note continues this one
    bool tapped = false;
    int tieOriginMeasure = -1, tieOriginBeat = -1, tieOriginNote = -1;
    int midiNumber = 0;                          // of a ".gp" file with trills
    QvTabNoteEffect effect;
};

//==== beats
struct QvTabVoice
{
    QvTabDuration duration;
    std::vector<QvTabNote> notes;
    bool empty = true;                           // false: a written rest
};

struct QvTabMixTableItem
{
    int value = 0, duration = 0;
    bool allTracks = false;
};

struct QvTabMixTableChange
{
    QvTabMixTableItem volume, balance, chorus, reverb, phaser, tremolo, instrument;
    juce::String tempoName;
    int tempo = 0, tempoDuration = 0;
    bool hasAllTracksFlags = false, hideTempo = true;
};

struct QvTabStroke
{
    enum Direction { none, up, down };

    Direction direction = none;
    int value = 0;                               // the note value that it takes
};

struct QvTabChord
{
    int firstFret = 0;
    std::vector<int> frets;                      // -1: not played
    juce::String name;
};

struct QvTabBeat
{
    enum Feel { straight, swungLong, swungShort };

    /** Only the first voice is played and drawn. */
    const std::vector<QvTabNote>& notes() const noexcept { return voices[0].notes; }
    bool hasStroke() const noexcept { return stroke.direction != QvTabStroke::none; }
    bool slides (TabSlide how) const noexcept { return anySlide && slideType == how; }

    void addNoteSummary (const QvTabNote&);

    std::array<QvTabVoice, 2> voices;
    int start = tabFirstTick;
    int wholeBarTicks = 0;                       // the rest that fills an empty bar: no note value is 5/4 long
    Feel feel = straight;

    QvTabMixTableChange mixTableChange;
    juce::String text;
    QvTabStroke stroke;
    QvTabChord chord;
    QvTabTremoloBar tremoloBar { 6, 0, {} };
    int pickStroke = 0;
    bool hasPickStroke = false, hasTremoloBar = false, rasgueado = false, fadeIn = false, vibrato = false;
    bool tapping = false, slapping = false, popping = false;

    int layoutX = 0;
    int beamGroup = -1;
    bool beamed = false, beamStart = false;      // a beam arrives here; one leaves

    // What the notes of the first voice carry.
    bool anyTied = false, anyPalmMute = false, anyHarmonic = false, anyStaccato = false, anyVibrato = false;
    bool anyTremoloPicking = false, anySlide = false, anyHammer = false, anyBend = false, anyGhost = false;
    bool anyDead = false, anyTrill = false, anyAccent = false;
    TabHarmonic harmonicType = TabHarmonic::natural;
    TabSlide slideType = TabSlide::none;
    QvTabDuration tremoloPickingDuration;
    int deadVelocity = 0;
};

//==== bars
struct QvTabTimeSignature
{
    QvTabDuration denominator;
    int numerator = 4;
};

struct QvTabMeasureHeader
{
    int lengthInTicks() const noexcept;

    int number = 0;                              // from 1
    int start = tabFirstTick;
    QvTabTimeSignature timeSignature;
    int tempo = 0;
    int keySignature = 0;                        // 0-7 sharps, 8-14 one to seven flats
    int keyType = 0;
    juce::String markerTitle;
    std::uint32_t markerColor = 0;
    bool doubleBar = false, repeatOpen = false;
    int repeatAlternative = 0;                   // bit n: the bar belongs to ending n + 1
    int repeatClose = 0;                         // jumps back from its end
    int tripletFeel = 0;                         // 1 eighths swing, 2 sixteenths
};

struct QvTabMeasure
{
    /** The beats of the first voice. Behind them stand those that only the second voice starts. */
    std::span<const QvTabBeat> playedBeats() const noexcept { return { beats.data(), (size_t) numPlayedBeats }; }

    /** For the readers: the first voice is complete. If it holds nothing, it becomes one rest of the bar's length. */
    void endFirstVoice (bool holdsNothing);

    QvTabMeasureHeader header;
    std::vector<QvTabBeat> beats;
    int numPlayedBeats = 0;
    std::vector<std::pair<int, int>> beamGroups, tupletGroups; // first and last beat
    int layoutX = 0;
};

//==== tracks and the song
struct QvTabStringTuning
{
    int number = 0, value = 0;
}; // 1 is the highest; its MIDI note

struct QvTabMidiChannel
{
    int channel = 0, effectChannel = 0, program = 25, volume = 127, balance = 64;
    int chorus = 0, reverb = 0, phaser = 0, tremolo = 0;
};

struct QvTabTrack
{
    /** The beat that is written after this one, or null. */
    const QvTabBeat* beatAfter (int measure, int beat) const noexcept;

    int number = 0, fretCount = 0, capo = 0, port = 0;
    bool percussion = false, twelveString = false, banjo = false, twoStaff = false;
    juce::String name;
    std::vector<QvTabMeasure> measures;
    std::vector<QvTabStringTuning> strings;
    QvTabMidiChannel channel;
    std::uint32_t color = 0xffff0000;
    int layoutWidth = 0;
};

struct QvTabLyricLine
{
    int startMeasure = 0;
    juce::String text;
};
struct QvTabLyrics
{
    int track = 0;
    std::vector<QvTabLyricLine> lines;
};

struct QvTabPageSetup
{
    int pageWidth = 210, pageHeight = 297, marginLeft = 10, marginTop = 15, marginRight = 10, marginBottom = 10;
    float scoreSizeProportion = 1.0f;
    int headerFooterFlags = 0;
    juce::String titleTemplate { "%TITLE%" }, subtitleTemplate { "%SUBTITLE%" }, artistTemplate { "%ARTIST%" };
    juce::String albumTemplate { "%ALBUM%" }, wordsTemplate { "Words by %WORDS%" };
    juce::String musicTemplate { "Music by %MUSIC%" }, wordsAndMusicTemplate { "Words & Music by %WORDSMUSIC%" };
    juce::String copyrightTemplate { "Copyright %COPYRIGHT%\nAll Rights Reserved - International Copyright Secured" };
    juce::String pageNumberTemplate { "Page %N%/%P%" };
};

struct QvTabSong
{
    static constexpr int maxTracks = 256;

    juce::String title, subtitle, artist, album, words, music, copyright, tab, instructions;
    QvTabLyrics lyrics;
    QvTabPageSetup pageSetup;
    juce::String tempoName;
    int tempo = 0;
    bool hideTempo = true, tripletFeel = false;
    int keySignature = 0, octave = 0;
    std::vector<QvTabMeasureHeader> measureHeaders;
    std::vector<QvTabTrack> tracks;
};

//==============================================================================
int tabDurationTicks (const QvTabDuration&) noexcept;

/** As it is written, and as it is played: with its swing. */
int tabBeatTicks (const QvTabBeat&) noexcept;
double tabBeatLengthInQuarters (const QvTabBeat&) noexcept;

/** The text as it is shown. */
inline juce::String withoutMarker (const juce::String& text) { return text.substring (1); }

}
