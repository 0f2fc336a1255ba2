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
