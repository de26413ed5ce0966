#include "LibraryMaker.h"
#include "base/Program.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"

#include <iostream>

namespace norx
{

/** Where the settings say; without settings, where they will. */
static juce::File getTarget (const juce::StringArray& arguments)
{
    if (! arguments.isEmpty())
        return juce::File::getCurrentWorkingDirectory().getChildFile (arguments[0]);

    const auto stored = getLibraryFolder();
    return stored != juce::File() ? stored : getAppInfo().getOwnInstrumentFolder();
}

static int record (const juce::File& target)
{
    const LibraryMaker maker (target);
    const auto names = LibraryMaker::getLibraryNames();

    for (const auto& name : names)
    {
        if (! maker.isComplete (name))
        {
            std::cout << "Recording the guitar, " << names.indexOf (name) + 1 << " of " << names.size() << ' '
                      << std::flush;
            int dots = 0;
            const auto result = maker.make (name, [&dots] (double done) {
                for (; dots < (int) (done * 40.0); ++dots)
                    std::cout << '.' << std::flush;
            });
            if (result.failed())
            {
                std::cout << std::endl;
                std::cerr << result.getErrorMessage() << std::endl;
                return 1;
            }
            std::cout << " done" << std::endl;
        }
        maker.removeEarlierEditions (name);
    }
    setPreference ("HasCmInst", "1");
    return 0;
}

}

/** Records the sample libraries: norx_library [target folder]. Those of this edition are kept, older ones replaced. */
int main (int argc, char** argv)
{
    const auto target = norx::getTarget (norx::program::getArguments (argc, argv));

    // On a disk that is away: recording the guitar again beside the mount point would help nobody.
    if (! target.getParentDirectory().isDirectory())
    {
        std::cerr << "The settings say that the recorded guitar is in " << target.getFullPathName()
                  << ", but there is no such place. Connect its disk, or choose another folder in the settings."
                  << std::endl;
        return 1;
    }
    return norx::record (target);
}
