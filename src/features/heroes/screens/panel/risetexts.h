#pragma once

#include <string>
#include <vector>

class Widget;

/// Shows the improvements of a hero as lines of text that rise from `place`, one after the other.
void RiseTexts(Widget& place, const std::vector<std::string>& lines);
