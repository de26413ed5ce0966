#include "Installer.h"

#include <iostream>

/** Prepares the data folder of the user who runs it. */
int main()
{
    norx::Installer installer;
    const auto result = installer.run();

    if (result.failed())
    {
        std::cerr << result.getErrorMessage() << std::endl;
        return 1;
    }

    std::cout << "Presets and settings: " << installer.getNumInstalled() << " files installed, "
              << installer.getNumKept() << " kept as you changed them" << std::endl;
    return 0;
}
