#pragma once

#include "platform/quic/identity.h"

namespace quic {

/// Makes a pass, which a server gives to a user who has logged in. The user's first packet contains it, so that the server can prefer it to
/// packets of strangers, who may send thousands and even share the user's address. A pass is valid as long as the server keeps its
/// identity.
std::string PassFor(const Identity& identity, std::string_view user);
/// Returns the user for whom a pass was made, or an empty text if it isn't from this server.
std::string UserOf(const Identity& identity, std::string_view pass);

}
