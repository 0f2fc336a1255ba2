#include "platform/quic/greeting.h"

#include "platform/quic/assertions.h"

namespace quic {

// Refuses clients that chose a connection id for themselves. The game's clients have none, since each uses its own socket, and some changes
// of such an id would fail an assertion in ngtcp2.
bool ReadGreeting(std::string_view packet, Greeting& greeting)
{
    bool isGreeting = false;
    Survives([&] { isGreeting = !packet.empty() && ngtcp2_accept(&greeting, BytesOf(packet), packet.size()) == 0; });
    return isGreeting && greeting.scid.datalen == 0;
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
    if (packet.size() <= length || (packet[0] & 0x80) != 0) // the highest bit marks packets of a handshake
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
