#pragma once

#include "platform/ui/ui.h"

/// Returns a line for each text and each red dot that shows in an open view, with its place there. Throws if there is no such view.
std::vector<std::string> TextsOf(Ui& ui, const std::string& view);

/// Returns what only one of two openings of a view has said, or nothing if they agree. The minutes and seconds of clocks don't count, which
/// go on between them.
std::string CompareTexts(const std::vector<std::string>& before, const std::vector<std::string>& now);
