#pragma once

#include "platform/data.h"

#include <functional>
#include <string_view>

/// Registers the function that loads the value of a key in the server's replies. Ports call it in their own source files:
///
///     static const bool registered = OnReplyKey("user_gem", [](const json::value& rows, auto&) { DataPort::gem->Load(rows); });
///
/// The keys are loaded in the order of a table in replykeys.cpp. A key that is missing there, or that is registered twice, throws when the
/// program starts. Keys without a function are skipped. If a function fails, the error is logged and the other keys are still loaded.
///
/// After the keys of a reply, three more are loaded, which the client adds itself:
///
///     "(hero keywords)"   an array of words: which sources of hero attributes have changed ("equip", "title", ...)
///     "(red dots)"        whether the reply contained any records, so that all red dots must be updated
///     "(prices)"          only present if the store's prices must be requested again
using LoadReplyKey = std::function<void(const json::value& value, const json::object& reply)>;
bool OnReplyKey(std::string_view key, LoadReplyKey load);

/// Registers the function that handles pushes of this "sigType" to the player:
///
///     static const bool registered = OnBroadcast("remindBoss", [](const json::object& push) { ... });
using LoadBroadcast = std::function<void(const json::object& push)>;
bool OnBroadcast(std::string_view sigType, LoadBroadcast load);
