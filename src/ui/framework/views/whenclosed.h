#pragma once

#include <functional>
#include <string_view>

/// Calls `then` once, when the view of that name has closed next. So a caller can go on after a screen that it has opened.
void WhenClosed(std::string_view viewName, std::function<void()> then);
