#pragma once

#include "platform/quic/library.h"

#include <optional>

/// What a server does with packets that belong to none of its connections.
namespace quic {

/// The first packet of a client.
struct Greeting {
    ngtcp2_pkt_hd first;
    std::optional<ngtcp2_cid> original; // the id that the client chose at first, if it had to come a second time
};

/// Returns whether a packet begins a connection. It must outlive the greeting.
bool ReadGreeting(std::string_view packet, Greeting& greeting);
std::unique_ptr<Connection> Accept(const Path& path, const Greeting& greeting, const Identity& identity, Time now);

using Secret = std::array<uint8_t, 32>;
constexpr Time LongestProof = 10 * Second; // that it is good for

/// Returns whether a greeting shows that it comes from where it claims, and notes the id that the client had chosen before.
bool IsProven(const Path& path, Greeting& greeting, const Secret& secret, Time now);
void AskForProof(const Path& path, const Greeting& greeting, const Secret& secret, Time now, const SendPacket& send);

/// Returns the id of the connection that a packet is for, or an empty text when it can't be read.
std::string_view IdOf(std::string_view packet);
/// Tells a client that its connection is unknown here, unless the packet belongs to none. Then it returns false. The answer is shorter than
/// the packet.
bool Disown(const Path& path, std::string_view packet, const Identity& identity, const SendPacket& send);

}
