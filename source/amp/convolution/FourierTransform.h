#pragma once

#include <complex>

namespace norx
{

/** The discrete Fourier transform of one size, by FFTW. It gives the same bits in every run. Built on any thread but
    the audio thread; transforms neither allocate nor lock. */
class FourierTransform
{
public:
    using Complex = std::complex<float>;

    explicit FourierTransform (int size);

    /** From one array into another, both from the heap. There and back, a signal grows by the size. */
    void forward (const Complex* input, Complex* output) const;
    void inverse (const Complex* input, Complex* output) const;

private:
    struct Plans;
    const Plans& plans;

    static const Plans& getPlans (int size);
};

}
