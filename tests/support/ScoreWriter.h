/*
 * Turns a list of bars into a zipped score file on disk. toXml fills a new ScoreDocument on each
 * call, tracks first and then bar by bar; zip packs the text as a single archive entry, and write
 * puts the bytes into a temporary file. The fields are plain settings that are read when toXml
 * runs.
 */
#pragma once

#include "support/ScoreDocument.h"

namespace norx
{

/** Writes a small ".gp" file. Every track is a guitar and plays the same bars, track n on frets that are n higher. */
struct ScoreWriter
{
    using Note = ScoreDocument::Note;
    using Beat = ScoreDocument::Beat;
    struct Bar
    {
        std::vector<Beat> beats;
        juce::String marks {}, time = "4/4";
    };

    /** Four quarter notes on the low E string. */
    static Bar quarters (int fret, const juce::String& marks = {})
    {
        return { { { { { 0, fret } } }, { { { 0, fret + 1 } } }, { { { 0, fret + 2 } } }, { { { 0, fret + 3 } } } },
                 marks };
    }

    static juce::String property (const juce::String& name, const juce::String& tag, const juce::var& value = {})
    {
        return ScoreDocument::property (name, tag, value);
    }

    juce::String toXml() const
    {
        ScoreDocument document;
        for (int track = 0; track < numTracks; ++track)
            document.addTrack (tuning, capo);

        for (const auto& bar : bars)
        {
            juce::String barIds;
            for (int track = 0; track < numTracks; ++track)
            {
                /* A copy, because the next track starts from the unshifted frets again: fret 3
                   becomes 3, 4 and 5 on tracks 0, 1 and 2. */
                auto beats = bar.beats;
                for (auto& beat : beats)
                    for (auto& note : beat.notes)
                        note.fret += track;
                barIds << document.addBar ({ beats });
            }
            document.addMasterBar (barIds, bar.time, bar.marks);
        }
        return document.toXml (tempo);
    }

    static juce::MemoryBlock zip (const juce::String& xml)
    {
        juce::ZipFile::Builder builder;
        /* The stream refers to the string's bytes without copying them, so xml has to live until
           writeToStream has read them. The builder owns the stream. */
        builder.addEntry (new juce::MemoryInputStream (xml.toRawUTF8(), xml.getNumBytesAsUTF8(), false), 1,
                          "Content/score.gpif", juce::Time::getCurrentTime());
        juce::MemoryOutputStream out;
        builder.writeToStream (out, nullptr);
        return out.getMemoryBlock();
    }

    /* The returned reference belongs to the TemporaryFile, which deletes the file when it goes, so
       it must outlive the reading. */
    const juce::File& write (const juce::TemporaryFile& file) const
    {
        const auto bytes = zip (toXml());
        file.getFile().replaceWithData (bytes.getData(), bytes.getSize());
        return file.getFile();
    }

    std::vector<Bar> bars;
    int tempo = 120, capo = 0, numTracks = 1;
    juce::String tuning = "40 45 50 55 59 64";
};

}
