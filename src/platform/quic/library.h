#pragma once

#include "platform/quic/connection.h"
#include "platform/quic/identity.h"

// Only this header includes the QUIC library, for a few files of this folder: its next version renames things.
#include <gnutls/crypto.h>
#include <ngtcp2/ngtcp2.h>
#include <ngtcp2/ngtcp2_crypto.h>
#include <ngtcp2/ngtcp2_crypto_gnutls.h>

/// Our types as those of the QUIC library, and back.
namespace quic {

constexpr size_t PacketSize = 1200, IdLength = 15; // strings hold ids so short without allocating

void Randomize(uint8_t* to, size_t length);
ngtcp2_cid NewId();
/// Writes what shows a client that its server doesn't know this id any more. A server that has started anew finds it again.
void WriteProof(const ngtcp2_cid& id, const Identity& identity, uint8_t* to);

inline std::string TextOf(const ngtcp2_cid& id) { return { reinterpret_cast<const char*>(id.data), id.datalen }; }
inline const uint8_t* BytesOf(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

/// The result points into the path.
ngtcp2_path AsPath(const Path& path);
Address FromLibrary(const ngtcp2_addr& address);

}
