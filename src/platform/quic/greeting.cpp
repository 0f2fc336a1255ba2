#include "platform/quic/greeting.h"

#include "platform/quic/assertions.h"

namespace quic {

namespace {

const ngtcp2_sockaddr* RemoteOf(const Path& path) { return reinterpret_cast<const ngtcp2_sockaddr*>(path.remote.bytes.data()); }

}

/// Clients have a socket each and need no id for it. Those that give themselves one may change it, and the library ends the program when
/// they do that in an odd way.
bool ReadGreeting(std::string_view packet, Greeting& greeting)
{
    ngtcp2_pkt_hd& first = greeting.first;
    bool isGreeting = false;
    Survives([&] { isGreeting = !packet.empty() && ngtcp2_accept(&first, BytesOf(packet), packet.size()) == 0; });
    return isGreeting && first.scid.datalen == 0;
}

bool IsProven(const Path& path, Greeting& greeting, const Secret& secret, Time now)
{
    const ngtcp2_pkt_hd& first = greeting.first;
    ngtcp2_cid original;
    int result = -1;
    Survives([&] {
        if (first.token.len > 0)
            result = ngtcp2_crypto_verify_retry_token(&original, first.token.base, first.token.len, secret.data(), secret.size(),
                first.version, RemoteOf(path), path.remote.size, &first.dcid, LongestProof, now);
    });
    if (result == 0)
        greeting.original = original;
    return result == 0;
}

void AskForProof(const Path& path, const Greeting& greeting, const Secret& secret, Time now, const SendPacket& send)
{
    const ngtcp2_pkt_hd& first = greeting.first;
    const ngtcp2_cid next = NewId();
    uint8_t token[NGTCP2_CRYPTO_MAX_RETRY_TOKENLEN], answer[PacketSize];
    ngtcp2_ssize size = 0;
    Survives([&] {
        size = ngtcp2_crypto_generate_retry_token(
            token, secret.data(), secret.size(), first.version, RemoteOf(path), path.remote.size, &next, &first.dcid, now);
        if (size > 0)
            size = ngtcp2_crypto_write_retry(
                answer, sizeof(answer), first.version, &first.scid, &next, &first.dcid, token, static_cast<size_t>(size));
    });
    if (size > 0)
        send(path, { reinterpret_cast<const char*>(answer), static_cast<size_t>(size) });
}

std::string_view IdOf(std::string_view packet)
{
    ngtcp2_version_cid head;
    bool isReadable = false;
    Survives([&] { isReadable = !packet.empty() && ngtcp2_pkt_decode_version_cid(&head, BytesOf(packet), packet.size(), IdLength) == 0; });
    return isReadable ? std::string_view(reinterpret_cast<const char*>(head.dcid), head.dcidlen) : std::string_view();
}

bool Disown(const Path& path, std::string_view packet, const Identity& identity, const SendPacket& send)
{
    constexpr size_t random = 12, length = random + NGTCP2_STATELESS_RESET_TOKENLEN;
    if (packet.size() <= length || (packet[0] & 0x80) != 0)
        return false;
    ngtcp2_cid id;
    ngtcp2_cid_init(&id, BytesOf(packet) + 1, IdLength);
    uint8_t proof[NGTCP2_STATELESS_RESET_TOKENLEN], noise[random], answer[length];
    Survives([&] {
        WriteProof(id, identity, proof);
        Randomize(noise, random);
        if (ngtcp2_pkt_write_stateless_reset(answer, length, proof, noise, random) == length)
            send(path, { reinterpret_cast<const char*>(answer), length });
    });
    return true;
}

}
