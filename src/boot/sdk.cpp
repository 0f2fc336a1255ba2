#include "sdk.h"

#include "core/log.h"

void SDK::LogErr(const std::string&, const std::string& text) { spdlog::error("Client.err {}", text); }
