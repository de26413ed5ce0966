#pragma once

#include "performance/control/MoxLocalCtrlModule.h"
#include "support/RecordingEngine.h"
#include "support/TestParameters.h"

#include <string>

namespace norx
{

/** A guitarist with an engine that only listens. Starts plain: no automatic legato, no noises. */
struct Guitar
{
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
        parameters.onChange = [this] (int index, float value)
        {
            if (index == Param::chordIndex)
                chord = slots[(size_t) value];
        };
    }

    Guitar& on (int note, int velocity = 100)      { engine.send (QvMidiEvent::noteOn (note, velocity)); return wait (1); }
    Guitar& off (int note, int velocity = 64)      { engine.send (QvMidiEvent::noteOff (note, velocity)); return wait (1); }
    Guitar& control (int number, int value)        { engine.send (QvMidiEvent::controller (number, value)); return wait (1); }
    Guitar& wait (double milliseconds)             { engine.render ((int) (milliseconds * 44.1)); return *this; }
    Guitar& set (int parameter, float value)       { parameters[parameter] = value; return *this; }

    /** What was played since the last call: + start, - release, x stop, ~ release all, # mute all, each with
        its group, the recording's note and, where it is pitched, the semitones. */
    std::string heard()
    {
        std::string text;
        for (const auto& [time, command] : std::exchange (engine.heard, {}))
        {
            if (! text.empty())
                text += ' ';
            switch (command.type)
            {
                case VoiceCommandType::ReleaseAll:   text += '~'; continue;
                case VoiceCommandType::MuteAll:      text += '#'; continue;
                case VoiceCommandType::StartNote:    text += '+'; break;
                case VoiceCommandType::StopNote:     text += 'x'; break;
                default:                             text += '-'; break;
            }
            text += std::to_string (command.articulationId) + ":" + std::to_string (command.note);
            if (command.pitchOffset != 0)
                text += (command.pitchOffset > 0 ? "+" : "") + std::to_string (command.pitchOffset);
        }
        return text;
    }

    /** String and fret of the last note that started, and the hand's position then. */
    std::string lastPlace()
    {
        for (auto i = engine.heard.size(); i-- > 0;)
            if (const auto& c = engine.heard[i].command; c.type == VoiceCommandType::StartNote)
                return std::to_string (c.playedString) + "/" + std::to_string (c.playedFret) + "@" + std::to_string (state.capoPosition);
        return "none@" + std::to_string (state.capoPosition);
    }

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
