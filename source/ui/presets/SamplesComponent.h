#pragma once

#include "ui/presets/PresetComponentBase.h"
#include "ui/presets/PresetContext.h"

namespace norx
{

/** The white bar of the sample-map editor, 290 x 26: steps through, loads and saves the tuning files of whichever
    sample library is in use. It asks before edits are lost; `EditorState::tuningSaved` tells it of them. */
class SamplesComponent : public PresetComponentBase
{
public:
    explicit SamplesComponent (const PresetContext&);

    /** Call it after an edit has cleared `tuningSaved`, and when another sample library was loaded. */
    void refreshLabel();

    /** The zones have the values of another file. */
    std::function<void()> onLoaded;

private:
    QvPresetManager& getLibrary() const;
    void confirmDiscard (std::function<void()> proceed);
    void stepTuningFile (int direction);
    void openLoadChooser();
    void openSaveChooser();
    void loaded();

    const PresetContext context;
};

}
