#include "ui/kit/windows/UnusedKeys.h"

namespace norx
{

UnusedKeys::UnusedKeys (juce::Component& partOfWindow, Handler keyHandler)
    : part (partOfWindow), handler (std::move (keyHandler))
{
    part.addComponentListener (this);
    listenTo (part.getTopLevelComponent());
}

UnusedKeys::~UnusedKeys()
{
    listenTo (nullptr);
    part.removeComponentListener (this);
}

void UnusedKeys::listenTo (juce::Component* newWindow)
{
    if (window == newWindow)
        return;

    if (window != nullptr)
        window->removeKeyListener (this);

    window = newWindow;

    if (window != nullptr)
        window->addKeyListener (this);
}

}
