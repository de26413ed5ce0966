#pragma once

namespace norx
{

/** Whether this is the host in which a VST3 runs. Asked of the host itself: its programs have several names. */
inline bool isArdour (Steinberg::FUnknown* hostContext)
{
    const Steinberg::FUnknownPtr<Steinberg::Vst::IHostApplication> host (hostContext);
    Steinberg::Vst::String128 name {};
    return host != nullptr && host->getName (name) == Steinberg::kResultOk && juce::toString (name) == "Ardour";
}

}
