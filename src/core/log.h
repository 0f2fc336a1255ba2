#pragma once

#include <spdlog/spdlog.h>

// The log is spdlog's default logger: spdlog::info("joined {}", name). Replies and requests are masked before
// they are written; a password, session key or token never gets here.

// The library has this compiled already; without this line every file that logs does it again.
namespace fmt::detail {
extern template void vformat_to(buffer<char>&, string_view, basic_format_args<format_context>, locale_ref);
}
