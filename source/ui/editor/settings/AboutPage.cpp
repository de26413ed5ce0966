#include "ui/editor/settings/AboutPage.h"

namespace norx
{

namespace
{

using namespace BinaryData;

constexpr int toTheRight = juce::Justification::centredRight;
constexpr SettingsPage::Frame aboutFrames[] = { { 16, 71 }, { 105, 131 } };

// clang-format off
constexpr SettingsPage::Caption aboutCaptions[] =
{
    { "VerNum",      { 23, 52, 110, 30 },   toTheRight },   { NORX_VERSION,     { 150, 52, 110, 30 } },
    { "ProducedBy",  { 23, 111, 110, 30 },  toTheRight },   { "ProducedStaff",  { 150, 111, 500, 30 } },
    { "ProgramBy",   { 23, 141, 110, 30 },  toTheRight },   { "ProgramStaff",   { 150, 141, 500, 30 } },
    { "SampledBy",   { 23, 171, 110, 30 },  toTheRight },   { "SampleStaffLox", { 150, 171, 500, 30 } },
    { "RecordBy",    { 23, 201, 110, 30 },  toTheRight },   { "RecordStaffLox", { 150, 201, 500, 30 } },
    { "CopyRightAt", { 264, 351, 300, 16 }, toTheRight }
};
// clang-format on

struct Link
{
    ControlSpec row;
    const char* address;
};

// The domain is a reserved one that nobody can register: whoever publishes a build puts their own pages here.
// clang-format off
constexpr Link links[] =
{
    { { WhiteIconFacebook_png,   { 377, 263, 26, 26 },  "FBPage" },  "https://vantrel.example/community" },
    { { WhiteIconSoundCloud_png, { 417, 263, 26, 26 },  "SCPage" },  "https://vantrel.example/demos" },
    { { WhiteIconYoutube_png,    { 457, 263, 26, 26 },  "YTPage" },  "https://vantrel.example/videos" },
    { { WhiteIconTwitter_png,    { 497, 263, 26, 26 },  "TwPage" },  "https://vantrel.example/news" },
    { { WhiteIconKVR_png,        { 537, 263, 26, 26 },  "KVRPage" }, "https://vantrel.example/forum" },
    { { WhiteIconLogo_png,       { 454, 305, 107, 31 }, "QvPage" },  "https://vantrel.example/" }
};
// clang-format on

/** On Linux the framework hands an address to the shell, between double quotes. */
constexpr bool isSafeToOpen (const Link& link)
{
    const std::string_view address (link.address);
    return (address.starts_with ("https://") || address.starts_with ("http://"))
        && address.find_first_of ("\"$`\\") == std::string_view::npos;
}

static_assert (std::all_of (std::begin (links), std::end (links), isSafeToOpen));

}

AboutPage::AboutPage (juce::Component& window, const SettingsContext& windowContext)
    : SettingsPage (window, windowContext, aboutFrames, aboutCaptions)
{
    for (const auto& link : links)
    {
        auto& button = controls.add<FXClickButton> (link.row);
        button.setHoverHighlight (link.row.picture.index != WhiteIconLogo_png.index);
        button.onClick = [this, &link] { openAddress (juce::URL (link.address)); };
    }
}

}
