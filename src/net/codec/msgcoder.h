#pragma once

#include "platform/data.h"

#include <string>
#include <string_view>

/// The wrapping of a request's name and parameters. It marks them as a client's; it hides nothing.
namespace MsgCoder {

inline bool isSecret = true;
/// Settings that client and server share, six characters each. They come from the template "LinkKeys"; without them
/// there is no connection.
inline std::string token, publicKey;
void ReadKeys();

std::string encrypt(std::string_view text, std::string_view key = {});
/// Throws when the text was not wrapped with this key.
std::string decrypt(std::string_view text, std::string_view key = {});
/// Returns whether the body of a request begins like one that was wrapped with the token. Everybody may send bodies, so it reads no more.
bool HasKey(std::string_view body);

}

/// A request as it travels, for both sides.
struct WireRequest {
    std::string name;
    json::object parameters;

    json::object Write() const;
    /// The town's frequent messages go unwrapped.
    json::object WritePlain() const;
    /// Reads either form. Throws unless the text is a request.
    static WireRequest Read(std::string_view text);
};

/// The answer to a request with this signature, or the push of this name.
json::object WireMessage(std::string_view signature, json::object content);
