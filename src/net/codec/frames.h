#pragma once

#include "platform/data.h"

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

/// What kind of message came in: the member "0". Without it, it is an answer or a push.
namespace MsgCmd {
inline constexpr int32_t CMD_SEND = 8, CMD_NET_CONNECT = 1001, CMD_NET_DISCONNECT = 1002, CMD_NET_ERROR = 1003;
}

/// One JSON object on the wire, in both directions: the number 10, the length of the body, the body.
std::string WriteFrame(const json::object& body);

/// The other side does not speak this protocol: the connection has to be closed.
struct BrokenStream : std::runtime_error {
    using runtime_error::runtime_error;
};

/// Splits the bytes of one connection into the bodies of its frames, however they are cut.
class FrameReader {
public:
    /// What comes before a frame, such as the request of a browser, is skipped or throws BrokenStream.
    enum class Noise { Skipped, Refused };

    /// Takes bodies up to so many bytes.
    explicit FrameReader(uint32_t longest, Noise noise = Noise::Skipped)
        : longest_(longest)
        , noise_(noise)
    {
    }

    /// Gives each body that these bytes complete to `take`, in order. An impossible length throws BrokenStream.
    void Read(std::string_view bytes, const std::function<void(std::string body)>& take);

private:
    void ReadHeader(uint8_t byte);

    int32_t headSize_ = 0;
    uint32_t cmdSize_ = 0, longest_;
    Noise noise_;
    std::string body_;
    bool inBody_ = false;
};

/// Reads the messages of one connection.
class JsonCoder {
public:
    static constexpr int32_t Longest = 16 << 20;

    /// Gives each message that these bytes complete to `take`, in order. A body that is no JSON object is
    /// logged and left out. An impossible length throws BrokenStream.
    void ByteDecoder(std::string_view bytes, const std::function<void(json::object)>& take);

private:
    FrameReader frames_ { Longest };
};

namespace JZip {
/// A message in its short form, "#" and a text, is the push "SR" with that text; any other is JSON.
json::object unCompress(std::string_view body);
}
