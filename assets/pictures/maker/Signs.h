#pragma once

#include "Picture.h"

// signs of light windows, cursors and notes
juce::Image drawWhite (const Row&);
juce::Image drawWhiteTab (const Row&);
juce::Image drawCursor (const Row&);
juce::Image drawMark (const Row&);
juce::Image drawMarker (const Row&);

juce::Image drawSpare (const Row&);
