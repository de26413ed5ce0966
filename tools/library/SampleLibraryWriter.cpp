/*
 * Builds a sample library's description as XML in memory and writes two files: the library file,
 * which is the XML in JUCE's own base64 form, and a text table of attack lengths. addGroup() comes
 * before addSample(), which looks up the group's name and numbers the containers and the sets of
 * takes that belong together. Nothing reaches the disk until finish() joins the sections.
 * getEdition() goes the way back, from the file to a single attribute.
 */
#include "SampleLibraryWriter.h"

#include "base/files/ReplaceFile.h"

namespace norx
{

namespace
{
constexpr int loopFade = 441;   // the reader fades this many frames before the loop start into the loop's end

// The reader exchanges the two entry points of the legato slides.
bool isLegatoSlide (const juce::String& group)
{
    // "SU3" is a legato slide, "SU7" and "SU12" are not.
    return group.length() == 3 && (group.startsWith ("SU") || group.startsWith ("SD"))
        && juce::String ("123456").containsChar (group[2]);
}

juce::Result writeFile (const juce::File& file, const juce::String& text)
{
    if (replaceFile (file, text.toRawUTF8(), text.getNumBytesAsUTF8()))
        return juce::Result::ok();
    return juce::Result::fail ("Can't write " + file.getFullPathName() + ". Is the disk full?");
}
}

SampleLibraryWriter::SampleLibraryWriter (const juce::File& libraryFolder, const juce::String& libraryName,
                                          const juce::String& edition)
    : folder (libraryFolder), name (libraryName)
{
    remarks.setAttribute ("Edition", edition);
}

juce::String SampleLibraryWriter::getEdition (const juce::File& folder, const juce::String& libraryName)
{
    // A missing file leaves the block empty; that parses to no document, and the edition comes
    // back empty.
    juce::MemoryBlock block;
    if (const auto file = getLibraryFile (folder, libraryName); file.existsAsFile())
        block.fromBase64Encoding (file.loadFileAsString());
    if (const auto document = juce::parseXML (block.toString()))
        if (const auto* remarks = document->getChildByName ("AdditionalConfigs"))
            return remarks->getStringAttribute ("Edition");
    return {};
}

juce::File SampleLibraryWriter::getLibraryFile (const juce::File& folder, const juce::String& libraryName)
{
    return folder.getChildFile (libraryName + "_DBConfig.cf");
}

juce::File SampleLibraryWriter::getAttackTable (const juce::File& folder, const juce::String& libraryName)
{
    return folder.getChildFile ("attack-" + libraryName + ".dat");
}

void SampleLibraryWriter::addGroup (int groupId, const juce::String& groupName)
{
    // Both characters separate fields in the attack table. The check works in debug builds only.
    jassert (! groupName.containsAnyOf ("-|"));
    groupNames[groupId] = groupName;
    auto* group = groups.createNewChildElement ("Group");
    group->setAttribute ("GroupID", groupId);
    group->setAttribute ("Name", groupName);
}

void SampleLibraryWriter::addSample (const LibrarySample& s)
{
    const auto& groupName = groupNames.at (s.groupId);
    // Takes of one group, note and layer share a number. The size is read before the insertion, so
    // numbers start at 1; a known key keeps the one it has.
    const auto [cycleGroup, isNew] =
        cycleGroups.try_emplace ({ s.groupId, s.rootNote, s.velocityLayer }, (int) cycleGroups.size() + 1);
    if (isNew)
    {
        auto* cycle = cycles.createNewChildElement ("Cycle");
        cycle->setAttribute ("CycleGroupID", cycleGroup->second);
        cycle->setAttribute ("OwnerGroupID", s.groupId);
        cycle->setAttribute ("RootNote", s.rootNote);
        cycle->setAttribute ("VelLayer", s.velocityLayer);
    }
    containers.try_emplace (s.container, (int) containers.size() + 1);

    const auto swapped = isLegatoSlide (groupName);
    auto* sample = samples.createNewChildElement ("Sample");
    // The new element is already counted, so the first ID is 1.
    sample->setAttribute ("SampleID", samples.getNumChildElements());
    sample->setAttribute ("GroupName", groupName);
    sample->setAttribute ("RootNote", s.rootNote);
    sample->setAttribute ("VelLayer", s.velocityLayer);
    sample->setAttribute ("Cycle", s.take + 1);
    sample->setAttribute ("UseLoop", s.loops ? 1 : 0);
    // A loop start of 1000 is written as 559; one below 441 would turn negative. Positions go out
    // as text because they have 64 bits.
    sample->setAttribute ("LoopStartPos", juce::String (s.loops ? s.loopStart - loopFade : 0));
    sample->setAttribute ("LoopEndPos", juce::String (s.loops ? s.loopEnd : 0));
    // In a group named "SU2", cueStart 300 and relPos 900 are written as CueStartPos 900 and
    // relPos 300. UseCue looks at the caller's cueStart either way.
    sample->setAttribute ("CueStartPos", juce::String (swapped ? s.relPos : s.cueStart));
    sample->setAttribute ("relPos", juce::String (swapped ? s.cueStart : s.relPos));
    sample->setAttribute ("UseCue", s.cueStart > 0 ? 1 : 0);
    sample->setAttribute ("CycleGroupID", cycleGroup->second);
    sample->setAttribute ("CompactFileName", s.container);
    sample->setAttribute ("Offset", juce::String (s.offset));

    // Layer and take both count from 1 here, while VelLayer above counts from 0: note 52, loudest
    // layer, first take and 480 frames give a line ending in "-52-1-1|480".
    if (s.attackFrames > 0)
        attackLines.add (groupName + "-" + juce::String (s.rootNote) + "-" + juce::String (s.velocityLayer + 1) + "-"
                         + juce::String (s.take + 1) + "|" + juce::String (s.attackFrames));
}

juce::Result SampleLibraryWriter::finish()
{
    juce::XmlElement document ("DBConfigs");
    document.setAttribute ("DBName", name);
    auto* files = document.createNewChildElement ("CompactConfigs");
    for (const auto& [container, number] : containers)
        files->setAttribute ("CompactFileName" + juce::String (number), container);
    // The document deletes its children, so it gets copies and the members stay whole.
    for (const auto* section : { &groups, &cycles, &samples, &remarks })
        document.addChildElement (new juce::XmlElement (*section));

    const auto text = document.toString (juce::XmlElement::TextFormat().singleLine());
    const juce::MemoryBlock block (text.toRawUTF8(), text.getNumBytesAsUTF8());

    const auto attackTable = getAttackTable (folder, name);
    // A table left by an earlier library of this name would otherwise stay beside the new one.
    if (attackLines.isEmpty())
        attackTable.deleteFile();
    else if (const auto result = writeFile (attackTable, attackLines.joinIntoString ("\n")); result.failed())
        return result;

    // Last: from here on the library exists.
    return writeFile (getLibraryFile (folder, name), block.toBase64Encoding());
}

}
