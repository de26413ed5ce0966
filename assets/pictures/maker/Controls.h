#pragma once

#include "Picture.h"

// turned through 31 positions
juce::Image drawKnob (const Row&);             // of the instrument's own pages
juce::Image drawAmpKnob (const Row&);          // of amplifiers, mixer and guitar
juce::Image drawFader (const Row&);
juce::Image drawWheel (const Row&);

// switches and lamps of amplifiers
juce::Image drawLever (const Row&);
juce::Image drawRocker (const Row&);
juce::Image drawSlideSwitch (const Row&);
juce::Image drawJewel (const Row&);
juce::Image drawLed (const Row&);

// small parts of dark windows
juce::Image drawThumb (const Row&);
juce::Image drawMeter (const Row&);
juce::Image drawPoint (const Row&);
juce::Image drawPedal (const Row&);
juce::Image drawStringMarker (const Row&);
juce::Image drawArrow (const Row&);
juce::Image drawBigArrow (const Row&);
juce::Image drawResizer (const Row&);
juce::Image drawEye (const Row&);
juce::Image drawPadlock (const Row&);
juce::Image drawDetector (const Row&);
juce::Image drawKeyboardKey (const Row&);
juce::Image drawDice (const Row&);
juce::Image drawStepCircle (const Row&);
juce::Image drawStepSegments (const Row&);

// and of light ones
juce::Image drawStars (const Row&);
juce::Image drawHandle (const Row&);
juce::Image drawTextButton (const Row&);
juce::Image drawCheckBox (const Row&);
juce::Image drawRadioButton (const Row&);
juce::Image drawMakerLogo (const Row&);
