#pragma once

#include "amp/nodes/AmpProcessor.h"
#include "dsp/QvFade.h"

#include <array>

namespace norx
{

/** A stage that can be switched off: it then passes its input and costs nothing. Switching crossfades over 0.1 s. */
class SwitchableAmpProcessor : public AmpProcessor
{
public:
    SwitchableAmpProcessor() = default;

    virtual void setEnabled (bool shouldBeEnabled);
    bool isEnabled() const { return enabled; }
    /** While processing is suspended. */
    void setSwitchTime (float seconds) { switchFade.setTime (seconds); }

    /** Blocks of any length; they are cut into blocks of at most 512 samples. */
    void process (const Block&) override;
    void reset() override;

protected:
    void rateChanged() override;

    /** One block of at most 512 samples, on, off or fading. */
    virtual void processBlock (const Block&);

    /** What runs while the stage is on: its children, unless a subclass has something else to run. */
    virtual void run (const Block&);

private:
    bool isIdle();

    std::array<float, maxBlockSize> scratchLeft, scratchRight;
    QvCrossFade switchFade { 0.1f, FadeCurve::linear };
    bool enabled = false;
    bool resetDone = true;
};

}
