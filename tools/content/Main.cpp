#include "Recipe.h"
#include "base/Program.h"

#include <iostream>

/** Run it after a change to a recipe or to Default.norxstate. That one is kept by hand, but for its riff, and every
    preset starts from it. */
int main (int argc, char** argv)
{
    using namespace norx::content;
    const auto arguments = norx::program::getArguments (argc, argv);
    if (arguments.size() != 1)
    {
        std::cerr << "usage: norx_content_maker CONTENT-FOLDER\n";
        return 2;
    }

    try
    {
        const auto folder = juce::File::getCurrentWorkingDirectory().getChildFile (arguments[0]);
        const auto startFile = folder.getChildFile ("NORX/Presets4/Default.norxstate");
        const auto start = juce::parseXML (startFile);
        require (start != nullptr, "no " + startFile.getFullPathName());
        setRiff (*start, "Kitchen Table");
        write (*start, startFile);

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
