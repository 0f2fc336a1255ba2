#pragma once

#include <string>

/// Returns a price as text for a label, with one line for each item. Materials are shown as "owned/needed", in another colour when there
/// are too few.
std::string CostLines(const std::string& things);
