#pragma once

#include "platform/quic/connection.h"
#include "platform/quic/identity.h"

// Only this header includes ngtcp2 and GnuTLS, for a few files of this folder.
#include <gnutls/crypto.h>
#include <ngtcp2/ngtcp2.h>
#include <ngtcp2/ngtcp2_crypto.h>
#include <ngtcp2/ngtcp2_crypto_gnutls.h>

/// Conversions between our types and those of ngtcp2.
namespace quic {

constexpr size_t PacketSize = 1200, IdLength = 15; // std::string stores ids of this length without allocating

// Version 1 of ngtcp2 has renamed some things. Only this header and its .cpp file deal with both versions.
#if NGTCP2_VERSION_NUM >= 0x010000
using CloseReason = ngtcp2_ccerr;
constexpr ngtcp2_cc_algo Bbr2 = NGTCP2_CC_ALGO_BBR;
using LineState = ngtcp2_conn_info;
#else
using CloseReason = ngtcp2_connection_close_error;
constexpr ngtcp2_cc_algo Bbr2 = NGTCP2_CC_ALGO_BBR2;
using LineState = ngtcp2_conn_stat;
#endif

/// Returns the reason that the other side is given for closing the connection. `error` is an error of ngtcp2, or 0 for a normal end.
CloseReason ReasonFor(int error, ngtcp2_conn* connection);
/// Returns how long packets take on the line, and how much is on its way.
LineState StateOfLine(ngtcp2_conn* connection);
/// Sets the token that a client's first packet contains. `settings` points into `token`, which must therefore outlive it.
void ShowToken(ngtcp2_settings& settings, std::string_view token);
std::string_view TokenOf(const ngtcp2_pkt_hd& packet);
/// Adds the id that the client's first packet was sent to. QUIC requires this of servers.
void RepeatId(ngtcp2_transport_params& limits, const ngtcp2_cid& id);

void Randomize(uint8_t* to, size_t length);
ngtcp2_cid NewId();
/// Writes the stateless reset token of a connection id, which proves that a message "unknown connection" is from the server. It is computed
/// from the identity, so a restarted server gets the same one.
void WriteProof(const ngtcp2_cid& id, const Identity& identity, uint8_t* to);

inline std::string TextOf(const ngtcp2_cid& id) { return { reinterpret_cast<const char*>(id.data), id.datalen }; }
inline const uint8_t* BytesOf(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

/// The result points into `path`.
ngtcp2_path AsPath(const Path& path);
Address FromLibrary(const ngtcp2_addr& address);

}
