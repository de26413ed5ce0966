#include "ui/guitar/GuitarViewContext.h"

#include "base/engine/ParameterIndex.h"
#include "riff/edit/RiffEditCommands.h"

namespace norx
{

void GuitarViewContext::tuneString (int string, int semitones) const
{
    const auto index = Param::tuner + string;

    // The history keeps this after the window has closed.
    const auto setter = [&instrument = parameters, &news = controller, index] (int value) {
        instrument.setParameterFromControl (index, (float) value, nullptr);
        news.postEditorUpdate (EditorUpdate::RiffPageRefresh);
    };

    // A tab that plays has only borrowed the peg.
    riffCommands.changeTuning (string, (int) parameters.usersValue (index), semitones, setter);
}

}
