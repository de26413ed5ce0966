/*
 * Resets a model's two gains along with it, as they aren't added as children.
 */
#include "amp/stages/QvAmpCompressorBasic.h"

namespace norx
{

void QvAmpCompressorBasic::reset()
{
    AmpProcessor::reset();
    inputGain.reset();
    outputGain.reset();
}

}
