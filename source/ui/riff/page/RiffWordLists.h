#pragma once

#include "base/SharedTables.h"

/** The entries of the riff page's menus and boxes. Their places are stored or serve as item ids: keep the order. */
namespace norx
{

inline constexpr Texts riffFileMenuKeys[] = { "",
                                              "__RiffNewWin",
                                              "__RiffLoadWin",
                                              "__RiffSave",
                                              "__RiffSaveAs",
                                              "__RiffImportMIDI",
                                              "__RiffExportMIDI",
                                              "__RiffExportAudio" };
inline constexpr Texts curveTypeKeys[] = { "__riffCCStair", "__riffCCCurve" };

inline constexpr Texts generatorNoteNumbers[] = { "1",  "2",  "3",  "4",  "5",  "6",  "7",  "8",     "9",
                                                  "10", "11", "12", "13", "14", "15", "16", "Random" };
inline constexpr Texts generatorStyles[] = { "Arp1", "Arp2", "Strum1", "Strum2" };
inline constexpr Texts generatorVelocityVariations[] = {
    "0", "5", "10", "15", "20", "25", "30", "35", "40", "45", "50"
};

}
