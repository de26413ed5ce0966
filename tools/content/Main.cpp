#include "Recipe.h"

#include <iostream>

/** Run it after a change to a recipe or to Default.norxstate, which is kept by hand: every preset starts from that. */
int main (int argc, char** argv)
{
    using namespace norx::content;
    if (argc != 2)
    {
        std::cerr << "usage: norx_content_maker CONTENT-FOLDER\n";
        return 2;
    }

    try
    {
        const auto folder = juce::File::getCurrentWorkingDirectory().getChildFile (argv[1]);
        const auto start = juce::parseXML (folder.getChildFile ("NORX/Presets4/Default.norxstate"));
        require (start != nullptr, "no Default.norxstate in " + folder.getFullPathName());

        writeEffects (folder, *start);
        writeStrumming (folder);
        writeRiffs (folder);
        writeSounds (folder, *start);
        return 0;
    }
    catch (const std::exception& fault)
    {
        std::cerr << fault.what() << "\n";
        return 1;
    }
}
