#pragma once

#include <cstdint>
#include <string_view>

/// The layers for screens, from back to front. Front is above the main screen.
enum class ScreenLayer : uint8_t { Normal, Farm, Middle, Top, FrontTop, Front };

struct ScreenPlace {
    ScreenLayer layer = ScreenLayer::Normal;
    bool isAdd = false; // a page that keeps the other screens of the layer open, as windows always do
};

/// Returns the layer of a screen by its name. Screens that aren't listed belong to Normal.
ScreenPlace PlaceOf(std::string_view viewName);
