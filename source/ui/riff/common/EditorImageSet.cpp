/*
 * Loads the riff editor's icons once into lists and hands them out by index. A picture's place in
 * its list is its key, so the order in the constructor has to match the values that callers pass
 * in.
 */
#include "ui/riff/common/EditorImageSet.h"

#include "ui/kit/Pictures.h"
#include "ui/kit/Shared.h"

namespace norx
{

EditorImageSet::EditorImageSet()
{
    using namespace BinaryData;

    const auto load = [] (Images& images, std::initializer_list<Picture> pictures) {
        for (const auto& picture : pictures)
            images.push_back (getCachedImage (picture));
    };

    load (articulations, { ArticulationSus_png, ArticulationPop_png, ArticulationNH_png, ArticulationPM_png,
                           ArticulationSliIB_png, ArticulationSG_png, ArticulationPH_png });
    // Legato values count from 1 here: getLegatoIcon() subtracts one, so 0 becomes -1 and pick()
    // returns a null image.
    load (legatos, { ArticulationSliU_png, ArticulationHO_png });
    load (legatoTypes, { ArticulationSliIA_png });
    load (auxLanes, { AuxLegato_png, AuxFX_png });
    // In the order of MenuIcon: deleteSelection is 6 and takes the seventh picture, clearAll is 7
    // and takes the eighth. A new entry has to go to the same place in both.
    load (menuIcons, { WhiteIconUndo_png, WhiteIconRedo_png, WhiteIconCut_png, WhiteIconCopy_png,
                       WhiteIconDuplicate_png, WhiteIconPaste_png, WhiteIconDelete_png, WhiteIconRemove_png,
                       WhiteIconSelectAll1_png, WhiteIconDeoverlap_png, WhiteIconRounding_png, WhiteIconUnGroup_png,
                       WhiteIconRefresh_png, WhiteIconLegato_png, WhiteIconRestrict_png });
}

juce::Image EditorImageSet::getMenuIcon (MenuIcon icon) const
{
    return pick (menuIcons, (int) icon).getClippedImage ({ 52, 52 });       // a button's picture: its first state
}

juce::Image EditorImageSet::pick (const Images& images, int index)
{
    return juce::isPositiveAndBelow (index, images.size()) ? images[(size_t) index] : juce::Image();
}

const EditorImageSet& getEditorImageSet() { return Shared<EditorImageSet>::get(); }

}
