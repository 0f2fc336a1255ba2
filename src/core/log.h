#pragma once

#include <spdlog/spdlog.h>

// The log is spdlog's default logger: spdlog::info("joined {}", name). Replies and requests are masked before
// they are written; a password, session key or token never gets here.
