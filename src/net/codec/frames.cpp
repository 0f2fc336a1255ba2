#include "net/codec/frames.h"

#include "core/log.h"

#include <fmt/format.h>

namespace {

constexpr uint8_t frameKind = 10;

/// Appends a number as four bytes, the highest one first.
void AppendNumber(std::string& to, uint32_t number)
{
    for (int shift = 24; shift >= 0; shift -= 8)
        to += static_cast<char>(number >> shift);
}

/// Converts the text of a short push. It is meant to be the inside of a JSON string, so it may contain escapes. But it also contains names
/// that players have chosen; if it isn't valid JSON, it is used unchanged.
std::string InQuotes(const std::string& text)
{
    boost::system::error_code error;
    const json::value read = json::parse('"' + text + '"', error);
    return error || !read.is_string() ? text : json::value_to<std::string>(read);
}

}

std::string WriteFrame(const json::object& body)
{
    const std::string text = json::serialize(body);
    std::string frame;
    frame.reserve(text.size() + 8);
    AppendNumber(frame, frameKind);
    AppendNumber(frame, static_cast<uint32_t>(text.size()));
    return frame += text;
}

void FrameReader::Read(std::string_view bytes, const std::function<void(std::string)>& take)
{
    while (!bytes.empty()) {
        if (!inBody_) {
            ReadHeader(static_cast<uint8_t>(bytes.front()));
            bytes.remove_prefix(1);
            continue;
        }
        const size_t missing = cmdSize_ - body_.size();
        body_ += bytes.substr(0, missing);
        bytes.remove_prefix(std::min(missing, bytes.size()));
        if (body_.size() < cmdSize_)
            return;
        headSize_ = 0;
        inBody_ = false;
        take(std::exchange(body_, {}));
    }
}

/// Takes the next byte of a frame's header: three zeros, the kind, and four bytes with the length of the body.
void FrameReader::ReadHeader(uint8_t byte)
{
    if (noise_ == Noise::Refused && headSize_ < 4 && byte != (headSize_ == 3 ? frameKind : 0))
        throw BrokenStream("this is no client of the game");
    if (headSize_ < 3) {
        headSize_ = byte == 0 ? headSize_ + 1 : 0;
    } else if (headSize_ == 3) { // after more than three zeros, the last three may still begin a frame
        headSize_ = byte == frameKind ? 4 : byte == 0 ? 3 : 0;
        cmdSize_ = 0;
    } else {
        cmdSize_ = cmdSize_ << 8 | byte;
        inBody_ = ++headSize_ == 8;
    }
    if (inBody_ && (cmdSize_ < 1 || cmdSize_ > longest_))
        throw BrokenStream(fmt::format("a message of {} bytes was announced", cmdSize_));
}

void JsonCoder::ByteDecoder(std::string_view bytes, const std::function<void(json::object)>& take)
{
    frames_.Read(bytes, [&](const std::string& body) {
        json::object message;
        try {
            message = JZip::unCompress(body);
        } catch (const std::exception& error) {
            return spdlog::error("Recv Data Exception ({})", error.what());
        }
        take(std::move(message));
    });
}

json::object JZip::unCompress(std::string_view body)
{
    if (!body.starts_with('#'))
        return std::move(json::parse(body).as_object());
    std::string text(body);
    std::erase(text, '#');
    return { { "SIG", "SR" }, { "1", { { "d", InQuotes(text) } } } };
}
