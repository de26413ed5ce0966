/*
 * Turns a text table into PNG files, one for each chosen row. main reads the table into rows, then
 * either passes them all to writeSheet or picks some by number or name and gives each to drawRow,
 * which finds the recipe, checks the size of its picture and writes it. The exit code is 0 for
 * success, 1 when something could not be made and 2 for too few arguments.
 */
#include "Picture.h"
#include "Sheet.h"

#include "base/Program.h"

#include <iostream>

namespace
{

std::vector<Row> readTable (const juce::File& table)
{
    std::vector<Row> rows;
    for (const auto& line : juce::StringArray::fromLines (table.loadFileAsString()))
    {
        auto cells = juce::StringArray::fromTokens (line, " ", "");
        cells.removeEmptyStrings();
        if (cells.isEmpty() || cells[0].startsWithChar ('#'))
            continue;

        // The third cell holds both sizes: from 300x62, getIntValue stops at the x and gives 300,
        // and the text after the x gives 62.
        Row row { cells[0],
                  cells[1],
                  cells[2].getIntValue(),
                  cells[2].fromFirstOccurrenceOf ("x", false, false).getIntValue(),
                  cells[3].getIntValue(),
                  {} };
        for (int i = 4; i < cells.size(); ++i)
            row.recipe.add (cells[i]);
        rows.push_back (row);
    }
    return rows;
}

bool drawRow (const Row& row, const juce::File& folder)
{
    const auto recipe = findRecipe (row.recipe[0]);
    // The height has to divide evenly among the frames: 93 in 3 frames passes, 94 does not. A
    // refused row gets an empty image, which then fails the size check below.
    const auto image = recipe != nullptr && row.height % row.frames == 0 ? recipe (row) : juce::Image();
    if (image.getWidth() != row.width || image.getHeight() != row.height)
    {
        std::cerr << row.name << ": no recipe gives " << row.width << " x " << row.height << " in " << row.frames
                  << " frames" << std::endl;
        return false;
    }

    juce::MemoryOutputStream png;
    juce::PNGImageFormat().writeImageToStream (image, png);
    return folder.getChildFile (row.name + ".png").replaceWithData (png.getData(), png.getDataSize());
}

}

/** picture_maker draw TABLE FOLDER SLICE SLICES       every SLICES-th picture, from number SLICE on
    picture_maker only TABLE FOLDER NAME...            these pictures; * and ? stand for letters
    picture_maker sheet TABLE FOLDER TO                TO/sheet.png, all pictures of FOLDER side by side */
int main (int count, char** values)
{
    const auto arguments = norx::program::getArguments (count, values);
    if (arguments.size() < 4)
        return 2;

    norx::program::stayOffOthersScreens();
    const juce::ScopedJuceInitialiser_GUI framework;
    const auto here = juce::File::getCurrentWorkingDirectory();
    const auto rows = readTable (here.getChildFile (arguments[1]));
    const auto folder = here.getChildFile (arguments[2]);
    folder.createDirectory();

    if (arguments[0] == "sheet")
        return writeSheet (rows, folder, here.getChildFile (arguments[3])) ? 0 : 1;

    bool done = true;
    for (size_t i = 0; i < rows.size(); ++i)
    {
        // With 4 slices, slice 1 draws rows 1, 5, 9 and so on; slices 0 to 3 together draw each
        // row once.
        bool wanted = arguments[0] == "draw" && (int) i % arguments[4].getIntValue() == arguments[3].getIntValue();
        for (int name = 3; arguments[0] == "only" && name < arguments.size(); ++name)
            wanted = wanted || rows[i].name.matchesWildcard (arguments[name], false);
        // drawRow stands before done, so that one failure does not keep the later pictures from
        // being drawn.
        if (wanted)
            done = drawRow (rows[i], folder) && done;
    }
    return done ? 0 : 1;
}
