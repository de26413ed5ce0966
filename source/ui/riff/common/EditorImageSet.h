#pragma once

#include <juce_graphics/juce_graphics.h>

#include <vector>

namespace norx
{

// clang-format off
enum class MenuIcon
{
    undo, redo, cut, copy, duplicate, paste, deleteSelection, clearAll, selectAll, deoverlap, rounding, ungroup,
    refresh, legatoTool, restrictTool
};
// clang-format on

/** The small icons of the riff editor, at twice the size at which they are shown. A value that has none gives a null
    image. Message thread. */
class EditorImageSet
{
public:
    EditorImageSet();

    juce::Image getArticulationIcon (int articulation) const { return pick (articulations, articulation); }
    juce::Image getLegatoIcon (int legato) const { return pick (legatos, legato - 1); }
    juce::Image getLegatoTypeIcon (int legatoType) const { return pick (legatoTypes, legatoType); }
    juce::Image getAuxLaneIcon (int row) const { return pick (auxLanes, row); }    // legato, FX
    juce::Image getMenuIcon (MenuIcon) const;

private:
    using Images = std::vector<juce::Image>;

    static juce::Image pick (const Images&, int index);

    Images articulations, legatos, legatoTypes, auxLanes, menuIcons;
};

const EditorImageSet& getEditorImageSet();

}
