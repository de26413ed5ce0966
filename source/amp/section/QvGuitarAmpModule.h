#pragma once

#include "amp/models/QvGuitarAmp57D.h"
#include "amp/models/QvGuitarAmp65Delux.h"
#include "amp/models/QvGuitarAmpJC120.h"
#include "amp/models/QvGuitarAmpJCM800.h"
#include "amp/models/QvGuitarAmpTriple.h"
#include "amp/models/QvGuitarAmpTwinReverb.h"
#include "amp/models/QvGuitarPedalModule.h"
#include "amp/models/rectifier/QvGuitarAmpDouble.h"
#include "amp/nodes/SwitchableNodes.h"
#include "amp/section/QvAmpModule.h"

namespace norx
{

/** The instrument's amp section: a pedal and seven amplifiers in front of the mixer of QvAmpModule. */
class QvGuitarAmpModule final : public QvAmpModule
{
public:
    QvGuitarAmpModule();

    /** The amplifiers in the order of their choice. */
    enum Amp { tweed57Index, twinIndex, deluxe65Index, jazz120Index, lead800Index, tripleIndex, rectifierIndex };

    QvGuitarPedalModule pedals;
    QvGuitarAmp57D tweed57; // on the screen "57 Tweed"
    QvGuitarAmpTwinReverb twin; // "65 Twang"
    QvGuitarAmp65Delux deluxe65; // "65 Delight"
    QvGuitarAmpJC120 jazz120; // "Jazz 120"
    QvGuitarAmpJCM800 lead800; // "Lead 800"
    QvGuitarAmpTriple triple; // "Metal Treble"
    QvGuitarAmpDouble rectifier; // "Mesa Double"

    /** An index out of range becomes the nearest one. The change takes 0.2 s. */
    void selectAmp (int index);
    int getCurrentAmp() const { return amps.getSelected(); }

    /** Whether the host renders offline: the sound is then the same every time. */
    void setOffline (bool isOffline) { rectifier.setNonRealtime (isOffline); }

    /** While no audio runs: everything that was set is in force from the next block on, without a fade, and no old
        sound is left. Renders that start here are equal. */
    void finishChanges();

    /** In place of a block, once every tail and glide has ended: time passes. */
    void skip (int numSamples);

private:
    void playAmplifier (const Block&) override;

    SwitchableNodes amps { { &tweed57, &twin, &deluxe65, &jazz120, &lead800, &triple, &rectifier } };
};

}
