/*
 * Declares a clipper whose fixed ceiling derived models can use as their own limit.
 */
#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"

namespace norx
{

/** A hard clipper. */
class CMHKModel : public QvAmpCompressorBasic
{
public:
    explicit CMHKModel (float ceilingDb);

    void process (const Block&) override;

protected:
    /* Linear, already converted from decibels. */
    const float ceiling;
};

}
