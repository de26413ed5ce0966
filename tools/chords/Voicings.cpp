/*
 * Turns the generated fingerings into C++ source, one line for each chord. The table is flat, so
 * type, root and line breaks all follow from the index: 36 entries for each type, three for each
 * of its 12 roots.
 */
#include "VoicingGenerator.h"

#include <cstdio>
#include <fstream>
#include <iostream>

/** Writes source/performance/chords/ChordVoicingTable.cpp anew: run it after a change to the book of shapes. */
int main (int argc, char** argv)
{
    using namespace norx;
    if (argc != 2)
    {
        std::cerr << "usage: norx_chord_voicings ChordVoicingTable.cpp\n";
        return 2;
    }

    std::ofstream out (argv[1], std::ios::binary);
    out << "// Written by tools/chords, which holds the book of shapes: change that and run it again.\n"
           "#include \"performance/chords/ChordTables.h\"\n\nnamespace norx\n{\n\n"
           "const std::array<StoredFrets, 42 * 36> chordVoicingTable\n{{\n";

    const auto table = voicings::makeTable();
    for (size_t index = 0; index < table.size(); ++index)
    {
        if (index % 36 == 0)
            out << "    // " << chordTypes[index / 36].name << "\n";
        out << (index % 3 == 0 ? "    " : " ") << "{{";
        for (size_t string = 0; string < 6; ++string)
        {
            char number[8];
            std::snprintf (number, sizeof number, "%s%3d", string > 0 ? "," : "", table[index][string]);
            out << number;
        }
        out << " }},";
        // Entry 41 ends a line: 41 / 36 gives type 1, and 41 / 3 % 12 gives root 1.
        if (index % 3 == 2)
            out << "   // " << chordChooserNoteNames[index / 3 % 12] << "\n";
    }
    out << "}};\n\n}\n";
    // Closing flushes what is still buffered, so the check below also catches a write that fails
    // at the very end.
    out.close();

    if (! out)
    {
        std::cerr << "cannot write " << argv[1] << "\n";
        return 1;
    }
    return 0;
}
