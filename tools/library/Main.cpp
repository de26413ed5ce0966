#include "LibraryMaker.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"

#include <iostream>

/** Records the sample libraries: norx_library [target folder]. Those of this edition are kept, older ones replaced. */
int main (int argc, char** argv)
{
    using namespace norx;
    const auto target = argc > 1
                          ? juce::File::getCurrentWorkingDirectory().getChildFile (juce::CharPointer_UTF8 (argv[1]))
                          : getAppInfo().getProductFolder().getChildFile ("Library");
    const LibraryMaker maker (target);

    for (const auto& name : LibraryMaker::getLibraryNames())
    {
        if (! maker.isComplete (name))
        {
            std::cout << "Recording " << name << ' ' << std::flush;
            int dots = 0;
            const auto result = maker.make (name, [&dots] (double done)
            {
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
    setConfigValue ("info", getAppInfo().getProductCode(), "HasCmInst", "1");
    return 0;
}
