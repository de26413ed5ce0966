#pragma once

#include "Recipe.h"

#include <cstdint>
#include <string>
#include <vector>

/** Just enough signal processing to compute responses, with the same result on every machine: the functions of the
    standard library differ in their last digits. */
using Signal = std::vector<double>;

inline constexpr double sampleRate = 44100.0;

double exponential (double x);
double gainOf (double decibels);

void applyFilter (Signal& signal, const recipe::Filter& filter);
void addReflection (Signal& signal, const Signal& source, double delayMs, double gain, double lowPass);

/** Ends the response softly and takes out what it would pass of a constant. */
void finish (Signal& signal, double fadeSeconds);

/** Evenly distributed noise from -1 to 1. */
class Noise
{
public:
    explicit Noise (std::uint64_t seed) : state (seed) {}
    double next();

private:
    std::uint64_t state;
};

/** As 24-bit WAV file; the loudest sample becomes half of full scale. */
bool writeWav (const std::string& path, const std::vector<Signal>& channels);
