#include "platform/quic/library.h"

#include <algorithm>
#include <cstring>

namespace quic {

void Randomize(uint8_t* to, size_t length) { gnutls_rnd(GNUTLS_RND_RANDOM, to, length); }

ngtcp2_cid NewId()
{
    uint8_t bytes[IdLength];
    Randomize(bytes, IdLength);
    ngtcp2_cid id;
    ngtcp2_cid_init(&id, bytes, IdLength);
    return id;
}

void WriteProof(const ngtcp2_cid& id, const Identity& identity, uint8_t* to)
{
    const std::string& secret = identity.Text();
    if (ngtcp2_crypto_generate_stateless_reset_token(to, reinterpret_cast<const uint8_t*>(secret.data()), secret.size(), &id) != 0)
        Randomize(to, NGTCP2_STATELESS_RESET_TOKENLEN);
}

#if NGTCP2_VERSION_NUM >= 0x010000

CloseReason ReasonFor(int error, ngtcp2_conn* connection)
{
    CloseReason reason;
    ngtcp2_ccerr_default(&reason);
    if (error == NGTCP2_ERR_CRYPTO)
        ngtcp2_ccerr_set_tls_alert(&reason, ngtcp2_conn_get_tls_alert(connection), nullptr, 0);
    else if (error != 0)
        ngtcp2_ccerr_set_liberr(&reason, error, nullptr, 0);
    return reason;
}

void ShowToken(ngtcp2_settings& settings, std::string_view token)
{
    settings.token = BytesOf(token);
    settings.tokenlen = token.size();
}
std::string_view TokenOf(const ngtcp2_pkt_hd& packet) { return { reinterpret_cast<const char*>(packet.token), packet.tokenlen }; }

void RepeatId(ngtcp2_transport_params& limits, const ngtcp2_cid& id)
{
    limits.original_dcid = id;
    limits.original_dcid_present = 1;
}

LineState StateOfLine(ngtcp2_conn* connection)
{
    LineState line;
    ngtcp2_conn_get_conn_info(connection, &line);
    return line;
}

#else

CloseReason ReasonFor(int error, ngtcp2_conn* connection)
{
    CloseReason reason;
    ngtcp2_connection_close_error_default(&reason);
    if (error == NGTCP2_ERR_CRYPTO)
        ngtcp2_connection_close_error_set_transport_error_tls_alert(&reason, ngtcp2_conn_get_tls_alert(connection), nullptr, 0);
    else if (error != 0)
        ngtcp2_connection_close_error_set_transport_error_liberr(&reason, error, nullptr, 0);
    return reason;
}

void ShowToken(ngtcp2_settings& settings, std::string_view token)
{
    settings.token = { const_cast<uint8_t*>(BytesOf(token)), token.size() };
}
std::string_view TokenOf(const ngtcp2_pkt_hd& packet) { return { reinterpret_cast<const char*>(packet.token.base), packet.token.len }; }

void RepeatId(ngtcp2_transport_params& limits, const ngtcp2_cid& id) { limits.original_dcid = id; }

LineState StateOfLine(ngtcp2_conn* connection)
{
    LineState line;
    ngtcp2_conn_get_conn_stat(connection, &line);
    return line;
}

#endif

ngtcp2_path AsPath(const Path& path)
{
    const auto address = [](const Address& from) {
        return ngtcp2_addr { reinterpret_cast<ngtcp2_sockaddr*>(const_cast<char*>(from.bytes.data())), from.size };
    };
    return { address(path.local), address(path.remote), nullptr };
}

Address FromLibrary(const ngtcp2_addr& address)
{
    Address copy;
    copy.size = address.addrlen;
    std::memcpy(copy.bytes.data(), address.addr, std::min<size_t>(address.addrlen, copy.bytes.size()));
    return copy;
}

}
