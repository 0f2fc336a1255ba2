#pragma once

#include <cstdint>
#include <string_view>

/// The layers of the main screen, from the back to the front. Front lies above the main screen.
enum class ScreenLayer : uint8_t { Normal, Farm, Middle, Top, FrontTop, Front };

struct ScreenPlace {
    ScreenLayer layer = ScreenLayer::Normal;
    bool isAdd = false; // leaves the other screens there open
};

/// Where a screen goes by its name. Those not listed are normal ones.
ScreenPlace PlaceOf(std::string_view viewName);
