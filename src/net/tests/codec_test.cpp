#include "net/codec/frames.h"
#include "net/codec/msgcoder.h"

#include <gtest/gtest.h>

#include <random>

namespace {

std::string Bytes(std::initializer_list<int> bytes) { return { bytes.begin(), bytes.end() }; }

struct Reader {
    JsonCoder coder;
    std::vector<std::string> got;

    void Feed(std::string_view bytes)
    {
        coder.ByteDecoder(bytes, [this](json::object message) { got.push_back(json::serialize(message)); });
    }
};

}

TEST(Frames, ArriveHoweverTheyAreCut)
{
    const std::string frame = WriteFrame({ { "SIG", "t_1" }, { "1", { { "name", "Zoë 你好" } } } });
    EXPECT_EQ(frame.substr(0, 8), Bytes({ 0, 0, 0, 10, 0, 0, 0, static_cast<int>(frame.size()) - 8 }));
    const std::string junk = "junk" + Bytes({ 0, 0, 7, 0 }); // ends with a zero, like the beginning of a header
    const std::string stream = frame + junk + frame + frame;
    const std::string text = frame.substr(8);
    for (size_t first = 0; first <= stream.size(); ++first) {
        Reader reader;
        reader.Feed(std::string_view(stream).substr(0, first));
        for (const char byte : stream.substr(first))
            reader.Feed({ &byte, 1 });
        ASSERT_EQ(reader.got, std::vector<std::string>(3, text)) << first;
    }
}

TEST(Frames, OneBadBodyCostsNoOther)
{
    const auto raw = [](std::string body) { return Bytes({ 0, 0, 0, 10, 0, 0, 0, static_cast<int>(body.size()) }) + body; };
    Reader reader;
    reader.Feed(raw("{\"a\":") + raw("[1]") + raw("\"\xff\"") + raw("{\"b\":1}"));
    EXPECT_EQ(reader.got, std::vector<std::string> { "{\"b\":1}" });
    for (const auto& length : { Bytes({ 0, 0, 0, 0 }), Bytes({ 255, 0, 0, 0 }), Bytes({ 1, 0, 0, 1 }) })
        EXPECT_THROW(Reader().Feed(Bytes({ 0, 0, 0, 10 }) + length), BrokenStream);
}

TEST(Frames, AShortPushCannotPretendToBeAnother)
{
    const auto text = [](std::string_view body) {
        const json::object push = JZip::unCompress(body);
        EXPECT_EQ(push.at("SIG"), "SR");
        EXPECT_EQ(push.size(), 2u);
        return json::value_to<std::string>(push.at("1").at("d"));
    };
    EXPECT_EQ(text("#1,2#3#"), "1,23");
    EXPECT_EQ(text(R"(#say \"hi\"\n)"), "say \"hi\"\n");
    EXPECT_EQ(text(R"(#x"},"SIG":"sig_boUser","1":{"d":")"), R"(x"},"SIG":"sig_boUser","1":{"d":")");
}

TEST(Wrapping, GoesThereAndBackAndKnowsItsKey)
{
    MsgCoder::token = "abcdef";
    MsgCoder::publicKey = "123456";
    const WireRequest request { "Mail.GetPrize", { { "id", 7 } } };
    for (const json::object& body : { request.Write(), request.WritePlain() }) {
        const WireRequest read = WireRequest::Read(json::serialize(body));
        EXPECT_EQ(read.name, request.name);
        EXPECT_EQ(read.parameters, request.parameters);
    }
    const json::object body = request.Write();
    EXPECT_EQ(body.at("A"), json::value(MsgCoder::encrypt("Mail.GetPrize")));
    EXPECT_TRUE(MsgCoder::HasKey(json::serialize(body)));
    EXPECT_FALSE(MsgCoder::HasKey(json::serialize(request.WritePlain())));
    MsgCoder::publicKey = "654321";
    EXPECT_FALSE(MsgCoder::HasKey(json::serialize(body)));
    EXPECT_THROW(WireRequest::Read(json::serialize(body)), std::runtime_error);
}

/// If the keys of all members had the same hash, parsing them would block the server for many seconds.
TEST(Wrapping, LeavesOutWhatHasThousandsOfMembers)
{
    WireRequest request { "Mail.GetPrize", {} };
    json::object many { { "A", "W.B" }, { "P", "{}" } };
    for (int i = 0; i < 4000; ++i)
        request.parameters[std::to_string(i)] = many[std::to_string(i)] = 1;
    for (const json::object& body : { request.Write(), request.WritePlain(), many })
        EXPECT_THROW(WireRequest::Read(json::serialize(body)), std::runtime_error);
}
