#include "core/log.h"
#include "net/codec/frames.h"
#include "net/codec/msgcoder.h"
#include "platform/random.h"

#include <gtest/gtest.h>

// Whatever comes over the line, the reader must neither crash nor find more in it than the same bytes hold at once.
// With a fuzzer: clang++-19 -std=c++20 -fsanitize=fuzzer,address,undefined -Isrc -I/usr/include/SDL2 -DSPDLOG_FMT_EXTERNAL
// this file, frames.cpp, msgcoder.cpp and what they need, and then the program with -max_len=4096.

namespace {

std::vector<std::string> Read(std::string_view bytes, size_t part)
{
    std::vector<std::string> messages;
    JsonCoder coder;
    try {
        for (; !bytes.empty(); bytes.remove_prefix(std::min(part, bytes.size())))
            coder.ByteDecoder(bytes.substr(0, part), [&](json::object body) { messages.push_back(json::serialize(body)); });
    } catch (const BrokenStream&) {
        messages.push_back("broken");
    }
    return messages;
}

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    if (size == 0)
        return 0;
    const std::string_view bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
    const std::vector<std::string> messages = Read(bytes, SIZE_MAX);
    if (messages != Read(bytes, 1 + data[0]))
        std::abort();
    for (const std::string& message : messages) {
        try {
            WireRequest::Read(message);
        } catch (const std::exception&) { // the message wasn't a request
        }
    }
    return 0;
}

TEST(Frames, ReadAnythingWithoutHarm)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    spdlog::set_level(spdlog::level::off);
    const std::string good = WriteFrame(WireRequest { "Mail.GetPrize", { { "id", 7 }, { "name", "Zoë" } } }.Write())
        + WriteFrame(WireRequest { "W.B", { { "1", 1 } } }.WritePlain()) + std::string("\0\0\0\n\0\0\0\5#1,2#", 13);
    Random random;
    for (int round = 0; round < 20'000; ++round) {
        std::string bytes = "\3" + good;
        for (int change = random.Between(0, 6); change > 0; --change) {
            const size_t at = random.Below(bytes.size());
            if (random.Below(4) == 0)
                bytes.insert(at, bytes, random.Below(bytes.size()), random.Below(12));
            else if (random.Below(4) == 0)
                bytes.erase(at, random.Below(12));
            else
                bytes[at] = static_cast<char>(random.Below(256));
            if (bytes.empty())
                break;
        }
        LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    }
    spdlog::set_level(spdlog::level::info);
}
