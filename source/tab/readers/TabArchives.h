#pragma once

#include "tab/readers/TabLimits.h"

/** The newer files are archives with a score document inside. Both kinds are unpacked in memory, up to maxTabBytes;
    a damaged one is a TabReadFailure. */
namespace norx
{

/** The score of a ".gpx" file: a small file system ("BCFS"), usually compressed ("BCFZ"). */
std::vector<std::uint8_t> openGpxContainer (TabBytes file);

/** The score of a ".gp" file, which is a zip archive. */
std::vector<std::uint8_t> openGpZip (TabBytes file);

}
