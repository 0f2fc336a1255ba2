#pragma once

#include <spdlog/spdlog.h>

// The program uses spdlog's default logger: spdlog::info("joined {}", name). Requests and replies are masked before they are logged; never
// log a password, session key or token.

// The library already contains this function. Without this line, every file that logs would compile it again.
namespace fmt::detail {
extern template void vformat_to(buffer<char>&, string_view, basic_format_args<format_context>, locale_ref);
}
