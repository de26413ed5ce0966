#pragma once

namespace norx
{

/** Tempo, time signature and rate, with the steps by which clocks advance at every sample.

    Clocks keep the address of a step: it lives as long as the parameter list that owns this record. */
struct TempoState
{
    double tempo = 120.0;                    // quarter notes a minute
    int timeSignatureNumerator = 4;
    int timeSignatureDenominator = 4;
    double sampleRate = 44100.0;             // the engine's

    double beatsPerSecond = 2.0;
    double beatsPerMillisecond = 0.002;      // multiplier of clocks whose periods are milliseconds
    double beatsPerSample = 2.0 / 44100.0;   // step of those clocks

    double sequencerStep = 2.0 / 44100.0;    // copies of beatsPerSample, taken when the player follows the tempo
    double tabStep = 2.0 / 44100.0;

    /** The host's tempo. Values that make no sense are ignored: a clock would fire at every sample. */
    bool setTempo (double bpm, int numerator, int denominator) noexcept
    {
        if (! (bpm > 0.0 && bpm < 100000.0) || numerator <= 0 || denominator <= 0)
            return false;

        tempo = bpm;
        timeSignatureNumerator = numerator;
        timeSignatureDenominator = denominator;
        update();
        return true;
    }

    void setSampleRate (double newRate) noexcept
    {
        if (newRate > 0.0)
        {
            sampleRate = newRate;
            update();
        }
    }

private:
    void update() noexcept
    {
        beatsPerSecond = tempo / 60.0;
        beatsPerMillisecond = beatsPerSecond / 1000.0;
        beatsPerSample = beatsPerSecond / sampleRate;
    }
};

}
