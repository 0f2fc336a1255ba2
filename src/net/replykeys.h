#pragma once

#include "platform/data.h"

#include <functional>
#include <string_view>

/// Says who loads what a reply carries under a key, beside the code of the port:
///
///     static const bool registered = OnReplyKey("user_gem", [](const json::value& rows, auto&) { DataPort::gem->Load(rows); });
///
/// The keys are loaded in the order of one table (replykeys.cpp); a key that is not there stops the start, and so
/// does one that is taken twice. Keys that nobody takes yet are passed over. One that fails is logged and costs no other.
///
/// After the keys of a reply come three more, made here:
///     "(hero keywords)"   an array of words: which sources of hero attributes changed ("equip", "title", ...)
///     "(red dots)"        whether any records came: then the whole red-dot tree is looked at again
///     "(prices)"          the store's prices have to be asked for again; only when that is so
/// The first two come with every reply.
using LoadReplyKey = std::function<void(const json::value& value, const json::object& reply)>;
bool OnReplyKey(std::string_view key, LoadReplyKey load);

/// The same for the server's news to one player, by their "sigType":
/// `static const bool registered = OnBroadcast("remindBoss", [](const json::object& push) { ... });`
using LoadBroadcast = std::function<void(const json::object& push)>;
bool OnBroadcast(std::string_view sigType, LoadBroadcast load);
