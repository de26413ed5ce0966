#include "Installer.h"

#include "base/files/QvAppInfo.h"

#include <iostream>

/** Prepares the data folder of the user who runs it. */
int main()
{
    norx::Installer installer;
    const auto result = installer.run();

    std::cout << norx::getAppInfo().getMakerFolder().getFullPathName() << ": " << installer.getNumInstalled()
              << " files installed, " << installer.getNumKept() << " kept as you changed them" << std::endl;

    if (result.failed())
        std::cerr << result.getErrorMessage() << std::endl;

    return result.wasOk() ? 0 : 1;
}
