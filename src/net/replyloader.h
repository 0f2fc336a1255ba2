#pragma once

#include "platform/data.h"

#include <string_view>
#include <vector>

// What the registered ports do with a reply or push. One key that cannot be loaded is logged, and costs no other.

/// The few keys that hold even beside an error.
void LoadAlways(const json::object& reply);
/// Loads the records of a reply or push, and raises PlayerNews::changed if there were any. Before an answer of its own runs, so that this
/// may start animations from what showed until now.
void LoadReplyKeys(const json::object& reply);

/// The push "sig_boUser", by its "sigType".
void TakeBroadcast(const json::object& push);

// For tests.

/// The keys that ports load, in their order.
std::vector<std::string_view> ReplyKeys();
/// The types of all pushes that somebody takes.
std::vector<std::string_view> Broadcasts();
