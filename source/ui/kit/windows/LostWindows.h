#pragma once

namespace norx
{

/** To X11 it is an error to speak of a window that has just gone, such as one that a riff was dragged across, and many
    hosts end at any error. From this call on, those of the plug-in's own connection are dropped; how the host treats
    its own isn't touched. Does nothing on other systems. Message thread. */
void ignoreErrorsAboutLostWindows();

}
