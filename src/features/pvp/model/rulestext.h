#pragma once

#include <cstdint>
#include <string>

/// Formats the rules that the panels of the seasons show. A row of base_explain contains them as "Title*line*line|Title*line".
namespace RulesText {

/// Centres each title over `width` half-width characters, and adds a line of `dashes` dashes below it.
std::string Format(const std::string& content, int32_t width, int32_t dashes);
/// Returns the formatted rules with this id in base_explain, or an empty text if there are none.
std::string Of(int32_t eid, int32_t width, int32_t dashes);

}
