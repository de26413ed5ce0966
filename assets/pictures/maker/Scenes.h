/*
 * Declares the routines that draw backgrounds, the guitar and the amplifiers' surroundings, each
 * taking a row and returning its whole picture; they share one signature because the table in
 * Recipes.cpp stores them as plain function pointers, so a routine with other parameters or
 * another result would no longer fit in there.
 */
#pragma once

#include "Picture.h"

// backgrounds and what is printed on them
juce::Image drawWindow (const Row&);
juce::Image drawStage (const Row&);
juce::Image drawPage (const Row&);
juce::Image drawEffectPage (const Row&);
juce::Image drawCaptions (const Row&);
juce::Image drawDetectPanel (const Row&);
juce::Image drawChordBoard (const Row&);
juce::Image drawStepGrid (const Row&);
juce::Image drawLogo (const Row&);
juce::Image drawMixer (const Row&);
juce::Image drawAmpBar (const Row&);
juce::Image drawChannel (const Row&);

// the guitar and its parts
juce::Image drawGuitar (const Row&);
juce::Image drawHeadstock (const Row&);
juce::Image drawTuner (const Row&);
juce::Image drawString (const Row&);
juce::Image drawHarmonicInlays (const Row&);
juce::Image drawSelector (const Row&);
juce::Image drawCapo (const Row&);
juce::Image drawPlectrum (const Row&);

// the amplifiers' world
juce::Image drawFaceplate (const Row&);
juce::Image drawCabinet (const Row&);
juce::Image drawCabinetItem (const Row&);
juce::Image drawMicrophone (const Row&);
juce::Image drawMicrophoneItem (const Row&);
