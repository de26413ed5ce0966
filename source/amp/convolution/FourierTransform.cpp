#include "amp/convolution/FourierTransform.h"

#include <fftw3.h>

#include <map>
#include <mutex>
#include <vector>

namespace norx
{

namespace
{
fftwf_complex* toLibrary (const FourierTransform::Complex* numbers)
{
    return reinterpret_cast<fftwf_complex*> (const_cast<FourierTransform::Complex*> (numbers));     // inputs are kept
}

fftwf_plan makePlan (int size, int direction)
{
    // Estimated, because a measured plan differs from run to run; without buffers, which a transform would allocate.
    std::vector<FourierTransform::Complex> input ((std::size_t) size), output (input.size());
    return fftwf_plan_dft_1d (size, toLibrary (input.data()), toLibrary (output.data()), direction,
                              FFTW_ESTIMATE | FFTW_NO_BUFFERING);
}
}

struct FourierTransform::Plans
{
    fftwf_plan forward, inverse;
};

/** Any number of threads may use a plan at once, but only one may make plans. */
const FourierTransform::Plans& FourierTransform::getPlans (int size)
{
    struct Store
    {
        ~Store()
        {
            for (const auto& [planned, pair] : bySize)
            {
                fftwf_destroy_plan (pair.forward);
                fftwf_destroy_plan (pair.inverse);
            }
            fftwf_cleanup();
        }

        std::mutex lock;
        std::map<int, Plans> bySize;
    };
    static Store store;

    const std::scoped_lock guard (store.lock);
    if (! store.bySize.contains (size))
        store.bySize[size] = { makePlan (size, FFTW_FORWARD), makePlan (size, FFTW_BACKWARD) };
    return store.bySize[size];
}

FourierTransform::FourierTransform (int size) : plans (getPlans (size)) {}

void FourierTransform::forward (const Complex* input, Complex* output) const
{
    fftwf_execute_dft (plans.forward, toLibrary (input), toLibrary (output));
}

void FourierTransform::inverse (const Complex* input, Complex* output) const
{
    fftwf_execute_dft (plans.inverse, toLibrary (input), toLibrary (output));
}

}
