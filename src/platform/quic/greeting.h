#pragma once

#include "platform/quic/library.h"

/// What a server does with packets that belong to none of its connections.
namespace quic {

/// The head of a client's first packet.
using Greeting = ngtcp2_pkt_hd;

/// Returns whether a packet begins a connection. It must outlive the greeting.
bool ReadGreeting(std::string_view packet, Greeting& greeting);
std::unique_ptr<Connection> Accept(const Path& path, const Greeting& greeting, const Identity& identity, Time now);

/// Returns the id of the connection that a packet is for, or an empty text when it can't be read.
std::string_view IdOf(std::string_view packet);
/// Tells a client that its connection is unknown here, unless the packet belongs to none. Then it returns false. The answer is shorter than
/// the packet.
bool Disown(const Path& path, std::string_view packet, const Identity& identity, const SendPacket& send);

}
