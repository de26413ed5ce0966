#pragma once

#include "Picture.h"

/** Lays all pictures out on one sheet, for reviews: small ones as they are shown, on the ground they are made for. */
bool writeSheet (const std::vector<Row>&, const juce::File& pictures, const juce::File& targetFolder);
