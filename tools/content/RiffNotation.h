#pragma once

#include "RiffHands.h"

namespace norx::content
{

/** Fills a riff from a text, as a player with this feel would play it. Words are set apart by blanks:

        /8  /8.  /8t     the note value from here on: plain, dotted, triplet
        v90              the velocity from here on
        5:7  5:7+4:9     string and fret; string 1 is the high one. Letters after the fret:
                           m palm mute, ! pop, n natural harmonic, p pinch harmonic, i slide in, g slide guitar,
                           h hammer-on or pull-off and s slide to the string's next note, o slide out,
                           r rings until the string is played again or the bar ends; a palm mute does so for half a beat,
                           b bent by a whole tone, c curled a little, ~ vibrato
        [A:m7:2]         the chord from here on
        D U  d u  M      strums down and up; the same on the treble strings; down and palm-muted
        X x              a stroke on damped strings, and a silent one
        @Scr             a noise, by its short name
        .  -  |          a rest; more of what came before; the end of a bar */
class RiffNotation
{
public:
    static void read (QvRiff& riff, const juce::String& text, const Feel& feel);

private:
    struct Marked
    {
        ToneNotePtr note;
        juce::String marks;
    };

    explicit RiffNotation (QvRiff& riffToFill) : riff (riffToFill) {}

    void readWord (const juce::String& word);
    void play (const juce::String& word);
    void addNote (const juce::String& word);
    void addStrum (juce::juce_wchar stroke);
    void applyMarks (size_t index);
    void addCurve (int lane, std::initializer_list<ControlValue> values);

    QvRiff& riff;
    RiffContext& context = riff.getContext();
    int tick = 0, length = 480, velocity = 90, bars = 0;

    std::vector<Marked> tones;
    NoteList notes;
    StrumBlockList strums;
    ChordBlockList chords;
    std::vector<QvRiffElementBase*> latest;      // what "-" lengthens
};

}
