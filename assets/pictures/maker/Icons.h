/*
 * Declares the painters of the dark windows' buttons, which each take a picture's row and return
 * the image with its frames.
 */
#pragma once

#include "Picture.h"

namespace Colours = juce::Colours;

// buttons of dark windows
juce::Image drawToggle (const Row&);           // off, on
juce::Image drawPush (const Row&);             // at rest, pressed
juce::Image drawIcon (const Row&);
juce::Image drawPower (const Row&);
juce::Image drawLetter (const Row&);
juce::Image drawTab (const Row&);
// Frame 2 is on here, and frame 1 is a lighter look.
juce::Image drawArticulation (const Row&);
juce::Image drawFilter (const Row&);
juce::Image drawEffect (const Row&);
juce::Image drawRoom (const Row&);
juce::Image drawLibrary (const Row&);
juce::Image drawModes (const Row&);
juce::Image drawChoice (const Row&);
juce::Image drawLane (const Row&);
juce::Image drawSlot (const Row&);
