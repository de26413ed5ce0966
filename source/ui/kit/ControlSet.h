#pragma once

#include "ui/kit/ParameterBinding.h"

#include <span>

namespace norx
{

/** The controls of a page: makes them from the rows of its tables, shows them in that order and owns them.

        constexpr ControlSpec knobs[] = { { Knob01_png, panKnob, "PAN", "M-Pan"_param, 1.0 }, ... };
        controls.addAll<QvKnob> (knobs);
        controls.add<QvClickButton> ({ AMPArrow01_png, leftArrow }).onClick = [this] { step (-1); };

    Declare it after whatever its controls refer to. */
class ControlSet
{
public:
    explicit ControlSet (juce::Component& pageToFill, ControlContext contextOfPage = {})
        : page (pageToFill), context (contextOfPage)
    {
    }

    template <typename Control, typename... Args>
    Control& add (const ControlSpec& spec, Args&&... more)
    {
        Control* control;

        if constexpr (std::is_base_of_v<ParameterBinding, Control>)
            control = new Control (context, spec, std::forward<Args> (more)...);
        else
            control = new Control (spec, std::forward<Args> (more)...);

        page.addAndMakeVisible (controls.add (control));
        tooltips.push_back (spec.tooltip);
        return *control;
    }

    template <typename Control, typename... Args>
    std::vector<Control*> addAll (std::span<const ControlSpec> rows, Args&&... more)
    {
        std::vector<Control*> added;
        for (const auto& row : rows)
            added.push_back (&add<Control> (row, more...));
        return added;
    }

    /** The first control of this kind that shows the parameter; null when there is none. */
    template <typename Control>
    Control* find (int parameter) const
    {
        for (auto* component : controls)
            if (auto* control = dynamic_cast<Control*> (component))
                if (control->getParameterIndex() == parameter)
                    return control;
        return nullptr;
    }

    /** Those that the rows name, after another language was chosen. */
    void translateTooltips() const
    {
        for (int i = 0; const auto& tooltip : tooltips)
            if (auto* control = controls[i++]; tooltip.isNotEmpty())
                describeControl (*control, juce::translate (tooltip));
    }

private:
    juce::Component& page;
    const ControlContext context;
    juce::OwnedArray<juce::Component> controls;
    std::vector<juce::String> tooltips;             // of each control: a translation key, or nothing
};

}
