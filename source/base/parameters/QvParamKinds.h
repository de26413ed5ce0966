#pragma once

#include "base/parameters/QvParam.h"

namespace norx
{

/** A linear value that the host sees in steps of 0.01. */
class QvParamFloat : public QvParam
{
public:
    using QvParam::QvParam;
    float fromNormalised (float position) const override;

protected:
    float toStoredForm (float newValue) const noexcept override { return newValue; }
    std::unique_ptr<juce::RangedAudioParameter> createHostParameter() override;
};

/** A frequency: the host's position runs along its logarithm. */
class QvParamFloatLog : public QvParamFloat
{
public:
    QvParamFloatLog (QvParameterList& owner, const ParameterRow& row);

protected:
    std::unique_ptr<juce::RangedAudioParameter> createHostParameter() override;
};

/** A whole number, often the index of a choice. */
class QvParamInt : public QvParam
{
public:
    using QvParam::QvParam;
    float fromNormalised (float position) const override;

protected:
    float toStoredForm (float newValue) const noexcept override;
    std::unique_ptr<juce::RangedAudioParameter> createHostParameter() override;
};

/** A switch. */
class QvParamBool : public QvParam
{
public:
    using QvParam::QvParam;
    float fromNormalised (float position) const override;

protected:
    float toStoredForm (float newValue) const noexcept override { return newValue > 0.5f ? 1.0f : 0.0f; }
    std::unique_ptr<juce::RangedAudioParameter> createHostParameter() override;
};

std::unique_ptr<QvParam> createParameter (QvParameterList& owner, const ParameterRow& row);

}
