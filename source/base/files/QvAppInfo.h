#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

enum class LibraryType { Neck, Both, Bridge, Finger };

/** What the product is called, which sample libraries it has and where the user's files lie. Nothing here creates a
    folder: the setup program does. Any thread. */
class QvAppInfo
{
public:
    QvAppInfo();

    juce::String getProductName() const { return "Norx Guitar"; }
    juce::String getProductCode() const { return "NORX"; }
    juce::String getMakerName() const { return "Vantrel"; }

    //==== sample libraries
    int getLibraryCount() const { return 4; }
    juce::String getLibraryName (int type) const;   // "Error" for a type that doesn't exist
    juce::String getDefaultLibraryName() const { return getLibraryName (0); }
    juce::String getCustomLibraryName() const { return getProductCode() + "Cm"; }   // noises and slide guitar
    juce::String getInstrumentFolderKey() const { return "InstDir"; }   // section "inst" names their folder
    juce::File getOwnInstrumentFolder() const; // where that is, until the user chooses another

    //==== the product's own folders
    juce::File getProductFolder() const { return productFolder; }
    juce::File getConfigFolder() const { return productFolder.getChildFile ("Configs"); }
    juce::File getPresetFolder() const { return productFolder.getChildFile ("Presets4"); }
    juce::File getTuneFolder() const { return productFolder.getChildFile ("Tune"); }
    juce::File getLocalisationFolder() const { return productFolder.getChildFile ("Localisation"); }

    //==== folders shared by all instruments of the maker
    juce::File getMakerFolder() const { return makerFolder; }
    juce::File getRiffFolder() const { return makerFolder.getChildFile ("Riff4/Guitar4"); }
    juce::File getStrumPatternFolder() const { return makerFolder.getChildFile ("Strum Patterns"); }
    juce::File getChordBankFolder() const { return makerFolder.getChildFile ("Chord Banks"); }
    juce::File getTabFolder() const { return makerFolder.getChildFile ("Tabs/Guitar"); }

    /** Where computed amplifier tables are kept between sessions. */
    juce::File getAmpTableCacheFolder() const;

private:
    juce::File makerFolder, productFolder;
};

const QvAppInfo& getAppInfo();

}
