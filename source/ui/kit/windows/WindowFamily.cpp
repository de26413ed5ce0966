#include "ui/kit/windows/WindowFamily.h"

#include "ui/kit/windows/FocusReturner.h"

namespace norx
{

namespace
{
constexpr auto openerProperty = "opener";

/** Belongs to the window that was opened, closes it with its opener, and hands its keys back. The window manager gives
    them to the host's frame, and not all hosts pass them on. */
class Opener final : public juce::ReferenceCountedObject, private juce::ComponentListener
{
public:
    Opener (juce::Component& opened, juce::Component& opener) : component (&opener), member (&opened)
    {
        opened.addComponentListener (this);
        opener.addComponentListener (this);
    }

    ~Opener() override
    {
        for (auto* watched : { member.getComponent(), component.getComponent() })
            if (watched != nullptr)
                watched->removeComponentListener (this);
    }

    /** Null if nobody has opened it, or who did has gone. */
    static juce::Component* find (const juce::Component& member)
    {
        const auto& properties = member.getTopLevelComponent()->getProperties();
        const auto* opener = dynamic_cast<Opener*> (properties[openerProperty].getObject());
        return opener != nullptr ? opener->component.getComponent() : nullptr;
    }

private:
    void componentVisibilityChanged (juce::Component& changed) override
    {
        if (&changed == member && ! changed.isVisible())
            handKeysBack();
    }

    void componentBeingDeleted (juce::Component& deleted) override
    {
        if (&deleted == member)
            handKeysBack();             // a question is visible to its end
        else if (member != nullptr)
            member->setVisible (false);
    }

    void handKeysBack() const
    {
        auto* taker = component.getComponent();

        while (taker != nullptr && taker->getPeer() == nullptr)
            taker = find (*taker);      // who asks may have no window of its own

        if (const auto* peer = member->getPeer(); taker != nullptr && peer != nullptr && peer->isFocused())
            FocusReturner::giveBack (*taker->getPeer());
    }

    const juce::Component::SafePointer<juce::Component> component, member;
};

const juce::Component* findHeadOfFamily (const juce::Component& member)
{
    const auto* opener = Opener::find (member);
    return opener != nullptr ? findHeadOfFamily (*opener) : member.getTopLevelComponent();
}

/** Of all instances, the latest first. */
std::vector<const FamilyBlock*> blocks;

/** The one that keeps a component from being used. */
const FamilyBlock* findKeeper (const juce::Component* component)
{
    if (component != nullptr && ! isFreeOfModalWindows (component))
        for (const auto* block : blocks)
            if (findHeadOfFamily (block->window) == findHeadOfFamily (*component))
                return isFreeOfModalWindows (&block->window) ? block : nullptr;

    return nullptr;
}

/** Stands for all blocks, as long as there is one.

    To the framework a modal window is one for the whole process: it fetches it to the front, and the keys with it,
    whenever a menu, a chooser or a text field closes anywhere. Here it finds nothing to fetch. */
class Barrier final : public juce::Component
{
public:
    /** Above a modal window the framework would fetch that window to the front, find that it isn't the latest, and fetch
        it again, until the stack is full. Meanwhile that one speaks for the blocks, too. */
    void becomeModalIfAlone()
    {
        if (auto* other = getCurrentlyModalComponent())
            juce::ModalComponentManager::getInstance()->attachCallback (
                other, juce::ModalCallbackFunction::create ([waiting = SafePointer (this)] (int) {
                    if (waiting != nullptr)
                        waiting->becomeModalIfAlone();
                }));
        else
            enterModalState (false);
    }

private:
    bool canModalEventBeSentToComponent (const juce::Component* other) override { return isFreeOfModalWindows (other); }
    void inputAttemptWhenModal() override {}

    /** It gets the keys of everything that is blocked. */
    bool keyPressed (const juce::KeyPress& key) override
    {
        const auto* keeper = findKeeper (getCurrentlyFocusedComponent());
        return keeper != nullptr && keeper->window.keyPressed (key);
    }
};

std::unique_ptr<Barrier> barrier;
}

void joinWindowFamily (juce::Component& member, juce::Component& opener)
{
    member.getProperties().set (openerProperty, new Opener (member, opener));
}

std::vector<juce::Component*> findWindowsOpenedFrom (const juce::Component& component)
{
    const auto& desktop = juce::Desktop::getInstance();
    const auto* head = component.getTopLevelComponent();
    std::vector<juce::Component*> found;

    for (int i = 0; i < desktop.getNumComponents(); ++i)
        if (auto* window = desktop.getComponent (i);
            window != head && window->isVisible() && findHeadOfFamily (*window) == head)
            found.push_back (window);

    return found;
}

bool isFreeOfModalWindows (const juce::Component* component)
{
    if (component == nullptr)
        return false;

    std::vector<const juce::Component*> modals;      // latest first; what a dialog has opened is later than its block

    for (int i = 0; const auto* modal = juce::Component::getCurrentlyModalComponent (i); ++i)
        if (modal != barrier.get())
            modals.push_back (modal);

    for (const auto* block : blocks)
        modals.push_back (&block->window);

    for (const auto* modal : modals)
    {
        if (modal == component || modal->isParentOf (component))
            return true;

        const auto* head = findHeadOfFamily (*modal);

        if (head == modal || head == findHeadOfFamily (*component))
            return false;
    }

    return true;
}

void finishTyping()
{
    if (auto* entry = dynamic_cast<juce::Label*> (juce::Component::getCurrentlyModalComponent()))
        entry->hideEditor (false);
}

FamilyBlock::FamilyBlock (juce::Component& openWindow) : window (openWindow)
{
    finishTyping();         // or it would count as later than this
    blocks.insert (blocks.begin(), this);
    juce::Desktop::getInstance().addGlobalMouseListener (this);

    if (barrier == nullptr)
    {
        barrier = std::make_unique<Barrier>();
        barrier->becomeModalIfAlone();
    }
}

FamilyBlock::~FamilyBlock()
{
    juce::Desktop::getInstance().removeGlobalMouseListener (this);
    std::erase (blocks, this);

    if (blocks.empty())
        barrier.reset();
}

/** Of every press in the process, also where it is blocked. What was typed into has been left by now. */
void FamilyBlock::mouseDown (const juce::MouseEvent& e)
{
    if (findKeeper (e.eventComponent) == this)
        window.toFront (true);
}

}
