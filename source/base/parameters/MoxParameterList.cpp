#include "base/parameters/MoxParameterList.h"

namespace norx
{

MoxParameterList::MoxParameterList()
    : QvParameterList (parameterTable), settings (UserSettings::load()), loadedSettings (settings)
{
    ccMap[3] = "M-Pitch Bend"_param;
    ccMap[4 + 1] = "M-Vibrato"_param;           // modulation
    ccMap[4 + 7] = "M-Master Vol"_param;        // volume
    ccMap[4 + 10] = "M-Pan"_param;              // pan
    ccMap[4 + 64] = "Hold Pedal Tog"_param;     // sustain
}

MoxParameterList::~MoxParameterList() { settings.saveRiffLayout (loadedSettings); }

}
