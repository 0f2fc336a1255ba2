#pragma once

#include "platform/data.h"

#include <functional>
#include <string_view>

/// Says who loads what a reply carries under a key, beside the code of the port:
///
///     static const bool known = OnReplyKey("user_gem", [](const json::value& rows, auto&) { DataPort::gem->Load(rows); });
///
/// The keys are loaded in the order of one table (replykeys.cpp); a key that is not there stops the start, and so
/// does one that is taken twice. Keys that nobody takes yet are kept quietly.
///
/// After the keys of a reply come four more, made here and always given:
///     "(hero keywords)"   an array of words: which sources of hero attributes changed ("equip", "title", ...)
///     "(red-dot areas)"   an array of words: which parts of the red-dot tree to look at again
///     "(prices)"          the store's prices have to be asked for again; only when true
/// and between them the keys "redspot", "redspot2" and "PlanSevenAct".
using LoadReplyKey = std::function<void(const json::value& value, const json::object& reply)>;
bool OnReplyKey(std::string_view key, LoadReplyKey load);
