#pragma once

#include <string>
#include <vector>

/// Finds names of screens that don't exist, each with file and line. Where most names in a column of a table, or in the constants of
/// a handler or an attribute of the templates, are screens, all must be. The templates must be known.
std::vector<std::string> WrongViewNames();
