/*
 * Builds the XML text of a score piece by piece. addBar files the innermost records first, since
 * each parent has to quote the ids its children were given, and returns the bar's own id for
 * addMasterBar to list. Tracks and master bars have no ids and stay in the order of the calls.
 * toXml wraps the collected lists in one root element and changes nothing, so a document can grow
 * further afterwards.
 */
#pragma once

#include <juce_core/juce_core.h>

#include <vector>

namespace norx
{

/** The score inside a ".gp" or ".gpx" file: flat lists whose records name each other by id. */
class ScoreDocument
{
public:
    struct Note
    {
        int string, fret;
        // Both are ready-made XML: properties go inside the note's Properties element, marks in
        // front of it.
        juce::String properties {}, marks {};
    };     // string 0 is the low E
    struct Beat
    {
        std::vector<Note> notes;
        juce::String value = "Quarter", marks {}, rhythm {};
    };

    static juce::String element (const juce::String& tag, const juce::String& content)
    {
        // The content is not escaped, which is what lets elements nest; plain text such as a title
        // must not contain angle brackets or ampersands.
        return "<" + tag + ">" + content + "</" + tag + ">";
    }

    static juce::String property (const juce::String& name, const juce::String& tag, const juce::var& value = {})
    {
        return "<Property name='" + name + "'>" + element (tag, value.toString()) + "</Property>";
    }

    /** The two kinds of files keep the strings in different places. */
    void addTrack (const juce::String& tuning, int capo, const juce::String& marks = {})
    {
        const auto strings =
            element ("Properties", property ("Tuning", "Pitches", tuning) + property ("CapoFret", "Fret", capo));
        tracks << element ("Track", marks + element ("Staves", element ("Staff", strings)) + strings);
    }

    /** What one track plays in a bar. Returns the bar's id. */
    juce::String addBar (const std::vector<std::vector<Beat>>& voicesOfBar)
    {
        juce::String voiceIds;
        for (const auto& voice : voicesOfBar)
        {
            juce::String beatIds;
            for (const auto& beat : voice)
                beatIds << addBeat (beat);
            // An empty voice gets the id -1 and no record, so later voices keep their place: a
            // filled voice and an empty one give something like "3 -1 ".
            voiceIds << (voice.empty() ? "-1 " : add (voices, "Voice", element ("Beats", beatIds)));
        }
        return add (bars, "Bar", element ("Voices", voiceIds));
    }

    void addMasterBar (const juce::String& barIds, const juce::String& time, const juce::String& marks)
    {
        masterBars << element ("MasterBar", element ("Time", time) + marks + element ("Bars", barIds));
    }

    juce::String toXml (int tempo, const juce::String& title = {}) const
    {
        const auto automation =
            element ("Automation", "<Type>Tempo</Type>" + element ("Value", juce::String (tempo) + " 2"));
        return element ("GPIF", element ("Score", element ("Title", title))
                                    + element ("MasterTrack", element ("Automations", automation))
                                    + element ("Tracks", tracks) + element ("MasterBars", masterBars)
                                    + element ("Bars", bars) + element ("Voices", voices) + element ("Beats", beats)
                                    + element ("Notes", notes) + element ("Rhythms", rhythms));
    }

private:
    juce::String addBeat (const Beat& beat)
    {
        juce::String noteIds;
        for (const auto& n : beat.notes)
            noteIds << add (notes, "Note",
                            n.marks
                                + element ("Properties", property ("String", "String", n.string)
                                                             + property ("Fret", "Fret", n.fret) + n.properties));
        const auto rhythm = add (rhythms, "Rhythm", element ("NoteValue", beat.value) + beat.rhythm);
        return add (beats, "Beat",
                    "<Dynamic>F</Dynamic><Rhythm ref='" + rhythm + "'/>" + beat.marks + element ("Notes", noteIds));
    }

    // Ids come from one counter for all lists, so no two records share one. In a new document a
    // bar with a single one-note beat numbers note 0, rhythm 1, beat 2, voice 3 and bar 4, and
    // addBar returns "4 ". The space at the end lets callers join ids without a separator.
    juce::String add (juce::String& list, const char* tag, const juce::String& content)
    {
        list << "<" << tag << " id='" << id << "'>" << content << "</" << tag << ">";
        return juce::String (id++) + " ";
    }

    juce::String tracks, masterBars, bars, voices, beats, notes, rhythms;
    int id = 0;
};

}
