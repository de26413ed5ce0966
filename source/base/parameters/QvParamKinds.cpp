#include "base/parameters/QvParamKinds.h"

#include "base/Utilities.h"

#include <cmath>

namespace norx
{

namespace
{
juce::ParameterID hostIdOf (const QvParam& param) { return { param.hostId, 1 }; }

juce::NormalisableRange<float> logarithmicRange (float min, float max)
{
    return { min, max,
             [] (float start, float end, float position) {
                 const auto low = std::log10 (start);
                 return std::pow (10.0f, (std::log10 (end) - low) * position + low);
             },
             [] (float start, float end, float value) {
                 const auto low = std::log10 (start);
                 return (std::log10 (value) - low) / (std::log10 (end) - low);
             } };
}

juce::String logValueToText (float value, int maximumLength)
{
    const juce::String text (value, 2);
    return maximumLength > 0 ? text.substring (0, maximumLength) : text;
}

/** Reads what is typed into the host's own field. Whatever reaches thousands is in hertz or milliseconds, which are typed
    as whole numbers. */
auto valueFromText (float max)
{
    return [max] (const juce::String& text) { return toPlainNumber (text, 1.0, max).getFloatValue(); };
}
}

//==== the host's side of each kind
class juceParameterFloat : public juce::AudioParameterFloat
{
public:
    explicit juceParameterFloat (QvParam& param)
        : AudioParameterFloat (
            hostIdOf (param), param.name, { param.minValue, param.maxValue, 0.01f }, param.defaultValue,
            juce::AudioParameterFloatAttributes().withValueFromStringFunction (valueFromText (param.maxValue))),
          owner (param)
    {
    }

private:
    void valueChanged (float newValue) override { owner.hostParameterChanged (newValue); }
    QvParam& owner;
};

class juceParameterFloatLog : public juce::AudioParameterFloat
{
public:
    explicit juceParameterFloatLog (QvParam& param)
        : AudioParameterFloat (hostIdOf (param), param.name, logarithmicRange (param.minValue, param.maxValue),
                               param.defaultValue,
                               juce::AudioParameterFloatAttributes()
                                   .withStringFromValueFunction (logValueToText)
                                   .withValueFromStringFunction (valueFromText (param.maxValue))),
          owner (param)
    {
    }

private:
    void valueChanged (float newValue) override { owner.hostParameterChanged (newValue); }
    QvParam& owner;
};

class juceParameterInt : public juce::AudioParameterInt
{
public:
    explicit juceParameterInt (QvParam& param)
        : AudioParameterInt (
            hostIdOf (param), param.name, (int) param.minValue, (int) param.maxValue.load(), (int) param.defaultValue,
            juce::AudioParameterIntAttributes().withValueFromStringFunction (valueFromText (param.maxValue))),
          owner (param)
    {
    }

private:
    void valueChanged (int newValue) override { owner.hostParameterChanged ((float) newValue); }
    QvParam& owner;
};

class juceParameterBool : public juce::AudioParameterBool
{
public:
    explicit juceParameterBool (QvParam& param)
        : AudioParameterBool (hostIdOf (param), param.name, param.defaultValue > 0.5f), owner (param)
    {
    }

private:
    /** A host may set 0.7, which is on. It is told 1, or it would find the switch changed when it restores a song. */
    float getValue() const override { return get() ? 1.0f : 0.0f; }
    void valueChanged (bool newValue) override { owner.hostParameterChanged (newValue ? 1.0f : 0.0f); }
    QvParam& owner;
};

//==== our side
float QvParamFloat::fromNormalised (float position) const
{
    if (hostParameter != nullptr)
        return hostParameter->convertFrom0to1 (position);

    return minValue + (maxValue - minValue) * position;
}

std::unique_ptr<juce::RangedAudioParameter> QvParamFloat::createHostParameter()
{
    return std::make_unique<juceParameterFloat> (*this);
}

QvParamFloatLog::QvParamFloatLog (QvParameterList& owner, const ParameterRow& row) : QvParamFloat (owner, row)
{
    setValue (1.0f); // a frequency is never 0, not even before the defaults are routed
}

std::unique_ptr<juce::RangedAudioParameter> QvParamFloatLog::createHostParameter()
{
    return std::make_unique<juceParameterFloatLog> (*this);
}

float QvParamInt::fromNormalised (float position) const
{
    if (hostParameter != nullptr)
        return hostParameter->convertFrom0to1 (position);

    return std::round (minValue + (maxValue - minValue) * position);
}

float QvParamInt::toStoredForm (float newValue) const noexcept
{
    constexpr auto limit = 1.0e6f; // far beyond every range, safe to turn into an int
    return std::trunc (juce::jlimit (-limit, limit, newValue));
}

std::unique_ptr<juce::RangedAudioParameter> QvParamInt::createHostParameter()
{
    return std::make_unique<juceParameterInt> (*this);
}

float QvParamBool::fromNormalised (float position) const
{
    if (hostParameter != nullptr)
        return hostParameter->convertFrom0to1 (position);

    return position > 0.5f ? 1.0f : 0.0f;
}

std::unique_ptr<juce::RangedAudioParameter> QvParamBool::createHostParameter()
{
    return std::make_unique<juceParameterBool> (*this);
}

std::unique_ptr<QvParam> createParameter (QvParameterList& owner, const ParameterRow& row)
{
    switch (row.kind)
    {
        case ParameterKind::FloatLog: return std::make_unique<QvParamFloatLog> (owner, row);
        case ParameterKind::Int: return std::make_unique<QvParamInt> (owner, row);
        case ParameterKind::Bool: return std::make_unique<QvParamBool> (owner, row);
        case ParameterKind::Float: break;
    }

    return std::make_unique<QvParamFloat> (owner, row);
}

}
