#pragma once

#include "ui/kit/ParameterBinding.h"

#include <map>

namespace norx
{

/** The parameters of one effect, for what shows or changes several at once: curves, points, a row of controls.
    Message thread. */
class EffectParameters : private ParameterControl, private juce::AsyncUpdater
{
public:
    /** The callback comes once for any number of changes among these indices, the own ones included. */
    EffectParameters (QvParameterList&, std::set<int> indices, std::function<void()> whenChanged);
    ~EffectParameters() override;

    float get (int index) const { return list.parameterValue (index); }
    bool isOn (int index) const { return list[index].isOn(); }
    const ParameterAccess& getAll() const noexcept { return list; }

    /** Outside a drag, each is a gesture of its own. */
    void set (int index, float value);
    void setOn (int index, bool on) { set (index, on ? 1.0f : 0.0f); }

    /** The host is told that the user holds these, until letGo or the end of this object. */
    void hold (std::initializer_list<int> indices);
    void letGo() { gestures.clear(); }

    /** Of so many switches in a row, as an offset from the first; -1 when there is none. */
    int findLastOn (int first, int count) const;
    int findFirstOff (int first, int count) const;

private:
    void triggerUpdate() override {}
    void markPending (int) override { triggerAsyncUpdate(); }
    void handleAsyncUpdate() override { onChange(); }

    QvParameterList& list;
    const std::function<void()> onChange;
    std::map<int, ParameterGesture> gestures;
};

}
