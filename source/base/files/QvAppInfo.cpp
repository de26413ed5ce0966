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
