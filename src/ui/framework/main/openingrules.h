#pragma once

#include <string_view>

/// Returns whether a feature has registered a rule for opening this name (MainController::OnOpening). Such a name may stand for a page
/// of another screen, so it needs no template.
bool HasOpeningRule(std::string_view viewName);
