/*
 * Points HOME at a fresh temporary path, installs there, runs the benchmark and hands back its
 * exit code, or 1 if the installation failed.
 */
#pragma once

#include "Installer.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "support/CodedLibrary.h"

#include <juce_events/juce_events.h>

#include <cstdio>
#include <cstdlib>

namespace norx
{

/** A benchmark's main(): runs it in a home folder that is gone afterwards, where the instrument is installed with
    coded libraries. */
inline int runInScratchInstallation (int (*benchmark)())
{
    const auto home = juce::File::createTempFile ("benchmark");
    /* putenv keeps the pointer instead of copying the text, so the string has to outlive this
       function. */
    static auto variable = ("HOME=" + home.getFullPathName()).toStdString();
    putenv (variable.data());
    const juce::ScopedJuceInitialiser_GUI framework;

    const auto folder = getAppInfo().getProductFolder().getChildFile ("Library");
    /* Each step runs only if the one before it succeeded; the folder is entered in the
       configuration last, once both libraries are written. */
    const auto installed = Installer().run().wasOk() && CodedLibrary::completeGuitar().write (folder).wasOk()
                        && CodedLibrary::completeCommonSet().write (folder).wasOk()
                        && setConfigValue ("inst", "NORX", "InstDir", folder.getFullPathName());
    if (! installed)
        std::puts ("Can't write the libraries");

    const auto result = installed ? benchmark() : 1;
    home.deleteRecursively();
    return result;
}

}
