#include "base/parameters/QvParam.h"

#include "base/parameters/ParameterDescriptions.h"
#include "base/parameters/QvParameterList.h"

#include <algorithm>
#include <cmath>

namespace norx
{

static juce::String toString (std::string_view text) { return { text.data(), text.size() }; }

QvParam::QvParam (QvParameterList& owner, const ParameterRow& row)
    : index (row.index), kind (row.kind), name (toString (row.name)),
      hostId (row.has (ParameterRow::knownByName) ? name : juce::String (index)),
      description (getParameterDescription (index)), minValue (row.minValue), maxValue (row.maxValue),
      defaultValue (row.defaultValue), savedInState (! row.has (ParameterRow::notSaved)),
      opensAtZero (row.has (ParameterRow::opensAtZero)), countsAsModified (! row.has (ParameterRow::notAnEdit)),
      automatable (! row.has (ParameterRow::notAutomatable)), resetsToDefault (! row.has (ParameterRow::noReset)),
      minusOneWhenOff (row.has (ParameterRow::minusOneWhenOff)),
      endsWithUsersOwn (row.has (ParameterRow::endsWithUsersOwn)), list (owner)
{
}

void QvParam::setValue (float newValue)
{
    // Files and hosts may bring anything: what isn't a number changes nothing.
    if (! std::isfinite (newValue))
        return;

    const auto stored = toStoredForm (newValue);
    const auto thread = juce::Thread::getCurrentThreadId();
    const bool isBorrowed =
        std::ranges::any_of (borrowingThreads, [thread] (auto& borrowing) { return borrowing == thread; });
    if (! isBorrowed)
        loans.clear();                   // first: a player's value that comes now must be on loan
    value = stored;
    if (isBorrowed)
        return;

    const bool hasChanged = usersValue.exchange (stored) != stored;

    if (hostParameter != nullptr && hostThread != thread)
    {
        // The host's side takes the value at once; the host itself is told on the message thread. An echo may have
        // brought its side here already, while the host knows an older value.
        const auto position = hostParameter->convertTo0to1 (stored);

        if (hasChanged || ! juce::approximatelyEqual (position, hostParameter->getValue()))
        {
            settingThread = thread;
            hostParameter->setValue (position);
            settingThread = nullptr;
            hostPending = true;
            list.requestDelivery();
        }
    }

    modified = stored != savedValue;
}

void QvParam::setAndShow (float newValue)
{
    setValue (newValue);
    notifyControls();
}

float QvParam::clamp (float newValue) const noexcept
{
    return juce::jlimit (minValue, maxValue + (endsWithUsersOwn ? 1.0f : 0.0f), newValue);
}

void QvParam::tellHost()
{
    if (! hostPending.exchange (false))
        return;

    const auto position = hostParameter->convertTo0to1 (getUsersValue());
    toldValues.add (position, list.getBlockCount());
    hostParameter->sendValueChangedMessageToListeners (position);
}

void QvParam::hostParameterChanged (float newValue)
{
    const auto thread = juce::Thread::getCurrentThreadId();
    const auto position = hostParameter->convertTo0to1 (newValue);
    const auto isUnchanged = ToldValues::isSame (position, hostParameter->convertTo0to1 (getUsersValue()));

    if (settingThread == thread || gestureActive || isUnchanged)
        return;

    if (toldValues.contains (position, list.getBlockCount()))
    {
        hostMayInsist = true;
        list.hostMayInsist = true;
        return;
    }

    hostThread = thread;
    list.routeParameterChange (index, newValue);
    hostThread = nullptr;
    toldValues.forgetLast();
    notifyControls();
}

void QvParam::listenToHostAgain()
{
    if (! hostMayInsist.exchange (false))
        return;

    // It can't insist on an older value before it has heard of the present one: with short blocks that takes many.
    if (hostPending || toldValues.awaitsAnswer (list.getBlockCount()))
        hostMayInsist = list.hostMayInsist = true;
    else
        hostParameterChanged (hostParameter->convertFrom0to1 (hostParameter->getValue()));
}

void QvParam::setModified (bool isNowModified)
{
    modified = isNowModified;

    if (! isNowModified)
        savedValue = usersValue.load();
}

//==== players
void QvParam::borrow (float newValue, Borrower who)
{
    if (newValue != getValue())
        putInForce (newValue, who);
    loans.add (who, getValue());
}

void QvParam::giveBack (Borrower who)
{
    if (! loans.remove (who))
        return;

    // Twice when the user moves it at this very moment.
    const auto next = [this] { return loans.getLatest().value_or (getUsersValue()); };
    for (int i = 0; i < 2 && getValue() != next(); ++i)
        putInForce (next(), who);
}

void QvParam::putInForce (float newValue, Borrower who)
{
    auto& thread = borrowingThreads[(size_t) who];
    thread = juce::Thread::getCurrentThreadId();
    list.routeParameterChange (index, newValue);
    thread = nullptr;
    notifyControls();
}

bool QvParam::isHiddenInSong() const noexcept { return hostParameter == nullptr && savedInState && ! opensAtZero; }

void QvParam::addControl (ParameterControl& control)
{
    if (std::find (controls.begin(), controls.end(), &control) == controls.end())
        controls.push_back (&control);
}

void QvParam::removeControl (ParameterControl& control)
{
    controls.erase (std::remove (controls.begin(), controls.end(), &control), controls.end());
}

void QvParam::notifyControls (ParameterControl* source)
{
    if (source != nullptr)
    {
        triggerControls (source);
        return;
    }

    controlsPending = true;
    list.requestDelivery();
}

void QvParam::triggerControls (ParameterControl* source)
{
    for (auto* control : controls)
        if (control != source)
            control->triggerUpdate();

    list.notifyMultiControls (source, index);
}

void QvParam::beginChangeGesture()
{
    if (hostParameter != nullptr && ! gestureActive.exchange (true))
        hostParameter->beginChangeGesture();
}

void QvParam::endChangeGesture()
{
    if (hostParameter != nullptr && gestureActive.exchange (false))
        hostParameter->endChangeGesture();
}

}
