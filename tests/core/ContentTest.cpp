/*
 * Loads the installed files of nine kinds through their libraries into a working instrument, then
 * compares the instrument with the XML on disk. Positive parameter values must arrive as the file
 * gives them, with a few names left out, and a riff must be written out again as the same
 * document.
 */
#include "presets/ParameterTexts.h"
#include "riff/files/RiffXmlWriter.h"
#include "support/InstalledInstrument.h"

#include <set>

namespace norx
{

TEST (Content, EveryInstalledFileLoadsThroughItsLibrary)
{
    using enum PresetKind;
    const auto installed = getAppInfo().getMakerFolder();
    installed.deleteRecursively();
    {
        // The inner scope destroys the instrument before the folder is deleted again below.
        InstalledInstrument guitar;
        auto& instrument = guitar.processor->getInstrument();
        EXPECT_TRUE (instrument.tabPlayer.hasSong());

        std::set<int> amplifiers;
        for (auto kind : { Global, AmpPreset, FxCompressor, FxEq, FxEcho, FxReverb, ChordBank, StrumPattern, Riff })
        {
            auto& library = guitar.processor->getPresetLibraries().get (kind);
            const auto records = library.getRecords();
            EXPECT_GE (records.size(), 5u) << library.getTitle();

            for (const auto& record : records)
            {
                SCOPED_TRACE (record.file.getFileName());
                EXPECT_TRUE (library.loadPresetFile (record.file));
                EXPECT_TRUE (record.author.isNotEmpty() && record.category.isNotEmpty());
                amplifiers.insert (guitar.parameters().parameterInt ("AMP-Type-Index"_param));

                // No value lies outside its range, and no riff has a note that the reader drops.
                const auto document = juce::parseXML (record.file);
                for (const auto* element : document->getChildWithTagNameIterator ("Parameter"))
                {
                    const auto name = element->getStringAttribute ("Name");
                    const int index = guitar.parameters().findParameter (name);
                    ASSERT_GE (index, 0) << name;
                    // Zero and negative values are left out, since the tolerance is a share of the
                    // value: 200 may be off by 0.2. A value that loading limits by more than that
                    // fails here.
                    if (const auto value = parseParameterValue (*element, index);
                        value > 0.0f && ! name.startsWith ("Pedal-") && ! name.contains ("PreODType"))
                    {
                        EXPECT_NEAR (guitar.parameters().getValue (index), value, value * 0.001f) << name;
                    }
                }

                if (kind == Riff)
                {
                    // Passing false makes the order of attributes part of the comparison.
                    EXPECT_TRUE (writeRiffXml (instrument.riffer.getRiff())->isEquivalentTo (document.get(), false));
                }
            }
        }
        // Counts distinct types over the files of all kinds together.
        EXPECT_EQ (amplifiers.size(), 7u);
    }
    installed.deleteRecursively();
}

}
