#pragma once

#include "amp/convolution/FourierTransform.h"

#include <juce_dsp/juce_dsp.h>

#include <memory>
#include <vector>

namespace norx
{

/** The spectra of two channels, laid out for fast products. */
class StereoSpectrum
{
public:
    using Register = juce::dsp::SIMDRegister<float>;
    enum Part { leftRe, leftIm, rightRe, rightIm };

    /** For windows of twice the block size. An empty spectrum is silence. */
    StereoSpectrum() = default;
    explicit StereoSpectrum (int blockSize);

    bool isEmpty() const { return data.empty(); }
    /** Nothing but zeros: products and transforms know it, so that silence costs next to nothing. */
    bool isSilent() const { return silent; }
    void clear();
    void addProduct (const StereoSpectrum& a, const StereoSpectrum& b);

    float* get (Part part)
    {
        silent = false;
        return reinterpret_cast<float*> (data.data() + part * partSize);
    }
    const float* get (Part part) const { return reinterpret_cast<const float*> (data.data() + part * partSize); }

private:
    int partSize = 0;
    bool silent = false;
    std::vector<Register> data;
};

/** Transforms two channels at once, in the real and the imaginary part of one signal. */
class StereoTransform
{
public:
    explicit StereoTransform (int blockSize);

    /** Where the window to transform is written: pairs of left and right. */
    using Frame = FourierTransform::Complex;
    Frame* getWindow() { return window.data(); }
    int getWindowSize() const { return static_cast<int> (window.size()); }

    void forward (StereoSpectrum& spectrum);
    /** The window again; valid until the next transform. */
    const Frame* inverse (const StereoSpectrum& spectrum);

private:
    FourierTransform fft;
    std::vector<Frame> window, result;
};

} // namespace norx
