/*
 * Loads the plug-in's shared library and talks to it through the bare VST3 interfaces, which
 * leaves the order of the calls to the test. Guitar makes the component and its controller and
 * opens or closes an editor, while Frame is what that editor gets as its host. All of it runs in
 * one process, so whatever the plug-in shares between two windows shows when one of them closes.
 */
#include "Bundle.h"

#include <juce_audio_processors/juce_audio_processors.h>

#if JUCE_LINUX

// Limits the next header to declarations; the SDK's code is already built into the JUCE module.
#define JUCE_VST3HEADERS_INCLUDE_HEADERS_ONLY 1
#include <juce_audio_processors/format_types/juce_VST3Headers.h>

using namespace Steinberg;

namespace
{

/** The host's side of a window, whose events come through a run loop of its own. */
struct Frame : IPlugFrame, Linux::IRunLoop
{
    // Each of the two bases has its own address within a Frame, so the pointer has to be cast to
    // the run loop before it turns into a void pointer.
    tresult queryInterface (const TUID id, void** object) override
    {
        *object = FUnknownPrivate::iidEqual (id, Linux::IRunLoop::iid) ? static_cast<Linux::IRunLoop*> (this) : nullptr;
        return *object != nullptr ? kResultOk : kNoInterface;
    }
    // A Frame lives on the test's stack, so references aren't counted and the last release deletes
    // nothing.
    uint32 addRef() override { return 1; }
    uint32 release() override { return 1; }

    tresult resizeView (IPlugView*, ViewRect*) override { return kResultFalse; }

    tresult registerEventHandler (Linux::IEventHandler*, Linux::FileDescriptor) override
    {
        serves = true;
        return kResultOk;
    }
    tresult unregisterEventHandler (Linux::IEventHandler*) override
    {
        serves = false;
        return kResultOk;
    }
    tresult registerTimer (Linux::ITimerHandler*, Linux::TimerInterval) override { return kNotImplemented; }
    tresult unregisterTimer (Linux::ITimerHandler*) override { return kNotImplemented; }

    // Whether a handler is registered now. It is a flag and no count: one unregistration clears
    // it, whichever handler is meant.
    bool serves = false;
};

/** The VST3 as MuseScore has it, which takes the frame from a window before it removes the window. */
class Guitar
{
public:
    Guitar()
    {
        PClassInfo info;
        TUID controllerId;
        factory->getClassInfo (0, &info);
        component = create<Vst::IComponent> (info.cid);
        component->initialize (nullptr);
        // The component names the class of its controller, so it has to be made first.
        component->getControllerClassId (controllerId);
        controller = create<Vst::IEditController> (controllerId);
        controller->initialize (nullptr);
        FUnknownPtr<Vst::IConnectionPoint> (controller)->connect (FUnknownPtr<Vst::IConnectionPoint> (component));
    }

    ~Guitar()
    {
        controller->terminate();
        component->terminate();
    }

    void open (Frame& frame)
    {
        // The window has no native handle to attach to until it is on the desktop.
        window.addToDesktop (0);
        view = owned (controller->createView (Vst::ViewType::kEditor));
        view->setFrame (&frame);
        EXPECT_EQ (view->attached (window.getWindowHandle(), kPlatformTypeX11EmbedWindowID), kResultOk);
    }

    void close()
    {
        // From here on the view can't ask its frame for the run loop, and still its handler has to
        // be unregistered by the end of close().
        view->setFrame (nullptr);
        view->removed();
        view = nullptr;
    }

    /** Where it puts a controller back when it stops. */
    double getRestOf (Vst::ControllerNumbers number) const
    {
        // The plug-in maps the controller, on bus 0 and channel 0, to a parameter. Normalized
        // values run from 0 to 1, so a pitch wheel in the middle gives 0.5.
        Vst::ParamID id = 0;
        FUnknownPtr<Vst::IMidiMapping> (controller)->getMidiControllerAssignment (0, 0, (Vst::CtrlNumber) number, id);
        return controller->getParamNormalized (id);
    }

private:
    template <typename Type>
    IPtr<Type> create (const TUID id) const
    {
        void* made = nullptr;
        factory->createInstance (id, Type::iid, &made);
        // The new object comes with one reference, which owned() takes over without adding
        // another.
        return owned (static_cast<Type*> (made));
    }

    // Declared first to be unloaded last: the code of all objects below lies in this library,
    // their release included.
    juce::DynamicLibrary file {
        juce::File (NORX_VST3).findChildFiles (juce::File::findFiles, true, "*.so")[0].getFullPathName()
    };
    IPtr<IPluginFactory> factory = [this] {
        // The module has to be entered with its handle before it is asked for the factory.
        reinterpret_cast<bool (*) (void*)> (file.getFunction ("ModuleEntry")) (file.getNativeHandle());
        return owned (reinterpret_cast<IPluginFactory* (*) ()> (file.getFunction ("GetPluginFactory"))());
    }();
    IPtr<Vst::IComponent> component;
    IPtr<Vst::IEditController> controller;
    IPtr<IPlugView> view;
    juce::Component window;
};

}

TEST (MuseScore, LeavesWheelAndPedalAtRest)
{
    const Guitar guitar;
    EXPECT_EQ (guitar.getRestOf (Vst::kPitchBend), 0.5);
    EXPECT_EQ (guitar.getRestOf (Vst::kCtrlSustainOnOff), 0.0);
}

TEST (MuseScoreOnScreen, ClosesOneWindowAndLeavesTheOtherAlone)
{
    Frame frames[2];
    Guitar first, second;
    first.open (frames[0]);
    second.open (frames[1]);
    EXPECT_TRUE (frames[0].serves);

    first.close();
    EXPECT_FALSE (frames[0].serves) << "this one goes next";
    EXPECT_TRUE (frames[1].serves) << "without it, the other window freezes";
    second.close();
    EXPECT_FALSE (frames[1].serves);
}

#endif
