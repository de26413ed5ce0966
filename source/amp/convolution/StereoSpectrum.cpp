#include "amp/convolution/StereoSpectrum.h"

#include <algorithm>
#include <utility>

namespace norx
{

StereoSpectrum::StereoSpectrum (int blockSize)
    : partSize (blockSize / static_cast<int> (Register::size()) + 1), data (static_cast<std::size_t> (partSize) * 4)
{
    clear();
}

void StereoSpectrum::clear()
{
    if (std::exchange (silent, true))
        return;

    std::fill (data.begin(), data.end(), Register::expand (0.0f));
}

void StereoSpectrum::addProduct (const StereoSpectrum& a, const StereoSpectrum& b)
{
    if (a.silent || b.silent)
        return;

    silent = false;
    for (const auto part : { leftRe, rightRe })
    {
        const auto* aRe = a.data.data() + part * partSize;
        const auto* bRe = b.data.data() + part * partSize;
        auto* re = data.data() + part * partSize;
        const auto *aIm = aRe + partSize, *bIm = bRe + partSize;
        auto* im = re + partSize;
        for (int i = 0, end = partSize; i < end; ++i)
        {
            const auto p = aRe[i], q = aIm[i], r = bRe[i], s = bIm[i];
            re[i] = re[i] + p * r - q * s;
            im[i] = im[i] + p * s + q * r;
        }
    }
}

//==============================================================================
StereoTransform::StereoTransform (int blockSize)
    : fft (2 * blockSize), window (static_cast<std::size_t> (blockSize) * 2), result (window.size())
{
}

void StereoTransform::forward (StereoSpectrum& spectrum)
{
    if (std::all_of (window.begin(), window.end(), [] (auto& frame) { return frame == Frame(); }))
        return spectrum.clear();

    fft.forward (window.data(), result.data());

    // The even part of the result belongs to the left channel, the odd part to the right one.
    auto* leftRe = spectrum.get (StereoSpectrum::leftRe);
    auto* leftIm = spectrum.get (StereoSpectrum::leftIm);
    auto* rightRe = spectrum.get (StereoSpectrum::rightRe);
    auto* rightIm = spectrum.get (StereoSpectrum::rightIm);
    const auto size = result.size();
    for (std::size_t i = 0; i <= size / 2; ++i)
    {
        const auto a = result[i], b = result[i > 0 ? size - i : 0];
        leftRe[i] = 0.5f * (a.real() + b.real());
        leftIm[i] = 0.5f * (a.imag() - b.imag());
        rightRe[i] = 0.5f * (a.imag() + b.imag());
        rightIm[i] = 0.5f * (b.real() - a.real());
    }

    // Equal sides stay equal to the last bit, here and on the way back, although the transform rounds them apart.
    if (std::all_of (window.begin(), window.end(), [] (auto& frame) { return frame.real() == frame.imag(); }))
        std::copy (leftRe, rightRe, rightRe);
}

const StereoTransform::Frame* StereoTransform::inverse (const StereoSpectrum& spectrum)
{
    if (spectrum.isSilent())
    {
        std::fill (window.begin(), window.end(), Frame());
        return window.data();
    }

    const auto* leftRe = spectrum.get (StereoSpectrum::leftRe);
    const auto* leftIm = spectrum.get (StereoSpectrum::leftIm);
    const auto* rightRe = spectrum.get (StereoSpectrum::rightRe);
    const auto* rightIm = spectrum.get (StereoSpectrum::rightIm);
    const auto size = result.size();
    const auto scale = 1.0f / static_cast<float> (size);
    for (std::size_t i = 0; i <= size / 2; ++i)
    {
        const auto a = scale * leftRe[i], b = scale * leftIm[i], c = scale * rightRe[i], d = scale * rightIm[i];
        result[i] = { a - d, b + c };
        if (i > 0)
            result[size - i] = { a + d, c - b };
    }

    fft.inverse (result.data(), window.data());
    if (std::equal (leftRe, rightRe, rightRe))
        for (auto& frame : window)
            frame.imag (frame.real());
    return window.data();
}

} // namespace norx
