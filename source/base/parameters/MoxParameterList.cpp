#include "base/parameters/MoxParameterList.h"

namespace norx
{

MoxParameterList::MoxParameterList()
    : QvParameterList (parameterTable), settings (UserSettings::load()), loadedSettings (settings)
{
    using namespace MidiSource;
    ccMap[pitchBend] = "M-Pitch Bend"_param;
    ccMap[ofController (1)] = "M-Vibrato"_param;           // modulation
    ccMap[ofController (7)] = "M-Master Vol"_param;        // volume
    ccMap[ofController (10)] = "M-Pan"_param;              // pan
    ccMap[ofController (64)] = "Hold Pedal Tog"_param;     // sustain
}

MoxParameterList::~MoxParameterList() { settings.saveRiffLayout (loadedSettings); }

}
