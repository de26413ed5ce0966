#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** The bytes of a picture file, as every control that shows one takes them. Without data the control has no picture. */
struct ImageData
{
    const void* data = nullptr;
    int size = 0;
};

/** The pictures carried inside the instrument.

    Their constants (BinaryData::Knob01_png) are checked by the compiler and turn into ImageData where a control asks
    for it. The lookups by name are for lists of names; they serve any thread.
*/
namespace BinaryData
{
struct Picture
{
    int index;
    operator ImageData() const noexcept;
};

#include <embedded/PictureNames.h>

/** Finds a picture of the main skin by its identifier: null, and a size of 0, when there is none. */
const char* getNamedResource (const char* identifier, int& sizeInBytes) noexcept;
}

const char* getNamedResourceInstrumentPage (const char* identifier, int& sizeInBytes) noexcept;
const char* getNamedResourceAmpPage (const char* identifier, int& sizeInBytes) noexcept;
const char* getNamedResourceGuitarBody (const char* identifier, int& sizeInBytes) noexcept;

/** The decoded picture, of which all share one copy. Any thread. */
juce::Image getCachedImage (ImageData);

/** Gives back the memory of the pictures that nobody holds. The last window to close calls it. */
void releaseUnusedImages();

/** Pictures are stored at twice the size at which they are shown. */
void drawImageAtHalfSize (juce::Graphics&, int x, int y, const juce::Image&);

/** What a control that shows a picture, and perhaps a text over it, keeps for drawing. */
class QvImageControl
{
public:
    explicit QvImageControl (ImageData);
    virtual ~QvImageControl() = default;

    void setImage (const juce::Image& newImage) { image = newImage; }
    void setFont (const juce::Font& newFont) { font = newFont; }
    void setTextColour (juce::Colour newColour) { textColour = newColour; }
    void setTextPosition (int x, int y)
    {
        textX = x;
        textY = y;
    }

protected:
    juce::Image image;
    juce::Font font { 11.0f };
    juce::Colour textColour { 0xffffffff };
    int textX = 0, textY = 0; // top left of the text's box, which is as large as the control
    juce::Justification justification { juce::Justification::centred };
};

/** A point that can be selected: an icon of two states, drawn centred on its place by whoever owns it. */
struct ImageStrip
{
    juce::Image normalFrame, selectedFrame;
    int displaySize = 0, radius = 0;
    bool selected = false;

    static ImageStrip fromMemory (ImageData);
    static ImageStrip fromImage (const juce::Image&);
    void draw (juce::Graphics&, juce::Point<int> topLeft) const;
};

/** The point icons of the equaliser's bands. */
std::vector<juce::Image> getFxEditorImages();

}
