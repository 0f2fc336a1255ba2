#pragma once

#include <string>
#include <vector>

/// Finds names of screens that don't exist, and returns them with file and line. If most names in a column of a table, in an attribute of
/// the templates, or in the arguments of a handler are screens, all others are expected to be screens as well. The templates must be
/// registered.
std::vector<std::string> WrongViewNames();
