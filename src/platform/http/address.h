#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace http {

/// The named values of an address, in order.
using Values = std::vector<std::pair<std::string, std::string>>;

/// Letters, digits and "-_.~" stay, every other byte becomes "%XX".
std::string Encode(std::string_view text);
/// What Encode made, or a form with "+" for blanks; a broken "%" stays as it is.
std::string Decode(std::string_view text);

/// "http://host/path" + "?name=value&..."; an address that has values already gets more.
std::string Address(std::string_view base, const Values& values);
Values ReadValues(std::string_view query);

/// For the log: values may be passwords.
std::string_view WithoutValues(std::string_view address);

}
