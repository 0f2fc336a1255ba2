#pragma once

#include <string>
#include <vector>

class Widget;

/// What a hero has gained rises from a place, one line after the other.
void RiseTexts(Widget& place, const std::vector<std::string>& lines);
