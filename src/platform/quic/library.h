#pragma once

#include "platform/quic/connection.h"
#include "platform/quic/identity.h"

// Only this header includes the QUIC library, for a few files of this folder.
#include <gnutls/crypto.h>
#include <ngtcp2/ngtcp2.h>
#include <ngtcp2/ngtcp2_crypto.h>
#include <ngtcp2/ngtcp2_crypto_gnutls.h>

/// Our types as those of the QUIC library, and back.
namespace quic {

constexpr size_t PacketSize = 1200, IdLength = 15; // strings hold ids so short without allocating

// Version 1 of the library has renamed some things. Only this header and its .cpp file know both names.
#if NGTCP2_VERSION_NUM >= 0x010000
using CloseReason = ngtcp2_ccerr;
constexpr ngtcp2_cc_algo Bbr2 = NGTCP2_CC_ALGO_BBR;
#else
using CloseReason = ngtcp2_connection_close_error;
constexpr ngtcp2_cc_algo Bbr2 = NGTCP2_CC_ALGO_BBR2;
#endif

/// Tells the other side why a connection ends: an error of the library, or 0 when it is simply closed.
CloseReason ReasonFor(int error, ngtcp2_conn* connection);
/// The token that a client's first packet shows. A client's settings must not outlive it.
void ShowToken(ngtcp2_settings& settings, std::string_view token);
std::string_view TokenOf(const ngtcp2_pkt_hd& packet);
/// A server repeats the id that the client's first packet was sent to.
void RepeatId(ngtcp2_transport_params& limits, const ngtcp2_cid& id);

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
