#pragma once

#include "amp/convolution/FourierTransform.h"

#include <juce_dsp/juce_dsp.h>

#include <memory>
#include <vector>

namespace norx
{

/** The spectra of two channels, laid out for fast products. While both are equal, as a single pickup makes them, only
    the left one is kept and computed. */
class StereoSpectrum
{
public:
    /** For windows of twice the block size. An empty spectrum is silence. */
    StereoSpectrum() = default;
    explicit StereoSpectrum (int blockSize);

    StereoSpectrum (StereoSpectrum&&) = default;
    StereoSpectrum& operator= (StereoSpectrum&&) = default;

    /** That many, cleared. */
    static std::vector<StereoSpectrum> makeMany (std::size_t count, int blockSize);

    bool isEmpty() const { return data == nullptr; }

    /** Products and transforms know a cleared spectrum, so that silence costs next to nothing. */
    void clear();
    void addProduct (const StereoSpectrum& a, const StereoSpectrum& b);

private:
    friend class StereoTransform;
    using Register = juce::dsp::SIMDRegister<float>;
    enum Side { left, right };

    /** The real parts of a side; its imaginary parts follow them. */
    const Register* read (Side side) const { return data.get() + (sidesAreEqual ? left : side) * 2 * partSize; }
    Register* write (Side side) { return data.get() + side * 2 * partSize; }

    void addProduct (Side side, const StereoSpectrum& a, const StereoSpectrum& b);

    int partSize = 0;
    bool silent = true, sidesAreEqual = true;
    std::shared_ptr<Register[]> data;       // never shared
};

/** Transforms two channels at once, in the real and the imaginary part of one signal. */
class StereoTransform
{
public:
    explicit StereoTransform (int blockSize);

    /** Where the window to transform is written: pairs of left and right. */
    using Frame = FourierTransform::Complex;
    Frame* getWindow() { return window.data(); }
    int getWindowSize() const { return (int) window.size(); }

    void forward (StereoSpectrum& spectrum);
    /** The window again; valid until the next transform. */
    const Frame* inverse (const StereoSpectrum& spectrum);

private:
    FourierTransform fft;
    std::vector<Frame> window, result;
};

}
