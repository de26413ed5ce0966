#pragma once

#include "riff/model/QvRiff.h"

namespace norx
{

/** The riff as the element that riff files and songs hold. Message thread, or any other inside a QvRiff::ScopedRead. */
std::unique_ptr<juce::XmlElement> writeRiffXml (const QvRiff& riff);

}
