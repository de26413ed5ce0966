/*
 * Joins a guitarist module, its strummer, parameters and chord slots to a recording engine, so
 * that a test can play MIDI and read the result as short text. The input methods send an event or
 * set a value and return the guitar, which lets calls be chained. Time passes only when something
 * is rendered, so commands reach the log during these calls. The reading methods turn the engine's
 * log into strings; one of them empties it, and the others see just what was logged since.
 */
#pragma once

#include "base/ArticulationTables.h"
#include "performance/control/MoxLocalCtrlModule.h"
#include "support/RecordingEngine.h"
#include "support/TestParameters.h"

#include <string>

namespace norx
{

/** A guitarist with an engine that only listens. Starts plain: no automatic legato, no noises. */
struct Guitar
{
    /* The engine, the strummer and the callback keep addresses inside this object, so it must stay
       where it was built. */
    Guitar()
    {
        engine.module = &module;
        strummer.chord = &chord;
        parameters[Param::autoLegato] = 0;
        parameters[Param::strokeNoise] = 0;
        parameters[Param::fretSound] = 0;
        parameters[Param::capoLogic] = 1;
        parameters[Param::cyclePlus] = 0;
        parameters[Param::playMode] = 0;
        parameters[Param::holdPedal] = 0;
        parameters[Param::openStringFirst] = 0;
        /* Installed after the settings above, so those don't reach it. A chord index must lie
           between 0 and 23. The slot is copied into the chord, which keeps the strummer's pointer
           valid. */
        parameters.onChange = [this] (int index, float value) {
            if (index == Param::chordIndex)
                chord = slots[(size_t) value];
        };
    }

    Guitar& on (int note, int velocity = 100)
    {
        /* The event is followed by 1 ms of rendering, so a note on and off in a chain lie 2 ms
           into the test, not at one moment. */
        engine.send (QvMidiEvent::noteOn (note, velocity));
        return wait (1);
    }

    Guitar& off (int note, int velocity = 64)
    {
        engine.send (QvMidiEvent::noteOff (note, velocity));
        return wait (1);
    }

    Guitar& control (int number, int value)
    {
        engine.send (QvMidiEvent::controller (number, value));
        return wait (1);
    }

    Guitar& wait (double milliseconds)
    {
        /* The fraction of a sample is cut off: 1 ms gives 44 samples, and less than about 0.023 ms
           gives none. */
        engine.render ((int) (milliseconds * 44.1));
        return *this;
    }
    Guitar& set (int parameter, float value)
    {
        parameters[parameter] = value;
        return *this;
    }

    /** What was played since the last call: + start, - release, x stop, ~ release all, # mute all, each with
        its group, the recording's note and, where it is pitched, the semitones. */
    std::string heard()
    {
        std::string text;
        /* Takes the log and leaves an empty one, so a voice that started earlier is no longer
           known to ringing() after this. */
        for (const auto& [time, command] : std::exchange (engine.heard, {}))
        {
            if (! text.empty())
                text += ' ';
            switch (command.type)
            {
                case VoiceCommandType::ReleaseAll: text += '~'; continue;
                case VoiceCommandType::MuteAll: text += '#'; continue;
                case VoiceCommandType::StartNote: text += '+'; break;
                case VoiceCommandType::StopNote: text += 'x'; break;
                default: text += '-'; break;
            }
            /* Group 3, note 60 and an offset of 2 read "+3:60+2" for a start; a negative offset
               brings its own sign. */
            text += std::to_string (command.articulationId) + ":" + std::to_string (command.note);
            if (command.pitchOffset != 0)
                text += (command.pitchOffset > 0 ? "+" : "") + std::to_string (command.pitchOffset);
        }
        return text;
    }

    /** The pitched voices that still sound, as group:note. A release ends one voice, a stop all of its group. */
    std::string ringing() const
    {
        std::vector<QvVoiceCommand> voices;
        for (const auto& [time, c] : engine.heard)
        {
            const auto isOfGroup = [&command = c] (auto& v) { return v.articulationId == command.articulationId; };
            const auto isSame = [&command = c] (auto& v) {
                return v.articulationId == command.articulationId && v.note == command.note
                    && v.pitchOffset == command.pitchOffset;
            };
            /* Noises are kept out when they start, so their stops and releases later find nothing
               to remove. */
            const auto isNoise =
                isSpecialArticulationId (c.articulationId) || Group::isIn (c.articulationId, Group::releaseNoise);

            /* A release takes away the first equal voice only: a note that started twice and was
               released once still rings. */
            if (c.type == VoiceCommandType::StartNote && ! isNoise)
                voices.push_back (c);
            else if (c.type == VoiceCommandType::StopNote)
                std::erase_if (voices, isOfGroup);
            else if (c.type == VoiceCommandType::ReleaseAll || c.type == VoiceCommandType::MuteAll)
                voices.clear();
            else if (c.type == VoiceCommandType::ReleaseNote)
                if (const auto voice = std::find_if (voices.begin(), voices.end(), isSame); voice != voices.end())
                    voices.erase (voice);
        }

        std::string text;
        for (const auto& v : voices)
            text += std::to_string (v.articulationId) + ":" + std::to_string (v.note) + " ";
        return text;
    }

    /** String and fret of the last note that started, and the hand's position then. */
    std::string lastPlace()
    {
        /* Searches from the newest command back; testing before the decrement keeps the unsigned
           index from wrapping. The position comes from the state at the time of the call, so ask
           before the hand moves on. */
        for (auto i = engine.heard.size(); i-- > 0;)
            if (const auto& c = engine.heard[i].command; c.type == VoiceCommandType::StartNote)
                return std::to_string (c.playedString) + "/" + std::to_string (c.playedFret) + "@"
                     + std::to_string (state.capoPosition);
        return "none@" + std::to_string (state.capoPosition);
    }

    /* Members are built in this order. The strummer and the module take references to those above
       them, so they must stay last. */
    RecordingEngine engine;
    TestParameters parameters;
    PerformanceState state;
    TempoState tempo;
    TestUpdates updates;
    ChordShape chord, detected;
    std::array<ChordShape, 24> slots;
    QvStrummer strummer { engine };
    MoxLocalCtrlModule module { engine, parameters, state, tempo, updates, strummer, detected };
};

}
