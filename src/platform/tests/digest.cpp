#include "platform/digest/digest.h"
#include "platform/regex/regex.h"

#include <gtest/gtest.h>

TEST(Digest, AgreesWithThePublishedValues)
{
    EXPECT_EQ(digest::Md5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(digest::Sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Base64, GoesThereAndBackAndRefusesTheRest)
{
    for (const auto& [bytes, text] : std::initializer_list<std::pair<std::string, std::string>> {
             { "", "" }, { "f", "Zg==" }, { "fo", "Zm8=" }, { "foo", "Zm9v" }, { std::string("\0\xff\0", 3), "AP8A" } }) {
        EXPECT_EQ(digest::Base64(bytes), text);
        EXPECT_EQ(digest::FromBase64(text), bytes);
    }
    for (const char* wrong : { "Zg=", "Z", "====", "Zg==Zm9v", "Zm 9", "Zm9\n", "Z*9v", "Z===" })
        EXPECT_THROW(digest::FromBase64(wrong), std::runtime_error) << wrong;
}

TEST(Gzip, UnpacksWhatItPackedAndNothingElse)
{
    std::string text;
    for (int i = 0; i < 20'000; ++i)
        text += std::to_string(i * i);
    const std::string packed = digest::Gzip(text);
    EXPECT_LT(packed.size(), text.size());
    EXPECT_EQ(digest::Gunzip(packed), text);
    EXPECT_EQ(digest::Gunzip(digest::Gzip("")), "");
    EXPECT_THROW(digest::Gunzip(packed, text.size() - 1), std::runtime_error);
    EXPECT_THROW(digest::Gunzip(packed.substr(0, packed.size() / 2)), std::runtime_error);
    EXPECT_THROW(digest::Gunzip("no gzip"), std::runtime_error);
}

TEST(Pattern, FindsAndReplacesInAllScripts)
{
    const regex::Pattern word(R"((\w)(\w+)?)");
    EXPECT_EQ(word.FindAll("Ärger, 你好!").size(), 2u);
    EXPECT_EQ(word.Replace("Ärger, 你好!", [](const regex::Match& match) { return std::string(match.groups[0]) + "."; }), "Ä., 你.!");
    EXPECT_EQ(regex::Pattern("x*").Replace("aü", "-"), "-a-ü-");
    EXPECT_FALSE(regex::Pattern("^b").In("ab"));
    EXPECT_THROW(regex::Pattern("(a"), std::runtime_error);
}
