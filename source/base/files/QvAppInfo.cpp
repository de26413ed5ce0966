#include "base/files/QvAppInfo.h"

namespace norx
{

QvAppInfo::QvAppInfo()
    : makerFolder (juce::File::getSpecialLocation (juce::File::userDocumentsDirectory).getChildFile (getMakerName())),
      productFolder (makerFolder.getChildFile (getProductCode()))
{
}

juce::String QvAppInfo::getLibraryName (int type) const
{
    static constexpr const char* suffixes[] = { "Nk", "Bt", "Bg", "Fg" };   // as in LibraryType
    return juce::isPositiveAndBelow (type, 4) ? getProductCode() + suffixes[type] : juce::String ("Error");
}

juce::File QvAppInfo::getOwnInstrumentFolder() const
{
#if JUCE_WINDOWS        // which often copies the documents to a server, and three gigabytes are too much for that
    const auto parent = juce::File::getSpecialLocation (juce::File::windowsLocalAppData)
                            .getChildFile (getMakerName())
                            .getChildFile (getProductCode());
#else
    const auto parent = productFolder;
#endif
    return parent.getChildFile ("Library");
}

juce::File QvAppInfo::getAmpTableCacheFolder() const
{
    return juce::File::getSpecialLocation (juce::File::userApplicationDataDirectory)
        .getChildFile (getMakerName())
        .getChildFile ("Caches/Table");
}

const QvAppInfo& getAppInfo()
{
    static const QvAppInfo info;
    return info;
}

}
