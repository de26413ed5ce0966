/*
 * Turns windows of stereo frames into spectra, sums products of spectra, and turns the sum back
 * into frames. Left and right travel as the real and imaginary part of one complex signal, so one
 * transform serves both; forward() separates them and inverse() joins them again. Two flags save
 * work all along the way: silent skips products and transforms, and sidesAreEqual leaves the right
 * side unwritten, with its reads going to the left one. Spectra that are multiplied must have the
 * same block size.
 */
#include "amp/convolution/StereoSpectrum.h"

#include "base/Platform.h"

#include <algorithm>
#include <utility>

namespace norx
{

StereoSpectrum::StereoSpectrum (int blockSize) : partSize (blockSize / (int) Register::size() + 1)
{
    // A reverb is some 20 MB of long blocks, which would stay in the heap of the thread that built them.
    constexpr int longBlockSize = 4096;
    // Four parts: real and imaginary for each side. A part holds the blockSize + 1 bins from zero
    // up to half the window, rounded up to whole registers: with 4 lanes, a block of 256 takes 65
    // registers, which is room for 260 floats and 257 bins.
    const auto size = (std::size_t) partSize * 4;
    if (blockSize >= longBlockSize)
        data = platform::allocatePagesOf<Register> (size);
    else
        data.reset (new Register[size]);

    // New pages too, so that the audio thread doesn't wait for the system to find them.
    std::uninitialized_fill_n (data.get(), size, Register::expand (0.0f));
}

std::vector<StereoSpectrum> StereoSpectrum::makeMany (std::size_t count, int blockSize)
{
    // Spectra can be moved but not copied, so empty ones are made first and each then takes over
    // its own memory.
    std::vector<StereoSpectrum> spectra (count);
    for (auto& spectrum : spectra)
        spectrum = StereoSpectrum (blockSize);
    return spectra;
}

void StereoSpectrum::clear()
{
    // A silent spectrum already holds zeros on the left, so there is nothing to wipe. This also
    // covers an empty one, which has no memory to write to.
    if (std::exchange (silent, true))
        return;

    sidesAreEqual = true;
    // Only the left side is wiped. What is left on the right isn't read while the sides are equal,
    // and addProduct() overwrites it before they part.
    std::fill (write (left), write (right), Register::expand (0.0f));
}

void StereoSpectrum::addProduct (const StereoSpectrum& a, const StereoSpectrum& b)
{
    if (a.silent || b.silent)
        return;

    silent = false;
    if (sidesAreEqual && ! (a.sidesAreEqual && b.sidesAreEqual))
    {
        // The sum so far was kept on the left only, but it belongs to both sides. Without this
        // copy of both its parts, the right side would add to stale numbers.
        sidesAreEqual = false;
        std::copy (write (left), write (right), write (right));
    }

    addProduct (left, a, b);
    if (! sidesAreEqual)
        addProduct (right, a, b);
}

void StereoSpectrum::addProduct (Side side, const StereoSpectrum& a, const StereoSpectrum& b)
{
    // If only one factor has equal sides, read() gives its left side for the right one too, so a
    // mono input can meet a stereo response.
    const auto *aRe = a.read (side), *aIm = aRe + partSize;
    const auto *bRe = b.read (side), *bIm = bRe + partSize;
    auto *re = write (side), *im = re + partSize;
    for (int i = 0, end = partSize; i < end; ++i)
    {
        const auto p = aRe[i], q = aIm[i], r = bRe[i], s = bIm[i];
        re[i] = re[i] + p * r - q * s;
        im[i] = im[i] + p * s + q * r;
    }
}

//==============================================================================
StereoTransform::StereoTransform (int blockSize)
    : fft (2 * blockSize), window ((std::size_t) blockSize * 2), result (window.size())
{
}

void StereoTransform::forward (StereoSpectrum& spectrum)
{
    if (std::all_of (window.begin(), window.end(), [] (auto& frame) { return frame == Frame(); }))
        return spectrum.clear();

    fft.forward (window.data(), result.data());

    // Equal sides stay equal to the last bit, here and on the way back, although the transform rounds them apart.
    spectrum.silent = false;
    spectrum.sidesAreEqual =
        std::all_of (window.begin(), window.end(), [] (auto& frame) { return frame.real() == frame.imag(); });

    // The even part of the result belongs to the left channel, the odd part to the right one.
    const auto partLength = spectrum.partSize * StereoSpectrum::Register::size();
    auto *leftRe = reinterpret_cast<float*> (spectrum.write (StereoSpectrum::left)), *leftIm = leftRe + partLength;
    auto *rightRe = reinterpret_cast<float*> (spectrum.write (StereoSpectrum::right)), *rightIm = rightRe + partLength;
    const auto size = result.size();
    for (std::size_t i = 0; i <= size / 2; ++i)
    {
        // Bin i is paired with its mirror image; bin 0 is its own, as size - 0 would lie past the
        // end. With a = 3 + 1i and b = 1 + 5i, the left bin is 2 - 2i and the right one 3 - 1i,
        // and left + i * right gives a again.
        const auto a = result[i], b = result[i > 0 ? size - i : 0];
        leftRe[i] = 0.5f * (a.real() + b.real());
        leftIm[i] = 0.5f * (a.imag() - b.imag());
        if (! spectrum.sidesAreEqual)
        {
            rightRe[i] = 0.5f * (a.imag() + b.imag());
            rightIm[i] = 0.5f * (b.real() - a.real());
        }
    }
}

const StereoTransform::Frame* StereoTransform::inverse (const StereoSpectrum& spectrum)
{
    if (spectrum.silent)
    {
        std::fill (window.begin(), window.end(), Frame());
        return window.data();
    }

    const auto partLength = spectrum.partSize * StereoSpectrum::Register::size();
    const auto* leftRe = reinterpret_cast<const float*> (spectrum.read (StereoSpectrum::left));
    const auto* rightRe = reinterpret_cast<const float*> (spectrum.read (StereoSpectrum::right));
    const auto *leftIm = leftRe + partLength, *rightIm = rightRe + partLength;
    const auto size = result.size();
    // Forward and inverse together multiply by the size, which is taken out here.
    const auto scale = 1.0f / (float) size;
    for (std::size_t i = 0; i <= size / 2; ++i)
    {
        const auto a = scale * leftRe[i], b = scale * leftIm[i], c = scale * rightRe[i], d = scale * rightIm[i];
        // Left plus i times right; the mirrored bin gets the same from their conjugates, since
        // both channels are real signals.
        result[i] = { a - d, b + c };
        if (i > 0)
            result[size - i] = { a + d, c - b };
    }

    // This overwrites the window, so the input for the next forward() has to be written in full
    // again.
    fft.inverse (result.data(), window.data());
    if (spectrum.sidesAreEqual)
        for (auto& frame : window)
            frame.imag (frame.real());
    return window.data();
}

}
