#pragma once

#include "platform/values/convert.h"

/// Members of a JSON object that may be missing, or a number where a text is expected.
namespace values {

/// Returns the text form of a member, or an empty text.
std::string TextOf(const json::object& from, std::string_view member);
/// Returns a member that is a number or a text with digits, or 0.
int32_t IntOf(const json::object& from, std::string_view member);

}
