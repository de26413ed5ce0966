#pragma once

#include <juce_core/juce_core.h>

#include <vector>

namespace norx
{

/** Writes a small ".gp" file. Every track is a guitar and plays the same bars, track n on frets that are n higher. */
struct ScoreWriter
{
    struct Note { int string, fret; juce::String properties {}, marks {}; };     // string 0 is the low E
    struct Beat { std::vector<Note> notes; juce::String value = "Quarter", marks {}; };
    struct Bar  { std::vector<Beat> beats; juce::String marks {}, time = "4/4"; };

    /** Four quarter notes on the low E string. */
    static Bar quarters (int fret, const juce::String& marks = {})
    {
        return { { { { { 0, fret } } }, { { { 0, fret + 1 } } }, { { { 0, fret + 2 } } }, { { { 0, fret + 3 } } } },
                 marks };
    }

    static juce::String property (const juce::String& name, const juce::String& tag, const juce::var& value = {})
    {
        return "<Property name='" + name + "'>" + element (tag, value.toString()) + "</Property>";
    }

    juce::String toXml() const
    {
        juce::String tracks, masterBars, barList, voices, beats, notes, rhythms;
        for (int track = 0; track < numTracks; ++track)
            tracks << "<Track><Staves><Staff><Properties>" << property ("Tuning", "Pitches", tuning)
                   << property ("CapoFret", "Fret", capo) << "</Properties></Staff></Staves></Track>";

        int id = 0;
        const auto add = [&id] (juce::String& list, const char* tag, const juce::String& content)
        {
            list << "<" << tag << " id='" << id << "'>" << content << "</" << tag << ">";
            return juce::String (id++) + " ";
        };

        for (const auto& bar : bars)
        {
            juce::String barIds;
            for (int track = 0; track < numTracks; ++track)
            {
                juce::String beatIds;
                for (const auto& beat : bar.beats)
                {
                    juce::String noteIds;
                    for (const auto& n : beat.notes)
                        noteIds << add (notes, "Note", n.marks + element ("Properties",
                                                       property ("String", "String", n.string)
                                                       + property ("Fret", "Fret", n.fret + track) + n.properties));
                    const auto rhythm = add (rhythms, "Rhythm", element ("NoteValue", beat.value));
                    beatIds << add (beats, "Beat", "<Dynamic>F</Dynamic><Rhythm ref='" + rhythm + "'/>" + beat.marks
                                                   + element ("Notes", noteIds));
                }
                const auto voice = bar.beats.empty() ? "-1" : add (voices, "Voice", element ("Beats", beatIds));
                barIds << add (barList, "Bar", element ("Voices", voice));
            }
            masterBars << element ("MasterBar", element ("Time", bar.time) + bar.marks + element ("Bars", barIds));
        }

        const auto automation = element ("Automation", "<Type>Tempo</Type>"
                                                       + element ("Value", juce::String (tempo) + " 2"));
        return element ("GPIF", element ("MasterTrack", element ("Automations", automation))
                                + element ("Tracks", tracks)
                                + element ("MasterBars", masterBars) + element ("Bars", barList)
                                + element ("Voices", voices)
                                + element ("Beats", beats) + element ("Notes", notes) + element ("Rhythms", rhythms));
    }

    static juce::MemoryBlock zip (const juce::String& xml)
    {
        juce::ZipFile::Builder builder;
        builder.addEntry (new juce::MemoryInputStream (xml.toRawUTF8(), xml.getNumBytesAsUTF8(), false), 1,
                          "Content/score.gpif", juce::Time::getCurrentTime());
        juce::MemoryOutputStream out;
        builder.writeToStream (out, nullptr);
        return out.getMemoryBlock();
    }

    const juce::File& write (const juce::TemporaryFile& file) const
    {
        const auto bytes = zip (toXml());
        file.getFile().replaceWithData (bytes.getData(), bytes.getSize());
        return file.getFile();
    }

    std::vector<Bar> bars;
    int tempo = 120, capo = 0, numTracks = 1;
    juce::String tuning = "40 45 50 55 59 64";

private:
    static juce::String element (const juce::String& tag, const juce::String& content)
    {
        return "<" + tag + ">" + content + "</" + tag + ">";
    }
};

}
