#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace http {

/// The query parameters of a URL, in order.
using Values = std::vector<std::pair<std::string, std::string>>;

/// Percent-encodes a text: letters, digits and "-_.~" stay, every other byte becomes "%XX".
std::string Encode(std::string_view text);
/// Decodes a percent-encoded text or form value, in which "+" is a blank. An incomplete "%" stays as it is.
std::string Decode(std::string_view text);

/// Appends query parameters to a URL, which may have some already.
std::string Address(std::string_view base, const Values& values);
Values ReadValues(std::string_view query);
/// Returns the host that an address names, without its port.
std::string_view HostOf(std::string_view address);
/// Reads and writes cookies as they stand in a request: "ticket=12; device=34".
Values ReadCookies(std::string_view header);
std::string WriteCookies(const Values& cookies);

/// Returns a URL for logs and for messages that players may show to others. It lacks the query parameters, which may contain passwords, and
/// the first folder of the path, which may be a world's key. Text that isn't a URL is returned unchanged.
std::string WithoutValues(std::string_view address);

}
