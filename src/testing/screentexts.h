#pragma once

#include "platform/ui/ui.h"

/// Returns a line for each text and each red dot that is visible in an open view, with its place there. Throws if there is no such view.
std::vector<std::string> TextsOf(Ui& ui, const std::string& view);

/// Compares the texts of a view that was opened twice. Returns what only one of them contains, or an empty text if they agree. The minutes
/// and seconds of clocks are ignored, as time passes between the two.
std::string CompareTexts(const std::vector<std::string>& before, const std::vector<std::string>& now);
