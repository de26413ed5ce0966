#include "base/files/MakerRegistry.h"

#include "base/files/QvAppInfo.h"
#include "base/files/UntrustedXml.h"

#include <juce_data_structures/juce_data_structures.h>

namespace norx::MakerRegistry
{

#if JUCE_WINDOWS

void replaceValue (const juce::String& name, const juce::String& text)
{
    const auto path = "HKEY_CURRENT_USER\\Software\\" + getAppInfo().getMakerName() + "\\"
                    + getAppInfo().getProductName() + "\\" + name;

    if (juce::WindowsRegistry::getValue (path, "UnFound") != "UnFound")
        juce::WindowsRegistry::setValue (path, text);
}

#else

juce::File getFile()
{
    return juce::File::getSpecialLocation (juce::File::userApplicationDataDirectory)
        .getChildFile (getAppInfo().getMakerName())
        .getChildFile (getAppInfo().getProductName() + ".settings");
}

void replaceValue (const juce::String& name, const juce::String& text)
{
    if (readUntrustedXml (getFile()) == nullptr)        // or it would overflow the framework's reader
        return;

    juce::PropertiesFile::Options options;
    options.millisecondsBeforeSaving = 0;

    if (juce::PropertiesFile values (getFile(), options); values.containsKey (name))
        values.setValue (name, text);
}

#endif

}
