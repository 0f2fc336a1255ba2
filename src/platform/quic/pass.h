#pragma once

#include "platform/quic/identity.h"

namespace quic {

/// What a server gives to users whom it knows. Their first packets show it, and are told from those of strangers, who may share an address
/// with them and send thousands. It stays good for as long as the server has the same identity.
std::string PassFor(const Identity& identity, std::string_view user);
/// Returns whose pass this is, or an empty text when the server didn't make it.
std::string UserOf(const Identity& identity, std::string_view pass);

}
