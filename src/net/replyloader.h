#pragma once

#include "platform/data.h"

#include <string_view>
#include <vector>

// Passes the contents of replies and pushes to the ports that have registered for them (see replykeys.h). If loading one key fails, the
// error is logged and the others are still loaded.

/// Loads the few keys that are valid even if the reply contains an error.
void LoadAlways(const json::object& reply);
/// Loads the records of a reply or push, and sends PlayerNews::changed if there were any. The callback of the request runs after that.
void LoadReplyKeys(const json::object& reply);

/// Passes a push of the kind "sig_boUser" to the function that is registered for its "sigType".
void TakeBroadcast(const json::object& push);

// For tests.

/// Returns the keys that ports load, in the order of loading.
std::vector<std::string_view> ReplyKeys();
/// Returns the types of all pushes for which somebody has registered.
std::vector<std::string_view> Broadcasts();
