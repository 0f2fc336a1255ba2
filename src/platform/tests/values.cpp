#include "platform/values/convert.h"
#include "platform/values/format.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cmath>

using namespace values;

TEST(Values, EachConversionTakesItsKindsOnly)
{
    // Returns the result of a conversion as text, or "-" if it throws.
    const auto tried = [](auto convert, const json::value& from) -> std::string {
        try {
            const auto made = convert(from);
            if constexpr (std::is_same_v<decltype(convert(from)), std::string>)
                return made;
            else
                return fmt::format("{}", made);
        } catch (const std::exception&) {
            return "-";
        }
    };
    const struct {
        const char* from;
        std::vector<std::string> wanted;
    } cases[] = {
        // the columns: Int, Long, Text, Bool, Flag, TextForm, ParsedInt, ParsedLong, ParsedFloat, ParsedBool
        { "5", { "5", "5", "-", "-", "true", "5", "5", "5", "5", "-" } },
        { "0", { "0", "0", "-", "-", "false", "0", "0", "0", "0", "-" } },
        { "2147483648", { "-", "2147483648", "-", "-", "-", "2147483648", "-", "2147483648", "2147483600", "-" } },
        { "9223372036854775808", { "-", "-", "-", "-", "-", "9223372036854775808", "-", "-", "9.223372e+18", "-" } },
        { "1.5", { "-", "-", "-", "-", "-", "1.5", "-", "-", "1.5", "-" } },
        { "true", { "-", "-", "-", "true", "-", "True", "-", "-", "-", "true" } },
        { "null", { "-", "-", "", "-", "-", "", "-", "-", "-", "-" } },
        { R"("5")", { "-", "-", "5", "-", "-", "5", "5", "5", "5", "-" } },
        { R"(" +7 ")", { "-", "-", " +7 ", "-", "-", " +7 ", "7", "7", "7", "-" } },
        { R"("1.5e1")", { "-", "-", "1.5e1", "-", "-", "1.5e1", "-", "-", "15", "-" } },
        { R"(" fALSE")", { "-", "-", " fALSE", "-", "-", " fALSE", "-", "-", "-", "false" } },
        { R"("")", { "-", "-", "", "-", "-", "", "-", "-", "-", "-" } },
        { R"({"a":[1]})", { "-", "-", "-", "-", "-", R"({"a":[1]})", "-", "-", "-", "-" } },
    };
    for (const auto& [text, wanted] : cases) {
        const json::value from = json::parse(text);
        EXPECT_EQ((std::vector { tried(Int, from), tried(Long, from), tried(Text, from), tried(Bool, from), tried(Flag, from),
                      tried(TextForm, from), tried(ParsedInt, from), tried(ParsedLong, from), tried(ParsedFloat, from),
                      tried(ParsedBool, from) }),
            wanted)
            << text;
    }
}

TEST(Values, NumbersAreShownAsPlayersReadThem)
{
    EXPECT_EQ(Shown(0.25f * 100), "25");
    EXPECT_EQ(Shown(0.1f + 0.2f), "0.3");
    EXPECT_EQ(Shown(16777216.f), "16777216");
    EXPECT_EQ(Shown(-0.00005f), "-0.00005");
    EXPECT_EQ(Shown(1234567.5), "1234567.5");
    EXPECT_EQ(Shown(-0.f), "0");

    const struct {
        float number;
        int decimals;
        const char* wanted;
    } cases[] = { { 2.5f, 0, "3" }, { -2.5f, 0, "-3" }, { 0.15f, 1, "0.2" }, { 1.005f, 2, "1.01" }, { 9.96f, 1, "10.0" },
        { 0.004f, 2, "0.00" }, { -0.4f, 0, "0" }, { 8, 1, "8.0" }, { 0.05f, 1, "0.1" }, { 999999.9f, 0, "1000000" }, { 0.5f, 0, "1" },
        { 123.456f, 2, "123.46" } };
    for (const auto& [number, decimals, wanted] : cases)
        EXPECT_EQ(Fixed(number, decimals), wanted) << number;
    EXPECT_EQ(Percent(0.15f), "15%");

    EXPECT_EQ(ToWhole(-2.9), -2);
    EXPECT_EQ(ToWhole(1e20), INT32_MAX);
    EXPECT_EQ(ToWhole<int64_t>(-INFINITY), INT64_MIN);
    EXPECT_EQ(ToWhole(NAN), 0);
}

TEST(Values, PatternsAreFilled)
{
    const struct {
        const char* pattern;
        const char* wanted;
    } cases[] = { { "{1} of {0}", "Anna of 7" }, { "{{{0:00}}}", "{07}" }, { "{2:0.0}|{2:0.##}|{2:f2}|{2}", "2.5|2.5|2.50|2.5" },
        { "{0:D3}{0:X2}{2:p0}", "00707250%" } };
    for (const auto& [pattern, wanted] : cases)
        EXPECT_EQ(Format(pattern, { int64_t(7), "Anna", 2.5f }), wanted) << pattern;
    for (const char* wrong : { "{3}", "{", "}", "{x}", "{0:q}", "{1:f1x}{0:D2", "{-1}" })
        EXPECT_ANY_THROW(Format(wrong, { int64_t(7), "Anna", 2.5f })) << wrong;
}

TEST(Values, ListTextsAreCut)
{
    using List = std::vector<std::string>;
    EXPECT_EQ(Split(",,1,,2,"), (List { "1", "2" }));
    EXPECT_EQ(SplitAll(",,1,,2,"), (List { "", "", "1", "", "2", "" }));
    EXPECT_EQ(Split(""), List());
    EXPECT_EQ(SplitAll(""), List { "" });
    EXPECT_EQ(Entry(",3|5,", 0), "3|5");
    EXPECT_EQ(EntryOfAll("a||c", 2, '|'), "c");
    EXPECT_EQ(Entry("1,2", 2), "");
    EXPECT_TRUE(NamesId("112;12", 12));
    EXPECT_FALSE(NamesId("112;123", 12));

    EXPECT_EQ(Utf16Length("aé好😀"), 5u);
    EXPECT_EQ(Utf16Prefix("aé好😀b", 4), "aé好");
    EXPECT_EQ(Utf16Prefix("\xF0\x9F", 5), "\xF0\x9F") << "a cut character at the end stays inside the text";
}

TEST(Values, TextsFromOutsideAreChecked)
{
    EXPECT_EQ(WholeCharacters("a\xC0\xAFé\xED\xA0\x80好\xF0\x9F"), "aé好") << "too long, half of a pair, cut";
    EXPECT_TRUE(IsUtf8("aé好😀") && !IsUtf8("a\xFF"));
    for (const char* name : { "Anna", "Ana Lúcia", "风铃", "Мария", "😀" })
        EXPECT_TRUE(IsVisible(name)) << name;
    for (const char* name : { "a\nb", "a\u200Bb", "\u202Ecba", "\u3164", "a\u2028", "\U000E0041", "a\xFF" })
        EXPECT_FALSE(IsVisible(name)) << name;
    EXPECT_EQ(Widened("a,b|c ~é,", ",|~"), "a，b｜c ～é，");
}
