/*
 * Gives the low-pass and high-pass filters one setup() that passes rate, frequency, order and
 * resonance to the shared design, so a caller can configure either through the common base. The
 * kind is fixed at construction.
 */
#pragma once

#include "dsp/filters/MITFilter.h"

namespace norx
{

/** The amplifiers' low- and high-pass: designed exactly as they are told. */
class QvAmpLHPFilter : public MITFilter
{
public:
    void setup (float sampleRate, float frequency, int order, float q)
    {
        design.setParameters ({ .sampleRate = sampleRate, .frequency = frequency, .resonance = q, .order = order });
    }

protected:
    using MITFilter::MITFilter;
};

class QvAmpLPF final : public QvAmpLHPFilter
{
public:
    QvAmpLPF() : QvAmpLHPFilter (ResonantButterworth::Kind::lowPass) {}
};

class QvAmpHPF final : public QvAmpLHPFilter
{
public:
    QvAmpHPF() : QvAmpLHPFilter (ResonantButterworth::Kind::highPass) {}
};

}
