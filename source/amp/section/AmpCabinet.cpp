/*
 * Turns cabinet and microphone into one response index: cabinet 2 with microphone 3 selects 2 * 8
 * + 3 = 19. A choice can be made before the responses are there; reset() loads them if they are
 * missing and otherwise only resets the convolution.
 */
#include "amp/section/AmpCabinet.h"

namespace norx
{

AmpCabinet::AmpCabinet (int cabinetIndex, int microphoneIndex) { setCabinetAndMic (cabinetIndex, microphoneIndex); }

void AmpCabinet::setCabinetAndMic (int cabinetIndex, int microphoneIndex)
{
    cabinet = std::clamp (cabinetIndex, 0, numCabinets - 1);
    microphone = std::clamp (microphoneIndex, 0, numMicrophones - 1);
    convolution.select (cabinet * numMicrophones + microphone);
}

void AmpCabinet::process (const Block& block) { convolution.process (block); }

void AmpCabinet::reset()
{
    if (convolution.hasResponses())
        convolution.reset();
    else
        convolution.setResponses (responses->getCabinets (sampleRate));
}

void AmpCabinet::rateChanged() { convolution.setResponses (responses->getCabinets (sampleRate)); }

}
