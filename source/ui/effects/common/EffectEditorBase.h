#pragma once

#include "ui/effects/EffectsContext.h"
#include "ui/effects/common/EffectParameters.h"
#include "ui/effects/common/TraceDisplay.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/gl/GLSubComponent.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/kit/values/Sliders.h"
#include "ui/presets/PresetComponent.h"

namespace norx
{

/** What the four editors have in common: the background, the rack's switch and their own, the preset bar, and when
    their displays run. An editor is live while it is visible and both switches are on; only then does its timer tick
    and its unit measure. It starts hidden. */
class EffectEditorBase : public GLSubComponent, public juce::Timer
{
public:
    static constexpr Bounds page { 0, 0, 1280, 310 };

    const TraceDisplay& getDisplay() const noexcept { return display; }

    void visibilityChanged() override { update(); }

    //==== render thread
    void createGLResources() override;
    void releaseGLResources() override;
    void render (juce::Point<int> viewportSize) override;

protected:
    struct Effect
    {
        BinaryData::Picture background;
        int onSwitch, lastParameter;        // the switch is the first of its parameters
        PresetKind presets;
        int tickMs;
    };

    static constexpr float meterFloorDb = -60.0f;

    EffectEditorBase (const EffectsContext&, juce::OpenGLContext&, const Effect&);

    /** The editor was shown, or parameters have changed while it shows. */
    virtual void refresh() = 0;

    /** Lets the unit measure, or ends that and clears the displays. The destructor of a subclass ends it too. */
    virtual void setLive (bool) = 0;

    QvTextSlider& addField (const ControlSpec&, const char* suffix = "",
                            QvTextSlider::Scale = QvTextSlider::Scale::linear);
    FXLabel& addName (Bounds);
    /** While it is on, the controls of the sends rest. */
    void addSendLock (Bounds, const char* tooltip, std::atomic<bool>& lockOfUnit, std::vector<FXSlider*> faders,
                      std::vector<QvTextSlider*> fields);

    /** For a row that shows the selected band or tap: first is the parameter of number 0, and -1 stands for none. A
        control that has the right parameter already isn't disturbed in a drag. */
    template <typename Control>
    static void showSelected (Control& control, int first, int selected, bool isUsable = true)
    {
        if (const auto index = selected >= 0 ? first + selected : noParameter; control.getParameterIndex() != index)
            control.bindTo (index);

        control.setEnabled (selected >= 0 && isUsable);
    }

    const EffectsContext context;
    EffectParameters values;
    TraceDisplay display;
    ControlSet controls;

private:
    void update();

    const Effect effect;
    PresetComponent presetBar;
};

}
