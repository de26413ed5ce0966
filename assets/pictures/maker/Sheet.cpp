/*
 * Gathers pictures already saved as PNG files on one sheet and writes it as sheet.png. The rows
 * are sorted, then laid from left to right, each with its name below; a cell that no longer fits
 * starts a new line under the tallest picture of the last one. The canvas begins very tall and is
 * cropped at the end to the height that was used.
 */
#include "Sheet.h"

bool writeSheet (const std::vector<Row>& table, const juce::File& pictures, const juce::File& target)
{
    // by group and height, so that the sheet closes up; names without a place on a page come last
    auto rows = table;
    std::stable_sort (rows.begin(), rows.end(), [] (const Row& a, const Row& b) {
        const auto place = [] (const Row& r) {
            // Group A with a height of 400 gives 100000 - 400 = 99600 and comes before 99800 for a
            // height of 200, so taller pictures lead within their group. Equal places keep the
            // order of the table.
            const int group = r.recipe[0] == "spare" ? 4 : juce::String ("GAIM").indexOf (r.group);
            return group * 100000 - (r.frames > 6 ? r.frameHeight() : r.height);
        };
        return place (a) < place (b);
    });

    constexpr int width = 1920, gap = 10, largest = 465, nameHeight = 11;
    juce::Image sheet (juce::Image::RGB, width, 16000, true);
    int x = gap, y = gap, line = 0;
    {
        juce::Graphics g (sheet);
        g.fillAll (Palette::ground);
        g.setFont (getFace (Face::condensed, 10));

        for (const auto& row : rows)
        {
            const auto image = juce::ImageFileFormat::loadFrom (pictures.getChildFile (row.name + ".png"));
            // One picture that can't be loaded ends the run before anything is written.
            if (image.isNull())
                return false;

            // of a long strip of positions one in the middle is enough
            const bool strip = row.frames > 6;
            // Of 9 frames this takes frame 6, counted from 0.
            const int frame = strip ? row.frames * 2 / 3 : 0, height = strip ? row.frameHeight() : row.height;
            // Half size, but no wider than 465: a width of 1200 gives a scale of 0.3875.
            const float scale = juce::jmin (0.5f, (float) largest / (float) row.width);
            const int w = juce::roundToInt ((float) row.width * scale), h = juce::roundToInt ((float) height * scale);
            // A long name widens the cell, so that it doesn't run into the next one.
            const int cell = juce::jmax (w, juce::roundToInt (g.getCurrentFont().getStringWidthFloat (row.name)));
            if (x + cell + gap > width)
            {
                x = gap;
                y += line + nameHeight + gap;
                line = 0;
            }
            if (row.name.startsWith ("White") || row.name == "PresetSelect")
            {
                g.setColour (juce::Colour (0xffeeeeee));
                g.fillRect (x, y, w, h);
            }
            g.setOpacity (1);
            g.drawImage (image, x, y, w, h, 0, frame * row.frameHeight(), row.width, height);
            g.setColour (Palette::dim);
            g.drawText (row.name, x, y + h + 1, cell + 2, nameHeight, juce::Justification::centredLeft, false);
            x += cell + gap;
            line = juce::jmax (line, h);
        }
    }
    sheet = sheet.getClippedImage ({ 0, 0, width, juce::jmin (sheet.getHeight(), y + line + nameHeight + gap) });

    juce::MemoryOutputStream png;
    juce::PNGImageFormat().writeImageToStream (sheet, png);
    return target.getChildFile ("sheet.png").replaceWithData (png.getData(), png.getDataSize());
}
