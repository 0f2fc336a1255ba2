#include "platform/commandline.h"

#include <gtest/gtest.h>

namespace {

struct Given {
    std::string language = "en";
    float width = 1280;
    std::filesystem::path folder;
    bool isFresh = false;
};

/// Reads these words. Returns the error, or an empty text.
std::string Read(const CommandLine::Words& words, Given& given)
{
    CommandLine line;
    line.Choice("--language", given.language, { "en", "zh-CN" }).Number("--width", given.width, 640, 4096);
    line.Path("--folder", given.folder).Switch("--fresh", given.isFresh);
    try {
        line.Read(words);
    } catch (const std::invalid_argument& error) {
        return error.what();
    }
    return "";
}

}

TEST(CommandLine, ReadsValuesAndCountsRelativePathsFromHere)
{
    Given given;
    EXPECT_EQ(Read({ "--width", "1560", "--fresh", "--folder", "../x", "--language", "zh-CN" }, given), "");
    EXPECT_EQ(given.width, 1560);
    EXPECT_TRUE(given.isFresh);
    EXPECT_EQ(given.folder, std::filesystem::current_path().parent_path() / "x");
    EXPECT_EQ(given.language, "zh-CN");
}

TEST(CommandLine, AnswersMistakesWithASentence)
{
    const std::pair<CommandLine::Words, std::string> cases[] {
        { { "--widht", "1" }, "\"--widht\" is no option, or goes with another one only. --help lists all." },
        { { "--width" }, "--width needs a value." },
        { { "--width", "--fresh" }, "--width needs a value." },
        { { "--width", "abc" }, "--width must be a number from 640 to 4096, not \"abc\"." },
        { { "--width", "0" }, "--width must be a number from 640 to 4096, not \"0\"." },
        { { "--width", "nan" }, "--width must be a number from 640 to 4096, not \"nan\"." },
        { { "--language", "xx" }, "--language must be one of en, zh-CN, not \"xx\"." },
        { { "--folder", "" }, "--folder needs a path." },
    };
    for (const auto& [words, error] : cases) {
        Given given;
        EXPECT_EQ(Read(words, given), error);
    }
}
