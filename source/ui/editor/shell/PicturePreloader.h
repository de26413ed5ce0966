#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** Decodes the large pictures before their pages are asked for. All open windows share one, and the pictures go with
    it: an instrument without a window costs no memory for them. Message thread. */
class PicturePreloader : private juce::Thread
{
public:
    /** Returns when the pictures that every window begins with are there; the others follow in the background. */
    PicturePreloader();
    ~PicturePreloader() override;

private:
    void run() override;
};

}
