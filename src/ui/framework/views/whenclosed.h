#pragma once

#include <functional>
#include <string_view>

/// Calls `then` once, when the view of that name has closed next. Whoever opens a screen learns so that the player is back.
void WhenClosed(std::string_view viewName, std::function<void()> then);
