/*
 * Writes the starting chord bank and strum patterns into a folder, taken relative to the working
 * directory.
 */
#include "DefaultContent.h"

#include <iostream>

int main (int argc, char** argv)
{
    if (argc == 2 && norx::content::write (juce::File::getCurrentWorkingDirectory().getChildFile (argv[1])))
        return 0;
    std::cerr << "usage: norx_strum_content CONTENT-FOLDER, which holds \"Chord Banks\" and \"Strum Patterns\"\n";
    return 1;
}
