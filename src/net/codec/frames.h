#pragma once

#include "platform/data.h"

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

/// The kinds of messages, in their member "0". A message without it is a reply or a push.
namespace MsgCmd {
inline constexpr int32_t CMD_SEND = 8, CMD_NET_CONNECT = 1001, CMD_NET_DISCONNECT = 1002, CMD_NET_ERROR = 1003;
}

/// Returns a JSON object in the form in which it is sent, in both directions: the number 10, the length of the body, and the body.
std::string WriteFrame(const json::object& body);

/// Thrown when the other side doesn't use this protocol. The connection must be closed.
struct BrokenStream : std::runtime_error {
    using runtime_error::runtime_error;
};

/// Extracts the bodies of frames from the received bytes of one connection, which may be split anywhere.
class FrameReader {
public:
    /// What happens to bytes that don't belong to a frame, such as the request of a browser: they are skipped, or BrokenStream is thrown.
    enum class Noise { Skipped, Refused };

    /// `longest` is the greatest allowed length of a body, in bytes.
    explicit FrameReader(uint32_t longest, Noise noise = Noise::Skipped)
        : longest_(longest)
        , noise_(noise)
    {
    }

    /// Calls `take` for each body that is complete with these bytes, in order. Throws BrokenStream for an impossible length.
    void Read(std::string_view bytes, const std::function<void(std::string body)>& take);

private:
    void ReadHeader(uint8_t byte);

    int32_t headSize_ = 0;
    uint32_t cmdSize_ = 0, longest_;
    Noise noise_;
    std::string body_;
    bool inBody_ = false;
};

/// Decodes the messages of one connection.
class JsonCoder {
public:
    static constexpr int32_t Longest = 16 << 20;

    /// Calls `take` for each message that is complete with these bytes, in order. A body that isn't a JSON object is logged and skipped.
    /// Throws BrokenStream for an impossible length.
    void ByteDecoder(std::string_view bytes, const std::function<void(json::object)>& take);

private:
    FrameReader frames_ { Longest };
};

namespace JZip {
/// Parses a message. In its short form, "#" and a text, it is the push "SR" with that text; otherwise it is JSON.
json::object unCompress(std::string_view body);
}
