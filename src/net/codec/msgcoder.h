#pragma once

#include "platform/data.h"

#include <string>
#include <string_view>

/// Encodes the name and the parameters of requests. The encoding shows that they are from a client of this game; it isn't an encryption.
namespace MsgCoder {

inline bool isSecret = true;
/// Keys that client and server share, six characters each. They are read from the template "LinkKeys"; without them, no connection is
/// possible.
inline std::string token, publicKey;
/// Reads these keys, unless that has been done already. Throws if they are missing.
void ReadKeys();

/// Encodes a text with the key. This only shows that it is from a client of this game; it isn't an encryption.
std::string encrypt(std::string_view text, std::string_view key = {});
/// Throws if the text wasn't encoded with this key.
std::string decrypt(std::string_view text, std::string_view key = {});
/// Returns whether the body of a request begins as if it were encoded with the token. It reads only the beginning, because anybody may send
/// requests, and this must be fast.
bool HasKey(std::string_view body);

}

/// A request in the form in which it is sent. Client and server use this struct.
struct WireRequest {
    std::string name;
    json::object parameters;

    json::object Write() const;
    /// Returns the request without encoding, for the frequent messages of the town.
    json::object WritePlain() const;
    /// Reads a request in either form. Throws if the text isn't one.
    static WireRequest Read(std::string_view text);
};

/// Returns the message that a server sends: the reply to the request with this signature, or the push of this name.
json::object WireMessage(std::string_view signature, json::object content);
