/*
 * Does the groundwork for the recipes: it sets parameters of a sound by name, turns chord text
 * into shapes and writes documents to disk. Faults go through require(), whose exception leaves
 * the caller no result to go on with.
 */
#include "Recipe.h"

#include "base/SharedTables.h"
#include "base/files/ReplaceFile.h"
#include "performance/chords/ChordTables.h"

#include <stdexcept>

namespace norx::content
{

void require (bool holds, const juce::String& fault)
{
    if (! holds)
        throw std::runtime_error (fault.toStdString());
}

void write (const Xml& document, const juce::File& file)
{
    // The folder has to exist before the file is replaced, and a failure of either step gives the
    // same message.
    require (file.getParentDirectory().createDirectory().wasOk() && replaceFile (file, document),
             "cannot write " + file.getFullPathName());
}

void setParameter (Xml& sound, const juce::String& name, const juce::var& value)
{
    // Doubles are cut to float precision before they become text; other values keep their own
    // text.
    const auto text = value.isDouble() ? juce::String ((float) value) : value.toString();
    for (auto* parameter : sound.getChildWithTagNameIterator ("Parameter"))
        if (parameter->getStringAttribute ("Name").removeCharacters ("-_") == name.removeCharacters ("-_"))
            return parameter->setAttribute ("Value", text);

    // A match has returned by now, so this is reached only when no parameter has the name.
    require (false, "unknown: " + name);
}

void setParameters (Xml& sound, const juce::String& prefix, const juce::String& settings)
{
    // Names are trimmed, so a space may follow the comma.
    for (const auto& setting : juce::StringArray::fromTokens (settings, ",", {}))
        setParameter (sound, prefix + setting.upToFirstOccurrenceOf ("=", false, false).trim(),
                      setting.fromFirstOccurrenceOf ("=", false, false));
}

ChordShape parseChord (const juce::String& text)
{
    const auto parts = juce::StringArray::fromTokens (text, ":", {});
    const int root = findRow (noteNameTable, parts[0]), type = findRow (chordTypes, parts[1], &ChordType::name);
    ChordShape chord;
    // A missing third part reads as 0, and the maximum lifts the resulting -1 to 0, the same as
    // for a written 1; "A:m7:2" gives 1.
    chord.setAll (root, type, std::max (0, parts[2].getIntValue() - 1), root);
    return chord;
}

}
