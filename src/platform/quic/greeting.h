#pragma once

#include "platform/quic/library.h"

/// Functions for packets that belong to none of a server's connections.
namespace quic {

/// The header of a client's first packet.
using Greeting = ngtcp2_pkt_hd;

/// Returns whether `packet` begins a new connection, and reads its header. `greeting` points into `packet`.
bool ReadGreeting(std::string_view packet, Greeting& greeting);
/// Opens the server's end of a connection that a client begins.
std::unique_ptr<Connection> Accept(const Path& path, const Greeting& greeting, const Identity& identity, Time now);

/// Returns the id of the connection that a packet is for, or an empty text when it can't be read.
std::string_view IdOf(std::string_view packet);
/// Tells a client that the server doesn't know its connection, so that it needn't wait for a timeout. The answer is shorter than the
/// packet. Returns false if the packet isn't from an established connection.
bool Disown(const Path& path, std::string_view packet, const Identity& identity, const SendPacket& send);

}
