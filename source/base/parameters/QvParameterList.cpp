#include "base/parameters/QvParameterList.h"

#include "base/parameters/QvParamKinds.h"

#include <algorithm>

namespace norx
{

static std::string toKey (const juce::String& name) { return name.toLowerCase().toStdString(); }

QvParameterList::QvParameterList (std::span<const ParameterRow> rows)
{
    for (auto& row : rows)
    {
        parameters.push_back (createParameter (*this, row));
        indexOfName[toKey (parameters.back()->name)] = row.index;
    }

    for (auto* map : { &ccMap, &savedCcMap })
        std::fill (map->begin(), map->end(), -1);
}

QvParameterList::~QvParameterList() { stopTimer(); }

//==== parameters
QvParam* QvParameterList::getParameter (int index) const noexcept
{
    return juce::isPositiveAndBelow (index, getNumParameters()) ? parameters[(size_t) index].get() : nullptr;
}

int QvParameterList::findParameter (const juce::String& name) const
{
    const auto found = indexOfName.find (toKey (name));
    return found != indexOfName.end() ? found->second : -1;
}

float QvParameterList::getValue (int index) const
{
    const auto* param = getParameter (index);

    if (param == nullptr || index == "Num Host Params"_param)
        return 0.0f;

    const auto value = param->getUsersValue();
    return param->minusOneWhenOff && value == 0.0f ? -1.0f : value;
}

float QvParameterList::parameterValue (int index) const
{
    const auto* param = getParameter (index);
    return param != nullptr ? param->getValue() : 0.0f;
}

float QvParameterList::fromNormalised (int index, float position) const
{
    const auto* param = getParameter (index);
    return param != nullptr ? param->fromNormalised (position) : 0.0f;
}

//==== changing them
void QvParameterList::routeParameterChange (int index, float value)
{
    if (getParameter (index) == nullptr)
        return;

    if (router != nullptr)
        router->routeParameterChange (index, value);
    else
        (*this)[index].setValue (value);
}

void QvParameterList::setParameterFromControl (int index, float value, ParameterControl* source)
{
    auto* param = getParameter (index);

    if (param == nullptr)
        return;

    const auto before = param->getUsersValue();
    routeParameterChange (index, value);

    if (param->isHiddenInSong() && param->getUsersValue() != before)
        songChanged();

    param->tellHost();      // inside the gesture that the control has begun
    param->notifyControls (source);

    if (param->countsForModifiedState())
        updateModifiedState (index);
}

void QvParameterList::setParameterValue (int index, float value, bool notify)
{
    auto* param = getParameter (index);

    if (param == nullptr)
        return;

    routeParameterChange (index, value);

    if (editorOpen)
    {
        param->notifyControls();

        if (notify && param->countsForModifiedState())
            updateModifiedState (index);
    }
}

void QvParameterList::controllerMoved (int slot, float normalisedValue, bool fromHost)
{
    if (! juce::isPositiveAndBelow (slot, MidiSource::count))
        return;

    const bool isVelocity = slot == MidiSource::noteOnVelocity || slot == MidiSource::noteOffVelocity;
    const bool isMovedByUser = fromHost && ! isVelocity;        // notes and the lanes of a riff go on meanwhile

    if (const auto learned = isMovedByUser ? learnTarget.exchange (-1) : -1; learned != -1)
    {
        ccMap[(size_t) slot] = learned;
        updateCcMapModified();
    }
    else if (auto* param = getParameter (ccMap[(size_t) slot]))
    {
        const auto value = param->fromNormalised (normalisedValue);

        if (fromHost || isVelocity) // no lane of a riff, but its notes
            setParameterValue (param->index, value, fromHost);
        else
            param->borrow (value, Borrower::controllerLanes);
    }
}

void QvParameterList::controllerLeft (int slot)
{
    if (juce::isPositiveAndBelow (slot, MidiSource::count))
        if (auto* param = getParameter (ccMap[(size_t) slot]))
            param->giveBack (Borrower::controllerLanes);
}

//==== players
void QvParameterList::borrow (int index, float value, Borrower who)
{
    if (auto* param = getParameter (index))
        param->borrow (value, who);
}

void QvParameterList::giveBack (Borrower who)
{
    // The last first: the pitch wheel bends as far as the bend range says at that moment.
    for (auto param = parameters.rbegin(); param != parameters.rend(); ++param)
        (*param)->giveBack (who);

    if (router != nullptr)
        router->playerLeft (who);
}

float QvParameterList::usersValue (int index) const
{
    const auto* param = getParameter (index);
    return param != nullptr ? param->getUsersValue() : 0.0f;
}

void QvParameterList::applyAllParameters (juce::AudioProcessor& processor)
{
    plugin = &processor;

    for (auto& param : parameters)
        routeParameterChange (param->index, param->defaultValue);

    createHostParameters (processor);
    startTimerHz (30);
}

void QvParameterList::changeTogether (const std::function<void()>& makeChanges)
{
    const juce::ScopedLock sl (deliveryLock);
    makeChanges();

    for (auto& param : parameters)
        param->tellHost();

    songChangePending = false;
}

void QvParameterList::beginBlock()
{
    ++blockCount;

    if (hostMayInsist.exchange (false))
        for (auto& param : parameters)
            param->listenToHostAgain();
}

void QvParameterList::createHostParameters (juce::AudioProcessor& processor)
{
    for (auto& param : parameters)
    {
        if (param->automatable && param->index < "Num Host Params"_param)
        {
            auto hostParameter = param->createHostParameter();
            param->hostParameter = hostParameter.get();
            processor.addParameter (hostParameter.release());
        }
    }
}

void QvParameterList::beginChangeGesture (int index)
{
    if (auto* param = getParameter (index))
        param->beginChangeGesture();
}

void QvParameterList::endChangeGesture (int index)
{
    if (auto* param = getParameter (index))
        param->endChangeGesture();
}

//==== controls
void QvParameterList::registerMultiControl (ParameterControl& control, std::set<int> indices)
{
    multiControls.push_back ({ &control, std::move (indices) });
}

void QvParameterList::unregisterMultiControl (ParameterControl& control)
{
    std::erase_if (multiControls, [&] (auto& entry) { return entry.control == &control; });
}

void QvParameterList::notifyMultiControls (ParameterControl* source, int index)
{
    for (auto& entry : multiControls)
        if (entry.control != source && entry.indices.count (index) > 0)
            entry.control->markPending (index);
}

void QvParameterList::deliverPendingChanges()
{
    const juce::ScopedTryLock sl (deliveryLock);

    if (! sl.isLocked() || ! deliveryPending.exchange (false))
        return;

    for (auto& param : parameters)
    {
        param->tellHost();

        if (param->controlsPending.exchange (false))
            param->triggerControls (nullptr);
    }

    if (changeMessagePending.exchange (false))
        sendChangeMessage();

    if (songChangePending.exchange (false) && plugin != nullptr)
        plugin->updateHostDisplay (juce::AudioProcessor::ChangeDetails().withNonParameterStateChanged (true));
}

//==== tempo
void QvParameterList::setTempo (double bpm, int numerator, int denominator)
{
    if (! tempo.setTempo (bpm, numerator, denominator))
        return;

    hostBpm = bpm;
    hostSignature = TimeSignature { numerator, denominator };

    if (router != nullptr)
        router->tempoChanged();
}

QvParameterList::HostTempo QvParameterList::getHostTempo() const noexcept
{
    const auto signature = hostSignature.load();
    return { hostBpm, signature.numerator, signature.denominator };
}

void QvParameterList::setSampleRate (double newRate)
{
    tempo.setSampleRate (newRate);

    if (router != nullptr)
        router->sampleRateChanged();
}

//==== modified state
void QvParameterList::sendChangeSoon() noexcept
{
    changeMessagePending = true;
    requestDelivery();
}

void QvParameterList::updateModifiedState (int index)
{
    const auto counts = [] (auto& param) { return param->isModified() && param->countsForModifiedState(); };

    const auto result = (getParameter (index) != nullptr && counts (parameters[(size_t) index]))
                     || std::any_of (parameters.begin(), parameters.end(), counts);

    if (parametersModified.exchange (result) != result)
        sendChangeSoon();
}

void QvParameterList::updateCcMapModified()
{
    const auto result = ! std::equal (ccMap.begin(), ccMap.end(), savedCcMap.begin());

    if (ccMapModified.exchange (result) != result)
        sendChangeSoon();

    songChanged();
}

void QvParameterList::markContentModified()
{
    if (! contentModified.exchange (true))
        sendChangeSoon();
}

void QvParameterList::setRiffModified (bool isModifiedNow)
{
    if (riffModified.exchange (isModifiedNow) != isModifiedNow)
        sendChangeSoon();
}

void QvParameterList::clearModifiedFlags()
{
    for (auto& param : parameters)
        param->setModified (false);

    parametersModified = false;
    contentModified = riffModified = false;
    sendChangeSoon();
}

}
